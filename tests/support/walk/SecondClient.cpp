/*
 * Runs a disabled test of this same program as a child process and kills it at a chosen moment.
 * The data folder, settings and errand travel as one record in an environment variable; TakeOver
 * reads it in the child and puts that client on the same device. The parent keeps its own test
 * running in AwaitDeath while it watches for that moment.
 */
#include "tests/support/walk/SecondClient.h"

#include "core/Files.h"

namespace Dravelin {
namespace {

constexpr auto Variable = "DRAVELIN_SECOND_CLIENT";
constexpr int MostWaits = 4;

struct Start {
    QString folder;
    Json settings;
    Json errand;

    RECORD(folder, settings, errand)
};

} // namespace

SecondClient::SecondClient(ClientWalk& walk, const QString& test, const Json& errand) : m_walk(walk) {
    const Start start{walk.dataFolder.path(), walk.SettingsFile(), errand};
    QProcessEnvironment environment = QProcessEnvironment::systemEnvironment();
    environment.insert(Variable, WriteRecord(start));
    m_process.setProcessEnvironment(environment);
    m_process.setProcessChannelMode(QProcess::MergedChannels);
    m_process.start(QCoreApplication::applicationFilePath(),
                    {"--gtest_filter=" + test, "--gtest_also_run_disabled_tests"});
}

void SecondClient::AwaitDeath(const std::function<bool()>& isTime) {
    // The client has this patience for each of its own steps.
    bool hasEnded = false;
    // Each round lasts as long as WaitFor is willing to wait, so a child that takes several slow
    // steps gets up to four such spans.
    for (int wait = 0; wait < MostWaits && !hasEnded; ++wait) {
        hasEnded = m_walk.WaitFor([&] {
            // The condition is checked on each turn of the wait, and the wait goes on until the
            // process has really stopped.
            if (isTime())
                m_process.kill();
            return m_process.state() == QProcess::NotRunning;
        });
    }
    // QProcess reports a killed process as a crash. A normal exit means that the child's test
    // ended by itself, and its output, with errors merged in, then goes into the message.
    if (!hasEnded || m_process.exitStatus() != QProcess::CrashExit)
        throw std::runtime_error("The second client was not killed: " + m_process.readAll().toStdString());
}

Json SecondClient::TakeOver(ClientWalk& walk) {
    const auto start = FromJson<Start>(ParseJson(qgetenv(Variable)));
    SetDataFolder(start.folder);
    // The restart comes after the folder is set, so that the client comes up on the shared data,
    // and before the settings are applied to it.
    walk.Restart();
    walk.UseDevice(start.settings);
    return start.errand;
}

} // namespace Dravelin
