#pragma once

#include "localserver/guide/book/GuideBook.h"
#include "localserver/https/HttpMessage.h"

#include <QObject>

namespace Dravelin::Local {

class Services;

/// Answers the calls for the guide to the scenarios, and serves those of its pictures that lie in the web.
class GuideService : public QObject {
public:
    static constexpr auto PicturesPath = "guide/pictures/";

    explicit GuideService(Services& services);

    /// What it tells, for tests to change.
    QList<GuideBook::Chapter> chapters;

private:
    Response Scenarios(const Request& request) const;
    const GuideBook::Chapter* Asked(const Request& request) const;
};

} // namespace Dravelin::Local
