#pragma once

#include "chat/privatechat/PrivateChatDriver.h"
#include "chat/privatechat/session/ChatMediaText.h"
#include "ui/lists/ChatVirtualList.h"

namespace Dravelin::PrivateChat {

/// The window of the private chat. It shows the session's snapshot, and asks the session for whatever the player wants.
class PrivateChatWindow : public Component {
    Q_OBJECT
    Q_MOC_INCLUDE("ui/lists/ChatVirtualList.h")
    REFERENCE(Dravelin::ChatVirtualList, messages)
    REFERENCE(Dravelin::ChatVirtualList, conversations)
    /// A message's row that is never seen, by which the heights are known.
    ELEMENT(measureRow)
    /// Its "text" is what the player writes.
    ELEMENT(input)

    SHOWN_VALUE(QString, status, {})
    /// What the player has tried last and why it failed, until the next attempt.
    SHOWN_VALUE(QString, failure, {})
    SHOWN_VALUE(QString, peerName, {})
    SHOWN_VALUE(qint64, selected, 0)
    SHOWN_VALUE(int, conversationCount, 0)
    /// Whether the user has more conversations than those here is not known yet.
    SHOWN_VALUE(bool, isListOpen, false)
    /// Why it will not be known soon.
    SHOWN_VALUE(QString, listError, {})
    SHOWN_VALUE(int, messageCount, 0)
    /// The open conversation takes messages, if not this moment.
    SHOWN_VALUE(bool, isWritable, false)
    SHOWN_VALUE(bool, canSend, false)
    SHOWN_VALUE(bool, canArchive, false)
    SHOWN_VALUE(bool, hasOlder, false)
    SHOWN_VALUE(bool, isLoading, false)
    SHOWN_VALUE(bool, isListShown, true)
    SHOWN_VALUE(bool, isPickerShown, false)
    /// The own message that was tapped may be changed or taken back.
    SHOWN_VALUE(bool, hasActions, false)
    /// The message that they would change.
    SHOWN_VALUE(QString, tappedKey, {})
    SHOWN_VALUE(bool, canEdit, false)
    SHOWN_VALUE(bool, canResend, false)
    SHOWN_VALUE(bool, isEditing, false)
    /// The edited message is on its way.
    SHOWN_VALUE(bool, isSaving, false)

public:
    static constexpr int MaximumMessageLength = 1000;

    /// Opens the conversation with that user, as soon as there is a link.
    void OpenPeer(qint64 peer);

    Q_INVOKABLE void ToggleList();
    Q_INVOKABLE void TogglePicker();
    Q_INVOKABLE void Refresh();
    Q_INVOKABLE void Choose(const QString& conversation) { Choose(conversation.toLongLong()); }
    void Choose(qint64 conversation);
    Q_INVOKABLE void Older();
    Q_INVOKABLE void ConfirmArchive() { Forget(ArchiveAsync()); }
    Q_INVOKABLE void SendInput();
    Q_INVOKABLE void SendEmoji(int emoji) {
        SendMedia([=] { return ChatMediaText::Emoji(emoji); });
    }
    Q_INVOKABLE void SendSticker(int pack, const QString& key) {
        SendMedia([&] { return ChatMediaText::Sticker(pack, key); });
    }
    Q_INVOKABLE void ShowActions(const QString& key);
    /// Shows more of a long message.
    Q_INVOKABLE void ReadOn(const QString& key);
    Q_INVOKABLE void EditSelected();
    Q_INVOKABLE void DeleteSelected();
    Q_INVOKABLE void ResendSelected();
    Q_INVOKABLE void CancelAction();
    /// Undoes the topmost thing; the window itself when there is none.
    Q_INVOKABLE void GoBack();
    Q_INVOKABLE void OnInputChanged();
    Q_INVOKABLE void OnInputSelected();

signals:
    void closeRequested();
    /// The input has another text, at whose end the player goes on.
    void inputReplaced();

protected:
    void OnShown() override;
    void OnFrame() override;
    void OnHidden() override;

private:
    /// What the player writes in a conversation, which stays there.
    struct Draft {
        QString text;
        /// Of the message whose text has come back, until that changes: the service may have it all the same.
        QUuid messageId;
        /// While there is one, the input shows `change`, its new text, and `text` waits.
        std::optional<ChatMessageView> edited;
        QString change;
    };

    /// A message, or a chunk of one that is longer than this client sends any.
    struct Row : ChatMessageView {
        int chunk = 0;
        /// There may be more, but none that is shown.
        bool isLast = true;
    };

    /// By which a row's height may change: the version, and whether it waits, has failed, is deleted and is the last.
    using Look = std::tuple<int, bool, bool, bool, bool>;
    struct Measured {
        Look look{-1, false, false, false, false};
        float height = 0;
    };

    ChatSessionCore* Session() const;
    void Draw();
    void DrawControls(const ChatSnapshot& snapshot);
    void DrawLists(const ChatSnapshot& snapshot);
    void DrawMessages(const ChatSnapshot& snapshot, bool isOther, bool followsEnd = true);
    void DrawConversations(const ChatSnapshot& snapshot);
    void OpenPendingPeer(const ChatSnapshot& snapshot);
    qreal Width() const { return messages ? messages->Width() : 0; }
    /// The heights of the drawn messages hold for another one.
    bool HasNewWidth() const { return std::abs(Width() - m_seenWidth) > 1; }
    float Measure(const Row& row, qint64 userId);
    /// Shows the row's chunk of the text.
    static void Bind(QQuickItem* item, Row row, qint64 userId);
    void HideActions();
    void ResetComposer();
    void ShowDraft();
    /// The message of the open conversation with that value in a field.
    const ChatMessageView* Find(auto field, const auto& value) const;

    using Operation = std::function<Task<>(ChatSessionCore&)>;
    /// Gives what the player is told when it fails, after its name; nothing when it succeeds.
    Task<QString> TryAsync(Scope scope, QString name, Operation operation);
    /// Only the last one counts.
    Task<> LoadAsync(QString name, Operation operation);
    /// Tells why not, unless there is nothing to send.
    bool MaySend(const QString& text);
    void SendMedia(const std::function<QString()>& tag);
    Task<> SendAsync(QString text);
    /// Puts the text of a message that is nowhere else into the draft.
    void TakeBack(qint64 conversation, const QString& text, const QUuid& messageId);
    Task<> EditAsync(ChatMessageView message, QString text);
    Task<> ChangeAsync(QString name, Operation operation);
    Task<> ArchiveAsync();
    Task<> ReadAsync(qint64 conversation, qint64 sequence);

    qint64 m_pendingPeer = 0;
    qint64 m_seenRevision = -1;
    qreal m_seenWidth = 0;
    QList<Row> m_drawn;
    /// How many more chunks of a message the player has asked for, by its key.
    QHash<QString, int> m_moreChunks;
    QList<ChatConversationView> m_listed;
    /// The rows that are drawn, by their keys.
    QHash<QString, Measured> m_measured;
    std::optional<ChatMessageView> m_tapped;
    /// By conversation.
    QHash<qint64, Draft> m_drafts;
    /// The conversations whose edited messages are on their way.
    QSet<qint64> m_saving;
    bool m_isReading = false;
    double m_readAt = 0;
    LoadScope m_view{this};
    LoadScope m_loads{this};
    std::optional<Scope> m_shown;
};

} // namespace Dravelin::PrivateChat
