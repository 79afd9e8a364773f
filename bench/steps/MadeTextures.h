#pragma once

namespace Dravelin::MadeTextures {

/// All that Qt Quick has made in this process: for pictures, letters and layers.
int Count();
/// With their mipmaps.
double Megabytes();

} // namespace Dravelin::MadeTextures
