#include "core/Contract.h"
#include "localserver/https/Replies.h"
#include "management/ManagementMenus.h"
#include "services/hub/AccountContext.h"
#include "tests/support/walk/ClientWalk.h"
#include "ui/lists/PagedLoad.h"
#include "ui/lists/RecordRows.h"

// A feature whose page lists what the backend sends, whole and no longer than it must be, to be copied. In the client
// each part lies in the files that the comment over it names. The scenes beside this lie beside the controller there;
// they import Dravelin.App in place of Dravelin.Example, and the page's path is App/menu/news/NewsPage.

namespace Dravelin::News {
namespace {

// protocol/records/News.h: what the backend answers. The local service needs it, too.

constexpr int PageSize = 20;

struct NewsItem {
    int id = 0;
    QString title;
    RECORD(id | AtLeast(1), title)
};

// app/menu/news/NewsClient.h: who asks the backend.

class NewsClient {
public:
    explicit NewsClient(const UserBackend& backend) : m_backend(backend) {}

    /// Newest first; -1 asks for the first page.
    Task<ApiResult<QList<NewsItem>>> Page(int lastId, CancellationToken ct) const {
        return m_backend.Read(QString("news?lastId=%1").arg(lastId), ct,
                              [](const QString& answer) { return Contract().Read<QList<NewsItem>>(answer); });
    }

private:
    UserBackend m_backend;
};

using NewsContext = ClientContext<NewsClient, EndpointId::Main>;

// app/menu/news/NewsList.h and .cpp: the controller of the page.

class NewsList : public Component {
    Q_OBJECT
    Q_PROPERTY(QAbstractItemModel* news READ News CONSTANT)
    Q_PROPERTY(Dravelin::PagedLoad* pages READ Pages CONSTANT)

public:
    QAbstractItemModel* News() { return &m_news; }
    PagedLoad* Pages() { return &m_pages; }

protected:
    void OnShown() override { m_pages.Refresh(); }

private:
    Task<> Load(PagedLoad::Part part);

    RecordRows<NewsItem, &NewsItem::id> m_news;
    PagesAfter<int> m_pages{this, [this](auto part) { return Load(part); }};
};

QML_COMPONENT(NewsList)

Task<> NewsList::Load(PagedLoad::Part part) {
    constexpr auto failed = "خبرها دریافت نشد.";
    const auto account = NewsContext::ReadCurrent();
    if (!account)
        co_return m_pages.Fail(failed);
    const auto load = m_pages.Begin(part, account->Ended());
    if (part == PagedLoad::First)
        m_news.Set({});
    const auto page = co_await load(account->Client.Page(m_pages.NextCursor().value_or(-1), load.Token()));
    if (page.IsFailure())
        co_return m_pages.Fail(failed);
    m_news.Append(page.Value());
    const bool isFull = page.Value().size() == PageSize;
    m_pages.Continue(isFull ? std::optional(page.Value().last().id) : std::nullopt);
}

// localserver/news/NewsService.h and .cpp, in the namespace Dravelin::Local: the local backend's part. Its
// CMakeLists.txt is `dravelin_library(NAME local_news USES local_service)`, and LocalServers.cpp has its header and
// `Add<NewsService>()`.

class NewsService : public QObject {
public:
    explicit NewsService(Local::Services& services) {
        for (int id = 30; id >= 1; --id)
            m_news.append({id, QString("خبر %1").arg(id)});
        // The account that asks, which here makes no difference.
        services.Serve("GET", "news", [this](Local::Account&, const Local::Request& request) {
            const auto lastId = request.Number("lastId");
            return Local::RecordReply(Local::PageAfter(m_news, &NewsItem::id, lastId, PageSize));
        });
    }

private:
    QList<NewsItem> m_news;
};

// tests/app/menu/NewsTest.cpp

TEST_F(ClientWalk, TheNewsComePageByPage) {
    LaunchToMainPage();
    // A real feature's test leaves these out: LocalServers.cpp makes the service, and AccountPages.qml the scene.
    const NewsService service(*servers);
    const QQuickItem* other = Find<RoomManagementClient::ManagementMenus>()->element();
    instantiate("Example/NewsFeature", other->parentItem(), {{"places", valueOf(other, "places")}});

    Tap("profile");
    Tap("news");
    Reach("خبر 30");
    Look("example-news");
    Tap("more");
    Reach("خبر 10");
}

} // namespace
} // namespace Dravelin::News

#include "NewsTest.moc"
