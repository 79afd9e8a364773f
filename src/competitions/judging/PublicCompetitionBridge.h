#pragma once

#include "competitions/judging/JudgeRounds.h"
#include "competitions/judging/RoomCompetition.h"
#include "engine/scene/Component.h"
#include "shell/pages/Page.h"

namespace Dravelin::Competitions {

/// Brings the games of public competitions to the player: while he is in such a room it waits for the result and the
/// judges' round, and it opens the windows of both. The screens of finished games ask it for what it has learnt.
class PublicCompetitionBridge : public Component, public Results::JudgingNeighbour {
    Q_OBJECT
    SCENE_INSTANCE(PublicCompetitionBridge, Active)
    REFERENCE(Dravelin::Page, judgingPage)
    REFERENCE(Dravelin::Page, awardsPage)

public:
    std::optional<Results::LocalResult> TryLocal(const ResultsContext& account, QUuid game) const override;
    bool HasJudging(QUuid game) const override;
    void DiscoverJudging() override;
    void OpenPublicResult(const ResultsContext& account, QUuid game, QUuid competition) override;
    void OpenOfficialResult(const ResultsContext& account, QUuid game, int competition) override;

protected:
    void OnCreated() override;
    void OnFrame() override;
    void OnDestroyed() override;

private:
    /// What is forgotten when the account signs out.
    struct OfAccount {
        explicit OfAccount(const CompetitionContext& context);

        CompetitionContext Context;
        JudgeRounds Rounds;
        RoomCompetition Room;
    };

    /// Null while nobody is signed in.
    OfAccount* Account();
    Task<> OpenJudging(QUuid game, QUuid competition);
    void ShowJudging(const std::shared_ptr<JudgeSheet>& sheet);

    std::unique_ptr<OfAccount> m_account;
};

} // namespace Dravelin::Competitions
