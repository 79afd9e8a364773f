#include "services/account/BalancePresenter.h"

#include "services/legacy/CallParts.h"
#include "shell/UIManager.h"

namespace Dravelin {

QML_COMPONENT(BalancePresenter)

void BalancePresenter::OnCreated() {
    connect(UIManager::instance, &UIManager::mainTextsChanged, this, &BalancePresenter::Bind);
}

void BalancePresenter::Hold(bool held) {
    m_isHeld = held;
    Bind();
}

void BalancePresenter::Bind() {
    if (m_isHeld)
        return;
    setText(txtGem, QString::number(CachedAccount().Gem));
    setText(txtKey, QString::number(CachedAccount().Key));
}

} // namespace Dravelin
