#pragma once

#include "account/SessionEndWatch.h"
#include "clans/window/ClanMemberActions.h"

namespace Dravelin::Clans {

/// The newer clan window. It reads a clan's summary, treasury and members for the signed-in player, and holds together
/// what can be done there.
class ClanFeaturesController : public Component {
    Q_OBJECT
    REFERENCE(Dravelin::Clans::ClanMemberPages, pages)
    REFERENCE(Dravelin::Clans::ClanMemberActions, actions)
    SHOWN_VALUE(QString, status, {})
    SHOWN_VALUE(bool, canRetry, false)
    /// A clan is being read.
    SHOWN_VALUE(bool, busy, false)
    /// The treasury's gems, and the quotas of VIP.
    SHOWN_VALUE(QString, gem, Unknown)
    SHOWN_VALUE(QString, quotaTotal, Unknown)
    SHOWN_VALUE(QString, quotaAvailable, Unknown)
    SHOWN_VALUE(QString, extraStats, {})
    /// It is known what the player may do with the clan's records.
    SHOWN_VALUE(bool, canOpenRecords, false)

public:
    /// The id of the shown clan; 0 for none.
    int ClanId() const { return m_visit ? m_visit->ClanId : 0; }
    /// Changes whenever the window begins to show something else.
    qint64 ViewGeneration() const { return m_generation; }

    Q_INVOKABLE void OpenClan(int id) { Forget(OpenClanAsync(id)); }
    Task<> OpenClanAsync(int id);
    /// Repeats what has failed.
    Q_INVOKABLE void Retry() { OpenClan(m_wanted); }
    /// Reads the treasury and the quotas again.
    Task<> RefreshStats();

signals:
    /// Another clan is to be shown.
    void opened();
    void clanRead(const Dravelin::Clan& clan);
    void badgesRead(const QList<Dravelin::tblClansAchivements>& badges);
    /// The shown clan may have other members by now.
    void countsRead(const Dravelin::Clan& clan);

protected:
    void OnCreated() override;
    void OnHidden() override { Leave(); }
    void OnDestroyed() override { m_session.Stop(); }

private:
    static constexpr auto Unknown = "…";

    bool BindContext();
    void ResetAccount();
    /// Leaves the clan that is shown.
    void Leave();
    Task<> RefreshSummary();
    Task<> RefreshOwnAfterReward(int user);
    void ShowStats(const ApiResult<ClanStats>& stats, const QString& failure);
    void SetCounts(const std::optional<ClanStats>& stats);

    /// What `Retry` reads again.
    enum class Reading { Clan, Stats, Account };
    /// Says it beside the failures that still stand.
    void Tell(const QString& text);
    /// How the last reading has failed; an empty text if it has not.
    void SetFailure(Reading what, const QString& text);
    void ShowStatus();

    std::optional<ClanContext> m_account;
    SessionEndWatch m_session;
    std::optional<ClanVisit> m_visit;
    /// The clan that was last asked for, even if no account could read it.
    int m_wanted = 0;
    qint64 m_generation = 0;
    QString m_told;
    QMap<Reading, QString> m_failures;
    /// A reward has changed the player's own gems, and they could not be read again.
    bool m_isOwnRefreshPending = false;
    /// Rewards cannot be given, since those that are pending cannot be read.
    bool m_hasNoEconomy = false;
    LoadScope m_view{this};
    LoadScope m_summary{this};
    LoadScope m_stats{this};
};

} // namespace Dravelin::Clans
