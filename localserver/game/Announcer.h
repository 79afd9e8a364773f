#pragma once

#include "protocol/messages/MessageGame.h"

namespace Dravelin::Local {

class Room;
class Steering;

/// The voice of a simulated game, which owns it. It remembers where the game stands and what is still on offer, and
/// so can put whoever comes back, or comes to watch, into the picture.
class Announcer {
public:
    enum class Section { Talk, Vote, LastDay, Dusk, DerazTeam, CitizenTeam };
    enum class Music { Silence = -1, Reveal = 1, Night = 2, Vote = 5, Finale = 6 };
    /// The narrator's lines, by their names in art/sound/narrator.txt.
    enum class Line {
        Introduction = 30,
        Dawn,
        Dusk,
        DerazWake,
        CitizensWake,
        Vote,
        Defence,
        LastWord,
        NobodyDied,
        SomebodyDied,
        VotedOut,
        NobodyVotedOut,
        CityWon,
        DerazWon,
        LonerWon,
        LastDay,
    };
    /// In place of an id: the players, the moderators and the viewers.
    static constexpr int Everybody = -1;

    /// `onMoved` is called whenever the section or the floor has changed.
    Announcer(Room& room, Steering& steering, std::function<void()> onMoved)
        : m_room(room), m_steering(steering), m_onMoved(std::move(onMoved)) {}

    template <class... Values>
    void Tell(int id, MessageGameType type, const Values&... values) {
        Send(id, MessageGame::Create(type, values...));
    }
    /// The same for a command that is told again at each return, until it is retracted.
    template <class... Values>
    void Post(int id, MessageGameType type, const Values&... values) {
        m_posted.append({id, type, MessageGame::Create(type, values...)});
        Send(id, m_posted.last().command);
    }
    /// Without an id, whomever it was posted to.
    void Retract(MessageGameType type, std::optional<int> id = {});

    /// The passing line on the table.
    void Say(const QString& text, double seconds, std::optional<Line> spoken = {});
    /// A message in a panel, for one seat.
    void Confide(int seat, const QString& header, const QString& text, double seconds);
    void TellDeaths(int city, int deraz, int alone, double seconds);

    void BeginDay();
    void Enter(Section section);
    /// Also whenever somebody is revived: the client of the dead allows none until it is told anew.
    void TellOfReactions();
    void Play(Music music);
    /// Takes the floor from whoever has it; -1 gives it to nobody.
    void GiveFloor(int seat);
    void CatchUp(int id, const QList<int>& deadSeats);

    /// 1 is the introduction.
    int Day() const { return m_day; }
    int Floor() const { return m_floor; }
    Section CurrentSection() const { return m_section; }

private:
    struct Posted {
        int id;
        MessageGameType type;
        QString command;
    };

    void Send(int id, const QString& command);

    Room& m_room;
    Steering& m_steering;
    const std::function<void()> m_onMoved;
    QList<Posted> m_posted;
    int m_day = 0;
    int m_floor = -1;
    Section m_section = Section::Talk;
    Music m_music = Music::Reveal;
};

} // namespace Dravelin::Local
