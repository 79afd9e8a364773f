#include "talk/controller/ClientVoiceNegotiation.h"
#include "talk/controller/SharedVoiceGrants.h"
#include "tests/support/core/CoreTest.h"
#include "voice/wire/SharedVoiceReplies.h"

namespace Dravelin::ClientVoice {
namespace {

using enum ClientVoiceMode;

const VoiceCapabilityReply Shared{1, "SharedPorts", true, true, true, 2, true, "zvoip-frame-v1"};
const VoiceCapabilityReply Older{.version = 1, .mode = "PerStream", .payloadFormat = "zvoip-frame-v1"};

ClientVoiceMode ModeAfter(const QStringList& replies) {
    ClientVoiceNegotiation negotiation;
    for (const QString& reply : replies)
        EXPECT_EQ(negotiation.Observe(reply), negotiation.Mode() != Failed);
    return negotiation.Mode();
}

TEST(ClientVoiceNegotiationTest, TakesOnlyWhatFitsAndKeepsToIt) {
    const QString shared = WriteRecord(Shared);
    const QString older = WriteRecord(Older);
    const auto with = [](VoiceCapabilityReply reply, auto VoiceCapabilityReply::* field, auto value) {
        reply.*field = value;
        return WriteRecord(reply);
    };
    EXPECT_EQ(ModeAfter({shared, shared}), SharedPorts);
    EXPECT_EQ(ModeAfter({older}), PerStream);
    const QList<QStringList> refused{
        {""},
        {"null"},
        {"{"},
        {shared + QString(2048, u' ')},
        {shared, older},
        {"", shared},
        {with(Older, &VoiceCapabilityReply::required, true)},
        {with(Shared, &VoiceCapabilityReply::voiceProtocolVersion, 3)},
        {with(Shared, &VoiceCapabilityReply::microphoneCloseEcho, false)},
        {with(Shared, &VoiceCapabilityReply::version, 2)},
        {with(Shared, &VoiceCapabilityReply::payloadFormat, QString("other"))},
    };
    for (const QStringList& replies : refused)
        EXPECT_EQ(ModeAfter(replies), Failed) << replies.join('\n').toStdString();

    ClientVoiceNegotiation silent;
    silent.AuthenticationSucceeded();
    EXPECT_EQ(silent.Mode(), PerStream);
}

class SharedVoiceGrantsTest : public CoreTest {};

TEST_F(SharedVoiceGrantsTest, WishesWithinASecondBecomeOneRequest) {
    SharedVoiceGrants grants;
    grants.Want(false);
    EXPECT_EQ(grants.TakeDue(), false);
    grants.Want(true);
    grants.Want(false);
    EXPECT_EQ(grants.TakeDue(), std::nullopt);
    Advance(1.01);
    EXPECT_EQ(grants.TakeDue(), true);
    EXPECT_EQ(grants.TakeDue(), std::nullopt);

    Advance(7.9);
    EXPECT_FALSE(grants.TakeOverdue());
    Advance(0.2);
    EXPECT_TRUE(grants.TakeOverdue());
    EXPECT_FALSE(grants.TakeOverdue());
}

TEST_F(SharedVoiceGrantsTest, TheLatest64SessionsAreRemembered) {
    SharedVoiceGrants grants;
    const auto session = [](int id) { return SharedVoiceSession{.sessionId = QString::number(id)}; };
    for (int id = 1; id <= 65; ++id)
        grants.MarkUsed(session(id));
    EXPECT_FALSE(grants.WasUsed(session(1)));
    EXPECT_TRUE(grants.WasUsed(session(2)));
}

} // namespace
} // namespace Dravelin::ClientVoice
