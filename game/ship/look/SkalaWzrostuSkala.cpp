/*
 * Eases a growth value from 0 to 1 and turns it into the scale of all its parts.
 */
#include "game/ship/look/SkalaWzrostuSkala.h"

#include "engine/animation/Tween.h"
#include "engine/object/Describe.h"

DESCRIBE(SkalaWzrostuSkala, MinMaxSkala, Target, TempSkala, SetAnim)

void SkalaWzrostuSkala::SetAnim(float Skala) {
    // A tween still running would overwrite the new value, even the 0 set at once.
    Tweens::Kill(this);
    if (Skala == 0) {
        TempSkala = 0;
        return OnUpdate();
    }
    Tweens::To(this, TempSkala, Skala, 0.3f).SetEase(Ease::InOutQuad).SetRealTime().OnStep([this] { OnUpdate(); });
}

void SkalaWzrostuSkala::OnUpdate() {
    float size = Lerp(MinMaxSkala.x, MinMaxSkala.y, Clamp01(TempSkala));
    for (const Ref<Object>& part : Target) {
        if (part) part->SetLocalScale(size);
    }
}
