#include "ui/lists/PagedLoad.h"
#include "tests/support/core/CoreTest.h"

namespace Dravelin {
namespace {

using testing::ElementsAre;

/// A list whose pages the test answers: with where the next one begins, 0 at the end, or -1 for a failure.
class Numbers : public ScopeOwner {
public:
    Numbers() { AdmitLoads(); }
    using ScopeOwner::EndLoads;

    Task<> Load(PagedLoad::Part part) {
        const auto load = pages.Begin(part, session.Token());
        asked.append(pages.NextCursor().value_or(0));
        answer = {};
        const int next = co_await load(answer);
        if (next < 0)
            co_return pages.Fail("failed");
        pages.Continue(next > 0 ? std::optional(next) : std::nullopt);
    }

    CancellationSource session;
    Completion<int> answer;
    QList<int> asked;
    PagesAfter<int> pages{this, [this](auto part) { return Load(part); }};
};

struct PagedLoadTest : CoreTest {
    void Answer(int next) {
        numbers.answer.TrySet(next);
        Advance(0.1);
        EXPECT_FALSE(pages.IsLoading());
    }

    Numbers numbers;
    PagesAfter<int>& pages = numbers.pages;
};

TEST_F(PagedLoadTest, ARetryAsksForWhatHasNotCome) {
    pages.Refresh();
    Answer(5);
    pages.LoadMore();
    Answer(-1);
    pages.LoadMore();
    pages.Retry();
    EXPECT_THAT(std::exchange(numbers.asked, {}), ElementsAre(0, 5, 5));

    Answer(9);
    pages.Fail("What is there has become doubtful.");
    pages.Retry();
    EXPECT_THAT(numbers.asked, ElementsAre(0));
}

TEST_F(PagedLoadTest, NothingLoadsForEver) {
    const std::pair<const char*, Action> ends[] = {{"cleared", [this] { pages.Clear(); }},
                                                   {"ended", [this] { pages.End(); }},
                                                   {"signed out", [this] { numbers.session.Cancel(); }},
                                                   {"hidden", [this] { numbers.EndLoads(); }}};
    for (const auto& [name, end] : ends) {
        SCOPED_TRACE(name);
        numbers.session = {};
        pages.Refresh();
        EXPECT_TRUE(pages.IsLoading());
        end();
        Advance(0.1);
        EXPECT_FALSE(pages.IsLoading());
        Answer(7);
        EXPECT_FALSE(pages.HasMore());
    }
}

TEST_F(PagedLoadTest, ALoadGivesWayToTheNextButNotToOneThatMayNotBegin) {
    pages.Refresh();
    const Completion<int> late = numbers.answer;
    pages.Refresh();
    late.TrySet(3);
    Advance(0.1);
    EXPECT_TRUE(pages.IsLoading());
    Answer(5);

    numbers.session.Cancel();
    pages.Refresh();
    EXPECT_EQ(pages.NextCursor(), 5);
}

} // namespace
} // namespace Dravelin
