#include "tests/support/core/CoreTest.h"
#include "voice/record/RecoderModel.h"

namespace Dravelin {
namespace {

const RecoderModel Sample{
    .roomName = "میز دوستان",
    .recorderUsername = "arash",
    .Tracks = {{"zahra", {.data = {{0, {"first", "second"}}, {2999, {QByteArray(70'000, 'x')}}}, .IdInRoom = 16}},
               {"ali", {.IdInRoom = 2}}}};

TEST(VoiceRecord, ComesBackWithItsTracksInOrder) {
    EXPECT_EQ(RecoderModel::From(Sample.ToBytes()), Sample);
    for (const char* name : {"RecoderModel", "recorderDisplayname", "RecorderTrack", "IdInRoom"})
        EXPECT_TRUE(Sample.ToBytes().contains(name)) << name;
}

TEST(VoiceRecord, WhatIsCutOrOfAnotherClassIsNoRecord) {
    const QByteArray bytes = Sample.ToBytes();
    for (qsizetype length = 0; length < 300; ++length)
        ASSERT_FALSE(RecoderModel::From(bytes.first(length))) << length;
    EXPECT_FALSE(RecoderModel::From(bytes + '\0'));
    EXPECT_FALSE(RecoderModel::From(QByteArray(bytes).replace("RecorderTrack", "RecorderTrick")));
    EXPECT_FALSE(RecoderModel::From(QByteArray(bytes).replace("IdInRoom", "IdInRook")));
}

TEST(VoiceRecord, ALengthWithoutItsBytesTakesNoMemory) {
    // A list of the class's name, and a map whose first name claims to be half an exabyte long.
    const QByteArray start = QByteArray::fromHex("826c") + "RecoderModel" + QByteArray::fromHex("a8");
    EXPECT_FALSE(RecoderModel::From(start + QByteArray::fromHex("7b0800000000000000") + "roomName"));
    EXPECT_FALSE(RecoderModel::From(start + "hroomName" + QByteArray::fromHex("7a7fffffff") + "x"));
    EXPECT_FALSE(RecoderModel::From(QByteArray::fromHex("9bffffffffffffffff")));
}

} // namespace
} // namespace Dravelin
