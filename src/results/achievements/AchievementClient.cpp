#include "results/achievements/AchievementClient.h"

#include "api/FailedChange.h"
#include "api/GemTurn.h"
#include "core/Contract.h"

namespace Dravelin::Achievements {

namespace {

constexpr Contract Answers{.MaxDepth = 20};

struct Catalogue {
    QList<PersonalAchievement> items;
    RECORD(items | UpTo(PersonalAchievement::MaxCount) | Distinct(&PersonalAchievement::Id) |
           Distinct(&PersonalAchievement::Code))
};

/// The account's record as far as it matters here.
struct BaseData {
    int ID = 0;
    int Gem = 0;
    int AccType = 0;
    bool LoginOk = false;
    RECORD(ID | AtLeast(1), Gem | AtLeast(0), AccType | AtLeast(0), LoginOk)
};

struct Refusal {
    QString Code;
    RECORD(Code | OrDefault() | UpTo(120))
};

using Answer = Task<ApiResult<QString>>;

/// `isClaim`: it moves gems.
template <class Parse, class T = std::invoke_result_t<Parse, QString>>
Task<ApiResult<T>> Read(QString userToken, CancellationToken ct, std::function<Answer()> send, Parse parse,
                        bool isClaim = false) {
    if (userToken.trimmed().isEmpty())
        co_return ApiError(ApiErrorKind::Auth, "Missing account.");
    bool isSent = false;
    const auto failure = [&](ApiErrorKind kind, const char* message, std::exception_ptr exception = {}) {
        return ApiError(kind, message, 0, std::move(exception), {}, {}, isClaim && isSent);
    };
    try {
        const GemTurn turn = isClaim ? co_await NextGemTurn() : nullptr;
        ThrowIfCancelled(ct);
        isSent = true;
        const ApiResult<QString> answer = co_await send();
        ThrowIfCancelled(ct);
        if (answer.IsFailure()) {
            const ApiError& error = answer.Error();
            co_return ApiError(error.Kind, "Achievement request failed.", error.HttpStatus, {}, error.RawBody, {},
                               isClaim && AsFailedChange(error).OperationMayHaveCompleted);
        }
        co_return ApiResult<T>::Ok(parse(answer.Value()));
    } catch (const OperationCancelled&) {
        co_return failure(ApiErrorKind::Cancelled, "Achievement request cancelled.");
    } catch (const std::exception&) {
        co_return failure(ApiErrorKind::Parse, "Invalid achievement response.", std::current_exception());
    }
}

QString InQuery(const QString& text) {
    return QString::fromLatin1(QUrl::toPercentEncoding(text));
}

} // namespace

QList<PersonalAchievement> AchievementJson::Catalog(const QString& text) {
    return Answers.ReadPart<Catalogue>({{"items", Answers.Parse(text)}}).items;
}

AchievementReceipt AchievementJson::Receipt(const QString& text, int user, int achievement) {
    const auto receipt = Answers.Read<AchievementReceipt>(text);
    Require(receipt.UserId == user && receipt.AchievementId == achievement, "The receipt is for another claim.");
    return receipt;
}

AchievementProfile AchievementJson::Profile(const QString& text, int user) {
    const auto data = Answers.Read<BaseData>(text);
    Require(data.LoginOk && data.ID == user, "The profile is another account's.");
    return {data.ID, data.Gem, data.AccType};
}

QString AchievementJson::ErrorCode(const ApiError& error) {
    try {
        return Answers.Read<Refusal>(error.RawBody).Code;
    } catch (const JsonError&) {
        return {};
    }
}

Task<ApiResult<QList<PersonalAchievement>>> AchievementClient::MineAsync(QString token, CancellationToken ct) const {
    return Read(
        token, ct, [=, transport = m_transport] { return transport->GetAsync("achievements/mine", token, ct); },
        AchievementJson::Catalog);
}

Task<ApiResult<AchievementReceipt>> AchievementClient::ClaimAsync(QString token, int userId, int achievementId,
                                                                  CancellationToken ct) const {
    if (userId < 1 || achievementId < 1)
        co_return ApiError(ApiErrorKind::InvalidRequest, "Invalid achievement identity.");
    co_return co_await Read(
        token, ct,
        [=, transport = m_transport] {
            return transport->PostAsync("achievements/claim", {{"AchievementId", achievementId}}, token, ct);
        },
        [=](const QString& text) { return AchievementJson::Receipt(text, userId, achievementId); }, true);
}

Task<ApiResult<AchievementProfile>> AchievementClient::ProfileAsync(QString token, QString username, int userId,
                                                                    CancellationToken ct) const {
    if (username.trimmed().isEmpty() || userId < 1)
        co_return ApiError(ApiErrorKind::InvalidRequest, "Missing account.");
    const QString path = QString("services/getBaseData?username=%1&TokenDB=%2").arg(InQuery(username), InQuery(token));
    co_return co_await Read(
        token, ct, [=, transport = m_transport] { return transport->GetAsync(path, token, ct); },
        [=](const QString& text) { return AchievementJson::Profile(text, userId); });
}

} // namespace Dravelin::Achievements
