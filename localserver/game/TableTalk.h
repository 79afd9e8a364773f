#pragma once

#include "localserver/game/Cast.h"
#include "protocol/records/TalkTime.h"

namespace Dravelin::Local {

class Room;

enum class Speech { Introduction, Turn, Challenge, Defence, LastWord };

/// How long a person may speak.
double SecondsFor(Speech speech, const TalkTime& clocks);

/// What a simulated player says.
struct Remark {
    QString words;
    /// Whom it is about, if anybody.
    Player* subject = nullptr;
    bool accuses = false;

    QString Written() const { return subject ? words.arg(subject->name) : words; }
    /// No voice knows the names.
    QString Spoken() const { return QString(words).replace("%1", "او"); }
};

Remark RemarkOf(const Player& speaker, Speech speech, Cast& cast);

/// Some of the simulated players like or dislike what is being said, or send an emoji.
void ReactAtRandom(Room& room, Cast& cast, int speaker);

} // namespace Dravelin::Local
