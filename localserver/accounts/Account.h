#pragma once

#include "protocol/records/Games.h"
#include "protocol/records/LoginData.h"

#include <QStringList>

namespace Dravelin::Local {

struct OwnedItem {
    /// Grows with every item that the account gains.
    qint64 id = 0;
    int groupId = 0;
    int itemId = 0;
    bool isActive = false;
    QDateTime updatedAt;

    RECORD(id, groupId, itemId, isActive, updatedAt)
};

/// A player as the local servers know them. `AccountStore` owns it; whoever changes it calls `AccountStore::Save`.
struct Account {
    /// Names, balances and counters. It holds neither password nor token.
    LoginData profile;
    QString passwordSalt;
    QString passwordHash;
    QStringList tokenHashes;
    /// In the order of their ids.
    QList<OwnedItem> items;
    QList<RoomName> roomNames;
    QList<int> collectedAwards;
    /// For the older list of past games, which numbers them as the counters do.
    QList<UserGameHistory> games;

    /// Emoji and sticker packs; of every other group one item is worn at a time.
    static bool IsMultiSelect(int groupId) { return groupId == 3 || groupId == 6; }

    void SetPassword(const QString& password);
    bool HasPassword(const QString& password) const;
    bool HasToken(const QString& token) const;
    bool IsBanned() const;

    bool Owns(int groupId, int itemId) const;
    /// Adds the item, not worn, unless it is owned already.
    void Grant(int groupId, int itemId);
    /// Puts an owned item on or takes it off, and moves `SyncVersion` on. False when it is not owned.
    bool SetActive(int groupId, int itemId, bool isActive);
    EquippedAppearance Appearance() const;

    RECORD(profile, passwordSalt, passwordHash, tokenHashes, items, roomNames, collectedAwards, games)
};

/// The form in which a token is kept.
QString HashOfToken(const QString& token);
/// 128 random bits in hexadecimal.
QString RandomSecret();

} // namespace Dravelin::Local
