#pragma once

namespace Dravelin {

/// Keeps the loader that blocks all input up for as long as it lives. Main thread only.
class LoaderHold {
public:
    LoaderHold();
    LoaderHold(const LoaderHold&) : LoaderHold() {}
    LoaderHold& operator=(const LoaderHold&) = default;
    ~LoaderHold();
};

} // namespace Dravelin
