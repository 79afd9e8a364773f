#pragma once

#include "tests/support/TestStage.h"

namespace Dravelin {

/// The message of the error that `action` throws; empty when it throws none.
inline QString ErrorText(const Action& action) {
    try {
        action();
    } catch (const std::exception& error) {
        return error.what();
    }
    return {};
}

/// Likewise for a task, which is run to its end.
template <class T>
QString ErrorText(TestStage& stage, Task<T> task) {
    return ErrorText([&] { stage.Await(std::move(task)); });
}

} // namespace Dravelin
