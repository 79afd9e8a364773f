#pragma once

#include "protocol/records/LoginData.h"

namespace Dravelin {

/// An achievement's definition, with the player's state of it.
struct AchivementModel {
    int id = 0;
    QString name;
    int total = 0;
    /// Gems.
    int award = 0;
    bool enable = false;
    int curent = 0;
    /// The award was collected.
    bool isUsed = false;

    RECORD(id, name, total, award, enable, curent, isUsed)
};

/// The player's state of one achievement, as `LoginData::AchivementModelStr` lists them.
struct Achivement {
    int id = 0;
    int curent = 0;
    bool isUsed = false;

    RECORD(id, curent, isUsed)
};

using AchivementModelServer = Achivement;

struct AchivementModelBaseData {
    QList<AchivementModel> achivements;
    LoginData loginData;

    RECORD(achivements, loginData)
};

} // namespace Dravelin
