/*
 * Keeps the colour, size and drawing layer of one place's icon. Its scale is unselectedScale,
 * which the layout gives, times selectionScale, which a tween drives, times a breath while it can
 * be chosen. The methods keep these apart, so that growth or breath never gets into the base size.
 */
#include "game/map/Iko_NaMapie.h"

#include <algorithm>
#include <cmath>

#include "engine/object/Describe.h"
#include "engine/physics/Layers.h"
#include "engine/render/Sprite.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/time/Time.h"
#include "game/places/Dane_O_Miejscu.h"

DESCRIBE(Iko_NaMapie, Sprite, ZdobytySprite)

void Iko_NaMapie::SetAsUnlocked() {
    DaneOMiejscu->Odblokowany = true;
    if (Sprite) Sprite->color = Color::White;
}

void Iko_NaMapie::SetAsLocked() {
    DaneOMiejscu->Odblokowany = false;
    if (Sprite) Sprite->color = DarkShape;
}

Bounds Iko_NaMapie::PictureAndNumber() const {
    Bounds all = Sprite->WorldBounds();
    for (Object* child : object->Children()) {
        if (!child->Active() || !child->name.starts_with(Number)) continue;
        const Bounds disc = child->Get<SpriteRenderer>()->WorldBounds();
        all.Include(disc.Min());
        all.Include(disc.Max());
    }
    return all;
}

// --- Its size: what the layout gives it, times breath and growth

float Iko_NaMapie::VisualScale() const {
    // A chosen icon doesn't breathe; otherwise the size swings between 0.955 and 1.045 times, once
    // in about 2.2 seconds.
    if (!selectableVisual || selectionEnlarged) return selectionScale;
    return selectionScale * (1 + 0.045f * static_cast<float>(std::sin(Time::RealNow() * 2.8 + static_cast<double>(pulsePhase))));
}

// Uses the base scale and the final growth, not the current scale, so breathing and growing don't
// alter the result.
float Iko_NaMapie::FrameWidth() const {
    if (!Sprite || !Sprite->sprite) return 0;
    const Vector2 picture = Sprite->sprite->Size() * Sprite->object->LocalScale().XY();
    return Enlarged * 1.25f * std::max(picture.x, picture.y) * unselectedScale.x;
}

float Iko_NaMapie::HeightAbove() const { return std::max(FrameWidth() / 2, Enlarged * marksEnd * unselectedScale.x); }

void Iko_NaMapie::SetMapDisplayScale(Vector3 scale) {
    unselectedScale = scale;
    object->SetLocalScale(scale * VisualScale());
}

void Iko_NaMapie::LateUpdate() {
    // During growth the tween sets the scale itself, so this stays out of its way.
    if (selectableVisual && !selectionEnlarged) object->SetLocalScale(unselectedScale * VisualScale());
}

void Iko_NaMapie::SetSelectableVisual(bool selectable) {
    if (!Sprite || selectable == selectableVisual) return;
    selectableVisual = selectable;
    if (selectable) {
        // Growth is divided out to get the base size back: a scale of 1.8 at a growth of 1.2 gives
        // 1.5.
        unselectedScale = object->LocalScale() * (1 / std::max(selectionScale, 0.01f));
        pulsePhase = static_cast<float>(std::abs(Ref<Object>(object).Id()) % 100) * 0.23f;   // no two breathe as one
    }
    RestoreVisualLayer();
    object->SetLocalScale(unselectedScale * VisualScale());
}

void Iko_NaMapie::SetSelectionEnlarged(bool enlarged) {
    if (enlarged == selectionEnlarged) return;
    selectionEnlarged = enlarged;
    // A tween still running would write its scale over the one set below.
    selectionTween.Kill();
    if (!enlarged) {
        selectionScale = 1;
        object->SetLocalScale(unselectedScale);
        return;
    }
    // A breathing icon already has its base size; its current scale includes the breath and
    // mustn't be taken for it.
    if (!selectableVisual) unselectedScale = object->LocalScale();
    constexpr float Duration = 0.22f, Overshoot = 2.2f;
    selectionTween = Tweens::To(this, selectionScale, Enlarged, Duration);
    selectionTween.SetEase(Ease::OutBack, Overshoot).SetRealTime().OnStep([this] { object->SetLocalScale(unselectedScale * selectionScale); });
}

// The tween's step holds a bare pointer to this icon, so it must not outlive it.
void Iko_NaMapie::OnDestroy() { selectionTween.Kill(); }

// --- What can be chosen is drawn after everything else, with its number, its frame and its marks

void Iko_NaMapie::ShowOnTop(bool onTop) {
    const int layer = onTop ? Layers::Find("PostProc") : 0;
    object->layer = layer;
    // Children carry their own layers, so each renderer below has to be moved too, among them a
    // selection frame hung here.
    for (const Ref<Renderer>& below : object->GetAllBelow<Renderer>(true)) below->object->layer = layer;
}

void Iko_NaMapie::RestoreVisualLayer() { ShowOnTop(selectableVisual); }
