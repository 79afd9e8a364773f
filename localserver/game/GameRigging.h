#pragma once

#include <QMap>
#include <QString>

#include <optional>

namespace Dravelin::Local {

/// What a test decides about the games to come.
struct GameRigging {
    /// The role of a person, by user name.
    QMap<QString, int> roles;
    /// With it, the same moves of the people give the same game.
    std::optional<quint32> seed;
};

} // namespace Dravelin::Local
