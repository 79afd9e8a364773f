#pragma once

#include "localserver/https/HttpServer.h"

namespace Dravelin::Local {

/// Answers "services/GetTime" from the backend's clock, which stands in a zone of its own.
void ServeClock(HttpServer& server);

/// Wraps a handler so that a request without a time token of the last or next two minutes gets status 401.
Handler WithTimeToken(Handler handler);

} // namespace Dravelin::Local
