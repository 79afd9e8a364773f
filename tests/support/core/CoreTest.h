#pragma once

#include "tests/support/core/CapturedLog.h"
#include "tests/support/core/TestLoop.h"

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

/// The fixture of a test that needs the clock, tasks or the log, and no scene.
class CoreTest : public testing::Test, public CapturedLog, public TestLoop {};

} // namespace Dravelin
