#include "guide/details/GuideRoleView.h"

#include "guide/client/GuideClient.h"
#include "guide/client/GuideNotices.h"
#include "ui/lists/RecordRows.h"
#include "ui/text/TextChunks.h"

namespace Dravelin::Guide {

QML_COMPONENT(GuideRoleView)

void GuideRoleView::Open(int ofScenario, const QVariantMap& record) {
    Publish(scenario, ofScenario);
    Publish(role, record);
    show(element());
    Forget(Load());
}

void GuideRoleView::OnHidden() {
    hide(element());
    Publish(role, {});
    Publish(text, {});
    Publish(loading, false);
}

Task<> GuideRoleView::Load() {
    const auto context = GuideContext::ReadCurrent();
    Publish(problem, context ? QString() : GuideNotices::Unavailable);
    Publish(canRetry, false);
    if (!context)
        co_return;
    const Scope load = m_load.Begin(context->Ended());
    Publish(loading, true);
    const auto end = load.AtEnd([this] { Publish(loading, false); });
    const int code = role["roleCode"].toInt();
    const auto guide = co_await load(context->Client.Role(scenario, code, load.Token()));
    if (guide.IsFailure()) {
        Publish(problem, GuideNotices::Of(guide.Error()));
        Publish(canRetry, true);
        co_return;
    }
    const GuideRole& received = guide.Value();
    Publish(role, ToVariant(received).toMap());
    const bool isBlank = received.Guide.trimmed().isEmpty();
    Publish(text, isBlank ? QStringList("راهنمایی برای این نقش ثبت نشده است.") : TextChunks(received.Guide));
}

} // namespace Dravelin::Guide
