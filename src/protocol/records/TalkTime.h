#pragma once

#include "core/Record.h"

namespace Dravelin {

/// The phase clocks of a room, in milliseconds.
struct TalkTime {
    int timeMoarefe = 20'000;
    int timeChalenge = 20'000;
    int timeTurnNormal = 30'000;
    int timeDefaiie = 30'000;
    int timeKalamAkhar = 20'000;
    int timeChaous = 180'000;
    int timeNightDeraz = 25'000;
    int timeNightCity = 25'000;

    bool operator==(const TalkTime&) const = default;
    RECORD(timeMoarefe, timeChalenge, timeTurnNormal, timeDefaiie, timeKalamAkhar, timeChaous, timeNightDeraz,
           timeNightCity)
};

} // namespace Dravelin
