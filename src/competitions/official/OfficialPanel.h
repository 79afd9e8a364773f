#pragma once

#include "competitions/official/OfficialApi.h"
#include "core/Scope.h"
#include "engine/scene/Component.h"
#include "results/report/ResultRow.h"
#include "services/hub/ResultsClient.h"
#include "ui/lists/PagedLoad.h"
#include "ui/lists/RecordRows.h"

namespace Dravelin::Competitions {

class PublicLobbyBridge;

/// The window of official competitions: a choice among those for which the player may make a room, or the ranking and
/// the winners of one, with what became of a game in it.
class OfficialPanel : public Component {
    Q_OBJECT
    Q_PROPERTY(QAbstractItemModel* rows READ Rows CONSTANT)
    Q_PROPERTY(Dravelin::PagedLoad* pages READ Pages CONSTANT)
    SHOWN_VALUE(QString, title, {})
    SHOWN_VALUE(QString, subtitle, {})
    SHOWN_VALUE(QString, summary, {})
    /// It offers a choice, and no ranking.
    SHOWN_VALUE(bool, selecting, false)
    SHOWN_VALUE(bool, winners, false)

public:
    /// Takes the id and the title of the chosen competition.
    using Choose = std::function<void(int, const QString&)>;

    RecordRows<Results::ResultRow, &Results::ResultRow::id>* Rows() { return &m_rows; }
    PagedLoad* Pages() { return &m_pages; }

    void OpenChoices(const ResultsContext& account, PublicLobbyBridge& bridge, Choose selected);
    /// `game` may be null: then nothing is said of it. Without a title it has its number.
    void OpenResult(const ResultsContext& account, PublicLobbyBridge& bridge, const QUuid& game, int competition,
                    const QString& name);
    Q_INVOKABLE void Close() { hide(element()); }
    Q_INVOKABLE void Switch(bool toWinners);
    Q_INVOKABLE void Select(const QString& id);

protected:
    void OnFrame() override;
    void OnHidden() override { Clear(); }

private:
    void Open(const ResultsContext& account, PublicLobbyBridge& bridge);
    void Clear();
    Task<> Load(PagedLoad::Part part);
    Task<> LoadChoices(Scope load);
    Task<> LoadRanks(Scope load);
    Task<QList<OfficialRank>> NextRanks(Scope load);
    /// The ranking does not wait for it.
    Task<> LoadGame();

    std::optional<ResultsContext> m_owner;
    QPointer<PublicLobbyBridge> m_host;
    Choose m_choose;
    QUuid m_game;
    int m_competition = 0;
    /// They come all at once, and are shown a page at a time.
    std::optional<QList<OfficialRank>> m_allWinners;
    RecordRows<Results::ResultRow, &Results::ResultRow::id> m_rows;
    /// A cursor is the number of the last page of the choices, or the last rank shown.
    PagesAfter<int> m_pages{this, [this](auto part) { return Load(part); }};
    LoadScope m_gameLoad{this};
};

} // namespace Dravelin::Competitions
