#pragma once

#include "localserver/competitions/Preparation.h"
#include "localserver/service/Services.h"

namespace Dravelin::Local {

class PrizeGiving;
class PrizeLedger;

/// Answers the backend's calls about the judging and the awards of public competitions.
class JudgingCalls : public QObject {
public:
    explicit JudgingCalls(Services& services);

private:
    using JudgeHandler = std::function<Response(Preparation&, Contest::Sheet&, const Request&)>;

    Json SheetFor(const Preparation& preparation, const Contest::Sheet& sheet) const;
    Response Submit(Preparation& preparation, Contest::Sheet& sheet, const Request& request, bool isFinal);
    Response ListOwn(const Account& judge, const Request& request);

    Services& m_services;
    PrizeLedger& m_ledger;
    PrizeGiving& m_competitions;
};

} // namespace Dravelin::Local
