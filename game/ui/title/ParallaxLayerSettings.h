#pragma once

#include <string>
#include <vector>

#include "engine/math/Color.h"
#include "engine/math/Vector.h"
#include "engine/object/Component.h"

class Sprite;

// Which part of the layered document a layer shows; None: a picture of its own.
enum class PsdArtworkPlane { None, Background, Characters, Foreground };

// One layer of the title picture. Lengths are canvas units.
struct ParallaxLayerSettings {
    std::string layerName = "New Layer";
    bool enabled = true;
    PsdArtworkPlane psdArtworkPlane = PsdArtworkPlane::None;
    std::vector<std::string> psdLayerNames;   // of the plane's pictures only these; empty: all
    Ref<Sprite> sprite;                       // none: the one at `resourcePath`
    std::string resourcePath;
    Vector2 anchor{0.5f, 0.5f};         // where it hangs in the view, and by which point of itself
    Vector2 offset;                     // from there, as far as it goes on covering the view
    float scale = 1.08f;                // of the size that just covers the screen; more where the edges need it
    Vector2 parallaxStrength{10, 10};   // how far it moves against a pointer at the edge
    Color tint;
    bool hideInSaveSlots = false;
    Ref<Sprite> saveSlotsSprite;   // instead of the usual one there

    const std::string& LayerName() const;
    Vector2 Anchor() const { return {Clamp01(anchor.x), Clamp01(anchor.y)}; }
    float Scale() const { return std::max(scale, 0.05f); }
    bool UsesPsdArtwork() const { return psdArtworkPlane != PsdArtworkPlane::None; }
    Ref<Sprite> ResolveSprite();
    Ref<Sprite> ResolveSpriteForScreen(bool showingSaveSlots);
};

// How a figure stands about: it breathes, sways, and blinks if it has a picture of closed eyes.
struct FigureMotion {
    float breath = 0.012f;    // part of its height that it grows, from its pivot up
    Vector2 sway;             // canvas units
    float turn = 0;           // degrees
    float seconds = 3;        // for once there and back
    float phase = 0;          // 0 to 1
    Ref<Sprite> closedEyes;   // laid over it for a moment
};

// On a picture of the layered document it says how that moves; on the title screen it moves it.
class TitleActor : public Component {
public:
    FigureMotion motion;
    void Start();
    void Update();

private:
    Vector2 place;
    Ref<Object> lids;
    float nextBlink = 1;   // s of real time
};
