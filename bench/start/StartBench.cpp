// Starts the real client as a process of its own and watches it from outside: the CPU time up to its first painted
// frame against that of a bare window, and its memory and drawing while it stands at the login panel. With a display
// it uses that; without one both programs draw off screen, in software.

#include "core/Files.h"
#include "core/Time.h"
#include "core/storage/Preferences.h"
#include "localserver/LocalServers.h"

#include <QProcess>
#include <QRegularExpression>
#include <QTemporaryDir>

#include <cstdio>
#include <ctime>

using namespace Dravelin;
using namespace std::chrono_literals;

namespace {

constexpr int Starts = 15;

void RunFor(std::chrono::milliseconds time) {
    QEventLoop loop;
    QTimer::singleShot(time, &loop, &QEventLoop::quit);
    loop.exec();
}

/// A program that logs each frame it paints.
class Watched {
public:
    Watched(const QString& program, const QStringList& arguments) {
        QProcessEnvironment environment = QProcessEnvironment::systemEnvironment();
        environment.insert("QT_LOGGING_RULES", "qt.scenegraph.time.renderloop=true");
        environment.insert("QT_FORCE_STDERR_LOGGING", "1");
        if (!environment.contains("DISPLAY") && !environment.contains("WAYLAND_DISPLAY")) {
            environment.insert("QT_QPA_PLATFORM", "offscreen");
            environment.insert("QT_QUICK_BACKEND", "software");
        }
        m_process.setProcessEnvironment(environment);
        m_process.setReadChannel(QProcess::StandardError);
        m_process.start(QCoreApplication::applicationDirPath() + '/' + program, arguments);
    }

    ~Watched() {
        m_process.kill();
        m_process.waitForFinished();
    }

    int NewFrames() { return int(m_process.readAll().toLower().count("frame rendered")); }

    double CpuMillisecondsAtFirstFrame() {
        while (NewFrames() == 0)
            if (!m_process.waitForReadyRead())
                throw std::runtime_error(
                    (m_process.program() + " painted no frame: " + m_process.errorString()).toStdString());
        return CpuMilliseconds();
    }

    double CpuMilliseconds() const {
        clockid_t clock = 0;
        timespec used{};
        clock_getcpuclockid(pid_t(m_process.processId()), &clock);
        clock_gettime(clock, &used);
        return double(used.tv_sec) * 1e3 + double(used.tv_nsec) / 1e6;
    }

    double ResidentMebibytes() const {
        QFile status(QString("/proc/%1/status").arg(m_process.processId()));
        status.open(QFile::ReadOnly);
        return QRegularExpression(R"(VmRSS:\s*(\d+))").match(status.readAll()).captured(1).toDouble() / 1024;
    }

private:
    QProcess m_process;
};

double Median(std::vector<double> values) {
    std::ranges::sort(values);
    return values[values.size() / 2];
}

} // namespace

int main(int argc, char** argv) {
    const QCoreApplication application(argc, argv);
    const Ticker clock;
    const QTemporaryDir folder;
    Local::LocalServers servers;
    servers.Https().KeepRequests();
    Preferences device(folder.path());
    device.Set("isFirstRun", 1, Preferences::Plain);
    if (!device.Save() || !ReplaceFile(folder.filePath("settings.json"), WriteJson(servers.clientSettings)))
        return EXIT_FAILURE;
    const QStringList arguments{"--config", folder.filePath("settings.json"), "--data-dir", folder.path()};

    std::vector<double> bare;
    std::vector<double> real;
    for (int start = 0; start < Starts; ++start) {
        bare.push_back(Watched("start_bare", {}).CpuMillisecondsAtFirstFrame());
        real.push_back(Watched("dravelin", arguments).CpuMillisecondsAtFirstFrame());
    }
    std::printf("First frame: %.0f ms of CPU, a bare window %.0f ms: %.2f times (goal 1.5)\n", Median(real),
                Median(bare), Median(real) / Median(bare));

    Watched client("dravelin", arguments);
    Watched window("start_bare", {});
    RunFor(10s);
    if (servers.Https().Requests("services/GetBaseInfoGameVersion").isEmpty()) {
        std::puts("The client did not reach its login panel.");
        return EXIT_FAILURE;
    }
    client.NewFrames();
    const double cpuBefore = client.CpuMilliseconds();
    RunFor(5s);
    std::printf("Login panel: %.0f MiB resident (goal 150; a bare window %.0f), %.0f ms of CPU to get there\n",
                client.ResidentMebibytes(), window.ResidentMebibytes(), cpuBefore);
    std::printf("5 s at rest: %d frames (goal 0), %.0f ms of CPU\n", client.NewFrames(),
                client.CpuMilliseconds() - cpuBefore);
}
