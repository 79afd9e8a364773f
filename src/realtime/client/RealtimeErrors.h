#pragma once

#include "realtime/protocol/Contracts.h"

#include <stdexcept>

namespace Dravelin::Realtime {

/// What the service did not answer: there is no link, or it was lost.
struct RealtimeClientException : std::runtime_error {
    using std::runtime_error::runtime_error;
};

struct RealtimeTimeoutException : RealtimeClientException {
    using RealtimeClientException::RealtimeClientException;
};

/// The service's refusal.
struct RealtimeProtocolErrorException : RealtimeClientException {
    explicit RealtimeProtocolErrorException(ErrorResponse error)
        : RealtimeClientException(error.Message.toStdString()), Error(std::move(error)) {}

    ErrorResponse Error;
};

inline bool IsRefusal(const std::exception_ptr& error) {
    try {
        std::rethrow_exception(error);
    } catch (const RealtimeProtocolErrorException&) {
        return true;
    } catch (...) {
        return false;
    }
}

} // namespace Dravelin::Realtime
