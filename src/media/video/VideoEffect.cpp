#include "media/video/VideoEffect.h"

#include "engine/scene/Elements.h"

namespace Dravelin::VideoEffect {

void Restart(QObject* animation) {
    if (animation)
        QMetaObject::invokeMethod(animation, "restart");
}

void SetFrozen(QObject* animation, bool frozen) {
    if (valueOf(animation, "running").toBool())
        setValue(animation, "paused", frozen);
}

} // namespace Dravelin::VideoEffect
