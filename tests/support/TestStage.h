#pragma once

#include "core/Task.h"
#include "engine/scene/Component.h"
#include "engine/scene/Stage.h"
#include "tests/support/ScriptedPlatform.h"
#include "tests/support/core/TestLoop.h"

#include <QTemporaryDir>

namespace Dravelin {

/// Makes the application object of a test or benchmark program: no display, no sound, drawing in software.
std::unique_ptr<QGuiApplication> HeadlessApplication(int& argc, char** argv);

/// A stage whose window is never shown, with a fresh data folder, default settings, a scripted phone, a clock that
/// moves only when told, and real pointer and key events. Places are those of the design area.
class TestStage : public TestLoop {
public:
    TestStage();
    ~TestStage() override;

    /// Closes the stage and opens a new one on the same data folder and settings, as a second start of the client.
    void Restart();

    /// Makes the text the scene and runs one frame. QtQuick and Dravelin.Engine are imported already; further import
    /// lines may stand at its head. Throws when it does not compile.
    QQuickItem* Load(const QString& qml);

    /// The frontmost shown element with that objectName or, failing that, with that text; else none.
    QQuickItem* FindShown(const QString& nameOrText) const;
    /// Whether a shown element's text contains this.
    bool Shows(const QString& text) const;
    /// The first component of a class in the scene.
    template <class T>
    T* Find() const {
        return componentInChildren<T>(stage->DesignArea());
    }

    /// Through every list, and the board's trays.
    static void ScrollIntoView(QQuickItem* element);
    /// These throw when the element is not shown. Click scrolls it into view first; each runs a frame afterwards.
    void Click(const QString& nameOrText);
    void Click(QQuickItem* element);
    /// Without a look at what lies there now.
    void Click(QPointF place);
    void DoubleClick(QPointF place);
    void Press(QPointF place);
    void MoveTo(QPointF place, int steps = 8);
    void Release();
    void Drag(QPointF from, QPointF to, int steps = 8);
    /// Puts a finger down beside the pointer; it rests there until it is lifted.
    void RestFinger(QPointF place);
    void LiftFinger();
    /// Holds the pointer down until press-and-hold has fired.
    void LongPress(QQuickItem* element);
    /// Positive notches scroll towards the top.
    void Wheel(QPointF place, int notches);
    void Key(Qt::Key key, Qt::KeyboardModifiers modifiers = {});
    /// Types into the element that has the focus.
    void Type(const QString& text);
    /// Clicks a field and types over what it holds.
    void Fill(const QString& field, const QString& text);

    /// Lets animations settle for `settleSeconds` and saves the window as pictures/<name>.png in the build folder.
    QImage Picture(const QString& name, double settleSeconds = 0.3);

    QTemporaryDir dataFolder;
    std::shared_ptr<ScriptedPlatform> phone = std::make_shared<ScriptedPlatform>();
    /// What a stage is opened with: the scripted phone, unless parts of it are replaced before a Restart.
    Platform platform{phone, phone, phone, phone, phone->voice, phone};
    std::unique_ptr<Stage> stage;
    /// Whether the pointer is a finger on a touch screen, in place of a mouse. DRAVELIN_FINGER=1 makes it one
    /// everywhere.
    bool hasTouchScreen = qEnvironmentVariableIsSet("DRAVELIN_FINGER");

protected:
    void Step(double seconds) override;

private:
    void Open();
    quint64 EventTime() const;
    void Send(QInputEvent&& event);
    void SendPointer(QEvent::Type type, QPointF place);
    void SendTouch(int finger, QEventPoint::State state, QPointF place);

    QMap<int, QPointF> m_fingers;
    QPointF m_pointer;
    bool m_pressed = false;
    /// The milliseconds that a player would have taken to see what to press next. No clock shows them, and as Qt's
    /// pointer outlives a test, so do they.
    static inline quint64 m_looking = 0;
};

} // namespace Dravelin
