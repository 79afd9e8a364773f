#pragma once

#include <QHash>
#include <QStringList>

#include <exception>

namespace Dravelin {

/// The developers' log, written from any thread. It never gets a token, password, key or address with a query. Each
/// line names its area in brackets, a logging category of Qt.
namespace Log {
void Info(const char* area, const QString& line);
void Warning(const char* area, const QString& line);
void Error(const char* area, const QString& line);

/// Logs the error that is being handled; for use inside a catch block.
void CurrentError(const char* area);

/// Sends the log and Qt's own messages to the standard error stream, each with its time and level.
void WriteToConsole();
} // namespace Log

/// As much of an address as the log may have: no user, no query.
QString AddressForLog(const QString& address);

/// Tells the log why servers cannot be used. One that is tried again and again gets a line only when the reason
/// changes.
class ServerProblems {
public:
    /// An empty `problem` says that all is well.
    void Tell(const char* area, const QString& server, const QString& problem);
    /// How the link stands, once for each state until all is well.
    void TellState(const char* area, const QString& state);

private:
    QHash<QString, QString> m_told;
    QStringList m_toldStates;
};

/// The short name of an error's class, such as "JsonError".
QString ErrorTypeName(const std::exception& error);

/// Calls `action`. An error that leaves it is logged, and ends only this call.
template <class Action>
void RunGuarded(const char* area, Action&& action) {
    try {
        action();
    } catch (...) {
        Log::CurrentError(area);
    }
}

} // namespace Dravelin
