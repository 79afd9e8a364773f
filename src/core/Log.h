#pragma once

#include <QString>

#include <exception>

namespace Dravelin {

/// The developers' log, written from any thread. It never gets a token, password, key or address with a query.
namespace Log {
void Info(const QString& line);
void Warning(const QString& line);
void Error(const QString& line);

/// Logs the error that is being handled; for use inside a catch block.
void CurrentError(const char* where);

/// Sends the log and Qt's own messages to the standard error stream, each with its time and level.
void WriteToConsole();
} // namespace Log

/// The short name of an error's class, such as "JsonError".
QString ErrorTypeName(const std::exception& error);

/// Calls `action`. An error that leaves it is logged, and ends only this call.
template <class Action>
void RunGuarded(const char* where, Action&& action) {
    try {
        action();
    } catch (...) {
        Log::CurrentError(where);
    }
}

} // namespace Dravelin
