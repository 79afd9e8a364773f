#pragma once

#include "account/SessionEndWatch.h"
#include "core/Scope.h"
#include "engine/scene/Component.h"
#include "results/ranking/LeaderboardClient.h"
#include "results/ranking/LeaderboardRow.h"
#include "ui/lists/PagedLoad.h"
#include "ui/lists/RecordRows.h"

Q_MOC_INCLUDE("ui/lists/ScrollEndPaging.h")

namespace Dravelin {
class ScrollEndPaging;
}

namespace Dravelin::Ranking {

/// The page of the leaderboards. It shows one board at a time: the first three on the podium and the others in a list
/// that grows page by page. A menu over it chooses the competition or the period.
class LeaderboardPanel : public Component {
    Q_OBJECT
    /// From the fourth rank on.
    Q_PROPERTY(QAbstractItemModel* rows READ Rows CONSTANT)
    Q_PROPERTY(Dravelin::PagedLoad* pages READ Pages CONSTANT)
    Q_PROPERTY(QAbstractItemModel* choices READ Choices CONSTANT)
    /// Of the finished competitions among the choices.
    Q_PROPERTY(Dravelin::PagedLoad* archive READ Archive CONSTANT)
    REFERENCE(Dravelin::ScrollEndPaging, paging)

    /// A `BoardKind`.
    SHOWN_VALUE(int, kind, int(BoardKind::Hosts))
    /// How many rows are loaded, those on the podium included.
    SHOWN_VALUE(int, count, 0)
    /// The rows of ranks 1 to 3, and null where there is none.
    SHOWN_VALUE(QVariantList, podium, QVariantList(3))
    SHOWN_VALUE(QString, emptyMessage, {})
    SHOWN_VALUE(QString, boardLabel, {})
    SHOWN_VALUE(bool, canSelectBoard, false)
    SHOWN_VALUE(QString, periodLabel, {})
    SHOWN_VALUE(bool, canSelectPeriod, false)
    SHOWN_VALUE(QString, metricTitle, {})
    SHOWN_VALUE(QString, gamesTitle, {})
    SHOWN_VALUE(QString, nameTitle, {})

    // The menu.
    SHOWN_VALUE(bool, choosing, false)
    SHOWN_VALUE(QString, choicesTitle, {})
    /// It offers the running and the finished competitions.
    SHOWN_VALUE(bool, choosesCompetition, false)
    SHOWN_VALUE(bool, showingFinished, false)

public:
    using RowList = RecordRows<LeaderboardRow, &LeaderboardRow::identity>;

    RowList* Rows() { return &m_rows; }
    PagedLoad* Pages() { return &m_pages; }
    QAbstractItemModel* Choices() { return &m_choices; }
    PagedLoad* Archive() { return &m_archive; }

    /// Another board; takes a `BoardKind`.
    Q_INVOKABLE void Switch(int newKind);
    Q_INVOKABLE void Reload();

    Q_INVOKABLE void OpenChoices();
    Q_INVOKABLE void OpenPeriods();
    Q_INVOKABLE void ShowActiveChoices();
    Q_INVOKABLE void ShowFinishedChoices();
    /// One of `choices`.
    Q_INVOKABLE void Choose(int index);
    Q_INVOKABLE void CloseChoices();

protected:
    void OnCreated() override;
    void OnShown() override;
    void OnHidden() override { ClearSession(); }

private:
    struct Choice {
        int id = 0;
        QString title;
        Action choose;

        RECORD(id, title)
    };

    // The board.
    Task<> LoadAsync(PagedLoad::Part part);
    /// False when there is no competition to show, or none could be read.
    Task<bool> FindCompetitionAsync(Scope load);
    void Show(const BoardPage& page);
    void ShowFailure(const ApiError& error);
    void ShowBoard(BoardSelection selection);
    void ApplyCompetition(const BoardCompetition& competition);
    void BeginAgain();
    void UpdateLabels();
    void ClearSession();
    bool HasAccount() const { return m_owner && m_owner->IsCurrent(); }

    // The menu.
    void BeginChoices(const QString& title);
    void AddChoice(const QString& title, Action choose);
    void ShowCompetitionChoices();
    Task<> LoadFinishedAsync(PagedLoad::Part part);

    RowList m_rows;
    RecordRows<Choice, &Choice::id> m_choices;

    std::optional<LeaderboardContext> m_owner;
    SessionEndWatch m_sessionEnd;
    BoardSelection m_selection{.Kind = BoardKind::Hosts};
    std::optional<BoardCompetition> m_competition;
    PagesAfter<BoardCursor> m_pages{this, [this](auto part) { return LoadAsync(part); }};
    QSet<QString> m_known;

    /// None until they have been read.
    std::optional<QList<BoardCompetition>> m_active;
    QList<BoardCompetition> m_finished;
    PagesAfter<int> m_archive{this, [this](auto part) { return LoadFinishedAsync(part); }};
};

} // namespace Dravelin::Ranking
