#include "app/menu/board/MessageBoardManager.h"

#include "api/Download.h"
#include "assets/content/Asset.h"
#include "engine/platform/Platform.h"
#include "settings/Dal.h"
#include "settings/GameState.h"

namespace Dravelin {

QML_COMPONENT(MessageBoardManager)

namespace {

using Message = BaseInfo::MessageServer;

constexpr int NoMessage = -1;

const QList<Message>& Messages() {
    return GameState::instance->baseINFO.messages;
}

Task<QImage> FetchPicture(QString address, CancellationToken token) {
    HttpRequest request = DownloadRequest(address);
    // The player cannot close the board meanwhile.
    request.stallTimeout = std::chrono::seconds(10);
    const HttpResponse response = co_await SendHttp(request, token);
    if (!response.IsSuccess())
        throw std::runtime_error(response.error.toStdString());
    co_return co_await RunInBackground([bytes = response.body] { return DecodeSprite(bytes); });
}

} // namespace

void MessageBoardManager::OpenAfter(int lastSeen) {
    const auto unseen =
        std::ranges::find_if(Messages(), [&](const Message& message) { return message.IDmsg > lastSeen; });
    if (unseen == Messages().end())
        return;
    show(element());
    LoadBoard(unseen->IDmsg);
}

void MessageBoardManager::LoadBoard(int id) {
    m_download.Stop();
    hide(btnExit);
    hide(img);
    const auto message = std::ranges::find(Messages(), id, &Message::IDmsg);
    if (id == NoMessage || message == Messages().end()) {
        hide(element());
        return;
    }
    CurentId = id;
    m_download = StartRoutine(DownloadImage(message->msg, message->link));
}

void MessageBoardManager::CloseBoard() {
    const auto current = std::ranges::find(Messages(), CurentId, &Message::IDmsg);
    const bool isLast = CurentId == NoMessage || current == Messages().end() || current + 1 == Messages().end() ||
                        CurentId == std::ranges::max(Messages(), {}, &Message::IDmsg).IDmsg;
    LoadBoard(isLast ? NoMessage : (current + 1)->IDmsg);
}

Routine MessageBoardManager::DownloadImage(QString MediaUrl, QString link) {
    show(loader);
    hide(txtError);
    hide(btnView);

    const CancellationSource cancellation;
    const auto cancelWhenStopped = qScopeGuard([&] { cancellation.Cancel(); });
    const Completion<QImage> picture = Share(FetchPicture(MediaUrl, cancellation.Token()));
    co_await Until([&] { return picture.IsDone(); });

    removeHandlers(btnView);
    onClick(btnView, this, [link] { Platform::Current().outside->Open(QUrl(link)); });
    setShown(btnView, !link.isEmpty());
    show(btnExit);
    hide(loader);
    try {
        setPicture(img, picture.Result());
        show(img);
        Dal::SetLastMessageBoardIndex(std::max(CurentId, Dal::GetLastMessageBoardIndex()));
    } catch (const std::exception& error) {
        Log::Error("MessageBoard", error.what());
        show(txtError);
    }
}

} // namespace Dravelin
