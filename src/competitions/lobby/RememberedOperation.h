#pragma once

#include "core/Record.h"
#include "core/storage/Preferences.h"

namespace Dravelin::Competitions {

/// The upper-case hexadecimal SHA-256 of the text.
QString Hash(const QString& text);

/// The key under which the device keeps an account's operation on a lobby server.
QString OperationKey(const QString& area, int server, int user);

/// An operation that moves gems, kept on the device from before its request leaves until its outcome is known, also
/// over a restart. There is one of each kind for an account on a lobby server; while there is one, no other may begin.
/// A record that cannot be read is never taken for none.
///
/// `Record` has a `RequestId`. Main thread only.
template <class Record>
class RememberedOperation {
public:
    explicit RememberedOperation(QString area) : m_area(std::move(area)) {}

    /// Reads what is stored for this account on this server.
    void Bind(int server, int user) {
        Release();
        m_key = OperationKey(m_area, server, user);
        m_isUnreadable = Preferences::Device().Has(m_key);
        if (!m_isUnreadable)
            return;
        try {
            const QByteArray text = Preferences::Device().Get<QString>(m_key).value_or(QString()).toUtf8();
            auto record = FromJson<Record>(ParseJson(text, {.maxBytes = 24'000, .maxDepth = 16}),
                                           {.complete = true, .knownOnly = true});
            if constexpr (requires { record.IsOf(server, user); })
                if (!record.IsOf(server, user))
                    return;
            m_record = std::move(record);
            m_isUnreadable = false;
        } catch (const JsonError&) {
        }
    }
    /// Leaves it to the device, for when this account comes back to this server.
    void Release() {
        m_key.clear();
        m_record.reset();
        m_isUnreadable = false;
    }

    const std::optional<Record>& Get() const { return m_record; }
    bool IsUnreadable() const { return m_isUnreadable; }
    bool Exists() const { return m_record || m_isUnreadable; }
    bool Is(const QUuid& request) const { return m_record && m_record->RequestId == request; }

    /// Takes the place of the one before. Throws, with a code, when it is not on the disk: then nothing may be sent.
    void Remember(const Record& record) {
        if (m_key.isEmpty())
            throw std::runtime_error("SessionChanged");
        Store(record);
        if (!Preferences::Device().Save()) {
            Store(m_record);
            throw std::runtime_error("NotStored");
        }
        m_record = record;
    }
    /// Forgets the operation of this request, and no newer one.
    void Forget(const QUuid& request) {
        if (!Is(request))
            return;
        m_record.reset();
        Store(m_record);
        Preferences::Device().Save();
    }

private:
    void Store(const std::optional<Record>& record) const {
        if (record)
            Preferences::Device().Set(m_key, WriteRecord(*record), Preferences::Enciphered);
        else
            Preferences::Device().Delete(m_key);
    }

    const QString m_area;
    QString m_key;
    std::optional<Record> m_record;
    bool m_isUnreadable = false;
};

} // namespace Dravelin::Competitions
