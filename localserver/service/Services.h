#pragma once

#include "localserver/accounts/AccountStore.h"
#include "localserver/accounts/StateFile.h"
#include "localserver/https/Certificate.h"
#include "localserver/https/HttpServer.h"
#include "protocol/records/BaseInfo.h"

#include <QObject>

namespace Dravelin::Local {

using AccountHandler = std::function<Response(Account& sender, const Request&)>;

/// The services of one local process, and what they share. A service is a QObject that is made from this: in its
/// constructor it adds its routes, its state and its section of the client's settings, and hooks into the services that
/// it needs. All of them live on the thread that makes them.
class Services {
public:
    struct Options {
        /// Where the certificate, the ports and the state are kept between runs. Without it nothing is kept.
        QString dataFolder;
        /// 0 takes the one of the last run, or a free one.
        quint16 httpsPort = 0;
    };

    /// Throws when the port is taken or the data folder is unusable.
    explicit Services(const Options& options);
    Services(const Services&) = delete;
    /// The services end in the opposite order of their making.
    ~Services();

    HttpServer& Https() { return *m_https; }
    /// Answers a call that a signed-in account makes. Any other request for it gets status 401.
    void Serve(const QByteArray& method, const QString& path, AccountHandler handler);
    /// Answers all accounts alike.
    void Serve(const QByteArray& method, const QString& path, Handler handler);
    /// What clients trust the HTTPS server by, and any other that uses `ServerCertificate`.
    QString Pin() const { return m_certificate.Pin(); }
    const Certificate& ServerCertificate() const { return m_certificate; }
    StateFile& State() { return m_state; }
    AccountStore& Accounts() { return m_accounts; }

    /// The prices and flags that every client gets.
    BaseInfo baseInfo;
    /// The client's settings file, which leads it here.
    Json clientSettings;

    /// Throws when there is no such service, or not yet.
    template <class Service>
    Service& Get() const {
        for (const std::unique_ptr<QObject>& service : m_services) {
            if (auto* found = dynamic_cast<Service*>(service.get()))
                return *found;
        }
        throw std::logic_error("A local service is missing.");
    }

    /// Makes a server on the port that it had in the last run, or on another when that is taken: clients name what they
    /// store after the address. `make` gets the port, or 0 for any free one, and throws when it is taken.
    template <class Make>
    auto OnKeptPort(const QString& name, Make make) {
        int& port = m_ports[name];
        const auto onSamePort = [&]() -> decltype(make(quint16())) {
            try {
                return port ? make(quint16(port)) : nullptr;
            } catch (const std::runtime_error&) {
                return nullptr;
            }
        };
        auto server = onSamePort();
        if (!server)
            server = make(0);
        port = server->Port();
        return server;
    }

protected:
    template <class Service>
    void Add() {
        m_services.push_back(std::make_unique<Service>(*this));
    }

private:
    Certificate m_certificate;
    StateFile m_state;
    QMap<QString, int> m_ports;
    AccountStore m_accounts{m_state};
    std::unique_ptr<HttpServer> m_https;
    std::vector<std::unique_ptr<QObject>> m_services;
};

} // namespace Dravelin::Local
