#pragma once

#include "engine/sound/Mixer.h"

#include <QAudioFormat>

namespace Dravelin {

/// What the speakers are given, and the microphone gives.
inline QAudioFormat DeviceFormat() {
    QAudioFormat format;
    format.setSampleRate(Mixer::SampleRate);
    format.setChannelCount(1);
    format.setSampleFormat(QAudioFormat::Int16);
    return format;
}

} // namespace Dravelin
