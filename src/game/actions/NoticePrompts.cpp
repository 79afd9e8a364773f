#include "game/actions/NoticePrompts.h"

#include "game/board/GameLink.h"

namespace Dravelin {
namespace {

QString LastCardName(int card) {
    static const QMap<int, QString> names{{1, "جعل هویت"}, {2, "خلع سلاح"}, {3, "آب حیات"}, {4, "افشاگر"}};
    return names.value(card, "سکوت مطلق");
}

} // namespace

QML_COMPONENT(ConstantinLivePlayerManager)
QML_COMPONENT(EfshaRoleManager)
QML_COMPONENT(NostradamoosinformationManager)
QML_COMPONENT(LastCardSelectManager)

void ConstantinLivePlayerManager::Show(int idInRoom) {
    ShowPlayer(idInRoom, txtPlayerNumber, txtPlayerName);
    Open();
}

void EfshaRoleManager::Show(int idInRoom, int roleID) {
    ShowPlayer(idInRoom, txtPlayerNumber, txtPlayerName);
    setText(txtRoleName, GameLink::RoleName(roleID));
    Open();
}

void NostradamoosinformationManager::Show(const QList<int>& seats, int DerazCount, int ShahrCount,
                                          bool sidesWithDeraz) {
    for (qsizetype index = 0; index < playerRows.size(); ++index) {
        QQuickItem* row = playerRows[index];
        setShown(row, index < seats.size());
        if (index < seats.size())
            ShowPlayer(seats[index], valueOf(row, "number").value<QQuickItem*>(),
                       valueOf(row, "name").value<QQuickItem*>());
    }
    setText(txtDerazCount, QString::number(DerazCount));
    setText(txtShahrCount, QString::number(ShahrCount));
    setText(txtFan, sidesWithDeraz ? "طرفدار دراز" : "طرفدار شهروندان");
    Open();
}

void LastCardSelectManager::Show(int lastCard) {
    setText(txtCardName, LastCardName(lastCard));
    Open();
}

} // namespace Dravelin
