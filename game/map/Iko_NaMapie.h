#pragma once

#include "engine/animation/Tween.h"
#include "engine/data/Shared.h"
#include "engine/math/Color.h"
#include "engine/math/Rect.h"
#include "engine/math/Vector.h"
#include "engine/object/Component.h"

class SpriteRenderer;
struct Dane_O_Miejscu;

// A place's picture on the map. It breathes while the place can be chosen, and grows when it is.
class Iko_NaMapie : public Component {
public:
    static constexpr int Order = -300;       // after the icons were laid out
    static constexpr float Enlarged = 1.7f;  // times as large when chosen
    static constexpr Color DarkShape{0.26f, 0.2f, 0.46f}, Taken{0.56f, 0.5f, 0.78f};   // tint what is locked, and what has been taken

    Shared<Dane_O_Miejscu> DaneOMiejscu;     // what it shows
    Ref<SpriteRenderer> Sprite;
    Ref<SpriteRenderer> ZdobytySprite;       // the mark of a conquest; may be none
    float marksEnd = 0;                      // so far above its middle, before its scale, reaches what tells of its finds

    static constexpr const char* Number = "Route Order";   // begins the name of what shows its place on the way
    Bounds PictureAndNumber() const;         // in the world

    void SetAsUnlocked();
    void SetAsLocked();                      // a dark shape
    void SetSelectableVisual(bool selectable);
    bool SelectableVisual() const { return selectableVisual; }
    void SetSelectionEnlarged(bool enlarged);
    bool SelectionEnlarged() const { return selectionEnlarged; }
    void SetMapDisplayScale(Vector3 scale);  // the layout's wish, each frame; breath and growth come on top
    float VisualScale() const;
    float FrameWidth() const;                // world units: of the frame around it while it is chosen
    float HeightAbove() const;               // world units from its middle: frame and marks while it is chosen
    void ShowOnTop(bool onTop);              // over the treated picture, with all that it carries
    void RestoreVisualLayer();

    void LateUpdate();
    void OnDestroy();

private:
    bool selectionEnlarged = false, selectableVisual = false;
    Vector3 unselectedScale{1, 1, 1};
    float selectionScale = 1;
    float pulsePhase = 0;                    // radians
    Tween selectionTween;
};
