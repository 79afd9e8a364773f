#include "tests/support/core/CapturedLog.h"

#include <gtest/gtest.h>

#include <iostream>

namespace Dravelin {

namespace {

std::mutex mutex;
QStringList lines;
QStringList expectedWarnings;

void Capture(QtMsgType type, const QMessageLogContext& context, const QString& message) {
    std::lock_guard lock(mutex);
    lines += QString("[%1] %2").arg(context.category, message);
    if (type == QtFatalMsg)
        std::cerr << message.toStdString() << std::endl;
    const QString category = context.category;
    const bool fromQt = QStringList{"default", "qml", "js"}.contains(category) || category.startsWith("qt.");
    const bool expected =
        std::ranges::any_of(expectedWarnings, [&](const QString& part) { return message.contains(part); });
    if (fromQt && !expected && (type == QtWarningMsg || type == QtCriticalMsg))
        ADD_FAILURE() << "Qt warns: " << message.toStdString();
}

} // namespace

CapturedLog::CapturedLog() {
    std::lock_guard lock(mutex);
    lines.clear();
    expectedWarnings.clear();
    qInstallMessageHandler(Capture);
}

CapturedLog::~CapturedLog() {
    qInstallMessageHandler(nullptr);
    if (testing::Test::HasFailure() || qEnvironmentVariableIsSet("DRAVELIN_TEST_LOG"))
        for (const QString& line : LogLines())
            std::cout << "log: " << line.toStdString() << '\n';
}

QStringList CapturedLog::LogLines() const {
    std::lock_guard lock(mutex);
    return lines;
}

bool CapturedLog::Logged(const QString& part) const {
    return !LogLines().filter(part).isEmpty();
}

void CapturedLog::ExpectQtWarning(const QString& part) {
    std::lock_guard lock(mutex);
    expectedWarnings += part;
}

} // namespace Dravelin
