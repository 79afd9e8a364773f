#pragma once

#include "engine/scene/Component.h"

namespace Dravelin {

/// Keeps the gems and keys on a page as the cached account has them.
class BalancePresenter : public Component {
    Q_OBJECT
    ELEMENT(txtGem)
    ELEMENT(txtKey)

protected:
    void OnCreated() override;
    void OnShown() override { Bind(); }

private:
    void Bind();
};

} // namespace Dravelin
