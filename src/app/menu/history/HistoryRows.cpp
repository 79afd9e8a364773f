#include "app/menu/history/HistoryRows.h"

#include "media/pictures/ClanAppearanceView.h"
#include "protocol/records/Clan.h"
#include "protocol/records/Games.h"
#include "ui/text/TextValueBinder.h"

#include <QCalendar>

namespace Dravelin {

QML_COMPONENT(GameHistoryUIElement)
QML_COMPONENT(ClanMembershipHistoryUielement)

namespace {

constexpr std::array Winners{"برنده: شهر", "برنده: دراز", "برنده: جک", "برنده: قاتل حرفه ای", "برنده: شرلوک"};

QString InPersianCalendar(const QDateTime& time, const QString& format = "yyyy/MM/dd") {
    return time.toLocalTime().toString(format, QCalendar(QCalendar::System::Jalali));
}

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

void ClanMembershipHistoryUielement::Bind(const ClanMembershipHistory& record) {
    setText(Txt, record.clanName);
    setValue(imgAvatar, "key", ClanAppearanceView::Key(false, record.clanAvatar));
    setText(txtJoinDate, InPersianCalendar(record.joinDate));
    setText(txtLeftDate, record.leaveDate ? InPersianCalendar(*record.leaveDate) : "-");
    setText(txtJoinGameDount, QString::number(record.gameCount));
}

} // namespace Dravelin
