#pragma once

#include "engine/scene/Component.h"
#include "scenarios/client/InteractionClientController.h"

namespace Dravelin::NewScenariosClient {

/// The panel of scenario 18 in which a player proposes a defence, as long as a window for it is open. The proposal has
/// four parts, each an offer of its own that is answered at once.
class ZiveProposalPanel : public Component {
    Q_OBJECT
    /// Opens the panel, and stands among the abilities.
    TEMPLATE(templateLauncher)
    /// Each has a `caption`, its `options` with `value`, `text` and `imageId`, and whether it `canAct`.
    SHOWN_VALUE(QVariantList, rows, {})
    SHOWN_VALUE(QString, status, {})
    SHOWN_VALUE(QString, timeLeft, {})

public:
    void Initialize(InteractionClientController& state) { m_controller = &state; }
    /// Opens by itself once in each window.
    void Refresh();
    /// Whether the offer is answered here.
    bool Takes(const InteractionOffer& offer) const;

    Q_INVOKABLE void Open();
    Q_INVOKABLE void Close() { hide(element()); }
    Q_INVOKABLE void Choose(int row, const QVariant& value);

signals:
    void rejected(const QString& code);

protected:
    void OnFrame() override;
    void OnDestroyed() override { destroy(m_launcher); }

private:
    qint64 ActiveWindow() const;
    const InteractionOffer* OfferOf(int row) const;
    bool CanAnswer(const InteractionOffer& offer) const;
    int SecondsLeft() const;
    void RefreshRows();

    QPointer<InteractionClientController> m_controller;
    QPointer<QQuickItem> m_launcher;
    QUuid m_game;
    /// 0 while there is none.
    qint64 m_window = 0;
    bool m_openedThisWindow = false;
    int m_secondsShown = -1;
};

} // namespace Dravelin::NewScenariosClient
