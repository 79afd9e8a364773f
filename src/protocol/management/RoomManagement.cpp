#include "protocol/management/RoomManagement.h"

#include "protocol/management/TextElements.h"

namespace Dravelin::RoomManagement {

std::string_view RoomManagementState::Contradiction() const {
    if (CountTextElements(PinnedMessage) > LongestPin)
        return "pins too long a message";
    const bool areControlsSound = AtLeast(0).ProblemWith(ChairIndex).empty() && ChairIndices.size() <= 256 &&
                                  Each(AtLeast(0)).ProblemWith(ChairIndices).empty() &&
                                  Distinct().ProblemWith(ChairIndices).empty() &&
                                  Within(0, 100).ProblemWith(MinAccTypeViewrGame).empty();
    return LobbyControlsVersion == 1 && !areControlsSound ? "has impossible lobby controls" : "";
}

} // namespace Dravelin::RoomManagement
