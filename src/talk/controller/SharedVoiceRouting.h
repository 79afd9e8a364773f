#pragma once

#include "talk/controller/SharedVoiceSpeakers.h"
#include "voice/capture/SharedVoiceInput.h"

namespace Dravelin::ClientVoice {

/// Between the shared voice and the phone's microphone and loudspeakers: gets them ready, follows the player's choice
/// of a loudspeaker, and gets the sound back after a call. What fails here is told to the player.
class SharedVoiceRouting {
public:
    /// How long the devices may take, and an earlier microphone to let go of them.
    static constexpr double LongestPreparation = 8;
    static constexpr double LongestRelease = 2;

    explicit SharedVoiceRouting(SharedVoiceSpeakers& speakers) : m_speakers(speakers) { m_options.Route = chosen; }

    /// Once a frame, until the devices are ready.
    void Prepare();
    /// Why Prepare has given up; empty while it goes on.
    QString Failure() const { return m_failure; }
    void Release();

    /// None before the devices are ready.
    SharedVoiceInput* Input() const { return m_input && m_input->IsRoutePrepared() ? m_input.get() : nullptr; }
    const SharedVoiceInputOptions& Options() const { return m_options; }
    void SetGain(bool adaptive, float multiplier);
    void SetHardwareAgc(bool enabled);

    void Choose(SharedVoiceRoute route);
    /// What the speaker button leads to.
    SharedVoiceRoute NextRoute() const;
    bool IsSpeakerOn() const { return m_isSpeakerOn; }
    /// Once a frame.
    void Observe();

    /// Whether a call or another application has the sound.
    bool IsInterrupted() const { return m_input && m_input->IsAudioInterrupted(); }
    /// For a press of the player: true when it only served to get the sound back. A microphone that a message opens
    /// takes the sound from nobody.
    bool RecoverFocus();

private:
    /// A notice that is shown once, and again only after its reason has gone.
    struct Notice {
        bool isShown = false;
        void Follow(bool hasReason, const char* text);
    };

    /// Gives up after the limit.
    void Await(double limit);
    /// False when one of the devices has refused.
    bool Apply(SharedVoiceRoute route);
    void ObserveFocus();

    /// Stays for the next scene.
    static inline SharedVoiceRoute chosen = SharedVoiceRoute::Auto;

    SharedVoiceSpeakers& m_speakers;
    SharedVoiceInputOptions m_options;
    std::unique_ptr<SharedVoiceInput> m_input;
    std::optional<double> m_waitingSince;
    QString m_failure;

    bool m_isSpeakerOn = true;
    std::optional<double> m_unconfirmedSince;
    Notice m_outputNotice;
    Notice m_inputNotice;
    std::optional<double> m_recoveringSince;
};

} // namespace Dravelin::ClientVoice
