#pragma once

#include <string>

#include "engine/math/Rect.h"
#include "engine/object/Asset.h"

class Texture;

// In pixels. Borders keep their size when the middle is stretched.
struct SpriteBorders {
    float left = 0, bottom = 0, right = 0, top = 0;
};

// A picture to draw: a piece of a texture with its size and the point it hangs on.
class Sprite : public Asset {
public:
    using Borders = SpriteBorders;
    Ref<Texture> texture;
    Rect rect;                  // pixels in the texture, origin lower left; transparent edges included
    Rect filled;                // the part of `rect` that is really in the texture
    Vector2 pivot;              // pixels from the lower left corner of `rect`
    Borders borders;
    float pixelsPerUnit = 100;

    // By its name in the game, "ship/lamp". What is missing shows a bright checkerboard and one log line.
    static Ref<Sprite> Load(const std::string& name);
    static bool AnyPacked();   // throws when their list is broken
    static bool Exists(const std::string& name);
    static bool Repeats(const std::string& name);        // it tiles without a seam
    // Cut from a texture at run time. Free it with Discard.
    static Ref<Sprite> Make(Ref<Texture> texture, Rect pixels, Vector2 pivot, float pixelsPerUnit = 100, Borders borders = {});

    Vector2 Size() const { return rect.Size() / pixelsPerUnit; }      // world units
    Rect Area() const;                                                // world units around the pivot
    Bounds GetBounds() const { return {Area().Center(), Vector3(Size().x, Size().y, 0.2f)}; }
};
