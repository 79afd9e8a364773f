#pragma once

#include <QString>

/// How a player's counters are worded, on the own profile and on anybody's card.
namespace Dravelin::AccountTexts {

inline QString Games(int count) {
    return QString("%1 بازی").arg(count);
}

inline QString Minutes(int count) {
    return QString("%1 دقیقه ").arg(count);
}

inline QString People(int count) {
    return QString("%1 نفر").arg(count);
}

inline QString PublicCode(int id) {
    return QString("#%1").arg(id);
}

} // namespace Dravelin::AccountTexts
