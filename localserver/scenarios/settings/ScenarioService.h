#pragma once

#include <QObject>

namespace Dravelin::Local {

class Services;

/// Tells clients which of `GameServers::scenarios` are newer ones, and what can be set in each scenario.
class ScenarioService : public QObject {
public:
    explicit ScenarioService(Services& services);
};

} // namespace Dravelin::Local
