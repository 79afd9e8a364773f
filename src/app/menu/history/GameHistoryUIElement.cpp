#include "app/menu/history/GameHistoryUIElement.h"

#include "protocol/records/Games.h"
#include "rooms/common/RoomRules.h"
#include "scenarios/catalog/ScenarioPresentationNames.h"
#include "ui/text/PersianDates.h"
#include "ui/text/TextValueBinder.h"

namespace Dravelin {

QML_COMPONENT(GameHistoryUIElement)

namespace {

constexpr std::array Winners{"برنده: شهر", "برنده: دراز", "برنده: جک", "برنده: قاتل حرفه‌ای",
                             "برنده: شرلوک"};
constexpr std::array NewerWinners{"برنده: شهر", "برنده: دراز", "برنده: مستقل"};

QString ScenarioName(int scenario) {
    return TextValueBinder::GetTextValue(TopicLanguage::SenarioName, scenario);
}

} // namespace

void GameHistoryUIElement::Bind(const UserGameHistory& history) {
    setRichText(txtRoomName, history.Name);
    setText(txtViewer, QString::number(history.TotalViewerCount));
    setText(txtDate, InPersianCalendar(history.DateStart, "yyyy/MM/dd  HH:mm"));
    Publish(isClassic, !NewScenariosClient::ScenarioHistoryPresentation::IsNewArchive(history.Senario, history.Works));
    if (isClassic)
        BindClassic(history);
    else
        BindNewer(history);
}

void GameHistoryUIElement::BindClassic(const UserGameHistory& history) {
    Publish(scenario, ScenarioName(history.Senario).isEmpty() ? 0 : history.Senario);
    Publish(winner, size_t(history.WinnerID) < Winners.size() ? history.WinnerID : 0);
    setText(txtSenario, ScenarioName(scenario));
    setText(txtWinner, Winners[winner]);
}

void GameHistoryUIElement::BindNewer(const UserGameHistory& history) {
    Publish(scenario, history.Senario);
    Publish(winner, size_t(history.WinnerID) < NewerWinners.size() ? history.WinnerID : -1);
    setText(txtSenario, RoomRules::ScenarioName(scenario));
    setText(txtWinner, winner < 0 ? "بدون برنده" : NewerWinners[winner]);
}

} // namespace Dravelin
