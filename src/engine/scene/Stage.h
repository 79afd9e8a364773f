#pragma once

#include "core/Time.h"
#include "engine/platform/Platform.h"

#include <QMarginsF>
#include <QPointer>
#include <QQuickItem>

#include <optional>

class QKeyEvent;
class QQmlComponent;
class QQmlEngine;
class QQuickWindow;

namespace Dravelin {

class Preferences;

/// The window, the scene in it and the frames that drive it. There is one at a time, owned by main() or by a test;
/// QML knows it as `Stage`.
///
/// A frame runs, in this order: posted actions, timers, Qt's animations, started hooks, frame hooks, routines, late
/// frame hooks, layout, end-of-frame routines, and the scene change if one was asked for.
class Stage : public QObject {
    Q_OBJECT
    Q_PROPERTY(QQuickItem* safeArea READ SafeArea CONSTANT)
    Q_PROPERTY(QQuickItem* designArea READ DesignArea CONSTANT)
    Q_PROPERTY(qreal keyboardHeight READ KeyboardHeight NOTIFY keyboardHeightChanged)
    Q_PROPERTY(qreal raised READ Raised NOTIFY raisedChanged)

public:
    /// The design area is this wide and at least this high, and is scaled to the window.
    static constexpr QSize DesignSize{1080, 1920};

    static Stage& Current();
    static bool IsOpen();

    explicit Stage(Platform platform);
    ~Stage() override;

    /// Shows the window and runs frames from the wall clock. Tests call Frame instead.
    void Run();
    void Frame(double seconds);
    /// Zero or less means the default.
    void SetTargetFrameRate(int framesPerSecond);
    int TargetFrameRate() const { return m_targetFrameRate; }
    /// Whether drawing waits for the display. Counts only before Run: a window keeps what it was opened with.
    void SetVerticalSync(bool on);

    /// Gives a scene's name its template path, such as "App/startup/MainScene".
    void NameScene(const QString& name, const QString& path) { m_scenePaths[name] = path; }
    /// Replaces the scene at the end of the frame, by name or by template path.
    void LoadScene(const QString& name) { m_nextScene = name; }
    /// Replaces the scene inside this call, and gives its root. With none, only ends the present one.
    QQuickItem* ShowScene(QQmlComponent* scene);
    QQuickItem* Scene() const { return m_scene; }
    /// The template at a path such as "Ui/Confirmation", compiled once; none if it is missing or broken.
    QQmlComponent* Template(const QString& path);

    QQuickWindow* Window() const { return m_window.get(); }
    QQmlEngine* Engine() const { return m_engine.get(); }
    QQuickItem* DesignArea() const { return m_designArea; }
    /// The parent of the scene, and of dialogs that go over all of it.
    QQuickItem* SafeArea() const { return m_safeArea; }
    void SetSafeMargins(QMarginsF margins);
    /// How much of the design area the on-screen keyboard takes from below, whether it covers the window or makes it
    /// lower. A page with a list or a footer makes room for it.
    qreal KeyboardHeight() const { return m_keyboardHeight; }
    /// How far everything has moved up because the keyboard would still cover the field that is being written in.
    qreal Raised() const { return m_raised; }

    void SetPaused(bool paused);
    void ReportLowMemory();
    /// Runs the quitting hooks, once, and ends the event loop.
    Q_INVOKABLE void Quit();

signals:
    void keyboardHeightChanged();
    void raisedChanged();

private:
    friend struct Platform;
    friend class Mixer;

    bool eventFilter(QObject* watched, QEvent* event) override;
    bool PressFocusedButton(const QKeyEvent& enter);
    void FitToWindow();
    void FollowKeyboard();
    void RaiseField();

    Platform m_platform;
    std::unique_ptr<Preferences> m_preferences;
    std::unique_ptr<Mixer> m_mixer;
    std::unique_ptr<QQmlEngine> m_engine;
    std::unique_ptr<QQuickWindow> m_window;
    std::optional<Ticker> m_ticker;
    QQuickItem* m_designArea = nullptr;
    QQuickItem* m_safeArea = nullptr;
    QPointer<QQuickItem> m_scene;
    QHash<QString, QString> m_scenePaths;
    QHash<QString, QQmlComponent*> m_templates;
    QString m_nextScene;
    QMarginsF m_safeMargins;
    /// The window's size without a keyboard that makes it lower.
    QSize m_fullSize;
    double m_lastTyping = 0;
    qreal m_keyboardHeight = 0;
    qreal m_raised = 0;
    int m_targetFrameRate = -1;
    bool m_paused = false;
    bool m_quitting = false;
};

} // namespace Dravelin
