#pragma once

#include <optional>

namespace Dravelin::Local {

/// What the local shop asks for an item, in gems; none for one that it does not sell.
std::optional<int> PriceOf(int groupId, int itemId);

} // namespace Dravelin::Local
