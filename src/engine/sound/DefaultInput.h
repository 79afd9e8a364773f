#pragma once

#include <QAudioDevice>

namespace Dravelin {

/// The microphone that the system's settings name; null when there is none. It asks the sound server, and so takes a
/// moment: Qt itself would take the first microphone of its list.
QAudioDevice DefaultInput();
/// Whether it is still there.
bool IsListed(const QAudioDevice& input);

} // namespace Dravelin
