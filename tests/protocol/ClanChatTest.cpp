/*
 * Reads and writes clan chat lines, where a code and its fields are parted by carets. Parsing
 * yields a type first, and a message is built from that parse, so a line with a bad field never
 * gets a proper type.
 */
#include "protocol/clans/MessageBR.h"
#include "tests/support/core/CoreTest.h"

namespace Dravelin::MessageBR {
namespace {

using enum MessageType;

MessageType TypeOf(QStringView text) {
    return Grammar().Parse(text, Sender::Server).type;
}

TEST(ClanChat, KnowsItsCodesByTheLetter) {
    EXPECT_EQ(TypeOf(u"~*!%cnn^"), ConnectedToServer);
    EXPECT_EQ(TypeOf(u"~*!%are^1^0"), authenticationResualt);
    // Refused in turn: wrong case, incomplete prefix, too few fields, a letter where a number
    // belongs, nothing at all.
    for (const QStringView unknown : {u"~*!%CNN^", u"~*!cnn^", u"~*!%del^1", u"~*!%msg^a^x^1^1^1^x^x", u""})
        EXPECT_EQ(TypeOf(unknown), Unknown) << unknown.toString().toStdString();
}

TEST(ClanChat, AMessageIsAllThatFollowsItsDate) {
    const auto read = [](QStringView text) { return ReadMessage(Grammar().Parse(text, Sender::Server)); };
    const ClanMessage message = read(u"~*!%msg^3^Sara^-1^12^77^2026-01-02T03:04:05Z^a^^b^");
    EXPECT_EQ(message.Message, "a^^b^");
    EXPECT_EQ(message.MessageDate.toUTC().time(), QTime(3, 4, 5));
    EXPECT_EQ(message.UserID, -1);
    EXPECT_EQ(WriteMessage(message), "~*!%msg^3^Sara^-1^12^77^2026-01-02T03:04:05.000Z^a^^b^");
    // An unreadable date costs only the date.
    const ClanMessage undated = read(u"~*!%msg^3^Sara^5^12^77^yesterday^hello");
    EXPECT_EQ(undated.Message, "hello");
    EXPECT_FALSE(undated.MessageDate.isValid());
}

} // namespace
} // namespace Dravelin::MessageBR
