#include "engine/scene/GameFonts.h"
#include "core/Files.h"

#include <QGlyphRun>
#include <QRawFont>
#include <QTemporaryDir>
#include <QTextLayout>

#include <fontconfig/fontconfig.h>
#include <gtest/gtest.h>

namespace Dravelin {
namespace {

QString FamilyThatDraws(const QString& text) {
    QTextLayout layout(text, QFont("Noto Sans Arabic UI", 20));
    layout.beginLayout();
    layout.createLine();
    layout.endLayout();
    const QList<QGlyphRun> runs = layout.glyphRuns();
    return runs.isEmpty() ? QString() : runs.first().rawFont().familyName();
}

// A font of the desktop that has them would be found by a search that a stranger can make take seconds.
TEST(GameFontsTest, OnlyTheGamesOwnFontsDrawWhatPlayersWrite) {
    const std::pair<const char*, const char*> cases[] = {
        {"سلام", "Noto Sans Arabic UI"}, {"Ali", "Noto Sans"}, {"😀", "Noto Color Emoji"},
        {"★", "Noto Sans Symbols2"},     {"שלום", "Unifont"},  {"你好", "Unifont"},
    };
    GameFonts::Use();
    for (const auto& [text, family] : cases)
        EXPECT_EQ(FamilyThatDraws(text).toLower(), QString(family).toLower()) << text;
}

TEST(GameFontsTest, WithoutTheGamesOwnTheDesktopsStay) {
    const QTemporaryDir folder;
    const QString file = folder.filePath("fonts.conf");
    ASSERT_TRUE(ReplaceFile(file, "<fontconfig/>"));
    const FcConfig* const before = FcConfigGetCurrent();
    qputenv("FONTCONFIG_FILE", file.toUtf8());
    GameFonts::HideOthers();
    qunsetenv("FONTCONFIG_FILE");
    EXPECT_EQ(FcConfigGetCurrent(), before);
}

} // namespace
} // namespace Dravelin
