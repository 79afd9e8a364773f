#include "services/legacy/ServiceFrame.h"

#include "api/ApiClient.h"
#include "protocol/ClientAccessPolicy.h"
#include "services/hub/ServiceHub.h"
#include "shell/UIManager.h"

#include <QScopeGuard>

namespace Dravelin {

namespace {

/// There it may be the player's turn, or a vote, and nothing else must take the presses.
bool IsGameShown() {
    return UIManager::instance && isShown(UIManager::instance->panelGame);
}

void ReportFailure(const ServiceRequest& call, const ApiError& error) {
    if (call.onServiceError)
        return call.onServiceError(error);
    const auto rejection = ClientAccessPolicy::HttpRejection(int(error.HttpStatus), error.RawBody);
    if (call.onAccessError && rejection)
        return call.onAccessError(*rejection);
    call.onError(ServiceFrame::Describe(error));
}

void Report(const ServiceRequest& call, const Completion<ApiResult<QString>>& operation) {
    ApiResult<QString> result;
    try {
        result = operation.Result();
    } catch (const OperationCancelled&) {
        return call.onError("Request cancelled.");
    } catch (const std::exception&) {
        return call.onError("Service request failed.");
    }
    if (result.IsSuccess())
        call.onSuccess(result.Value());
    else
        ReportFailure(call, result.Error());
}

} // namespace

Routine ServiceFrame::CallHubOwned(ServiceRequest call) {
    if (!ServiceHub::Instance || !ServiceHub::Instance->IsAvailable(call.endpoint)) {
        call.onError("ServiceHub endpoint is unavailable: " + EndpointName(call.endpoint));
        co_return;
    }
    ApiClient* client = ServiceHub::Instance->GetClient(call.endpoint);

    const Pending request = std::make_shared<PendingServiceRequest>();
    pendingRequests.append(request);
    const auto release = qScopeGuard([self = QPointer(this), request] {
        if (self)
            self->ReleaseRequest(request);
    });
    if (call.showLoader && !IsGameShown())
        request->Loader.emplace();

    const CancellationToken token = request->Cancellation.Token();
    const auto operation =
        Share(call.tokenOnly ? client->GetServiceTokenAsync(token)
                             : client->SendLegacyAsync(call.verb, call.method, call.body, call.serviceAuth, token));
    while (!operation.IsDone()) {
        co_await NextFrame();
        if (IsGameShown())
            request->Loader.reset();
    }
    if (pendingRequests.contains(request))
        Report(call, operation);
}

void ServiceFrame::CreateToken(Callback<QString> onFinish, EndpointId endpoint, bool showLoader) {
    StartRoutine(CallHubOwned({.endpoint = endpoint,
                               .onError = [onFinish](const QString&) { onFinish({}); },
                               .onSuccess = onFinish,
                               .showLoader = showLoader,
                               .tokenOnly = true}));
}

void ServiceFrame::CancelGetRequests() {
    for (const Pending& request : QList(pendingRequests))
        ReleaseRequest(request);
}

QString ServiceFrame::Describe(const ApiError& error) {
    return QString("%1 (HTTP %2).").arg(ApiError(error.Kind).Message).arg(error.HttpStatus);
}

void ServiceFrame::Call(const CallKind& kind, const QString& method, ReplyReader read, Callback<CallFailure> onFailure,
                        ServiceRequest details) {
    const auto fail = [kind, onFailure](CallFailure failure) {
        (failure == CallFailure::NoToken ? kind.noToken : kind.noAnswer).Show();
        onFailure(failure);
    };

    ServiceRequest request = std::move(details);
    request.endpoint = kind.endpoint;
    request.verb = kind.isPost ? "POST" : "GET";
    request.method = method;
    request.serviceAuth = kind.needsToken;
    const bool showsTokenLoader = request.showLoader;
    request.showLoader &= !kind.isPost;
    request.onError = [fail, hearError = request.onError](const QString& error) {
        hearError(error);
        fail(CallFailure::NoAnswer);
    };
    request.onSuccess = [fail, read](const QString& reply) {
        if (!read(reply))
            fail(CallFailure::NoAnswer);
    };

    if (!kind.needsToken) {
        StartRoutine(CallHubOwned(request));
        return;
    }
    CreateToken(
        [this, request, fail](const QString& token) {
            if (token.isEmpty())
                fail(CallFailure::NoToken);
            else
                StartRoutine(CallHubOwned(request));
        },
        kind.endpoint, showsTokenLoader);
}

void ServiceFrame::ReleaseRequest(const Pending& request) {
    if (!pendingRequests.removeOne(request))
        return;
    request->Cancellation.Cancel();
    request->Loader.reset();
}

} // namespace Dravelin
