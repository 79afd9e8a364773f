#include "app/startup/SettingsFile.h"

#include "api/ApiOptions.h"
#include "app/startup/boot/ObbDownloader.h"
#include "assets/AssetDeliveryOptions.h"
#include "assets/DevelopmentSettings.h"
#include "assistant/AssistantSettings.h"
#include "chat/privatechat/PrivateChatOptions.h"
#include "core/Files.h"
#include "core/Setting.h"
#include "engine/platform/Platform.h"
#include "protocol/clans/ClanChatSettings.h"
#include "protocol/rooms/MatchmakerSettings.h"
#include "services/legacy/LinkSettings.h"
#include "settings/ClientSettings.h"
#include "ui/text/TextValues.h"

#include <QStandardPaths>

namespace Dravelin {

namespace {

constexpr qint64 LargestFileBytes = 1024 * 1024;

struct Sections {
    static void Fields(auto&, auto&& field) {
        field("client", Setting<ClientSettings>());
        field("api", Setting<ApiOptions>());
        field("assets", Setting<AssetDeliveryOptions>());
        field("assistant", Setting<Assistant::AssistantSettings>());
        field("privateChat", Setting<PrivateChat::PrivateChatOptions>());
        field("links", Setting<LinkSettings>());
        field("matchmaker", Setting<MatchmakerSettings>());
        field("clanChat", Setting<ClanChatSettings>());
        field("expansion", Setting<ExpansionSettings>());
        field("linux", Setting<LinuxSettings>());
        field("development", Setting<DevelopmentSettings>());
    }
};

} // namespace

void ApplySettings(const Json& settings) {
    FromJson<Sections>(settings, Binding::Exact);
    auto& client = Setting<ClientSettings>();
    if (const QString problem = client.Problem(); !problem.isEmpty())
        throw JsonError("client." + problem.toStdString());
    // A player's own file outlives an upgrade, and would have the new client ask for that upgrade for ever.
    if (client.version.toFloat() < ProjectVersion().toFloat())
        client.version = ProjectVersion();
    const int language = client.language;
    // The first language is always there, and most starts need not read the texts for this.
    if (language > 0 && language >= TextValues::LanguageCount())
        throw JsonError("client.language: there are no texts in this language");
}

QString FindSettingsFile() {
    const QString name = "dravelin/settings.json";
    const QString found = QStandardPaths::locate(QStandardPaths::GenericConfigLocation, name);
    return found.isEmpty() ? QStandardPaths::writableLocation(QStandardPaths::GenericConfigLocation) + '/' + name
                           : found;
}

std::optional<QString> LoadSettingsFile(const QString& path) {
    const std::optional<QByteArray> content = ReadFile(path, LargestFileBytes);
    if (!content)
        return QString("%1: the settings file cannot be read; name one with --config.").arg(path);
    try {
        ApplySettings(ParseJson(*content));
        return std::nullopt;
    } catch (const JsonError& error) {
        return path + ": " + error.what();
    }
}

} // namespace Dravelin
