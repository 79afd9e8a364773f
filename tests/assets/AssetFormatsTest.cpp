#include "assets/catalog/AssetCatalog.h"
#include "assets/catalog/AssetCatalogRegistry.h"
#include "tests/support/SceneTest.h"
#include "tests/support/assets/ErrorText.h"
#include "tests/support/assets/SampleArt.h"

#include <QBuffer>

namespace Dravelin {
namespace {

TEST(AssetFormats, ACatalogueWhoseHashCouldNameAPathOrWhoseSizesAreAbsurdIsRefused) {
    const QString hash(64, 'a');
    const auto parse = [](const QList<AssetFile>& files, int format = AssetFormat) {
        return AssetCatalog::Parse(WriteJson(ToJson(AssetCatalog{format, "v", files})));
    };
    EXPECT_EQ(parse({{"../../a", 1, hash}}).files.size(), 1);

    for (const QList<AssetFile>& files : QList<QList<AssetFile>>{{{"a", 1, "../" + hash.mid(3)}},
                                                                 {{"a", 1, hash + "a"}},
                                                                 {{"a", -1, hash}},
                                                                 {{"a", qint64(1) << 40, hash}},
                                                                 {{"a", 1, hash}, {"a", 2, hash}}})
        EXPECT_THROW(parse(files), AssetDeliveryException);
    EXPECT_THROW(parse({}, 2), AssetDeliveryException);
    EXPECT_THROW(AssetCatalog::Parse("{\"format\":1,\"format\":1}"), AssetDeliveryException);
}

TEST(AssetFormats, AManifestMustAgreeWithItself) {
    const AssetManifest sound{.entries = {{"a", "a.png"}}, .legacySources = {{5, "a"}}};
    EXPECT_EQ(AssetCatalogRegistry(sound).GetLegacySourceKey(5), "a");
    EXPECT_EQ(ErrorText([&] { AssetCatalogRegistry(sound).GetLegacySourceKey(6); }), "Unknown legacy source index: 6");

    for (const auto spoil : std::initializer_list<void (*)(AssetManifest&)>{
             [](AssetManifest& m) { m.entries.push_back({"a", "b.png"}); },
             [](AssetManifest& m) { m.entries.push_back({"b", "b.qml", AssetKind(3)}); },
             [](AssetManifest& m) { m.entries.push_back({"b", "b.qml", AssetKind(-1)}); },
             [](AssetManifest& m) { m.legacySources.append({5, "a"}); },
             [](AssetManifest& m) { m.legacyRoles.append({0, 0, "missing"}); },
             [](AssetManifest& m) { m.stickerPacks.append({1, {"missing"}}); }}) {
        AssetManifest manifest = sound;
        spoil(manifest);
        EXPECT_THROW(AssetCatalogRegistry{manifest}, AssetDeliveryException);
    }
}

TEST(AssetFormats, OnlyPicturesOfSaneSizeAndKnownFormatAreDecoded) {
    EXPECT_EQ(DecodeSprite(FlatPng(Qt::red)).pixelColor(7, 7), QColor(Qt::red));

    QImage strip(5000, 1, QImage::Format_Mono);
    strip.fill(0);
    // Without its pixels: a refusal for its dimensions shows that decoding never began.
    const QByteArray wide = PngOf(strip);
    EXPECT_EQ(ErrorText([&] { DecodeSprite(wide.left(wide.indexOf("IDAT") + 4)); }),
              "The picture's dimensions are not acceptable.");
    for (const QByteArray& content :
         {QByteArray(), QByteArray("<svg width='9' height='9'/>"), FlatPng(Qt::red).left(20)})
        EXPECT_THROW(DecodeSprite(content), AssetDeliveryException);
    EXPECT_THROW(DecodeAsset(AssetKind::VideoClip, "#EXTM3U\nhttp://elsewhere", "path"), AssetDeliveryException);
}

TEST(AssetFormats, WhatWouldTakeLongerThanItsPixelsIsLeftOutOrRefused) {
    QImage withText(8, 8, QImage::Format_RGB32);
    withText.setText("note", QString(10'000, 'a'));
    EXPECT_EQ(DecodeSprite(PngOf(withText)).text(), "");

    QByteArray jpeg;
    QBuffer buffer(&jpeg);
    withText.save(&buffer, "jpeg");
    EXPECT_EQ(DecodeSprite(jpeg).size(), QSize(8, 8));
    const QByteArray pass = jpeg.mid(jpeg.lastIndexOf("\xff\xda")).chopped(2);
    EXPECT_EQ(ErrorText([&] { DecodeSprite(jpeg.chopped(2) + pass.repeated(100) + jpeg.last(2)); }),
              "The picture has too many passes.");
}

TEST(AssetFormats, AnEmojiEasesBetweenKeysAndKeepsWhatAKeyLeavesOut) {
    Json emoji = ParseJson(SampleEmoji(2));
    emoji["layers"][0]["keys"] = ParseJson(R"([{"time":0.5,"scale":2},{"time":1.5,"x":1}])");
    const EmojiLayer layer = EmojiAnimation::Parse(WriteJson(emoji)).layers.first();
    EXPECT_EQ(layer.PoseAt(0).x, 0);
    EXPECT_LT(layer.PoseAt(0.75).x, 0.25);
    EXPECT_EQ(layer.PoseAt(1).x, 0.5);
    EXPECT_EQ(layer.PoseAt(9).x, 1);
    EXPECT_EQ(layer.PoseAt(9).scale, 2);

    for (const auto& [place, value] :
         std::initializer_list<std::pair<const char*, Json>>{{"/duration", 0},
                                                             {"/duration", 31},
                                                             {"/layers", Json::array()},
                                                             {"/layers/0/image", "aW1wb3J0IFF0UXVpY2s="},
                                                             {"/layers/0/keys", Json::array()},
                                                             {"/layers/0/keys/1/time", 0.1}}) {
        Json spoilt = emoji;
        spoilt[Json::json_pointer(place)] = value;
        EXPECT_THROW(EmojiAnimation::Parse(WriteJson(spoilt)), AssetDeliveryException) << place;
    }
}

} // namespace
} // namespace Dravelin
