#pragma once

#include <QString>

namespace Dravelin::ClientVoice {

enum class ClientVoiceMode {
    Pending,
    /// The older voice.
    PerStream,
    SharedPorts,
    /// What the server said does not fit.
    Failed,
};

/// Which voice a client and one of its game servers have agreed on. A failure stays until the next connection.
class ClientVoiceNegotiation {
public:
    ClientVoiceMode Mode() const { return m_mode; }

    /// Takes the server's reply. False when it does not fit, by itself or with an earlier one.
    bool Observe(const QString& json);
    /// A server that has accepted the login without a word about voice speaks the older one.
    void AuthenticationSucceeded();

private:
    ClientVoiceMode m_mode = ClientVoiceMode::Pending;
};

} // namespace Dravelin::ClientVoice
