#pragma once

#include <QStringList>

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

} // namespace Dravelin
