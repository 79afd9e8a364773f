/*
 * Runs a private PulseAudio server from an unpacked folder and moves raw float samples in and out
 * through its command-line clients. The constructor unpacks, starts the server, waits for its
 * socket, sets the default devices and then leaves a recorder running on the monitor of "ear". Say
 * starts one player per call into "mouth", and Hear drains the recorder's pipe. Each program goes
 * through Start, which gives it the same environment, so that all of them meet at the socket in
 * m_folder.
 */
#include "tests/support/sound/SoundServer.h"

#include <QDir>
#include <QThread>

namespace Dravelin {

namespace {

const QStringList SampleFormat{"--raw", "--format=float32le", "--rate=48000", "--channels=1", "--latency-msec=20"};

QString Unpacked(const QString& path = {}) {
    return QCoreApplication::applicationDirPath() + "/../sound-server" + path;
}

// The module folder carries a version in its name, so it is found by the pattern and not spelled
// out.
QString ModuleFolder() {
    const QDir folder(Unpacked("/usr/lib"));
    return folder.filePath(folder.entryList({"pulse-*"}).value(0)) + "/modules";
}

void RequireSuccess(QProcess& process) {
    if (!process.waitForFinished(60'000) || process.exitCode() != 0)
        throw std::runtime_error(process.program().toStdString() + ": " + process.readAllStandardError().toStdString());
}

} // namespace

SoundServer::SoundServer() {
    QProcess unpack;
    unpack.start(DRAVELIN_UNPACK_SOUND_SERVER, {Unpacked()});
    RequireSuccess(unpack);

    // With -n no default script is run, so only the modules listed here exist. An idle time of -1
    // keeps the server up while no client is connected.
    QStringList arguments{"-n", "--exit-idle-time=-1", "--daemonize=no", "--use-pid-file=no",
                          "--dl-search-path=" + ModuleFolder()};
    arguments += "--load=module-native-protocol-unix auth-anonymous=1 socket=" + m_folder.filePath("socket");
    // Each null sink brings a source named after it, such as ear.monitor. That one is remapped to
    // ear-microphone, the name that Echo holds; mouth gives the name in Mouth likewise.
    for (const QString device : {"ear", "mouth"})
        arguments += {"--load=module-null-sink rate=48000 channels=1 norewinds=1 sink_name=" + device,
                      "--load=module-remap-source source_name=" + device + "-microphone master=" + device + ".monitor"};
    m_server = Start("pulseaudio", arguments);
    // Up to 600 waits of 50 ms give the server 30 seconds. If the socket is still missing then,
    // the pactl call below fails and throws.
    for (int attempt = 0; attempt < 600 && !QFile::exists(m_folder.filePath("socket")); ++attempt)
        QThread::msleep(50);
    Control({"set-default-sink", "ear"});
    SetMicrophone(Mouth);
    m_ear = Start("parec", SampleFormat + QStringList{"--device=ear.monitor"});
}

// Waiting after the kill reaps the process before its QProcess is deleted. The processes are
// declared after m_folder, so they end before the folder is removed.
void SoundServer::End::operator()(QProcess* process) const {
    process->kill();
    process->waitForFinished();
    delete process;
}

SoundServer::Process SoundServer::Start(const QString& program, const QStringList& arguments) {
    Process process(new QProcess);
    // It stays away from the desktop's own server.
    QProcessEnvironment environment = QProcessEnvironment::systemEnvironment();
    const QString libraries = Unpacked("/usr/lib/x86_64-linux-gnu");
    // The unpacked programs must find their own libraries here, not the system's.
    environment.insert("LD_LIBRARY_PATH", QStringList{ModuleFolder(), libraries, libraries + "/pulseaudio"}.join(':'));
    environment.insert("HOME", m_folder.path());
    environment.insert("XDG_RUNTIME_DIR", m_folder.path());
    environment.insert("DBUS_SESSION_BUS_ADDRESS", "disabled:");
    environment.insert("PULSE_SERVER", Address());
    process->setProcessEnvironment(environment);
    process->start(Unpacked("/usr/bin/" + program), arguments);
    if (!process->waitForStarted())
        throw std::runtime_error(program.toStdString() + " did not start.");
    return process;
}

QString SoundServer::Control(const QStringList& arguments) {
    const auto process = Start("pactl", arguments);
    RequireSuccess(*process);
    return process->readAllStandardOutput();
}

void SoundServer::Say(std::span<const float> samples) {
    // Players that have finished are dropped first; those still running stay, and the server mixes
    // them with the new one.
    std::erase_if(m_speech, [](const auto& process) { return process->state() == QProcess::NotRunning; });
    const auto& process = m_speech.emplace_back(Start("pacat", SampleFormat + QStringList{"--device=mouth"}));
    process->write(reinterpret_cast<const char*>(samples.data()), qint64(samples.size_bytes()));
    // The channel closes only after the buffered samples are written. The player then meets the
    // end of its input, plays out what it has and exits.
    process->closeWriteChannel();
}

std::vector<float> SoundServer::Hear() {
    // A wait of zero takes in what the pipe holds without blocking.
    m_ear->waitForReadyRead(0);
    // Only whole samples are taken: of 10 waiting bytes 8 are read, and 2 stay for the next call.
    const QByteArray heard = m_ear->read(m_ear->bytesAvailable() / qint64(sizeof(float)) * qint64(sizeof(float)));
    std::vector<float> samples(size_t(heard.size()) / sizeof(float));
    std::memcpy(samples.data(), heard.data(), samples.size() * sizeof(float));
    return samples;
}

} // namespace Dravelin
