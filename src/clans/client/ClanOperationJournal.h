#pragma once

#include "clans/client/ClanOperation.h"

namespace Dravelin::Clans {

/// Keeps the one operation of an account whose outcome is not known, also over a crash. Each account of each backend
/// has a file of its own.
class ClanOperationJournal {
public:
    ClanOperationJournal(const QString& folder, const QString& realm, int userId);

    /// Throws std::exception for a damaged file, and leaves it alone.
    std::optional<ClanOperation> Read() const;
    /// Once it answers true, the operation is on the disk.
    [[nodiscard]] bool Write(const ClanOperation& operation) const;
    /// Forgets this operation, and no other. False when it still stands there.
    [[nodiscard]] bool Clear(const ClanOperation& settled) const;

private:
    QString m_path;
    int m_user;
};

} // namespace Dravelin::Clans
