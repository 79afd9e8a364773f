#pragma once

#include "core/Scope.h"
#include "engine/scene/Component.h"
#include "social/friends/SocialClient.h"
#include "ui/lists/PagedLoad.h"
#include "ui/lists/RecordRows.h"

namespace Dravelin::Social {

/// A player as a list shows them.
struct SocialRow {
    /// The request's or the player's id.
    QString key;
    int id = 0;
    QString name;
    /// When the request was sent, or the player's number.
    QString detail;
    /// The avatar's key in asset delivery.
    QString avatar;
    RECORD(key, id, name, detail, avatar)

    static SocialRow Of(const SocialUser& user);
};

/// Shows a player's friends, followers and whom they follow: the signed-in player's own with the requests and what
/// others may see, or another's with how the two stand to each other. It reads them whenever it is shown, and does one
/// thing at a time.
class SocialPanel : public Component {
    Q_OBJECT
    Q_PROPERTY(QAbstractItemModel* users READ Users CONSTANT)
    /// How the list is read or, while they are shown, the settings.
    Q_PROPERTY(Dravelin::PagedLoad* pages READ Pages CONSTANT)
    /// Whose lists these are; 0 is the signed-in player. Set before it is shown.
    SETTING(int, target, 0)
    /// It stands on a player's card, which has neither requests nor settings, even when that player is oneself.
    SETTING(bool, otherProfile, false)

    SHOWN_VALUE(int, tab, 0)
    /// The player may act on the rows.
    SHOWN_VALUE(bool, isOwn, false)
    SHOWN_VALUE(bool, isSettings, false)
    SHOWN_VALUE(bool, busy, false)
    /// What the buttons of a row say; a row without a second action has one.
    SHOWN_VALUE(QString, primaryLabel, {})
    SHOWN_VALUE(QString, secondaryLabel, {})
    SHOWN_VALUE(bool, isRequests, false)

    SHOWN_VALUE(QString, friendsCount, Unknown)
    SHOWN_VALUE(QString, followersCount, Unknown)
    SHOWN_VALUE(QString, followingCount, Unknown)
    /// A part of the counts and the relationship is missing.
    SHOWN_VALUE(bool, summaryFailed, false)

    /// The button takes a friendship or a request back, which is no main action.
    SHOWN_VALUE(bool, endsFriendship, false)
    SHOWN_VALUE(QString, friendLabel, {})
    SHOWN_VALUE(QString, followLabel, {})
    /// How the two stand to each other is known, and neither has blocked the other.
    SHOWN_VALUE(bool, canRelate, false)
    SHOWN_VALUE(bool, canReject, false)

    SHOWN_VALUE(bool, showFriends, false)
    SHOWN_VALUE(bool, showFollowers, false)
    SHOWN_VALUE(bool, showFollowing, false)
    /// The three above are what the service has stored, or the player's changes to it.
    SHOWN_VALUE(bool, privacyReady, false)

public:
    QAbstractItemModel* Users() { return &m_users; }
    PagedLoad* Pages() { return &m_pages; }

    Q_INVOKABLE void SelectTab(int index);
    Q_INVOKABLE void RetrySummary();
    Q_INVOKABLE void Save();

    Q_INVOKABLE void FriendClicked();
    Q_INVOKABLE void FollowClicked();
    Q_INVOKABLE void RejectClicked();
    Q_INVOKABLE void RowAction(const QString& key, bool isPrimary);
    /// Opens the player's card.
    Q_INVOKABLE void ProfileClicked(int userId);

    static QString ErrorText(const ApiError& error);

protected:
    void OnShown() override;
    void OnHidden() override;

private:
    static constexpr auto Unknown = "—";

    SocialList CurrentList() const { return SocialList(otherProfile ? tab + 1 : tab); }
    void ShowTab(int index);
    void ShowRelationship();
    /// All are off while it is not known what the service has stored.
    void ShowPrivacy(const std::optional<SocialPrivacy>& stored);

    enum class Summary { Kept, Renewed };

    /// Reads a part of the shown tab, unless something else is being done.
    Task<> LoadWhenFreeAsync(PagedLoad::Part part);
    Task<> LoadAsync(PagedLoad::Part part, Summary summary = Summary::Kept);
    Task<> LoadPageAsync(PagedLoad::Part part, Scope work);
    Task<> LoadPrivacyAsync(Scope work);
    /// The counts and the relationship; after a failure, only what is missing.
    Task<> SummaryAsync(Scope load, bool failedOnly);
    Task<> CountAsync(Scope load);
    Task<> RelateAsync(Scope load);

    void Act(SocialAction action, int userId, qint64 requestId);
    Task<> ConfirmAsync(SocialAction action, int userId, qint64 requestId);
    Task<> ActAsync(SocialAction action, int userId, qint64 requestId);
    Task<> SaveAsync();
    bool RemovesRow(SocialAction action) const;
    /// Begins what only one thing at a time may do.
    Scope Begin();

    std::optional<SocialContext> m_account;
    RecordRows<SocialRow, &SocialRow::key> m_users;
    std::optional<SocialRelationship> m_relationship;
    int m_target = 0;
    bool m_hasCounts = false;
    /// Moves on whenever something else is shown.
    quint64 m_view = 0;
    LoadScope m_work{this};
    PagesAfter<SocialCursor> m_pages{this, [this](auto part) { return LoadWhenFreeAsync(part); }};
};

} // namespace Dravelin::Social
