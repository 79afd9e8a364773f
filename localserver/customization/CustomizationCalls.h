#pragma once

#include <QObject>

namespace Dravelin::Local {

class Services;

/// Answers the calls about an account's own items: listing, buying, wearing, and the state after a change.
class CustomizationCalls : public QObject {
public:
    explicit CustomizationCalls(Services& services);
};

} // namespace Dravelin::Local
