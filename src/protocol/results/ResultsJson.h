#pragma once

#include "protocol/results/GameResults.h"

/// Reads the backend's answers about finished games. An answer that is not the one asked for, or that contradicts
/// itself, is refused whole by a JsonError.
namespace Dravelin::Results::ResultsJson {

Scoreboard Board(const QString& text, QUuid expected);
PersonalResult Mine(const QString& text, QUuid expected, int user);
/// `cursor` is that of the question, -1 for the first page.
HistoryPage History(const QString& text, qint64 cursor);
/// The answer to a question, or, if not `isQuery`, to a vote.
RatingStatus Rating(const QString& text, QUuid expected, bool isQuery);

/// Throws a JsonError unless the two tell the same of one game.
void Match(const Scoreboard& board, const PersonalResult& mine);

} // namespace Dravelin::Results::ResultsJson
