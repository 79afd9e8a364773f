#include "competitions/lobby/RequestChannel.h"

#include "protocol/messages/Message.h"

namespace Dravelin::Competitions {

namespace {

Task<> FailAfter(double seconds, Completion<LobbyReply> reply, CancellationToken answered) {
    co_await Delay(seconds, answered);
    reply.TryFail(std::make_exception_ptr(std::runtime_error("Pending")));
}

} // namespace

Task<LobbyReply> RequestChannel::Send(std::shared_ptr<Waiting> waiting, qsizetype most, Call call,
                                      CancellationToken ct) {
    if (!call.link || !call.link->isAuthenticated || !call.account || !call.account->IsCurrent())
        throw std::runtime_error("NotConnected");
    const LobbyRequest& sent = call.request;
    const bool isRepeated =
        std::ranges::any_of(*waiting, [&](const auto& other) { return other->id == sent.RequestId; });
    if (isRepeated || waiting->size() >= most)
        throw std::runtime_error("Busy");

    const auto request = std::make_shared<const Request>(sent.RequestId, sent.Operation, call.link, *call.account,
                                                         Completion<LobbyReply>());
    waiting->append(request);
    const auto end = qScopeGuard([=] { waiting->removeOne(request); });
    call.link->SendAsyncFrame(Message::Create(MessageType::PublicLobbyRequest, LobbyWire::Encode(sent)));

    const CancellationSource answered;
    const auto stopClock = qScopeGuard([&] { answered.Cancel(); });
    Forget(FailAfter(call.seconds, request->reply, answered.Token()));
    const LobbyReply reply = co_await WaitOrCancel(request->reply, ct);
    if (!request->IsCurrent())
        throw std::runtime_error("SessionChanged");
    co_return reply;
}

bool RequestChannel::Receive(const GameServerLink& link, const LobbyReply& reply) const {
    const auto found = std::ranges::find(*m_waiting, reply.RequestId, [](const auto& request) { return request->id; });
    if (found == m_waiting->end())
        return false;
    const Request& request = **found;
    if (request.link == &link && request.operation == reply.Operation && request.IsCurrent())
        request.reply.TrySet(reply);
    return true;
}

void RequestChannel::Cancel() const {
    for (const auto& request : std::exchange(*m_waiting, {}))
        request->reply.TryCancel();
}

} // namespace Dravelin::Competitions
