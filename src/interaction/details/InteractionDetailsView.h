#pragma once

#include "engine/scene/Component.h"
#include "scenarios/client/InteractionClientController.h"
#include "scenarios/client/InteractionJournalModel.h"
#include "scenarios/details/InteractionDetailsFormatter.h"
#include "ui/lists/RecordRows.h"

namespace Dravelin::NewScenariosClient {

/// What a player can look up about the running game, from its state now back to its first night. A button in the day's
/// tray opens it.
class InteractionDetailsView : public Component {
    Q_OBJECT
    Q_PROPERTY(QAbstractItemModel* rows READ Rows CONSTANT)
    ELEMENT(panel)
    TEMPLATE(templateLauncher)
    /// There are events before the last one shown, here or on the server.
    SHOWN_VALUE(bool, hasEarlier, false)
    /// The newest event is among those shown.
    SHOWN_VALUE(bool, isAtLatest, true)

public:
    /// Older ones are reached page by page.
    static constexpr qsizetype VisibleHistoryEntries = 60;

    /// One line of the panel.
    struct Row {
        QString Key;
        QString Category;
        QString Header;
        QString Body;
        std::optional<bool> Private;
        QList<int> ImageLayers;

        bool operator==(const Row&) const = default;
        RECORD(Key, Category, Header, Body, Private, ImageLayers)
    };

    void Initialize(InteractionClientController& state);
    void Clear();

    Q_INVOKABLE void Open();
    Q_INVOKABLE void Close();
    Q_INVOKABLE void ShowEarlier();
    Q_INVOKABLE void ShowLatest() { TurnTo(Newest); }

    QAbstractItemModel* Rows() { return &m_rows; }

signals:
    /// The journal, whose heading is this row, shows other events.
    void journalTurned(int heading);

protected:
    void OnDestroyed() override { Clear(); }

private:
    static constexpr qint64 Newest = std::numeric_limits<qint64>::max();

    void OnState(const InteractionProjection& state, bool gameChanged);
    void OnJournalPage(const InteractionProjection& page);
    void OnReceipt(const InteractionReceipt& receipt);

    void ShowLauncher(bool shown);
    void Refresh();
    void TurnTo(qint64 endId);
    void RequestEarlier();
    void ForgetRequest(const QString& status = {});
    static void AddSection(QList<Row>& rows, const QString& title, const QList<InteractionDetailRow>& details,
                           bool isPrivate);
    void AddJournal(QList<Row>& rows);

    QPointer<InteractionClientController> m_state;
    QPointer<QQuickItem> m_launcher;
    InteractionJournalModel m_journal;
    RecordRows<Row, &Row::Key> m_rows;

    qint64 m_endId = Newest;
    /// The oldest entry shown, 0 when there is none.
    qint64 m_firstVisible = 0;
    QString m_pageStatus;
    QUuid m_pageRequest;
    /// Where the journal turns to once the page has come.
    std::optional<qint64> m_pendingEndId;
};

} // namespace Dravelin::NewScenariosClient
