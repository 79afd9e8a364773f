// Starts the real client as a process of its own and watches it from outside: the CPU time up to its first painted
// frame, and from there, with a stored sign-in, to the painted main page, against that of a bare window's first frame;
// its memory at the login panel; and what it does while it stands still, there and on the main page. With a display it
// uses that; without one all draw off screen, in software. Off screen, the way to the main page cost 14.5 times a bare
// window's first frame when this was written, and may cost a quarter more.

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
constexpr int SignIns = 7;
constexpr auto SettleTime = 10s;
constexpr auto RestTime = 20s;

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

    /// Reads on until a line has this in it, and leaves what came after it.
    void WaitForLine(const QByteArray& part) {
        for (;; AwaitOutput()) {
            while (m_process.canReadLine())
                if (m_process.readLine().toLower().contains(part))
                    return;
        }
    }

    double CpuMilliseconds() const {
        clockid_t clock = 0;
        timespec used{};
        clock_getcpuclockid(pid_t(m_process.processId()), &clock);
        clock_gettime(clock, &used);
        return double(used.tv_sec) * 1e3 + double(used.tv_nsec) / 1e6;
    }

    /// How often the main thread has slept.
    double Sleeps() const { return Status("voluntary_ctxt_switches"); }
    double ResidentMebibytes() const { return Status("VmRSS") / 1024; }

private:
    double Status(const QString& name) const {
        QFile status(QString("/proc/%1/status").arg(m_process.processId()));
        if (!status.open(QFile::ReadOnly))
            return 0;
        return QRegularExpression('\n' + name + R"(:\s*(\d+))").match(status.readAll()).captured(1).toDouble();
    }

    /// The local servers answer meanwhile.
    void AwaitOutput() {
        QEventLoop loop;
        QObject::connect(&m_process, &QProcess::readyRead, &loop, &QEventLoop::quit);
        QObject::connect(&m_process, &QProcess::finished, &loop, &QEventLoop::quit);
        loop.exec();
        if (m_process.state() == QProcess::NotRunning)
            throw std::runtime_error("The client ended early.");
    }

    QProcess m_process;
};

/// What a client does and takes once it stands still.
struct Rest {
    static Rest Of(Watched client) {
        RunFor(SettleTime);
        client.NewFrames();
        const double cpuBefore = client.CpuMilliseconds();
        const double sleepsBefore = client.Sleeps();
        RunFor(RestTime);
        return {client.NewFrames(), client.CpuMilliseconds() - cpuBefore,
                (client.Sleeps() - sleepsBefore) / double(RestTime.count()), client.ResidentMebibytes()};
    }

    int frames;
    double cpuMilliseconds;
    double wakeUpsASecond;
    double mebibytes;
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

    device.Set("UserName", QString(Local::AccountStore::ReadyUsername), Preferences::Enciphered);
    device.Set("TokenDB", servers.Accounts().IssueToken(servers.Accounts().Ready()), Preferences::Enciphered);
    if (!device.Save())
        return EXIT_FAILURE;
    std::vector<double> toMainPage;
    for (int round = 0; round <= SignIns; ++round) {
        Watched client("dravelin", arguments);
        const double before = client.CpuMillisecondsAtFirstFrame();
        client.WaitForLine("the main page is open");
        client.WaitForLine("frame rendered");
        // The first round fills the asset cache.
        if (round > 0)
            toMainPage.push_back(client.CpuMilliseconds() - before);
    }
    std::printf("First frame to painted main page: %.0f ms of CPU, %.2f times a bare window's first frame "
                "(goal 18)\n",
                Median(toMainPage), Median(toMainPage) / Median(bare));
    // The message board covers the home video.
    const Rest home = Rest::Of(Watched("dravelin", arguments));

    device.Delete("UserName");
    device.Delete("TokenDB");
    if (!device.Save())
        return EXIT_FAILURE;
    const Rest login = Rest::Of(Watched("dravelin", arguments));
    const Rest window = Rest::Of(Watched("start_bare", {}));
    if (servers.Https().Requests("services/GetBaseInfoGameVersion").isEmpty()) {
        std::puts("The client did not reach its login panel.");
        return EXIT_FAILURE;
    }
    std::printf("Login panel: %.0f MiB resident (goal 100; a bare window %.0f)\n", login.mebibytes, window.mebibytes);
    const auto print = [](const char* where, const Rest& rest) {
        std::printf(
            "%ld s at rest %s: %d frames (goal 0), %.0f ms of CPU (goal 80), %.0f wake-ups a second (goal 12)\n",
            long(RestTime.count()), where, rest.frames, rest.cpuMilliseconds, rest.wakeUpsASecond);
    };
    print("there", login);
    print("on the main page", home);
}
