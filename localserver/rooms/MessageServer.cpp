/*
 * Holds what servers speaking the room protocol share: the greeting, the sign-in, the client
 * profiles and the order in which a message is offered around. Registered handlers come first,
 * then the sign-in or the profile request, and the subclass gets what is left in OnRequest.
 */
#include "localserver/rooms/MessageServer.h"

#include "localserver/rooms/GameServers.h"
#include "protocol/LoginResult.h"
#include "protocol/rooms/LobbyWire.h"

namespace Dravelin::Local {

void MessageServer::Broadcast(const QString& message, const Peer* except) {
    for (Peer* peer : Peers()) {
        // Whoever hasn't signed in yet gets no broadcasts.
        if (peer->account && peer != except)
            peer->Send(message);
    }
}

ClientProfile MessageServer::ProfileOf(const Account& account) {
    const EquippedAppearance worn = account.Appearance();
    return {.Username = account.profile.Username,
            .AvatarId = worn.AvatarId,
            .FrameId = worn.FrameId,
            .TombstoneId = worn.TombstoneId,
            .HandId = worn.HandId,
            .MicrophoneId = worn.MicrophoneId,
            .ClanId = account.profile.ClanId,
            .AdminGiftName = account.profile.AdminGiftName};
}

void MessageServer::SendProfiles(Peer& peer) const {
    if (!peer.wantsProfiles)
        return;
    ClientProfilePacket state = ClientProfilePacket::Of(ClientProfilePacket::State);
    state.Self = ProfileOf(*peer.account);
    state.Members = MemberProfiles();
    peer.Send(Message::Create(MessageType::ClientProfileState, LobbyWire::Encode(state)));
}

void MessageServer::OnOpened(Peer& peer) {
    peer.Send(Message::Create(MessageType::ConnectedToServer));
}

void MessageServer::OnMessage(Peer& peer, const QString& message) {
    const RoomMessage request = Message::Grammar().Parse(message, Sender::Client);
    if (IsTaken(peer, request))
        return;
    if (!peer.account) {
        // Before the sign-in, anything else that no handler took is dropped without an answer.
        if (request.type == MessageType::authentication)
            SignIn(peer, request);
    } else if (request.type == MessageType::ClientProfileState) {
        const auto packet = LobbyWire::Decode<ClientProfilePacket>(request.fields[0]);
        // Decided anew with each request, so a later one with another protocol turns the profiles
        // off again.
        peer.wantsProfiles =
            m_servers.hasClientProfiles && !m_servers.isStrict && packet.Protocol == ClientProfilePacket::KnownProtocol;
        SendProfiles(peer);
    } else {
        OnRequest(peer, request);
    }
}

// Asks the handlers from the latest to the earliest and stops at the first that answers true. One
// that answers false leaves the message to those before it. A handler runs only on its own side of
// the sign-in.
bool MessageServer::IsTaken(Peer& peer, const RoomMessage& request) const {
    return std::any_of(m_handlers.rbegin(), m_handlers.rend(), [&](const HandlerEntry& entry) {
        return entry.type == request.type && entry.afterSignIn == bool(peer.account) && entry.handler(peer, request);
    });
}

void MessageServer::SignIn(Peer& peer, const RoomMessage& login) {
    peer.account = m_servers.Admit(login.Text(0), login.Text(1));
    if (!peer.account) {
        // Admit gives null for a ban too, so the credentials are checked once more to choose the
        // answer.
        const bool isBanned = m_servers.Accounts().Authenticate(login.Text(0), login.Text(1));
        peer.Send(Message::Create(MessageType::authenticationResualt,
                                  int(isBanned ? LoginResult::Refused : LoginResult::Revoked), 0));
        if (!m_servers.isStrict)
            peer.Close();
        return;
    }
    // Goes out before OnSignedIn and the signal, so the client learns of its acceptance ahead of
    // anything they send.
    peer.Send(
        Message::Create(MessageType::authenticationResualt, int(LoginResult::Accepted), peer.account->profile.AccType));
    OnSignedIn(peer);
    emit signedIn(peer);
}

} // namespace Dravelin::Local
