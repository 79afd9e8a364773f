#pragma once

#include "localserver/accounts/AccountStore.h"
#include "localserver/https/HttpServer.h"

namespace Dravelin::Local {

/// Answers the calls about an account's own items: listing, buying, wearing, and the state after a change.
void ServeCustomization(HttpServer& server, AccountStore& accounts);

} // namespace Dravelin::Local
