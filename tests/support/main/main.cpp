/*
 * Runs the tests with the application that HeadlessApplication makes.
 */
#include "tests/support/TestStage.h"
#include "tests/support/core/RunTests.h"

int main(int argc, char** argv) {
    return RunTests(argc, argv, Dravelin::HeadlessApplication);
}
