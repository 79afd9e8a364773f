#include "engine/input/BackHandler.h"
#include "shell/UIManager.h"
#include "tests/support/walk/GameClient.h"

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

/// Clicks, types and drags at random all over the client. Now and then it wants to go back to the main page, and fails
/// when there is no way, or when a loader stays. Each repetition of the test has the next seed, and prints every step
/// before it is taken.
class Wander : public GameClient {
public:
    void Start() {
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
            Act(click);
            if (click % ClicksBetweenReturns == 0)
                GoHome();
        }
        GoHome();
    }

private:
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

    /// Lets time pass, and then every loader end.
    void Live(double seconds) {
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
                SubmitLogin();
            } else if (FindShown("leaveRoom")) {
                TestStage::Click("leaveRoom");
            } else if (isShown(UIManager::instance->panelGame) && FindShown("خروج از بازی")) {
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

    void Fail(const char* what) {
        ADD_FAILURE() << what << ", seed " << m_seed;
        Picture(QString("wander-%1").arg(m_seed), 0);
    }

    static inline int runs = 0;
    const int m_seed = Option("DRAVELIN_SEED", 1) + runs++;
    QRandomGenerator m_random{quint32(m_seed)};
    QHash<QString, int> m_clicks;
};

TEST_F(Wander, FindsAWayBackFromEverywhere) {
    Start();
    Run(Option("DRAVELIN_CLICKS", 500));
}

} // namespace
} // namespace Dravelin
