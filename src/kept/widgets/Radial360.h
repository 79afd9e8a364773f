#pragma once

#include "engine/scene/Component.h"

namespace Dravelin {

/// A decoration that, while it is shown, now and then empties and refills a RadialFill, and pulses or wobbles it.
/// Its two kinds differ in their settings, and in when they draw their random choices.
class RadialDecoration : public Component {
    Q_OBJECT
    /// Each is the component's own element when not set.
    ELEMENT(img)
    ELEMENT(animationRoot)

protected:
    /// One pulse, one wobble, or both at once; a part without speed is left out.
    struct Motion {
        qreal growth = 0;
        qreal pulseSpeed = 0;
        qreal angle = 0;
        /// Phases a second.
        qreal wobbleSpeed = 0;
    };

    static qreal Random(qreal from, qreal to);
    static bool Coin() { return Random(0, 1) < 0.5; }

    void TintAtRandom(int alpha);
    void Fill(qreal amount, bool clockwise);
    Routine EmptyAndFill(qreal speed);
    Routine Play(Motion motion);

    void OnCreated() override;
    void OnHidden() override { Pose(0, 0); }

private:
    void Pose(qreal growth, qreal angle);

    qreal baseScale = 1;
    qreal baseRotation = 0;
};

/// Draws its fill speed once, and the kind of each motion anew.
class Radial360Animator : public RadialDecoration {
    Q_OBJECT
    SETTING(bool, enableRadialAnimation, true)
    SETTING_AS(qreal, minSpeed, MinSpeed, 0.5)
    SETTING_AS(qreal, maxSpeed, MaxSpeed, 1.5)
    SETTING_AS(qreal, minWaitTime, MinWaitTime, 1)
    SETTING_AS(qreal, maxWaitTime, MaxWaitTime, 3)
    SETTING(bool, enableAnimation, true)
    SETTING(bool, randomAnimation, true)
    SETTING(bool, enableScaleAnimation, true)
    SETTING(bool, enableRotateAnimation, true)
    SETTING(qreal, minScalePercent, 0.05)
    SETTING(qreal, maxScalePercent, 0.1)
    SETTING(qreal, minScaleSpeed, 1)
    SETTING(qreal, maxScaleSpeed, 2)
    SETTING(qreal, minRotateAngle, 10)
    SETTING(qreal, maxRotateAngle, 20)
    /// Hundredths of a phase a second.
    SETTING(qreal, minRotateSpeed, 80)
    SETTING(qreal, maxRotateSpeed, 140)
    SETTING(qreal, minAnimDelay, 1)
    SETTING(qreal, maxAnimDelay, 3)

protected:
    void OnCreated() override;
    void OnShown() override;

private:
    Routine FillLoop();
    Routine MotionLoop();

    qreal radialSpeed = 1;
};

/// Draws the speed of each fill anew, and the kind of its motions once each time it is shown.
class Radial360Professional : public RadialDecoration {
    Q_OBJECT
    SETTING(bool, enableRadial, true)
    SETTING(qreal, minSpeed, 0.5)
    SETTING(qreal, maxSpeed, 1.5)
    SETTING(qreal, minWait, 1)
    SETTING(qreal, maxWait, 3)
    SETTING(int, opacityRadial, 47)
    SETTING(bool, enableRandomColorRadial, true)
    SETTING(bool, enableExtra, true)
    SETTING(bool, randomAnim, true)
    SETTING(bool, useScale, true)
    SETTING(bool, useRotate, true)
    SETTING(qreal, minDelay, 1)
    SETTING(qreal, maxDelay, 3)
    SETTING(qreal, minScalePer, 0.05)
    SETTING(qreal, maxScalePer, 0.1)
    SETTING(qreal, minScaleSpd, 1)
    SETTING(qreal, maxScaleSpd, 2)
    SETTING(qreal, minRotAngle, 10)
    SETTING(qreal, maxRotAngle, 20)
    SETTING(qreal, minRotSpd, 1)
    SETTING(qreal, maxRotSpd, 2)

protected:
    void OnCreated() override;
    void OnShown() override;

private:
    Routine FillLoop();
    Routine MotionLoop(bool pulse, bool wobble);
};

} // namespace Dravelin
