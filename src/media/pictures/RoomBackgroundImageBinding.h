#pragma once

#include "core/Question.h"
#include "media/pictures/MappedImageBinding.h"

namespace Dravelin {

/// Shows a room background by its id.
class RoomBackgroundImageBinding : public MappedImageBinding {
    Q_OBJECT
    SETTING(bool, followActiveRoom, false)

public:
    /// The room layout answers with the background of the room the player is in, if it has one.
    static inline Question<std::optional<int>()> ActiveRoomBackground;

    /// False for an image that carries no such binding.
    static bool TryBind(QQuickItem* image, int id);
    /// Equips a plain Picture, such as an entry of a picker, and binds it.
    static RoomBackgroundImageBinding* AttachChoice(QQuickItem* image, int id);

    void Configure(VisibleCatalogSpriteView* target, bool follow);
    Q_INVOKABLE void Bind(int runtimeId) { Assign(m_identity, runtimeId); }
    int RuntimeId() const { return m_identity; }

protected:
    std::optional<QString> LookUp(const AssetCatalogRegistry& registry) const override;
    QString UnmappedMessage() const override;
    void ReportUnmapped() override;
    void OnShown() override;
    void OnFrame() override;

private:
    void Follow();

    int m_identity = -1;
    Throttle m_nextFollow{0.1};
};

} // namespace Dravelin
