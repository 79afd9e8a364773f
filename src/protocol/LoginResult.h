#pragma once

namespace Dravelin {

/// What the lobby and the rooms answer to a login. Any further value refuses too.
namespace LoginResult {
enum Id : int { Revoked = -1, Refused, Accepted };
} // namespace LoginResult

} // namespace Dravelin
