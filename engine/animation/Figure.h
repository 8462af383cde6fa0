#pragma once

#include <string>
#include <vector>

#include "engine/math/Vector.h"

// How the parts of a drawn figure stand together, as the picture packer read it from the drawing. World units, y up, the
// origin on the ground between the feet.
struct FigurePart {
    std::string name;      // "head"; its picture is "<figure>/head"
    std::string parent;
    std::string skin;      // empty: part of the neutral figure
    Vector2 pivot;
};

struct Figure {
    std::vector<FigurePart> parts;   // the back one first

    const FigurePart* Find(const std::string& part) const;
    static const Figure* Load(const std::string& name);   // none when there is no such figure
};
