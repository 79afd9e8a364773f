/*
 * Implements what one account can do by itself: check passwords, tokens and bans, and own and wear
 * items. Passwords and tokens are held only as hashes. Nothing here saves; a change lasts once the
 * caller saves the store.
 */
#include "localserver/accounts/Account.h"

#include "core/Time.h"
#include "core/crypto/Pbkdf2.h"

#include <QRandomGenerator>

namespace Dravelin::Local {

namespace {

QString HashOfPassword(const QString& password, const QString& salt) {
    return Pbkdf2(QCryptographicHash::Sha256, password.toUtf8(), salt.toUtf8()).GetBytes(32).toHex();
}

} // namespace

QString HashOfToken(const QString& token) {
    // No salt, unlike for passwords: the same token must give the same hash, as accounts are
    // looked up by it.
    return QCryptographicHash::hash(token.toUtf8(), QCryptographicHash::Sha256).toHex();
}

QString RandomSecret() {
    quint32 words[4];
    QRandomGenerator::system()->fillRange(words);
    return QByteArray(reinterpret_cast<const char*>(words), sizeof words).toHex();
}

void Account::SetPassword(const QString& password) {
    // The new salt comes first, because the hash is made with it.
    passwordSalt = RandomSecret();
    passwordHash = HashOfPassword(password, passwordSalt);
}

bool Account::HasPassword(const QString& password) const {
    return HashOfPassword(password, passwordSalt) == passwordHash;
}

bool Account::HasToken(const QString& token) const {
    return tokenHashes.contains(HashOfToken(token));
}

bool Account::IsBanned() const {
    // A ban ends by itself once BlockTill has passed; a state that cannot be read counts as no
    // ban.
    const auto last = ParseRecord<UserStateDB>(profile.LastState);
    return last && last->state == UserStateDB::State::Block && last->BlockTill > Time::UtcNow();
}

bool Account::Owns(int groupId, int itemId) const {
    return std::ranges::any_of(items,
                               [&](const OwnedItem& item) { return item.groupId == groupId && item.itemId == itemId; });
}

void Account::Grant(int groupId, int itemId) {
    if (!Owns(groupId, itemId))
        items.append({items.isEmpty() ? 1 : items.last().id + 1, groupId, itemId, false, Time::UtcNow()});
}

bool Account::SetActive(int groupId, int itemId, bool isActive) {
    if (!Owns(groupId, itemId))
        return false;
    for (OwnedItem& item : items) {
        const bool isMeant = item.itemId == itemId;
        // With avatar 3 worn, putting on avatar 5 switches 3 off in the same pass. In a
        // multi-select group, or when taking off, only the item meant changes.
        const bool givesWay = isActive && item.isActive && !IsMultiSelect(groupId);
        if (item.groupId == groupId && (isMeant || givesWay)) {
            item.isActive = isMeant && isActive;
            item.updatedAt = Time::UtcNow();
        }
    }
    profile.Avatar = Appearance().AvatarId;
    ++profile.SyncVersion;
    return true;
}

EquippedAppearance Account::Appearance() const {
    const auto worn = [this](int groupId) {
        const auto item = std::ranges::find_if(
            items, [groupId](const OwnedItem& owned) { return owned.groupId == groupId && owned.isActive; });
        // Wearing nothing in a group gives 0, the same as wearing item 0.
        return item == items.end() ? 0 : item->itemId;
    };
    return {
        .AvatarId = worn(0), .FrameId = worn(1), .TombstoneId = worn(2), .HandId = worn(4), .MicrophoneId = worn(5)};
}

} // namespace Dravelin::Local
