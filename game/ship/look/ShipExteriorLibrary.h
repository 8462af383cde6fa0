#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/math/Rect.h"
#include "engine/object/Asset.h"

class Material;
class Sprite;

// The pictures of the closed hull ("ShipExterior/Library"), or of the ship as a miniature ("ShipIntro/Kit").
class ShipExteriorLibrary : public Asset {
public:
    // What covers the decoration or room of a template. LocalRect is its place there, from its lower left corner.
    struct Decoration {
        std::string PrefabName;
        Ref<::Sprite> Sprite;
        Rect LocalRect;
    };
    enum class IntroDecorationKind { Strip, Corner, Engine };
    // What a decoration becomes in the miniature.
    struct IntroDecoration {
        std::string PrefabName;
        Rect LocalRect;
        IntroDecorationKind Kind = IntroDecorationKind::Strip;
        bool FlipX = false, FlipY = false;
    };

    // The closed hull stretches the first panel over each room. The miniature has four of them and a bare one for
    // narrow places and strips along an edge.
    std::vector<Ref<Sprite>> Panels;
    std::vector<Ref<Sprite>> Details;           // windows and hatches, one a room
    Ref<Sprite> Indicator;                      // navigation light
    Ref<Sprite> ThrusterMount;                  // miniature: holds an engine that stands off the hull
    // The miniature takes them by their place (ShipIntroModel.cpp): fillet, bow, engine, dish; then what makes it prettier.
    std::vector<Decoration> Decorations;
    std::vector<Decoration> RoomExtensions;     // what sticks out of a room
    Ref<::Material> Material;
    std::vector<IntroDecoration> IntroDecorations;

    bool TryGetDecoration(std::string_view instanceName, Decoration& decoration) const;   // false: nothing covers it
};

// A copy's name without what copying adds to it.
std::string TemplateNameOf(std::string_view instanceName);
