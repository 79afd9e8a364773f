#pragma once

#include "core/Record.h"

namespace Dravelin {

/// Where a deployment's links lead; reached through `Setting<LinkSettings>()`. An empty one has no button.
struct LinkSettings {
    /// The store's deep link, up to where the game's package name follows, and the package of the store itself.
    QString bazaarDetailsPrefix;
    QString bazaarPackage;
    /// The pages that an invitation names, by store.
    QString bazaarDownload;
    QString maiketDownload;
    QString ownDownload;

    QString website;
    QString instagram;
    QString secondInstagram;
    QString telegramChannel;
    QString telegramGroup;
    QString rubino;
    QString rubikaChannel;
    QString rubikaGroup;
    QString rubikaLive;
    QString youtube;
    QString aparat;

    QString supportChat;
    QString reportChat;
    QString supportEmail;
    QString supportSms;

    RECORD(bazaarDetailsPrefix, bazaarPackage, bazaarDownload, maiketDownload, ownDownload, website, instagram,
           secondInstagram, telegramChannel, telegramGroup, rubino, rubikaChannel, rubikaGroup, rubikaLive, youtube,
           aparat, supportChat, reportChat, supportEmail, supportSms)
};

} // namespace Dravelin
