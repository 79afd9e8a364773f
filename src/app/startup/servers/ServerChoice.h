#pragma once

#include "protocol/records/LoginData.h"
#include "protocol/records/ServerModel.h"

namespace Dravelin {

/// The servers that this account may use, in the order in which they are listed. Staff see them all.
QList<ServerModel> ServersFor(const LoginData& account, bool isInClan, float clientVersion,
                              const QList<ServerModel>& servers);

} // namespace Dravelin
