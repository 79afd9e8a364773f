#include "kept/widgets/Radial360.h"

#include <QRandomGenerator>
#include <array>
#include <cmath>

namespace Dravelin {

QML_COMPONENT(Radial360Animator)
QML_COMPONENT(Radial360Professional)

namespace {

constexpr std::array PulseStops{0.0, 1.0, 0.0};
/// To the left, which is against the clock, to the right, and back.
constexpr std::array WobbleStops{0.0, -1.0, 1.0, 0.0};

/// The value after so many phases, each of which runs from one stop to the next; none when all are over.
std::optional<qreal> Through(std::span<const double> stops, qreal phases) {
    if (phases <= 0 || phases >= qreal(stops.size() - 1))
        return std::nullopt;
    const auto phase = size_t(phases);
    return std::lerp(stops[phase], stops[phase + 1], phases - qreal(phase));
}

} // namespace

qreal RadialDecoration::Random(qreal from, qreal to) {
    return std::lerp(from, to, QRandomGenerator::global()->generateDouble());
}

void RadialDecoration::OnCreated() {
    if (!img)
        img = element();
    if (!animationRoot)
        animationRoot = element();
    baseScale = animationRoot->scale();
    baseRotation = animationRoot->rotation();
}

void RadialDecoration::TintAtRandom(int alpha) {
    QColor tint = QColor::fromRgb(QRandomGenerator::global()->generate());
    tint.setAlpha(std::clamp(alpha, 0, 255));
    setColour(img, tint);
}

void RadialDecoration::Fill(qreal amount, bool clockwise) {
    setValue(img, "fillAmount", amount);
    setValue(img, "clockwise", clockwise);
}

void RadialDecoration::Pose(qreal growth, qreal angle) {
    setScale(animationRoot, baseScale * (1 + growth));
    setValue(animationRoot, "rotation", baseRotation + angle);
}

Routine RadialDecoration::EmptyAndFill(qreal speed) {
    for (qreal run = 0; run < 2; run += speed * Time::Delta()) {
        Fill(std::abs(1 - run), run >= 1);
        co_await NextFrame();
    }
    Fill(1, true);
}

Routine RadialDecoration::Play(Motion motion) {
    for (qreal seconds = 0;;) {
        co_await NextFrame();
        seconds += Time::Delta();
        const auto pulse = Through(PulseStops, seconds * motion.pulseSpeed);
        const auto wobble = Through(WobbleStops, seconds * motion.wobbleSpeed);
        Pose(pulse.value_or(0) * motion.growth, wobble.value_or(0) * motion.angle);
        if (seconds > 0 && !pulse && !wobble)
            break;
    }
}

void Radial360Animator::OnCreated() {
    RadialDecoration::OnCreated();
    TintAtRandom(47);
    radialSpeed = Random(MinSpeed, MaxSpeed);
}

void Radial360Animator::OnShown() {
    Fill(1, true);
    if (enableRadialAnimation)
        StartRoutine(FillLoop());
    if (enableAnimation)
        StartRoutine(MotionLoop());
}

Routine Radial360Animator::FillLoop() {
    for (;;) {
        co_await Seconds(Random(MinWaitTime, MaxWaitTime));
        co_await EmptyAndFill(radialSpeed);
    }
}

Routine Radial360Animator::MotionLoop() {
    for (;;) {
        co_await Seconds(Random(minAnimDelay, maxAnimDelay));
        Motion motion;
        if (enableRotateAnimation && !(enableScaleAnimation && randomAnimation && Coin())) {
            motion.angle = Random(minRotateAngle, maxRotateAngle);
            motion.wobbleSpeed = Random(minRotateSpeed, maxRotateSpeed) / 100;
        } else if (enableScaleAnimation) {
            motion.growth = Random(minScalePercent, maxScalePercent);
            motion.pulseSpeed = Random(minScaleSpeed, maxScaleSpeed);
        }
        co_await Play(motion);
    }
}

void Radial360Professional::OnCreated() {
    RadialDecoration::OnCreated();
    if (enableRandomColorRadial)
        TintAtRandom(opacityRadial);
}

void Radial360Professional::OnShown() {
    Fill(1, true);
    if (enableRadial)
        StartRoutine(FillLoop());
    if (!enableExtra)
        return;
    const bool chooses = randomAnim && useScale && useRotate;
    const bool pulse = chooses ? Coin() : useScale;
    StartRoutine(MotionLoop(pulse, chooses ? !pulse : useRotate));
}

Routine Radial360Professional::FillLoop() {
    for (;;) {
        co_await Seconds(Random(minWait, maxWait));
        co_await EmptyAndFill(Random(minSpeed, maxSpeed));
    }
}

Routine Radial360Professional::MotionLoop(bool pulse, bool wobble) {
    for (;;) {
        co_await Seconds(Random(minDelay, maxDelay));
        co_await Play({.growth = Random(minScalePer, maxScalePer),
                       .pulseSpeed = pulse ? Random(minScaleSpd, maxScaleSpd) : 0,
                       .angle = Random(minRotAngle, maxRotAngle),
                       .wobbleSpeed = wobble ? Random(minRotSpd, maxRotSpd) : 0});
    }
}

} // namespace Dravelin
