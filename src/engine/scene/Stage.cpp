#include "engine/scene/Stage.h"

#include "core/Files.h"
#include "core/Rest.h"
#include "core/Task.h"
#include "core/storage/Preferences.h"
#include "engine/input/BackHandler.h"
#include "engine/input/GuardedWindow.h"
#include "engine/input/ListFocus.h"
#include "engine/input/OneFinger.h"
#include "engine/scene/GameFonts.h"
#include "engine/scene/Lifecycle.h"
#include "engine/sound/Mixer.h"

#include <QAbstractAnimation>
#include <QGuiApplication>
#include <QInputDevice>
#include <QInputMethod>
#include <QQuickWindow>
#include <QStyleHints>
#include <private/qabstractanimation_p.h>
#include <private/qquickwindow_p.h>

namespace Dravelin {

namespace {

/// Qt scrolls 24 units a line, whatever the scale; this makes a notch of the wheel about one row of a list.
constexpr int WheelLines = 8;

constexpr int RestingFrameRate = 10;

/// What a keyboard at least takes of the window's height at once; a hand that resizes it takes less.
constexpr qreal KeyboardShare = 0.15;
/// Until the window is high again after its keyboard has gone.
constexpr double KeyboardLeaves = 0.5;

Stage* currentStage = nullptr;

const int registeredStage =
    qmlRegisterSingletonType<Stage>(DRAVELIN_QML_MODULE, 1, 0, "Stage", [](QQmlEngine*, QJSEngine*) {
        QQmlEngine::setObjectOwnership(currentStage, QQmlEngine::CppOwnership);
        return currentStage;
    });

/// Makes Qt's animations, QML timers and flicks follow Time. One serves the whole process.
class AnimationClock : public QAnimationDriver {
public:
    static AnimationClock& Get() {
        static AnimationClock* clock = new AnimationClock;
        return *clock;
    }

    void Step() { advanceAnimation(); }
    /// Whether an animation or a timer of QML runs, besides the beat.
    static bool IsBusy() { return QUnifiedTimer::instance()->runningAnimationCount() > 1; }

private:
    /// An animation without end. Without one Qt's clock rests, and then jumps or skips a lone timer.
    struct Beat : QAbstractAnimation {
        int duration() const override { return -1; }
        void updateCurrentTime(int) override {}
    };

    AnimationClock() {
        install();
        m_beat.start();
    }

    qint64 elapsed() const override { return qRound64((Time::Real() - m_start) * 1000); }
    void advance() override {}

    double m_start = Time::Real();
    Beat m_beat;
};

/// Hears of an event before everybody else in the window, who then finds the scene as it is by now.
class Waker : public QObject {
public:
    explicit Waker(QQuickWindow* window) : QObject(window) { window->installEventFilter(this); }

private:
    bool eventFilter(QObject*, QEvent* event) override {
        // The latter two come before anything is drawn.
        if (event->isInputEvent() || event->type() == QEvent::UpdateRequest || event->type() == QEvent::Expose)
            Rest::PutOff();
        return false;
    }
};

void FreeDestroyedObjects() {
    QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
}

bool HasTouchScreen() {
    return std::ranges::any_of(QInputDevice::devices(), [](const QInputDevice* device) {
        return device->type() == QInputDevice::DeviceType::TouchScreen;
    });
}

/// The field that takes what is typed, if any.
const QQuickItem* WrittenField(const QQuickWindow& window) {
    const QQuickItem* focused = window.activeFocusItem();
    return focused && focused->isVisible() && focused->flags().testFlag(QQuickItem::ItemAcceptsInputMethod) ? focused
                                                                                                            : nullptr;
}

/// Whether nothing that scrolls has taken the place out of sight.
bool IsInView(const QQuickItem* item, QPointF place) {
    for (const QQuickItem* view = item->parentItem(); view; view = view->parentItem())
        if (view->clip() && !view->contains(view->mapFromItem(item, place)))
            return false;
    return true;
}

} // namespace

Stage& Stage::Current() {
    Q_ASSERT(currentStage);
    return *currentStage;
}

bool Stage::IsOpen() {
    return currentStage;
}

Platform& Platform::Current() {
    return Stage::Current().m_platform;
}

Mixer& Mixer::Current() {
    return *Stage::Current().m_mixer;
}

Stage::Stage(Platform platform)
    : m_platform(std::move(platform)), m_preferences(std::make_unique<Preferences>(DataFolder())),
      m_mixer(std::make_unique<Mixer>()) {
    Q_ASSERT(!currentStage);
    currentStage = this;
    Preferences::SetDevice(m_preferences.get());
    AnimationClock::Get();
    GameFonts::Use();
    QGuiApplication::styleHints()->setWheelScrollLines(WheelLines);
    // Each blink of a caret would draw the window anew.
    QGuiApplication::styleHints()->setCursorFlashTime(0);

    // Drawing on the main thread leaves the animations to our clock alone.
    qputenv("QSG_RENDER_LOOP", "basic");
    // Coloured fringes would only suit text that is not scaled.
    qputenv("QSG_DISTANCEFIELD_ANTIALIASING", "gray");
    // Unless this is set, Qt 6.8 scrolls less the faster a wheel turns. Qt 6.4 goes by the lists' flickDeceleration.
    qputenv("QT_QUICK_FLICKABLE_WHEEL_DECELERATION", "4000");
    // Working in steps, the collector of Qt 6.11 takes the properties of elements that are made meanwhile.
    qputenv("QV4_GC_TIMELIMIT", "0");
    m_engine = std::make_unique<QQmlEngine>();
    m_engine->addImportPath("qrc:/qml");
    m_window = std::make_unique<GuardedWindow>();
    m_window->setColor(Qt::black);
    m_window->resize(DesignSize / 2);
    m_window->contentItem()->setSize(m_window->size());
    m_window->installEventFilter(this);
    new OneFinger(m_window.get());
    new Waker(m_window.get());
    connect(m_window.get(), &QQuickWindow::activeFocusItemChanged, this,
            [window = m_window.get()] { scrollTo(window->activeFocusItem()); });

    m_designArea = instantiate("Engine/scene/DesignArea", m_window->contentItem());
    m_safeArea = findElement(m_designArea, "SafeArea");
    FitToWindow();
    connect(m_window.get(), &QWindow::widthChanged, this, &Stage::FitToWindow);
    connect(m_window.get(), &QWindow::heightChanged, this, &Stage::FitToWindow);
}

Stage::~Stage() {
    m_ticker.reset();
    ShowScene(nullptr);
    Detail::EndTasks();
    FreeDestroyedObjects();
    m_window.reset();
    m_engine.reset();
    m_platform.audio->Close();
    Preferences::SetDevice(nullptr);
    currentStage = nullptr;
}

void Stage::Run() {
    struct Pace {
        Stage& stage;
        bool rests = false;

        ~Pace() { Rest::Begin({}); }
        void Tick() {
            // What a frame does itself needs no waking.
            Rest::Begin({});
            stage.Frame(SinceLastFrame());
            SetRests(Rest::IsDue());
            if (rests)
                Rest::Begin([this] { Wake(); });
        }
        /// Sets the clocks, or what begins now would be a tenth of a second ahead. The frame hooks hear of that time,
        /// which the next frame's length lacks.
        void Wake() {
            SetRests(false);
            Time::Advance(SinceLastFrame());
            AnimationClock::Get().Step();
            Lifecycle::Get().RunFrameHooks();
        }
        void SetRests(bool now) {
            if (std::exchange(rests, now) != now)
                stage.m_ticker->SetRate(now ? RestingFrameRate : stage.m_targetFrameRate);
        }
        static double SinceLastFrame() {
            return std::max(0.0, std::chrono::duration<double>(Time::Steady()).count() - Time::Real());
        }
    };
    // A compositor that cannot grant it ends the client.
    m_window->setMinimumSize(DesignSize / 16);
    m_window->show();
    connect(qGuiApp, &QGuiApplication::applicationStateChanged, this,
            [this](Qt::ApplicationState state) { SetPaused(state <= Qt::ApplicationHidden); });
    m_ticker.emplace([pace = std::make_shared<Pace>(*this), this, isFirst = true](double) mutable {
        // Not before now, so that the window's first picture does not wait for the sound server.
        if (std::exchange(isFirst, false))
            m_platform.audio->Open(*m_mixer);
        pace->Tick();
    });
    m_ticker->SetRate(m_targetFrameRate);
}

void Stage::Frame(double seconds) {
    MainThread::RunPosted();
    // Twice: starting an animation takes two posted events, and it should move in this frame.
    QCoreApplication::sendPostedEvents();
    QCoreApplication::sendPostedEvents();
    FreeDestroyedObjects();
    Time::Advance(seconds);
    AnimationClock::Get().Step();
    QCoreApplication::sendPostedEvents();
    FollowKeyboard();

    Lifecycle::Get().RunFrameHooks();
    Detail::AdvanceRoutines();
    Lifecycle::Get().RunLateFrameHooks();
    QQuickWindowPrivate::get(m_window.get())->polishItems();
    RaiseField();
    Detail::AdvanceEndOfFrameRoutines();

    if (const QString name = std::exchange(m_nextScene, {}); !name.isEmpty())
        if (QQmlComponent* scene = Template(m_scenePaths.value(name, name)))
            ShowScene(scene);

    if (!Rest::IsDue())
        return;
    // What this frame has started would otherwise begin with a jump.
    QCoreApplication::sendPostedEvents();
    QCoreApplication::sendPostedEvents();
    const bool isMinimised = m_window->isVisible() && !m_window->isExposed();
    if (AnimationClock::IsBusy() && !isMinimised)
        Rest::PutOff();
}

void Stage::SetTargetFrameRate(int framesPerSecond) {
    m_targetFrameRate = framesPerSecond;
    if (m_ticker)
        m_ticker->SetRate(framesPerSecond);
}

void Stage::SetVerticalSync(bool on) {
    QSurfaceFormat format = m_window->requestedFormat();
    format.setSwapInterval(on ? 1 : 0);
    m_window->setFormat(format);
}

QQuickItem* Stage::ShowScene(QQmlComponent* scene) {
    destroyChildren(m_safeArea);
    m_scene = instantiate(scene, m_safeArea, {{"width", m_safeArea->width()}, {"height", m_safeArea->height()}});
    sendToBack(m_scene);
    return m_scene;
}

QQmlComponent* Stage::Template(const QString& path) {
    if (const auto known = m_templates.constFind(path); known != m_templates.cend())
        return *known;
    const QString file = ":/qml/Dravelin/" + path + ".qml";
    QQmlComponent* compiled = nullptr;
    if (QFile::exists(file)) {
        compiled = new QQmlComponent(m_engine.get(), QUrl("qrc" + file), m_engine.get());
        if (!compiled->isReady()) {
            qWarning("%s", qUtf8Printable(compiled->errorString()));
            delete std::exchange(compiled, nullptr);
        }
    } else {
        Log::Error("Stage", "There is no scene " + path + ".");
    }
    m_templates.insert(path, compiled);
    return compiled;
}

void Stage::SetSafeMargins(QMarginsF margins) {
    m_safeMargins = margins;
    FitToWindow();
}

void Stage::FitToWindow() {
    const QSize window = m_window->size();
    if (window.isEmpty())
        return;
    const bool isLowered = window.width() == m_fullSize.width() &&
                           window.height() < (1 - KeyboardShare) * m_fullSize.height() && HasTouchScreen() &&
                           WrittenField(*m_window);
    if (!isLowered)
        m_fullSize = window;
    const QSizeF full = m_fullSize;
    const qreal scale = std::min(full.width() / DesignSize.width(), full.height() / DesignSize.height());
    m_designArea->setScale(scale);
    m_designArea->setSize(QSizeF(DesignSize.width(), full.height() / scale));
    m_designArea->setX(qRound((full.width() - DesignSize.width() * scale) / 2));

    const QRectF safe = QRectF(QPointF(), m_designArea->size()) - m_safeMargins;
    m_safeArea->setPosition(safe.topLeft());
    m_safeArea->setSize(safe.size());
    if (m_scene)
        m_scene->setSize(safe.size());
    // Without a graphics driver, the first picture of a new size is often still cut to the old one.
    connect(m_window.get(), &QQuickWindow::frameSwapped, m_window.get(), &QQuickWindow::update,
            Qt::SingleShotConnection);
}

void Stage::FollowKeyboard() {
    if (WrittenField(*m_window))
        m_lastTyping = Time::Real();
    else if (m_fullSize != m_window->size() && Time::Real() > m_lastTyping + KeyboardLeaves)
        FitToWindow();

    const QRectF keyboard = QGuiApplication::inputMethod()->keyboardRectangle();
    const qreal window = m_window->height();
    const qreal free = keyboard.isEmpty() ? window : std::clamp(keyboard.top(), 0.0, window);
    const qreal height = (m_fullSize.height() - free) / m_designArea->scale();
    if (std::exchange(m_keyboardHeight, height) == height)
        return;
    emit keyboardHeightChanged();
    layOutNow(m_designArea);
    scrollTo(m_window->activeFocusItem());
}

/// Reads places of the design area only, which do not change when all of it moves.
void Stage::RaiseField() {
    const QQuickItem* field = WrittenField(*m_window);
    qreal raised = 0;
    if (field && m_keyboardHeight > 0) {
        const QRectF cursor = field->inputMethodQuery(Qt::ImCursorRectangle).toRectF();
        const QRectF line = field->mapRectToItem(m_designArea, cursor);
        const qreal room = m_designArea->height() - m_keyboardHeight;
        // Stays where it is while the line can be seen with the frame around it.
        raised = std::min(m_raised, m_keyboardHeight);
        const bool isCovered = line.top() - line.height() < raised || line.bottom() + line.height() > raised + room;
        if (isCovered && IsInView(field, cursor.center()))
            raised = std::clamp(line.center().y() - room / 2, 0.0, m_keyboardHeight);
    }
    if (std::exchange(m_raised, raised) != raised)
        emit raisedChanged();
}

void Stage::SetPaused(bool paused) {
    if (std::exchange(m_paused, paused) != paused)
        Lifecycle::Get().TellPaused(paused);
}

void Stage::ReportLowMemory() {
    Lifecycle::Get().TellLowMemory();
}

void Stage::Quit() {
    if (std::exchange(m_quitting, true))
        return;
    Lifecycle::Get().TellQuitting();
    if (m_ticker)
        QCoreApplication::exit();
}

/// Enter does what Space does. Whether Qt's buttons see to that themselves depends on the desktop.
bool Stage::PressFocusedButton(const QKeyEvent& enter) {
    const QQuickItem* focused = m_window->activeFocusItem();
    if (!focused || !focused->inherits("QQuickAbstractButton"))
        return false;
    for (const QEvent::Type type : {QEvent::KeyPress, QEvent::KeyRelease}) {
        QKeyEvent space(type, Qt::Key_Space, enter.modifiers(), " ");
        if (!enter.isAutoRepeat())
            QCoreApplication::sendEvent(m_window.get(), &space);
    }
    return true;
}

bool Stage::eventFilter(QObject*, QEvent* event) {
    if (event->type() == QEvent::Close)
        Quit();
    // Buttons take no focus, so nothing else would put the word that is still being composed into its field.
    if (event->type() == QEvent::MouseButtonPress || event->type() == QEvent::TouchBegin)
        QGuiApplication::inputMethod()->commit();
    // What a finger has touched would look hovered from then on.
    if (event->type() == QEvent::TouchBegin || event->type() == QEvent::MouseMove)
        QGuiApplication::styleHints()->setUseHoverEffects(event->type() == QEvent::MouseMove);
    if (event->type() != QEvent::KeyPress)
        return false;
    const auto* press = static_cast<QKeyEvent*>(event);
    if (press->key() == Qt::Key_Tab || press->key() == Qt::Key_Backtab) {
        BackHandler::MoveFocus(press->key() == Qt::Key_Tab && !press->modifiers().testFlag(Qt::ShiftModifier));
        return true;
    }
    if (press->key() == Qt::Key_Back || press->key() == Qt::Key_Escape)
        return press->isAutoRepeat() || BackHandler::Press();
    // Qt leaves the focus with a button whose dialog or page is closed.
    const QQuickItem* focused = m_window->activeFocusItem();
    if (focused && !focused->isVisible())
        return true;
    return (press->key() == Qt::Key_Return || press->key() == Qt::Key_Enter) && PressFocusedButton(*press);
}

} // namespace Dravelin
