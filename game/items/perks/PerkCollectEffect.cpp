/*
 * Lets a picture of a found perk fly from its place in the world to a target on the screen. All
 * its motions are started at once and follow each other by their delays; the end of the last one
 * removes the picture and answers with a punch at the target.
 */
#include "game/items/perks/PerkCollectEffect.h"

#include "engine/animation/Feedback.h"
#include "engine/animation/Tween.h"
#include "engine/object/Describe.h"
#include "engine/render/Camera.h"
#include "engine/ui/Picture.h"
#include "engine/ui/RectTransform.h"
#include "game/items/perks/Perk.h"

DESCRIBE(PerkCollectEffect, prefabIkonkaPerka, celIkony, NaZebranie1, NaZebranie2)

void PerkCollectEffect::PokazAnimacjeZbieraniaPerka(const Ref<Perk>& perk, Vector3 WordPos) {
    Ref<Camera> camera = Camera::Main();
    Vector2 from;
    // The last call also fills from, so it must succeed before the picture is made. If anything is
    // missing, only the show is left out.
    if (!camera || !object->Active() || !object->Get<RectTransform>()->ScreenToLocal(camera->WorldToScreen(WordPos).XY(), from)) return;
    Ref<Object> icon = Copy(prefabIkonkaPerka, object);
    icon->SetLocalPosition(from);
    perk->ShowIcon(icon->GetBelow<Picture>());
    if (NaZebranie1) NaZebranie1->Play();
    constexpr float Grows = 0.3f, Waits = 0.5f, Flies = 0.4f;
    Tweens::PunchScale(icon, {0.4f, 0.4f, 0}, Grows);
    Tweens::Move(icon, celIkony->WorldCenter(), Flies).SetDelay(Waits).SetEase(Ease::InOutQuad);
    Tweens::Scale(icon, 0.3f, Flies).SetDelay(Waits).SetEase(Ease::InQuad).OnComplete([this, icon] {
        Destroy(icon);
        // Ends a punch still running there, so that two perks found in quick succession don't lay
        // one over the other.
        Tweens::Kill(celIkony->object, true);
        Tweens::PunchScale(celIkony->object, {0.2f, 0.2f, 0}, 0.3f, 8);
        if (NaZebranie2) NaZebranie2->Play();
    });
}
