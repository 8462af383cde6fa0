/*
 * Moves things that should look alive: a trailing tail, idle animations, hanging things that sway
 * when the player passes, and a few helpers for sprites, text and attachments. The larger ones
 * keep their state between frames. The tail chases one segment after another, and the sway first
 * looks for a pass, then swings, so a push shows in the same frame.
 */
#include "game/presentation/LivingThings.h"

#include "engine/animation/Animator.h"
#include "engine/animation/Skeleton.h"
#include "engine/data/Log.h"
#include "engine/math/Random.h"
#include "engine/object/Pool.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/time/Time.h"
#include "engine/ui/Typewriter.h"
#include "game/presentation/EfektRozw.h"
#include "game/save/MyFunction.h"

DESCRIBE_ENUM(Ogon::Direction, Right, Up, Down, Left)
DESCRIBE(Ogon, segmentsPoses, targetDir, selectedDirection, targetDist, SmothSpeed, maxDistance, smoothSpeedDecreaseRate, RotateToTarget, OffsetRotationZ,
         ResetOnEnable)
DESCRIBE(SkeletalAnimationController, skeleton, defaultAnimation, randomAnimations, randomStartDelayRange, randomAnimationDuration,
         timeBetweenRandomAnimations)
DESCRIBE(KitchenHangingSway, playerRegistry, passEffect, maxAngle, passAngle, frequency, damping, passAreaCenter, passAreaSize, cooldown)
DESCRIBE(SpriteGridArranger, sprites, spacing, ArrangeSprites)
DESCRIBE(OnEnableTextAppearance, textToAppear)
DESCRIBE(SetAnimationOnEnable, Anim, NameAnimation, LayerAnimation)
DESCRIBE(SkeletalAttachmentController, skeleton, slotName, attachmentName, EnableAttachment, DisableAttachment)
DESCRIBE(WlaczWylaczAnim, objectA, objectB, switchInterval, Toggle)

// --- Tail

void Ogon::Start() {
    segmentV.assign(segmentsPoses.size(), {});
    SmothTemp = SmothSpeed;
}

void Ogon::OnEnable() {
    Pool* pool = Pools::Find("P");
    // The first segment stays where it is attached. The others leave their parent, so its movement
    // doesn't carry them along and they can trail behind.
    for (size_t i = 1; i < segmentsPoses.size(); ++i) {
        segmentsPoses[i]->SetParent(pool ? pool->Self() : nullptr);
        segmentsPoses[i]->SetActive(true);
    }
    // Going from front to back, each takes the place of the one before, so the whole tail starts
    // at the first segment.
    for (size_t i = 1; ResetOnEnable && i < segmentsPoses.size(); ++i) segmentsPoses[i]->SetPosition(segmentsPoses[i - 1]->Position());
}

void Ogon::OnDisable() {
    // Having left their parent, the segments aren't switched off with it and need it done here.
    // Some may be gone already.
    for (size_t i = 1; i < segmentsPoses.size(); ++i) {
        if (segmentsPoses[i]) segmentsPoses[i]->SetActive(false);
    }
}

void Ogon::Update() {
    if (!targetDir || segmentsPoses.empty()) return;
    // The list may have changed since Start; speeds already there are kept.
    segmentV.resize(segmentsPoses.size());
    Vector3 axis = targetDir->Right();
    switch (selectedDirection) {
        case Direction::Right: axis = object->Right(); break;
        case Direction::Up: axis = object->Up(); break;
        case Direction::Down: axis = -object->Up(); break;
        case Direction::Left: axis = -object->Right(); break;
    }
    // With a positive x scale the tail points against the chosen direction: Right then trails to
    // the left.
    if (segmentsPoses[0]->WorldScale().x > 0) axis = -axis;
    float seconds = Time::Delta();
    for (size_t i = 0; i + 1 < segmentsPoses.size(); ++i) {
        Object &before = *segmentsPoses[i], &segment = *segmentsPoses[i + 1];
        float change = smoothSpeedDecreaseRate * seconds;
        // A lower SmothTemp means quicker following. All segments share it, so one that is
        // stretched too far also hurries those after it, until it recovers step by step towards
        // SmothSpeed.
        if (Distance(before.Position(), segment.Position()) > maxDistance) SmothTemp = Clamp(SmothTemp - change, 0.01f, 1);
        else if (SmothTemp < SmothSpeed) SmothTemp = std::max(SmothTemp + change, 0.01f);
        // The segment before has already moved in this frame, so the goal is its new place.
        segment.SetPosition(SmoothDamp(segment.Position(), before.Position() + axis * targetDist, segmentV[i + 1], SmothTemp, seconds));
        if (RotateToTarget) segment.SetAngle(AngleOf(segment.Position() - before.Position()) - 90 + OffsetRotationZ);
    }
}

// --- Idling

void SkeletalAnimationController::Start() {
    if (!skeleton) return Log::Error("The skeleton component is not assigned", this);
    StartRoutine(Idle());
}

// Plays the default animation after a random delay, so that copies don't move in step. Then it
// repeats: pause, one random animation, back to the default.
Routine SkeletalAnimationController::Idle() {
    co_await Seconds(Random::Range(randomStartDelayRange.x, randomStartDelayRange.y));
    skeleton->Play(defaultAnimation);
    if (randomAnimations.empty()) {
        Log::Message("No random animations assigned!", this);
        co_return;
    }
    while (true) {
        co_await Seconds(timeBetweenRandomAnimations);
        skeleton->PlayOnce(randomAnimations[static_cast<size_t>(Random::Range(0, static_cast<int>(randomAnimations.size())))]);
        // The wait is this fixed time, not the length of the animation, so a longer one is cut off
        // by the default.
        co_await Seconds(randomAnimationDuration);
        skeleton->Play(defaultAnimation);
    }
}

// --- Hanging things

void KitchenHangingSway::OnCreate() {
    // Swing turns from this rotation and DetectPass measures from this position, so both are taken
    // before it moves.
    restRotation = object->LocalRotation();
    anchorPosition = object->LocalPosition();
}

// Back to rest with nothing remembered, so the next time it hangs still and the player's old
// position can't count as a pass.
void KitchenHangingSway::OnDisable() {
    object->SetLocalRotation(restRotation);
    trackedPlayer = nullptr;
    velocity = angle = 0;
    nextPassTime = 0;
    hasPreviousPosition = wasInside = false;
}

void KitchenHangingSway::Update() {
    if (Time::Delta() <= 0) return;
    DetectPass();
    Swing(Time::Delta());
}

void KitchenHangingSway::DetectPass() {
    Ref<Object> player = playerRegistry ? playerRegistry->Player : nullptr;
    if (!player || !player->Active()) {
        trackedPlayer = nullptr;
        hasPreviousPosition = wasInside = false;
        return;
    }
    Ref<Object> parent = object->Parent();
    // Measured in the parent's space from the anchor, so its own swaying doesn't move the area.
    Vector2 now = (parent ? parent->PointToLocal(player->Position()) : player->Position()) - anchorPosition;
    // A player just found has no path yet; his position is only noted.
    if (trackedPlayer != player || !hasPreviousPosition) {
        trackedPlayer = player;
        hasPreviousPosition = true;
        wasInside = false;
        previousPosition = now;
        return;
    }
    Vector2 half = passAreaSize / 2, way = now - previousPosition, from = previousPosition - passAreaCenter, to = now - passAreaCenter;
    float moved = Dot(way, way);
    bool inside = std::fabs(to.x) <= half.x && std::fabs(to.y) <= half.y;
    bool crossed = false;
    // A fast player can jump over a narrow area between two frames. If he changed sides of its
    // middle, his height there decides: from (-2, 0) to (2, 1) he passes at 0.5.
    if (to.x * from.x < 0) {
        float middle = Clamp01(-from.x / (to.x - from.x));
        crossed = std::fabs(from.y + (to.y - from.y) * middle) <= half.y;
    }
    // Farther than 8 units in one frame is no walk.
    if (moved <= 64 && moved > 0.000001f && !wasInside && (inside || crossed) && Time::Now() >= nextPassTime) {
        // Going right pushes to the negative, going left to the positive. Straight up or down, the
        // side he is on decides.
        Push(way.x > 0.001f ? -1.0f : way.x < -0.001f ? 1.0f : to.x >= 0 ? 1.0f : -1.0f);
    }
    // A player who stands inside from the start doesn't count as inside until he moves, so his
    // first step still pushes. One who enters during the cooldown has used up that entry.
    wasInside = inside && (moved > 0.000001f || wasInside);
    previousPosition = now;
}

void KitchenHangingSway::Push(float direction) {
    float beat = 2 * Pi * frequency;
    // Times beat turns an angle into the speed that would reach it: at frequency 1 and from rest,
    // 8 degrees need about 50 per second. Damping keeps the real swing a little smaller.
    velocity += direction * std::min(passAngle, maxAngle) * beat;
    // How far it would swing from its present angle and speed together. Both are scaled by the
    // same factor below, which shrinks the swing without shifting its rhythm: 12 with a limit of
    // 10 scales by 0.83.
    float swing = std::hypot(angle, (velocity + damping * angle) / beat), most = Clamp(maxAngle, 0, 30);
    if (swing > most) {
        angle *= most / swing;
        velocity *= most / swing;
    }
    nextPassTime = Time::Now() + cooldown;
    if (passEffect) passEffect->RozwalTo(object->Position());
}

// Uses the exact formula of a damped swing instead of small steps, so the motion doesn't depend on
// the frame rate.
void KitchenHangingSway::Swing(float seconds) {
    float beat = 2 * Pi * frequency, decay = std::exp(-damping * seconds), cosine = std::cos(beat * seconds), sine = std::sin(beat * seconds);
    // Kept aside, because the speed on the next line still needs the old angle.
    float next = decay * (angle * cosine + (velocity + damping * angle) / beat * sine);
    velocity = decay * (velocity * cosine - ((damping * damping + beat * beat) * angle + damping * velocity) / beat * sine);
    angle = next;
    // The formula only ever comes close to rest, so tiny swings are ended here.
    if (std::fabs(angle) < 0.01f && std::fabs(velocity) < 0.01f) angle = velocity = 0;
    float most = std::min(maxAngle, 30.0f);
    angle = Clamp(angle, -most, most);
    object->SetLocalRotation(restRotation * Quaternion::AroundZ(angle));
}

// --- Small ones

void SpriteGridArranger::ArrangeSprites() {
    std::vector<Ref<SpriteRenderer>> shown;
    for (const Ref<SpriteRenderer>& sprite : sprites) {
        if (sprite->object->Active()) shown.push_back(sprite);
    }
    for (size_t i = 0; i < shown.size(); ++i) {
        // Only active sprites take a place, centred on 0: with spacing 2, three stand at -2, 0 and
        // 2, two at -1 and 1.
        shown[i]->object->SetLocalPosition({spacing * (static_cast<float>(i) - static_cast<float>(shown.size() - 1) * 0.5f), 0, 0});
    }
}

void OnEnableTextAppearance::OnEnable() { textToAppear->Restart(); }

void SetAnimationOnEnable::OnEnable() { Anim->Play(NameAnimation, LayerAnimation); }

void SkeletalAttachmentController::Show(const std::string& attachment) {
    if (!skeleton) return Log::Error("The skeleton component is not set", this);
    if (!skeleton->FindSlot(slotName)) return Log::Error("Slot not found: " + slotName, this);
    skeleton->SetAttachment(slotName, attachment);
}

void WlaczWylaczAnim::OnEnable() {
    // Swaps at once, then after each interval, so an objectA that was on goes off immediately.
    Toggle();
    CallLater("Toggle", switchInterval, switchInterval);
}

void WlaczWylaczAnim::Toggle() {
    // Only objectA is asked, so the two end up opposite even if both were on before.
    bool first = objectA->ActiveSelf();
    objectA->SetActive(!first);
    objectB->SetActive(first);
}
