#include "core/Rest.h"
#include "core/Scope.h"
#include "tests/engine/Probe.h"
#include "tests/support/OnScreenKeyboard.h"
#include "tests/support/SceneTest.h"

#include <QGuiApplication>
#include <QQuickWindow>
#include <QStyleHints>

namespace Dravelin {

QML_COMPONENT(Probe)

namespace {

using testing::ElementsAre;

class Scene : public SceneTest {
protected:
    Scene() { Probe::hooks.clear(); }

    void Open(const QString& body) {
        Load("import Dravelin.EngineTests; import QtQuick.Templates as T; Item { " + body + " }");
    }
    QQuickItem* Named(const QString& name) { return findElement(stage->Scene(), name); }
    static QStringList TakeHooks() { return std::exchange(Probe::hooks, {}); }
};

TEST_F(Scene, HooksRunInTheirOrder) {
    Open(
        R"(Item { Probe { name: "child" } } Probe { name: "root" } Item { visible: false; Probe { name: "unseen" } })");
    EXPECT_THAT(TakeHooks(),
                ElementsAre("child created", "root created", "unseen created", "root shown", "child shown",
                            "child started", "root started", "child frame", "root frame", "child late", "root late"));
    stage->ShowScene(nullptr);
    EXPECT_THAT(TakeHooks(),
                ElementsAre("root hidden", "child hidden", "root destroyed", "child destroyed", "unseen destroyed"));
    EXPECT_FALSE(Probe::instance);
}

TEST_F(Scene, FramesComeSlowerOnlyWhileNothingIsTouchedOrMoves) {
    Open(R"(Probe {} SequentialAnimation { objectName: "move"; PauseAnimation { duration: 5000 } })");
    const auto rests = [this] {
        Advance(3);
        return Rest::IsDue();
    };
    EXPECT_TRUE(rests());
    Click(QPointF(5, 5));
    EXPECT_FALSE(Rest::IsDue());
    EXPECT_TRUE(rests());

    const RoutineHandle routine = Probe::instance->After(Until([] { return false; }), {});
    EXPECT_FALSE(rests());
    routine.Stop();
    EXPECT_TRUE(rests());
    Probe::instance->After(Seconds(4), {});
    EXPECT_TRUE(rests());
    Advance(0.9);
    EXPECT_FALSE(Rest::IsDue()) << "It would go on too late.";
    EXPECT_TRUE(rests());

    // Seen in the same frame, or it would begin with a jump.
    Timer timer;
    timer.Start(0, [this] { setValue(stage->Scene()->findChild<QObject*>("move"), "running", true); });
    Frames();
    EXPECT_FALSE(Rest::IsDue());
    EXPECT_FALSE(rests());
    EXPECT_TRUE((Advance(3), rests()));

    // Counted from the clock as it has been set.
    Rest::Begin([] { Time::Advance(0.1); });
    Rest::PutOff(0.1);
    EXPECT_FALSE(Rest::IsDue());
}

TEST_F(Scene, AHookMayHideItsParentInMidShow) {
    Open(R"(Item { objectName: "page"; visible: false
                   Item { Probe { name: "a" } } Item { objectName: "b"; Probe { name: "b" } } })");
    Probe::instance->whenShown = [&] { hide(Named("page")); };
    TakeHooks();
    show(Named("page"));
    EXPECT_THAT(TakeHooks(), ElementsAre("a shown", "a hidden"));
    EXPECT_FALSE(isShown(Named("b")));
    EXPECT_TRUE(isShownItself(Named("b")));
}

TEST_F(Scene, MovingUnderAHiddenParentHides) {
    Open(R"(Item { objectName: "card"; Item { Probe { name: "a" } } } Item { objectName: "pool"; visible: false })");
    TakeHooks();
    moveUnder(Named("card"), Named("pool"));
    EXPECT_THAT(TakeHooks(), ElementsAre("a hidden"));
    show(Named("pool"));
    EXPECT_THAT(TakeHooks(), ElementsAre("a shown"));
}

TEST_F(Scene, HidingEndsAComponentsLoadsAndDestroyingItEndsAllItsWaits) {
    Open(R"(Item { objectName: "page"; Probe {} })");
    LoadScope loads(Probe::instance);
    const Scope load = loads.Begin({});
    const Scope change(Probe::instance, {});
    hide(Named("page"));
    EXPECT_TRUE(load.IsOver());
    EXPECT_FALSE(change.IsOver());
    EXPECT_THROW(loads.Begin({}), OperationCancelled);
    show(Named("page"));
    EXPECT_FALSE(loads.Begin({}).IsOver());
    destroy(Named("page"));
    EXPECT_TRUE(change.IsOver());
}

TEST_F(Scene, ACopyIsCompleteAtOnceAndMayRemoveItselfInItsOwnClick) {
    Open(R"(Column { objectName: "list"; width: 500 }
            Probe { row: T.Button { width: parent.width; height: 200; onClicked: p.RemoveSelf()
                                    Probe { id: p; name: "row" } } })");
    TakeHooks();
    const QPointer<QQuickItem> row = instantiate(Probe::instance->row, Named("list"));
    const QPointer<Probe> controller = componentOf<Probe>(row);
    EXPECT_THAT(TakeHooks(), ElementsAre("row created", "row shown"));

    Click(row);
    EXPECT_FALSE(row);
    EXPECT_FALSE(controller);
    EXPECT_TRUE(Named("list")->childItems().isEmpty());
    EXPECT_EQ(TakeHooks().filter("row destroyed").size(), 1);
    Frames(2);
    EXPECT_FALSE(instantiate("Engine/NoSuchTemplate", Named("list")));
    EXPECT_TRUE(Logged("There is no scene Engine/NoSuchTemplate."));
}

TEST_F(Scene, RowsOfAViewGetTheirFirstAndLastHooks) {
    Open(R"(Repeater { objectName: "rows"; model: 0; Item { Probe { name: "row" } } })");
    setValue(Named("rows"), "model", 1);
    EXPECT_THAT(TakeHooks(), ElementsAre("row created", "row shown"));
    setValue(Named("rows"), "model", 0);
    Frames();
    EXPECT_THAT(TakeHooks(), ElementsAre("row hidden", "row destroyed"));
}

TEST_F(Scene, AnErrorEndsOnlyThatCall) {
    Open(R"(Probe { id: p } Text { objectName: "count"; text: p.count }
            T.Button { text: "go"; width: 200; height: 200; onClicked: { p.Fail(); p.Count() } })");
    Click("go");
    Click("go");
    EXPECT_EQ(textOf(Named("count")), "2");
    EXPECT_TRUE(Logged("on purpose"));
}

TEST_F(Scene, PagesFillTheReferencesOfAControllerElsewhere) {
    Open(R"(Probe { id: first } Probe { id: second; friendly: first }
            Item { property Probe typed: second
                   Text { id: text; objectName: "text" }
                   Component { id: line; Item {} }
                   References { target: Probe.instance; property Item label: text; property Component row: line } })");
    EXPECT_EQ(Probe::instance->label, Named("text"));
    EXPECT_TRUE(Probe::instance->row);
    EXPECT_EQ(componentsInChildren<Probe>(stage->Scene()).last()->friendly, Probe::instance);
}

TEST_F(Scene, ReferencesWithoutATargetWarn) {
    ExpectQtWarning("The target is absent");
    Open("References { target: null; property Item label: null }");
    EXPECT_TRUE(Logged("The target is absent"));
}

TEST_F(Scene, HandlersFromCodeStayApartFromThoseOfTheScene) {
    Open(R"(Probe { id: p } T.Button { objectName: "go"; width: 200; height: 200; onClicked: p.Count() })");
    int clicks = 0;
    onClick(Named("go"), Probe::instance, [&] {
        removeHandlers(Named("go"));
        ++clicks;
    });
    Click("go");
    Click("go");
    EXPECT_EQ(clicks, 1);
    EXPECT_EQ(Probe::instance->count, 2);
}

TEST_F(Scene, BackClosesTheFrontmostThingOneAPress) {
    Open(R"(Item { id: a; objectName: "dialog"; z: 1; BackHandler { onBack: a.visible = false } }
            Item { id: b; objectName: "page"; BackHandler { onBack: b.visible = false } })");
    Key(Qt::Key_Escape);
    EXPECT_FALSE(FindShown("dialog"));
    EXPECT_TRUE(FindShown("page"));
    Key(Qt::Key_Back);
    EXPECT_FALSE(FindShown("page"));
}

TEST_F(Scene, QuickClicksDoNotReachThePageThatTheFirstOfThemOpened) {
    Open(R"(T.Button { width: 200; height: 200; onClicked: page.visible = true }
            Item { id: page; objectName: "page"; visible: false; BackHandler {}
                   T.Button { objectName: "buy"; width: 200; height: 200; onReleased: text += "x" } })");
    for (const bool byFinger : {false, true}) {
        hasTouchScreen = byFinger;
        DoubleClick({100, 100});
        ASSERT_TRUE(FindShown("buy"));
        for (int click = 0; click < 3; ++click) {
            Advance(0.5);
            Click(QPointF(100, 100));
        }
        EXPECT_EQ(textOf(Named("buy")), "");
        Advance(0.7);
        DoubleClick({100, 100});
        EXPECT_EQ(textOf(Named("buy")), "xx");
        setText(Named("buy"), {});
        hide(Named("page"));
        Advance(0.7);
    }
}

TEST_F(Scene, DialogsCloseOneAfterTheOtherForWhoAimsAtEach) {
    Open(R"(component Dialog: Item { id: dialog; BackHandler {}
                T.Button { objectName: "close"; width: 200; height: 200; onClicked: dialog.visible = false } }
            Dialog { x: 800 } Dialog { x: 400 } Dialog {})");
    for (const qreal place : {100, 500, 500, 900, 900}) {
        Click(QPointF(place, 100));
        Advance(0.4);
    }
    EXPECT_FALSE(FindShown("close"));
}

TEST_F(Scene, ADoubleClickDoesNotDismissTheDialogThatItOpened) {
    Open(R"(T.Button { width: 200; height: 200; onClicked: dialog.visible = true }
            Item { id: dialog; objectName: "dialog"; visible: false; BackHandler {}
                   MouseArea { width: 1080; height: 1920; acceptedButtons: Qt.AllButtons
                               onClicked: dialog.visible = false } })");
    DoubleClick({100, 100});
    EXPECT_TRUE(FindShown("dialog"));
}

TEST_F(Scene, QuickClicksOnOneButtonAllCountWhateverOpensBesideIt) {
    Open(R"(Item { id: news; x: 400; visible: false; BackHandler {} }
            T.Button { objectName: "more"; width: 200; height: 200; onClicked: { text += "x"; news.visible = true } })");
    for (int click = 0; click < 4; ++click)
        Click(QPointF(100, 100));
    EXPECT_EQ(textOf(Named("more")), "xxxx");
}

TEST_F(Scene, ADoubleClickAnswersOneQuestionOfADialogThatAsksAnotherAtOnce) {
    Open(R"(Item { id: dialog
                   T.Button { objectName: "yes"; width: 200; height: 200
                              onClicked: { text += "x"; dialog.visible = false; dialog.visible = true } } })");
    for (const QString& answers : {"x", "xx"}) {
        DoubleClick({100, 100});
        EXPECT_EQ(textOf(Named("yes")), answers);
        Advance(0.7);
    }
}

TEST_F(Scene, WhatAPressOpensTakesTheNextOnlyOnceItCouldBeSeen) {
    Open(R"(Probe {} T.Button { objectName: "open"; width: 200; height: 200 }
            Item { objectName: "dialog"; visible: false; BackHandler {}
                   T.Button { objectName: "buy"; x: 400; width: 200; height: 200; onClicked: text += "x" } }
            Item { id: vote; objectName: "vote"; visible: false; BackHandler {}
                   T.Button { x: 800; width: 200; height: 200; onClicked: vote.visible = false } })");
    // It takes long to make, and then to draw.
    onClick(Named("open"), Probe::instance, [this] {
        Time::Advance(0.8);
        show(Named("dialog"));
    });
    const auto drawAfter = [this](double seconds) {
        Advance(seconds);
        emit stage->Window()->frameSwapped();
    };
    const auto buy = [this] {
        Click(QPointF(500, 100));
        return textOf(Named("buy"));
    };
    Click("open");
    EXPECT_EQ(buy(), "");
    drawAfter(0.4);
    Advance(0.6);
    EXPECT_EQ(buy(), "");
    Advance(0.1);
    EXPECT_EQ(buy(), "x");

    // What the game opens need not be drawn for so long, nor what a press uncovers: it may be a vote.
    hide(Named("dialog"));
    Click("open");
    show(Named("vote"));
    drawAfter(0.7);
    Click(QPointF(900, 100));
    EXPECT_FALSE(FindShown("vote"));
    drawAfter(0.7);
    EXPECT_EQ(buy(), "xx");
}

/// Areas that write down what a finger does there.
class Fingers : public Scene {
protected:
    void SetUp() override {
        hasTouchScreen = true;
        Open(R"(component Area: MouseArea {
                    property string heard
                    width: 400; height: 400
                    onPressed: heard += "down "
                    onPositionChanged: mouse => { if (mouse.x === 300) heard += "there " }
                    onReleased: heard += "up "
                    onCanceled: heard += "lost " }
                T.Button { objectName: "behind"; y: 800; width: 400; height: 400; onClicked: text += "x" }
                Area { objectName: "area" }
                Area { objectName: "rest"; y: 800 })");
    }

    QString TakeHeard(const QString& name) {
        const QString heard = valueOf(Named(name), "heard").toString().trimmed();
        setValue(Named(name), "heard", "");
        return heard;
    }
    const QPointF start{100, 100};
    const QPointF end{300, 100};
    const QPointF aside{100, 900};
};

TEST_F(Fingers, ADragMayFollowATapAtOnce) {
    QStyleHints* hints = QGuiApplication::styleHints();
    const int usual = hints->mouseDoubleClickInterval();
    // A test's finger takes a second before each drag.
    hints->setMouseDoubleClickInterval(2000);
    Click(start);
    Drag(start, end);
    EXPECT_EQ(TakeHeard("area"), "down up down there up");
    hints->setMouseDoubleClickInterval(usual);
}

TEST_F(Fingers, ARestingOneGivesWayToTheNext) {
    RestFinger(aside);
    Drag(start, end);
    EXPECT_EQ(TakeHeard("rest"), "down lost");
    EXPECT_EQ(TakeHeard("area"), "down there up");
    LiftFinger();
    EXPECT_EQ(TakeHeard("rest"), "");
}

TEST_F(Fingers, ThumbsThatTakeTurnsBothTapButReachNothingThatLiesBehind) {
    RestFinger(aside);
    Click(aside + QPointF(100, 100));
    EXPECT_EQ(TakeHeard("rest"), "down up down up");
    EXPECT_EQ(textOf(Named("behind")), "");
}

TEST_F(Fingers, AMovingOneKeepsOthersOut) {
    Press(start);
    MoveTo(end);
    RestFinger(aside);
    Release();
    LiftFinger();
    EXPECT_EQ(TakeHeard("rest"), "");
    EXPECT_EQ(TakeHeard("area"), "down there up");
}

TEST_F(Scene, AQuickClickDoesNotReachWhatHasTakenTheButtonsPlace) {
    Open(R"(T.Button { id: sit; width: 200; height: 200; onClicked: visible = false }
            T.Button { objectName: "start"; visible: !sit.visible; width: 200; height: 200; onClicked: text += "x" }
            Item { width: 1080; height: 1920; PointHandler {} })");
    for (const bool finger : {false, true}) {
        hasTouchScreen = finger;
        setValue(Named("start"), "text", "");
        setValue(stage->Scene()->childItems().first(), "visible", true);
        Advance(1);
        Click(QPointF(100, 100));
        Click(QPointF(120, 120));
        EXPECT_EQ(textOf(Named("start")), "");
        Advance(0.7);
        Click(QPointF(100, 100));
        Click(QPointF(100, 100));
        EXPECT_EQ(textOf(Named("start")), "xx");
    }
}

TEST_F(Scene, AClickOnAButtonFindsTheWordThatWasStillBeingComposed) {
    Open(R"(T.TextField { id: field; objectName: "field"; width: 600; height: 132 }
            T.Button { objectName: "send"; y: 200; width: 200; height: 200; focusPolicy: Qt.NoFocus
                       onPressed: text = field.text })");
    OnScreenKeyboard keyboard;
    Fill("field", "see you ");
    keyboard.Compose("tomorrow");
    Click("send");
    EXPECT_EQ(textOf(Named("send")), "see you tomorrow");
}

TEST_F(Scene, AFieldStandsAboveTheKeyboard) {
    Open(R"(component Field: T.TextField { width: 600; height: 132 }
            Field { objectName: "first" } Field { objectName: "second"; y: 1000 } Field { objectName: "third"; y: 1200 }
            Field { objectName: "last"; y: 1780 })");
    OnScreenKeyboard keyboard;
    QMap<QString, qreal> top;
    for (const QString field : {"first", "second", "third", "last"}) {
        Click(field);
        Advance(0.3);
        const QRectF place = Named(field)->mapRectToScene(Named(field)->boundingRect());
        EXPECT_GE(place.top(), 0) << field.toStdString();
        EXPECT_LE(place.bottom(), keyboard.Top()) << field.toStdString();
        top[field] = stage->DesignArea()->y();
    }
    EXPECT_EQ(top["first"], 0);
    EXPECT_EQ(top["second"], top["third"]);
    EXPECT_EQ(top["last"], -480);
    hide(stage->Scene());
    Advance(0.3);
    EXPECT_EQ(stage->DesignArea()->y(), 0);
}

TEST_F(Scene, AFieldThatIsScrolledAwayMovesNothingElse) {
    Open(
        R"(Flickable { objectName: "form"; width: 1080; height: 1920 - Stage.keyboardHeight; contentHeight: 3000; clip: true
                        T.TextField { objectName: "field"; y: 1500; width: 600; height: 132 } })");
    OnScreenKeyboard keyboard;
    Click("field");
    Frames();
    EXPECT_EQ(valueOf(Named("form"), "contentY").toReal(), 1632 - 960);
    setValue(Named("form"), "contentY", 0);
    Advance(0.3);
    EXPECT_EQ(stage->DesignArea()->y(), 0);
}

TEST_F(Scene, AKeyboardThatMakesTheWindowLowerLeavesTheSceneItsSize) {
    hasTouchScreen = true;
    Open(R"(T.TextField { objectName: "field"; y: 1500; width: 600; height: 132 })");
    Click("field");
    stage->Window()->resize(540, 500);
    Advance(0.3);
    EXPECT_EQ(stage->Scene()->size(), QSizeF(1080, 1920));
    EXPECT_EQ(stage->KeyboardHeight(), 920);
    EXPECT_LE(Named("field")->mapToScene({0, 132}).y(), 500);

    hide(Named("field"));
    Advance(1);
    EXPECT_EQ(stage->KeyboardHeight(), 0);
    EXPECT_EQ(stage->DesignArea()->height() * stage->DesignArea()->scale(), 500);
}

TEST_F(Scene, ElementsUnderAPlaceComeFrontFirst) {
    Open(R"(component Box: Item { width: 100; height: 100 }
            Box { objectName: "back"; Box { objectName: "below"; z: -1 } }
            Box { objectName: "front" } Box { objectName: "hidden"; visible: false }
            Item { width: 10; height: 10; clip: true; Box { objectName: "clipped" } })");
    EXPECT_THAT(elementsAt({50, 50}).first(3), ElementsAre(Named("front"), Named("back"), Named("below")));
}

TEST_F(Scene, AnimationsAndTimersFollowTheSteeredClock) {
    Open(R"(Item { objectName: "box"; NumberAnimation on x { to: 1000; duration: 1000 } }
            Timer { interval: 2000; running: true; onTriggered: parent.visible = false })");
    Advance(0.48);
    EXPECT_NEAR(Named("box")->x(), 500, 25);
    Advance(1.4);
    EXPECT_TRUE(isShown(stage->Scene()));
    Advance(0.2);
    EXPECT_FALSE(isShown(stage->Scene()));
}

TEST_F(Scene, TheDesignAreaKeepsItsWidthInAnyWindow) {
    Open(R"(T.TextField { objectName: "field"; width: 600; height: 132; text: "old" })");
    stage->Window()->resize(1000, 480);
    Frames();
    EXPECT_EQ(stage->Scene()->size(), QSizeF(1080, 1920));
    Fill("field", "سلام");
    EXPECT_EQ(textOf(Named("field")), "سلام");

    stage->Window()->resize(270, 600);
    stage->SetSafeMargins({0, 100, 0, 0});
    Frames();
    EXPECT_EQ(boundsOf(stage->Scene()), QRectF(0, 100, 1080, 2300));
}

TEST_F(Scene, ANewSizeIsDrawnTwice) {
    Open("");
    int drawn = 0;
    QObject::connect(stage->Window(), &QQuickWindow::frameSwapped, stage.get(), [&] { ++drawn; });
    stage->Window()->show();
    Frames(5);
    drawn = 0;
    stage->Window()->resize(600, 600);
    EXPECT_TRUE(WaitFor([&] { return drawn >= 2; }));
}

TEST_F(Scene, APictureIsFittedAndTinted) {
    Open(R"(Picture { objectName: "picture"; width: 400; height: 200; color: "red" })");
    QImage white(8, 8, QImage::Format_RGB32);
    white.fill(Qt::white);
    setPicture(Named("picture"), white);
    const QImage drawn = stage->Window()->grabWindow();
    EXPECT_EQ(drawn.pixelColor(100, 50), QColor(Qt::red));
    EXPECT_EQ(drawn.pixelColor(20, 50), QColor(Qt::black));
}

TEST_F(Scene, APictureThatSeveralElementsShowChangesInOneAlone) {
    Open(R"(Row {
        Picture { objectName: "first"; width: 200; height: 200 }
        Picture { objectName: "second"; width: 200; height: 200 }
        Picture { objectName: "tinted"; width: 200; height: 200; color: "red" }
    })");
    const auto filled = [](Qt::GlobalColor colour) {
        QImage picture(8, 8, colour == Qt::transparent ? QImage::Format_ARGB32_Premultiplied : QImage::Format_RGB32);
        picture.fill(colour);
        return picture;
    };
    const auto shown = [this] {
        const QImage drawn = stage->Window()->grabWindow();
        QList<QColor> colours;
        for (const char* name : {"first", "second", "tinted"})
            colours += drawn.pixelColor(stage->DesignArea()->mapToScene(centreOf(Named(name))).toPoint());
        return colours;
    };
    const QImage white = filled(Qt::white);
    const QImage blue = filled(Qt::blue);
    for (const char* name : {"first", "second", "tinted"})
        setPicture(Named(name), white);
    EXPECT_EQ(shown(), (QList<QColor>{Qt::white, Qt::white, Qt::red}));
    setPicture(Named("first"), blue);
    EXPECT_EQ(shown(), (QList<QColor>{Qt::blue, Qt::white, Qt::red}));
    setPicture(Named("first"), filled(Qt::transparent));
    EXPECT_EQ(shown(), (QList<QColor>{Qt::black, Qt::white, Qt::red}));
    setPicture(Named("second"), blue);
    EXPECT_EQ(shown(), (QList<QColor>{Qt::black, Qt::blue, Qt::red}));
}

} // namespace
} // namespace Dravelin
