#pragma once

#include <functional>

namespace Dravelin {

/// A function that may be left out: calling an empty one does nothing.
template <class... Arguments>
class Callback : public std::function<void(Arguments...)> {
public:
    using Function = std::function<void(Arguments...)>;
    using Function::Function;
    Callback(Function function) : Function(std::move(function)) {}

    void operator()(Arguments... arguments) const {
        if (*this)
            Function::operator()(std::move(arguments)...);
    }
};

} // namespace Dravelin
