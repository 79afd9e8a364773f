#pragma once

#include <QList>
#include <QString>

#include <optional>

namespace Dravelin::Local {

/// What the local shop asks for an item, in gems; none for one that it does not sell.
std::optional<int> PriceOf(int groupId, int itemId);

/// Which items of a group are asked for.
struct ShelfFilter {
    /// 0 for men, 1 for women.
    std::optional<int> gender;
    std::optional<int> season;
    std::optional<int> set;
};

/// The items of a group that have art, by their ids, also those that are not sold any more.
QList<int> ItemsOf(int groupId, const ShelfFilter& filter);

/// The sets that gather avatars of one style, numbered from 1.
QStringList SetTitles();

/// The number by which the shop's catalogue names an item's picture.
constexpr int PictureSource(int groupId, int itemId) {
    return 10'000 * groupId + itemId;
}

} // namespace Dravelin::Local
