#pragma once

#include "engine/scene/Component.h"
#include "ui/lists/VirtualRows.h"

namespace Dravelin {

/// What somebody did, as the server tells it to team mates, moderators and the audience, or what a viewer wrote.
struct ActionEcho {
    QString text;
    /// The seat as players count it; a viewer has none.
    QString number;
    /// Whether it closes by itself when `TimeOut` is over.
    bool isForcedClode = false;
    double curentTime = 0;
};

/// The row of one echo.
class PanelActionLoopBack : public Component {
    Q_OBJECT
    ELEMENT(txtDetail)
    ELEMENT(txtNumber)
    ELEMENT(txtTime)
    SHOWN_VALUE(bool, fromViewer, false)

public:
    static constexpr double TimeOut = 8;

    void Show(const ActionEcho& echo);
};

/// The board's echoes, the oldest first. Any number may arrive, so only those in sight have a row.
class ActionEchoes : public Component {
    Q_OBJECT
    REFERENCE(Dravelin::VirtualRows, rows)

public:
    /// Echoes that nobody closes would pile up without end; beyond so many the oldest goes, a viewer's line first.
    static constexpr qsizetype MostEchoes = 100;

    void Add(ActionEcho echo);
    Q_INVOKABLE void Close(int row);
    void Clear();

protected:
    void OnCreated() override;
    void OnFrame() override;

private:
    QList<ActionEcho> m_echoes;
};

} // namespace Dravelin
