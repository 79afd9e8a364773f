/*
 * Sets up what the local services share and takes it down again. The constructor restores the kept
 * ports, starts the HTTPS server, and writes into the client's settings where that server is and
 * which key to expect. Both Serve overloads add routes to it, and the one without an account wraps
 * its handler for the other, so both pass the same check of the TokenUser header.
 */
#include "localserver/service/Services.h"

#include "localserver/https/BackendClock.h"

namespace Dravelin::Local {

namespace {

QString KeptFile(const Services::Options& options, const QString& name) {
    return options.dataFolder.isEmpty() ? QString() : QDir(options.dataFolder).filePath(name);
}

} // namespace

Services::Services(const Options& options)
    : m_certificate(options.dataFolder.isEmpty() ? Certificate::Make()
                                                 : Certificate::LoadOrMake(KeptFile(options, "certificate.pem"))),
      m_state(KeptFile(options, "state.json")) {
    // Comes before OnKeptPort, which looks in m_ports for the port of the last run.
    m_state.Keep("ports", m_ports);
    const auto listen = [this](quint16 port) { return std::make_unique<HttpServer>(m_certificate, port); };
    // A port from the options is tried alone, and the constructor fails if it is taken. A kept
    // port gives way to a free one.
    m_https = options.httpsPort ? listen(options.httpsPort) : OnKeptPort("https", listen);
    // OnKeptPort has noted its port already. This is for the one from the options, so that the
    // next run without that option finds it.
    m_ports["https"] = m_https->Port();
    ServeClock(*m_https);

    constexpr int pinned = 1;
    const Json host{
        {"baseUrl", m_https->BaseUrl()}, {"certificateMode", pinned}, {"pinnedPublicKeyHashes", Json::array({Pin()})}};
    for (const int role : {0, 1, 2})
        clientSettings["api"]["endpoints"].push_back({{"id", role}, {"hosts", Json::array({host})}});
    clientSettings["linux"]["needsNetwork"] = false;
    clientSettings["development"]["editor"] = true;
}

void Services::Serve(const QByteArray& method, const QString& path, AccountHandler handler) {
    m_https->Route(method, path, WithTimeToken([this, handler](const Request& request) {
                       Account* sender = m_accounts.ByToken(request.Header("TokenUser"));
                       return sender ? handler(*sender, request) : Response::Status(401);
                   }));
}

void Services::Serve(const QByteArray& method, const QString& path, Handler handler) {
    Serve(method, path, [handler](const Account&, const Request& request) { return handler(request); });
}

Services::~Services() {
    // The standard leaves open in which order a vector destroys its elements, so they go one at a
    // time from the back. A service can then still use the ones made before it.
    while (!m_services.empty())
        m_services.pop_back();
}

} // namespace Dravelin::Local
