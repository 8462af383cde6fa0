/*
 * Moves and sizes a follow camera once a frame, and holds the extensions that alter its wish.
 * LateUpdate blends the targets in and out, settles the half height through the overriders and
 * gives it to the camera, then damps `position` towards the targets' pull and lets the overriders
 * change that as well. Size comes first because the pull, the speed limit and the boundaries
 * measure the view. Shakes are added last, to the object alone, so `position` stays free of them.
 */
#include "engine/camera/CameraRig.h"

#include <algorithm>

#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/render/Camera.h"
#include "engine/render/PostVolume.h"
#include "engine/time/Time.h"

DESCRIBE(CameraRig, smoothnessX, smoothnessY, offsetX, offsetY, lowest, inner, CentreOnTargets, ResetMovement)
DESCRIBE(CameraZoomToFit, border, least, most, widest, glimpse, smoothness, patience)
DESCRIBE(CameraSpeedZoom, fullSpeed, amount, smoothness)
DESCRIBE(CameraBoundaries, useLeft, useRight, useTop, useBottom, left, right, top, bottom)
DESCRIBE(ShakePreset, duration, strength, vibrations, randomness, firstAngle, rotation, smoothness, ignoreTimeScale)
DESCRIBE(ShakePresetAsset, shake)
DESCRIBE(CameraShake, ShakeNamed, StopShaking)

// --- Targets

std::shared_ptr<CameraTarget> CameraRig::AddTarget(Ref<Object> target, float weightX, float weightY, float blendTime, Vector2 offset) {
    auto entry = std::make_shared<CameraTarget>();
    entry->target = target;
    entry->weightX = Clamp(weightX, 0, 100);
    entry->weightY = Clamp(weightY, 0, 100);
    entry->offset = offset;
    // With a blendTime of 2 the presence grows by 0.5 a second, from 0 to 1. Without one the
    // defaults hold: fully present, no change.
    if (blendTime > 0) entry->presence = 0, entry->change = 1 / blendTime;
    targets.push_back(entry);
    return entry;
}

void CameraRig::RemoveTarget(Ref<Object> target, float blendTime) {
    // Walks a copy, since erasing from `targets` would break a loop over it. An entry that blends
    // out stays listed until Blend finds its presence at 0.
    for (const auto& entry : std::vector(targets)) {
        if (entry->target != target) continue;
        if (blendTime > 0) entry->change = -1 / blendTime;
        else std::erase(targets, entry);
    }
}

void CameraRig::RemoveAllTargets(float blendTime) {
    if (blendTime <= 0) {
        targets.clear();
        return;
    }
    for (const auto& entry : targets) entry->change = -1 / blendTime;
}

bool CameraRig::HasTarget(Ref<Object> target) const {
    return std::any_of(targets.begin(), targets.end(), [&](const auto& entry) { return entry->target == target && entry->change >= 0; });
}

void CameraRig::Blend(float seconds) {
    for (const auto& entry : targets) entry->presence = Clamp01(entry->presence + entry->change * seconds);
    // An entry that has just been added has presence 0 as well; its positive change keeps it here.
    std::erase_if(targets, [](const auto& entry) { return entry->change < 0 && entry->presence <= 0; });
}

// In a picture higher than wide there is less room beside whoever moves fast.
float CameraRig::Narrow() const {
    const Vector2 shown = camera->ShownSize();
    return std::min(shown.x / shown.y, 1.0f);
}

// The targets' weighted middle, each axis by itself; where nothing pulls, the camera stays.
Vector2 CameraRig::Pull() const {
    Vector2 sum, weights;
    for (const auto& entry : targets) {
        if (!entry->target) continue;
        Vector2 place = entry->target->Position() + entry->offset;
        float x = entry->weightX * entry->presence, y = entry->weightY * entry->presence;
        sum += {place.x * x, place.y * y};
        weights += {x, y};
    }
    // Places 0 and 10 with weights 1 and 3 give 7.5; with the second only half present its weight
    // is 1.5, which gives 6. A lone target's presence cancels out, so it pulls fully as soon as it
    // is above 0, and the damping alone softens its arrival.
    Vector2 pulled{weights.x > 0 ? sum.x / weights.x + offsetX : position.x, weights.y > 0 ? sum.y / weights.y + offsetY : position.y};
    const CameraTarget* first = inner > 0 && camera ? First() : nullptr;
    if (!first) return pulled;
    // A view of 32 by 18 with `inner` at 0.5 lets the camera stand up to 8 units beside this
    // target and 4.5 above or below it.
    Vector2 middle = first->target->Position() + first->offset, room = camera->ShownSize() / 2 * (inner * Narrow());
    const Vector2 held(Clamp(pulled.x, middle.x - room.x, middle.x + room.x), Clamp(pulled.y, middle.y - room.y, middle.y + room.y));
    return Lerp(pulled, held, first->presence);   // who has just come doesn't tear the view along
}

// Whoever pulls most.
const CameraTarget* CameraRig::First() const {
    const CameraTarget* first = nullptr;
    for (const auto& entry : targets) {
        if (entry->target && entry->change >= 0 && entry->weightY > (first ? first->weightY : 0)) first = entry.get();
    }
    return first;
}

// Who falls stays in view. Who is suddenly far below, as a mark under a finger, draws the view along without a jerk.
void CameraRig::KeepUp(float seconds) {
    constexpr float Gain = 120, Fastest = 40;   // units/s², units/s
    const CameraTarget* first = lowest > 0 ? First() : nullptr;
    // How far the camera may stand above the target. With a half height of 5, `lowest` at 0.25 and
    // full presence it is 2.5, which puts the target a quarter of the height above the lower edge.
    // A target still blending in gets more room, 12.5 at presence 0, so the rule tightens
    // gradually.
    const float room = first ? camera->ShownHalfHeight() * (1 - 2 * lowest + 2 * (1 - first->presence)) : 0;
    const float tooHigh = first ? position.y - first->target->Position().y - room : 0;
    // At 60 frames a second the speed grows by 2 units/s each frame and reaches its limit after a
    // third of a second. It drops to 0 once the target is high enough.
    catchingUp = tooHigh > 0 ? std::min(catchingUp + Gain * seconds, Fastest) : 0;
    if (tooHigh > 0) position.y -= std::min(tooHigh, catchingUp * seconds);
}

// --- Size

Vector2 CameraRig::ScreenSize() const { return camera ? camera->ShownSize() : Vector2(); }

void CameraRig::SetHalfHeight(float worldUnits) {
    StopZoom();
    halfHeight = worldUnits;
    if (camera) camera->ShowHalfHeight(worldUnits);
}

// Starts from the half height of this moment and replaces a running zoom: adding 2 at 5, and 2
// again when it has reached 6, ends at 8, not 9.
void CameraRig::Zoom(float amount, float time, Ease ease) {
    if (time <= 0) return SetHalfHeight(halfHeight + amount);
    zoomFrom = halfHeight;
    zoomBy = amount;
    zoomTime = time;
    zoomPassed = 0;
    zoomEase = ease;
}

void CameraRig::ZoomTo(float goal, float time, Ease ease) { Zoom(goal - halfHeight, time, ease); }

float CameraRig::LeaveSize() {
    StopZoom();
    return halfHeight = startSize.y / 2;
}

// A zoom from 5 by 2 that has 0.6 s left, taken over at 8, goes from 8 to 7 in those 0.6 s, with
// its easing begun anew.
void CameraRig::TakeSize(float shown) {
    float goal = zoomFrom + zoomBy, left = zoomTime - zoomPassed;
    halfHeight = shown;
    if (zoomTime > 0) ZoomTo(goal, left, zoomEase);
}

// --- Moving

void CameraRig::OnCreate() {
    camera = object->Get<Camera>();
    if (!camera) {
        Log::Error("A camera rig needs a camera on its object", this);
        return;
    }
    startSize = camera->ShownSize();
}

void CameraRig::OnEnable() {
    // Whoever moved the camera meanwhile leaves it here.
    position = object->Position();
    velocity = shaken = {};
    if (camera) halfHeight = camera->ShownHalfHeight();
    if (Ref<CameraZoomToFit> fit = object->Get<CameraZoomToFit>()) fit->ResetSize();
}

void CameraRig::CentreOnTargets() { MoveTo(Pull()); }

void CameraRig::MoveTo(Vector2 place) {
    position = place;
    // Speed left over from before the jump would carry the damped camera past its new place.
    ResetMovement();
    shaken = {};
    object->SetPosition(Vector3(place, object->Position().z));
}

void CameraRig::FadeFromBlack(float seconds) {
    blackFor = seconds;
    blackPassed = 0;
    blackness = 1;
    if (!cover) {
        static const Ref<PostProfile> black = [] {
            auto* profile = new PostProfile;
            profile->look.blackness = 1;
            return profile;
        }();
        cover = object->Add<PostVolume>();
        cover->profile = black;
    }
    // Set here and not left to LateUpdate, so the black holds from this call on. The volume is
    // added once and used again by later fades.
    cover->weight = 1;
}

void CameraRig::LateUpdate() {
    if (!camera) return;
    float seconds = Time::Delta();
    if (blackness > 0) {
        blackPassed += Time::RealDelta();
        // The comparison comes first, so a fade of 0 seconds ends without dividing by 0.
        blackness = blackPassed >= blackFor ? 0 : 1 - Eased(Ease::InOutQuad, blackPassed / blackFor);
        cover->weight = blackness;
    }
    Blend(seconds);
    if (zoomTime > 0) {
        zoomPassed += seconds;
        halfHeight = zoomFrom + zoomBy * Eased(zoomEase, zoomPassed / zoomTime);
        if (zoomPassed >= zoomTime) zoomTime = 0;
    }

    std::vector<Ref<CameraOverrider>> overriders = object->GetAll<CameraOverrider>();
    std::erase_if(overriders, [](const Ref<CameraOverrider>& one) {
        // CameraOverrider is no Component itself, so the cast goes across to the component that
        // also implements it. Disabled ones take no part in this frame.
        auto* component = dynamic_cast<Component*>(one.get());
        return !component || !component->ActiveAndEnabled();
    });
    // CameraBoundaries, with order 1000, thus comes after the zoom extensions and limits the place
    // they hand on. Equal orders keep the sequence GetAll gave.
    std::stable_sort(overriders.begin(), overriders.end(), [](const auto& a, const auto& b) { return a->OverrideOrder() < b->OverrideOrder(); });

    float shown = halfHeight;
    for (const auto& one : overriders) shown = one->OverrideHalfHeight(shown, seconds);
    camera->ShowHalfHeight(std::max(shown, 0.01f));

    wanted = Pull();
    Vector2 before = position;
    // With a half height of 5 this is 60 units/s, or six full view heights a second.
    const float fastest = 12 * camera->ShownHalfHeight();   // a second: far ways are seen, too
    position.x = smoothnessX > 0 ? SmoothDamp(position.x, wanted.x, velocity.x, smoothnessX * Narrow(), seconds, fastest) : wanted.x;
    position.y = smoothnessY > 0 ? SmoothDamp(position.y, wanted.y, velocity.y, smoothnessY, seconds, fastest) : wanted.y;
    KeepUp(seconds);
    // The result goes back into `position`, so the next frame damps from the limited place and not
    // from one beyond it.
    for (const auto& one : overriders) position = one->OverridePosition(position, seconds);

    float turn = 0;
    shaken = {};
    if (Ref<CameraShake> shake = object->Get<CameraShake>()) {
        if (shake->ActiveAndEnabled()) shaken = shake->Offset(turn, seconds, Time::RealDelta());
        // A disabled shake leaves `turn` at 0, which straightens the camera again. Without a
        // CameraShake the object's angle isn't touched.
        object->SetAngle(turn);
    }
    object->SetPosition(Vector3(position + shaken, object->Position().z));
    moved.RaiseGuarded(position - before);
}

// --- Extensions

float CameraZoomToFit::OverrideHalfHeight(float wanted, float seconds) {
    Ref<CameraRig> rig = object->Get<CameraRig>();
    Ref<Camera> camera = object->Get<Camera>();
    if (!rig || !camera) return wanted;
    float start = rig->StartScreenSize().y / 2;
    float low = least > 0 ? least : start, high = most > 0 ? most : start * widest, wide = low;
    // Still the pull of the previous frame, because LateUpdate settles the size before it pulls
    // anew.
    Vector2 middle = rig->Wanted();
    for (const auto& entry : rig->targets) {
        if (!entry->target) continue;
        Vector2 away = entry->target->Position() - Vector3(middle);
        // The half height that just holds this target. For one 13 across and 2 up, with border 3
        // and aspect 16:9, it is the larger of 5 and 16 / (16/9) = 9.
        float needs = std::max(std::fabs(away.y) + border, (std::fabs(away.x) + border) / camera->Aspect());
        wide = std::max(wide, entry->weightX + entry->weightY > 0 ? needs : std::min(needs, low * glimpse));
    }
    // Starts from the size now shown, so nothing jumps, and puts the rig back to its start size as
    // `base`. A rig at 7 with a start of 5 gives current 7 and base 5; a later zoom by 2 then
    // shows as `current` + 2.
    if (fresh) {
        fresh = false;
        current = wanted;
        velocity = needed = spare = 0;
        goal = low;
        wanted = base = rig->LeaveSize();
    }
    // What comes and goes doesn't swing the view.
    wide = std::min(wide, high);
    needed = wide > goal ? needed + seconds : 0;
    spare = wide < goal ? spare + seconds : 0;
    // With a patience of 1 the goal widens after 1 s and narrows after 2. With 0 both conditions
    // hold in each frame, and the goal follows at once.
    if (needed >= patience || spare >= patience * 2) goal = wide;
    current = SmoothDamp(current, goal, velocity, smoothness, seconds);
    return shown = current + wanted - base;   // zooms still widen it
}

void CameraZoomToFit::OnDisable() {
    Ref<CameraRig> rig = object->Get<CameraRig>();
    // While `fresh` is set, `shown` hasn't been worked out since the last reset, so the rig keeps
    // its own size.
    if (rig && !fresh) rig->TakeSize(shown);
}

// Just measures the speed and hands the place on unchanged. The first call has no earlier place to
// compare with, and a frame of 0 seconds keeps the last speed.
Vector2 CameraSpeedZoom::OverridePosition(Vector2 wanted, float seconds) {
    if (known && seconds > 0) speed = Distance(wanted, last) / seconds;
    last = wanted;
    known = true;
    return wanted;
}

float CameraSpeedZoom::OverrideHalfHeight(float wanted, float seconds) {
    added = SmoothDamp(added, amount * Clamp01(speed / fullSpeed), velocity, smoothness, seconds);
    return wanted + added;
}

Vector2 CameraBoundaries::OverridePosition(Vector2 wanted, float) {
    Ref<Camera> camera = object->Get<Camera>();
    if (!camera) return wanted;
    const Vector2 size = camera->ShownSize(), half = size / 2, more(size.x * beyond.x, size.y * beyond.y);
    auto limit = [](float at, float half, bool useLow, float low, bool useHigh, float high) {
        // Limits 0 and 20 with a half width of 8 keep the middle between 8 and 12. With a half
        // width of 12 both edges can't be kept, so it stays at 10; otherwise the upper limit,
        // applied last, would win.
        if (useLow && useHigh && high - low < half * 2) return (low + high) / 2;
        if (useLow) at = std::max(at, low + half);
        if (useHigh) at = std::min(at, high - half);
        return at;
    };
    return {limit(wanted.x, half.x, useLeft, left - more.x, useRight, right + more.x), limit(wanted.y, half.y, useBottom, bottom - more.y, useTop, top)};
}

void CameraShake::Shake(const ShakePreset& preset, float scale) {
    shakes.push_back({preset, 0, preset.firstAngle < 0 ? Random::Range(0.0f, 360.0f) : preset.firstAngle, scale});
}

void CameraShake::ShakeNamed(const std::string& preset) {
    if (Ref<ShakePresetAsset> asset = Assets::Find<ShakePresetAsset>(preset)) Shake(asset->shake);
    else Log::Warning("There is no shake preset " + preset, this);
}

Vector2 CameraShake::Offset(float& rotation, float seconds, float realSeconds) {
    Vector2 offset;
    for (Running& one : shakes) {
        const ShakePreset& preset = one.preset;
        one.time += preset.ignoreTimeScale ? realSeconds : seconds;
        float left = 1 - one.time / std::max(preset.duration, 0.001f);
        if (left <= 0) continue;
        // A swing along a direction that wanders a little with every vibration, as it passes through the middle.
        float swing = one.time * static_cast<float>(preset.vibrations) * Pi;
        // The direction changes where the cosine is 0, so the turn makes no jump. With 10
        // vibrations that is at 0.05 s and every 0.1 s after; a randomness of 0.2 turns it by 27.5
        // degrees each time.
        float angle = one.angle + std::floor(swing / Pi + 0.5f) * 137.5f * preset.randomness;
        float grown = preset.smoothness > 0 ? std::min(one.time / preset.smoothness, 1.0f) : 1;
        // After 0.1 s of a 0.5 s shake with 10 vibrations and smoothness 0.1 the cosine is -1,
        // `left` 0.8 and `grown` 1, so the wave is -0.8 at scale 1. Shakes that run together add
        // up.
        float wave = std::cos(swing) * left * grown * one.scale;
        Vector2 way = Direction(angle);
        offset += Vector2(way.x * preset.strength.x, way.y * preset.strength.y) * wave;
        rotation += preset.rotation * wave;
    }
    std::erase_if(shakes, [](const Running& one) { return one.time >= one.preset.duration; });
    return offset;
}
