#pragma once

#include <QString>

namespace Dravelin::NewScenariosClient::ScenarioSettingNames {

/// What a player reads for the key of a setting.
QString Label(const QString& key);

} // namespace Dravelin::NewScenariosClient::ScenarioSettingNames
