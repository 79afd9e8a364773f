#pragma once

#include "game/actions/TimedPrompt.h"
#include "protocol/messages/MessageGame.h"

namespace Dravelin {

/// Reports a living player to the game server, for one of a few reasons. Part of the game page.
class ReportWindow : public Component {
    Q_OBJECT
    SCENE_INSTANCE(ReportWindow, instance)
    ELEMENT(txtPlayerName)
    ELEMENT(txtPlayerNumber)
    ELEMENT(txtRemaining)
    /// The id of the chosen reason, or -1.
    SHOWN_VALUE(int, reason, -1)

public:
    void SelectPlayer(int idInRoomtarget, bool isDye);
    Q_INVOKABLE void SelectReason(int id) { Publish(reason, id); }
    Q_INVOKABLE void SendReport();

    int IdTarget = -1;
    /// For the whole run of the client.
    int RemainingReport = 5;

protected:
    void OnCreated() override;
};

/// The server's question whether the player agrees with somebody's report. Part of the game page.
class ReportAnswerWindow : public TimedPrompt {
    Q_OBJECT
    ELEMENT(txtTitle)
    ELEMENT(txtPlayerName)
    ELEMENT(txtIdinRoom)
    /// By reason id.
    SETTING(QStringList, titles, {})

public:
    ReportAnswerWindow() : TimedPrompt(5) {}

    /// Throws for a reason that has no title.
    void Show(int idtarget, int reporType, int questionId);
    Q_INVOKABLE void SendAgree() { Reply(MessageGame::CreateMessageReportAnswer(TargetID, QuestionID, true)); }
    Q_INVOKABLE void SendDisAgree() { Reply(MessageGame::CreateMessageReportAnswer(TargetID, QuestionID, false)); }

    int QuestionID = -1;
    int TargetID = -1;
};

/// Reports a member of a room to the backend, before the game has begun.
class ReportLobby : public Component {
    Q_OBJECT
    SCENE_INSTANCE(ReportLobby, instance)
    ELEMENT(txtDetail)

public:
    void ShowReportPanel(const QString& UsernameTarget, const QString& DisplaynameTarget, int Id, Action OnReportOk);
    Q_INVOKABLE void SendReport();

    QString usernameTarget;
    QString displaynameTarget;
    int id = -1;
    Action onReportOk;
};

} // namespace Dravelin
