#pragma once

#include <QString>

namespace Dravelin::ProfileManager {

/// "guest", the local date and time without separators or leading zeros, and two random letters.
QString GenerateUserIdentity();

} // namespace Dravelin::ProfileManager
