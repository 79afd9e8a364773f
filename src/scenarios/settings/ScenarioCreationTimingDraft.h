#pragma once

#include "protocol/interaction/InteractionCapabilities.h"
#include "protocol/records/TalkTime.h"

namespace Dravelin::NewScenariosClient {

/// The clocks that a player has set for the next room, for each scenario whose server says what they may be.
///
/// `precise` tells whether that server takes fractions of a second. What fails gives none, and `error` is for the
/// player.
class ScenarioCreationTimingDraft {
public:
    struct Clock {
        const char16_t* key;
        int TalkTime::* value;
    };
    /// As they follow each other in the message that makes a room, and in the panel.
    static constexpr std::array<Clock, 8> Clocks{{{u"timing.introductionMs", &TalkTime::timeMoarefe},
                                                  {u"timing.challengeMs", &TalkTime::timeChalenge},
                                                  {u"timing.talkMs", &TalkTime::timeTurnNormal},
                                                  {u"timing.defenceMs", &TalkTime::timeDefaiie},
                                                  {u"timing.lastWordsMs", &TalkTime::timeKalamAkhar},
                                                  {u"timing.chaosMs", &TalkTime::timeChaous},
                                                  {u"timing.derazMs", &TalkTime::timeNightDeraz},
                                                  {u"timing.cityMs", &TalkTime::timeNightCity}}};

    void Clear() { m_edits.clear(); }
    void Reset(int scenarioId) { m_edits.remove(scenarioId); }

    /// What the panel shows.
    std::optional<TalkTime> TryGetDisplayValues(const InteractionScenarioCatalogEntry& descriptor,
                                                QString& error) const;
    /// What a room can be made with.
    std::optional<TalkTime> TryResolve(const InteractionScenarioCatalogEntry& descriptor, bool precise,
                                       QString& error) const;
    /// Takes the eight texts that were typed, all or none.
    std::optional<TalkTime> TryApply(const InteractionScenarioCatalogEntry& descriptor, bool precise,
                                     const QStringList& texts, QString& error);

    /// Whether the server leaves that clock to the player.
    static bool MayEdit(const InteractionScenarioCatalogEntry& descriptor, qsizetype clock);
    static QString Seconds(int milliseconds);
    static QStringList Texts(const TalkTime& time);
    /// Puts the exact clocks in place of the whole seconds of a message from Message::CreateMessageCreateRoom.
    static QString ApplyWireTimes(const QString& message, const TalkTime& time);

private:
    using Edits = QMap<QString, int>;

    static std::optional<TalkTime> ReadValues(const InteractionScenarioCatalogEntry& descriptor, const Edits& edits,
                                              QString& error);
    static std::optional<TalkTime> Resolve(const InteractionScenarioCatalogEntry& descriptor, const Edits& edits,
                                           bool precise, QString& error);

    QMap<int, Edits> m_edits;
};

} // namespace Dravelin::NewScenariosClient
