#include "clans/client/ClanOperationJournal.h"

#include "core/Files.h"

#include <QCryptographicHash>
#include <QFile>

namespace Dravelin::Clans {

ClanOperationJournal::ClanOperationJournal(const QString& folder, const QString& realm, int userId) : m_user(userId) {
    if (userId < 1 || realm.trimmed().isEmpty())
        throw std::invalid_argument("Invalid clan journal.");
    const QByteArray owner = QString("%1\n%2").arg(realm, QString::number(userId)).toUtf8();
    const QByteArray name = QCryptographicHash::hash(owner, QCryptographicHash::Sha256).toHex().toUpper();
    m_path = folder + "/clan-" + QString::fromLatin1(name) + ".json";
}

std::optional<ClanOperation> ClanOperationJournal::Read() const {
    constexpr qint64 longest = 2048;
    if (!QFile::exists(m_path))
        return std::nullopt;
    const std::optional<QByteArray> content = ReadFile(m_path, longest);
    if (!content)
        throw std::runtime_error("Invalid clan journal.");
    const auto operation = FromJson<ClanOperation>(ParseJson(*content), {.complete = true, .knownOnly = true});
    operation.Validate(m_user);
    return operation;
}

bool ClanOperationJournal::Write(const ClanOperation& operation) const {
    operation.Validate(m_user);
    return ReplaceFile(m_path, WriteJson(ToJson(operation)), {.ownerOnly = true});
}

bool ClanOperationJournal::Clear(const ClanOperation& settled) const {
    try {
        const std::optional<ClanOperation> stored = Read();
        return !stored || stored->OperationId != settled.OperationId || QFile::remove(m_path);
    } catch (const std::exception&) {
        return false;
    }
}

} // namespace Dravelin::Clans
