#include "game/actions/Reports.h"

#include "game/board/GameLink.h"
#include "net/NetworkManager.h"
#include "net/RoomPlayer.h"
#include "services/legacy/MorvaneService.h"
#include "settings/GameState.h"
#include "table/cards/CardEvents.h"
#include "ui/Toast.h"
#include "ui/text/InteractionText.h"
#include "ui/text/TextValueBinder.h"

namespace Dravelin {

QML_COMPONENT(ReportWindow)
QML_COMPONENT(ReportAnswerWindow)
QML_COMPONENT(ReportLobby)

void ReportWindow::OnCreated() {
    connect(&CardEvents::Get(), &CardEvents::reportAsked, this, &ReportWindow::SelectPlayer);
}

void ReportWindow::SelectPlayer(int idInRoomtarget, bool isDye) {
    if (ScenarioNeighbour* scenario = GameLink::NewerScenario()) {
        scenario->ActivateAbility("day.report.open", idInRoomtarget, true);
        return hide(element());
    }
    if (!isDye) {
        IdTarget = idInRoomtarget;
        SelectReason(-1);
        ShowPlayer(IdTarget, txtPlayerNumber, txtPlayerName);
        setText(txtRemaining, QString::number(RemainingReport));
    }
    setShown(element(), !isDye);
}

void ReportWindow::SendReport() {
    if (IdTarget < 0)
        return;
    if (!GameLink::IsUp() || NetworkManager::instance->phase != Phase::Game) {
        Toast::Show("خطا در ارتباط اینترنتی شما!");
    } else if (RemainingReport < 1) {
        Toast::Show("شما از حداکثر تعداد گزارشتان استفاده کرده اید!");
    } else if (reason < 0) {
        return;
    } else if (GameLink::SendOrTell(MessageGame::CreateMessageReport(GameLink::OwnSeat(), IdTarget, reason))) {
        --RemainingReport;
    }
    hide(element());
}

void ReportAnswerWindow::Show(int idtarget, int reporType, int questionId) {
    if (reporType < 0 || reporType >= titles.size())
        throw std::out_of_range("The report has an unknown reason.");
    QuestionID = questionId;
    TargetID = idtarget;
    setText(txtTitle, titles[reporType]);
    ShowPlayer(TargetID, txtIdinRoom, txtPlayerName);
    Open();
}

void ReportLobby::ShowReportPanel(const QString& UsernameTarget, const QString& DisplaynameTarget, int Id,
                                  Action OnReportOk) {
    constexpr int question = 2;
    usernameTarget = UsernameTarget;
    displaynameTarget = DisplaynameTarget;
    id = Id;
    onReportOk = std::move(OnReportOk);
    QString detail = TextValueBinder::GetTextValue(TopicLanguage::GameStrings, question);
    setText(txtDetail, detail.replace('*', InteractionText::Quoted(displaynameTarget)));
    show(element());
}

void ReportLobby::SendReport() {
    constexpr int noMessage = -1;
    if (!NetworkManager::instance->roomConnection || !GameState::instance->CashUserData)
        return;
    MorvaneService::instance->AddReport(usernameTarget, noMessage, true, RoomPlayer::IsCreator(),
                                        [reported = onReportOk](bool ok) {
                                            if (ok && reported)
                                                reported();
                                        });
}

} // namespace Dravelin
