#include "localserver/rooms/Room.h"
#include "tests/support/walk/RoomsClient.h"

namespace Dravelin {
namespace {

class GuideWalk : public RoomsClient {
public:
    /// The text that stands under the roles' or the scenario's tab, or under a role's picture.
    QString Guide(const char* list) { return textOf(valueOf(FindShown(list), "currentItem").value<QQuickItem*>()); }
};

TEST_F(GuideWalk, AScenarioAndARoleAreReadFromTheMainPageAndFromARoom) {
    LaunchToMainPage();
    Look("guide-way-in");
    Tap("guide");
    Reach("scenario1023");
    Look("guide-list");
    Click("order5");
    Tap("scenario5");
    ExpectText("روز چگونه می‌گذرد");
    Look("guide-details");
    Click("rolesTab");
    Tap("role8");
    ExpectText("رهبر درازهاست");
    Look("guide-role");
    Key(Qt::Key_Escape);
    Look("guide-roles");
    Key(Qt::Key_Escape);
    Look("guide-list-sorted");
    Key(Qt::Key_Escape);

    Local::Room& room = OpenRoom({.record = {.name = "شب یلدا", .SenarioIndex = 8}}, 5);
    OpenRoomList();
    driver.Use(room);
    Tap(Button("connectRoom", room));
    Reach("joinRoom");
    driver.Settle();
    Look("guide-room-way-in");
    Tap("roomGuide");
    ExpectText("هانیبال در آغاز بازی");
    EXPECT_FALSE(FindShown("refreshGuide"));
    Click("rolesTab");
    Tap("role5");
    ExpectText("استعلام یک بازیکن");
    Look("guide-newer-role");
    Key(Qt::Key_Escape);
    Look("guide-newer-roles");
    Key(Qt::Key_Escape);
    EXPECT_TRUE(FindShown("joinRoom"));
    Tap("roomGuide");
    ExpectText("هانیبال در آغاز بازی");
    driver.StartGame();
    EXPECT_FALSE(Shows("هانیبال در آغاز بازی"));
}

} // namespace
} // namespace Dravelin
