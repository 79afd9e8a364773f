#include "shell/audio/Narator.h"

#include "core/Files.h"
#include "core/Rest.h"
#include "settings/Dal.h"
#include "shell/audio/VolumeSlider.h"

namespace Dravelin {

QML_COMPONENT(Narator)

namespace {

constexpr VolumeSlider Slider{&UIManager::sliderRavi, Dal::getVolumeRavi, Dal::updateVolumeRavi};

/// Minutes of speech: only a flood from the server gets this far, and loses its oldest lines.
constexpr size_t MostWaitingLines = 128;

bool IsScenarioLine(const QString& name) {
    return name.size() == 3 && name >= "440" && name <= "446";
}

} // namespace

void Narator::OnCreated() {
    const QByteArray names = ReadFile(ArtFolder() + "/sound/narrator/names.txt").value_or(QByteArray());
    clips = QString::fromUtf8(names).split('\n', Qt::SkipEmptyParts);
}

void Narator::OnStarted() {
    player.SetVolume(Slider.Restore(1));
}

void Narator::SetVolume() {
    player.SetVolume(Slider.Take(player.Volume()));
}

AudioClip Narator::TryResolveSequentialVoice(const QString& name, int narratorIndex) {
    if (clips.contains(name))
        return m_voices[narratorIndex == 1 || narratorIndex == 2 ? narratorIndex : 0].Clip(name);
    return IsScenarioLine(name) ? scenarioVoice(narratorIndex, name) : AudioClip();
}

void Narator::playSequently(const QStringList& names) {
    if (Stopped)
        return;
    for (const QString& name : names)
        if (AudioClip clip = TryResolveSequentialVoice(name, raviIndex()))
            queuePlay.push_back(std::move(clip));
    while (queuePlay.size() > MostWaitingLines)
        queuePlay.pop_front();
    PlayNextIfIdle();
}

void Narator::playSequently(const QList<int>& ids) {
    QStringList names;
    for (const int id : ids)
        names += clips.value(id);
    playSequently(names);
}

bool Narator::PlayInteractionVoices(const QStringList& names, int narratorIndex, int elapsedMs) {
    if (Stopped)
        return false;
    std::vector<InteractionVoice> voices;
    double offset = std::max(elapsedMs, 0) / 1000.0;
    for (const QString& name : names) {
        const AudioClip clip = scenarioVoice(narratorIndex, name);
        if (!clip)
            return false;
        if (offset < clip.Length())
            voices.push_back({clip, std::exchange(offset, 0)});
        else
            offset -= clip.Length();
    }
    interactionVoices.insert(interactionVoices.end(), voices.begin(), voices.end());
    PlayNextIfIdle();
    return true;
}

void Narator::TestDummy() {
    playSequently(QStringList{"109s1", "70", "2", "76", "2", "78", "2", "75", "109s2"});
}

void Narator::OnFrame() {
    // The next line begins right after this one.
    if (!interactionVoices.empty() || !queuePlay.empty())
        Rest::PutOff();
    PlayNextIfIdle();
}

void Narator::PlayNextIfIdle() {
    if (Stopped || player.IsPlaying())
        return;
    if (!interactionVoices.empty()) {
        const auto& [clip, offset] = interactionVoices.front();
        player.Play(clip, false, std::min(offset, clip.Length() - 0.001));
        interactionVoices.pop_front();
    } else if (!queuePlay.empty()) {
        player.Play(queuePlay.front());
        queuePlay.pop_front();
    }
}

void Narator::SetStop(bool stop) {
    Stopped = stop;
    if (stop)
        ClearPendingPresentation();
}

void Narator::ResetPlayer() {
    ClearPendingPresentation();
    Stopped = false;
}

void Narator::ClearPendingPresentation() {
    player.Stop();
    queuePlay.clear();
    interactionVoices.clear();
}

} // namespace Dravelin
