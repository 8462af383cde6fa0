/*
 * Fills a shared bubble with one picture and colour, turns it away from the captain and has it
 * hidden after the step's duration.
 */
#include "game/crew/talk/BubbleFeedback.h"

#include <cmath>

#include "engine/object/Describe.h"
#include "engine/render/Sprite.h"
#include "engine/render/SpriteRenderer.h"
#include "game/common/MyFunction.h"
#include "game/hud/counters/ManagerPotrzebuje.h"

DESCRIBE_FROM(BubbleFeedback, FeedbackStep, bubble, picture, color)

// On the side away from the captain, or he would seem to say it.
static void LeanAway(Object& bubble) {
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    const float side = captain && captain->Position().x > bubble.Parent()->Position().x ? -1.0f : 1.0f;
    const Ref<Object> back = bubble.FindChild("Body/Back");
    for (const Ref<Object>& part : {Ref<Object>(&bubble), back, bubble.FindChild("Body/Icon")}) {
        const Vector3 place = part->LocalPosition();
        // The sign is dropped first, so playing twice doesn't swap sides: x = -0.3 with side 1
        // gives 0.3, and 0.3 again next time.
        part->SetLocalPosition({std::fabs(place.x) * side, place.y, place.z});
    }
    back->SetLocalScale({side, 1, 1});
}

void BubbleFeedback::Play(Vector3, float) {
    LeanAway(*bubble->object);
    bubble->SpriteRenderer->sprite = picture;
    bubble->object->FindChild("Body/Back")->Get<::SpriteRenderer>()->color = color;
    bubble->OnStart->Play();
    // An earlier wait, still running, would hide the new picture too soon.
    hiding.Kill();
    hiding = Tweens::Wait(duration, [this] { bubble->WylaczPoChwili(); }).SetTarget(this);
}

void BubbleFeedback::Stop() {
    hiding.Kill();
    // Another step may have put its own picture in the bubble since; that one is left showing.
    if (bubble->SpriteRenderer->sprite == picture) bubble->OnStart->Restore();   // at once: who is switched off plays nothing
}
