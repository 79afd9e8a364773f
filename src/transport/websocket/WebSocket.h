#pragma once

#include "transport/link/MessageChannel.h"

namespace Dravelin {

class PinnedCertificateHandler;

struct WebSocketOptions {
    enum Format { Text, Binary };

    /// A ws or wss address.
    QString url;
    /// The form of all messages in both directions. One of the other form from the peer fails the connection, as does
    /// one of more than `maxMessageBytes`.
    Format format = Text;
    qsizetype maxMessageBytes = 0;
    /// When set it takes the place of the system's chain of trust. A server that it refuses gets no byte of a request.
    std::shared_ptr<const PinnedCertificateHandler> certificateHandler;
};

/// Connects. How long that may take is the caller's to limit: it destroys the channel.
std::unique_ptr<MessageChannel> OpenWebSocket(const WebSocketOptions& options, MessageChannel::Handler handle);

} // namespace Dravelin
