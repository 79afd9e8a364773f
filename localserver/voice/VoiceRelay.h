#pragma once

#include <QByteArrayView>

namespace Dravelin::Local {

/// Passes speech on to those in a room who may hear it: Room::IsHeard decides.
class VoiceRelay {
public:
    virtual ~VoiceRelay() = default;

    /// Whether anybody is registered.
    virtual bool HasListeners() const = 0;
    /// What a simulated member says: an audio payload of so many frames.
    virtual void Speak(int seat, QByteArrayView payload, int frames) = 0;
};

} // namespace Dravelin::Local
