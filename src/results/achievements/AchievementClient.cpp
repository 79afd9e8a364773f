#include "results/achievements/AchievementClient.h"

#include "core/Contract.h"

namespace Dravelin::Achievements {

namespace {

constexpr ServiceCodes Codes{"Achievement request cancelled.", "Invalid achievement response.",
                             "Achievement request failed."};
constexpr Contract Answers{.maxDepth = 20};

struct Catalogue {
    QList<PersonalAchievement> items;
    RECORD(items | UpTo(PersonalAchievement::MaxCount) | Distinct(&PersonalAchievement::Id) |
           Distinct(&PersonalAchievement::Code))
};

struct Refusal {
    QString Code;
    RECORD(Code | OrDefault() | UpTo(120))
};

} // namespace

QList<PersonalAchievement> AchievementJson::Catalog(const QString& text) {
    return Answers.ReadPart<Catalogue>({{"items", Answers.Parse(text)}}).items;
}

AchievementReceipt AchievementJson::Receipt(const QString& text, int user, int achievement) {
    const auto receipt = Answers.Read<AchievementReceipt>(text);
    Require(receipt.UserId == user && receipt.AchievementId == achievement, "The receipt is for another claim.");
    return receipt;
}

QString AchievementJson::ErrorCode(const ApiError& error) {
    try {
        return Answers.Read<Refusal>(error.RawBody).Code;
    } catch (const JsonError&) {
        return {};
    }
}

AchievementClient::AchievementClient(const UserBackend& backend) : m_backend(backend, Codes) {}

Task<ApiResult<QList<PersonalAchievement>>> AchievementClient::MineAsync(CancellationToken ct) const {
    return m_backend.Read("achievements/mine", ct, AchievementJson::Catalog);
}

Task<ApiResult<AchievementReceipt>> AchievementClient::ClaimAsync(int userId, int achievementId,
                                                                  CancellationToken ct) const {
    if (userId < 1 || achievementId < 1)
        return RefuseCall<AchievementReceipt>("Invalid achievement identity.");
    return m_backend.MoveGems("achievements/claim", {{"AchievementId", achievementId}}, ct, [=](const QString& text) {
        return AchievementJson::Receipt(text, userId, achievementId);
    });
}

} // namespace Dravelin::Achievements
