#pragma once

#include "competitions/lobby/MoneyOperations.h"
#include "competitions/lobby/PublicLobbyClient.h"
#include "competitions/lobby/RoomCreation.h"
#include "competitions/official/OfficialCompetitionClient.h"
#include "core/Scope.h"
#include "net/Neighbours.h"
#include "shell/pages/Page.h"

namespace Dravelin::Competitions {

class PublicLobbyPanel;

/// Competitions on the lobby server: whether it offers them, the room that is being made, and the one in whose lobby
/// the player sits. All that it knows holds for one connection and one account, and is forgotten with either; a link
/// that has come back is another connection.
class PublicLobbyBridge : public Component, public CompetitionNeighbour {
    Q_OBJECT
    SCENE_INSTANCE(PublicLobbyBridge, Active)
    /// The pages of a PublicLobbyPanel and of an OfficialPanel.
    REFERENCE(Dravelin::Page, window)
    REFERENCE(Dravelin::Page, officialWindow)
    /// The server makes rooms for public competitions, and also starts their games.
    SHOWN_VALUE(bool, isPublicEnabled, false)
    SHOWN_VALUE(bool, isStartEnabled, false)
    SHOWN_VALUE(bool, isOfficialEnabled, false)
    /// What the create page makes, if it is no ordinary room.
    SHOWN_VALUE(bool, isPublicSelected, false)
    SHOWN_VALUE(bool, isOfficialSelected, false)
    /// An operation with an open outcome comes first.
    SHOWN_VALUE(bool, isKindLocked, false)
    /// The player sits in the lobby of a room with prizes.
    SHOWN_VALUE(bool, hasPrizes, false)
    /// These prizes were asked for, and open as soon as they come.
    SHOWN_VALUE(bool, isOpeningPrizes, false)
    /// The player sits in the lobby of an official event's room.
    SHOWN_VALUE(bool, hasEvent, false)

public:
    static constexpr int MostPlayers = 16;

    PublicLobbyClient Client;
    MoneyOperations Money{*this};
    RoomCreation Creation{*this};
    OfficialCompetitionClient Official{*this};

    /// 0 while the server has not said what it offers.
    int ServerId = 0;
    int MaximumPlayers = MostPlayers;
    /// None while the lobby link is down or nobody is signed in.
    const std::optional<ResultsContext>& Account() const { return m_account; }
    bool IsCurrent() const { return m_account && m_account->IsCurrent(); }
    /// Over when the connection or the account ends. Throws when there is none.
    Scope Work() const;

    /// The room in whose lobby the player sits, or null.
    QUuid ActiveRoomId() const { return m_room; }
    /// Shows the prizes of that room, or the ranking of its event.
    Q_INVOKABLE void OpenLobby();
    Q_INVOKABLE void OpenEvent() { Official.OpenRoomsEvent(); }
    /// Shows what is known of the operation with an open outcome, and the news of it.
    void OpenPending(const QString& news = {});
    /// Shows what is known of the operation with an open outcome, whichever kind of room it is about.
    Q_INVOKABLE void OpenAnyPending();
    PublicLobbyPanel& Window() const;
    Q_INVOKABLE void Select(bool isPublic) { Creation.Select(isPublic ? RoomKind::Public : RoomKind::Friendly); }
    Q_INVOKABLE void SelectOfficial() { Creation.Select(RoomKind::Official); }
    Q_INVOKABLE void Configure() { Creation.Configure(); }

    /// Reads the account's gems again, once no other call moves them.
    static void RefreshBalance();
    /// Brings up to date what the choice of the kind shows.
    void RefreshKind();

    /// Says a code, or a text, to the player.
    static void Notify(const QString& code) { ToastText(PublicPrizeDraft::Error(code)); }
    static void ToastText(const QString& text);

    bool SupportsNewChairs() const override { return IsCurrent() && m_hasNewChairs; }
    void BaseCostChanged() override { Creation.ShowPrice(); }
    bool InterceptCreate() override { return Creation.Intercept(); }
    void Receive(ServerConnection& link, const QString& packet) override;
    void Receive(RoomConnection& link, qint64 epoch, const QString& packet) override;

signals:
    /// A packet about the competition of this room's game.
    void roomPacketReceived(Dravelin::RoomConnection& room, qint64 epoch, const QString& packet);

protected:
    void OnCreated() override;
    void OnFrame() override;
    void OnDestroyed() override;

private:
    void Reset();
    Task<> ReadCapabilities();
    void FollowRoom();
    Task<> ReadRoom(QUuid room);
    void ShowRoom(const Json& record);
    Task<> OpenLobbyAsync();
    void FollowOwnRooms();
    /// What a game has won, and what a room that has gone had held for its prizes, comes sooner or later.
    void AwaitGems();
    Task<> ReadBalanceForAWhile(CancellationToken signedOut);

    std::optional<ResultsContext> m_account;
    CancellationSource m_session;
    bool m_hasNewChairs = false;
    double m_nextCapabilities = 0;

    QUuid m_room;
    /// What the lobby server says of it, or null.
    Json m_info;
    double m_nextRead = 0;

    /// The player's rooms that the lobby lists.
    QSet<QUuid> m_ownRooms;
    LoadScope m_balance{this};
};

} // namespace Dravelin::Competitions
