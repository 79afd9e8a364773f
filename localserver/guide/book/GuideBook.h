#pragma once

#include "protocol/records/Guide.h"

namespace Dravelin::Local {

/// All that the local guide tells: of the game's own scenarios, and of some that players have made of them.
struct GuideBook {
    struct Chapter {
        /// With its guide.
        Guide::GuideScenario scenario;
        qint64 scoreToday = 0;
        qint64 scoreThisWeek = 0;
        /// In their order, with their guides.
        QList<Guide::GuideRole> roles;
    };

    /// `pictures` begins the addresses of the pictures that lie in the web; each goes on with its place in the art.
    static QList<Chapter> Write(const QString& pictures);
};

} // namespace Dravelin::Local
