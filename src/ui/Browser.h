#pragma once

#include <QUrl>

namespace Dravelin {

/// Opens a page outside the game, and tells the player when that fails.
void OpenInBrowser(const QUrl& address);

} // namespace Dravelin
