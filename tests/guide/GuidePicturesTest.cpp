#include "guide/pictures/GuideImageView.h"
#include "guide/pictures/GuideImages.h"
#include "tests/support/local/LocalServersTest.h"

#include <QBuffer>

namespace Dravelin::Guide {
namespace {

using Local::Fault;
using Local::Response;

QByteArray PngOf(int width, int height) {
    QImage picture(width, height, QImage::Format_RGB32);
    picture.fill(Qt::red);
    QByteArray bytes;
    QBuffer buffer(&bytes);
    picture.save(&buffer, "PNG");
    return bytes;
}

/// Pictures of the web, side by side in the guide's window.
class GuidePicturesTest : public LocalServersTest {
public:
    GuidePicturesTest() {
        window = Load(R"(
            import Dravelin.Guide
            Item {
                property var addresses: []
                anchors.fill: parent
                Item { GuideImages {} }
                Row { Repeater { model: parent.parent.addresses; GuidePicture { width: 9; height: 9; record: ({ scenarioId: 1, imageUrl: modelData }) } } }
            })");
    }

    /// Serves it from now on, and gives its address.
    QString Serve(const QString& name, const Response& response) {
        Https().Route("GET", name, [response](const Local::Request&) { return response; });
        return Https().BaseUrl() + name;
    }
    QString ServePng(int width, int height) {
        return Serve(QString("picture/%1/%2").arg(width).arg(height), Response::Bytes(PngOf(width, height)));
    }
    void Show(const QStringList& addresses) {
        setValue(window, "addresses", addresses);
        Frames(2);
    }
    void Settle() {
        EXPECT_TRUE(RunUntil([] { return !BackgroundWork::Any(); }));
        Frames(2);
    }
    /// The size of each picture that has come; the others show their fallback.
    QList<QSize> Sizes() {
        QList<QSize> sizes;
        for (const auto* view : componentsInChildren<GuideImageView>(window))
            sizes.append(view->IsLoaded() ? valueOf(view->target, "image").value<QImage>().size() : QSize());
        return sizes;
    }

    QQuickItem* window;
};

TEST_F(GuidePicturesTest, WhatIsNoFitPictureLeavesItsFallbackAndItsPlace) {
    const QByteArray good = PngOf(4, 4);
    const QString loop = Serve("picture/loop", Response::Status(302).WithHeader("Location", "/picture/loop"));
    const QString endless = ServePng(5, 5);
    Https().SetFault("picture/5/5", Fault::Endless());
    const QString cut = ServePng(6, 6);
    Https().SetFault("picture/6/6", Fault::CutOff());
    const QStringList unfit{
        ServePng(2049, 1),
        Serve("picture/heavy",
              Response::Bytes(good + QByteArray(GuideImages::MaxDownloadBytes + 1 - good.size(), 'x'))),
        Serve("picture/text", Response::Text("<svg/>")),
        Serve("picture/damaged", Response::Bytes(good.first(40))),
        loop,
        endless,
        cut,
        "file:///etc/hostname",
        "picture/4/4",
        QString(Https().BaseUrl()).replace("://", "://me@") + "picture/4/4",
    };
    Show(unfit + QStringList(ServePng(4, 4)));
    Settle();
    EXPECT_EQ(Sizes(), QList<QSize>(unfit.size()) + QList{QSize(4, 4)});
}

TEST_F(GuidePicturesTest, AnAddressIsEscapedWhereItsAuthorHasNot) {
    ServePng(4, 4);
    Show({Https().BaseUrl() + "picture/4/4?نام=a b|{c}%"});
    Settle();
    EXPECT_EQ(Sizes(), QList{QSize(4, 4)});
}

TEST_F(GuidePicturesTest, LargePicturesAreKeptSmaller) {
    Show({ServePng(2048, 2048), ServePng(1000, 500), ServePng(769, 1), ServePng(768, 768)});
    Settle();
    EXPECT_EQ(Sizes(), (QList<QSize>{{768, 768}, {768, 384}, {768, 1}, {768, 768}}));
}

TEST_F(GuidePicturesTest, OnePictureIsFetchedOnceAndStaysForAWhile) {
    const QString address = ServePng(8, 8);
    Show({address, address, address});
    Settle();
    Show({});
    Show({address});
    Settle();
    EXPECT_EQ(Sizes(), (QList<QSize>{{8, 8}}));
    EXPECT_EQ(Https().Requests("picture/8/8").size(), 1);

    // The one that was last shown longest ago goes first.
    for (int width = 10; width < 10 + int(GuideImages::KeptCount); ++width) {
        Show({ServePng(width, 1)});
        Settle();
    }
    Show({});
    EXPECT_EQ(GuideImages::instance->Count(), GuideImages::KeptCount);
    Show({address, ServePng(11, 1)});
    Settle();
    EXPECT_EQ(Https().Requests("picture/8/8").size(), 2);
    EXPECT_EQ(Https().Requests("picture/11/1").size(), 1);
}

TEST_F(GuidePicturesTest, ClosingTheGuideLeavesNothingBehind) {
    const QStringList addresses{ServePng(3, 3), ServePng(4, 4), ServePng(5, 5)};
    Https().SetFault("picture/", Fault::Late());
    Show(addresses);
    EXPECT_TRUE(WaitFor([&] { return Https().LateAnswerCount() == GuideImages::Downloads; }));
    hide(window);
    EXPECT_TRUE(WaitFor([] { return !BackgroundWork::Any(); }));
    EXPECT_EQ(GuideImages::instance->Count(), 0U);
    EXPECT_EQ(Sizes(), QList<QSize>(3));

    Https().ClearFaults();
    show(window);
    Frames(2);
    Settle();
    EXPECT_EQ(Sizes(), (QList<QSize>{{3, 3}, {4, 4}, {5, 5}}));
}

TEST_F(GuidePicturesTest, APictureThatWasReplacedNeverShows) {
    const QString late = ServePng(3, 3);
    const QString next = ServePng(4, 4);
    Https().SetFault("picture/3/3", Fault::Late());
    Show({late});
    EXPECT_TRUE(WaitFor([&] { return Https().LateAnswerCount() == 1; }));
    setValue(componentsInChildren<GuideImageView>(window).front()->target, "record",
             QVariantMap{{"scenarioId", 1}, {"imageUrl", next}});
    Frames(2);
    Https().ReleaseLateAnswers();
    Settle();
    EXPECT_EQ(Sizes(), (QList<QSize>{{4, 4}}));
}

} // namespace
} // namespace Dravelin::Guide
