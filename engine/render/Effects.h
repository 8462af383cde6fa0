#pragma once

struct PictureLook;
struct Target;

// Passes over whole pictures.
namespace Effects {

void Apply(const PictureLook& look, const Target& from, const Target& to);
void Soften(const Target& target);   // blurs it by a few pixels, in place
void Lay(const Target& picture, float strength, const Target& over);   // strength 1: hides what is there

}
