/*
 * Looks up the cover for an object by the name of its template, which it gets by stripping the
 * marks of copying and the outer spaces from the object's name.
 */
#include "game/ship/look/ShipExteriorLibrary.h"

#include <algorithm>

#include "engine/object/Describe.h"
#include "engine/render/Material.h"
#include "engine/render/Sprite.h"

DESCRIBE_ENUM(ShipExteriorLibrary::IntroDecorationKind, Strip, Corner, Engine)
DESCRIBE(ShipExteriorLibrary::Decoration, PrefabName, Sprite, LocalRect)
DESCRIBE(ShipExteriorLibrary::IntroDecoration, PrefabName, LocalRect, Kind, FlipX, FlipY)
DESCRIBE(ShipExteriorLibrary, Panels, Details, Indicator, ThrusterMount, Decorations, RoomExtensions, Material, IntroDecorations)

std::string TemplateNameOf(std::string_view instanceName) {
    static constexpr std::string_view Added = "(Clone)";
    std::string name(instanceName);
    // Searches from the start after each cut, so copies of copies lose all their marks: "
    // Lamp(Clone) (Clone)" becomes "Lamp".
    for (size_t at = name.find(Added); at != std::string::npos; at = name.find(Added)) name.erase(at, Added.size());
    size_t first = name.find_first_not_of(' ');
    if (first == std::string::npos) return {};
    return name.substr(first, name.find_last_not_of(' ') - first + 1);
}

bool ShipExteriorLibrary::TryGetDecoration(std::string_view instanceName, Decoration& decoration) const {
    std::string name = TemplateNameOf(instanceName);
    auto found = std::find_if(Decorations.begin(), Decorations.end(), [&](const Decoration& one) { return one.PrefabName == name; });
    // The result is overwritten also when nothing is found. An entry whose picture is gone counts
    // as not found too.
    decoration = found == Decorations.end() ? Decoration() : *found;
    return decoration.Sprite.Alive();
}
