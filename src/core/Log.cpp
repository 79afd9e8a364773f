#include "core/Log.h"

#include <QLoggingCategory>
#include <QUrl>

#include <cxxabi.h>
#include <memory>

namespace Dravelin {

void Log::Info(const char* area, const QString& line) {
    const QLoggingCategory category(area);
    qCInfo(category).noquote() << line;
}

void Log::Warning(const char* area, const QString& line) {
    const QLoggingCategory category(area);
    qCWarning(category).noquote() << line;
}

void Log::Error(const char* area, const QString& line) {
    const QLoggingCategory category(area);
    qCCritical(category).noquote() << line;
}

void Log::CurrentError(const char* area) {
    try {
        throw;
    } catch (const std::exception& error) {
        Error(area, QString("%1: %2").arg(ErrorTypeName(error), error.what()));
    } catch (...) {
        Error(area, "Unknown error.");
    }
}

void Log::WriteToConsole() {
    qSetMessagePattern("%{time hh:mm:ss.zzz} %{type}: %{if-category}[%{category}] %{endif}%{message}");
    // Qt's video decoder tells of every clip in a dozen such lines.
    QLoggingCategory::setFilterRules("default.debug=false");
}

QString AddressForLog(const QString& address) {
    const QUrl url(address);
    // Without its scheme, a user's name is taken for one.
    if (!url.isValid() || url.host().isEmpty())
        return address.contains('@') || address.contains('?') ? "An unreadable address" : address;
    return url.toDisplayString(QUrl::RemoveUserInfo | QUrl::RemoveQuery | QUrl::RemoveFragment);
}

void ServerProblems::Tell(const char* area, const QString& server, const QString& problem) {
    if (std::exchange(m_told[server], problem) != problem && !problem.isEmpty())
        // The server may have worded it.
        Log::Warning(area, QString("%1 cannot be used: %2").arg(server, problem.simplified()));
    if (problem.isEmpty())
        m_toldStates.clear();
}

void ServerProblems::TellState(const char* area, const QString& state) {
    if (m_toldStates.contains(state))
        return;
    m_toldStates += state;
    Log::Info(area, "Link: " + state);
}

QString ErrorTypeName(const std::exception& error) {
    const char* mangled = typeid(error).name();
    const std::unique_ptr<char, decltype(&free)> name(abi::__cxa_demangle(mangled, nullptr, nullptr, nullptr), &free);
    return QString(name ? name.get() : mangled).section("::", -1);
}

} // namespace Dravelin
