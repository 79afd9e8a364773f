#pragma once

#include "engine/scene/Component.h"

namespace Dravelin {

/// Keeps the gems and keys on a page as the cached account has them.
class BalancePresenter : public Component {
    Q_OBJECT
    ELEMENT(txtGem)
    ELEMENT(txtKey)
    /// Keeps what is shown, as while gems are still on their way into the wallet.
    Q_PROPERTY(bool held MEMBER m_isHeld WRITE Hold)

protected:
    void OnCreated() override;
    void OnShown() override { Bind(); }

private:
    void Bind();
    void Hold(bool held);

    bool m_isHeld = false;
};

} // namespace Dravelin
