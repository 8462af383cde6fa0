/*
 * Shows life in three ways: bars that follow actors, numbers that pop up at a hit, and the
 * captain's own gauge. A life bar is given its target first and then each change of life; it
 * places itself over the target, rises above work bars and other life bars, fades with distance
 * and goes away some seconds after the last change. Bars and numbers may come from a pool, so they
 * clear what their last use left behind.
 */
#include "game/hud/bars/HealthBar.h"

#include "engine/animation/Tween.h"
#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/object/Pool.h"
#include "engine/render/Camera.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/time/Time.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/combat/damage/Life.h"
#include "game/common/Moment.h"
#include "game/common/MyFunction.h"
#include "game/common/OfCaptain.h"

DESCRIBE(HealthBar, MyFunctions, Text, foregroundImage, foregroundImageWhite, updateSpeedSeconds, PosOffset, HPlayera, clearest)
DESCRIBE(WorkBar)
DESCRIBE(HitPoints, MyFunctions, TextM, InSideObj, KolorDodatnie, KolorUjemne, PosOffset, NaKoniec)
DESCRIBE(CaptainGauge, fill, number)

void HealthBar::LateUpdate() {
    if (!Target || !Target->Active()) return GiveBackOrDestroy(object);   // gone, or sitting in his lander
    Follow();
}

void HealthBar::Follow() {
    // Has to come first: it sets the place anew, and MakeRoom then adds its rise to that. Without
    // it the rise would add up from frame to frame.
    MyFunctions->PlaceOverWorld(*object->Get<RectTransform>(), Target->Position() + Vector3(0, PosOffset, 0));
    MakeRoom();
    Fade();
}

void HealthBar::Fade() {
    constexpr float Near = 5, EachUnit = 0.2f, Least = 0.3f;
    const Ref<Object>& captain = MyFunctions->Player;
    const float far = captain && !Moment::IsAboard() ? Distance(captain->Position().XY(), Target->Position().XY()) - Near : 0;
    // Full up to 5 units away, then a fifth less for each unit: at 7 it is 0.6, from 8.5 on 0.3.
    // Aboard, or without a captain, distance doesn't count.
    object->Get<OpacityGroup>()->SetAlpha(Clamp(1 - far * EachUnit, Least, clearest));
}

void HealthBar::OnDisable() {
    Animuje = false;
    // The method here hides the one of Listed, so it has to pass the call on.
    Listed::OnDisable();
}

void HealthBar::MakeRoom() {
    constexpr float Speed = 10;   // 1/s
    RectTransform& place = *object->Get<RectTransform>();
    const Rect usual = place.WorldRect();
    Rect free = usual;
    free.y += WorkBar::RoomAbove(usual);
    for (const Ref<HealthBar>& other : Present) {
        // Only bars listed before this one push it, so two of them never push each other up in
        // turn.
        if (other == this) break;
        if (other->lies.Overlaps(free)) free.y = other->lies.Max().y;
    }
    // Pixels to one canvas unit: rectangles are compared in pixels, but the rise is kept in canvas
    // units.
    const float pixels = usual.height / place.Size().y;
    // Covers a part of the remaining way: a fifth in a frame of 0.02 s, all of it from 0.1 s on.
    // `lies` then gets the place reached, not the one aimed at, so later bars make room for what
    // is drawn.
    raised += ((free.y - usual.y) / pixels - raised) * std::min(1.0f, Speed * Time::RealDelta());
    place.SetAnchoredPosition(place.AnchoredPosition() + Vector2(0, raised));
    lies = usual;
    lies.y += raised * pixels;
}

std::vector<Rect> WorkBar::Areas() {
    std::vector<Rect> areas;
    const Ref<Camera> camera = Camera::Main();
    for (const Ref<WorkBar>& one : Present) {
        if (!camera) break;
        const Bounds area = one->object->Get<Renderer>()->WorldBounds();
        areas.push_back(Rect::FromCorners(camera->WorldToScreen(area.Min()).XY(), camera->WorldToScreen(area.Max()).XY()));
    }
    return areas;
}

float WorkBar::RoomAbove(const Rect& bar) {
    constexpr float Gap = 4;   // pixels
    Rect raised = bar;
    for (const Rect& work : Areas()) {
        // Goes on with the raised bar, so the next work bar may lift it further; this relies on
        // lower ones coming first. A bar at 100, 10 high, over work from 95 to 108 goes to 112;
        // work from 110 to 118 then lifts it to 122, and the result is 22.
        if (work.Overlaps(raised)) raised.y = work.Max().y + Gap;
    }
    return raised.y - bar.y;
}

void HealthBar::SetTarget(Ref<Object> target) {
    Target = target;
    newOwner = true;
}

void HealthBar::HandleHelthChange(float proc, int Life, int Demage, bool DodajeT) {
    if (std::exchange(newOwner, false)) {
        // Works out what the new owner had before this hit, so that the loss can be seen: 40 life
        // left at 0.4 after 10 damage gives 0.4 * 50 / 40 = 0.5. With no life left there is
        // nothing to divide by, and both pictures start at the new value.
        float before = Life > 0 ? proc * static_cast<float>(Life + Demage) / static_cast<float>(Life) : proc;
        for (const Ref<Picture>& bar : {foregroundImage, foregroundImageWhite}) bar->SetFillAmount(Clamp01(before));
        Follow();   // it may be drawn before its first frame
    }
    Proc = proc;
    Dodaje = DodajeT;
    if (Text) Text->SetText(std::to_string(Life));
    // Wylacz may have switched it off after the last change.
    object->SetActive(true);
    filling.Stop();   // or the older change would go on to its own end
    filling = StartRoutine(Fill(proc, DodajeT));
}

Routine HealthBar::Fill(float part, bool adds) {
    // At a loss the front picture drops at once and the white one shrinks after it; at a gain the
    // white one shows the aim and the front one grows up to it.
    const Ref<Picture>&jumps = adds ? foregroundImageWhite : foregroundImage, &slides = adds ? foregroundImage : foregroundImageWhite;
    jumps->SetFillAmount(part);
    Animuje = true;
    float from = slides->FillAmount(), speed = adds ? 0.1f : 0.4f;
    // `updateSpeedSeconds` isn't the real duration, as progress runs slower than time: 0.5 takes
    // 0.5 / 0.4 = 1.25 s at a loss and 0.5 / 0.1 = 5 s at a gain.
    for (float progress = 0; from != part && progress < updateSpeedSeconds; progress += speed * Time::Delta()) {
        slides->SetFillAmount(Lerp(from, part, progress / updateSpeedSeconds));
        co_await NextFrame();
    }
    slides->SetFillAmount(part);
    Animuje = false;
    co_await Seconds(3);
    if (!HPlayera || foregroundImage->FillAmount() > 0.5f) Wylacz();
}

void HealthBar::Wylacz() {
    // One without a pool is only switched off, so that the next change can show it again.
    if (Pools::Of(object)) GiveBackOrDestroy(object);
    else object->SetActive(false);
}

// --- Numbers

void HitPoints::OnEnable() {
    // Place, target and number are read from the shared board, so they have to be set there before
    // this is enabled. A 0 gets the colour of a loss.
    StartPoz = MyFunctions->StartPozHitPoint;
    Target = MyFunctions->TargetForHitPoints;
    int number = MyFunctions->HitPointsTemp;
    TextM->SetColor(number < 1 ? KolorUjemne : KolorDodatnie);
    TextM->SetText(std::to_string(number));
    constexpr float ShowTime = 0.8f;   // s
    InSideObj->SetLocalEulerAngles({});
    InSideObj->SetLocalPosition({});
    InSideObj->SetLocalScale(0.4f);
    Tweens::RotateLocal(InSideObj, {0, 0, static_cast<float>(Random::Range(-60, 60))}, ShowTime).SetEase(Ease::Linear);
    Tweens::MoveLocal(InSideObj, {0, 70, 0}, ShowTime).SetEase(Ease::OutQuad);
    Tweens::Scale(InSideObj, 1, 0.2f).SetEase(Ease::OutBack);
    // Starts at 0.6 s and ends with the movement at 0.8 s; its end is what gives the number back.
    Tweens::Scale(InSideObj, 0, 0.2f).SetEase(Ease::InQuad).SetDelay(ShowTime - 0.2f).OnComplete([this] { NaKoniec(); });
    LateUpdate();
}

void HitPoints::LateUpdate() {
    // The last place is kept, so the number stays there when its target is gone.
    if (Target) StartPoz = Target->Position();
    MyFunctions->PlaceOverWorld(*object->Get<RectTransform>(), StartPoz + Vector3(0, PosOffset, 0));
}

void HitPoints::NaKoniec() { GiveBackOrDestroy(object); }

void CaptainGauge::Update() {
    Ref<Life> life = OfCaptain<Life>();
    if (!life) return;   // he isn't here yet: it shows what he last had
    int now = std::max(life->LifeT, 0);
    // `shown` starts at -1, which no life can equal here, so the first pass always draws.
    if (now == shown && life->ExtraLife == extra) return;
    shown = now;
    fill->SetAnchors({0, 0}, {static_cast<float>(now) / static_cast<float>(life->Full()), 1});
    fill->object->SetActive(now > 0);
    number->SetText(std::to_string(now));
    const int before = std::exchange(extra, life->ExtraLife);
    if (before == extra) return;
    constexpr float Longer = 12, Most = 36;   // for each point; what stands beside it leaves no more room
    RectTransform& bar = *object->Get<RectTransform>();
    const Vector2 size = bar.SizeDelta();
    if (usual == 0) usual = size.x;
    // Measured from the usual length, not the present one, so changes don't add up: 2 points add
    // 24, 3 or more add 36.
    bar.SetSizeDelta({usual + std::min(Longer * static_cast<float>(extra), Most), size.y});
    if (extra > before) Tweens::PunchScale(object, {0.2f, 0.2f, 0}, 1.5f, 3, 1);
}
