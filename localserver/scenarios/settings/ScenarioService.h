#pragma once

#include <QObject>

namespace Dravelin::Local {

class Services;

/// Tells clients which newer scenarios the local lobby and rooms have, and what can be set in each scenario. Until a
/// game is added for them to `GameServers::scenarios`, rooms of the newer ones open but do not start.
class ScenarioService : public QObject {
public:
    explicit ScenarioService(Services& services);
};

} // namespace Dravelin::Local
