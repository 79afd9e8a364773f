#pragma once

#include "clans/members/PanelClanMemberBinder.h"
#include "clans/pages/ClansManager.h"
#include "clans/window/ClanFeaturesController.h"
#include "ui/floating/AiAgentClanAction.h"

namespace Dravelin::Clans {

/// Joins the clan's page with the newer window: the page draws what the window reads, and the window does what the
/// player chooses there.
class ConnectedClanPage : public Component, public IClanWindow {
    Q_OBJECT
    REFERENCE(Dravelin::Clans::ClansManager, manager)
    REFERENCE(Dravelin::Clans::PanelClanMemberBinder, members)
    REFERENCE(Dravelin::Clans::ClanFeaturesController, window)

public:
    void OpenClan(int clanId) { Forget(OpenClanAsync(clanId)); }

    Task<> OpenClanAsync(int clanId) override;
    qint64 Generation() const override { return window->ViewGeneration(); }
    bool IsShowing(int clanId) const override { return window->IsActive() && window->ClanId() == clanId; }
    void ShowChatRooms() override { emit boardAsked(); }

    void SelectMember(const tblClansMembers& member) { window->actions->SelectMember(member); }
    Task<> ChangeMembership(tblClansMembers member, std::optional<int> rank) {
        return window->actions->ChangeMembership(std::move(member), rank);
    }

signals:
    void boardAsked();

protected:
    void OnCreated() override;
};

} // namespace Dravelin::Clans
