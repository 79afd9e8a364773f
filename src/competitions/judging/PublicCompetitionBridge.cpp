#include "competitions/judging/PublicCompetitionBridge.h"

#include "competitions/awards/CompetitionResultPanel.h"
#include "competitions/judging/JudgePanel.h"
#include "competitions/lobby/PublicLobbyBridge.h"
#include "results/votes/GameResultsBridge.h"

namespace Dravelin::Competitions {

QML_COMPONENT(PublicCompetitionBridge)

namespace {

void TellResults(QUuid game) {
    if (Results::GameResultsBridge::instance)
        Results::GameResultsBridge::instance->NotifyLocalResult(game);
}

} // namespace

PublicCompetitionBridge::OfAccount::OfAccount(const CompetitionContext& context)
    : Context(context), Rounds(context.Competitions), Room(context) {}

void PublicCompetitionBridge::OnCreated() {
    Current = std::shared_ptr<JudgingNeighbour>(std::shared_ptr<void>(), this);
    connect(PublicLobbyBridge::Active, &PublicLobbyBridge::roomPacketReceived, this,
            [this](const RoomConnection& room, qint64 epoch, const QString& packet) {
                if (OfAccount* account = Account(); account && epoch == room.InteractionConnectionEpoch)
                    account->Room.Receive(room, packet);
            });
}

void PublicCompetitionBridge::OnDestroyed() {
    Current = std::make_shared<JudgingNeighbour>();
    m_account.reset();
}

PublicCompetitionBridge::OfAccount* PublicCompetitionBridge::Account() {
    if (m_account && m_account->Context.IsCurrent())
        return m_account.get();
    m_account.reset();
    const auto context = CompetitionContext::ReadCurrent();
    if (!context)
        return nullptr;

    m_account = std::make_unique<OfAccount>(*context);
    JudgeRounds& rounds = m_account->Rounds;
    RoomCompetition& room = m_account->Room;
    connect(&rounds, &JudgeRounds::opened, this, &PublicCompetitionBridge::ShowJudging);
    connect(&rounds, &JudgeRounds::finalized, &room, &RoomCompetition::TellFinal);
    connect(
        &room, &RoomCompetition::roundOpened, &rounds,
        [&](const JudgeInvitation& round, const CancellationToken& left) { Forget(rounds.Begin(round, false, left)); });
    connect(&room, &RoomCompetition::resultArrived, this, TellResults);
    connect(&room, &RoomCompetition::judged, this, [this](QUuid game) {
        if (HasJudging(game) && !JudgePanel::instance->IsReview())
            JudgePanel::instance->Close();
    });
    connect(&room, &RoomCompetition::prizesPaid, this, [] { PublicLobbyBridge::Active->RefreshBalance(); });
    return m_account.get();
}

void PublicCompetitionBridge::OnFrame() {
    OfAccount* account = Account();
    if (!account)
        return;
    account->Rounds.Tick();
    account->Room.Follow(PublicLobbyBridge::Active->isStartEnabled);
}

std::optional<Results::LocalResult> PublicCompetitionBridge::TryLocal(const ResultsContext& account, QUuid game) const {
    const bool isOwn = m_account && m_account->Context.Session == account.Session && account.IsCurrent();
    return isOwn ? m_account->Room.ResultOf(game) : std::nullopt;
}

bool PublicCompetitionBridge::HasJudging(QUuid game) const {
    return JudgePanel::instance && JudgePanel::instance->IsActive() && JudgePanel::instance->Game() == game;
}

void PublicCompetitionBridge::DiscoverJudging() {
    if (OfAccount* account = Account())
        Forget(account->Rounds.Discover());
}

void PublicCompetitionBridge::OpenPublicResult(const ResultsContext& account, QUuid game, QUuid competition) {
    if (!account.IsCurrent() || !Account())
        return;
    awardsPage->Make();
    CompetitionResultPanel::instance->Open(m_account->Context, game, competition,
                                           [=, this] { Forget(OpenJudging(game, competition)); });
}

void PublicCompetitionBridge::OpenOfficialResult(const ResultsContext& account, QUuid game, int competition) {
    PublicLobbyBridge::Active->Official.OpenResult(account, game, competition);
}

Task<> PublicCompetitionBridge::OpenJudging(QUuid game, QUuid competition) {
    OfAccount* account = Account();
    if (!account)
        co_return;
    const Scope opening(this, account->Context.Ended());
    try {
        const auto sheet = co_await opening(account->Rounds.Open(competition));
        Require(sheet->State() || sheet->IsAccessDenied(), "The sheet could not be read.");
        if (sheet->State() && sheet->State()->Game == game)
            ShowJudging(sheet);
        else
            PublicLobbyBridge::ToastText("داوری این بازی برای حساب شما در دسترس نیست.");
    } catch (const std::exception&) {
        opening.ThrowIfOver();
        PublicLobbyBridge::ToastText("دریافت برگهٔ داوری انجام نشد؛ دوباره تلاش کنید.");
    }
}

void PublicCompetitionBridge::ShowJudging(const std::shared_ptr<JudgeSheet>& sheet) {
    const QUuid game = sheet->State()->Game;
    judgingPage->Make();
    JudgePanel::instance->Open(m_account->Context, sheet, game, [game] { TellResults(game); });
}

} // namespace Dravelin::Competitions
