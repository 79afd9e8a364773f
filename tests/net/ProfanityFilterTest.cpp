#include "net/chat/ProfanityFilter.h"
#include "core/Files.h"
#include "tests/support/SceneTest.h"

namespace Dravelin {
namespace {

using WordFilter = SceneTest;

TEST_F(WordFilter, FindsAListedWordAnywhereLetterForLetter) {
    const QString path = dataFolder.filePath("words.txt");
    ASSERT_TRUE(ReplaceFile(path, "bad\r\n   \n\n Worse \n"));
    Load(QString("import Dravelin.Net\nItem { ProfanityFilter { listPath: '%1' } }").arg(path));

    QString word;
    EXPECT_TRUE(ProfanityFilter::instance->ContainsProfanity("sinbads", &word));
    EXPECT_EQ(word, "bad");
    EXPECT_TRUE(ProfanityFilter::instance->ContainsProfanity("Worse"));
    EXPECT_FALSE(ProfanityFilter::instance->ContainsProfanity("a worse   one", &word));
    EXPECT_TRUE(word.isNull());
}

TEST_F(WordFilter, WithoutItsListEverythingPasses) {
    Load("import Dravelin.Net\nItem { ProfanityFilter { listPath: '/missing' } }");
    EXPECT_FALSE(ProfanityFilter::instance->ContainsProfanity("idiot"));
    EXPECT_TRUE(Logged("Profanity list file not found: /missing"));
    EXPECT_TRUE(Logged("Profanity list not loaded!"));
}

} // namespace
} // namespace Dravelin
