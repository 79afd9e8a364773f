/*
 * Runs the tests under a plain QCoreApplication, with proxies switched off for every host.
 */
#include "tests/support/core/RunTests.h"

#include <QCoreApplication>

int main(int argc, char** argv) {
    return RunTests(argc, argv, [](int& count, char** arguments) {
        qputenv("no_proxy", "*");
        return std::make_unique<QCoreApplication>(count, arguments);
    });
}
