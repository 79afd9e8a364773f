#pragma once

#include "engine/scene/Component.h"
#include "engine/scene/Living.h"

#include <QColor>

// A colour of the theme, in its light and its dark palette.
#define CHAT_COLOUR(name, light, dark)                                                                                 \
    Q_PROPERTY(QColor name READ name NOTIFY modeChanged)                                                               \
public:                                                                                                                \
    QColor name() const {                                                                                              \
        return QColor::fromRgba(IsDark() ? dark : light);                                                              \
    }

namespace Dravelin {

/// The colours of a chat window. Its elements bind to them, and so follow when the player switches the palette.
class UlmarChatTheme : public Component {
    Q_OBJECT
    Q_PROPERTY(UlmarChatThemeMode mode MEMBER m_mode NOTIFY modeChanged)
    Q_PROPERTY(bool isDark READ IsDark NOTIFY modeChanged)
    /// Whether the player's choice is kept on the device and holds for every window that also remembers.
    SETTING(bool, rememberSelection, true)

    CHAT_COLOUR(wallpaper, 0xFFB4CEA3, 0xFF111C29)
    CHAT_COLOUR(pattern, 0x21669699, 0x175E85A3)
    CHAT_COLOUR(header, 0xFFE9F2E3, 0xFF202D3A)
    CHAT_COLOUR(headerText, 0xFF142522, 0xFFF7FAFC)
    CHAT_COLOUR(headerMuted, 0xFF687B70, 0xFF98A8B9)
    CHAT_COLOUR(headerButton, 0xFFE9F2E3, 0xFF202D3A)
    CHAT_COLOUR(surface, 0xFFFFFFFF, 0xFF21303F)
    CHAT_COLOUR(input, 0xFFF0F4F7, 0xFF253547)
    CHAT_COLOUR(text, 0xFF213547, 0xFFE8F0F5)
    CHAT_COLOUR(muted, 0xFF718692, 0xFF91A7B8)
    CHAT_COLOUR(accent, 0xFF239FE4, 0xFF239FE4)
    CHAT_COLOUR(onAccent, 0xFFFFFFFF, 0xFFFFFFFF)
    CHAT_COLOUR(incoming, 0xFFFFFFFF, 0xFF22313D)
    CHAT_COLOUR(outgoing, 0xFFEEFFDE, 0xFF5963D7)
    CHAT_COLOUR(messageMuted, 0xFF688978, 0xFFA1B7C8)
    CHAT_COLOUR(outgoingMuted, 0xFF6E9865, 0xFFE5E9FF)
    CHAT_COLOUR(chip, 0xFFE9F3FB, 0xFF2B4258)
    CHAT_COLOUR(chipText, 0xFF387EAA, 0xFFA7D6F4)
    CHAT_COLOUR(error, 0xFFB44435, 0xFFFFAF9E)

public:
    enum UlmarChatThemeMode { Light = 0, Dark = 1 };
    Q_ENUM(UlmarChatThemeMode)

    bool IsDark() const { return m_mode == Dark; }
    void SetMode(UlmarChatThemeMode mode);
    Q_INVOKABLE void Toggle() { SetMode(IsDark() ? Light : Dark); }

signals:
    void modeChanged();

protected:
    void OnCreated() override { Recall(); }

private:
    /// Takes the palette that is kept on the device, if this window remembers.
    void Recall();

    Living<UlmarChatTheme> m_living{this};
    UlmarChatThemeMode m_mode = Dark;
};

} // namespace Dravelin
