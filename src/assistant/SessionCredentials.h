#pragma once

#include <QString>

#include <stdexcept>

namespace Dravelin::Assistant {

/// Who the player says to be. The service checks it.
class SessionCredentials {
public:
    /// Its text may be shown to the player.
    struct Error : std::invalid_argument {
        Error(const QString& text, const char* argument)
            : std::invalid_argument(text.toStdString()), argument(argument) {}
        const char* argument;
    };

    SessionCredentials() = default;
    /// Throws an Error. Either may be empty.
    SessionCredentials(const QString& username, const QString& token);

    const QString& Username() const { return m_username; }
    const QString& Token() const { return m_token; }

private:
    QString m_username;
    QString m_token;
};

} // namespace Dravelin::Assistant
