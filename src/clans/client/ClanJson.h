#pragma once

#include "clans/client/ClanOperation.h"
#include "protocol/records/Clan.h"
#include "protocol/records/ClanFeatures.h"

/// The readers of the clan service's answers. Each throws a JsonError for one that breaks its contract, or is about
/// something else than was asked.
namespace Dravelin::Clans::ClanJson {

Clan Summary(const QString& text, int clan);
ClanStats Stats(const QString& text, int clan);
/// The page that follows `previous`, or the first.
ClanMembersPage Members(const QString& text, int clan, ClanMemberSort sort, const std::optional<QString>& previous);
QList<ClanRow> Page(const QString& text, ClanSection section, const ClanPageQuery& query);
ClanEligibility Eligibility(const QString& text, int user);
/// The title as it is stored now.
QString Responsibility(const QString& text, int clan, int membership, int user);
/// The gems that a claimed achievement has brought the clan.
qint64 Claim(const QString& text, int clan, int achievement);
/// Checks the receipt of `operation`. One that is read again names the operation itself; the first answer to a grant of
/// VIP need not.
Json Receipt(const QString& text, const ClanOperation& operation, bool isReadAgain);

/// The gems among the rewards of an achievement's row.
qint64 Rewards(const Json& row);
/// "yyyy-MM-dd".
QString BusinessDate(const Json& row, std::string_view name);
/// The code by which the service says why it refused, or empty.
QString Error(const QString& text);

} // namespace Dravelin::Clans::ClanJson
