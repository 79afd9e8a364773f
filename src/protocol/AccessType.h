#pragma once

namespace Dravelin {

/// What an account may do beyond playing. Servers send it as a number.
namespace AccessType {
enum : int { Ordinary, Special, Observer, SeniorObserver, GameManager, SeniorManager };

constexpr bool IsStaff(int type) {
    return type >= Observer;
}
} // namespace AccessType

} // namespace Dravelin
