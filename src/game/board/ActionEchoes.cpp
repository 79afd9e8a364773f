#include "game/board/ActionEchoes.h"

#include "game/board/GameLink.h"
#include "ui/lists/NewestRows.h"

#include <cmath>

namespace Dravelin {

QML_COMPONENT(PanelActionLoopBack)
QML_COMPONENT(ActionEchoes)

namespace {

double SecondsLeft(const ActionEcho& echo) {
    return std::ceil(PanelActionLoopBack::TimeOut - echo.curentTime);
}

} // namespace

void PanelActionLoopBack::Show(const ActionEcho& echo) {
    Publish(fromViewer, echo.number.isEmpty());
    setRichText(txtDetail, echo.text);
    setText(txtNumber, echo.number);
    setText(txtTime, QString::number(SecondsLeft(echo)));
    setShown(txtTime, echo.isForcedClode);
}

void ActionEchoes::OnCreated() {
    rows->DrawRow = [this](QQuickItem* row, int index) {
        if (auto* panel = componentOf<PanelActionLoopBack>(row))
            panel->Show(m_echoes[index]);
    };
}

void ActionEchoes::Add(ActionEcho echo) {
    // A moderator's echoes always stay until they are closed.
    echo.isForcedClode = echo.isForcedClode && !GameLink::IsModerator();
    // What viewers write must not push out what players did.
    const auto line = std::ranges::find_if(m_echoes, &QString::isEmpty, &ActionEcho::number);
    if (m_echoes.size() >= MostEchoes && line != m_echoes.end())
        Close(int(line - m_echoes.begin()));
    AppendNewest(m_echoes, std::move(echo), MostEchoes, *rows);
}

void ActionEchoes::Close(int row) {
    if (row < 0 || row >= m_echoes.size())
        return;
    m_echoes.removeAt(row);
    rows->Remove(row);
}

void ActionEchoes::Clear() {
    m_echoes.clear();
    rows->Reset(0);
}

void ActionEchoes::OnFrame() {
    bool isNewSecond = false;
    for (qsizetype row = m_echoes.size() - 1; row >= 0; --row) {
        ActionEcho& echo = m_echoes[row];
        if (!echo.isForcedClode)
            continue;
        const double before = SecondsLeft(echo);
        echo.curentTime += Time::Delta();
        isNewSecond |= SecondsLeft(echo) != before;
        if (echo.curentTime >= PanelActionLoopBack::TimeOut)
            Close(int(row));
    }
    if (isNewSecond)
        rows->RefreshShown();
}

} // namespace Dravelin
