#include "protocol/interaction/InteractionCodec.h"

#include "protocol/messages/JsonEnvelope.h"

namespace Dravelin::NewScenariosClient {
namespace {

JsonEnvelope EnvelopeUpTo(qsizetype maximumBytes) {
    return {maximumBytes, "Outgoing payload too large.", "Invalid payload size."};
}

} // namespace

QString InteractionCodec::EncodeObject(const Json& json, qsizetype maximumBytes) {
    return EnvelopeUpTo(maximumBytes).Seal(json);
}

Json InteractionCodec::DecodeObject(QStringView encoded, qsizetype maximumBytes) {
    Json object =
        EnvelopeUpTo(maximumBytes).Open(encoded, {.duplicates = JsonOptions::Duplicates::RejectedIgnoringCase});
    if (!object.is_object())
        throw JsonError("The payload is no object.");
    return object;
}

} // namespace Dravelin::NewScenariosClient
