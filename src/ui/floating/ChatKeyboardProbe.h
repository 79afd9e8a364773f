#pragma once

#include <functional>
#include <memory>

namespace Dravelin {

/// The phone's measurement of its soft keyboard. Any call may throw.
class IKeyboardGeometry {
public:
    virtual ~IKeyboardGeometry() = default;
    virtual void sample() = 0;
    /// The keyboard's share of the screen's height.
    virtual double fraction() const = 0;
    virtual bool visible() const = 0;
    virtual void reset() = 0;
};

/// Watches the soft keyboard while the player types. A floating window owns one.
class ChatKeyboardProbe {
public:
    using Factory = std::function<std::unique_ptr<IKeyboardGeometry>()>;

    /// What the stage knows of the keyboard.
    static std::unique_ptr<IKeyboardGeometry> StageGeometry();

    explicit ChatKeyboardProbe(Factory connect = StageGeometry) : m_connect(std::move(connect)) {}

    /// Once a frame; measures twenty times a second at most.
    void Tick(bool typing);
    /// The next `Tick` measures anew.
    void Reset();
    void Dispose();

    /// The keyboard's height in the design area; 0 when it is hidden or unknown.
    double Pixels = 0;
    bool Visible = false;

private:
    Factory m_connect;
    std::unique_ptr<IKeyboardGeometry> bridge;
    double next = 0;
    bool wasTyping = false;
    bool warned = false;
};

} // namespace Dravelin
