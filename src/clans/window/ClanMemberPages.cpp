#include "clans/window/ClanMemberPages.h"

#include "clans/client/ClanRights.h"

namespace Dravelin::Clans {

QML_COMPONENT(ClanMemberPages)

namespace {

constexpr auto ListChanged = "MEMBER_LIST_CHANGED";

tblClansMembers RowOf(const ClanMember& member) {
    return {.ResponsibilityTitle = member.Responsibility,
            .Id = member.Id,
            .clanID = member.ClanId,
            .userID = member.UserId,
            .userType = member.UserType,
            .joinedRequested = ClanMembership::Accepted,
            .CanCreateRoom = member.CanCreateRoom,
            .roomCreated = member.RoomCreated,
            .DisplayName = member.Name.value_or(QString()),
            .avatar = member.Avatar.value_or(QString())};
}

} // namespace

Task<> ClanMemberPages::Open(ClanVisit visit) {
    m_visit = std::move(visit);
    return LoadMembers(true);
}

void ClanMemberPages::Leave() {
    m_read.End();
    m_visit.reset();
    Clear();
}

void ClanMemberPages::ChangeSort(int value) {
    if (value == sort)
        return;
    Publish(sort, value);
    Reload();
}

Task<> ClanMemberPages::LoadMembers(bool reset, bool mayRestart) {
    if (!m_visit || m_visit->View.IsOver() || (!reset && (busy || !hasMore)))
        co_return;
    try {
        co_await Read(reset, mayRestart);
    } catch (const OperationCancelled&) {
    }
}

Task<> ClanMemberPages::Read(bool reset, bool mayRestart) {
    const ClanVisit visit = *m_visit;
    const Scope read = m_read.Begin(visit.View.Token());
    Publish(busy, true);
    const auto end = read.AtEnd([this] { Publish(busy, false); });
    if (reset) {
        Clear();
        emit told("در حال دریافت اعضا…");
    }
    emit loading();

    const auto order = ClanMemberSort(sort);
    const std::optional<QString> cursor = m_page ? m_page->Cursor : std::nullopt;
    const auto page = co_await read(visit.Account.Client.Members(visit.ClanId, order, cursor, read.Token()));
    const bool isOutdated = page.IsSuccess() ? !Fits(page.Value()) : page.Error().Message == ListChanged;
    if (isOutdated && mayRestart) {
        co_await Read(true, false);
        co_return;
    }
    if (page.IsFailure())
        co_return Fail(ErrorText(page.Error()));
    if (isOutdated)
        co_return Fail("فهرست اعضا تغییر کرده؛ دوباره دریافت کنید.");
    if (page.Value().Viewer && page.Value().Viewer->UserId != visit.Account.UserId)
        co_return Fail("دریافت اعضا انجام نشد.");

    m_page = page.Value();
    m_members += m_page->Items;
    Publish(hasMore, m_page->HasMore);
    if (reset || !m_error.isEmpty())
        emit told({});
    m_error.clear();
    emit changed(reset);
    emit loaded(true);
}

bool ClanMemberPages::Fits(const ClanMembersPage& page) const {
    const auto isKnown = [this](const ClanMember& member) {
        return std::ranges::any_of(
            m_members, [&](const ClanMember& known) { return known.Id == member.Id || known.UserId == member.UserId; });
    };
    return (!m_page || m_page->Revision == page.Revision) && std::ranges::none_of(page.Items, isKnown);
}

void ClanMemberPages::Clear() {
    m_page.reset();
    m_members.clear();
    Publish(hasMore, false);
    m_error.clear();
    emit changed(true);
}

void ClanMemberPages::Fail(const QString& text) {
    m_error = text;
    emit told(text);
    emit loaded(false);
}

QList<tblClansMembers> ClanMemberPages::Rows() const {
    QList<tblClansMembers> rows;
    std::ranges::transform(m_members, std::back_inserter(rows), RowOf);
    return rows;
}

const ClanMember* ClanMemberPages::Find(int membership, int userId) const {
    const auto found = std::ranges::find_if(
        m_members, [&](const ClanMember& member) { return member.Id == membership && member.UserId == userId; });
    return found == m_members.end() ? nullptr : &*found;
}

void ClanMemberPages::SetResponsibility(const ClanMember& member, const QString& title) {
    const auto found = std::ranges::find(m_members, member.Id, &ClanMember::Id);
    if (found == m_members.end() || found->ClanId != member.ClanId)
        return;
    found->Responsibility = title;
    emit changed(false);
}

} // namespace Dravelin::Clans
