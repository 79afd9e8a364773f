#pragma once

#include "localserver/service/Services.h"

namespace Dravelin::Local {

/// Everything that stands in for the game's servers, on loopback and on the thread that makes it. Owned by a test or by
/// the program `dravelin-servers`; never part of the client.
class LocalServers : public Services {
public:
    explicit LocalServers(const Options& options);
    LocalServers() : LocalServers(Options()) {}
};

} // namespace Dravelin::Local
