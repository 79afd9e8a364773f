/*
 * Makes speech with outside programs and recognises it later by its loudness curve instead of its
 * waveform. Loudness turns samples into one value per 20 ms, and IsFound slides each second of the
 * wanted curve over the heard one, keeping the best Correlation. The mean of these best values
 * decides, so lost pieces lower the result without ruling out a match.
 */
#include "tests/support/sound/Speech.h"

#include <QProcess>

#include <cmath>
#include <cstring>
#include <numeric>
#include <stdexcept>

namespace Dravelin {

namespace {

// 48000 / 50 gives 960 samples, or 20 ms.
constexpr size_t StepSamples = Speech::SampleRate / 50;
constexpr size_t StepsInSecond = 50;
/// Whole speech reaches 0.95, and other speech 0.65.
constexpr double LowestLikeness = 0.8;

// A rest shorter than a step is dropped: 2000 samples give two values and leave 80 unused. The
// sums are not divided by the step's length, since a constant factor does not change a
// correlation.
std::vector<double> Loudness(std::span<const float> samples) {
    std::vector<double> loudness;
    for (; samples.size() >= StepSamples; samples = samples.subspan(StepSamples))
        loudness.push_back(std::sqrt(Speech::Energy(samples.first(StepSamples))));
    return loudness;
}

// Pearson correlation of two spans of equal length, from -1 to 1. The tiny starting values keep
// the divisor above zero, so a flat curve such as silence gives about 0.
double Correlation(std::span<const double> one, std::span<const double> other) {
    const auto meanOf = [](std::span<const double> values) {
        return std::accumulate(values.begin(), values.end(), 0.0) / double(values.size());
    };
    const double oneMean = meanOf(one);
    const double otherMean = meanOf(other);
    double both = 0;
    double ofOne = 1e-9;
    double ofOther = 1e-9;
    for (size_t index = 0; index < one.size(); ++index) {
        both += (one[index] - oneMean) * (other[index] - otherMean);
        ofOne += std::pow(one[index] - oneMean, 2);
        ofOther += std::pow(other[index] - otherMean, 2);
    }
    return both / std::sqrt(ofOne * ofOther);
}

} // namespace

std::vector<float> Speech::Make(const QString& text) {
    QProcess maker;
    // The text is passed as $0, outside the script, so the shell does not interpret quotes or
    // other signs in it.
    maker.start("sh", {"-c", "espeak-ng -v fa --stdout \"$0\" | sox -t wav - -r 48000 -c 1 -t f32 -", text});
    maker.waitForFinished();
    const QByteArray bytes = maker.readAllStandardOutput();
    if (bytes.isEmpty())
        throw std::runtime_error("No speech was made: " + maker.readAllStandardError().toStdString());
    std::vector<float> samples(size_t(bytes.size()) / sizeof(float));
    std::memcpy(samples.data(), bytes.data(), samples.size() * sizeof(float));
    return samples;
}

bool Speech::IsFound(std::span<const float> speech, std::span<const float> heard) {
    const std::vector<double> wanted = Loudness(speech);
    const std::vector<double> given = Loudness(heard);
    double sum = 0;
    int seconds = 0;
    // Only full seconds are looked for: speech of 2.5 seconds has 125 steps, so the searches start
    // at 0 and 50 and the last 25 steps are left out.
    for (size_t from = 0; from + StepsInSecond <= wanted.size(); from += StepsInSecond, ++seconds) {
        double best = 0;
        for (size_t at = 0; at + StepsInSecond <= given.size(); ++at)
            best = std::max(best, Correlation(std::span(wanted).subspan(from, StepsInSecond),
                                              std::span(given).subspan(at, StepsInSecond)));
        sum += best;
    }
    // Two seconds that match at 0.95 and 0.7 average 0.825 and pass. Speech shorter than a second
    // has nothing to compare and counts as not found.
    return seconds > 0 && sum / seconds >= LowestLikeness;
}

double Speech::Energy(std::span<const float> samples) {
    return std::transform_reduce(samples.begin(), samples.end(), 0.0, std::plus(),
                                 [](float sample) { return double(sample) * sample; });
}

} // namespace Dravelin
