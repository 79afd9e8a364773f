import QtQuick
import Dravelin.Services
import Dravelin.Ui

// The account's gems and keys.
Row {
    spacing: Theme.step

    BalancePresenter { txtGem: gems; txtKey: keys }
    CurrencyChip { id: gems; objectName: "pageGems"; kind: CurrencyChip.Gem }
    CurrencyChip { id: keys; kind: CurrencyChip.Key }
}
