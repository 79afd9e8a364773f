#pragma once

#include "protocol/interaction/InteractionCapabilities.h"
#include "protocol/interaction/InteractionProjection.h"

namespace Dravelin::NewScenariosClient {

/// The envelope of everything that belongs to a newer scenario or to the management of a room: JSON in UTF-8 in Base64.
/// Member names are read in any case, unknown members are passed over, and missing ones keep their defaults. Every
/// failure is a JsonError.
class InteractionCodec {
public:
    static constexpr qsizetype MaximumProjectionBytes = 48'000;
    static constexpr qsizetype MaximumReplyBytes = 4'096;

    template <class T>
    static QString Encode(const T& value, qsizetype maximumBytes) {
        return EncodeObject(ToJson(value), maximumBytes);
    }
    template <class T>
    static T Decode(QStringView encoded, qsizetype maximumBytes) {
        return FromJson<T>(DecodeObject(encoded, maximumBytes), Binding::Packet);
    }
    static Json DecodeObject(QStringView encoded, qsizetype maximumBytes);

    static InteractionProjection DecodeProjection(QStringView encoded) {
        return Decode<InteractionProjection>(encoded, MaximumProjectionBytes);
    }
    static InteractionReceipt DecodeReceipt(QStringView encoded) {
        return Decode<InteractionReceipt>(encoded, MaximumReplyBytes);
    }
    static InteractionCapabilityResponse DecodeCapabilities(QStringView encoded) {
        return Decode<InteractionCapabilityResponse>(encoded, MaximumProjectionBytes);
    }

private:
    static QString EncodeObject(const Json& json, qsizetype maximumBytes);
};

} // namespace Dravelin::NewScenariosClient
