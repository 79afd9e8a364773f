#pragma once

#include <QProcess>
#include <QTemporaryDir>

#include <memory>
#include <span>
#include <vector>

namespace Dravelin {

/// A sound server for one client, with devices that lead nowhere: what the client plays is heard here, and what is said
/// here reaches its microphone. All sound is 48 kHz with one channel.
class SoundServer {
public:
    /// The default input: one hears what is said, the other what the client plays.
    static constexpr auto Mouth = "mouth-microphone";
    static constexpr auto Echo = "ear-microphone";

    /// Unpacks the server first, when that is missing. Throws std::runtime_error when there is none to be had.
    SoundServer();

    /// For the client, as PULSE_SERVER.
    QString Address() const { return "unix:" + m_folder.filePath("socket"); }
    void SetMicrophone(const QString& name) { Control({"set-default-source", name}); }

    /// Begins to say this, beside what is being said.
    void Say(std::span<const float> samples);
    /// What the client has played since this was last called.
    std::vector<float> Hear();

    /// Runs pactl, and gives what it prints.
    QString Control(const QStringList& arguments);

private:
    struct End {
        void operator()(QProcess* process) const;
    };
    using Process = std::unique_ptr<QProcess, End>;

    Process Start(const QString& program, const QStringList& arguments);

    QTemporaryDir m_folder;
    Process m_server;
    Process m_ear;
    std::vector<Process> m_speech;
};

} // namespace Dravelin
