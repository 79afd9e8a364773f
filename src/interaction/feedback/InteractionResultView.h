#pragma once

#include "engine/scene/Component.h"
#include "scenarios/client/InteractionClientController.h"

namespace Dravelin::NewScenariosClient {

/// Fills the classic results page after a game of a newer scenario. What was done in the game comes in pages, which it
/// asks for one after another.
class InteractionResultView : public Component {
    Q_OBJECT

public:
    /// It holds no further pages.
    static constexpr int MostPages = 64;
    /// A page is asked for so often, and then no more until a state comes.
    static constexpr int MostRequests = 4;

    /// Keeps the page of the result that the state carries.
    void Apply(const InteractionProjection& projection);
    /// Draws the results anew, if their page is shown.
    void Refresh();
    void Clear();

private:
    QString Headline() const;
    int PageCount() const { return std::min(m_result->PageCount, MostPages); }
    void RequestMissingPage();

    QUuid m_game;
    int m_scenario = 0;
    std::optional<InteractionGameResult> m_result;
    QMap<int, QList<InteractionWork>> m_pages;
    Timer m_nextRequest;
    int m_requests = 0;
};

} // namespace Dravelin::NewScenariosClient
