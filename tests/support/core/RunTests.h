#pragma once

#include "core/MainThread.h"

#include <QCoreApplication>

#include <gmock/gmock.h>

/// The main() of a test program, which includes this once. Listing the tests needs no application object.
template <class MakeApplication>
int RunTests(int argc, char** argv, MakeApplication makeApplication) {
    testing::InitGoogleMock(&argc, argv);
    if (GTEST_FLAG_GET(list_tests))
        return RUN_ALL_TESTS();
    const auto application = makeApplication(argc, argv);
    Dravelin::MainThread::HoldArrivals();
    const int result = RUN_ALL_TESTS();
    // What was only to be deleted later would pass for a leak.
    QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
    return result;
}

// What the sanitizers should not report: the system's libraries keep caches until exit, and are not instrumented.
extern "C" const char* __lsan_default_suppressions() {
    return "leak:libfontconfig\nleak:libglib\nleak:libpulse\nleak:libavutil\n";
}

extern "C" const char* __tsan_default_options() {
    return "ignore_noninstrumented_modules=1";
}
