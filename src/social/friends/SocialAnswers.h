#pragma once

#include "core/Json.h"
#include "social/friends/SocialRecords.h"

/// Reads the answers of the social service. Each function throws a JsonError for an answer that breaks its contract,
/// and a ServiceFailure for one that refuses.
namespace Dravelin::Social::SocialAnswers {

/// The page that follows `previous`, or the first. What other players show stands in an envelope.
SocialPage ReadPage(const QString& text, SocialList list, bool self, const std::optional<SocialCursor>& previous);
SocialCounts ReadCounts(const QString& text, int target);
SocialRelationship ReadRelationship(const QString& text, int target);
SocialPrivacy ReadPrivacy(const QString& text);
int ReadOutcome(const QString& text);

Json WritePrivacy(const SocialPrivacy& privacy);

} // namespace Dravelin::Social::SocialAnswers
