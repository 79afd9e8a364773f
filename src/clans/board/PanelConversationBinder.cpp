#include "clans/board/PanelConversationBinder.h"

#include "clans/board/ClanChatDarkMessage.h"
#include "clans/pages/ClansManager.h"
#include "core/Time.h"
#include "net/chat/ProfanityFilter.h"
#include "services/legacy/MorvaneService.h"
#include "ui/Toast.h"
#include "ui/text/TextChunks.h"

namespace Dravelin::Clans {

QML_COMPONENT(PanelConversationBinder)

void PanelConversationBinder::OnCreated() {
    if (properties)
        connect(properties, &PropertiesClanMessage::deleted, this, &PanelConversationBinder::RemoveItem);
}

void PanelConversationBinder::OnHidden() {
    RemotePage::OnHidden();
    m_link.reset();
    drawConversation({});
    if (properties)
        properties->Close();
}

void PanelConversationBinder::ShowChatRooms() {
    const std::optional<Clan>& clan = ClansManager::instance->LastShowedClan;
    if (!clan || !ClanStanding::Current().MayOpenBoard(*clan))
        return;
    show(element());
    // What is being written for another clan does not get here.
    if (std::exchange(m_clan, clan->id) != clan->id)
        setText(txtSendMessage, {});
    Retry();
}

void PanelConversationBinder::Retry() {
    m_link.reset();
    m_catchUp.End();
    m_missedAfter.reset();
    drawConversation({});
    MorvaneService::instance->GetClanMessages(m_clan, -1, Reading([this](bool ok, const Page& newest) {
                                                  if (!ok || !newest)
                                                      return false;
                                                  drawConversation(*newest);
                                                  ConnectToRealTimeChat();
                                                  return true;
                                              }));
}

void PanelConversationBinder::ConnectToRealTimeChat() {
    m_link = std::make_unique<ClientService>(m_clan, nullptr);
    connect(m_link.get(), &ClientService::subscribed, this, &PanelConversationBinder::CatchUp);
    connect(m_link.get(), &ClientService::received, this,
            [this](const ClanMessage& message) { RefreshListView(message, true); });
    connect(m_link.get(), &ClientService::deleted, this, &PanelConversationBinder::RemoveItem);
}

void PanelConversationBinder::CatchUp() {
    // Whatever is newer when the answer comes, the link has told of meanwhile. An earlier reading that has not come to
    // its end leaves its part to this one.
    const int last = m_rows.isEmpty() ? 0 : m_rows.last().Id();
    m_missedAfter = std::min(last, m_missedAfter.value_or(last));
    CatchUpBefore(-1, {}, m_catchUp.Begin({}));
}

void PanelConversationBinder::CatchUpBefore(int messageId, QList<ClanMessage> missed, Scope reading) {
    const auto use = [=, this](bool ok, const Page& page) mutable {
        if (reading.IsOver())
            return;
        if (!ok || !page)
            return m_again.Start(ClientService::RetrySeconds, [=, this] {
                if (!reading.IsOver())
                    CatchUpBefore(messageId, missed, reading);
            });
        missed += *page;
        const bool isJoined = !missed.isEmpty() && missed.last().Id <= *m_missedAfter;
        // What is being read keeps its place, also after a long break.
        if (!isJoined && !page->isEmpty() && missed.size() < MostMissed && IsReadingOlder())
            return CatchUpBefore(missed.last().Id, missed, reading);
        // Some may have been deleted. Unless it is joined, nothing older is kept.
        const int last = *std::exchange(m_missedAfter, std::nullopt);
        const int first = missed.isEmpty() ? 0 : missed.last().Id;
        m_rows.removeIf([&](const Row& row) { return row.Id() < first ? !isJoined : row.Id() <= last; });
        loadNextPaging(missed);
        if (isJoined)
            return;
        SetOutcome(true);
        Publish(hasOlder, !m_rows.isEmpty());
        Draw(true);
    };
    MorvaneService::instance->GetClanMessages(m_clan, messageId, use, false);
}

void PanelConversationBinder::LoadMoreMessage() {
    if (loading || !hasOlder || m_rows.isEmpty())
        return;
    const int first = m_rows.first().Id();
    const auto use = [this, first](bool ok, const Page& older) {
        // After a long break the list may have begun anew.
        if (ok && older && !m_rows.isEmpty() && m_rows.first().Id() == first)
            Publish(hasOlder, loadNextPaging(*older));
        return ok && older;
    };
    MorvaneService::instance->GetClanMessages(m_clan, first, Continuing(use));
}

void PanelConversationBinder::SendMessage() {
    const QString text = ClansManager::WithPersianYeh(textOf(txtSendMessage));
    if (isSending || text.trimmed().isEmpty())
        return;
    if (text.size() > LongestMessage)
        return Toast::Show("متن پیام نباید بیشتر از ۱۰۰۰ کاراکتر باشد.");
    if (text != textOf(txtSendMessage))
        setText(txtSendMessage, text);
    if (ProfanityFilter::instance && ProfanityFilter::instance->ContainsProfanity(text))
        return Toast::Show(
            "حاوی کلمات ممنوع و توهین آمیز؛ در سابقه ثبت شد و در صورت تکرار برای مدیران ارسال و حساب شما تعلیق می‌گردد!",
            4);

    Publish(isSending, true);
    setText(txtSendMessage, {});
    const LoginData& player = CachedAccount();
    ClanMessage message{.ClanID = m_clan,
                        .UserID = player.ID,
                        .MessageDate = Time::UtcNow().toLocalTime(),
                        .Message = text,
                        .DisplayName = player.DisplayName,
                        .Avatar = QString::number(player.Avatar)};
    const auto use = [self = QPointer(this), message](bool ok, int id) mutable {
        if (!self)
            return;
        self->Publish(self->isSending, false);
        if (self->m_clan != message.ClanID)
            return;
        if (!ok) {
            const QString since = textOf(self->txtSendMessage);
            return setText(self->txtSendMessage, since.isEmpty() ? message.Message : message.Message + '\n' + since);
        }
        // The link has told of it already, as a rule.
        if (!self->IsActive() || self->IndexOf(id) >= 0)
            return;
        // The list has begun anew. With this one at its head, those between would never be read.
        if (self->hasOlder && !self->m_rows.isEmpty() && id < self->m_rows.first().Id())
            return;
        // The first reading has failed.
        if (!self->m_link)
            self->ConnectToRealTimeChat();
        if (!self->m_link->IsSubscribed())
            self->CatchUp();
        message.Id = id;
        self->RefreshListView(message, true);
    };
    MorvaneService::instance->AddMessage(message, use);
}

void PanelConversationBinder::Open(int messageId) {
    if (const int index = IndexOf(messageId); properties && index >= 0)
        properties->Bind(m_rows[index].message);
}

void PanelConversationBinder::drawConversation(const QList<ClanMessage>& newest) {
    m_rows.clear();
    m_deleted.clear();
    Publish(hasOlder, loadNextPaging(newest));
    Draw(true);
}

bool PanelConversationBinder::loadNextPaging(const QList<ClanMessage>& older) {
    const qsizetype known = m_rows.size();
    for (const ClanMessage& message : older)
        if (IndexOf(message.Id) < 0)
            Put(message);
    Draw(false);
    return m_rows.size() > known;
}

void PanelConversationBinder::RefreshListView(const ClanMessage& message, bool isNew) {
    const bool isKnown = IndexOf(message.Id) >= 0;
    if (!isKnown && !isNew)
        return;
    Put(message);
    Draw(!isKnown && message.UserID == CachedAccount().ID);
}

void PanelConversationBinder::RemoveItem(int messageId) {
    m_deleted.insert(messageId);
    const int index = IndexOf(messageId);
    if (index < 0)
        return;
    m_rows.removeAt(index);
    MeasureAgain(index);
    Draw(false);
}

int PanelConversationBinder::IndexOf(int messageId) const {
    const auto found = std::ranges::lower_bound(m_rows, messageId, {}, &Row::Id);
    return found != m_rows.end() && found->Id() == messageId ? int(found - m_rows.begin()) : -1;
}

void PanelConversationBinder::Put(const ClanMessage& message) {
    if (m_deleted.contains(message.Id))
        return;
    auto row = std::ranges::lower_bound(m_rows, message.Id, {}, &Row::Id);
    if (row == m_rows.end() || row->Id() != message.Id)
        row = m_rows.insert(row, {.key = QString::number(message.Id)});
    row->message = message;
    // Only the sender's own client keeps to the limit.
    row->message.Message = Shortened(message.Message);
    const int index = int(row - m_rows.begin());
    MeasureAgain(index);
    MeasureAgain(index + 1);
}

void PanelConversationBinder::MeasureAgain(int index) {
    if (index < m_rows.size())
        m_rows[index].height = 0;
}

void PanelConversationBinder::BindRow(QQuickItem* row, int index) const {
    const ClanMessage& message = m_rows[index].message;
    const bool beginsDay = index == 0 || DayOf(m_rows[index - 1].message) != DayOf(message);
    componentOf<ClanChatDarkMessage>(row)->Bind(message, CachedAccount().ID, beginsDay);
}

void PanelConversationBinder::Draw(bool toEnd) {
    Publish(messageCount, int(m_rows.size()));
    if (!ConversationListview || !measureRow)
        return;
    m_width = ConversationListview->Width();
    measureRow->setWidth(m_width);
    QStringList keys;
    QList<float> heights;
    for (int index = 0; index < m_rows.size(); ++index) {
        Row& row = m_rows[index];
        if (row.height == 0) {
            BindRow(measureRow, index);
            layOutNow(measureRow);
            row.height = float(measureRow->implicitHeight());
        }
        keys.append(row.key);
        heights.append(row.height);
    }
    const auto bind = [this](QQuickItem* row, int index) { BindRow(row, index); };
    ConversationListview->SetRows(keys, heights, bind, toEnd, true);
}

void PanelConversationBinder::OnFrame() {
    if (!ConversationListview)
        return;
    // What does not fill the page cannot be pulled.
    const bool isAllInSight =
        ConversationListview->FirstVisible() == 0 && ConversationListview->LastVisible() == m_rows.size() - 1;
    if (isAllInSight && !failed)
        LoadMoreMessage();
    if (std::abs(ConversationListview->Width() - m_width) <= 1)
        return;
    for (Row& row : m_rows)
        row.height = 0;
    Draw(false);
}

} // namespace Dravelin::Clans
