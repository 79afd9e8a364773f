#include "assets/AssetDeliveryService.h"
#include "assets/DevelopmentSettings.h"
#include "assets/EngineAssetDeliveryBackend.h"
#include "assets/catalog/AssetCatalog.h"
#include "core/Files.h"
#include "core/Setting.h"
#include "localserver/assets/AssetHost.h"
#include "tests/support/assets/ErrorText.h"
#include "tests/support/assets/SampleArt.h"
#include "tests/support/local/LocalServersTest.h"

namespace Dravelin {
namespace {

using Local::AssetHost;
using Local::Fault;

class HostedDelivery : public LocalServersTest {
protected:
    HostedDelivery() {
        art.Put("avatar/1.png", avatar);
        art.Put("role/2/8.png", FlatPng(Qt::blue));
        art.Put("room-background/3.png", background);
        servers->Get<Local::AssetHost>().Publish(art.Folder());
    }

    /// As a new start of the client does.
    Task<> Start() {
        service = std::make_unique<AssetDeliveryService>(options, std::make_shared<EngineAssetDeliveryBackend>());
        QObject::connect(service.get(), &AssetDeliveryService::ProgressChanged,
                         [this](AssetDeliveryProgress progress) { reports.append(progress); });
        return service->EnsureReadyAsync();
    }
    QColor ColourOf(const QString& key) { return Await(service->AcquireAsync<Sprite>(key)).Asset().pixelColor(0, 0); }

    static QString HostPath(const QByteArray& content) { return AssetHost::FilesPath + Sha256Of(content); }
    static QString CachePath(const QByteArray& content) {
        return EngineAssetDeliveryBackend::CacheFolder() + '/' + Sha256Of(content);
    }
    static QStringList Cached() { return QDir(EngineAssetDeliveryBackend::CacheFolder()).entryList(QDir::Files); }

    const QByteArray avatar = FlatPng(Qt::red);
    const QByteArray background = FlatPng(Qt::green);
    SampleArt art;
    AssetDeliveryOptions options = Setting<AssetDeliveryOptions>();
    QList<AssetDeliveryProgress> reports;
    std::unique_ptr<AssetDeliveryService> service;
};

TEST_F(HostedDelivery, TheFirstStartDownloadsWhatIsRequiredAndTheSecondOnlyAsksForTheHash) {
    Await(Start());
    ASSERT_EQ(reports.size(), 5);
    EXPECT_EQ(reports[1].Phase, AssetDeliveryPhase::Downloading);
    EXPECT_EQ(reports[1].TotalBytes, avatar.size() + FlatPng(Qt::blue).size());
    EXPECT_EQ(reports[3].Fraction(), 1);
    EXPECT_EQ(reports[4].Phase, AssetDeliveryPhase::Ready);
    EXPECT_TRUE(Https().Requests(HostPath(background)).isEmpty());
    EXPECT_EQ(ColourOf("room-background/3"), QColor(Qt::green));

    const qsizetype requests = Https().Requests().size();
    Await(Start());
    EXPECT_EQ(ColourOf("avatar/1"), QColor(Qt::red));
    EXPECT_EQ(ColourOf("room-background/3"), QColor(Qt::green));
    EXPECT_EQ(Https().Requests().size(), requests + 1);
}

TEST_F(HostedDelivery, TheHostWorksOutTheTablesAndKindsFromTheFileNames) {
    for (const char* key : {"scenario/4", "scenario-image/40", "modern-role/9/1", "sticker/2/0", "sticker/2/1"})
        art.Put(QString(key) + ".png", avatar);
    art.Put("emoji-playback/0.json", SampleEmoji(1.5));
    const QByteArray clip = QByteArray(4, 0) + "ftypisom";
    art.Put("home-video/0.mp4", clip);
    art.Put("notes.txt", "not art");
    Await(Start());

    const AssetCatalogRegistry& registry = *service->Registry();
    EXPECT_EQ(registry.Entries().size(), 10);
    EXPECT_EQ(registry.TryGetRoleImageKey(false, 2, 8), "role/2/8");
    EXPECT_EQ(registry.TryGetRoleImageKey(true, 2, 8), std::nullopt);
    EXPECT_TRUE(registry.HasModernRoleImages(9));
    EXPECT_EQ(registry.TryGetRoomBackgroundKey(3), "room-background/3");
    EXPECT_EQ(registry.TryGetLegacyScenarioImageKey(4), "scenario/4");
    EXPECT_EQ(registry.TryGetScenarioImageKey(40), "scenario-image/40");
    EXPECT_EQ(registry.GetStickerPackMembers(2), QStringList({"sticker/2/0", "sticker/2/1"}));
    EXPECT_EQ(Https().Requests(HostPath(avatar)).size(), 1);

    EXPECT_EQ(Await(service->AcquireAsync<EmojiAnimation>("emoji-playback/0")).Asset().duration, 1.5);
    EXPECT_EQ(ReadFile(Await(service->AcquireAsync<VideoClip>("home-video/0")).Asset().path), clip);
}

TEST_F(HostedDelivery, WithoutTheHostItStartsWithTheArtOfTheLastStart) {
    Await(Start());
    for (const Fault& fault : {Fault::Dropped(), Fault::Status(404), Fault::Status(500), Fault::Rubbish()}) {
        Https().SetFault(AssetHost::Path, fault);
        Await(Start());
        EXPECT_EQ(ColourOf("avatar/1"), QColor(Qt::red));
        Https().ClearFaults();
    }

    Https().SetFault(AssetHost::Path, Fault::Late());
    const auto started = Share(Start());
    ASSERT_TRUE(WaitFor([&] { return Https().LateAnswerCount() == 1; }));
    Advance(5.1);
    ASSERT_TRUE(WaitFor([&] { return started.IsDone(); }));
    EXPECT_EQ(ColourOf("avatar/1"), QColor(Qt::red));
}

TEST_F(HostedDelivery, WithoutTheHostAPictureThatIsMissingOnDiskCostsOnlyItself) {
    Await(Start());
    ASSERT_TRUE(QFile::remove(CachePath(avatar)));
    Https().SetFault(AssetHost::Path, Fault::Dropped());
    Await(Start());
    EXPECT_EQ(ColourOf("role/2/8"), QColor(Qt::blue));
    EXPECT_THROW(ColourOf("avatar/1"), AssetDeliveryException);
    Https().ClearFaults();
    EXPECT_EQ(ColourOf("avatar/1"), QColor(Qt::red));
}

TEST_F(HostedDelivery, ASlowHostGetsTimeWhereTheLastArtHasProvedUseless) {
    Await(Start());
    options.ExpectedCatalogVersion = "next";
    const QString expected = ErrorText([&] { Await(Start()); });
    Https().SetFault(AssetHost::Path, Fault::Late(), 1);
    const auto started = Share(Start());
    ASSERT_TRUE(WaitFor([&] { return Https().LateAnswerCount() == 1; }));
    Advance(5.1);
    Https().ReleaseLateAnswers();
    ASSERT_TRUE(WaitFor([&] { return started.IsDone(); }));
    EXPECT_EQ(ErrorText([&] { started.Result(); }), expected);
}

TEST_F(HostedDelivery, NewArtIsUsedOnceAllThatItRequiresIsThere) {
    Await(Start());
    const QByteArray newAvatar = FlatPng(Qt::cyan);
    art.Put("avatar/1.png", newAvatar);
    servers->Get<AssetHost>().Publish(art.Folder());
    for (const QString& path : {QUrl(options.CatalogUrl).path().mid(1), HostPath(newAvatar)}) {
        Https().SetFault(path, Fault::Status(404));
        Await(Start());
        EXPECT_EQ(ColourOf("avatar/1"), QColor(Qt::red)) << path.toStdString();
        Https().ClearFaults();
    }
    Await(Start());
    EXPECT_EQ(ColourOf("avatar/1"), QColor(Qt::cyan));
}

TEST_F(HostedDelivery, WhereBothDoNotFitTheLastArtMakesWayForTheNew) {
    Await(Start());
    art.Put("avatar/1.png", FlatPng(Qt::cyan));
    servers->Get<AssetHost>().Publish(art.Folder());
    phone->freeDiskBytes = 1;
    Await(Start());
    EXPECT_EQ(ColourOf("avatar/1"), QColor(Qt::cyan));
    EXPECT_FALSE(QFile::exists(CachePath(avatar)));
}

TEST_F(HostedDelivery, WhereTheNewArtDoesNotFitAnywayTheLastStaysInUse) {
    Await(Start());
    art.Put("avatar/1.png", FlatPng(Qt::cyan));
    art.Put("avatar/2.png", QByteArray(100'000, 'x'));
    servers->Get<AssetHost>().Publish(art.Folder());
    phone->freeDiskBytes = 50'000;
    Await(Start());
    EXPECT_EQ(ColourOf("avatar/1"), QColor(Qt::red));
}

TEST_F(HostedDelivery, ABadDownloadIsTriedThreeTimesAndNeverEntersTheCache) {
    Await(Start());
    const QStringList before = Cached();
    const Fault faults[] = {Fault::CutOff(), Fault::Endless(), Fault::Status(404),
                            Fault::Answer(Local::Response::Bytes(QByteArray(background.size(), 'x'))),
                            Fault::Answer(Local::Response::Bytes(background + 'x'))};
    for (const Fault& fault : faults) {
        Https().SetFault(HostPath(background), fault, 3);
        EXPECT_THROW(ColourOf("room-background/3"), AssetDeliveryException);
        EXPECT_EQ(Cached(), before);
    }
    EXPECT_EQ(Https().Requests(HostPath(background)).size(), 15);

    Https().SetFault(HostPath(background), Fault::CutOff(), 2);
    EXPECT_EQ(ColourOf("room-background/3"), QColor(Qt::green));
}

TEST_F(HostedDelivery, DamagedCacheFilesAreFetchedAgain) {
    Await(Start());
    for (const QString& name : Cached()) {
        const QString path = EngineAssetDeliveryBackend::CacheFolder() + '/' + name;
        ASSERT_TRUE(ReplaceFile(path, QByteArray(QFileInfo(path).size(), 'x')));
    }
    Await(Start());
    EXPECT_EQ(ColourOf("avatar/1"), QColor(Qt::red));
    EXPECT_EQ(ReadFile(CachePath(avatar)), avatar);
}

TEST_F(HostedDelivery, ChangedArtReplacesWhatWasCached) {
    Await(Start());
    art.Put("avatar/1.png", FlatPng(Qt::cyan));
    servers->Get<Local::AssetHost>().Publish(art.Folder());
    Await(Start());
    EXPECT_EQ(ColourOf("avatar/1"), QColor(Qt::cyan));
    EXPECT_FALSE(QFile::exists(CachePath(avatar)));
}

TEST_F(HostedDelivery, AFailedPreparationSaysSoAndCanBeRepeated) {
    for (const QString& path : {QString(AssetHost::Path), QUrl(options.CatalogUrl).path().mid(1), HostPath(avatar)}) {
        Https().SetFault(path, Fault::Rubbish());
        EXPECT_THROW(Await(Start()), AssetDeliveryException);
        EXPECT_EQ(service->Progress().Phase, AssetDeliveryPhase::Failed);
        EXPECT_EQ(service->Registry(), nullptr);
        Https().ClearFaults();
    }
    Await(service->EnsureReadyAsync());
    EXPECT_EQ(ColourOf("avatar/1"), QColor(Qt::red));
}

TEST_F(HostedDelivery, WrongVersionsStrangeHostsAndDevelopmentCataloguesOnADeviceAreRefused) {
    options.ExpectedCatalogVersion = "another";
    EXPECT_EQ(ErrorText(*this, Start()), "The catalog is not of the expected version.");
    options.PinnedPublicKeyHashes = {"AAAA"};
    EXPECT_THAT(ErrorText(*this, Start()).toStdString(),
                testing::EndsWith(".hash cannot be downloaded: The server's certificate was refused."));

    Setting<DevelopmentSettings>().editor = false;
    EXPECT_EQ(ErrorText(*this, Start()),
              "This asset-delivery configuration is enabled only for the local Editor preview.");
    options.LocalEditorOnly = false;
    EXPECT_EQ(ErrorText(*this, Start()), "Loopback catalogs are not a device or release configuration.");
}

TEST_F(HostedDelivery, TheServiceMayGoWhileItDownloads) {
    Https().SetFault(HostPath(avatar), Fault::Late());
    const auto started = Share(Start());
    ASSERT_TRUE(WaitFor([&] { return Https().LateAnswerCount() == 1; }));
    service.reset();
    ASSERT_TRUE(WaitFor([&] { return started.IsDone() && !BackgroundWork::Any(); }));
    EXPECT_THROW(started.Result(), OperationCancelled);
    EXPECT_FALSE(QFile::exists(CachePath(avatar)));
}

} // namespace
} // namespace Dravelin
