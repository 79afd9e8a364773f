#pragma once

#include "tests/support/TestStage.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

QT_BEGIN_NAMESPACE
inline void PrintTo(const QString& text, std::ostream* out) {
    *out << '"' << text.toStdString() << '"';
}
inline void PrintTo(const QByteArray& bytes, std::ostream* out) {
    *out << testing::PrintToString(bytes.toStdString());
}
QT_END_NAMESPACE

namespace Dravelin {

/// Collects the log while it lives. A warning from Qt or QML fails the running test; the client's own lines do not,
/// and are printed when the test has failed or DRAVELIN_TEST_LOG is set.
class CapturedLog {
public:
    CapturedLog();
    ~CapturedLog();

    QStringList LogLines() const;
    bool Logged(const QString& part) const;
    /// Lets Qt's warnings that contain this pass.
    void ExpectQtWarning(const QString& part);
};

/// The fixture of every test that needs a scene, the clock, tasks, preferences or the log.
class SceneTest : public testing::Test, public CapturedLog, public TestStage {};

} // namespace Dravelin
