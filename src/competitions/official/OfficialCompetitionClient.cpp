#include "competitions/official/OfficialCompetitionClient.h"

#include "competitions/lobby/PublicLobbyBridge.h"
#include "competitions/official/OfficialPanel.h"
#include "net/NetworkManager.h"
#include "rooms/create/CreatRoomManager.h"
#include "shell/LoaderHold.h"

namespace Dravelin::Competitions {

namespace {

struct Created {
    int competitionId = 0;
    QUuid roomId;
    qint64 baseCost = 0;
    RECORD(competitionId | Present(), roomId | Present() | Filled(), baseCost | Present() | Within(0, 0))
};

struct CreationState {
    QString state;
    RECORD(state | Present())
};

struct OfficialRecord {
    int competitionId = 0;
    QUuid roomId;
    std::optional<QString> title;
    RECORD(competitionId | Present() | AtLeast(1), roomId | Present(), title)
};

} // namespace

void OfficialCompetitionClient::Bind(int server, int user) {
    m_pending.Bind(server, user);
    m_nextCheck = 0;
}

void OfficialCompetitionClient::Release() {
    m_pending.Release();
    m_selected = 0;
}

void OfficialCompetitionClient::Follow() {
    if (Pending() && !m_isBusy && Time::Real() >= m_nextCheck)
        CheckPending();
}

void OfficialCompetitionClient::Configure() {
    if (!m_bridge.IsCurrent() || !m_bridge.isOfficialEnabled)
        return PublicLobbyBridge::ToastText("رقابت رسمی در این سرور فعال نیست.");
    if (HasPending())
        return CheckPending();
    Window().OpenChoices(*m_bridge.Account(), m_bridge, [this](int event, const QString& title) {
        m_selected = event;
        PublicLobbyBridge::ToastText("رویداد انتخاب شد: " + title);
    });
}

void OfficialCompetitionClient::Create() {
    if (m_isBusy || !m_bridge.IsCurrent())
        return;
    if (HasPending())
        return CheckPending();
    if (!m_bridge.isOfficialEnabled)
        return PublicLobbyBridge::ToastText(Error("Unavailable"));
    if (m_selected == 0)
        return Configure();
    Dravelin::Forget(CreateAsync());
}

Task<> OfficialCompetitionClient::CreateAsync() {
    static const QSet<QString> refusals{"BaseCostUnsupported", "OfficialNotEligible", "InvalidRoomIdentity",
                                        "InvalidRequest",      "InvalidPassword",     "RoomsFull",
                                        "RoomNameExists",      "PreparationRetired"};
    const std::optional<QString> password = CreatRoomManager::instance->Password();
    const QList<int> counts = password ? RoomCreation::PlayerCounts(m_bridge.MaximumPlayers) : QList<int>();
    if (counts.isEmpty())
        co_return;
    // The link may end meanwhile, and the player is told.
    const ResultsContext account = *m_bridge.Account();
    const Scope work(&m_bridge, account.Ended());
    m_isBusy = true;
    const auto end = work.AtEnd([this] { m_isBusy = false; });
    const LoaderHold loader;
    try {
        const PendingCreation creation{QUuid::createUuid(), m_bridge.ServerId, account.UserId, m_selected,
                                       RoomCreation::Definition(RoomCreation::UsualCount(counts))};
        m_pending.Remember(creation);
        CreatRoomManager::instance->AwaitRoom();
        m_bridge.RefreshKind();
        const Json body{{"competitionId", creation.CompetitionId},
                        {"definition", ToJson(creation.Definition)},
                        {"password", *password}};
        const LobbyReply reply = co_await work(m_bridge.Client.Send("official-create", body, {}, creation.RequestId));
        if (reply.Code == "Created") {
            Confirm(creation, PublicLobbyClient::Require(reply));
            m_bridge.Creation.Finish("اتاق رقابت رسمی ساخته شد.");
            co_return;
        }
        if (refusals.contains(reply.Code))
            Forget(creation);
        PublicLobbyBridge::ToastText(Error(reply.Code));
    } catch (const std::exception& failure) {
        work.ThrowIfOver();
        PublicLobbyBridge::ToastText(Error(PublicPrizeDraft::CodeOf(failure)));
    }
    m_nextCheck = Time::Real() + CheckPause;
}

void OfficialCompetitionClient::Confirm(const PendingCreation& creation, const Json& answer) {
    if (FromJson<Created>(answer, {}).competitionId != creation.CompetitionId)
        throw JsonError("The room is of another event.");
    Forget(creation);
}

void OfficialCompetitionClient::Forget(const PendingCreation& creation) {
    m_pending.Forget(creation.RequestId);
    m_bridge.RefreshKind();
}

void OfficialCompetitionClient::CheckPending() {
    if (m_isBusy)
        return;
    if (m_pending.IsUnreadable())
        return PublicLobbyBridge::ToastText(
            "اطلاعات درخواست قبلی قابل خواندن نیست؛ برای جلوگیری از ساخت تکراری، درخواست تازه بسته است.");
    if (Pending() && m_bridge.IsCurrent())
        Dravelin::Forget(CheckAsync());
}

Task<> OfficialCompetitionClient::CheckAsync() {
    const Scope work = m_bridge.Work();
    const PendingCreation creation = *Pending();
    m_isBusy = true;
    const auto end = work.AtEnd([this] {
        m_isBusy = false;
        m_nextCheck = Time::Real() + CheckPause;
    });
    try {
        const Json question{{"requestId", ToJson(creation.RequestId)}};
        const Json answer = co_await work(m_bridge.Client.Ask("official-preparation", question));
        const QString state = FromJson<CreationState>(answer, {}).state;
        if (state == "Created") {
            Confirm(creation, answer);
            m_bridge.Creation.Finish("ساخت اتاق قبلی تأیید شد؛ اتاق در فهرست سرور است.");
        } else if (state == "Retired" || state == "NotFound") {
            Forget(creation);
            PublicLobbyBridge::ToastText(
                "اتاق فعالی از درخواست قبلی باقی نمانده؛ می‌توانید دوباره درخواست بدهید.");
        } else {
            PublicLobbyBridge::ToastText("درخواست قبلی هنوز در حال بررسی است.");
        }
    } catch (const std::exception& failure) {
        work.ThrowIfOver();
        PublicLobbyBridge::ToastText(Error(PublicPrizeDraft::CodeOf(failure)));
    }
}

bool OfficialCompetitionClient::ObserveRoom(const QUuid& room, const Json& record) {
    try {
        const auto read = FromJson<OfficialRecord>(record, {});
        if (read.roomId == room)
            m_room = {room, read.competitionId, read.title.value_or(QString())};
    } catch (const JsonError&) {
        // What is known of it stays.
    }
    return m_room && m_room->id == room;
}

void OfficialCompetitionClient::OpenRoomsEvent() {
    const auto account = ResultsContext::ReadCurrent();
    if (account && m_room)
        OpenResult(*account, m_room->id, m_room->competition);
}

void OfficialCompetitionClient::OpenResult(const ResultsContext& account, const QUuid& game, int competition) {
    if (competition < 1 || !account.IsCurrent())
        return;
    const QString title = m_room && m_room->id == game ? m_room->title : QString();
    Window().OpenResult(account, m_bridge, game, competition, title);
}

OfficialPanel& OfficialCompetitionClient::Window() const {
    m_bridge.officialWindow->Make();
    return *componentOf<OfficialPanel>(m_bridge.officialWindow->Element());
}

QString OfficialCompetitionClient::Error(const QString& code) {
    static const QString isOpen =
        "وضعیت درخواست هنوز قطعی نیست؛ پس از اتصال دوباره پیگیری می‌شود.";
    static const QHash<QString, QString> texts{
        {"OfficialNotEligible", "شرایط این رویداد برای سازنده یا بازیکن تأیید نشد."},
        {"BaseCostUnsupported", "در حال حاضر ساخت رسمی فقط با هزینهٔ پایهٔ صفر در دسترس است."},
        {"RoomNameExists",
         "اتاقی با این نام از قبل موجود است؛ فهرست اتاق‌ها را بررسی کنید."},
        {"PreparationRetired", "درخواست قبلی بسته شده است؛ دوباره درخواست بدهید."},
        {"WrongNodeOrUnknownGame", "برای وضعیت دقیق بازی به سرور برگزارکننده وصل شوید."},
        {"Pending", isOpen},
        {"SessionChanged", isOpen}};
    return texts.value(code, "دریافت یا ثبت اطلاعات رقابت رسمی انجام نشد؛ دوباره تلاش کنید.");
}

} // namespace Dravelin::Competitions
