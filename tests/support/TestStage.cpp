#include "tests/support/TestStage.h"

#include "core/Files.h"
#include "core/Setting.h"
#include "engine/scene/GameFonts.h"
#include "tests/support/core/ClientWork.h"

#include <QAbstractEventDispatcher>
#include <QGuiApplication>
#include <QQuickWindow>
#include <qpa/qplatformwindow.h>
#include <qpa/qwindowsysteminterface.h>

namespace Dravelin {

namespace {

using Test = std::function<bool(const QQuickItem*)>;

void KeepFrontmost(QQuickItem* item, const Test& matches, QQuickItem*& found) {
    if (!item->isVisible())
        return;
    if (matches(item) && (!found || isInFrontOf(item, found)))
        found = item;
    for (QQuickItem* child : item->childItems())
        KeepFrontmost(child, matches, found);
}

QQuickItem* Frontmost(const Test& matches) {
    QQuickItem* found = nullptr;
    KeepFrontmost(Stage::Current().DesignArea(), matches, found);
    return found;
}

QPointingDevice* TouchScreen() {
    static QPointingDevice* screen = [] {
        auto* made =
            new QPointingDevice("touch screen", 1, QInputDevice::DeviceType::TouchScreen,
                                QPointingDevice::PointerType::Finger, QInputDevice::Capability::Position, 10, 0);
        QWindowSystemInterface::registerInputDevice(made);
        return made;
    }();
    return screen;
}

constexpr int FirstFinger = 1;
constexpr int RestingFinger = 2;

} // namespace

std::unique_ptr<QGuiApplication> HeadlessApplication(int& argc, char** argv) {
    qputenv("QT_QPA_PLATFORM", "offscreen");
    qputenv("QT_QUICK_BACKEND", "software");
    qputenv("QT_NO_GLIB", "1");
    // Moves of a finger arrive at once, and not only when the window is drawn.
    qputenv("QML_NO_TOUCH_COMPRESSION", "1");
    qputenv("no_proxy", "*");
    qputenv("LC_ALL", "C.UTF-8");
    static const QTemporaryDir runtimeFolder;
    qputenv("XDG_RUNTIME_DIR", runtimeFolder.path().toUtf8());
    GameFonts::HideOthers();
    return std::make_unique<QGuiApplication>(argc, argv);
}

TestStage::TestStage() {
    ResetSettings();
    SetDataFolder(dataFolder.path());
    Time::SetScale(1);
    Open();
}

TestStage::~TestStage() {
    if (!m_fingers.isEmpty())
        QWindowSystemInterface::handleTouchCancelEvent<QWindowSystemInterface::SynchronousDelivery>(
            stage->Window(), EventTime(), TouchScreen());
}

void TestStage::Open() {
    stage = std::make_unique<Stage>(platform);
    // Gives the window the keyboard without showing it, which the offscreen platform itself would refuse.
    stage->Window()->create();
    stage->Window()->handle()->QPlatformWindow::requestActivateWindow();
    QWindowSystemInterface::flushWindowSystemEvents();
}

void TestStage::Restart() {
    stage->Quit();
    stage.reset();
    Open();
}

QQuickItem* TestStage::Load(const QString& qml) {
    auto* scene = new QQmlComponent(stage->Engine(), stage->Engine());
    scene->setData("import QtQuick; import Dravelin.Engine; " + qml.toUtf8(), {});
    if (!stage->ShowScene(scene))
        throw std::runtime_error("The scene did not load: " + scene->errorString().toStdString());
    Frames();
    return stage->Scene();
}

void TestStage::Step(double seconds) {
    {
        const ClientWork work;
        QCoreApplication::sendPostedEvents();
    }
    QCoreApplication::processEvents();
    Time::Skip(seconds);
    const ClientWork work;
    stage->Frame(seconds);
}

QQuickItem* TestStage::FindShown(const QString& nameOrText) const {
    QQuickItem* named = Frontmost([&](const QQuickItem* item) { return item->objectName() == nameOrText; });
    return named ? named : Frontmost([&](const QQuickItem* item) { return textOf(item) == nameOrText; });
}

bool TestStage::Shows(const QString& text) const {
    return Frontmost([&](const QQuickItem* item) { return textOf(item).contains(text); });
}

quint64 TestStage::EventTime() const {
    return quint64(Time::Real() * 1000) + 1 + m_looking;
}

void TestStage::Send(QInputEvent&& event) {
    event.setTimestamp(EventTime());
    const ClientWork work;
    QCoreApplication::sendEvent(stage->Window(), &event);
}

void TestStage::SendPointer(QEvent::Type type, QPointF place) {
    const bool wasPressed = m_pressed;
    m_pointer = place;
    if (type != QEvent::MouseMove)
        m_pressed = type != QEvent::MouseButtonRelease;
    if (hasTouchScreen) {
        // A finger neither hovers nor knows of double clicks.
        if (wasPressed || type == QEvent::MouseButtonPress)
            SendTouch(FirstFinger,
                      wasPressed && m_pressed ? QEventPoint::Updated
                      : m_pressed             ? QEventPoint::Pressed
                                              : QEventPoint::Released,
                      place);
        return;
    }
    const QPointF inWindow = stage->DesignArea()->mapToScene(place);
    Send(QMouseEvent(type, inWindow, inWindow, inWindow, type == QEvent::MouseMove ? Qt::NoButton : Qt::LeftButton,
                     m_pressed ? Qt::LeftButton : Qt::NoButton, {}));
}

void TestStage::SendTouch(int finger, QEventPoint::State state, QPointF place) {
    m_fingers[finger] = place;
    QList<QWindowSystemInterface::TouchPoint> points;
    for (const auto& [id, at] : m_fingers.asKeyValueRange()) {
        QWindowSystemInterface::TouchPoint point;
        point.id = id;
        point.state = id == finger ? state : QEventPoint::Stationary;
        point.area.moveCenter(stage->Window()->mapToGlobal(stage->DesignArea()->mapToScene(at)));
        points += point;
    }
    if (state == QEventPoint::Released)
        m_fingers.remove(finger);
    const ClientWork work;
    QWindowSystemInterface::handleTouchEvent<QWindowSystemInterface::SynchronousDelivery>(stage->Window(), EventTime(),
                                                                                          TouchScreen(), points);
}

void TestStage::Click(const QString& nameOrText) {
    QQuickItem* element = FindShown(nameOrText);
    if (!element)
        throw std::runtime_error("Nothing shown to click: " + nameOrText.toStdString());
    Click(element);
}

void TestStage::Click(QQuickItem* element) {
    if (!isShown(element))
        throw std::runtime_error("The element to click is not shown.");
    layOutNow(stage->DesignArea());
    // What has grown moves its neighbours only now.
    layOutNow(stage->DesignArea());
    ScrollIntoView(element);
    m_looking += 1000;
    Click(centreOf(element));
}

void TestStage::ScrollIntoView(QQuickItem* element) {
    for (QQuickItem* view = element->parentItem(); view; view = view->parentItem()) {
        const QRectF place = element->mapRectToItem(view, QRectF(QPointF(), element->size()));
        if (view->inherits("Dravelin::TrayScroll") && !view->contains(place.center()))
            setValue(view, "offset", valueOf(view, "offset").toReal() + view->width() / 2 - place.center().x());
        if (!view->inherits("QQuickFlickable"))
            continue;
        const auto reveal = [view](const char* offset, qreal from, qreal to, qreal extent) {
            if (const qreal middle = (from + to) / 2; middle < 1 || middle > extent - 1)
                setValue(view, offset, valueOf(view, offset).toReal() + (middle < 1 ? from : to - extent));
        };
        reveal("contentX", place.left(), place.right(), view->width());
        reveal("contentY", place.top(), place.bottom(), view->height());
    }
}

void TestStage::Click(QPointF place) {
    // No frame lies between the two, so what was found is what is clicked.
    SendPointer(QEvent::MouseButtonPress, place);
    SendPointer(QEvent::MouseButtonRelease, place);
    Frames(2);
}

void TestStage::DoubleClick(QPointF place) {
    Click(place);
    for (const QEvent::Type type : {QEvent::MouseButtonPress, QEvent::MouseButtonDblClick, QEvent::MouseButtonRelease})
        SendPointer(type, place);
    Frames(2);
}

void TestStage::Press(QPointF place) {
    m_looking += 1000;
    SendPointer(QEvent::MouseButtonPress, place);
    Frames();
}

void TestStage::MoveTo(QPointF place, int steps) {
    const QPointF from = m_pointer;
    for (int step = 1; step <= steps; ++step) {
        SendPointer(QEvent::MouseMove, from + (place - from) * step / steps);
        Frames();
    }
}

void TestStage::Release() {
    SendPointer(QEvent::MouseButtonRelease, m_pointer);
    Frames();
}

void TestStage::Drag(QPointF from, QPointF to, int steps) {
    Press(from);
    MoveTo(to, steps);
    Release();
}

void TestStage::RestFinger(QPointF place) {
    SendTouch(RestingFinger, QEventPoint::Pressed, place);
    Frames();
}

void TestStage::LiftFinger() {
    SendTouch(RestingFinger, QEventPoint::Released, m_fingers[RestingFinger]);
    Frames();
}

void TestStage::LongPress(QQuickItem* element) {
    Press(centreOf(element));
    // Press-and-hold runs on a real timer, which is fired here instead of waited for.
    for (QObject* object : element->findChildren<QObject*>() + QObjectList{element}) {
        for (const auto& timer : QAbstractEventDispatcher::instance()->registeredTimers(object)) {
            QTimerEvent event(timer.timerId);
            QCoreApplication::sendEvent(object, &event);
        }
    }
    Release();
}

void TestStage::Wheel(QPointF place, int notches) {
    const QPointF inWindow = stage->DesignArea()->mapToScene(place);
    Send(QWheelEvent(inWindow, inWindow, {}, {0, notches * QWheelEvent::DefaultDeltasPerStep}, {}, {},
                     Qt::NoScrollPhase, false));
    Frames();
}

void TestStage::Key(Qt::Key key, Qt::KeyboardModifiers modifiers) {
    Send(QKeyEvent(QEvent::KeyPress, key, modifiers));
    Send(QKeyEvent(QEvent::KeyRelease, key, modifiers));
    Frames();
}

void TestStage::Type(const QString& text) {
    QInputMethodEvent event;
    event.setCommitString(text);
    QCoreApplication::sendEvent(stage->Window()->focusObject(), &event);
    Frames();
}

void TestStage::Fill(const QString& field, const QString& text) {
    Click(field);
    Key(Qt::Key_A, Qt::ControlModifier);
    Key(Qt::Key_Backspace);
    Type(text);
}

QImage TestStage::Picture(const QString& name, double settleSeconds) {
    Advance(settleSeconds);
    const QImage picture = stage->Window()->grabWindow();
    const QDir folder(QCoreApplication::applicationDirPath() + "/../pictures");
    folder.mkpath(".");
    if (!picture.save(folder.filePath(name + ".png")))
        throw std::runtime_error("The picture could not be saved: " + name.toStdString());
    return picture;
}

} // namespace Dravelin
