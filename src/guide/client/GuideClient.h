#pragma once

#include "protocol/records/Guide.h"
#include "services/hub/AccountContext.h"

namespace Dravelin::Guide {

/// Reads the guide. An answer that is not the one asked for is refused whole.
class GuideClient {
public:
    explicit GuideClient(const UserBackend& backend);

    Task<ApiResult<GuidePage<GuideScenario>>> Scenarios(GuideSort sort, int page, CancellationToken ct = {}) const;
    /// With its guide text.
    Task<ApiResult<GuideScenario>> Scenario(int id, CancellationToken ct = {}) const;
    Task<ApiResult<GuidePage<GuideRole>>> Roles(int scenario, int page, CancellationToken ct = {}) const;
    /// With its guide text.
    Task<ApiResult<GuideRole>> Role(int scenario, int role, CancellationToken ct = {}) const;

private:
    UserBackend m_backend;
};

using GuideContext = ClientContext<GuideClient, EndpointId::Main>;

} // namespace Dravelin::Guide
