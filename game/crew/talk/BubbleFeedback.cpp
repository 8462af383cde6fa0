#include "game/crew/talk/BubbleFeedback.h"

#include "engine/object/Describe.h"
#include "engine/render/Sprite.h"
#include "engine/render/SpriteRenderer.h"
#include "game/hud/counters/ManagerPotrzebuje.h"

DESCRIBE_FROM(BubbleFeedback, FeedbackStep, bubble, picture, color)

void BubbleFeedback::Play(Vector3, float) {
    bubble->SpriteRenderer->sprite = picture;
    bubble->object->FindChild("Body/Back")->Get<::SpriteRenderer>()->color = color;
    bubble->OnStart->Play();
    hiding.Kill();
    hiding = Tweens::Wait(duration, [this] { bubble->WylaczPoChwili(); }).SetTarget(this);
}

void BubbleFeedback::Stop() {
    hiding.Kill();
    if (bubble->SpriteRenderer->sprite == picture) bubble->OnStart->Restore();   // at once: who is switched off plays nothing
}
