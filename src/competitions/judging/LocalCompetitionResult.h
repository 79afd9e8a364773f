#pragma once

#include "core/Json.h"
#include "results/report/JudgingNeighbour.h"

namespace Dravelin::Competitions {

/// A game's result as its room tells it in pages, before the backend has a report. Whatever contradicts itself, the
/// account or the game is refused by a JsonError, and the whole result with it.
class LocalCompetitionResult {
public:
    LocalCompetitionResult(const Json& firstPage, int user, QUuid game);

    /// A page that comes again must be the same.
    void Add(const Json& page);

    int PageCount() const { return m_first.pages; }
    bool IsComplete() const { return m_lines.size() == m_first.pages; }
    /// Only when it is complete.
    const Results::LocalResult& Value() const { return m_result; }

private:
    static constexpr int LinesPerPage = 16;

    struct Page {
        int userId = 0;
        QUuid gameGuid;
        QUuid competitionId;
        int page = 0;
        int pages = 1;
        /// How many lines the whole result has.
        int lineCount = 0;
        QList<Json> lines;
        RECORD(userId | AtLeast(1), gameGuid | Filled(), competitionId | Filled(), page | AtLeast(0),
               pages | Within(1, 8), lineCount | Within(0, 128), lines | UpTo(LinesPerPage))

        std::string_view Contradiction() const;
        /// The two are of one result.
        bool Fits(const Page& other) const;
    };

    void Keep(const Page& page);
    void Assemble();

    Page m_first;
    /// The account's role and what is told of it alone.
    QString m_role;
    Json m_personal;
    /// By page.
    QMap<int, QList<Json>> m_lines;
    Results::LocalResult m_result;
};

} // namespace Dravelin::Competitions
