/*
 * Fits a creature's sprites to its tuning, either by the pixels of the art or by the spans it was
 * drawn for. In both components LateUpdate applies the live tuning of a ready creature, while
 * ApplyNow also serves one that isn't ready yet. Apply walks the bindings, turns the kind of each
 * part into a wanted size, and then sets the renderer and its transform. The pixel layout also
 * keeps the rectangle where each part's art landed, which the decorations need afterwards. The
 * span layout leaves positions alone and changes only sizes and scales.
 */
#include "game/creatures2d/look/RaiderSpriteLayout2D.h"

#include <string_view>

#include "engine/object/Describe.h"
#include "engine/render/Sprite.h"
#include "engine/render/SpriteRenderer.h"
#include "game/creatures2d/body/ProceduralCreature2D.h"
#include "game/creatures2d/look/CreatureVisualRig2D.h"

using LayoutBinding = RaiderSpriteLayout2D::Binding;
using LayoutDecoration = RaiderSpriteLayout2D::Decoration;
using DimensionsBinding = CreatureSpriteDimensions2D::Binding;

DESCRIBE_ENUM(RaiderSpriteMode2D, HorizontalSliced, RigidWidth, RigidFit)
DESCRIBE_ENUM(CreatureSpriteResizeMode2D, ScaleTransform, Sliced)
DESCRIBE(LayoutBinding, part, mode, sizeMultiplier, startInsetPixels, endInsetPixels, axisY, artOffset, footBottomPaddingPixels)
DESCRIBE(LayoutDecoration, renderer, layoutRoot, bindingIndex, anchor, offset, relativeHeight)
DESCRIBE(DimensionsBinding, part, sourceSpan, sourceHeight, sizeMultiplier, resizeMode, slicedFixedHeight, jointCap, jointSourceSize)
DESCRIBE(RaiderSpriteLayout2D, followTuning, legThickness, bindings, decorations, ApplyNow)
DESCRIBE(CreatureSpriteDimensions2D, followTuning, bindings, legPlateThickness, jointDiameter, soleHeight, ApplyNow)

namespace {

constexpr float Tiny = 0.001f, DrawnUnits = 100;   // of a drawing in one of the world
// Negative values end up at 0.001 too, so it serves sizes as well as divisors.
float NotZero(float value) { return std::max(value, Tiny); }

bool Differs(Vector3 a, Vector3 b) { return (a - b).LengthSquared() > 1e-8f; }
// Keeps the object's own z, and writes only what really changed, so a fit repeated every frame
// leaves a resting creature's transforms untouched.
void Place(Object& object, Vector2 position, Vector3 scale) {
    const Vector3 local(position, object.LocalPosition().z);
    if (Differs(object.LocalPosition(), local)) object.SetLocalPosition(local);
    if (Differs(object.LocalScale(), scale)) object.SetLocalScale(scale);
}

// Both offsets are shares of the body, x of its length and y of its radius. A difference of (0.3,
// 0.8) on a body of length 2 and radius 1 gives (0.6, 0.8), a neck of length 1.
float NeckLength(const CreatureTuning& t) {
    return ((t.headOffset - t.neckRootOffset) * Vector2(t.bodyLength, t.bodyRadius)).Length();
}

// Live creatures give the tuning they have, others the one they will have.
template <class Layout>
void FitToCreature(Layout& layout, const Ref<ProceduralCreature2D>& creature) {
    if (!creature) return;
    // Ready is passed on as `runtime`: only then are bone lengths read from the rig instead of the
    // tuning.
    layout.Apply(creature->Ready ? *creature->tuning : creature->AuthoringTuning(), creature->SizeScale(), creature->Ready);
}

}

// --- By pixels --------------------------------------------------------------------------------------------------------

struct RaiderSpriteLayout2D::Target {
    // TargetOf fills the first three fields by position, so length, height and joint must stay in
    // this order.
    float length = 0, height = 0;
    bool joint = false, foot = false;   // the art starts at the part's origin; stands on the ground
    bool heightFromArt = false;
};

void RaiderSpriteLayout2D::OnCreate() { creature = object->Get<ProceduralCreature2D>(); }

void RaiderSpriteLayout2D::LateUpdate() {
    if (followTuning && creature && creature->Ready) Apply(*creature->tuning, creature->SizeScale(), true);
}

void RaiderSpriteLayout2D::ApplyNow() { FitToCreature(*this, creature); }

void RaiderSpriteLayout2D::Apply(const CreatureTuning& tuning, float size, bool runtime) {
    // ChooseLines has to come before Fit, because it may swap the sprite that Fit measures. A part
    // without a renderer or sprite, or of a kind that TargetOf doesn't know, is left as it stands.
    for (Binding& binding : bindings) {
        Target target;
        if (!binding.part || !binding.part->spriteRenderer || !binding.part->spriteRenderer->sprite) continue;
        ChooseLines(binding, size);
        if (TargetOf(binding, tuning, size, runtime, target)) Fit(binding, target);
    }
    // Decorations read the `rendered` rectangles, so they wait until all bindings are fitted.
    for (const Decoration& decoration : decorations) Decorate(decoration);
}

// Parts are scaled with the creature, so lengths are those of a creature of size 1.
bool RaiderSpriteLayout2D::TargetOf(const Binding& binding, const CreatureTuning& t, float size, bool runtime, Target& target) const {
    const CreatureRigPart2D& part = *binding.part;
    // At size 2, c is 0.5: a world length of 3 becomes 1.5 here, and the creature's own scale
    // brings it back to 3. The leg thickness is already that of a creature of size 1 and isn't
    // divided.
    const float c = 1 / NotZero(size), leg = legThickness * t.legThickness;
    auto bone = [&](float authored) { return c * (runtime ? part.SegmentLength : authored); };
    switch (part.kind) {
    // The body reaches one radius past each end: length 2 and radius 0.5 at size 1 make 3 by 1.
    case CreaturePartKind2D::Body: target = {c * (t.bodyLength + 2 * t.bodyRadius), c * 2 * t.bodyRadius}; return true;
    case CreaturePartKind2D::Head: target = {.length = c * 2 * t.bodyRadius * t.headScale, .heightFromArt = true}; return true;
    case CreaturePartKind2D::Neck: target = {bone(NeckLength(t)), c * 2 * t.bodyRadius * t.neckThickness, true}; return true;
    case CreaturePartKind2D::UpperLeg: target = {bone(t.legLength * t.upperLegFraction), leg, true}; return true;
    case CreaturePartKind2D::LowerLeg: target = {bone(t.legLength * (1 - t.upperLegFraction)), leg, true}; return true;
    case CreaturePartKind2D::Foot: target = {.length = c * 2 * t.footPadLength, .foot = true, .heightFromArt = true}; return true;
    case CreaturePartKind2D::Weapon: target = {c * t.cannonLength, c * 2 * t.cannonThickness, true}; return true;
    default: return false;
    }
}

// Finds one scale for both axes, so the borders keep their shape, and lets the sliced width take
// up the rest. Length 1, height 0.2, source 2 by 0.4, borders of 0.3 and insets of 0.1 from a
// joint give scale 0.5, width 0.2 + 1 / 0.5 = 2.2 and left -0.05. That is drawn 1.1 wide: the bone
// plus 0.05 beyond each joint.
void RaiderSpriteLayout2D::SolveSlice(float length, float height, Vector2 sourceSize, Vector4 border, float a, float b,
                                      bool fromJoint, Vector2& rendererSize, float& uniformScale, float& left) {
    const float insets = fromJoint ? a + b : 0;
    // The second limit shrinks the art on short bones until both borders fit. With length 0.1 in
    // the example above it gives about 0.25, and the width comes to 0.601, just over the borders'
    // 0.6.
    uniformScale = std::min(NotZero(height) / NotZero(sourceSize.y), NotZero(length) / NotZero(border.x + border.z + Tiny - insets));
    rendererSize = {insets + NotZero(length) / uniformScale, sourceSize.y};
    left = fromJoint ? -a * uniformScale : -0.5f * NotZero(length);
}

// Outlines are as thick as everybody's, however large it is.
void RaiderSpriteLayout2D::ChooseLines(Binding& binding, float size) {
    constexpr float Large = 1.5f;
    constexpr std::string_view Ending = "-large";
    // Sprites are looked up by name only when the size changes, not every frame.
    if (binding.drawnFor == size) return;
    binding.drawnFor = size;
    Ref<Sprite>& sprite = binding.part->spriteRenderer->sprite;
    std::string name = sprite->name;
    // The ending is taken off first, so it can't pile up and a creature that shrinks finds its
    // normal art again. If no sprite has the resulting name, the present one stays.
    if (name.ends_with(Ending)) name.resize(name.size() - Ending.size());
    if (size > Large) name += Ending;
    if (Sprite::Exists(name)) sprite = Sprite::Load(name);
}

void RaiderSpriteLayout2D::Fit(Binding& binding, const Target& target) {
    SpriteRenderer& renderer = *binding.part->spriteRenderer;
    // The measures of the art are kept until the renderer shows another sprite, including one that
    // ChooseLines has just put there.
    if (binding.sprite != renderer.sprite) {
        const Sprite& sprite = *renderer.sprite;
        binding.sprite = renderer.sprite;
        const float pixelsPerUnit = NotZero(sprite.pixelsPerUnit);
        binding.nativeSize = sprite.rect.Size() / pixelsPerUnit;
        binding.pivot = {sprite.pivot.x / NotZero(sprite.rect.width), sprite.pivot.y / NotZero(sprite.rect.height)};
        binding.left = sprite.borders.left / pixelsPerUnit;
        binding.right = sprite.borders.right / pixelsPerUnit;
    }
    const Vector2 native = binding.nativeSize;
    const float length = NotZero(target.length * binding.sizeMultiplier.x);
    // Heads and feet keep the proportions of their art: a foot of length 0.6 drawn 1.2 by 0.4 is
    // 0.2 high.
    const float wanted = target.heightFromArt ? target.length * native.y / NotZero(native.x) : target.height;
    const float height = NotZero(wanted * binding.sizeMultiplier.y);
    const float start = binding.startInsetPixels / DrawnUnits, end = binding.endInsetPixels / DrawnUnits;

    float scale, width = native.x, left;
    // Art without side borders has no middle to stretch, so it is scaled as a whole below.
    if (binding.mode == RaiderSpriteMode2D::HorizontalSliced && binding.left + binding.right > 1e-4f) {
        Vector2 size;
        SolveSlice(length, height, native, {binding.left, 0, binding.right, 0}, start, end, target.joint, size, scale, left);
        // A renderer set to tile its middle keeps doing so.
        if (renderer.mode != SpriteRenderer::Mode::Tiled) renderer.mode = SpriteRenderer::Mode::Sliced;
        if (Differs(renderer.size, size)) renderer.size = size;
        width = size.x;
    } else {
        scale = length / NotZero(native.x);
        // The smaller scale wins: art of 2 by 0.5 for a length of 1 and a height of 0.2 gets 0.4,
        // not 0.5.
        if (binding.mode == RaiderSpriteMode2D::RigidFit) scale = std::min(scale, height / NotZero(native.y));
        left = target.joint ? -start * scale : -0.5f * scale * native.x;
        renderer.mode = SpriteRenderer::Mode::Simple;
    }
    constexpr float AnkleHeight = 0.085f;
    // A sole lies a fixed distance below the part's origin, and its empty pixels go lower still:
    // at scale 0.5, 3 of them add 0.015 to the 0.085. Other art is hung on the bone by axisY,
    // where 0.5 centres it.
    const float bottom = target.foot ? -AnkleHeight - scale * std::max(binding.footBottomPaddingPixels, 0.0f) / DrawnUnits
                                     : -scale * binding.axisY * native.y;
    binding.rendered = {left + binding.artOffset.x, bottom + binding.artOffset.y, width * scale, native.y * scale};
    // The object stands where the sprite's pivot falls in the rectangle, not at its corner. With
    // pivot x 0.5, art from -0.05 to 1.05 is placed at 0.5.
    Place(*renderer.object, binding.rendered.Min() + binding.rendered.Size() * binding.pivot, {scale, scale, 1});
}

void RaiderSpriteLayout2D::Decorate(const Decoration& decoration) const {
    // A negative index turns into a huge one here, so the single check against the size catches
    // both ends.
    const size_t index = static_cast<size_t>(decoration.bindingIndex);
    if (!decoration.renderer || !decoration.renderer->sprite || index >= bindings.size() || !bindings[index].part) return;
    const Rect& on = bindings[index].rendered;
    // Height alone sets the scale: a share of 0.6 on a part 0.5 high, for a sprite 1.5 high, gives
    // 0.2.
    const float scale = decoration.relativeHeight * on.height / NotZero(decoration.renderer->sprite->Size().y);
    Object& target = decoration.layoutRoot ? *decoration.layoutRoot : *decoration.renderer->object;
    Place(target, on.Min() + on.Size() * decoration.anchor + decoration.offset, {scale, scale, 1});
}

// --- By authored spans ------------------------------------------------------------------------------------------------

void CreatureSpriteDimensions2D::OnCreate() { creature = object->Get<ProceduralCreature2D>(); }

void CreatureSpriteDimensions2D::LateUpdate() {
    if (followTuning && creature && creature->Ready) Apply(*creature->tuning, creature->SizeScale(), true);
}

void CreatureSpriteDimensions2D::ApplyNow() { FitToCreature(*this, creature); }

// Only the neck is measured on the live rig; legs take their length from the tuning even at
// runtime. Heads and weapons get their height from the proportions of the source art.
bool CreatureSpriteDimensions2D::SizeOf(const Binding& binding, const CreatureTuning& t, float size, bool runtime, Vector2& result) const {
    const float c = 1 / NotZero(size), leg = legPlateThickness * t.legThickness;
    const float proportion = binding.sourceHeight / NotZero(binding.sourceSpan);
    switch (binding.part->kind) {
    case CreaturePartKind2D::Body: result = {c * (t.bodyLength + 2 * t.bodyRadius), c * 2 * t.bodyRadius}; return true;
    case CreaturePartKind2D::Head: result = Vector2(1, proportion) * (c * 2 * t.bodyRadius * t.headScale); return true;
    case CreaturePartKind2D::Neck:
        result = {c * (runtime ? binding.part->SegmentLength : NeckLength(t)), c * 2 * t.bodyRadius * t.neckThickness};
        return true;
    case CreaturePartKind2D::UpperLeg: result = {c * t.legLength * t.upperLegFraction, leg}; return true;
    case CreaturePartKind2D::LowerLeg: result = {c * t.legLength * (1 - t.upperLegFraction), leg}; return true;
    case CreaturePartKind2D::Foot: result = {c * 2 * t.footPadLength, soleHeight}; return true;
    case CreaturePartKind2D::Weapon: result = Vector2(1, proportion) * (c * t.cannonLength); return true;
    default: return false;
    }
}

void CreatureSpriteDimensions2D::Apply(const CreatureTuning& tuning, float size, bool runtime) {
    for (const Binding& binding : bindings) {
        Vector2 target;
        if (!binding.part || !binding.part->spriteRenderer || !SizeOf(binding, tuning, size, runtime, target)) continue;
        SpriteRenderer& renderer = *binding.part->spriteRenderer;
        const bool sliced = binding.resizeMode == CreatureSpriteResizeMode2D::Sliced;
        // The fixed height replaces that of the part but is still multiplied below.
        if (sliced && binding.slicedFixedHeight > 0) target.y = binding.slicedFixedHeight;
        target = {NotZero(target.x) * std::max(binding.sizeMultiplier.x, 0.01f), NotZero(target.y) * std::max(binding.sizeMultiplier.y, 0.01f)};
        renderer.mode = sliced ? SpriteRenderer::Mode::Sliced : SpriteRenderer::Mode::Simple;
        if (sliced && Differs(renderer.size, target)) renderer.size = target;
        // Sliced art gets its measures from the renderer's size, so its scale must be 1 or it
        // would be sized twice. Other art is scaled per axis: a target 1.5 long for a span of 3
        // gives 0.5.
        const Vector3 scale = sliced ? Vector3(1, 1, 1)
                                     : Vector3(target.x / NotZero(binding.sourceSpan), target.y / NotZero(binding.sourceHeight), 1);
        Place(*renderer.object, renderer.object->LocalPosition(), scale);
        if (!binding.jointCap) continue;
        // Caps follow the thickness of the legs, not the length of the part: 0.19 at thickness 1,
        // for a source size of 0.38, gives 0.5.
        const float cap = jointDiameter * tuning.legThickness / NotZero(binding.jointSourceSize);
        Place(*binding.jointCap, binding.jointCap->LocalPosition(), {cap, cap, 1});
    }
}
