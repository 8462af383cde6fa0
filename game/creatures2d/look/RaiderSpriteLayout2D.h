#pragma once

#include <vector>

#include "engine/math/Rect.h"
#include "engine/object/Component.h"
#include "game/creatures2d/Creatures2D.h"

class Sprite;
class SpriteRenderer;
struct CreatureTuning;

enum class RaiderSpriteMode2D {
    HorizontalSliced,   // the middle stretches along the bone, the ends keep their shape
    RigidWidth,         // as long as the bone
    RigidFit            // as large as fits length and height
};

// Makes one set of sprites fit creatures of every shape and size, by the pixels of the art: where its joints lie, which
// part may stretch. Decorations stay where they belong on the fitted part.
class RaiderSpriteLayout2D : public Component {
public:
    static constexpr int Order = CreatureOrder::Sizing;

    struct Binding {
        Ref<CreatureRigPart2D> part;
        RaiderSpriteMode2D mode = RaiderSpriteMode2D::HorizontalSliced;
        Vector2 sizeMultiplier{1, 1};
        float startInsetPixels = 0, endInsetPixels = 0;   // art before the first joint and behind the second one
        float axisY = 0.5f;                               // share of the height below the bone
        Vector2 artOffset;
        float footBottomPaddingPixels = 3;                // empty pixels below a sole

        // Found by the layout.
        float drawnFor = 0;                               // that size of the creature
        Ref<Sprite> sprite;
        Vector2 nativeSize, pivot;                        // world units; 0 to 1
        float left = 0, right = 0;                        // borders in world units
        Rect rendered;
    };
    struct Decoration {
        Ref<SpriteRenderer> renderer;
        Ref<Object> layoutRoot;                           // placed instead of the renderer
        int bindingIndex = 0;
        Vector2 anchor{0.5f, 0.5f};                       // in the fitted part, 0 to 1
        Vector2 offset;
        float relativeHeight = 0.6f;                      // of the fitted part's
    };

    bool followTuning = true;
    float legThickness = 0.18f;
    std::vector<Binding> bindings;
    std::vector<Decoration> decorations;

    void Apply(const CreatureTuning& tuning, float size, bool runtime);
    void ApplyNow();
    static void SolveSlice(float length, float height, Vector2 sourceSize, Vector4 border, float a, float b, bool fromJoint,
                           Vector2& rendererSize, float& uniformScale, float& left);

    void OnCreate();
    void LateUpdate();

private:
    struct Target;
    Ref<ProceduralCreature2D> creature;
    bool TargetOf(const Binding& binding, const CreatureTuning& t, float size, bool runtime, Target& target) const;
    static void ChooseLines(Binding& binding, float size);
    static void Fit(Binding& binding, const Target& target);
    void Decorate(const Decoration& decoration) const;
};

enum class CreatureSpriteResizeMode2D { ScaleTransform, Sliced };

// The simpler way: scales each part's art by the length that it was drawn for.
class CreatureSpriteDimensions2D : public Component {
public:
    static constexpr int Order = CreatureOrder::Sizing;

    struct Binding {
        Ref<CreatureRigPart2D> part;
        float sourceSpan = 1, sourceHeight = 1;           // of the art at scale 1
        Vector2 sizeMultiplier{1, 1};
        CreatureSpriteResizeMode2D resizeMode = CreatureSpriteResizeMode2D::ScaleTransform;
        float slicedFixedHeight = 0;                      // 0: as high as the part
        Ref<Object> jointCap;
        float jointSourceSize = 1;
    };

    bool followTuning = true;
    std::vector<Binding> bindings;
    float legPlateThickness = 0.18f, jointDiameter = 0.19f, soleHeight = 0.17f;

    void Apply(const CreatureTuning& tuning, float size, bool runtime);
    void ApplyNow();

    void OnCreate();
    void LateUpdate();

private:
    Ref<ProceduralCreature2D> creature;
    bool SizeOf(const Binding& binding, const CreatureTuning& t, float size, bool runtime, Vector2& result) const;
};
