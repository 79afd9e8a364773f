#pragma once

#include "competitions/prizes/PublicPrizeRow.h"
#include "core/Scope.h"
#include "engine/scene/Component.h"
#include "ui/lists/RecordRows.h"

namespace Dravelin::Competitions {

class PublicLobbyBridge;

/// The window of public competitions. It sets up the prizes of a room that is about to be made, shows and edits those
/// of the room that the player is in, and follows an operation whose outcome is not known. It does one thing at a time.
///
/// A quote counts for what is on screen: whatever changes the prizes, a letter typed included, drops it at once.
class PublicLobbyPanel : public Component {
    Q_OBJECT
    Q_PROPERTY(QAbstractItemModel* prizes READ Prizes CONSTANT)
    Q_PROPERTY(QAbstractItemModel* cards READ Cards CONSTANT)

public:
    enum View { Creation, Lobby, Pending };
    Q_ENUM(View)

    SHOWN_VALUE(int, view, Creation)
    SHOWN_VALUE(QString, status, {})
    SHOWN_VALUE(bool, working, false)
    /// The prizes may be changed.
    SHOWN_VALUE(bool, editable, false)
    SHOWN_VALUE(bool, hasQuote, false)
    /// Cancelling was pressed once, and asks for the second press.
    SHOWN_VALUE(bool, confirmsCancel, false)

    SHOWN_VALUE(int, players, 0)
    SHOWN_VALUE(bool, awardsWinners, false)
    SHOWN_VALUE(bool, judgesTies, false)
    SHOWN_VALUE(bool, canAdd, false)

    /// The cards are shown in place of the prizes.
    SHOWN_VALUE(bool, choosing, false)
    SHOWN_VALUE(int, page, 1)
    SHOWN_VALUE(bool, hasNextPage, false)

    /// The remembered operation: none, one that can be followed, or a creation, which can also be cancelled.
    SHOWN_VALUE(bool, hasOperation, false)
    SHOWN_VALUE(bool, isCreation, false)
    /// There is one, but its record cannot be read.
    SHOWN_VALUE(bool, isUnreadable, false)

    using Rows = RecordRows<PublicPrizeRow, &PublicPrizeRow::rank>;
    using CardRows = RecordRows<PublicCardRow, &PublicCardRow::id>;

    Rows* Prizes() { return &m_prizes; }
    CardRows* Cards() { return &m_cards; }

    /// `allowed` are the player counts of the chosen scenario, ascending and at least one.
    void OpenCreation(PublicLobbyBridge& owner, const PublicPrizeDraft& value, const QList<int>& allowed);
    /// `identity` is what the lobby server says of the room, and `data` its answer to "prizes".
    void OpenLobby(PublicLobbyBridge& owner, const QUuid& room, const Json& identity, const Json& data);
    void OpenPending(PublicLobbyBridge& owner, const QString& news = {});
    /// Compares what is shown with the room's latest record.
    void ObserveVersions(const QUuid& room, const Json& latest);
    Q_INVOKABLE void Close();
    /// From the cards to the prizes, and from there out of the window.
    Q_INVOKABLE void Back();

    Q_INVOKABLE void NextPlayers();
    Q_INVOKABLE void NextAward();
    Q_INVOKABLE void NextTieBreak();
    Q_INVOKABLE void Add();
    Q_INVOKABLE void NextType(int rank);
    Q_INVOKABLE void Move(int rank, int offset);
    Q_INVOKABLE void Remove(int rank) {
        Edit([&] { m_draft.Prizes.removeAt(rank - 1); });
    }
    /// A field holds this text, and may not be ready.
    Q_INVOKABLE void TypeDiamonds(int rank, const QString& text) { Type({rank, false, text}); }
    Q_INVOKABLE void TypeTitle(int rank, const QString& text) { Type({rank, true, text}); }
    /// Takes over what was typed. False when it is no amount: the field then shows the one before.
    Q_INVOKABLE bool EndTyping();

    Q_INVOKABLE void PickCard(int rank);
    Q_INVOKABLE void ShowCards(int requested);
    Q_INVOKABLE void ChooseCard(int id);

    Q_INVOKABLE void PrimaryAction();
    Q_INVOKABLE void SecondaryAction();
    Q_INVOKABLE void CancelAction();

signals:
    /// Also when no prize has changed, as after an amount that was none.
    void rendered();

protected:
    void OnFrame() override;
    void OnHidden() override { Reset(); }

private:
    struct Typing {
        int rank = 0;
        bool isTitle = false;
        QString text;
    };

    /// What the lobby server says of the room.
    struct Room {
        QUuid preparationId;
        int playerCount = 0;
        bool canEdit = false;
        RECORD(preparationId | OrDefault(), playerCount, canEdit | OrDefault())
    };

    void Open(PublicLobbyBridge& owner, View next);
    void Reset();
    /// Shows the draft, or what is left of the remembered operation.
    void Render();
    /// The room's prizes, as the answer to "prizes" has them.
    void ShowStored(const PublicPrizeDraft& stored, const Json& data);
    PublicPrize& PrizeOf(int rank) { return m_draft.Prizes[rank - 1]; }

    /// Changes the prizes, after what was typed before the press.
    void Edit(const Action& change);
    void DropQuote();
    void Type(const Typing& typing);

    /// One thing at a time: what is asked for meanwhile is dropped.
    Task<> Run(std::function<Task<>(Scope)> action);
    void Fail(const std::exception& failure, const std::optional<QUuid>& requestBefore);
    Task<> Quote(Scope work);
    Task<> Commit(Scope work);
    Task<> Reload(Scope work);
    Task<> Preflight(Scope work);
    Task<> CheckPending(Scope work);
    Task<> RetryPending(Scope work);
    Task<> Cancel(Scope work);
    Task<> LoadCards(Scope work, int requested);

    QPointer<PublicLobbyBridge> m_host;
    PublicPrizeDraft m_draft;
    /// The player counts that a new room may have.
    QList<int> m_counts;
    QUuid m_roomId;
    Room m_room;
    /// The answer to "prizes" that is on screen.
    Json m_snapshot;
    /// The latest versions of which the player was told: once for each change.
    Json m_announced;
    Json m_quoteId;
    std::optional<Typing> m_typing;
    int m_choosingRank = 0;
    QList<PublicCard> m_offered;
    Rows m_prizes;
    CardRows m_cards;
    LoadScope m_work{this};
};

} // namespace Dravelin::Competitions
