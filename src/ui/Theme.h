#pragma once

#include <QColor>
#include <QEasingCurve>
#include <QObject>

/// A value that never changes. Where Qt may drop bindings that cannot change, the scenes' bindings on such values alone
/// go once they have run.
#ifdef DRAVELIN_DROPS_BINDINGS
#define CONSTANT_VALUE(Type, name, value)                                                                              \
    Q_PROPERTY(Type name MEMBER name CONSTANT)                                                                         \
public:                                                                                                                \
    static inline const Type name = value;
#else
#define CONSTANT_VALUE(Type, name, value)                                                                              \
    Q_PROPERTY(Type name READ name##Value NOTIFY changed)                                                              \
public:                                                                                                                \
    static inline const Type name = value;                                                                             \
    static Type name##Value() {                                                                                        \
        return name;                                                                                                   \
    }
#endif

namespace Dravelin {

/// The game's one look: dark and calm, with one warm accent. No scene names a colour or a size of its own.
class Theme : public QObject {
    Q_OBJECT
    CONSTANT_VALUE(QColor, page, "#0F1322")
    CONSTANT_VALUE(QColor, panel, "#1B2138")
    CONSTANT_VALUE(QColor, raised, "#283050")
    CONSTANT_VALUE(QColor, outline, "#3A4470")
    CONSTANT_VALUE(QColor, scrim, "#CC070912")

    CONSTANT_VALUE(QColor, text, "#F4F1EA")
    CONSTANT_VALUE(QColor, quietText, "#A9B0C7")
    CONSTANT_VALUE(QColor, accent, "#F2B84B")
    CONSTANT_VALUE(QColor, accentText, page)
    CONSTANT_VALUE(QColor, danger, "#FF7A7A")
    CONSTANT_VALUE(QColor, success, "#5CD6B0")
    CONSTANT_VALUE(QColor, deraz, danger)
    CONSTANT_VALUE(QColor, citizen, success)
    CONSTANT_VALUE(QColor, independent, "#B79CFF")
    CONSTANT_VALUE(QColor, gem, "#6CC4FF")
    CONSTANT_VALUE(QColor, key, success)
    CONSTANT_VALUE(QColor, cup, accent)
    CONSTANT_VALUE(QColor, silver, "#C5CCE0")
    CONSTANT_VALUE(QColor, bronze, "#E0A070")

    CONSTANT_VALUE(int, titleSize, 64)
    CONSTANT_VALUE(int, headingSize, 44)
    CONSTANT_VALUE(int, textSize, 36)
    CONSTANT_VALUE(int, remarkSize, 28)
    // Text has it by itself; fields would take the desktop's.
    CONSTANT_VALUE(QString, textFont, "Noto Sans Arabic UI")
    CONSTANT_VALUE(QString, iconFont, "Material Icons")

    CONSTANT_VALUE(int, step, 12)
    CONSTANT_VALUE(int, gap, 2 * step)
    CONSTANT_VALUE(int, margin, 4 * step)
    CONSTANT_VALUE(int, radius, 24)
    CONSTANT_VALUE(int, line, 3)
    CONSTANT_VALUE(int, touch, 132)
    CONSTANT_VALUE(int, head, touch + 2 * gap)
    CONSTANT_VALUE(int, iconSize, 60)

    CONSTANT_VALUE(int, quick, 150)
    CONSTANT_VALUE(int, calm, 250)
    CONSTANT_VALUE(int, easing, QEasingCurve::OutCubic)
    CONSTANT_VALUE(double, disabledOpacity, 0.4)

signals:
    /// Never sent.
    void changed();

public:
    Q_INVOKABLE static QColor faded(QColor colour, double alpha) {
        colour.setAlphaF(float(alpha));
        return colour;
    }

    /// Whether the text has more marks on one letter than a language needs. They pile up over what stands above it.
    Q_INVOKABLE static bool isPiledUp(const QString& text);
};

} // namespace Dravelin
