#pragma once

#include "account/SessionEndWatch.h"
#include "core/Scope.h"
#include "engine/scene/Component.h"
#include "results/achievements/AchievementClient.h"
#include "results/achievements/ClaimCelebration.h"
#include "results/achievements/HomeAchievementCard.h"
#include "ui/lists/RecordRows.h"

namespace Dravelin::Achievements {

/// The player's achievements, one group at a time, and the claims of their rewards. One press sends one claim. After
/// it the page shows what the server says, and takes no other claim until it has read that.
class HomeAchievementsController : public Component {
    Q_OBJECT
    Q_PROPERTY(QAbstractItemModel* cards READ Cards CONSTANT)
    REFERENCE_AS(Dravelin::Achievements::ClaimCelebration, celebration, Celebration)

    SHOWN_VALUE(int, group, 0)
    SHOWN_VALUE(QString, status, {})
    SHOWN_VALUE(bool, canRetry, false)
    SHOWN_VALUE(bool, loading, false)
    /// A claim is under way, until its celebration has ended.
    SHOWN_VALUE(bool, mutating, false)
    /// A claim may be sent.
    SHOWN_VALUE(bool, ready, false)
    /// The gems of a claim are on their way, and the wallet does not show them yet.
    SHOWN_VALUE(bool, holdsWallet, false)

public:
    static constexpr int GroupCount = 3;

    QAbstractItemModel* Cards() { return &m_cards; }

    Q_INVOKABLE void SelectGroup(int value);
    /// Reads the list anew, unless a claim is under way.
    Q_INVOKABLE void Refresh() { Forget(RefreshAsync()); }
    Q_INVOKABLE void Claim(int id) { Forget(ClaimAsync(id)); }

protected:
    void OnShown() override { Refresh(); }
    void OnHidden() override { m_cards.Set({}); }

private:
    Task<> RefreshAsync();
    Task<> ClaimAsync(int id);
    /// Reads the list, and the gems if a claim may have moved them. Gives the error of the list.
    Task<std::optional<ApiError>> ReadAsync(AchievementContext owner, Scope scope);
    bool BindContext();
    void ResetAccount();
    void SetCatalog(const QList<PersonalAchievement>& list);
    const PersonalAchievement* Find(int id) const;
    /// Notes the claim in the catalogue, and says whether it was not known yet.
    bool MarkClaimed(const AchievementReceipt& receipt);
    void Render();
    void Controls() { Publish(ready, m_isFresh && !loading && !mutating && !m_unsettled); }
    void SetStatus(const QString& text, bool retry = false);
    /// Says `recorded`, or, when the list does not show that claim, that nobody knows what became of it.
    void SetUnsettledStatus(const QString& recorded);

    std::optional<AchievementContext> m_context;
    SessionEndWatch m_session;
    LoadScope m_read{this};
    LoadScope m_visit{this};

    QList<PersonalAchievement> m_catalog;
    RecordRows<HomeAchievementCard, &HomeAchievementCard::id> m_cards;
    /// The claims that were seen in a list or a receipt.
    QSet<qint64> m_observed;
    /// `m_catalog` is what the server has.
    bool m_isFresh = false;
    /// The achievement whose claim may have changed the gems, while they have not been read since.
    std::optional<int> m_unsettled;
};

} // namespace Dravelin::Achievements
