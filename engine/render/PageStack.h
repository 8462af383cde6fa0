#pragma once

#include <cstdint>

class DrawList;
class Texture;

// All atlas pages, one above the other in a single texture of the graphics card, so that pictures from several pages go out
// in one call. A page is sent when it is first shown, or before that, in the time that pictures leave.
namespace PageStack {

void Start();                               // a graphics context is current
void BeginPicture();
void ReadFor(const DrawList& list);         // pages that are missing are read side by side
int LayerOf(const Texture& page);
uint32_t Handle();

}
