#include "chat/privatechat/window/PrivateChatWindow.h"

#include "assets/AssetDeliveryService.h"
#include "chat/privatechat/window/ChatConversationRow.h"
#include "chat/privatechat/window/ChatMessageRow.h"
#include "engine/scene/Elements.h"
#include "media/AssetSource.h"
#include "ui/Toast.h"
#include "ui/dialogs/UiConfirmation.h"
#include "ui/text/TextChunks.h"

#include <QGuiApplication>

namespace Dravelin::PrivateChat {

QML_COMPONENT(PrivateChatWindow)

namespace {

constexpr float ConversationHeight = 160;
constexpr double PauseBetweenReads = 0.5;
constexpr double PauseAfterFailure = 5;
constexpr const char* NotValid = "متن یا مقصد پیام معتبر نیست.";

} // namespace

ChatSessionCore* PrivateChatWindow::Session() const {
    const PrivateChatDriver* driver = PrivateChatDriver::Active;
    return driver && driver->Session() && !driver->Session()->IsStopped() ? driver->Session() : nullptr;
}

void PrivateChatWindow::OnShown() {
    m_shown = m_view.Begin({});
    PrivateChatDriver* driver = PrivateChatDriver::Active;
    if (!Session())
        return emit closeRequested();
    connect(driver, &PrivateChatDriver::published, this, &PrivateChatWindow::Draw);
    connect(driver, &PrivateChatDriver::changed, this, &PrivateChatWindow::Draw);
    // The window belongs to one session.
    connect(driver, &PrivateChatDriver::sessionEnded, this, &PrivateChatWindow::closeRequested);
    // A text may come back while the window is closed.
    connect(Session(), &ChatSessionCore::returned, this, &PrivateChatWindow::TakeBack, Qt::UniqueConnection);
    m_seenRevision = -1;
    Publish(isListShown, m_pendingPeer == 0);
    Draw();
}

void PrivateChatWindow::OnHidden() {
    if (PrivateChatDriver* driver = PrivateChatDriver::Active)
        driver->disconnect(this);
    if (ChatSessionCore* session = Session())
        session->CloseSelection();
    m_pendingPeer = 0;
    m_drawn.clear();
    m_measured.clear();
    m_isReading = false;
    Publish(isLoading, false);
    Publish(selected, 0);
    ResetComposer();
}

void PrivateChatWindow::Draw() {
    const ChatSessionCore* session = Session();
    if (!session)
        return emit closeRequested();
    const ChatSnapshot& snapshot = session->Snapshot();
    DrawControls(snapshot);
    if (snapshot.Revision != m_seenRevision || HasNewWidth())
        DrawLists(snapshot);
    OpenPendingPeer(snapshot);
}

void PrivateChatWindow::DrawControls(const ChatSnapshot& snapshot) {
    const ChatConversationView* open = snapshot.Selected();
    const PrivateChatDriver* driver = PrivateChatDriver::Active;
    Publish(status, driver->status);
    Publish(isListOpen, !snapshot.HasUnread);
    Publish(listError, isListOpen && driver->hasFailed ? driver->status : QString());
    Publish(isWritable, open && open->CanSend);
    Publish(isPickerShown, isPickerShown && isWritable);
    Publish(isSaving, open && m_saving.contains(open->Id));
    Publish(canSend, isWritable && !isSaving);
    Publish(canArchive, open && snapshot.Ready && !isLoading);
    Publish(hasOlder, snapshot.HasOlder);
    Publish(peerName, !open                            ? "گفتگوهای خصوصی"
                      : open->Name.trimmed().isEmpty() ? QString("#%1").arg(open->PeerId)
                                                       : open->Name);
}

void PrivateChatWindow::DrawLists(const ChatSnapshot& snapshot) {
    const bool isOther = snapshot.SelectedId != selected || m_seenRevision < 0;
    const bool wasLeft = selected > 0 && snapshot.SelectedId != selected;
    if (isOther)
        m_readAt = Time::Real() + PauseBetweenReads / 2;
    if (isOther || HasNewWidth())
        m_measured.clear();
    if (isOther)
        m_moreChunks.clear();
    m_seenRevision = snapshot.Revision;
    m_seenWidth = Width();
    Publish(selected, snapshot.SelectedId);
    DrawMessages(snapshot, isOther);
    if (isOther)
        ResetComposer();
    // What is stored shows before the service has answered.
    if (isOther && snapshot.Selected()) {
        Publish(isListShown, false);
        input->forceActiveFocus();
    } else if (wasLeft && selected == 0) {
        Publish(isListShown, m_pendingPeer == 0);
    }
    DrawConversations(snapshot);
}

void PrivateChatWindow::DrawConversations(const ChatSnapshot& snapshot) {
    m_listed = snapshot.Conversations;
    Publish(conversationCount, int(m_listed.size()));
    if (!conversations)
        return;
    QStringList ids;
    for (const ChatConversationView& conversation : std::as_const(m_listed))
        ids.append(QString::number(conversation.Id));
    conversations->SetRows(
        ids, QList<float>(ids.size(), ConversationHeight),
        [this](QQuickItem* row, int index) { componentOf<ChatConversationRow>(row)->Bind(m_listed[index], selected); },
        false, false);
}

void PrivateChatWindow::DrawMessages(const ChatSnapshot& snapshot, bool isOther, bool followsEnd) {
    m_drawn.clear();
    for (const ChatMessageView& message : snapshot.Messages) {
        // Only the rows in sight are cut: all of them, at each message that comes, would take too long.
        int last = m_moreChunks.value(message.Key);
        if (last > 0)
            last = std::min(last, int(TextChunks(message.Body, MaximumMessageLength).size()) - 1);
        for (int chunk = 0; chunk <= last; ++chunk)
            m_drawn.append({message, chunk, chunk == last});
    }
    Publish(messageCount, int(m_drawn.size()));
    if (!messages || !measureRow)
        return;
    QStringList keys;
    QList<float> heights;
    const QHash<QString, Measured> known = std::exchange(m_measured, {});
    for (const Row& row : std::as_const(m_drawn)) {
        const QString key = row.Key + '/' + QString::number(row.chunk);
        const Look look{row.Version, row.Queued, row.Failed, row.Deleted, row.isLast};
        Measured& measured = m_measured[key] = known.value(key);
        if (measured.look != look)
            measured = {look, Measure(row, snapshot.UserId)};
        keys.append(key);
        heights.append(measured.height);
    }
    messages->SetRows(
        keys, heights,
        [this, userId = snapshot.UserId](QQuickItem* row, int index) { Bind(row, m_drawn[index], userId); }, isOther,
        followsEnd);
}

void PrivateChatWindow::Bind(QQuickItem* item, Row row, qint64 userId) {
    const QStringList chunks = TextChunks(row.Body, MaximumMessageLength);
    row.Body = chunks[row.chunk];
    componentOf<ChatMessageRow>(item)->Bind(row, userId, row.isLast && row.chunk + 1 < chunks.size());
}

float PrivateChatWindow::Measure(const Row& row, qint64 userId) {
    measureRow->setWidth(m_seenWidth);
    Bind(measureRow, row, userId);
    layOutNow(measureRow);
    return float(measureRow->implicitHeight());
}

void PrivateChatWindow::OnFrame() {
    ChatSessionCore* session = Session();
    if (!session || !messages)
        return;
    session->SetKeepsAll(!messages->AtBottom() || isEditing);
    if (HasNewWidth())
        Draw();
    if (m_isReading || m_drawn.isEmpty() || isListShown || !session->Client().IsReady() || Time::Real() < m_readAt ||
        UiConfirmation::IsVisible() || QGuiApplication::applicationState() != Qt::ApplicationActive)
        return;
    qint64 highest = 0;
    for (int row = std::max(0, messages->FirstVisible()); row <= messages->LastVisible() && row < m_drawn.size(); ++row)
        highest = std::max(highest, m_drawn[row].Sequence);
    if (highest > session->ReadThrough(selected))
        Forget(ReadAsync(selected, highest));
}

Task<> PrivateChatWindow::ReadAsync(qint64 conversation, qint64 sequence) {
    const Scope view = *m_shown;
    m_isReading = true;
    bool hasFailed = false;
    try {
        co_await view(Session()->MarkReadAsync(conversation, sequence));
    } catch (const std::exception&) {
        hasFailed = true;
    }
    view.ThrowIfOver();
    m_isReading = false;
    m_readAt = Time::Real() + (hasFailed ? PauseAfterFailure : PauseBetweenReads);
}

void PrivateChatWindow::OpenPeer(qint64 peer) {
    m_pendingPeer = peer;
    if (IsActive())
        Draw();
}

void PrivateChatWindow::OpenPendingPeer(const ChatSnapshot& snapshot) {
    if (m_pendingPeer <= 0)
        return;
    if (const ChatConversationView* open = snapshot.Selected(); open && open->PeerId == m_pendingPeer)
        return Choose(open->Id);
    const bool isKnown = std::ranges::count(snapshot.Conversations, m_pendingPeer, &ChatConversationView::PeerId) > 0;
    // A new one may take long, and what is written meanwhile must reach nobody else. The closing leads back here.
    if (!isKnown && snapshot.SelectedId > 0)
        return Session()->CloseSelection();
    // Only a new conversation needs the link.
    if (!snapshot.Ready && !isKnown)
        return;
    Forget(LoadAsync("بازکردن گفتگو", [peer = std::exchange(m_pendingPeer, 0)](ChatSessionCore& core) {
        return core.OpenPeerAsync(peer);
    }));
}

Task<QString> PrivateChatWindow::TryAsync(Scope scope, QString name, Operation operation) {
    try {
        co_await scope(operation(*Session()));
        co_return QString();
    } catch (...) {
        scope.ThrowIfOver();
        co_return name + ": " + PrivateChatDriver::ErrorText(std::current_exception());
    }
}

Task<> PrivateChatWindow::LoadAsync(QString name, Operation operation) {
    if (!Session())
        co_return;
    const Scope load = m_loads.Begin({});
    Publish(isLoading, true);
    Publish(failure, {});
    const QString why = co_await TryAsync(load, name, operation);
    Publish(isLoading, false);
    if (!why.isEmpty() && selected == 0)
        Publish(isListShown, true);
    // The list covers the input.
    if (!why.isEmpty() && isListShown)
        Toast::Show(why);
    else if (!why.isEmpty())
        Publish(failure, why);
    Draw();
}

void PrivateChatWindow::Choose(qint64 conversation) {
    m_pendingPeer = 0;
    const bool isShown = conversation == selected;
    if (const ChatSessionCore* session = Session(); session && isShown) {
        Publish(isListShown, false);
        // Otherwise another one is about to show.
        if (!session->IsOpening())
            return;
    }
    // The one that shows may be off the list, and stays open for writing all the same.
    Forget(LoadAsync("بازکردن گفتگو", [conversation, isShown](ChatSessionCore& core) {
        return core.OpenConversationAsync(conversation, isShown);
    }));
}

void PrivateChatWindow::Older() {
    if (isLoading)
        return;
    Forget(LoadAsync("پیام‌های قدیمی‌تر", [](ChatSessionCore& core) { return core.OlderAsync(); }));
}

Task<> PrivateChatWindow::ArchiveAsync() {
    const Scope view = *m_shown;
    const qint64 conversation = selected;
    const bool isWanted = co_await view(UiConfirmation::Ask(
        this, "حذف گفتگو",
        "این گفتگو از فهرست شما حذف شود؟ این کار پیام‌های طرف مقابل را حذف نمی‌کند.",
        [this, conversation] { return selected == conversation && !isLoading; }, view.Token()));
    if (!isWanted || isLoading)
        co_return;
    co_await LoadAsync("حذف گفتگو", [conversation](ChatSessionCore& core) { return core.ArchiveAsync(conversation); });
}

void PrivateChatWindow::SendInput() {
    const QString text = textOf(input);
    const std::optional<ChatMessageView> edited = m_drafts[selected].edited;
    if (MaySend(text))
        Forget(edited ? EditAsync(*edited, text) : SendAsync(text));
}

void PrivateChatWindow::SendMedia(const std::function<QString()>& tag) {
    try {
        if (const QString text = tag(); MaySend(text))
            Forget(SendAsync(text));
    } catch (const std::logic_error&) {
        Publish(failure, NotValid);
    }
}

bool PrivateChatWindow::MaySend(const QString& text) {
    if (!canSend || !Session() || text.trimmed().isEmpty())
        return false;
    const auto media = ChatMediaText::TryParse(text);
    const AssetDeliveryService* assets = media ? FindReadyAssets() : nullptr;
    const bool isUnknown = media && !(assets && assets->Registry()->Contains(media->AssetKey));
    Publish(failure, text.size() > MaximumMessageLength ? "متن پیام نباید بیشتر از ۱۰۰۰ کاراکتر باشد."
                     : isUnknown                        ? NotValid
                                                        : "");
    return failure.isEmpty();
}

Task<> PrivateChatWindow::SendAsync(QString text) {
    const Scope view = *m_shown;
    const qint64 conversation = selected;
    const QUuid returned = text == textOf(input) ? m_drafts[conversation].messageId : QUuid();
    Publish(isPickerShown, false);
    input->forceActiveFocus();
    // It goes on when the window closes.
    const QString why = co_await TryAsync(view, "ارسال پیام", [&, this](ChatSessionCore& core) {
        Task<> sending = core.SendAsync(conversation, text, returned.isNull() ? QUuid::createUuid() : returned);
        if (text == textOf(input))
            setText(input, {});
        messages->Bottom();
        return sending;
    });
    if (!why.isEmpty() && conversation == selected)
        Publish(failure, why);
}

void PrivateChatWindow::TakeBack(qint64 conversation, const QString& text, const QUuid& messageId) {
    // An emoji or a sticker is quickly chosen anew.
    if (ChatMediaText::TryParse(text))
        return;
    Draft& draft = m_drafts[conversation];
    draft.messageId = draft.text.isEmpty() ? messageId : QUuid();
    draft.text = draft.text.isEmpty() ? text : text + '\n' + draft.text;
    if (conversation == selected)
        ShowDraft();
}

Task<> PrivateChatWindow::EditAsync(ChatMessageView message, QString text) {
    // It goes on when the window closes, and must leave the input then, too.
    const Scope edit(this, {});
    const qint64 conversation = selected;
    HideActions();
    m_saving.insert(conversation);
    Draw();
    const QString why = co_await TryAsync(edit, "ویرایش پیام", [&](ChatSessionCore& core) {
        return core.EditAsync(conversation, message.Id, message.Version, text);
    });
    m_saving.remove(conversation);
    std::optional<ChatMessageView>& edited = m_drafts[conversation].edited;
    // Whoever is told why, and sends it again, means the message as it shows now.
    if (const ChatMessageView* now = Find(&ChatMessageView::Id, message.Id); now && edited)
        edited = *now;
    if (why.isEmpty())
        edited.reset();
    if (conversation == selected) {
        ShowDraft();
        Publish(failure, why);
    }
    if (IsActive())
        Draw();
}

const ChatMessageView* PrivateChatWindow::Find(auto field, const auto& value) const {
    if (!Session())
        return nullptr;
    const QList<ChatMessageView>& all = Session()->Snapshot().Messages;
    const auto found = std::ranges::find(all, value, field);
    return found != all.end() ? &*found : nullptr;
}

void PrivateChatWindow::ReadOn(const QString& key) {
    ++m_moreChunks[key];
    if (const ChatSessionCore* session = Session())
        DrawMessages(session->Snapshot(), false, false);
}

void PrivateChatWindow::ShowActions(const QString& key) {
    const ChatMessageView* message = Find(&ChatMessageView::Key, key);
    const ChatSessionCore* session = Session();
    const bool isOwn = message && session && message->Sender == session->UserId;
    const bool isChangeable = isOwn && message->Id >= 1 && !message->Deleted && canSend;
    // What waits can be taken back, also while it holds up the others.
    if (!isChangeable && !(isOwn && message->Id < 1))
        return HideActions();
    m_tapped = *message;
    Publish(canEdit, isChangeable && !ChatMediaText::TryParse(message->Body));
    Publish(canResend, message->Failed);
    Publish(tappedKey, key);
    Publish(hasActions, true);
    Publish(isPickerShown, false);
}

void PrivateChatWindow::EditSelected() {
    const std::optional<ChatMessageView> message = std::exchange(m_tapped, {});
    Publish(hasActions, false);
    if (!message)
        return;
    Draft& draft = m_drafts[selected];
    draft.edited = message;
    draft.change = message->Body;
    ShowDraft();
    input->forceActiveFocus();
}

void PrivateChatWindow::DeleteSelected() {
    Publish(hasActions, false);
    if (const auto message = std::exchange(m_tapped, {}))
        Forget(ChangeAsync("حذف پیام", [message, conversation = selected](ChatSessionCore& core) {
            return message->Id < 1 ? core.DiscardAsync(conversation, message->ClientMessageId)
                                   : core.DeleteAsync(conversation, message->Id, message->Version);
        }));
}

void PrivateChatWindow::ResendSelected() {
    Publish(hasActions, false);
    if (const auto message = std::exchange(m_tapped, {}))
        Forget(ChangeAsync("ارسال پیام",
                           [message](ChatSessionCore& core) { return core.ResendAsync(message->ClientMessageId); }));
}

Task<> PrivateChatWindow::ChangeAsync(QString name, Operation operation) {
    if (!Session())
        co_return;
    Publish(failure, {});
    if (const QString why = co_await TryAsync(*m_shown, name, operation); !why.isEmpty())
        Publish(failure, why);
}

void PrivateChatWindow::CancelAction() {
    if (hasActions)
        return HideActions();
    m_drafts[selected].edited.reset();
    ShowDraft();
}

void PrivateChatWindow::HideActions() {
    m_tapped.reset();
    Publish(hasActions, false);
}

void PrivateChatWindow::ResetComposer() {
    HideActions();
    Publish(isPickerShown, false);
    ShowDraft();
}

void PrivateChatWindow::ShowDraft() {
    const Draft draft = m_drafts.value(selected);
    Publish(isEditing, draft.edited.has_value());
    Publish(failure, {});
    if (input)
        setText(input, isEditing ? draft.change : draft.text);
    emit inputReplaced();
}

void PrivateChatWindow::GoBack() {
    if (hasActions || isEditing)
        CancelAction();
    else if (isPickerShown)
        Publish(isPickerShown, false);
    else if (!isListShown)
        ToggleList();
    else
        emit closeRequested();
}

void PrivateChatWindow::ToggleList() {
    Publish(isListShown, !isListShown);
    Publish(isPickerShown, false);
}

void PrivateChatWindow::TogglePicker() {
    Publish(isPickerShown, isWritable && !isPickerShown);
    Publish(hasActions, false);
}

void PrivateChatWindow::Refresh() {
    if (PrivateChatDriver* driver = PrivateChatDriver::Active)
        driver->Refresh();
}

void PrivateChatWindow::OnInputChanged() {
    Draft& draft = m_drafts[selected];
    if (!draft.edited && draft.text != textOf(input))
        draft.messageId = QUuid();
    (draft.edited ? draft.change : draft.text) = textOf(input);
}

void PrivateChatWindow::OnInputSelected() {
    Publish(isPickerShown, false);
    Publish(hasActions, false);
}

} // namespace Dravelin::PrivateChat
