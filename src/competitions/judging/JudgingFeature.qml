import QtQuick
import Dravelin.Competitions
import Dravelin.Shell

Item {
    required property EntryPlaces places

    // A judge's minute goes on when he leaves the room.
    Page { id: judging; source: "Competitions/judging/JudgePage"; layer: Page.OverRoom; closedBy: Page.SignOut | Page.RoomEntry | Page.GameStart }
    Page { id: awards; source: "Competitions/awards/AwardsPage"; layer: Page.OverRoom }
    PublicCompetitionBridge { judgingPage: judging; awardsPage: awards }
}
