#include "social/profile/PublicProfileDecorations.h"

#include "account/Appearance.h"
#include "account/CustomizationSessionCoordinator.h"
#include "account/ShopCatalogPolicy.h"
#include "services/hub/ServiceHub.h"
#include "social/profile/SelfProfileTitle.h"

namespace Dravelin::Social {

QML_COMPONENT(PublicProfileDecorations)

namespace {

QString FrameKey(std::optional<int> frame) {
    return frame.value_or(-1) < 0 ? QString() : ShopCatalogPolicy::Key(CustomizationGroup::Frame, *frame);
}

} // namespace

void PublicProfileDecorations::Bind(const profileUser& player) {
    constexpr int firstVersion = 2;
    m_player = player.RefralCode;
    Publish(isKnown, player.ProfileContractVersion >= firstVersion);
    Publish(title, TitleOf(player.AdminGiftName));
    Publish(frame, isKnown ? FrameKey(player.FrameId) : QString());
}

void PublicProfileDecorations::OnShown() {
    m_source = ServiceHub::Instance ? ServiceHub::Instance->Customization() : nullptr;
    if (!m_source)
        return;
    connect(m_source, &CustomizationSessionCoordinator::AppearanceCommitted, this,
            &PublicProfileDecorations::FollowOwnFrame);
    FollowOwnFrame();
}

void PublicProfileDecorations::OnHidden() {
    if (m_source)
        disconnect(m_source, nullptr, this, nullptr);
    m_source = nullptr;
}

void PublicProfileDecorations::FollowOwnFrame() {
    const SessionPtr session = m_source->Session();
    if (!isKnown || !session || session->UserId != m_player)
        return;
    const auto owned = m_source->Read(session);
    if (owned.IsFailure())
        return;
    AppearanceSelectionState state;
    Publish(frame,
            FrameKey(SelfProfileAppearanceResolver::SelectActive(owned.Value(), CustomizationGroup::Frame, state)));
}

} // namespace Dravelin::Social
