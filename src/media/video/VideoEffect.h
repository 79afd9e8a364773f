#pragma once

class QObject;

/// Keeps a scene's animation in step with a video. For an absent animation nothing happens.
namespace Dravelin::VideoEffect {

void Restart(QObject* animation);
void SetFrozen(QObject* animation, bool frozen);

} // namespace Dravelin::VideoEffect
