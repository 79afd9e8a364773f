#pragma once

#include <QObject>

namespace Dravelin::Local {

class Services;

/// Has the newer scenarios played in the local rooms, 8 among them. A test decides about their games, too, by
/// `SimulatedGames`.
class SimulatedScenarios : public QObject {
public:
    explicit SimulatedScenarios(Services& services);
};

} // namespace Dravelin::Local
