#include "engine/sound/AudioClip.h"

#include "engine/sound/Mixer.h"

#include <QFile>

#include <numeric>
#include <sndfile.h>

namespace Dravelin {

namespace {

constexpr double LongestSeconds = 600;

struct SoundFile {
    explicit SoundFile(const QString& path) : handle(sf_open(QFile::encodeName(path), SFM_READ, &info), &sf_close) {}

    double Seconds() const { return double(info.frames) / info.samplerate; }
    bool IsUsable() const { return handle && info.frames > 0 && Seconds() <= LongestSeconds; }

    SF_INFO info{};
    std::unique_ptr<SNDFILE, decltype(&sf_close)> handle;
};

std::vector<float> ReadMono(SoundFile& file) {
    std::vector<float> samples(file.info.frames * file.info.channels);
    const sf_count_t frames = sf_readf_float(file.handle.get(), samples.data(), file.info.frames);
    for (sf_count_t frame = 0; frame < frames; ++frame) {
        const float* first = &samples[frame * file.info.channels];
        samples[frame] = std::accumulate(first, first + file.info.channels, 0.0f) / file.info.channels;
    }
    samples.resize(frames);
    return samples;
}

std::vector<float> AtMixerRate(std::vector<float> samples, int rate) {
    if (rate == Mixer::SampleRate)
        return samples;
    std::vector<float> converted(samples.size() * Mixer::SampleRate / rate);
    for (size_t index = 0; index < converted.size(); ++index) {
        const double place = double(index) * rate / Mixer::SampleRate;
        const auto before = size_t(place);
        converted[index] =
            std::lerp(samples[before], samples[std::min(before + 1, samples.size() - 1)], float(place - before));
    }
    return converted;
}

} // namespace

AudioClip AudioClip::Open(const QString& path) {
    AudioClip clip;
    if (const SoundFile file(path); file.IsUsable())
        clip.m_file = std::make_shared<File>(path, file.Seconds());
    return clip;
}

Completion<Samples> AudioClip::Decode() const {
    if (!m_file->decoded) {
        m_file->decoded = RunInBackground([path = m_file->path]() -> Samples {
            SoundFile file(path);
            return std::make_shared<std::vector<float>>(
                file.IsUsable() ? AtMixerRate(ReadMono(file), file.info.samplerate) : std::vector<float>());
        });
    }
    return *m_file->decoded;
}

} // namespace Dravelin
