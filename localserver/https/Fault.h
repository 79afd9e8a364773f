#pragma once

#include "localserver/https/HttpMessage.h"

namespace Dravelin::Local {

/// A way for the server to misbehave, for tests: `Https().SetFault("services/GetTime", Fault::Dropped())`.
struct Fault {
    enum class Kind { Late, Dropped, Lost, CutOff, Endless, Answer };

    Kind kind;
    Response answer;

    /// The request is carried out; its answer waits for `HttpServer::ReleaseLateAnswers`.
    static Fault Late() { return {Kind::Late}; }
    /// The connection is closed and the request is not carried out.
    static Fault Dropped() { return {Kind::Dropped}; }
    /// The request is carried out, and then the connection is closed without an answer.
    static Fault Lost() { return {Kind::Lost}; }
    /// The connection is closed after half of the answer's body.
    static Fault CutOff() { return {Kind::CutOff}; }
    /// A body that never ends.
    static Fault Endless() { return {Kind::Endless}; }
    /// This answer is given and the request is not carried out.
    static Fault Answer(Response answer) { return {Kind::Answer, std::move(answer)}; }
    static Fault Status(int status, const QString& body = {}) { return Answer(Response::Text(body, status)); }
    /// Status 200 with a body that is neither JSON nor UTF-8.
    static Fault Rubbish() { return Answer(Response::Bytes("<html>\xff\xfe{[\"|\x01")); }
};

} // namespace Dravelin::Local
