#pragma once

#include "core/Json.h"
#include "social/friends/SocialRecords.h"

#include <stdexcept>

/// Reads the answers of the social service. Each function refuses an answer that breaks its contract by a JsonError.
namespace Dravelin::Social::SocialAnswers {

/// The service has understood and refuses.
struct ServiceFailure : std::runtime_error {
    explicit ServiceFailure(int code) : std::runtime_error("Social request rejected."), Code(code) {}
    int Code;
};

/// The page that follows `previous`, or the first. What other players show stands in an envelope.
SocialPage ReadPage(const QString& text, SocialList list, bool self, const std::optional<SocialCursor>& previous);
SocialCounts ReadCounts(const QString& text, int target);
SocialRelationship ReadRelationship(const QString& text, int target);
SocialPrivacy ReadPrivacy(const QString& text);
int ReadOutcome(const QString& text);

Json WritePrivacy(const SocialPrivacy& privacy);

} // namespace Dravelin::Social::SocialAnswers
