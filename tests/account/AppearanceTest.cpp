#include "account/Appearance.h"

#include "tests/support/SceneTest.h"

namespace Dravelin {
namespace {

using enum AppearanceSelectionState;

std::shared_ptr<OwnedItems> Owning(std::initializer_list<MemoryCustomizationItem> list) {
    auto items = std::make_shared<OwnedItems>();
    for (const MemoryCustomizationItem& item : list)
        items->Add(item);
    return items;
}

TEST(Appearance, IsTheOneActiveItemOfEachGroup) {
    const MemoryOwnershipView view(Owning({{0, 5, true}, {0, 6, false}, {1, 2, true}, {2, 0, true}}));
    const auto selection = RoomAppearanceSelection::Resolve(view, 6);
    EXPECT_TRUE(selection.IsReady());
    EXPECT_EQ(selection.Profile.AvatarKey(), "avatar/5");
    EXPECT_EQ(selection.Profile.FrameKey(), "frame/2");
    EXPECT_EQ(selection.TombstoneId, 0);
}

TEST(Appearance, AnAssignedAvatarWinsAndTheRestSaysWhyItIsUnknown) {
    const auto items = Owning({{0, 5, true}, {1, 2, true}, {1, 3, true}, {2, 0, false}});
    const MemoryOwnershipView view(items);
    const auto selection = RoomAppearanceSelection::Resolve(view, -300);
    EXPECT_FALSE(selection.IsReady());
    EXPECT_EQ(selection.Profile.AvatarKey(), "avatar/-300");
    EXPECT_TRUE(selection.Profile.AvatarIsManualAssignment);
    EXPECT_EQ(selection.Profile.FrameState, Ambiguous);
    EXPECT_EQ(selection.TombstoneState, Missing);

    items->Revoke();
    AppearanceSelectionState state = Ready;
    EXPECT_EQ(SelfProfileAppearanceResolver::SelectActive(view, 0, state), std::nullopt);
    EXPECT_EQ(state, Incomplete);
    EXPECT_THROW(SelfProfileAppearanceResolver::Resolve(view, 0), std::logic_error);
}

TEST(OwnershipView, WritesTheOlderShopsListOnlyWhileItKnowsAll) {
    MemoryOwnershipView view(Owning({{3, 9, true}, {3, 9, false}}));
    EXPECT_EQ(view.ToLegacyJson(), R"([{"idGroup":3,"idItem":9,"isBuy":true,"isActive":true}])");
    view.Dispose();
    EXPECT_THROW(view.ToLegacyJson(), std::logic_error);
}

} // namespace
} // namespace Dravelin
