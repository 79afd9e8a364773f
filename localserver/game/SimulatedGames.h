#pragma once

#include <QMap>
#include <QObject>

#include <optional>

namespace Dravelin::Local {

class Services;

/// Has the classic scenarios played in the local rooms. A test may decide about the games to come.
class SimulatedGames : public QObject {
public:
    explicit SimulatedGames(Services& services);

    /// The role of a person, by user name.
    QMap<QString, int> roles;
    /// With it, the same moves of the people give the same game.
    std::optional<quint32> seed;
};

} // namespace Dravelin::Local
