#pragma once

#include "localserver/voice/RelayPort.h"

#include <QObject>

namespace Dravelin::Local {

class Services;

/// Lets people talk in the local rooms.
class VoiceService : public QObject {
public:
    explicit VoiceService(Services& services);

    /// Of every relay.
    RelayFaults faults;
};

} // namespace Dravelin::Local
