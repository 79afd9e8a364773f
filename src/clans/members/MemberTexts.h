#pragma once

#include <QString>

// How the clan pages put what they know of a member.

namespace Dravelin::Clans {

QString RankTitle(int rank);
/// Of the avatar in asset delivery. A number that cannot be read names none.
QString AvatarKey(const QString& number);
/// Tells the player what the answer to a removal or to leaving means, unless its code says nothing.
void ShowRemovalNotice(int code);

} // namespace Dravelin::Clans
