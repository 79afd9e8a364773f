#include "game/actions/InquiryPanels.h"

#include "net/NetworkManager.h"

namespace Dravelin {

QML_COMPONENT(PanelInqury)
QML_COMPONENT(PanelInquryResault)

void PanelInqury::Show(int timeToshow) {
    timeToClose = timeToshow;
    const int wholeSeconds = timeToClose / 1000;
    show(element());
    m_closing.Stop();
    m_closing = After(wholeSeconds > 0 ? Seconds(wholeSeconds) : NextFrame(), [this] { hide(element()); });
}

bool PanelInquryResault::CountsIndependents() {
    const int scenario = NetworkManager::instance->gameMode;
    return scenario == GameMode::Jack || scenario == GameMode::Zudiac || scenario == GameMode::Sherlook;
}

void PanelInquryResault::Show(int deathCount, int shahrvandDeathcount, int derazDeathCount, int timeToshow,
                              int mostaghelDeathCount) {
    setText(txtDeathCount, QString::number(deathCount));
    setText(txtShahrvandDeathCount, QString::number(shahrvandDeathcount));
    setText(txtDerazDeathCount, QString::number(derazDeathCount));
    setText(txtMostaghelDeathCount, QString::number(mostaghelDeathCount));
    setShown(txtMostaghelDeathCount->parentItem(), CountsIndependents());
    PanelInqury::Show(timeToshow);
}

} // namespace Dravelin
