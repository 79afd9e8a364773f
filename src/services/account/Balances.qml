import QtQuick
import Dravelin.Services
import Dravelin.Ui

// The account's gems and keys.
Row {
    property alias held: presenter.held
    readonly property alias gemChip: gems

    spacing: Theme.step

    BalancePresenter { id: presenter; txtGem: gems; txtKey: keys }
    CurrencyChip { id: gems; objectName: "pageGems"; kind: CurrencyChip.Gem }
    CurrencyChip { id: keys; kind: CurrencyChip.Key }
}
