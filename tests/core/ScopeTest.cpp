#include "core/Scope.h"
#include "tests/support/core/CoreTest.h"

namespace Dravelin {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

/// Waits in the ways that the header shows, and notes how that goes.
class Page : public ScopeOwner {
public:
    explicit Page(QStringList& heard) : m_heard(heard) { AdmitLoads(); }

    Task<> LoadAsync(CancellationToken ended, Completion<QString> answer) {
        co_await WaitAsync(m_load.Begin(ended), answer);
    }
    Task<> ChangeAsync(CancellationToken ended, Completion<QString> answer) {
        co_await WaitAsync(Scope(this, ended), answer);
    }

    using ScopeOwner::AdmitLoads;
    using ScopeOwner::EndLoads;

private:
    Task<> WaitAsync(Scope scope, Completion<QString> answer) {
        m_heard += "sent";
        const auto reset = scope.AtEnd([this] { m_heard += "reset"; });
        m_heard += co_await scope([](Completion<QString> from) -> Task<QString> { co_return co_await from; }(answer));
    }

    QStringList& m_heard;
    LoadScope m_load{this};
};

struct Scopes : CoreTest {
    void Load() { Forget(page->LoadAsync(session.Token(), answer)); }
    void Change() { Forget(page->ChangeAsync(session.Token(), answer)); }
    void Hide() { page->EndLoads(); }
    void Destroy() { page.reset(); }
    void Answer() { answer.TrySet("answer"); }
    void EndSessionElsewhere() {
        std::jthread([this] { session.Cancel(); }).join();
        EXPECT_TRUE(WaitFor([this] { return heard.size() > 1; }));
    }

    /// What the page has noted since the last call, once everything has come to rest.
    QStringList Heard() {
        Advance(0.2);
        return std::exchange(heard, {});
    }

    QStringList heard;
    CancellationSource session;
    Completion<QString> answer;
    std::optional<Page> page{std::in_place, heard};
};

TEST_F(Scopes, AnAnswerCountsOnlyWhileItIsWanted) {
    struct {
        const char* name;
        std::vector<void (Scopes::*)()> events;
        QStringList heard;
    } const cases[] = {
        {"a load", {&Scopes::Load, &Scopes::Answer}, {"sent", "answer", "reset"}},
        {"a load of a hidden page", {&Scopes::Load, &Scopes::Hide, &Scopes::Answer}, {"sent", "reset"}},
        {"a load of a destroyed page", {&Scopes::Load, &Scopes::Destroy, &Scopes::Answer}, {"sent"}},
        {"a load that began anew",
         {&Scopes::Load, &Scopes::Load, &Scopes::Answer},
         {"sent", "sent", "answer", "reset"}},
        {"a load of an ended session",
         {&Scopes::Load, &Scopes::EndSessionElsewhere, &Scopes::Answer},
         {"sent", "reset"}},
        {"a change by a hidden page", {&Scopes::Change, &Scopes::Hide, &Scopes::Answer}, {"sent", "answer", "reset"}},
        {"a change by a destroyed page", {&Scopes::Change, &Scopes::Destroy, &Scopes::Answer}, {"sent"}},
        {"a change in an ended session",
         {&Scopes::Change, &Scopes::EndSessionElsewhere, &Scopes::Answer},
         {"sent", "reset"}},
        {"an answer on its way as the page goes", {&Scopes::Change, &Scopes::Answer, &Scopes::Destroy}, {"sent"}},
        {"an answer on its way as the load ends", {&Scopes::Load, &Scopes::Answer, &Scopes::Hide}, {"sent", "reset"}},
    };
    for (const auto& each : cases) {
        session = {};
        answer = {};
        page.emplace(heard);
        for (const auto& event : each.events)
            (this->*event)();
        EXPECT_EQ(Heard(), each.heard) << each.name;
    }
}

TEST_F(Scopes, NothingIsSentForAScopeThatIsOverFromTheStart) {
    Load();
    session.Cancel();
    Load();
    Change();
    Answer();
    EXPECT_THAT(Heard(), ElementsAre("sent", "reset"));

    session = {};
    Hide();
    Load();
    EXPECT_THAT(Heard(), IsEmpty());
    page->AdmitLoads();
    Load();
    Answer();
    EXPECT_THAT(Heard(), ElementsAre("sent", "answer", "reset"));
}

} // namespace
} // namespace Dravelin
