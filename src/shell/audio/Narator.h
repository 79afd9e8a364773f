#pragma once

#include "core/Question.h"
#include "engine/scene/Component.h"
#include "engine/sound/AudioSource.h"
#include "shell/audio/SoundLibrary.h"

#include <deque>

namespace Dravelin {

/// Speaks the game's announcements, one line after another, in the voice that the room chose. The main scene owns it.
class Narator : public Component {
    Q_OBJECT
    SCENE_INSTANCE(Narator, instance)

public:
    /// Lines that are not known are skipped.
    void playSequently(const QStringList& names);
    /// Takes the lines by their positions in `clips`.
    void playSequently(const QList<int>& ids);
    /// Queues an announcement of a newer scenario from `elapsedMs` into it; false, and nothing, if a line is unknown.
    bool PlayInteractionVoices(const QStringList& names, int narratorIndex, int elapsedMs);
    Q_INVOKABLE void TestDummy();

    /// While stopped nothing is queued and nothing plays.
    void SetStop(bool stop);
    void Stop() { SetStop(true); }
    void ResetPlayer();
    void ClearPendingPresentation();
    /// Takes the volume from the settings page's slider, and stores it.
    Q_INVOKABLE void SetVolume();

    /// The narrator index of the room, 0 to 2.
    Question<int()> raviIndex;
    /// The line of a newer scenario for a narrator index and name, or the empty clip.
    Question<AudioClip(int, const QString&)> scenarioVoice;

    /// The names of the lines, which all three voices share.
    QStringList clips;
    AudioSource player;
    bool Stopped = false;

protected:
    void OnCreated() override;
    void OnStarted() override;
    void OnFrame() override;

private:
    struct InteractionVoice {
        AudioClip Clip;
        double Offset;
    };

    AudioClip TryResolveSequentialVoice(const QString& name, int narratorIndex);
    void PlayNextIfIdle();

    std::array<SoundLibrary, 3> m_voices{SoundLibrary("narrator/0"), SoundLibrary("narrator/1"),
                                         SoundLibrary("narrator/2")};
    std::deque<AudioClip> queuePlay;
    std::deque<InteractionVoice> interactionVoices;
};

} // namespace Dravelin
