#pragma once

#include "api/UserTransport.h"
#include "protocol/records/Guide.h"

namespace Dravelin::Guide {

/// Reads the guide. An answer that is not the one asked for is refused whole. No call throws.
class GuideClient {
public:
    explicit GuideClient(std::shared_ptr<IUserTransport> transport);

    Task<ApiResult<GuidePage<GuideScenario>>> Scenarios(GuideSort sort, int page, QString token,
                                                        CancellationToken ct = {}) const;
    /// With its guide text.
    Task<ApiResult<GuideScenario>> Scenario(int id, QString token, CancellationToken ct = {}) const;
    Task<ApiResult<GuidePage<GuideRole>>> Roles(int scenario, int page, QString token, CancellationToken ct = {}) const;
    /// With its guide text.
    Task<ApiResult<GuideRole>> Role(int scenario, int role, QString token, CancellationToken ct = {}) const;

private:
    std::shared_ptr<IUserTransport> m_transport;
};

} // namespace Dravelin::Guide
