#pragma once

#include "shell/UIManager.h"

namespace Dravelin {

/// One volume slider of the settings page, with the stored value that it shows.
struct VolumeSlider {
    QPointer<QQuickItem> UIManager::* slider;
    float (*read)(float defaultValue);
    void (*store)(float value);

    /// Gives the stored volume, and shows it.
    float Restore(float defaultValue) const {
        const float volume = read(defaultValue);
        setNumber(Element(), volume);
        return volume;
    }

    /// Gives the shown volume; without a slider, gives `present`. It is stored once the slider is let go.
    float Take(float present) const {
        if (!Element())
            return present;
        const auto volume = float(numberOf(Element()));
        if (!Element()->property("held").toBool())
            store(volume);
        return volume;
    }

    QQuickItem* Element() const { return UIManager::instance ? (UIManager::instance.data()->*slider).data() : nullptr; }
};

} // namespace Dravelin
