#pragma once

#include "voice/wire/SharedVoiceSession.h"

namespace Dravelin {

/// A server's answer to the client's voice capabilities: how its rooms talk. The mode is PerStream, the older voice, or
/// SharedPorts.
struct VoiceCapabilityReply {
    int version = 0;
    QString mode;
    bool supported = false;
    bool required = false;
    bool orderedSessionIds = false;
    int voiceProtocolVersion = 0;
    bool microphoneCloseEcho = false;
    QString payloadFormat;

    RECORD(version, mode, supported, required, orderedSessionIds, voiceProtocolVersion, microphoneCloseEcho,
           payloadFormat)
};

/// A room's answer to the request for a voice session. It holds a secret: never log it.
struct VoiceSessionReply {
    int version = 0;
    /// "ready" brings a session; "no-membership" and "revoked" end the one there was, and any other refuses for good.
    QString status;
    std::optional<SharedVoiceSession> session;

    RECORD(version, status, session)
};

} // namespace Dravelin
