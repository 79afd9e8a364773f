#pragma once

namespace Dravelin::Local {

/// Fills in how people talk on the local servers, in a server's record or a matchmaker's offer.
template <class Record>
Record WithVoiceSettings(Record record) {
    record.VoipBitrate = 24'000;
    record.VoipFrameCount = 2;
    record.VoipGainProcess = true;
    record.VoipAutoGain = true;
    record.VoipBuferprecent = 50;
    record.VoipBuferLength = 9600;
    return record;
}

} // namespace Dravelin::Local
