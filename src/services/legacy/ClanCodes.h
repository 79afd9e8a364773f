#pragma once

namespace Dravelin {

/// What the older clan calls answer when the backend has given no code. It sends none of these itself.
namespace ClanCodes {
enum : int { NoServiceToken = -111, NoAnswer = -112, NotANumber = -114 };

constexpr bool IsFromBackend(int code) {
    return code != NoServiceToken && code != NoAnswer && code != NotANumber;
}
} // namespace ClanCodes

} // namespace Dravelin
