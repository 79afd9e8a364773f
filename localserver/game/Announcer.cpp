#include "localserver/game/Announcer.h"

#include "localserver/game/Steering.h"
#include "localserver/rooms/Room.h"

namespace Dravelin::Local {
namespace {

using Type = MessageGameType;

constexpr int OnTheTable = 0;
constexpr int InAPanel = 1;

/// How a section is named on the wire: by the phase command, and by the snapshot.
struct SectionCode {
    int phase;
    int cycle;
    int section;
    const char* name;
};

SectionCode CodeOf(Announcer::Section section) {
    constexpr SectionCode codes[] = {{1, 1, 1, "Talk"}, {1, 1, 2, "Vote"},  {6, 1, 6, "LastDay"},
                                     {2, 2, 1, "Dusk"}, {3, 2, 2, "Deraz"}, {4, 2, 3, "City"}};
    return codes[int(section)];
}

int Milliseconds(double seconds) {
    return qRound(seconds * 1000);
}

} // namespace

void Announcer::Send(int id, const QString& command) {
    if (id == Everybody)
        m_room.TellAll(command);
    else
        m_room.Tell(id, command);
}

void Announcer::Retract(MessageGameType type, std::optional<int> id) {
    m_posted.removeIf([&](const Posted& posted) { return posted.type == type && posted.id == id.value_or(posted.id); });
}

void Announcer::Say(const QString& text, double seconds, std::optional<Line> spoken) {
    const QString voices = spoken ? ToWireJson(QStringList{QString::number(int(*spoken))}) : QString();
    Tell(Everybody, Type::textMessageAllPlayer, text, "", OnTheTable, Milliseconds(seconds), voices);
}

void Announcer::Confide(int seat, const QString& header, const QString& text, double seconds) {
    Tell(seat, Type::textMesagetoPlayer, seat, text, header, InAPanel, Milliseconds(seconds), "");
}

void Announcer::TellDeaths(int city, int deraz, int alone, double seconds) {
    const QStringList voices{"109s1", "70", QString::number(city), "78", QString::number(deraz), "76", "109s2"};
    Tell(Everybody, Type::textMessageAllPlayer, "", "", OnTheTable, 0, ToWireJson(voices));
    Tell(Everybody, Type::InquiryResault, city + deraz + alone, city, deraz, alone, Milliseconds(seconds));
}

void Announcer::BeginDay() {
    ++m_day;
    Enter(Section::Talk);
}

void Announcer::Enter(Section section) {
    m_section = section;
    const SectionCode code = CodeOf(section);
    m_steering.Enter(m_day, code.cycle == 1 ? "Day" : "Night", code.name);
    if (section == Section::Talk)
        Tell(Everybody, Type::NumberDay, m_day);
    Tell(Everybody, Type::SetTimeGame, code.phase);
    TellOfReactions();
    m_onMoved();
}

void Announcer::TellOfReactions() {
    Tell(Everybody, Type::EnableReact, m_section == Section::Talk || m_section == Section::LastDay);
}

void Announcer::Play(Music music) {
    m_music = music;
    Tell(Everybody, Type::SoundFX, int(music));
}

void Announcer::GiveFloor(int seat) {
    if (m_floor != Seats::None)
        Tell(Everybody, Type::UnSelectPlayer, m_floor);
    m_floor = seat;
    if (m_floor != Seats::None)
        Tell(Everybody, Type::SelectPlayer, m_floor);
    m_onMoved();
}

void Announcer::CatchUp(int id, const QList<int>& deadSeats) {
    const SectionCode code = CodeOf(m_section);
    Tell(id, Type::CurentStateGamePlayer, code.cycle, m_day, code.section, m_floor, ToWireJson(deadSeats),
         ToWireJson(m_room.AwaySeats()), int(m_music));
    // The client keeps a day shot over a short loss of its link, and the shot may be over by now.
    Tell(id, Type::ClearActionPanelDay);
    for (const Posted& posted : std::as_const(m_posted)) {
        if (posted.id == id || posted.id == Everybody)
            Send(id, posted.command);
    }
}

} // namespace Dravelin::Local
