#include "app/menu/board/MessageBoardManager.h"

#include "api/Download.h"
#include "assets/content/Asset.h"
#include "settings/Dal.h"
#include "settings/GameState.h"
#include "ui/Browser.h"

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
    LoadBoard(unseen - Messages().begin());
}

void MessageBoardManager::LoadBoard(qsizetype place) {
    m_download.Stop();
    hide(btnExit);
    hide(img);
    if (place >= Messages().size() || Messages()[place].IDmsg == NoMessage) {
        hide(element());
        return;
    }
    const Message& message = Messages()[place];
    m_place = place;
    CurentId = message.IDmsg;
    m_download = StartRoutine(DownloadImage(message.msg, message.link));
}

void MessageBoardManager::CloseBoard() {
    const auto isAbove = [this](const Message& message) { return message.IDmsg > CurentId; };
    LoadBoard(std::ranges::any_of(Messages(), isAbove) ? m_place + 1 : Messages().size());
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
    onClick(btnView, this, [link] { OpenInBrowser(QUrl(link)); });
    setShown(btnView, !link.isEmpty());
    show(btnExit);
    hide(loader);
    try {
        setPicture(img, picture.Result());
        show(img);
        Dal::SetLastMessageBoardIndex(std::max(CurentId, Dal::GetLastMessageBoardIndex()));
    } catch (const std::exception& error) {
        Log::Error("MessageBoard", QString("%1 cannot be shown: %2").arg(AddressForLog(MediaUrl), error.what()));
        show(txtError);
    }
}

} // namespace Dravelin
