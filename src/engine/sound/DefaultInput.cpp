#include "engine/sound/DefaultInput.h"

#include <QMediaDevices>

#include <pulse/pulseaudio.h>

namespace Dravelin {

namespace {

constexpr std::chrono::microseconds LongestWait = std::chrono::seconds(2);

/// Null without a server, and empty when it knows no microphone or does not answer.
QByteArray DefaultSource() {
    const std::unique_ptr<pa_mainloop, void (*)(pa_mainloop*)> loop(pa_mainloop_new(), pa_mainloop_free);
    const std::unique_ptr<pa_context, void (*)(pa_context*)> context(
        pa_context_new(pa_mainloop_get_api(loop.get()), "Dravelin"), pa_context_unref);
    QByteArray name;
    const auto ask = [](pa_context* context, void* result) {
        if (pa_context_get_state(context) != PA_CONTEXT_READY)
            return;
        const auto answered = [](pa_context*, const pa_server_info* server, void* result) {
            *static_cast<QByteArray*>(result) =
                server && server->default_source_name ? server->default_source_name : "";
        };
        if (pa_operation* question = pa_context_get_server_info(context, answered, result))
            pa_operation_unref(question);
    };
    pa_context_set_state_callback(context.get(), ask, &name);
    const auto giveUp = [](pa_mainloop_api*, pa_time_event*, const timeval*, void* result) {
        *static_cast<QByteArray*>(result) = "";
    };
    pa_context_rttime_new(context.get(), pa_rtclock_now() + pa_usec_t(LongestWait.count()), giveUp, &name);
    pa_context_connect(context.get(), nullptr, PA_CONTEXT_NOAUTOSPAWN, nullptr);
    while (name.isNull() && PA_CONTEXT_IS_GOOD(pa_context_get_state(context.get())) &&
           pa_mainloop_iterate(loop.get(), true, nullptr) >= 0) {
    }
    pa_context_disconnect(context.get());
    return name;
}

} // namespace

QAudioDevice DefaultInput() {
    const QByteArray name = DefaultSource();
    if (name.isNull())
        return QMediaDevices::defaultAudioInput();
    // Qt would wait for a server that does not answer.
    if (name.isEmpty())
        return {};
    // What the speakers play can be the server's default, but is never on the list.
    const QList<QAudioDevice> inputs = QMediaDevices::audioInputs();
    const auto found = std::ranges::find(inputs, name, &QAudioDevice::id);
    return found != inputs.end() ? *found : QAudioDevice();
}

bool IsListed(const QAudioDevice& input) {
    return std::ranges::count(QMediaDevices::audioInputs(), input.id(), &QAudioDevice::id);
}

} // namespace Dravelin
