#pragma once

#include <QList>

/// The guide to the game's own scenarios, in its own words.
namespace Dravelin::Local::OwnGuide {

struct Entry {
    const char* summary;
    const char* guide;
    /// Of a newer scenario, in the order of their ids from 1. The plain citizen is the same everywhere, and the classic
    /// roles have the texts of the client's own help.
    QList<const char*> roles;
};

/// One of the eight classic scenarios that have a guide.
const Entry& OfClassic(int scenario);
const Entry& OfNewer(int scenario);

} // namespace Dravelin::Local::OwnGuide
