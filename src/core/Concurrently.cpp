#include "core/Concurrently.h"

namespace Dravelin {

Task<> Concurrently(qsizetype count, int width, std::function<Task<>(qsizetype)> step) {
    qsizetype next = 0;
    const auto work = [&]() -> Task<> {
        try {
            while (next < count)
                co_await step(next++);
        } catch (...) {
            next = count;
            throw;
        }
    };
    std::vector<Task<>> workers;
    for (int worker = 0; worker < width; ++worker)
        workers.push_back(work());
    co_await WhenAll(std::move(workers));
}

Task<> WhenAll(std::vector<Task<>> tasks) {
    std::exception_ptr firstError;
    for (Task<>& task : tasks) {
        try {
            co_await task;
        } catch (...) {
            if (!firstError)
                firstError = std::current_exception();
        }
    }
    if (firstError)
        std::rethrow_exception(firstError);
}

} // namespace Dravelin
