/*
 * Gives the chat its rules from the social side and plays the part of friends who have no account
 * here. The constructor tells RealtimeService who may write to whom and what players are called,
 * then fills an empty archive with two talks. After that, an accepted message to a player without
 * an account goes through Receive, Read and Answer, with a timer per conversation between the
 * steps.
 */
#include "localserver/social/SimulatedFriends.h"

#include "localserver/backend/Backend.h"
#include "localserver/realtime/RealtimeService.h"
#include "localserver/social/SocialService.h"

#include <QUuid>

namespace Dravelin::Local {

using namespace Realtime;

namespace {

constexpr double SecondsToRead = 1.5;
constexpr double SecondsToAnswer = 2.5;
constexpr qint64 MinuteMs = 60'000;
constexpr int Evenings = 5;

/// Of the ready account. The first has written for days, the second a moment ago.
constexpr int OldFriend = 900'044;
constexpr int NewFriend = 900'043;

/// The friend begins, and then they take turns.
const char* const Evening[] = {
    "سلام! امشب هم بازی می‌کنی؟",
    "سلام، آره. ساعت نه خوب است؟",
    "عالی است. میز را من می‌سازم.",
    "این بار سناریوی کلاسیک باشد.",
    "باشد. یازده نفر دیگر هم پیدا می‌کنم.",
    "خبرم کن.",
    "میز آماده است، بیا.",
    "آمدم!",
    "عجب بازی‌ای بود 😄",
    "اصلاً فکر نمی‌کردم نقش تو این باشد.",
    "روز دوم نزدیک بود لو بروم.",
    "دفعهٔ بعد حواسم هست.",
    "فردا هم هستی؟",
    "اگر برسم، حتماً.",
};

const char* const Answers[] = {
    "باشد 👍",
    "چه خوب!",
    "الان سر میز هستم، بعد از بازی جواب می‌دهم.",
    "موافقم.",
    "یک دست بازی کنیم؟",
    "واقعاً؟ تعریف کن.",
    "تا چند دقیقهٔ دیگر می‌آیم.",
};

DirectSendRequest Saying(qint64 conversation, const char* text) {
    return {.ConversationId = conversation,
            .ClientMessageId = QUuid::createUuid().toString(QUuid::WithoutBraces),
            .ContentType = MessageContentType::Text,
            .Payload = text};
}

} // namespace

SimulatedFriends::SimulatedFriends(Services& services)
    : m_services(services), m_social(services.Get<SocialService>()), m_chat(services.Get<RealtimeService>()) {
    // Asks for the friendship at the moment of writing, so an ended one or a block counts at once.
    // Answer relies on this too.
    m_chat.mayWrite = [this](qint64 from, qint64 to) { return m_social.AreFriends(int(from), int(to)); };
    m_chat.nameOf = [&backend = services.Get<Backend>()](qint64 userId) {
        const std::optional<Account> player = backend.PlayerById(int(userId));
        return player ? player->profile.DisplayName : QString();
    };
    connect(&m_social, &SocialService::friendshipChanged, this,
            [this](int one, int other) { m_chat.PermissionsChanged(one, other); });
    connect(&m_chat, &RealtimeService::accepted, this, &SimulatedFriends::Receive);
    // An archive that holds any conversation is left as it is, so made-up talks are not added to
    // it.
    if (m_chat.archive.conversations.isEmpty())
        MakeUpTalks();
}

void SimulatedFriends::MakeUpTalks() {
    const qint64 player = m_services.Accounts().Ready().profile.ID;
    MessageArchive& archive = m_chat.archive;
    const qint64 now = Time::UtcNow().toMSecsSinceEpoch();

    MessageArchive::Conversation& old = archive.Between(OldFriend, player);
    for (int evening = 0; evening < Evenings; ++evening) {
        // Evening 0 begins five days ago and evening 4 one day ago. Each line adds three minutes
        // before it is stamped, so the first of the 14 lines stands at 3 minutes and the last at
        // 42.
        qint64 at = now - (Evenings - evening) * 24 * 60 * MinuteMs;
        for (int line = 0; line < int(std::size(Evening)); ++line) {
            MessageArchive::Entry& entry =
                *archive.Add(old, line % 2 ? player : OldFriend, Saying(old.id, Evening[line])).first;
            entry.isDelivered = true;
            entry.message.ServerTimestampUnixMs = at += 3 * MinuteMs;
        }
    }
    // Both sides have read to the end. The read mark and the logged receipt carry the same
    // sequence, so the conversation and its log agree.
    for (MessageArchive::Side& side : old.sides) {
        side.readThrough = old.LastSequence();
        old.Log({.ChangeType = RealtimeMessageType::ReadReceiptReceived,
                 .ReadReceipt = ReadReceiptReceived{old.id, side.userId, side.readThrough, now}});
    }

    // Unlike the old talk, this one is given no delivery flag and no read mark.
    MessageArchive::Conversation& fresh = archive.Between(NewFriend, player);
    archive.Add(fresh, NewFriend, Saying(fresh.id, "سلام! دیشب خیلی خوب بازی کردی."));
}

void SimulatedFriends::Receive(const DirectMessageReceived& message) {
    // A recipient with an account is left to read for themselves. That also ends the exchange: an
    // answer goes to such an account, so it sets off no further answer. The message is captured by
    // copy because it is used only after the delay.
    if (!m_services.Accounts().ById(int(message.RecipientUserId)))
        m_next[message.ConversationId].Start(SecondsToRead, [this, message] { Read(message); });
}

void SimulatedFriends::Read(const DirectMessageReceived& message) {
    const qint64 reader = message.RecipientUserId;
    // The request names no conversation, so this acknowledges up to 100 messages that wait for the
    // reader, whichever talk they belong to. Delivery is reported before reading.
    for (const DirectMessageReceived& pending : m_chat.Ask(reader, SyncPendingRequest{.Limit = 100}).Messages)
        m_chat.Ask(reader, DeliveryAckRequest{.DeliveryId = pending.DeliveryId, .MessageId = pending.MessageId});
    m_chat.Ask(reader, ReadUpToRequest{message.ConversationId, message.ConversationSequence});
    m_next[message.ConversationId].Start(SecondsToAnswer, [this, message] { Answer(message); });
}

void SimulatedFriends::Answer(const DirectMessageReceived& message) {
    // Four seconds have passed since the message came, and the friendship may have ended
    // meanwhile.
    if (m_chat.mayWrite(message.RecipientUserId, message.SenderUserId))
        m_chat.Ask(message.RecipientUserId,
                   Saying(message.ConversationId, Answers[message.MessageId % std::size(Answers)]));
}

} // namespace Dravelin::Local
