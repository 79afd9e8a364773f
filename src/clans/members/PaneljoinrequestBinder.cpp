#include "clans/members/PaneljoinrequestBinder.h"

#include "clans/members/MemberTexts.h"
#include "clans/pages/ClansManager.h"
#include "services/legacy/MorvaneService.h"
#include "social/profile/PublicProfileNavigation.h"
#include "ui/text/PersianDates.h"

namespace Dravelin::Clans {

QML_COMPONENT(ItemRequestClan)
QML_COMPONENT(PaneljoinrequestBinder)

void ItemRequestClan::Bind(const tblClansMembers& request, Answer answer) {
    Publish(id, request.Id);
    Publish(name, request.DisplayName);
    Publish(avatar, AvatarKey(request.avatar));
    Publish(day, request.requestDate ? InPersianCalendar(*request.requestDate) : QString());
    Publish(outcome, answer == Accepted ? "پذیرفته شد" : answer == Rejected ? "رد شد" : "");
    Publish(busy, answer == OnItsWay);
}

void PaneljoinrequestBinder::OnCreated() {
    PagedRecords::OnCreated();
    connect(ClansManager::instance, &ClansManager::joinRequestsLoaded, this, &PaneljoinrequestBinder::drawConversation);
}

void PaneljoinrequestBinder::OnHidden() {
    PagedRecords::OnHidden();
    m_answers.clear();
    m_isOutdated = false;
}

void PaneljoinrequestBinder::drawConversation(const QList<tblClansMembers>& requests) {
    show(element());
    BeginRead(CachedAccount().ID);
    hasMore = loadNextPaging(requests);
}

void PaneljoinrequestBinder::Decide(int id, bool accepts) {
    const int row = Rows().IndexOf(id);
    if (row < 0 || m_answers.value(id) != ItemRequestClan::None)
        return;
    const tblClansMembers request = Data()[row];
    m_answers[id] = ItemRequestClan::OnItsWay;
    Rows().Put(request);
    ++m_onTheirWay;
    const auto use = [self = QPointer(this), request, accepts, read = CurrentRead()](bool isDone) {
        if (!self)
            return;
        --self->m_onTheirWay;
        // Also without a readable answer.
        if (accepts)
            self->m_grownClan = request.clanID;
        if (self->IsReadCurrent(read)) {
            self->m_answers[request.Id] = !isDone   ? ItemRequestClan::None
                                          : accepts ? ItemRequestClan::Accepted
                                                    : ItemRequestClan::Rejected;
            self->Rows().Put(request);
            self->m_isOutdated |= !isDone;
        }
        self->ShowOutcome();
    };
    ClansManager::instance->SetJoinRequestState(request, accepts ? 1 : -1, use);
}

void PaneljoinrequestBinder::ShowProfile(int id) {
    const int row = Rows().IndexOf(id);
    if (auto* profiles = Social::PublicProfileNavigation::instance.get(); profiles && row >= 0)
        profiles->Open(element(), Data()[row].userID);
}

void PaneljoinrequestBinder::Close() {
    hide(element());
    ShowOutcome();
}

void PaneljoinrequestBinder::ShowOutcome() {
    if (m_onTheirWay > 0)
        return;
    if (IsActive()) {
        if (std::exchange(m_isOutdated, false))
            ReadAgain();
        return;
    }
    const auto& clan = ClansManager::instance->LastShowedClan;
    if (const int grown = std::exchange(m_grownClan, 0); clan && clan->id == grown)
        ClansManager::instance->ShowClan(grown);
}

void PaneljoinrequestBinder::ReadAgain() {
    const auto use = [this](bool ok, const std::optional<QList<tblClansMembers>>& requests) {
        if (ok) {
            Rows().Set(requests.value_or(QList<tblClansMembers>()));
            hasMore = !Data().isEmpty();
        }
        return ok;
    };
    MorvaneService::instance->GetJoinRequests(Data().first().clanID, -1, Reading(use));
}

void PaneljoinrequestBinder::LoadNextPage() {
    const auto use = [this](bool ok, const std::optional<QList<tblClansMembers>>& requests) {
        if (ok)
            hasMore = requests && loadNextPaging(*requests);
        return ok;
    };
    MorvaneService::instance->GetJoinRequests(Data().first().clanID, LastKey(), Continuing(use));
}

void PaneljoinrequestBinder::DrawRow(QQuickItem* row, int index) {
    const tblClansMembers& request = Data()[index];
    componentOf<ItemRequestClan>(row)->Bind(request, m_answers.value(request.Id));
}

} // namespace Dravelin::Clans
