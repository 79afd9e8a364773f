#pragma once

#include <QString>

// How the clan pages put what they know of a member.

namespace Dravelin::Clans {

QString RankTitle(int rank);
/// The avatar's key in asset delivery. A number that cannot be read names none.
QString AvatarKey(const QString& number);

using CodeTexts = std::initializer_list<std::pair<int, const char*>>;

/// Says what the backend's code means; of one that is not listed the player has been told already.
void ShowCode(int code, CodeTexts texts);
/// Says what the backend's answer to a removal or to leaving means.
void ShowRemovalNotice(int code);

} // namespace Dravelin::Clans
