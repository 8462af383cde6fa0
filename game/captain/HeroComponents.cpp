/*
 * Small components that react to the hero's movement and whereabouts. They turn a flying object
 * along its path, make things wobble as he passes, register his object as the player, and pass the
 * place and brightness of his lamp to the ground materials. They work independently of each other.
 */
#include "game/captain/HeroComponents.h"

#include "engine/animation/Animator.h"
#include "engine/animation/Feedback.h"
#include "engine/animation/Spring.h"
#include "engine/object/Describe.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Contact.h"
#include "engine/render/Material.h"
#include "engine/tiles/Tilemap.h"
#include "engine/time/Time.h"
#include "game/captain/CharacterAnimationController.h"
#include "game/common/MyFunction.h"
#include "game/planet/making/GeneratorPlanety.h"
#include "game/planet/visit/Place_Manager.h"

DESCRIBE(FlyingCharacterController, rotationSpeed, rb)
DESCRIBE(OnTrigerPlayFeedback, feedbackPlayer, springRotation, springRotation2, MaskiNaKtoreReaguje, IntensywnoscSEt, Tag)
DESCRIBE(OnEnableAddToPlayer, myFunction)
DESCRIBE(HeadLamp, ground, inCaves, outside)
DESCRIBE(AnimSkrypt, Anim)

void FlyingCharacterController::Start() {
    if (rb) lastPosition = rb->Position();
}

void FlyingCharacterController::Update() {
    if (!rb) return;
    Vector2 way = rb->RenderedPosition() - lastPosition;
    lastPosition = rb->RenderedPosition();
    // Below 0.00001 units a step has no usable direction, so the angle stays.
    if (way.LengthSquared() < 1e-10f) return;
    // An unturned object has its top up, hence the 90: flying right, angle 0, becomes -90. At
    // speed 10, a frame of 0.02 s makes a fifth of the remaining turn.
    object->SetAngle(LerpAngle(object->Angle(), AngleOf(way) - 90, rotationSpeed * Time::Delta()));
}

void OnTrigerPlayFeedback::OnTriggerBegin(const Contact& contact) {
    Ref<Object> other = contact.object;
    if (!MaskiNaKtoreReaguje.Has(other->layer) || other->tag != Tag) return;
    Ref<CharacterAnimationController> passer = other->Get<CharacterAnimationController>();
    if (!passer) return;
    // It leans away from where he came.
    float bump = Clamp(passer->VelocityObj.Length(), 5.0f, 800.0f) * IntensywnoscSEt * (passer->VelocityObj.x > 0 ? -1.0f : 1.0f);
    if (feedbackPlayer) {
        feedbackPlayer->Restore();
        feedbackPlayer->Play();
    }
    // Speeds below 5 count as 5, so a slow pass shows too. At 20 units/s and an intensity of 10
    // the first spring gets 200 degrees/s, the second 320.
    if (springRotation) springRotation->Bump({0, 0, bump});
    if (springRotation2) springRotation2->Bump({0, 0, bump * 1.6f});
}

void OnEnableAddToPlayer::OnEnable() {
    if (myFunction) myFunction->Player = object;
}

void HeadLamp::OnDisable() {   // he sits in his lander, or is gone
    // Written out at once, or the materials would keep the last brightness.
    bright = 0;
    Shine();
}

void HeadLamp::Update() {
    constexpr float Pace = 2.5f;   // a second
    const Ref<GeneratorPlanety>& planet = GeneratorPlanety::instance;
    float wanted = 0;
    if (Place_Manager::instance && planet && planet->TileDrugiPlan) {
        const Tilemap& earth = *planet->TileDrugiPlan;   // what is seen behind dug-out ground
        wanted = earth.HasTile(earth.WorldToCell(object->Position())) ? inCaves : outside;
    }
    // Tested before the fade, so the step that reaches 0 is still written.
    if (bright == 0 && wanted == 0) return;
    // From dark to a full 1 takes 0.4 s.
    bright = MoveTowards(bright, wanted, Pace * Time::Delta());
    Shine();
}

void HeadLamp::Shine() {
    const Vector3 place = object->Position();
    for (const Ref<Material>& material : ground) material->values.Set("_Lamp", Vector4(place.x, place.y, bright, 0));
}
