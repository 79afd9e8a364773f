#include "voice/older/AdminRoomListener.h"

#include "core/Log.h"
#include "core/Time.h"
#include "protocol/messages/Fields.h"
#include "protocol/messages/Message.h"
#include "voice/wire/SharedVoiceWire.h"

#include <QUuid>

#include <algorithm>

namespace Dravelin {
namespace {

using namespace std::chrono_literals;

constexpr auto LongestWaitForGrant = 8s;
constexpr auto LongestWaitForRenewal = 25s;
constexpr auto TimeBetweenRenewals = 10s;
constexpr auto TimeBetweenRegistrations = 5s;
constexpr auto LongestWaitForRegistration = 20s;

constexpr qsizetype ReplyFields = 5;
constexpr int FirstListener = 100;
constexpr int LastListener = 99'999;
constexpr qsizetype TokenLength = 64;
constexpr size_t MostSpeakers = 128;
constexpr int LastSpeaker = 127;
constexpr int LastPort = 65'535;

const QString InvalidReply = "پاسخ شنود نامعتبر است.";
const QString NotStarted = "راه‌اندازی شنود انجام نشد.";

std::optional<int> ReadNumber(QStringView text, int lowest, int highest) {
    const std::optional<int> number = ParseInteger(text);
    return number && *number >= lowest && *number <= highest ? number : std::nullopt;
}

bool IsToken(const QString& text) {
    return text.size() == TokenLength &&
           std::ranges::all_of(text, [](QChar each) { return each.unicode() < 0x80 && std::isxdigit(each.unicode()); });
}

QString RefusalFor(int result) {
    switch (result) {
    case 0: return "شنود متوقف شد.";
    case -1: return "شنود جدید فقط برای مدیران سطح ۴ و بالاتر مجاز است.";
    case -2: return "برای شنود جدید نباید صندلی بازیکن، گاد یا عضویت تماشاگر داشته باشید.";
    default: return "درخواست شنود پذیرفته نشد.";
    }
}

} // namespace

AdminRoomListener::AdminRoomListener(const QHostAddress& serverAddress, int senderPort, Callbacks room)
    : m_server(serverAddress), m_firstPort(senderPort), m_room(std::move(room)),
      m_requestId(QUuid::createUuid().toString(QUuid::Id128)), m_lastReply(Time::Steady()) {
    Send(true);
}

void AdminRoomListener::Send(bool enabled) {
    m_room.sendControl(Message::CreateMessageListenToRoom2(enabled, m_requestId));
}

void AdminRoomListener::HandleReply(const QStringList& reply) {
    if (m_isClosed || reply.size() != ReplyFields || reply[0] != m_requestId)
        return;
    const std::optional<int> result = ParseInteger(reply[1]);
    if (!result)
        return Finish(InvalidReply);
    if (result != 1)
        return Finish(RefusalFor(*result), false);
    const std::optional<int> listenerId = ReadNumber(reply[2], FirstListener, LastListener);
    if (!listenerId || !IsToken(reply[3]))
        return Finish(InvalidReply);
    const std::optional<std::vector<int>> speakers = ReadSpeakers(reply[4]);
    if (!speakers)
        return Finish("فهرست کانال‌های شنود نامعتبر است.");

    const Grant grant{*listenerId, reply[3], *speakers};
    if (!m_grant)
        Begin(grant);
    else if (m_grant != grant)
        return Finish("اتصال شنود تغییر کرده است؛ دوباره شنود را فعال کنید.");
    m_lastReply = Time::Steady();
}

std::optional<std::vector<int>> AdminRoomListener::ReadSpeakers(const QString& text) const {
    std::vector<int> speakers;
    for (const QStringView each : QStringView(text).split(u',')) {
        const std::optional<int> speaker = ReadNumber(each, 0, std::min(LastSpeaker, LastPort - m_firstPort));
        if (!speaker || speakers.size() == MostSpeakers || std::ranges::count(speakers, *speaker))
            return std::nullopt;
        speakers.push_back(*speaker);
    }
    return speakers;
}

void AdminRoomListener::Begin(const Grant& grant) {
    try {
        const QByteArray registration = "cn2," + QByteArray::number(grant.listenerId) + ',' + grant.token.toLatin1();
        m_ports.emplace(m_server, m_firstPort, SpeakerPorts::Registration{registration, TimeBetweenRegistrations, {}},
                        [this](int speaker, QByteArrayView datagram) { Queue(speaker, datagram); });
    } catch (const std::system_error&) {
        Log::CurrentError("Voice");
        return Finish(NotStarted);
    }
    for (const int speaker : grant.speakers) {
        if (!m_ports->Open(speaker))
            return Finish(NotStarted);
    }
    m_grant = grant;
    m_nextRenewal = Time::Steady() + TimeBetweenRenewals;
    m_room.showNotice("مجوز شنود صادر شد؛ در حال اتصال صدا.");
}

void AdminRoomListener::Queue(int speaker, QByteArrayView datagram) {
    if (datagram.size() < SharedVoiceWire::SmallestAudio)
        return;
    const std::lock_guard lock(m_gate);
    // Wakes the frames, which play it.
    if (m_frames.empty())
        MainThread::Post({});
    while (!m_frames.empty() && (m_frames.size() == MostFrames || m_bytes + datagram.size() > MostBytes)) {
        m_bytes -= m_frames.front().bytes.size();
        m_frames.pop_front();
        ++m_dropped;
    }
    m_frames.push_back({speaker, datagram.toByteArray(), Time::Steady()});
    m_bytes += datagram.size();
}

std::optional<AdminRoomListener::AudioFrame> AdminRoomListener::TakeFrame() {
    const std::lock_guard lock(m_gate);
    if (m_frames.empty())
        return std::nullopt;
    AudioFrame frame = std::move(m_frames.front());
    m_frames.pop_front();
    m_bytes -= frame.bytes.size();
    return frame;
}

void AdminRoomListener::Tick(bool connectionEligible) {
    if (m_isClosed)
        return;
    const Moment now = Time::Steady();
    if (!connectionEligible)
        return Finish("شنود به‌علت تغییر اتصال یا دسترسی متوقف شد.");
    if (!m_grant) {
        if (now - m_lastReply > LongestWaitForGrant)
            Finish("پاسخ شنود دریافت نشد؛ ممکن است این سرور فقط شنود قدیمی را پشتیبانی کند.");
        return;
    }
    if (m_ports->HasFailed() || m_ports->LongestSilence() > LongestWaitForRegistration)
        return Finish("ارتباط صوت شنود قطع شد؛ دوباره تلاش کنید.");
    if (now - m_lastReply > LongestWaitForRenewal)
        return Finish("مجوز شنود تمدید نشد.");
    if (!m_isHeard && m_ports->AreRegistered()) {
        m_isHeard = true;
        m_room.showNotice("شنود اتاق فعال شد.");
    }
    if (now >= m_nextRenewal) {
        m_nextRenewal = now + TimeBetweenRenewals;
        Send(true);
    }
    Play();
}

void AdminRoomListener::Play() {
    for (int left = MostPlayedAtOnce; left > 0; --left) {
        const std::optional<AudioFrame> frame = TakeFrame();
        if (!frame)
            return;
        if (Time::Steady() - frame->received > OldestFrame || !m_room.playFrame(*this, frame->speaker, frame->bytes))
            ++m_dropped;
    }
}

void AdminRoomListener::Stop() {
    Finish("شنود متوقف شد.");
}

void AdminRoomListener::Finish(const QString& notice, bool tellsRoom) {
    if (m_isClosed)
        return;
    Dispose();
    if (tellsRoom)
        Send(false);
    m_room.showNotice(notice);
}

void AdminRoomListener::Dispose() {
    if (std::exchange(m_isClosed, true))
        return;
    m_ports.reset();
    m_frames.clear();
    m_bytes = 0;
    m_room.stopPlayback(*this);
}

} // namespace Dravelin
