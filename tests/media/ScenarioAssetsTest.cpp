#include "localserver/scenarios/book/ScenarioBook.h"
#include "media/pictures/Placeholders.h"
#include "media/scenarios/ScenarioAssetCatalog.h"
#include "tests/support/assets/SampleArt.h"

#include <gtest/gtest.h>

namespace Dravelin::NewScenariosClient {
namespace {

TEST(ScenarioAssets, UnknownNumbersGetTheDefaultsAndRolesOnlyTheirOwnPicture) {
    SampleArt art;
    art.Put("scenarios/ability/0.png", FlatPng(Qt::gray));
    art.Put("scenarios/ability/7.png", FlatPng(Qt::red));
    art.Put("scenarios/scenario-image/12.png", FlatPng(Qt::green));
    art.Put("scenarios/modern-role/12/0.png", FlatPng(Qt::blue));
    art.Put("scenarios/modern-role/13/0.png", FlatPng(Qt::cyan));
    art.Put("scenarios/modern-role/7/0.png", FlatPng(Qt::black));
    ScenarioAssetCatalog catalog(art.Folder());
    const auto colour = [](const QImage& picture) { return picture.isNull() ? QColor() : picture.pixelColor(0, 0); };

    EXPECT_EQ(colour(catalog.GetAbilityImage(7)), QColor(Qt::red));
    for (const int id : {0, -5, 8, INT_MAX})
        EXPECT_EQ(colour(catalog.GetAbilityImage(id)), QColor(Qt::gray)) << id;
    EXPECT_EQ(colour(catalog.GetScenarioImage(12)), QColor(Qt::green));
    EXPECT_EQ(catalog.GetScenarioImage(99), Placeholders::Scenario());
    EXPECT_EQ(colour(catalog.TryGetRoleImage(12, 0)), QColor(Qt::blue));
    EXPECT_EQ(colour(catalog.TryGetRoleImage(13, 0)), QColor(Qt::cyan));
    EXPECT_EQ(colour(catalog.TryGetRoleImage(12, 0)), QColor(Qt::blue));
    EXPECT_TRUE(catalog.TryGetRoleImage(12, 1).isNull());
    EXPECT_TRUE(catalog.TryGetRoleImage(7, 0).isNull());
}

TEST(ScenarioAssets, EveryScenarioOfTheLocalServersAndEachOfItsRolesHasAPictureOfItsOwn) {
    ScenarioAssetCatalog& catalog = *ScenarioAssetCatalog::Instance();
    QList<QImage> seen{Placeholders::Scenario()};
    const auto expectNew = [&](const QImage& picture, const QString& name) {
        EXPECT_FALSE(picture.isNull() || seen.contains(picture)) << name.toStdString();
        seen.append(picture);
    };
    for (int id = GameMode::FirstNewer; id <= GameMode::LastNewer; ++id) {
        const auto& scenario = Local::ScenarioBook::Of(id);
        expectNew(catalog.GetScenarioImage(scenario.ImageId), scenario.DisplayName);
        for (const InteractionRoleDescriptor& role : *scenario.Roles)
            expectNew(catalog.TryGetRoleImage(id, role.Id), scenario.DisplayName + ": " + role.Name);
    }
}

TEST(ScenarioAssets, LinesAreFoundByNumberInTheThreeVoicesAndNoNameLeavesTheirFolder) {
    const ScenarioAssetCatalog* catalog = ScenarioAssetCatalog::Instance();
    ASSERT_TRUE(catalog);
    for (const int narrator : {0, 1, 2})
        EXPECT_GT(catalog->TryGetVoice(narrator, "440").Length(), 0.5) << narrator;
    EXPECT_NE(catalog->TryGetVoice(0, "440"), catalog->TryGetVoice(1, "440"));

    EXPECT_FALSE(catalog->TryGetVoice(3, "440"));
    EXPECT_FALSE(catalog->TryGetVoice(-1, "440"));
    for (const char* id : {"", "999", "+440", "../0/440", "../../narrator/0/30", "۴۴۰", "0000000000000000000000440"})
        EXPECT_FALSE(catalog->TryGetVoice(1, id)) << id;
}

} // namespace
} // namespace Dravelin::NewScenariosClient
