#pragma once

#include <QList>

namespace Dravelin::Local {

/// A scenario that a player has made of one or more of the newer ones.
struct Variation {
    QList<int> from;
    const char* title;
    const char* creator;
    const char* summary;
    /// A picture of the art, which then lies in the web. Without one it has that of the first scenario it is made of.
    const char* picture;
    const char* changes;
};

const QList<Variation>& Variations();

} // namespace Dravelin::Local
