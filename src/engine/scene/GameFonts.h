#pragma once

/// The fonts that texts are drawn with: the game's own, and last one that has the letters of most other scripts.
namespace Dravelin::GameFonts {

/// Hides all other fonts from this process, before its application object is made. Qt would search through them for
/// each script that another player's text holds, anew for each size, and some letters halted the client for seconds.
void HideOthers();

/// Makes them the application's.
void Use();

} // namespace Dravelin::GameFonts
