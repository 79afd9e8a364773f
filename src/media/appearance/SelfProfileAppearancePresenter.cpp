/*
 * Resolves the worn avatar and frame from a ready context and loads the matching pictures into the
 * registered images. Refresh passes the context to Present, which keeps it with the resolved
 * appearance and binds the images; Show binds a single image while the kept context still holds. A
 * load checks that context again through IsStillCurrent, and the end of the session clears
 * everything.
 */
#include "media/appearance/SelfProfileAppearancePresenter.h"

#include "media/appearance/SelfProfileImage.h"

namespace Dravelin {

QML_COMPONENT(SelfProfileAppearancePresenter)

namespace {

QString NameOf(AppearanceSelectionState state) {
    constexpr std::array Names{"Ready", "Incomplete", "Missing", "Ambiguous"};
    // The names have to follow the order of the enum's values; at() throws for a value above 3.
    return Names.at(size_t(state));
}

} // namespace

void SelfProfileAppearancePresenter::SetSource(std::shared_ptr<ISelfProfileAppearanceSource> value) {
    // Runs before the null check, so a refused null source still empties the images while the old
    // source stays in place.
    Clear();
    if (!value)
        throw std::invalid_argument("value");
    m_source = std::move(value);
    Refresh();
}

void SelfProfileAppearancePresenter::Refresh() {
    try {
        if (const auto context = IsActive() ? m_source->TryGetContext() : std::nullopt)
            Present(*context);
        else
            Clear();
    } catch (const std::exception& error) {
        Clear();
        // Has to come after Clear(), which resets the last error.
        m_lastError = std::current_exception();
        Log::Warning("SelfProfile", "Appearance could not be prepared: " + ErrorTypeName(error));
    }
}

void SelfProfileAppearancePresenter::Show(SelfProfileImage* image) {
    // Images destroyed since the last call have turned null and are dropped here.
    m_images.removeAll(nullptr);
    if (!m_images.contains(image))
        m_images.append(image);
    if (IsStillCurrent())
        Bind(*image);
    else
        Refresh();
}

void SelfProfileAppearancePresenter::Clear() {
    m_session.Stop();
    m_current.reset();
    m_appearance = {};
    m_lastError = nullptr;
    // The list itself is kept, so a later Refresh can fill the same images again.
    for (const auto& image : std::as_const(m_images))
        if (image && image->view)
            image->view->Clear();
}

void SelfProfileAppearancePresenter::Present(const SelfProfileAppearanceContext& context) {
    const auto appearance = SelfProfileAppearanceResolver::Resolve(context.Owned(), context.ServerProfileAvatar);

    // Compares with the old keys, so it has to run before m_appearance is replaced. With the same
    // owner and keys the views keep their pictures, and Bind starts no second load for them.
    if (!m_current || !m_current->HasSameOwner(context) || appearance.AvatarKey() != AvatarKey() ||
        appearance.FrameKey() != FrameKey()) {
        Clear();
        m_session.Watch(context.Session, [this] { Clear(); });
    }
    // Replaced even for the same owner, because ServerProfileAvatar may differ and IsStillCurrent
    // compares it, too.
    m_current = context;
    m_appearance = appearance;
    m_lastError = nullptr;

    if (appearance.AvatarState != AppearanceSelectionState::Ready ||
        appearance.FrameState != AppearanceSelectionState::Ready)
        Log::Warning("SelfProfile",
                     QString("Active appearance is unavailable; using local placeholders. Avatar=%1, frame=%2")
                         .arg(NameOf(appearance.AvatarState), NameOf(appearance.FrameState)));
    for (const auto& image : std::as_const(m_images))
        if (image)
            Bind(*image);
}

bool SelfProfileAppearancePresenter::IsStillCurrent() const {
    const auto now = m_current ? m_source->TryGetContext() : std::nullopt;
    return now && now->HasSameOwner(*m_current) && now->ServerProfileAvatar == m_current->ServerProfileAvatar;
}

void SelfProfileAppearancePresenter::Bind(const SelfProfileImage& image) {
    if (!image.IsActive() || !image.view)
        return;
    const auto key = image.slot == SelfProfileImage::Frame ? FrameKey() : AvatarKey();
    // Without a key the view is emptied, so it doesn't keep the picture of an earlier appearance.
    if (!key)
        image.view->Clear();
    else if (image.view->CurrentKey() != *key)
        Forget(LoadAsync(image.view, *key));
}

Task<> SelfProfileAppearancePresenter::LoadAsync(QPointer<DeliveredSpriteView> view, QString key) {
    // Clearing or destroying the presenter clears the view, so a load that comes this far finds both alive.
    const auto mayShow = [this, view] {
        if (IsStillCurrent())
            return true;
        view->Clear();
        return false;
    };
    try {
        co_await view->BindAsync(m_current->Assets, key, {}, mayShow);
    } catch (const std::exception& error) {
        view->Clear();
        m_lastError = std::current_exception();
        Log::Warning("SelfProfile", QString("Image could not be loaded: %1 (%2).").arg(key, ErrorTypeName(error)));
    }
}

} // namespace Dravelin
