/*
 * Picks the sprite of a title layer and moves the figures. ResolveSpriteForScreen prefers the
 * save-slot sprite where it applies and otherwise falls back on ResolveSprite. TitleActor notes
 * its rest position in Start, and Update lays the wave over that position, so the motion does not
 * add up from frame to frame.
 */
#include "game/ui/title/ParallaxLayerSettings.h"

#include "engine/data/Text.h"
#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/render/Sprite.h"
#include "engine/time/Time.h"
#include "engine/ui/Picture.h"

DESCRIBE_ENUM(PsdArtworkPlane, None, Background, Characters, Foreground)
DESCRIBE(ParallaxLayerSettings, layerName, enabled, psdArtworkPlane, psdLayerNames, sprite, resourcePath, anchor, offset, scale,
         parallaxStrength, tint, hideInSaveSlots, saveSlotsSprite)
DESCRIBE(FigureMotion, breath, sway, turn, seconds, phase, closedEyes)
DESCRIBE(TitleActor, motion)

const std::string& ParallaxLayerSettings::LayerName() const {
    // Static because a reference to it is returned and must outlive the call.
    static const std::string unnamed = "Layer";
    return IsBlank(layerName) ? unnamed : layerName;
}

Ref<Sprite> ParallaxLayerSettings::ResolveSprite() {
    // The loaded sprite is kept, so later calls skip the load; a path without a sprite is looked
    // up again each time.
    if (!sprite && Sprite::Exists(resourcePath)) sprite = Sprite::Load(resourcePath);
    return sprite;
}

Ref<Sprite> ParallaxLayerSettings::ResolveSpriteForScreen(bool showingSaveSlots) {
    return showingSaveSlots && saveSlotsSprite ? saveSlotsSprite : ResolveSprite();
}

// --- Figures

void TitleActor::Start() {
    RectTransform* rect = RectTransform::Of(*object);
    if (!rect) return;
    place = rect->AnchoredPosition();
    if (!motion.closedEyes) return;
    Ref<RectTransform> over = RectTransform::Create("ClosedEyes", object);
    over->Stretch();
    Ref<Picture> picture = over->object->Add<Picture>();
    picture->SetSprite(motion.closedEyes);
    picture->pointerTarget = false;
    lids = over->object;
    lids->SetActive(false);
}

void TitleActor::Update() {
    RectTransform* rect = RectTransform::Of(*object);
    if (!rect) return;
    float now = static_cast<float>(Time::RealNow());
    // With 3 seconds and phase 0 the wave is 1 at 0.75 s and -1 at 2.25 s. `seconds` must not be
    // 0.
    float wave = std::sin((now / motion.seconds + motion.phase) * 2 * Pi);
    rect->SetAnchoredPosition(place + motion.sway * wave);
    object->SetLocalScale({1 - motion.breath * wave * 0.4f, 1 + motion.breath * wave, 1});
    if (motion.turn != 0) object->SetLocalEulerAngles({0, 0, motion.turn * wave});
    if (!lids || now < nextBlink) return;
    bool close = !lids->ActiveSelf();
    lids->SetActive(close);
    // Shut for 0.12 s, then open for a random time, so that figures do not blink in step.
    nextBlink = now + (close ? 0.12f : Random::Range(1.5f, 4.5f));
}
