#pragma once

#include "competitions/judging/CompetitionRecords.h"

/// Reads what the backend and the rooms tell of public competitions. An answer that is not the one asked for, or that
/// contradicts itself, is refused whole by a JsonError.
namespace Dravelin::Competitions::CompetitionJson {

inline constexpr Contract Answers{.maxLength = 262'144, .maxDepth = 24};

struct Reply {
    QString Code;
    /// An object, if the reply is worth anything.
    Json Data;
};
Reply Envelope(const QString& text);

JudgeState Judging(const Json& data, QUuid competition);
AwardResult Result(const Json& data, QUuid competition);

/// A page of the user's competitions that have judges.
struct JudgingPage {
    /// The first of the page, if there is any.
    std::optional<JudgeInvitation> Open;
    /// The cursor of the next page.
    std::optional<QUuid> Next;
};
JudgingPage Mine(const Json& data);

} // namespace Dravelin::Competitions::CompetitionJson
