#pragma once

#include "account/Appearance.h"
#include "account/SessionEndWatch.h"
#include "media/appearance/SelfProfileAppearanceContext.h"
#include "media/pictures/DeliveredSpriteView.h"

namespace Dravelin {

class SelfProfileImage;

/// Works out the avatar and frame that the player wears, and feeds every image that names it as its presenter.
/// Failures are only logged: the images then show their fallbacks.
class SelfProfileAppearancePresenter : public Component {
    Q_OBJECT

public:
    void SetSource(std::shared_ptr<ISelfProfileAppearanceSource> value);
    /// Reloads only what has changed.
    Q_INVOKABLE void Refresh();
    /// Feeds the image from now on.
    void Show(SelfProfileImage* image);
    void Clear();

    std::optional<QString> AvatarKey() const { return m_appearance.AvatarKey(); }
    std::optional<QString> FrameKey() const { return m_appearance.FrameKey(); }
    bool UsesManualAvatar() const { return m_appearance.AvatarIsManualAssignment; }
    std::exception_ptr LastError() const { return m_lastError; }

protected:
    void OnShown() override { Refresh(); }
    void OnHidden() override { Clear(); }
    void OnDestroyed() override { Clear(); }

private:
    void Present(const SelfProfileAppearanceContext& context);
    bool IsStillCurrent() const;
    void Bind(const SelfProfileImage& image);
    Task<> LoadAsync(QPointer<DeliveredSpriteView> view, QString key);

    QList<QPointer<SelfProfileImage>> m_images;
    std::shared_ptr<ISelfProfileAppearanceSource> m_source = std::make_shared<GameSelfProfileAppearanceSource>();
    std::optional<SelfProfileAppearanceContext> m_current;
    SelfProfileAppearance m_appearance;
    SessionEndWatch m_session;
    std::exception_ptr m_lastError;
};

} // namespace Dravelin
