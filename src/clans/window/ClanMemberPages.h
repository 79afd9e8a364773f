#pragma once

#include "clans/window/ClanVisit.h"
#include "engine/scene/Component.h"
#include "protocol/records/Clan.h"

namespace Dravelin::Clans {

/// Reads the members of the clan that the window shows, page by page. A page that does not go with those before it
/// means that the list has changed meanwhile: then it is read again from the start, once by itself.
class ClanMemberPages : public Component {
    Q_OBJECT
    /// A `ClanMemberSort`.
    SHOWN_VALUE(int, sort, 0)
    SHOWN_VALUE(bool, busy, false)
    /// Others follow the members that are read.
    SHOWN_VALUE(bool, hasMore, false)

public:
    /// Reads the first members.
    Task<> Open(ClanVisit visit);
    /// Forgets the clan.
    void Leave();

    Q_INVOKABLE void ChangeSort(int value);
    void Reload() { Forget(LoadMembers(true)); }
    Q_INVOKABLE void LoadMore() { Forget(LoadMembers(false)); }
    /// Ends without an error when a later reading takes its place.
    Task<> LoadMembers(bool reset, bool mayRestart = true);

    const QList<ClanMember>& Members() const { return m_members; }
    QList<tblClansMembers> Rows() const;
    /// With what the player may do there; none until the first page has come.
    const std::optional<ClanMembersPage>& Permissions() const { return m_page; }
    /// Null when that membership has not been read.
    const ClanMember* Find(int membership, int userId) const;
    void SetResponsibility(const ClanMember& member, const QString& title);
    /// Why the list is not complete.
    const QString& Error() const { return m_error; }

signals:
    /// The list or the player's rights have changed. `reset`: it begins anew.
    void changed(bool reset);
    /// A reading has begun, or has ended.
    void loading();
    void loaded(bool ok);
    void told(const QString& text);

private:
    Task<> Read(bool reset, bool mayRestart);
    bool Fits(const ClanMembersPage& page) const;
    void Clear();
    void Fail(const QString& text);

    std::optional<ClanVisit> m_visit;
    std::optional<ClanMembersPage> m_page;
    QList<ClanMember> m_members;
    QString m_error;
    LoadScope m_read{this};
};

} // namespace Dravelin::Clans
