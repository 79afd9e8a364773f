#pragma once

#include "core/Scope.h"
#include "engine/scene/Component.h"
#include "protocol/records/Guide.h"

namespace Dravelin::Guide {

/// The guide of one role.
class GuideRoleView : public Component {
    Q_OBJECT
    /// What is known of the role.
    SHOWN_VALUE(QVariantMap, role, {})
    SHOWN_VALUE(int, scenario, -1)
    /// The guide in its chunks.
    SHOWN_VALUE(QStringList, text, {})
    SHOWN_VALUE(bool, loading, false)
    SHOWN_VALUE(QString, problem, {})
    SHOWN_VALUE(bool, canRetry, false)

public:
    /// `record` is the role as its list has it.
    Q_INVOKABLE void Open(int ofScenario, const QVariantMap& record);
    Q_INVOKABLE void Retry() { Forget(Load()); }

protected:
    void OnHidden() override;

private:
    Task<> Load();

    LoadScope m_load{this};
};

} // namespace Dravelin::Guide
