#include "app/startup/StartProblem.h"

#include "engine/scene/GameFonts.h"

#include <QGuiApplication>
#include <QQuickView>

#include <iostream>
#include <unistd.h>

namespace Dravelin {

namespace {

/// Whether somebody may read what is printed. A desktop's own console (/dev/tty1) lies behind it.
bool HasTerminalWindow() {
    return std::ranges::any_of(std::array{STDIN_FILENO, STDOUT_FILENO, STDERR_FILENO}, [](int stream) {
        const char* terminal = ttyname(stream);
        return terminal && QByteArrayView(terminal).startsWith("/dev/pts/");
    });
}

QVariantMap WhatToDo(const StartProblem& problem) {
    switch (problem.kind) {
    case StartProblem::Settings:
        return {{"advice",
                 "تنظیمات بازی پیدا نشد یا درست نیست. بازی را دوباره نصب کنید. اگر باز هم نشد، این متن را برای "
                 "پشتیبانی بفرستید:"},
                {"detail", problem.reason}};
    case StartProblem::DataFolder:
        return {{"advice",
                 "بازی جایی برای ذخیره کردن ندارد. ببینید دیسک پر نباشد و اجازهٔ نوشتن در این پوشه را داشته باشید:"},
                {"detail", problem.reason}};
    case StartProblem::Running:
        return {
            {"advice",
             "بازی همین حالا باز است. پنجره‌اش را میان پنجره‌های دیگر پیدا کنید."}};
    case StartProblem::Usage: break;
    }
    return {};
}

} // namespace

bool HasDisplay() {
    return std::ranges::any_of(std::array{"DISPLAY", "WAYLAND_DISPLAY", "QT_QPA_PLATFORM"},
                               [](const char* name) { return !qEnvironmentVariableIsEmpty(name); });
}

void Tell(const StartProblem& problem, int argc, char** argv) {
    std::cerr << "dravelin: " << problem.reason.toStdString() << std::endl;
    const QVariantMap whatToDo = WhatToDo(problem);
    if (whatToDo.isEmpty() || HasTerminalWindow() || !HasDisplay())
        return;
    // This one opens whatever is missing.
    QQuickWindow::setGraphicsApi(QSGRendererInterface::Software);
    const QGuiApplication application(argc, argv);
    if (QGuiApplication::platformName() == "offscreen")
        return;
    GameFonts::Use();
    QGuiApplication::setDesktopFileName("dravelin");
    QQuickView window;
    window.engine()->addImportPath("qrc:/qml");
    window.setInitialProperties(whatToDo);
    window.setSource(QUrl("qrc:/qml/Dravelin/App/startup/StartProblemView.qml"));
    window.setTitle("دراولین");
    window.setFlag(Qt::Dialog);
    window.setMinimumSize(window.size());
    window.setMaximumSize(window.size());
    window.show();
    QGuiApplication::exec();
}

} // namespace Dravelin
