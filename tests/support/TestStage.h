#pragma once

#include "engine/Component.h"
#include "engine/Stage.h"
#include "engine/Task.h"
#include "tests/support/ScriptedPlatform.h"

#include <QTemporaryDir>

namespace Dravelin {

/// Makes the application object of a test or benchmark program: no display, no sound, drawing in software.
std::unique_ptr<QGuiApplication> HeadlessApplication(int& argc, char** argv);

/// A stage whose window is never shown, with a fresh data folder, default settings, a scripted phone, a clock that
/// moves only when told, and real pointer and key events. Places are those of the design area.
class TestStage {
public:
    static constexpr double FrameSeconds = 0.02;

    TestStage();
    virtual ~TestStage();

    /// Closes the stage and opens a new one on the same data folder and settings, as a second start of the client.
    void Restart();

    /// Makes the text the scene and runs one frame. QtQuick and Dravelin.Engine are imported already; further import
    /// lines may stand at its head. Throws when it does not compile.
    QQuickItem* Load(const QString& qml);

    void Frames(int count = 1);
    /// Lets time pass, in frames of `step` seconds. Nothing from other threads arrives meanwhile.
    void Advance(double seconds, double step = FrameSeconds);
    /// Waits for other threads and sockets while the clock stands still; frames of no length run meanwhile.
    [[nodiscard]] bool WaitFor(const std::function<bool()>& condition);
    /// Lets time pass until the condition holds, holding the clock while there is BackgroundWork.
    [[nodiscard]] bool RunUntil(const std::function<bool()>& condition, double limitSeconds = 60);

    /// Runs until the task ends, and gives its result or throws its error.
    template <class T>
    T Await(Task<T> task) {
        const auto outcome = Share(std::move(task));
        if (!RunUntil([&] { return outcome.IsDone(); }, 600))
            throw std::runtime_error("The task did not end.");
        if constexpr (std::is_void_v<T>)
            outcome.Result();
        else
            return outcome.Result();
    }

    /// The frontmost shown element with that objectName or, failing that, with that text; else none.
    QQuickItem* FindShown(const QString& nameOrText) const;
    /// Whether a shown element's text contains this.
    bool Shows(const QString& text) const;
    /// The first component of a class in the scene.
    template <class T>
    T* Find() const {
        return componentInChildren<T>(stage->DesignArea());
    }

    /// These throw when the element is not shown. Click scrolls it into view first; each runs a frame afterwards.
    void Click(const QString& nameOrText);
    void Click(QQuickItem* element);
    void Click(QPointF place);
    void DoubleClick(QPointF place);
    void Press(QPointF place);
    void MoveTo(QPointF place, int steps = 8);
    void Release();
    void Drag(QPointF from, QPointF to, int steps = 8);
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
    std::unique_ptr<Stage> stage;

private:
    void Open();
    void Step(double seconds);
    void SendMouse(QEvent::Type type, QPointF place);

    QPointF m_pointer;
    bool m_pressed = false;
};

} // namespace Dravelin
