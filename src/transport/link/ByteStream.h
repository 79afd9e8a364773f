#pragma once

#include "transport/link/MessageChannel.h"

namespace Dravelin {

/// Connects over plain TCP. The channel's messages are the bytes as they arrive, cut anywhere.
std::unique_ptr<MessageChannel> OpenByteStream(const QString& host, quint16 port, MessageChannel::Handler handle);

} // namespace Dravelin
