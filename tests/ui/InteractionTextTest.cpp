#include "ui/text/InteractionText.h"
#include "tests/support/MarkupRules.h"
#include "tests/support/SceneTest.h"
#include "ui/text/InteractionLabel.h"
#include "ui/text/TextChunks.h"

#include <random>

namespace Dravelin {
namespace {

using Text = InteractionText;

TEST(InteractionTextTest, RewritesOrRemovesTags) {
    const QString longest = 'a' + QString(127, 'x');
    const struct {
        QString input, rich, plain;
    } cases[] = {
        {"<b>x</b>", "<b>x</b>", "x"},
        {"<B>x", "<b>x</b>", "x"},
        {">b<x", "<b>x</b>", "x"},
        {"a<color=red>b</color>c", "a<color=#FF0000>b</color>c", "abc"},
        {"<color=\"#ff00aa\">x", "<color=#FF00AA>x</color>", "x"},
        {"<color='Red'>x", "<color=#FF0000>x</color>", "x"},
        {"<color=#12345>x<color>y<b=1>z", "xyz", "xyz"},
        {"<size=100>x", "<size=64>x</size>", "x"},
        {"<size=3>x", "<size=12>x</size>", "x"},
        {"<size=' +20 '>x", "<size=20>x</size>", "x"},
        {"<size=1.5>x<size=4294967296>y", "xy", "xy"},
        {"<b><i>x</b>y</i>", "<b><i>x</i></b>y", "xy"},
        {"<b>x<u>y</u>", "<b>x</b>y", "xy"},
        {"a</b>c", "ac", "ac"},
        {"<b >x", "<b >x", "<b >x"},
        {"< b>x", "< b>x", "< b>x"},
        {"x<3", "x<3", "x<3"},
        {"<b\nc>", "<b\nc>", "<b\nc>"},
        {'<' + longest + '>', "", ""},
        {'<' + longest + "x>", '<' + longest + "x>", '<' + longest + "x>"},
        {QString("<b>").repeated(17) + 'x', QString("<b>").repeated(16) + QString("</b>").repeated(16) + 'x', "x"},
        {"ك\u200Cي", "ک ی", "ک ی"},
        {"آ\u202E\u2066\u200B\u0007ر\n\u2069\u2060ش", "آر\nش", "آر\nش"},
        {"آرش \uE8E8", "آرش ", "آرش "},
        {"<<u>size=500>x", "‹size=500>x", "‹size=500>x"},
        {"<a<<u>b>", "‹a‹b>", "‹a‹b>"},
        {"<b>1>img", "<b>1›img</b>", "1>img"},
    };
    for (const auto& [input, rich, plain] : cases) {
        EXPECT_EQ(Text::Format(input, true), rich);
        EXPECT_EQ(Text::Plain(input), plain);
    }
}

TEST(InteractionTextTest, CutsLongInputBetweenWholeCharacters) {
    EXPECT_EQ(Text::Normalize(QString(20000, 'x')).size(), 16384);
    EXPECT_EQ(Text::Normalize(QString(16383, 'x') + "😀").size(), 16383);
}

TEST(InteractionTextTest, GivesUpMarkupThatWouldPartJoinedLetters) {
    const struct {
        QString input;
        bool richName, richForUi;
    } cases[] = {
        {"سل<b>ام</b>", false, true},      {"س<b>\u064E</b>", false, true}, {"سلام <b>دوست</b>", true, true},
        {"ab<b>c</b> دوست", false, false}, {"ab<b>c</b>", true, true},      {"ab<b>دوست</b>", true, true},
    };
    for (const auto& [input, richName, richForUi] : cases) {
        EXPECT_EQ(Text::RichName(input), richName ? input : Text::Plain(input));
        EXPECT_EQ(Text::RichNameForUiText(input), richForUi ? input : Text::Plain(input));
    }
}

TEST(InteractionTextTest, ALatinNameDoesNotTurnAPersianLineAround) {
    EXPECT_EQ(Text::FromRight("Ali به Sara شلیک کرد!\nSara"), "\u200FAli به Sara شلیک کرد!\n\u200FSara");
    EXPECT_EQ(Text::FromRight("نوبت Ali است."), "نوبت Ali است.");
    EXPECT_EQ(Text::FromRight("۰۹۱۲ ۳۴۵"), "۰۹۱۲ ۳۴۵");
    EXPECT_EQ(Text::FromRight("۵؟"), "۵؟");
    EXPECT_EQ(Text::Plain(Text::FromRight("شماره:\n0912 345")), "شماره:\n\u200F\u200E0912 345\u200F");
    EXPECT_EQ(Text::FromRight("Ali\nSara به Ali شلیک کرد!"), "\u200FAli\n\u200FSara به Ali شلیک کرد!");
}

TEST(InteractionTextTest, NoInputYieldsAnotherTag) {
    const QStringList pieces{"<",
                             ">",
                             "<",
                             ">",
                             "/",
                             "b",
                             "i",
                             "u",
                             "<u>",
                             "<b>",
                             "</b>",
                             "</i>",
                             "size=500",
                             "color=red",
                             "<size=9>",
                             "img src=x",
                             " ",
                             "\n",
                             "=",
                             "\"",
                             "&lt;",
                             "س",
                             "\u200C",
                             "#AABBCCDD",
                             "color",
                             "😀",
                             QString(QChar(0xD83D)),
                             QString(QChar(0)),
                             QString(60, 'a')};
    std::mt19937 random(1);
    for (int round = 0; round < 50'000; ++round) {
        QString input;
        for (auto count = random() % 24; count > 0; --count)
            input += pieces[random() % pieces.size()];

        ASSERT_TRUE(MarkupRules::HoldFor(input)) << input.toStdString();
    }
}

TEST(InteractionTextTest, NoColourOrSizeMakesANameUnreadable) {
    const auto shown = [](const QString& name) { return Text::ToStyledText(Text::RichName(name), true); };
    EXPECT_EQ(shown("<color=red>x"), R"(<font color="#FF0000">x</font>)");
    EXPECT_EQ(shown("<color=black>x"), R"(<font color="#808080">x</font>)");
    EXPECT_EQ(shown("<color=navy>x"), R"(<font color="#7070F0">x</font>)");
    EXPECT_EQ(shown("<color=#FFFFFF00>x"), R"(<font color="#FFFFFF">x</font>)");
    EXPECT_EQ(shown(">size=64<x"), R"(<font size="3">x</font>)");
}

using InteractionLabelTest = SceneTest;

// A label that tried to load the missing picture would warn, which fails the test.
TEST_F(InteractionLabelTest, NoTextMakesALabelLoadAPicture) {
    QQuickItem* label = Load("Text { id: label; textFormat: Text.PlainText }");
    auto* writer = addComponent<InteractionLabel>(label);
    writer->Styled = label;

    writer->SetText("<img src='missing.png' >");
    EXPECT_EQ(textOf(label), "<img src='missing.png' >");
    writer->SetRichText("<color=#AABBCC80>a</color> <img src='missing.png' >");
    Frames();
    EXPECT_EQ(textOf(label), "<font color=\"#AABBCC\">a</font> &lt;img src='missing.png' &gt;");
}

TEST_F(InteractionLabelTest, ALabelHoldsLittleMoreThanItCanShow) {
    // Qt 6.11 says so of a font without Latin letters when the first text of all is an emoji.
    ExpectQtWarning("minimum bearings");
    for (const auto& [settings, length] : {std::pair("", 60), {"wrapMode: Text.Wrap", 360}}) {
        QQuickItem* label = Load(QString("import QtQuick; import Dravelin.Ui; RichLabel { %1 }").arg(settings));
        setValue(label, "source", QString("😀").repeated(8'000));
        EXPECT_EQ(textOf(label).size(), length + 1);
    }
}

TEST_F(InteractionLabelTest, OnlyASentenceMayChangeItsSize) {
    for (const auto& [isSentence, size] : {std::pair("false", 3), {"true", 6}}) {
        const QQuickItem* label =
            Load(QString("import Dravelin.Ui; RichLabel { isSentence: %1; source: '<size=64>x' }").arg(isSentence));
        EXPECT_EQ(textOf(label), QString("<font size=\"%1\">x</font>").arg(size));
    }
}

TEST_F(InteractionLabelTest, ASentenceKeepsItsHalfSpacesAndReadsFromTheRightAlsoAfterALatinName) {
    const QQuickItem* label =
        Load("import Dravelin.Ui; RichLabel { isSentence: true; source: 'Kaveh <b>می‌خوابد</b>.' }");
    EXPECT_EQ(textOf(label), "\u200FKaveh <b>می‌خوابد</b>.");
}

TEST(TextChunksTest, LongTextsAreCutBetweenLinesOrWords) {
    const auto lengths = [](const QString& text) {
        QList<qsizetype> all;
        for (const QString& chunk : TextChunks(text))
            all.append(chunk.size());
        return all;
    };
    const auto with = [](QString text, qsizetype at, const QString& put) { return text.replace(at, put.size(), put); };
    const QString unbroken(2000, 'x');
    EXPECT_EQ(lengths(""), QList<qsizetype>{0});
    EXPECT_EQ(lengths(unbroken.first(1800)), QList<qsizetype>{1800});
    EXPECT_EQ(lengths(unbroken), (QList<qsizetype>{1800, 200}));
    EXPECT_EQ(lengths(with(unbroken, 950, " ")), (QList<qsizetype>{951, 1049}));
    EXPECT_EQ(lengths(with(unbroken, 800, " ")), (QList<qsizetype>{1800, 200}));
    // The line's end goes: the next label begins a line by itself.
    EXPECT_EQ(lengths(with(with(unbroken, 950, "\n"), 1700, " ")), (QList<qsizetype>{950, 1049}));
    EXPECT_EQ(lengths(with(unbroken, 1799, "🙂")), (QList<qsizetype>{1799, 201}));
    EXPECT_EQ(lengths(QString("🙂").repeated(400)), (QList<qsizetype>{360, 360, 80}));
}

TEST(TextChunksTest, ACutLeavesEveryCharacterWhole) {
    for (const QString character : {"👨‍👩‍👧‍👦", "🇮🇷", "👍🏽", "❤️", "1️⃣", "بِّ", "a\u0302\u0323", "ที่"}) {
        for (const QString& chunk : TextChunks(character.repeated(2000)))
            EXPECT_EQ(chunk.size() % character.size(), 0) << character.toStdString();
    }
}

TEST(TextChunksTest, ACharacterWithoutEndIsCut) {
    for (const QString& text : {QString("👨\u200D").repeated(2000), "a" + QString(5000, QChar(0x0302))}) {
        const QStringList chunks = TextChunks(text);
        EXPECT_EQ(chunks.join(""), text);
        EXPECT_LE(chunks.first().size(), 1800);
    }
}

} // namespace
} // namespace Dravelin
