#pragma once

#include <QObject>

namespace Dravelin::ClientVoice {

/// How the player wants the own microphone to sound in rooms that speak the shared voice. Kept on the device.
class SharedVoiceUserSettings : public QObject {
    Q_OBJECT

public:
    static SharedVoiceUserSettings& Get();

    bool SoftwareBoost() const;
    bool HardwareAgc() const;
    /// False, and nothing is changed, while the older voice's setting is the one in use.
    bool TrySetSoftwareBoost(bool enabled);
    bool TrySetHardwareAgc(bool enabled);

    /// For a room that has just turned out to speak the shared voice.
    void Apply() const;

signals:
    void Changed();
};

} // namespace Dravelin::ClientVoice
