#include "ui/floating/ChatKeyboardProbe.h"

#include "core/Log.h"
#include "engine/scene/Stage.h"

namespace Dravelin {

namespace {

constexpr double SampleSeconds = 0.05;

double ScreenHeight() {
    return Stage::Current().DesignArea()->height();
}

class StageKeyboard : public IKeyboardGeometry {
public:
    void sample() override { m_fraction = Stage::Current().KeyboardHeight() / ScreenHeight(); }
    double fraction() const override { return m_fraction; }
    bool visible() const override { return m_fraction > 0; }
    void reset() override { m_fraction = 0; }

private:
    double m_fraction = 0;
};

} // namespace

std::unique_ptr<IKeyboardGeometry> ChatKeyboardProbe::StageGeometry() {
    return std::make_unique<StageKeyboard>();
}

void ChatKeyboardProbe::Tick(bool typing) {
    if (!typing)
        return Reset();
    wasTyping = true;
    if (Time::Real() < next)
        return;
    next = Time::Real() + SampleSeconds;

    try {
        if (!bridge)
            bridge = m_connect();
        bridge->sample();
        Pixels = std::clamp(bridge->fraction(), 0.0, 1.0) * ScreenHeight();
        Visible = bridge->visible();
    } catch (const std::exception&) {
        if (!std::exchange(warned, true))
            Log::Warning("PrivateChat", "Keyboard geometry is unavailable.");
        Pixels = 0;
        Visible = false;
    }
}

void ChatKeyboardProbe::Reset() {
    if (std::exchange(wasTyping, false) && bridge)
        RunGuarded("ChatKeyboardProbe", [this] { bridge->reset(); });
    next = 0;
    Pixels = 0;
    Visible = false;
}

void ChatKeyboardProbe::Dispose() {
    wasTyping = true;
    Reset();
    bridge.reset();
}

} // namespace Dravelin
