#pragma once

#include "protocol/messages/MessageType.h"

#include <QVariantMap>

#include <span>

namespace Dravelin {

/// Something a player does to a seat by dropping a token on its card.
struct Ability {
    /// What the token's colour says at a glance.
    enum class Tone { Harm, Help, Inquiry, Trick, Fate };
    enum class Use {
        /// Offered at night; waits in the confirm list.
        Night,
        /// Offered by day, in a tray that the end of the night's actions leaves alone; waits in the confirm list.
        DayShot,
        /// The speaker's; sent at once.
        Talk,
    };

    MessageGameType type;
    const char* title;
    /// The name of a glyph in the icon font.
    const char* emblem;
    Tone tone;
    Use use = Use::Night;

    /// The properties that a token's face takes.
    QVariantMap Look() const;

    static std::span<const Ability> All();
    /// None for an action that has no token.
    static const Ability* Find(MessageGameType type);
};

/// Whether a panel asks for a second value, a role or a code, before the command is sent.
bool IsCompletedInPanel(MessageGameType type);

} // namespace Dravelin
