#pragma once

#include <cstdint>

class DrawList;
class Texture;

// The atlas pages that are being shown, one above the other in a single texture of the graphics card, so that pictures
// from several pages go out in one call. The pages of a place that was left make room after some seconds.
namespace PageStack {

void Start();                               // a graphics context is current
void BeginPicture();
void ReadFor(const DrawList& list);         // pages that are missing are read side by side
int LayerOf(const Texture& page);           // it counts as shown
uint32_t Handle();

}
