#include "core/Log.h"

#include <QLoggingCategory>

#include <cxxabi.h>
#include <memory>

namespace Dravelin {

namespace {
Q_LOGGING_CATEGORY(client, "dravelin")
}

void Log::Info(const QString& line) {
    qCInfo(client).noquote() << line;
}

void Log::Warning(const QString& line) {
    qCWarning(client).noquote() << line;
}

void Log::Error(const QString& line) {
    qCCritical(client).noquote() << line;
}

void Log::CurrentError(const char* where) {
    try {
        throw;
    } catch (const std::exception& error) {
        Error(QString("[%1] %2: %3").arg(where, ErrorTypeName(error), error.what()));
    } catch (...) {
        Error(QString("[%1] Unknown error.").arg(where));
    }
}

void Log::WriteToConsole() {
    qSetMessagePattern("%{time hh:mm:ss.zzz} %{type}: %{message}");
    // Qt's video decoder tells of every clip in a dozen such lines.
    QLoggingCategory::setFilterRules("default.debug=false");
}

QString ErrorTypeName(const std::exception& error) {
    const char* mangled = typeid(error).name();
    const std::unique_ptr<char, decltype(&free)> name(abi::__cxa_demangle(mangled, nullptr, nullptr, nullptr), &free);
    return QString(name ? name.get() : mangled).section("::", -1);
}

} // namespace Dravelin
