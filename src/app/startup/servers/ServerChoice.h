#pragma once

#include "services/records/LoginData.h"
#include "services/records/ServerModel.h"

namespace Dravelin {

/// The servers that this account may use, in the order in which they are listed. Staff see them all.
QList<ServerModel> ServersFor(const LoginData& account, bool isInClan, float clientVersion,
                              const QList<ServerModel>& servers);

} // namespace Dravelin
