#pragma once

#include "clans/client/ClanOperation.h"
#include "core/Scope.h"
#include "engine/scene/Component.h"
#include "protocol/records/ClanFeatures.h"

namespace Dravelin::Clans {

/// The form for a reward to a clan's member, or for the member's responsibility. What was typed is first reviewed and
/// described; only then does a press confirm it. It sends nothing itself: `ClanMemberActions` loads and sends.
class ClanMemberActionDialog : public Component {
    Q_OBJECT
    ELEMENT_AS(amount, Amount)
    ELEMENT_AS(responsibility, Responsibility)
    SHOWN_VALUE(QString, heading, {})
    SHOWN_VALUE(QString, status, {})
    /// What is wrong with what was typed.
    SHOWN_VALUE(QString, problem, {})
    /// What exactly will be done.
    SHOWN_VALUE(QString, preview, {})

    SHOWN_VALUE(bool, editingTitle, false)
    /// VIP instead of gems.
    SHOWN_VALUE(bool, givesVip, false)
    /// The outcome of this reward is not known: it can only be repeated or looked up.
    SHOWN_VALUE(bool, pending, false)
    SHOWN_VALUE(bool, reviewed, false)
    SHOWN_VALUE(bool, busy, false)
    SHOWN_VALUE(bool, canConfirm, false)
    SHOWN_VALUE(bool, canRecover, false)
    SHOWN_VALUE(bool, canTransfer, false)
    SHOWN_VALUE(bool, canAssign, false)

    SHOWN_VALUE(QStringList, quotas, {})
    SHOWN_VALUE(int, quota, 0)
    SHOWN_VALUE(bool, hasMoreQuotas, false)

public:
    ClanMember Member;
    /// The reviewed gems, or the id of the reviewed quota.
    qint64 Value = 0;
    QString TitleValue;

    ClanOperationKind Kind() const { return givesVip ? ClanOperationKind::Vip : ClanOperationKind::Transfer; }
    /// The reward that the form stands for, while its outcome is not known.
    const std::optional<ClanOperation>& PendingOperation() const { return m_operation; }
    /// Over when the form is closed, or stands for something else.
    const Scope& Opening() const { return *m_opening; }

    /// Opens the form: for the member's responsibility, for a new reward, or for one that is pending.
    void Show(const ClanMember& member, bool title, const std::optional<ClanOperation>& operation,
              CancellationToken ended);
    Q_INVOKABLE void Hide() { hide(element()); }
    bool IsOpen() const { return IsActive() && m_opening; }

    void Permissions(bool transfer, bool assign, bool edit);
    void SetBusy(bool isBusy);
    void SetStatus(const QString& text) { Publish(status, text); }
    void Eligibility(bool isEligible, const QString& text);
    void SetQuotas(const QList<ClanRow>& rows, bool reset, bool more);
    void MarkPending(const ClanOperation& operation);
    /// Takes every way on from a form whose reward is no longer the pending one.
    void InvalidateFinishedOperation(const std::optional<ClanOperation>& current);

    /// Describes what was typed, or says what is wrong with it.
    bool Review();
    /// Forgets the review after an edit.
    void Invalidate();
    Q_INVOKABLE void Choose(bool vip);
    Q_INVOKABLE void ChooseQuota(int index);
    /// Leads back to the values, or out of the form.
    Q_INVOKABLE void Back();

    /// The gems that a player typed, in the digits of any script; none unless it is a number that a wallet holds.
    static std::optional<int> TryAmount(const QString& input);

signals:
    void kindChosen();

protected:
    void OnHidden() override {
        m_opening.reset();
        Publish(busy, false);
    }

private:
    QString Describe() const;
    /// Takes over what was typed, and gives what is wrong with it.
    QString ReadValue();
    void Apply();

    std::optional<ClanOperation> m_operation;
    QList<ClanRow> m_quotas;
    bool m_isEligible = false;
    bool m_canEdit = false;
    bool m_isFinished = false;
    std::optional<Scope> m_opening;
    LoadScope m_openings{this};
};

} // namespace Dravelin::Clans
