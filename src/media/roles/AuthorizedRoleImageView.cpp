#include "media/roles/AuthorizedRoleImageView.h"

#include "ui/Toast.h"

namespace Dravelin {

QML_COMPONENT(AuthorizedRoleImageView)
QML_COMPONENT(SelfRoleImageView)

namespace {

constexpr double ServicePollSeconds = 0.2;
constexpr double RetrySeconds = 1;
constexpr int MaxAttempts = 2;

} // namespace

void AuthorizedRoleImageView::Configure(DeliveredSpriteView* image, QQuickItem* label) {
    picture = image;
    title = label;
    Clear();
}

void AuthorizedRoleImageView::Bind(bool useModern, int scenarioId, int roleId, const QString& name,
                                   std::function<bool()> isCurrent) {
    Bind({{useModern, scenarioId, roleId}, name, std::move(isCurrent)});
}

void AuthorizedRoleImageView::Bind(RoleAssignment assignment) {
    Clear();
    if (assignment.identity.scenario < 0 || assignment.identity.role < 0 || assignment.name.isEmpty() ||
        !assignment.Holds())
        return;
    m_assignment = std::move(assignment);
    m_nextAttempt = 0;
}

void AuthorizedRoleImageView::Clear() {
    m_assignment.reset();
    m_lastError = nullptr;
    StartOver();
}

void AuthorizedRoleImageView::OnFrame() {
    if (m_assignment && !m_assignment->Holds())
        Clear();
    else if (Time::Real() >= m_nextAttempt)
        TryLoad();
}

void AuthorizedRoleImageView::StartOver() {
    m_loading = false;
    m_stopped = false;
    m_failures = 0;
    m_load.End();
    HidePixels();
}

void AuthorizedRoleImageView::HidePixels() {
    if (picture) {
        picture->Clear();
        setPicture(picture->target, {});
    }
    setText(title, {});
}

void AuthorizedRoleImageView::TryLoad() {
    if (!m_assignment || m_loading || m_stopped || !picture || !picture->IsActive() || picture->IsLoaded())
        return;
    m_nextAttempt = Time::Real() + ServicePollSeconds;
    AssetDeliveryService* service = FindReadyAssets(m_source);
    if (!service)
        return;

    setText(title, m_assignment->name);
    const auto [modern, scenario, role] = m_assignment->identity;
    if (const auto key = service->Registry()->TryGetRoleImageKey(modern, scenario, role)) {
        Forget(LoadAsync(service, *key));
    } else {
        m_stopped = true;
        picture->Clear();
        m_lastError = std::make_exception_ptr(AssetDeliveryException("Role image is not mapped."));
    }
}

Task<> AuthorizedRoleImageView::LoadAsync(AssetDeliveryService* service, QString key) {
    const Scope load = m_load.Begin({});
    const auto mayShow = [this, load] { return !load.IsOver() && HasAssignment(); };
    m_loading = true;
    try {
        co_await load(picture->BindAsync(service, key, {}, mayShow));
        if (HasAssignment() && picture && picture->IsLoaded())
            m_lastError = nullptr;
    } catch (const std::exception& error) {
        load.ThrowIfOver();
        if (HasAssignment())
            CountFailure(error);
    }
    m_loading = false;
    if (!HasAssignment())
        Clear();
}

void AuthorizedRoleImageView::CountFailure(const std::exception& error) {
    m_lastError = std::current_exception();
    m_nextAttempt = Time::Real() + RetrySeconds;
    m_stopped = ++m_failures >= MaxAttempts;
    Log::Warning("RoleImage", QString("Artwork unavailable (%1).").arg(ErrorTypeName(error)));
    if (m_stopped)
        Toast::Show("تصویر نقش بارگذاری نشد؛ دوباره تلاش کنید.");
}

} // namespace Dravelin
