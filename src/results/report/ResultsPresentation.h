#pragma once

#include <QString>

namespace Dravelin {
struct ApiError;
}

/// What the screens of a finished game say.
namespace Dravelin::Results::ResultsPresentation {

/// A server's text on one line, without markup and without marks that turn its surroundings around. "—" when nothing is
/// left; never much longer than 160 characters.
QString Clean(const QString& value);
/// The first `limit` characters as a reader counts them, with "…" for the rest.
QString Short(const QString& value, int limit);
QString Number(qint64 value);
/// Minutes and seconds.
QString Duration(qint64 seconds);

/// A game's kind: "friendly", "public" or "official".
QString Kind(const QString& value);
QString Side(int value);
QString Scenario(int id);
/// The scenario's own name for it, if it has one.
QString Ability(int scenario, const QString& code);
QString Rule(const QString& code);
/// One of `StatKeys`.
QString Stat(const QString& key);
/// How far the prizes of a public competition are.
QString PublicState(const QString& state);

/// Why a request failed. `isPrivate`: it was for what only the game's members may see.
QString Error(const ApiError& error, bool isPrivate);

} // namespace Dravelin::Results::ResultsPresentation
