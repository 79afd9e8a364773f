#include <QGuiApplication>
#include <QQmlApplicationEngine>

/// The yardstick of the start benchmark: a Qt Quick window with a text, and nothing else.
int main(int argc, char** argv) {
    const QGuiApplication application(argc, argv);
    QQmlApplicationEngine engine;
    engine.loadData(R"(import QtQuick
        Window { width: 425; height: 756; visible: true; Text { anchors.centerIn: parent; text: "دراولین" } })");
    return QGuiApplication::exec();
}
