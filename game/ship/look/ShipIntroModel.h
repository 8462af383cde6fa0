#pragma once

#include <string>
#include <vector>

#include "engine/math/Rect.h"
#include "engine/object/Object.h"
#include "game/ship/look/ShipExteriorLibrary.h"

// The ship as a miniature seen from outside, made of its rooms' rectangles.
namespace ShipIntroModel {

// A decoration on the hull that the miniature shows.
struct OutlinePart {
    std::string Name;   // of its template
    Rect Bounds;        // in the world
    ShipExteriorLibrary::IntroDecorationKind Kind = ShipExteriorLibrary::IntroDecorationKind::Strip;
    bool FlipX = false, FlipY = false;
};

inline constexpr const char* FlamesName = "Engine flames";

// None when there is nothing to show. Without an outline it draws round edges and engines by itself; an empty one means
// that the ship has neither. The hull's middle lies on the model's place.
Ref<Object> Create(const std::vector<Rect>& rooms, const Ref<ShipExteriorLibrary>& kit, const Ref<Object>& parent, const std::vector<OutlinePart>* outline);
Bounds BoundsOf(const Ref<Object>& model);   // of all its pictures

}
