#include "scenarios/client/InteractionJournalModel.h"
#include "tests/protocol/InteractionSamples.h"
#include "tests/support/core/CoreTest.h"

namespace Dravelin::NewScenariosClient {
namespace {

using testing::ElementsAre;

/// A state or page with these entries, and older ones before `before`.
InteractionProjection Journal(QList<qint64> ids, std::optional<qint64> before, bool isPage = false) {
    InteractionProjection state = SampleState();
    state.JournalPageOnly = isPage;
    state.Journal = InteractionJournalPage{.AudienceKey = "all", .BeforeId = before, .HasMore = before.has_value()};
    for (const qint64 id : ids)
        state.Journal->Entries += InteractionJournalEntry{.Id = id};
    return state;
}

TEST(JournalModel, AsksForWhatIsMissingNewestFirst) {
    InteractionJournalModel journal;
    EXPECT_TRUE(journal.Apply(Journal({10, 11}, 10)));
    EXPECT_EQ(journal.BeforeId(), 10);
    EXPECT_FALSE(journal.Apply(Journal({10, 11}, 10)));

    // A state jumps ahead; the hole is narrowed by one page and filled by the next.
    EXPECT_TRUE(journal.Apply(Journal({20, 21}, 20)));
    EXPECT_EQ(journal.BeforeId(), 20);
    EXPECT_TRUE(journal.Apply(Journal({15, 19}, 15, true)));
    EXPECT_EQ(journal.BeforeId(), 15);
    EXPECT_TRUE(journal.Apply(Journal({9, 12}, 9, true)));
    EXPECT_EQ(journal.BeforeId(), 9);
    EXPECT_THAT(journal.Entries().keys(), ElementsAre(9, 10, 11, 12, 15, 19, 20, 21));

    EXPECT_TRUE(journal.Apply(Journal({}, {}, true)));
    EXPECT_FALSE(journal.HasMore());
    EXPECT_EQ(journal.BeforeId(), std::nullopt);
}

TEST(JournalModel, RemembersWhatAStateOnlyAnnounced) {
    InteractionJournalModel journal;
    journal.Apply(Journal({}, 30));
    EXPECT_EQ(journal.BeforeId(), 30);
    journal.Apply(Journal({10}, {}, true));
    EXPECT_EQ(journal.BeforeId(), 30) << "Entries 11 to 29 are missing.";
    journal.Apply(Journal({11, 29}, {}, true));
    EXPECT_FALSE(journal.HasMore());
}

TEST(JournalModel, BeginsAnewWithAnotherGameOrAudience) {
    InteractionJournalModel journal;
    journal.Apply(Journal({1, 2}, {}));
    InteractionProjection other = Journal({3}, {});
    other.Journal->AudienceKey = "deraz";
    EXPECT_TRUE(journal.Apply(other));
    EXPECT_THAT(journal.Entries().keys(), ElementsAre(3));

    other.Journal.reset();
    EXPECT_FALSE(journal.Apply(other));
    other.GameInstanceId = QUuid::createUuid();
    const qint64 revision = journal.Revision();
    EXPECT_TRUE(journal.Apply(other));
    EXPECT_EQ(journal.Revision(), revision + 1);
    EXPECT_TRUE(journal.Entries().isEmpty());
}

} // namespace
} // namespace Dravelin::NewScenariosClient
