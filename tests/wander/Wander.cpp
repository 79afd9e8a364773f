#include "engine/input/BackHandler.h"
#include "localserver/rooms/GameServers.h"
#include "localserver/rooms/Lobby.h"
#include "localserver/rooms/Room.h"
#include "protocol/messages/Codes.h"
#include "shell/UIManager.h"
#include "tests/support/walk/GameClient.h"

#include <QDeadlineTimer>
#include <QRandomGenerator>

#include <iostream>

namespace Dravelin {
namespace {

constexpr int ClicksBetweenReturns = 40;
constexpr int MostStepsHome = 120;
constexpr double LongestLoadSeconds = 90;

int Option(const char* name, int fallback) {
    bool isSet = false;
    const int value = qEnvironmentVariableIntValue(name, &isSet);
    return isSet ? value : fallback;
}

/// Clicks, types and drags at random all over the client, while answers come late or not at all, links are cut, and the
/// room says what makes no sense. Now and then it wants to go back to the main page, and fails when there is no way, or
/// when a loader stays; there another account may sign in. Each repetition of the test has the next seed, and prints
/// every step before it is taken.
class Wander : public GameClient {
public:
    void Start() {
        servers->Accounts().Create(OtherUsername, Local::AccountStore::ReadyPassword, "دیگری");
        LaunchToMainPage();
        switch (m_random.bounded(4)) {
        case 0: return OpenRoomList();
        case 1: StartOwnRoom(m_random.bounded(8), 10, -1); return PickRole();
        case 2: return StartOwnRoom(8, 10, -1);
        default: break;
        }
    }

    void Run(int clicks) {
        for (int click = 1; click <= clicks && !HasFailure(); ++click) {
            if (m_random.bounded(100) < m_trouble)
                Disturb(click);
            Act(click);
            if (click % ClicksBetweenReturns == 0) {
                GoHome();
                if (m_random.bounded(3) == 0)
                    SignOut();
            }
        }
        GoHome();
    }

private:
    static constexpr auto OtherUsername = "somebody";

    static bool Takes(const QQuickItem* item) {
        if (!item->isEnabled() || item->width() < 1 || item->height() < 1)
            return false;
        for (const char* kind : {"QQuickAbstractButton", "QQuickMouseArea", "QQuickTextInput", "QQuickTextEdit"})
            if (item->inherits(kind))
                return true;
        return std::ranges::any_of(item->children(),
                                   [](const QObject* child) { return child->inherits("QQuickSinglePointHandler"); });
    }
    static void Collect(QQuickItem* item, const BackHandler* front, QList<QQuickItem*>& found) {
        if (!item->isVisible())
            return;
        if (Takes(item) && (!front || front->element()->isAncestorOf(item) || isInFrontOf(item, front->element())))
            found += item;
        for (QQuickItem* child : item->childItems())
            Collect(child, front, found);
    }
    static QString NameOf(const QQuickItem* item) {
        for (const QQuickItem* each = item; each; each = each->parentItem()) {
            if (!each->objectName().isEmpty())
                return each->objectName();
            if (const QString text = textOf(each); !text.isEmpty())
                return text.left(40).simplified();
        }
        return item->metaObject()->className();
    }

    /// Of a few at random, the one that was clicked least.
    QQuickItem* Choose() {
        QList<QQuickItem*> found;
        Collect(stage->DesignArea(), BackHandler::Front(), found);
        QQuickItem* chosen = nullptr;
        for (int draw = 0; draw < 4 && !found.isEmpty(); ++draw) {
            QQuickItem* drawn = found[m_random.bounded(found.size())];
            if (!chosen || m_clicks.value(NameOf(drawn)) < m_clicks.value(NameOf(chosen)))
                chosen = drawn;
        }
        return chosen;
    }

    static void Tell(const QString& step) { std::cout << step.toStdString() << std::endl; }

    void Act(int number) {
        const QRectF area(QPointF(), stage->DesignArea()->size());
        const auto place = [&] { return QPointF(m_random.bounded(area.width()), m_random.bounded(area.height())); };
        const int dice = m_random.bounded(100);
        QQuickItem* chosen = dice < 80 ? Choose() : nullptr;
        if (chosen) {
            const QString name = NameOf(chosen);
            const bool takesText = chosen->inherits("QQuickTextInput") || chosen->inherits("QQuickTextEdit");
            ++m_clicks[name];
            Tell(QString("%1 click %2").arg(number).arg(name));
            if (dice < 4)
                LongPress(chosen);
            else
                TestStage::Click(chosen);
            if (takesText)
                Enter(number);
        } else if (dice < 90) {
            const QPointF from = place();
            const QPointF to = place();
            Tell(QString("%1 drag %2,%3 %4,%5").arg(number).arg(from.x()).arg(from.y()).arg(to.x()).arg(to.y()));
            Drag(from, to);
        } else if (dice < 94) {
            Tell(QString("%1 wheel").arg(number));
            Wheel(place(), m_random.bounded(-5, 6));
        } else if (dice < 97) {
            Tell(QString("%1 %2 a second finger").arg(number).arg(m_isResting ? "lift" : "rest"));
            m_isResting ? LiftFinger() : RestFinger(place());
            m_isResting = !m_isResting;
        } else {
            Tell(QString("%1 back").arg(number));
            Key(Qt::Key_Back);
        }
        Live(m_random.bounded(10) ? m_random.bounded(0.6) : m_random.bounded(8.0));
        if (number % 10 == 0)
            stage->Window()->grabWindow();
    }

    void Enter(int number) {
        static const QStringList texts = {
            "سلام", "12", "player", "a^b`c,d", "<size=300><color=red>بزرگ", "😀😀😀", QString(300, u'ش'), ""};
        const QString& text = texts[m_random.bounded(texts.size())];
        Tell(QString("%1 type %2").arg(number).arg(text.left(20)));
        if (stage->Window()->focusObject())
            Type(text);
        if (m_random.bounded(2))
            Key(Qt::Key_Return);
    }

    void Disturb(int number) {
        using Local::Fault;
        const int kind = m_random.bounded(10);
        if (kind < 3) {
            const Fault faults[] = {Fault::Dropped(),   Fault::Lost(),    Fault::CutOff(), Fault::Status(401),
                                    Fault::Status(500), Fault::Rubbish(), Fault::Late(),   Fault::Late()};
            const Fault& fault = faults[m_random.bounded(int(std::size(faults)))];
            const int times = m_random.bounded(1, 4);
            Tell(QString("%1 spoils %2 answers, kind %3").arg(number).arg(times).arg(int(fault.kind)));
            Https().SetFault({}, fault, times);
            if (fault.kind == Fault::Kind::Late)
                m_stepsToRelease = m_random.bounded(1, 5);
            return;
        }
        QList<Local::FrameServer*> open{&Games().LobbyServer()};
        for (Local::Room* room : Games().Rooms()) {
            if (!room->Peers().isEmpty())
                open += room;
        }
        if (kind < 5) {
            Tell(QString("%1 cuts a link").arg(number));
            for (Local::Peer* peer : open[m_random.bounded(open.size())]->Peers())
                peer->CutAfter(m_random.bounded(500));
        } else if (auto* room = qobject_cast<Local::Room*>(open.last())) {
            static const QStringList fields{"0",  "1",    "2",     "5", "9",   "15", "16",
                                            "-1", "True", "False", "",  "1,2", "[]", "سلام"};
            for (int commands = m_random.bounded(1, 8); commands > 0; --commands) {
                QStringList command{GameCodes()[m_random.bounded(int(GameCodes().size()))].text};
                for (int count = m_random.bounded(5); count > 0; --count)
                    command += fields[m_random.bounded(fields.size())];
                Tell(QString("%1 hears %2").arg(number).arg(command.join('`')));
                room->Broadcast(Message::Create(MessageType::GameCommand, command.join('`')));
            }
        }
    }

    /// Lets time pass, and then every loader end. While an answer is held back, no time passes, and others overtake it.
    void Live(double seconds) {
        if (m_stepsToRelease > 0) {
            (void)WaitFor([moment = QDeadlineTimer(20)] { return moment.hasExpired(); });
            if (--m_stepsToRelease > 0)
                return;
            Https().ClearFaults();
            Https().ReleaseLateAnswers();
        }
        const double end = Time::Real() + seconds;
        (void)RunUntil([&] { return Time::Real() >= end; }, seconds + 1);
        if (!RunUntil([] { return !IsLoading(); }, LongestLoadSeconds))
            Fail("a loader that stays");
    }

    void GoHome() {
        for (int step = 0; step < MostStepsHome; ++step) {
            Live(0.5);
            if (HasFailure())
                return;
            if (FindShown("login") && !BackHandler::Front()) {
                Tell("  signs in");
                SubmitLogin(m_random.bounded(2) ? OtherUsername : Local::AccountStore::ReadyUsername);
            } else if (FindShown("leaveRoom")) {
                TestStage::Click("leaveRoom");
            } else if (isShown(UIManager::instance->panelGame) && FindShown("yes")) {
                // A moderator is asked before leaving.
                TestStage::Click("yes");
            } else if (isShown(UIManager::instance->panelGame) && FindShown("خروج از بازی") && step % 2 == 0) {
                // Every other time, as a page may lie over it.
                TestStage::Click("خروج از بازی");
            } else if (BackHandler::Front() && step % 20 < 15) {
                Key(Qt::Key_Back);
            } else if (BackHandler::Front()) {
                if (QQuickItem* button = Choose())
                    TestStage::Click(button);
            } else if (isShown(UIManager::instance->panelGame)) {
                Live(20);
            } else if (FindShown("quickMatch")) {
                return;
            }
        }
        Fail("a page without a way out");
    }

    /// The next way home signs in again, perhaps with the other account.
    void SignOut() {
        for (const char* button : {"profile", "signOut", "confirmSignOut"}) {
            if (FindShown(button))
                TestStage::Click(button);
            Live(0.5);
        }
    }

    void Fail(const char* what) {
        ADD_FAILURE() << what << ", seed " << m_seed;
        Picture(QString("wander-%1").arg(m_seed), 0);
    }

    static inline int runs = 0;
    const int m_trouble = Option("DRAVELIN_TROUBLE", 10);
    int m_stepsToRelease = 0;
    const int m_seed = Option("DRAVELIN_SEED", 1) + runs++;
    QRandomGenerator m_random{quint32(m_seed)};
    QHash<QString, int> m_clicks;
    bool m_isResting = false;
};

TEST_F(Wander, FindsAWayBackFromEverywhere) {
    Start();
    Run(Option("DRAVELIN_CLICKS", 500));
}

} // namespace
} // namespace Dravelin
