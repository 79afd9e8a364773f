#include "transport/http/Proxy.h"

#include "core/AsyncGate.h"
#include "core/Loopback.h"
#include "core/Time.h"

#include <QCoreApplication>
#include <QNetworkProxy>
#include <QRegularExpression>

#include <limits>
#include <map>
#include <thread>

namespace Dravelin {
namespace {

/// A desktop may look for its proxy in the network, and find nobody there.
constexpr double LongestWaitSeconds = 5;
/// The desktop's proxy may change while the game runs, as when a VPN is closed.
constexpr double AnswerHoldsSeconds = 5;

/// As in a browser, this machine always is.
bool IsExempt(QString host) {
    if (host.endsWith('.'))
        host.chop(1);
    if (IsLoopback(host))
        return true;
    static const QRegularExpression separators("[,\\s]+");
    const QStringList exempt =
        qEnvironmentVariable("no_proxy", qEnvironmentVariable("NO_PROXY")).split(separators, Qt::SkipEmptyParts);
    return std::ranges::any_of(exempt, [&](const QString& entry) {
        // A name stands for all that ends with it.
        return ('.' + host).endsWith(entry.startsWith('.') ? entry : '.' + entry, Qt::CaseInsensitive) ||
               QRegularExpression::fromWildcard(entry).match(host).hasMatch() ||
               QHostAddress(host).isInSubnet(QHostAddress::parseSubnet(entry));
    });
}

QString FromEnvironment() {
    for (const char* name : {"https_proxy", "HTTPS_PROXY", "all_proxy", "ALL_PROXY", "http_proxy"}) {
        if (QString proxy = qEnvironmentVariable(name); !proxy.isEmpty()) {
            // Desktops write "socks" for version 5, which HTTP's library takes for 4. As in a browser, and as the chats
            // have it, such a proxy looks up the names itself.
            static const QRegularExpression socks("^socks5?://", QRegularExpression::CaseInsensitiveOption);
            return proxy.replace(socks, "socks5h://");
        }
    }
    return {};
}

QString FromDesktop(const QUrl& server) {
    const QNetworkProxy proxy = QNetworkProxyFactory::systemProxyForQuery(QNetworkProxyQuery(server)).value(0);
    if (proxy.type() != QNetworkProxy::HttpProxy && proxy.type() != QNetworkProxy::Socks5Proxy)
        return {};
    QUrl address;
    address.setScheme(proxy.type() == QNetworkProxy::HttpProxy ? "http" : "socks5h");
    address.setHost(proxy.hostName());
    address.setPort(proxy.port());
    address.setUserName(proxy.user(), QUrl::DecodedMode);
    address.setPassword(proxy.password(), QUrl::DecodedMode);
    return address.toString(QUrl::FullyEncoded);
}

class Desktop {
public:
    Desktop() {
        // The system's library would wait for its answer at the end of the process, too.
        qAddPostRoutine([] {
            if (openQuestions > 0)
                std::_Exit(EXIT_SUCCESS);
        });
    }

    Completion<QString> Find(const QUrl& server) {
        Answer& known = m_answers[server.host()];
        if (Time::Real() >= known.holdsUntil)
            Forget(Ask(server, known));
        return known.proxy;
    }

private:
    struct Answer {
        Completion<QString> proxy;
        double holdsUntil = 0;
    };

    Task<> Ask(QUrl server, Answer& answer) {
        answer = {.proxy = {}, .holdsUntil = std::numeric_limits<double>::infinity()};
        Timer limit;
        limit.Start(m_isSilent ? 0 : LongestWaitSeconds, [this, proxy = answer.proxy] {
            m_isSilent = true;
            proxy.TrySet();
        });

        co_await m_gate.Enter({});
        Completion<QString> found;
        ++openQuestions;
        // Nobody may wait for this thread: a desktop whose settings lie in a network that is gone never answers.
        std::thread([=, work = BackgroundWork()] {
            found.TrySet(FromDesktop(server));
            --openQuestions;
        }).detach();
        const QString proxy = co_await found;
        m_gate.Leave();
        m_isSilent = false;

        // Those who have waited in vain are on their way without a proxy. This is for the next.
        if (!answer.proxy.TrySet(proxy))
            (answer.proxy = {}).TrySet(proxy);
        answer.holdsUntil = Time::Real() + AnswerHoldsSeconds;
    }

    /// By host.
    std::map<QString, Answer> m_answers;
    /// One question at a time: they would only wait for one another.
    AsyncGate m_gate;
    static inline std::atomic<int> openQuestions = 0;
    /// Somebody has waited for the whole time. Until the desktop says something, nobody else does.
    bool m_isSilent = false;
};

} // namespace

Completion<QString> FindProxy(const QUrl& server) {
    static Desktop desktop;
    Completion<QString> known;
    if (IsExempt(server.host())) {
        known.TrySet();
    } else if (const QString proxy = FromEnvironment(); !proxy.isEmpty()) {
        known.TrySet(proxy);
    } else {
        // The same for all links, whatever they speak.
        QUrl asked;
        asked.setScheme("https");
        asked.setHost(server.host());
        asked.setPort(server.port());
        return desktop.Find(asked);
    }
    return known;
}

} // namespace Dravelin
