#pragma once

#include "localserver/service/Services.h"

namespace Dravelin::Local {

class AchievementService;
class PrizeGiving;

/// Answers what anybody may see of any player's achievements and prize cards. Those of a made-up player, and
/// most cards, are made up.
class PlayerCollections : public QObject {
public:
    explicit PlayerCollections(Services& services);

private:
    Response ListReceived(const Request& request) const;
    Response ListAwards(const Request& request) const;

    AccountStore& m_accounts;
    const AchievementService& m_achievements;
    const PrizeGiving& m_competitions;
};

} // namespace Dravelin::Local
