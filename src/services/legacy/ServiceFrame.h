#pragma once

#include "api/ApiResult.h"
#include "core/Json.h"
#include "core/Task.h"
#include "engine/scene/Component.h"
#include "services/legacy/CallKind.h"
#include "services/legacy/Callback.h"
#include "shell/LoaderHold.h"

namespace Dravelin {

/// One request to the older web service, and who hears of its end. Exactly one callback runs, unless it is released.
struct ServiceRequest {
    EndpointId endpoint = EndpointId::Main;
    QString verb = "GET";
    QString method;
    Json body;
    Callback<QString> onError;
    Callback<QString> onSuccess;
    bool serviceAuth = true;
    /// Takes the failures in which the backend refuses this client version, with the refusal's code.
    Callback<QString> onAccessError;
    bool showLoader = true;
    /// Sends nothing, and answers with the service token.
    bool tokenOnly = false;
    /// Takes every failure that the API client reports.
    Callback<ApiError> onServiceError;
};

enum class CallFailure { NoToken, NoAnswer };

/// Uses a reply, or answers false when it does not parse.
using ReplyReader = std::function<bool(const QString& reply)>;

/// The frame on which all calls of `MorvaneService` run: it hands them to the API clients of `ServiceHub`, keeps the
/// blocking loader up while any is pending and no game is on the screen, and drops them all when it is hidden. Main
/// thread only.
class ServiceFrame : public Component {
    Q_OBJECT

public:
    /// The request is released after its callback has run, so a follow-up call keeps the loader up without a flicker.
    Routine CallHubOwned(ServiceRequest call);
    /// Answers the service token, or an empty text on any failure.
    void CreateToken(Callback<QString> onFinish, EndpointId endpoint, bool showLoader);
    /// Releases every pending request; none of them calls back.
    virtual void CancelGetRequests();

    /// "Network (HTTP 0)."
    static QString Describe(const ApiError& error);

protected:
    /// A whole call: token, request and reply. On a failure it shows the kind's notice and then calls `onFailure`.
    /// `details` brings the body, and handlers for the error's text and for an access rejection.
    void Call(const CallKind& kind, const QString& method, ReplyReader read, Callback<CallFailure> onFailure = {},
              ServiceRequest details = {});

    void OnHidden() override { CancelGetRequests(); }

private:
    struct PendingServiceRequest {
        CancellationSource Cancellation;
        std::optional<LoaderHold> Loader;
    };
    using Pending = std::shared_ptr<PendingServiceRequest>;

    void ReleaseRequest(const Pending& request);

    QList<Pending> pendingRequests;
};

} // namespace Dravelin
