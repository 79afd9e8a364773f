#include "localserver/scenarios/settings/RoomSettings.h"

#include "localserver/scenarios/book/ScenarioBook.h"
#include "scenarios/settings/ScenarioCreationTimingDraft.h"

namespace Dravelin::Local {
namespace {

using namespace NewScenariosClient;

TalkTime ClocksOf(const ScenarioRoomSettingsDraft& draft) {
    TalkTime clocks;
    for (const auto& [key, value] : ScenarioCreationTimingDraft::Clocks)
        clocks.*value = draft.NumberValue(QString::fromUtf16(key));
    return clocks;
}

} // namespace

RoomSettings::RoomSettings(Room& room) : QObject(&room), m_room(room) {
    room.Answer(MessageType::InteractionRoomSettings, [this](Peer& peer, const RoomMessage& request) {
        if (!m_room.IsOwnedBy(*peer.account))
            peer.Send(Message::Create(MessageType::AccessBlocked));
        else if (m_room.Game() || !Change(request.Text(0)))
            peer.Send(Message::Create(MessageType::Failed));
        else
            m_room.Broadcast(Current().BuildMessage());
        return true;
    });
}

ScenarioRoomSettingsDraft& RoomSettings::Current() {
    const int scenario = m_room.Plan().record.SenarioIndex;
    if (m_draft.Descriptor() && m_draft.Descriptor()->ScenarioId == scenario)
        return m_draft;
    m_draft.SetDescriptor(ScenarioBook::Of(scenario));
    m_draft.ApplySnapshot({.ScenarioId = scenario});
    const TalkTime byDefault = ClocksOf(m_draft);
    for (const auto& [key, value] : ScenarioCreationTimingDraft::Clocks) {
        QString refusal;
        if (const int milliseconds = m_room.Plan().clocks.*value; milliseconds != byDefault.*value)
            m_draft.SetNumber(QString::fromUtf16(key), milliseconds, refusal);
    }
    return m_draft;
}

bool RoomSettings::Change(const QString& encoded) {
    try {
        if (QString refusal; !Current().TryApplyPreset(InteractionRoomSettingsSnapshot::Decode(encoded), refusal))
            return false;
    } catch (const JsonError&) {
        return false;
    }
    m_room.SetClocks(ClocksOf(m_draft));
    return true;
}

} // namespace Dravelin::Local
