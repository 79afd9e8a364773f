#include "app/menu/history/HistoryRows.h"

#include "protocol/records/Games.h"
#include "ui/text/PersianDates.h"
#include "ui/text/TextValueBinder.h"

namespace Dravelin {

QML_COMPONENT(GameHistoryUIElement)

namespace {

constexpr std::array Winners{"برنده: شهر", "برنده: دراز", "برنده: جک", "برنده: قاتل حرفه ای", "برنده: شرلوک"};

QString ScenarioName(int scenario) {
    return TextValueBinder::GetTextValue(TopicLanguage::SenarioName, scenario);
}

} // namespace

void GameHistoryUIElement::Bind(const UserGameHistory& history) {
    Publish(scenario, ScenarioName(history.Senario).isEmpty() ? 0 : history.Senario);
    Publish(winner, size_t(history.WinnerID) < Winners.size() ? history.WinnerID : 0);
    setValue(txtRoomName, "source", history.Name);
    setText(txtSenario, ScenarioName(scenario));
    setText(txtWinner, Winners[winner]);
    setText(txtViewer, QString::number(history.TotalViewerCount));
    setText(txtDate, InPersianCalendar(history.DateStart, "yyyy/MM/dd  HH:mm"));
}

} // namespace Dravelin
