#include "account/CustomizationFilteredCatalog.h"
#include "tests/account/AccountTest.h"

namespace Dravelin {
namespace {

constexpr auto PagesPath = "customization-catalog/items";

/// A shop of frames, numbered from 0, whose legacy source is their own number.
class FilteredCatalogTest : public AccountTest {
public:
    FilteredCatalogTest() {
        Serve(PagesPath, [](int id) {
            return Json{{"price", 10}, {"Category", 1}, {"source", id}, {"isActive", true}, {"idItem", id}};
        });
        Serve("customization-sets", [](int id) { return ToJson(ShopSet{id + 1, "دسته", 3}); });
    }

    void Serve(const QString& path, std::function<Json(int)> row) {
        Https().Route("GET", path, [this, row](const Local::Request& request) {
            const int count = request.Number("count").value();
            const int first = (request.Number("page").value() - 1) * count;
            Json rows = Json::array();
            for (int id = first; id < std::min(first + count, rowCount); ++id)
                rows.push_back(row(id));
            return Local::Response::FromJson(rows);
        });
    }
    ApiResult<FilteredShopPage> Page(int page) { return Await(catalog.GetAsync(session, frames, page)); }

    int rowCount = 400;
    int wrongSource = -1;
    const ShopCatalogQuery frames{1};
    CustomizationFilteredCatalog catalog{
        transport, [this](int source) { return QString("frame/%1").arg(source == wrongSource ? 0 : source); }};
};

TEST(ShopCatalogQuery, BuildsThePathOfAPageAndRefusesWhatTheShopDoesNotKnow) {
    EXPECT_EQ(ShopCatalogQuery(0, 1, 2, {}, ShopPriceSort::Descending).PagePath(3),
              "customization-catalog/items?category=0&gender=1&season=2&page=3&count=32&sort=2");
    EXPECT_EQ(ShopCatalogQuery(4, {}, {}, 9).PagePath(1), "customization-sets/9/items?groupId=4&page=1&count=32");
    EXPECT_THROW(ShopCatalogQuery(8), std::out_of_range);
    EXPECT_THROW(ShopCatalogQuery(0, 1, {}, 9), std::out_of_range);
}

TEST_F(FilteredCatalogTest, LeavesOutWhatIsNeverSoldAndRefusesAWrongPicture) {
    const FilteredShopPage page = Page(6).Value();
    EXPECT_EQ(page.RawCount, 32);
    EXPECT_EQ(page.Items.size(), 26);
    EXPECT_EQ(page.Items.last().Key(), "frame/185");

    wrongSource = 7;
    EXPECT_THAT([&] { std::rethrow_exception(Page(1).Error().Exception); },
                testing::Throws<ShopCatalogMappingException>(testing::Field(&ShopCatalogMappingException::ItemId, 7)));
    EXPECT_EQ(Page(0).Error().Kind, ApiErrorKind::InvalidRequest);
}

TEST_F(FilteredCatalogTest, KeepsTheLastEightPagesOfOneSession) {
    for (const int page : {1, 2, 3, 4, 5, 6, 7, 8, 1, 9, 2})
        Page(page);
    EXPECT_EQ(Https().Requests(PagesPath).size(), 9);
    Page(1);
    EXPECT_EQ(Https().Requests(PagesPath).size(), 10);

    auto late = catalog.GetAsync(session, frames, 10);
    session = Begin(account);
    EXPECT_EQ(Await(std::move(late)).Error().Message, "Catalog session changed.");
    rowCount = 0;
    EXPECT_EQ(Page(1).Value().RawCount, 0);
}

TEST_F(FilteredCatalogTest, APageThatComesAfterTheCatalogueIsGoneEndsAsCancelled) {
    auto shown = std::make_unique<CustomizationFilteredCatalog>(transport, [](int) { return QString(); });
    auto late = shown->GetAsync(session, frames, 1);
    shown.reset();
    EXPECT_EQ(Await(std::move(late)).Error().Kind, ApiErrorKind::Cancelled);
}

TEST_F(FilteredCatalogTest, FindsTheLastPageInFewRequests) {
    for (const auto& [rows, lastPage] : {std::pair{0, 1}, {32, 1}, {33, 2}, {32 * 11, 11}, {32 * 700 + 1, 701}}) {
        rowCount = rows;
        Https().KeepRequests();
        EXPECT_EQ(Await(catalog.FindLastPageAsync(Begin(account), frames)).Value(), lastPage);
        EXPECT_LE(Https().Requests(PagesPath).size(), 20);
    }
    rowCount = 32 * 10'000;
    EXPECT_EQ(Await(catalog.FindLastPageAsync(Begin(account), frames)).Error().Kind, ApiErrorKind::LimitExceeded);
}

TEST_F(FilteredCatalogTest, ReadsAllSetsOnce) {
    rowCount = 96 * 2;
    EXPECT_EQ(Await(catalog.GetSetsAsync(session)).Value().size(), rowCount);
    EXPECT_EQ(Await(catalog.GetSetsAsync(session)).Value().last().Id, rowCount);
    EXPECT_EQ(Https().Requests("customization-sets").size(), 3);
}

} // namespace
} // namespace Dravelin
