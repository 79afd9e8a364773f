/*
 * Each object adds the processor time that its thread used during the object's life to one shared
 * total in milliseconds, which TakeMilliseconds returns and sets back to zero.
 */
#include "tests/support/core/ClientWork.h"

#include <ctime>

namespace Dravelin {
namespace {

double counted = 0;

double ThreadMilliseconds() {
    timespec time;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) * 1e3 + double(time.tv_nsec) / 1e6;
}

} // namespace

ClientWork::ClientWork() : m_start(ThreadMilliseconds()) {}

ClientWork::~ClientWork() {
    counted += ThreadMilliseconds() - m_start;
}

double ClientWork::TakeMilliseconds() {
    return std::exchange(counted, 0);
}

} // namespace Dravelin
