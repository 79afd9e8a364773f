// A client with real sound devices, for a test that speaks and listens through them. It signs in, sits down in a room,
// and opens or closes the microphone when it reads "open" or "close". It prints what it has come to.

#include "app/startup/Scenes.h"
#include "app/startup/SettingsFile.h"
#include "engine/sound/Mixer.h"
#include "net/NetworkManager.h"
#include "settings/Dal.h"
#include "shell/UIManager.h"
#include "talk/controller/SharedVoiceClientController.h"
#include "talk/room/ZVoip.h"
#include "tests/support/TestStage.h"

#include <QGuiApplication>
#include <QSocketNotifier>

#include <iostream>

namespace Dravelin {
namespace {

class TableClient : public TestStage {
public:
    TableClient(const QString& settingsFile, const QString& username, const QString& server, const QString& room) {
        const Platform devices = Platform::Linux();
        platform.audio = devices.audio;
        platform.voice = devices.voice;
        Restart();
        if (const std::optional<QString> problem = LoadSettingsFile(settingsFile))
            throw std::runtime_error(problem->toStdString());
        Dal::setFirstRun(1);
        Dal::SetLastMessageBoardIndex(std::numeric_limits<int>::max());
        // Nothing but speech is to be heard.
        for (const auto silence : {Dal::updateVolumeFx, Dal::updateVolumeMusic, Dal::updateVolumeRavi})
            silence(0);
        ShowFirstScene(*stage);

        AddStep("login", [this, username] {
            Fill("loginUsername", username);
            Fill("loginPassword", "dravelin");
            Click("login");
        });
        for (const QString& button :
             {QString("rooms"), "enterServer:" + server, "connectRoom" + room, QString("joinRoom")})
            AddStep(button, [this, button] { Click(button); });
    }

    /// Once a moment.
    void Run() {
        if (!m_steps.empty()) {
            const auto& [element, act] = m_steps.front();
            if (!UIManager::instance || UIManager::instance->GetLoaderVisible() ||
                isShown(UIManager::instance->panelStartLoader) || !FindShown(element))
                return;
            act();
            m_steps.pop_front();
            return;
        }
        Tell(m_isSeated, NetworkManager::instance->isJoined(), "seated", "stood up");
        const bool isOpen = ZVoip::instance->Activated;
        Tell(m_isOpen, isOpen, "open", "closed");
        // A press is lost while the room's voice is still being set up.
        const bool isOpening = !isOpen && ClientVoice::SharedVoiceClientController::IsMicrophoneWanted();
        if (isOpen != m_wantsMicrophone && !isOpening && Time::Real() >= m_nextPress) {
            m_nextPress = Time::Real() + 1;
            ClientVoice::SharedVoiceClientController::ApplyHardwareAgc(false);
            Click("btnMic");
        }
    }

    void WantMicrophone(bool wants) { m_wantsMicrophone = wants; }

private:
    void AddStep(const QString& element, Action act) { m_steps.emplace_back(element, std::move(act)); }

    static void Tell(bool& known, bool now, const char* yes, const char* no) {
        if (std::exchange(known, now) != now)
            std::cout << (now ? yes : no) << std::endl;
    }

    std::deque<std::pair<QString, Action>> m_steps;
    bool m_isSeated = false;
    bool m_isOpen = false;
    bool m_wantsMicrophone = false;
    double m_nextPress = 0;
};

} // namespace
} // namespace Dravelin

int main(int argc, char** argv) {
    using namespace Dravelin;
    const auto application = HeadlessApplication(argc, argv);
    Log::WriteToConsole();
    const QStringList arguments = QCoreApplication::arguments();
    TableClient client(arguments.at(1), arguments.at(2), arguments.at(3), arguments.at(4));
    client.platform.audio->Open(Mixer::Current());

    bool isRunning = true;
    QSocketNotifier commands(0, QSocketNotifier::Read);
    QObject::connect(&commands, &QSocketNotifier::activated, [&] {
        std::string command;
        isRunning = bool(std::getline(std::cin, command));
        client.WantMicrophone(command == "open");
    });
    double passed = 0;
    const Ticker ticker([&](double seconds) { passed += seconds; });
    while (isRunning) {
        QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);
        const double seconds = std::exchange(passed, 0);
        client.Advance(seconds, seconds);
        client.Run();
    }
    // The sound server goes after this.
    client.stage.reset();
}
