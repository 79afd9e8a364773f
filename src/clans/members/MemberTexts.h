#pragma once

#include <QString>

// How the clan pages put what they know of a member.

namespace Dravelin::Clans {

QString RankTitle(int rank);
/// Of the avatar in asset delivery. A number that cannot be read names none.
QString AvatarKey(const QString& number);

using CodeTexts = std::initializer_list<std::pair<int, const char*>>;

/// Says what the backend's code means; of one that is not listed the player has been told already.
void ShowCode(int code, CodeTexts texts);
/// The same for the answer to a removal or to leaving.
void ShowRemovalNotice(int code);

} // namespace Dravelin::Clans
