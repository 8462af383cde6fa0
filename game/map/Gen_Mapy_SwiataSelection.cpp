/*
 * Decides which place is chosen and shows it, and marks places as taken. A tap runs through
 * SelectDestinationFromInput to ZaznaczObiekt, which asks RouteChoice, drops the old choice with
 * Odznacz, sets DaneZaznaczanego and lets Zaznacz show the new one. The saved Stage and the saved
 * route choices decide which place counts as next. RouteChoice and the UI_Space instance must be
 * there before a place is chosen. LateUpdate then keeps the frame and the lander fitted to icons
 * that move or change size.
 */
#include <algorithm>
#include <cmath>

#include "engine/animation/Tween.h"
#include "engine/data/Log.h"
#include "engine/render/ParticleSystem.h"
#include "engine/render/Sprite.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/window/Screen.h"
#include "game/common/AudioEvent_.h"
#include "game/common/MyFunction.h"
#include "game/interface/texts/OknoZOpisem.h"
#include "game/interface/Themes.h"
#include "game/map/Celownik_Input.h"
#include "game/map/Gen_Mapy_Swiata.h"
#include "game/map/Iko_NaMapie.h"
#include "game/map/Panels.h"
#include "game/map/UI_Space.h"
#include "game/map/route/MapRouteChoiceController.h"
#include "game/places/Dane_O_Miejscu.h"
#include "game/planet/visit/MiningPlanet.h"
#include "game/save/DataCr.h"

// Follows the pointer on each call, so a save that has been replaced is seen at once.
static PlayerData& Saved() { return *DataCr::instance->InstDataKlas; }
static bool DebugMode() { return MyFunction::Shared()->DebugMode; }

// A sound that isn't set is passed over, which spares callers the check.
static void Play(const Ref<AudioEvent_>& sound, int source) {
    if (sound) sound->Play(source, 1);
}

// --- Stages

Shared<Dane_O_Miejscu> Gen_Mapy_Swiata::GetStagePlace(int areaId, int stage) const {
    const ObszarComp* area = Area(areaId);
    if (!area || stage < 0 || stage >= area->StageCount) return nullptr;
    const Text* choice = Saved().MapRouteChoices ? Saved().MapRouteChoices->Find(MapRouteNames::Choice(areaId, stage)) : nullptr;
    // Both places of a fork share a RouteOrder, and the saved node id tells them apart. With four
    // stages and a fork at stage 2, a choice that names the side place returns entry 4; no choice,
    // or an id that doesn't belong to this stage, falls back to entry 2.
    for (const Shared<Dane_O_Miejscu>& place : area->ListaObiektow) {
        if (choice && *choice == place->RouteNodeId && place->RouteOrder == stage) return place;
    }
    return area->ListaObiektow[static_cast<size_t>(stage)];
}

// Gives one place for each stage, so the index in the result is the stage number; the untaken side
// of a fork is left out.
std::vector<Shared<Dane_O_Miejscu>> Gen_Mapy_Swiata::GetActivePlaces(int areaId) const {
    std::vector<Shared<Dane_O_Miejscu>> places;
    for (int stage = 0; CzyTakieStageJest(areaId, stage); ++stage) places.push_back(GetStagePlace(areaId, stage));
    return places;
}

// An area that hasn't been made yet has no stages here, so GetActivePlaces returns an empty list
// for it.
bool Gen_Mapy_Swiata::CzyTakieStageJest(int level, int stage) const {
    const ObszarComp* area = Area(level);
    return area && stage >= 0 && stage < area->StageCount;
}

// --- Choosing

void Gen_Mapy_Swiata::SelectDestinationFromInput(const Ref<Object>& icon) {
    const ObszarComp* area = Area(WybranyObszar);
    Shared<Dane_O_Miejscu> place = area ? area->PlaceOf(icon) : nullptr;
    if (!place) return;
    // With the saved stage at 2, a tap on the icon of stage 0 chooses the place of stage 2. During
    // a choice at a fork the icon itself counts, as it does for the mining planet and in debug
    // mode.
    if (!place->IsMiningPlanet() && !DebugMode() && !RouteChoice->IsChoosing()) place = GetStagePlace(WybranyObszar, Saved().Stage);
    if (place && place->ZespIkonkaNaMapie) ZaznaczObiekt(place->ZespIkonkaNaMapie->object);
}

void Gen_Mapy_Swiata::ZaznaczObiekt(const Ref<Object>& icon) {
    const ObszarComp* area = Area(WybranyObszar);
    Shared<Dane_O_Miejscu> place = area ? area->PlaceOf(icon) : nullptr;
    // CanSelect comes first, so a place that can't be chosen gets no preview. When TryPreview
    // returns true, the tap has been used up and the present choice stays.
    if (!place || !RouteChoice->CanSelect(place) || RouteChoice->TryPreview(place)) return;
    RouteChoice->HidePreviewForDestination();
    // A second tap on the chosen place only makes sure it is enlarged; panels and buttons aren't
    // touched again.
    if (DaneZaznaczanego == place) return EnlargeSelectedLocation(icon);
    // A locked place ends here, before Odznacz, so the earlier choice remains.
    if (!place->Odblokowany && !DebugMode()) return;
    // Odznacz works on DaneZaznaczanego, so it has to run while that still holds the old place.
    // Otherwise the old one would keep its Zaznaczony flag.
    Odznacz();
    DaneZaznaczanego = place;
    Zaznacz(place);
}

void Gen_Mapy_Swiata::Zaznacz(const Shared<Dane_O_Miejscu>& place) {
    UI_Space& ui = *UI_Space::instance;
    // A route place that can't be launched yet gets neither frame nor button, though
    // DaneZaznaczanego already holds it. OdswiezZaznaczenie can finish the job once CanLaunch
    // agrees.
    if (!place->IsMiningPlanet() && !RouteChoice->CanLaunch(place)) return;
    const Ref<Object> icon = place->ZespIkonkaNaMapie->object;
    EnlargeSelectedLocation(icon);
    ShowSelectionFrame(icon);
    place->Zaznaczony = true;
    // The mining planet brings its own description and leaves the launch button alone.
    if (place->IsMiningPlanet()) return MiningPlanet::ShowDescription(ui, *place);
    Panels::Hide(ui.OknoBoczne);
    ui.BtnGotOPlanet->ChangeStyle(Style::Primary);
    RefreshSelectableIcons();
    if (!ui.ActsByItself()) Panels::Show(ui.BtnGotOPlanet);
}

// Takes back the look and the flag but leaves DaneZaznaczanego set, which lets OdswiezZaznaczenie
// show the same place again.
void Gen_Mapy_Swiata::Odznacz() {
    EnlargeSelectedLocation(nullptr);
    HideSelectionFrame();
    if (!DaneZaznaczanego) return;
    DaneZaznaczanego->Zaznaczony = false;
    if (DaneZaznaczanego->ZespIkonkaNaMapie) DaneZaznaczanego->ZespIkonkaNaMapie->RestoreVisualLayer();
}

void Gen_Mapy_Swiata::OdswiezZaznaczenie() {
    if (DaneZaznaczanego && DaneZaznaczanego->ZespIkonkaNaMapie && RouteChoice->CanLaunch(DaneZaznaczanego)) Zaznacz(DaneZaznaczanego);
}

// At most one icon is enlarged at a time. The early return keeps a repeated call from playing the
// sound again. A location without an icon component acts like none.
void Gen_Mapy_Swiata::EnlargeSelectedLocation(const Ref<Object>& location) {
    Ref<Iko_NaMapie> icon = location ? location->Get<Iko_NaMapie>() : nullptr;
    if (icon == enlarged) return;
    if (enlarged) enlarged->SetSelectionEnlarged(false);
    enlarged = icon;
    if (!icon) return;
    icon->SetSelectionEnlarged(true);
    if (UI_Space::instance) Play(UI_Space::instance->SoundSelectPlanet, 4);
}

// There is a single frame, handed from icon to icon. It needs its new parent before KeepFrameSize,
// which reads the icon from there, and the icon's layer, so that both are drawn together.
void Gen_Mapy_Swiata::ShowSelectionFrame(const Ref<Object>& location) {
    if (!Zaznaczenie || !location) return;
    Zaznaczenie->SetParent(location, false);
    Zaznaczenie->SetLocalPosition({});
    Zaznaczenie->layer = location->layer;
    Zaznaczenie->SetActive(true);
    KeepFrameSize();
}

void Gen_Mapy_Swiata::HideSelectionFrame() {
    if (Zaznaczenie) Zaznaczenie->SetActive(false);
}

// The frame is as large as its icon will be once it has grown, and stays so while that breathes and grows.
void Gen_Mapy_Swiata::KeepFrameSize() {
    const Ref<Iko_NaMapie> icon = Zaznaczenie->Parent()->Get<Iko_NaMapie>();
    const Ref<SpriteRenderer> frame = Zaznaczenie->Get<SpriteRenderer>();
    const float width = icon ? icon->FrameWidth() : 0;
    if (width <= 0 || !frame || !frame->sprite) return;
    // The frame is the icon's child, so the icon's current scale is divided out. A width of 3 and
    // a sprite 2 wide give 1.5; on an icon scaled to 0.5 that becomes 3. The lower limit avoids
    // dividing by zero.
    Zaznaczenie->SetLocalScale(width / frame->sprite->Size().x / std::max(std::fabs(icon->object->LocalScale().x), 0.0001f));
}

void Gen_Mapy_Swiata::LateUpdate() {
    // The icon's scale changes as it breathes or grows, so the frame's has to be worked out again
    // each frame.
    if (Zaznaczenie && Zaznaczenie->Active()) KeepFrameSize();
    if (lander && !AreaCompDict.empty()) ParkTheLander();
}

// At the place that he took last; in a new area, before the first one.
void Gen_Mapy_Swiata::ParkTheLander() {
    constexpr float Aside = 1.2f;   // world units from the icon's edge
    Shared<Dane_O_Miejscu> place;
    // The first place is the fallback, and each taken one replaces it, so the last taken in stage
    // order wins: with stages 0 and 1 taken it is 1. An entry whose effect hasn't been shown yet
    // counts too.
    for (const Shared<Dane_O_Miejscu>& one : GetActivePlaces(Saved().Level)) {
        if (!place || Saved().MiejsceZdobyte->Contains(one->NamePlanety)) place = one;
    }
    const Ref<Iko_NaMapie> icon = place ? place->ZespIkonkaNaMapie : nullptr;
    const bool shown = icon && icon->object->Active();
    lander->SetActive(shown);
    if (!shown) return;
    const Bounds seen = icon->Sprite->WorldBounds();
    // An enlarged icon is measured by its final width, so the lander doesn't slide along while it
    // grows. A frame 3 wide puts the lander 2.7 from the centre.
    const float edge = icon->SelectionEnlarged() ? icon->FrameWidth() / 2 : seen.extents.x;
    const Vector2 way = Screen::Upright() ? Vector2(0, -1) : Vector2(-1, 0);   // where there is room
    // Remembered before the first change of scale; later the upright size could be mistaken for
    // the original.
    if (landerSize == 0) landerSize = lander->LocalScale().x;
    lander->SetLocalScale(Screen::Upright() ? uprightLanderSize : landerSize);
    lander->SetPosition(seen.center + Vector3(way * (edge + Aside)));
}

void Gen_Mapy_Swiata::RefreshSelectableIcons() {
    const Shared<Dane_O_Miejscu> next = GetStagePlace(WybranyObszar, Saved().Stage);
    // Goes through all areas, not just the shown one, so that icons of an area that was left stop
    // breathing.
    for (const auto& [number, area] : AreaCompDict) {
        for (const Shared<Dane_O_Miejscu>& place : area.AllPlaces()) {
            if (!place->ZespIkonkaNaMapie) continue;
            const bool possible = number == WybranyObszar && place->Odblokowany && RouteChoice->CanSelect(place);
            // Outside a choice only the next stage's place invites a tap, in line with what
            // SelectDestinationFromInput would choose.
            const bool asked = place->IsMiningPlanet() || RouteChoice->IsChoosing() || DebugMode() || place == next;
            place->ZespIkonkaNaMapie->SetSelectableVisual(possible && asked);
        }
    }
}

void Gen_Mapy_Swiata::ZaznaczNaKtorymStaguPlanecieJestem(int level, int stage) {
    const Shared<Dane_O_Miejscu> place = GetStagePlace(level, stage);
    // CanSelect is asked here as well as in ZaznaczObiekt, so that Celownik stays as it is when
    // the place can't be chosen.
    if (!place || !place->ZespIkonkaNaMapie || !RouteChoice->CanSelect(place)) return;
    ZaznaczObiekt(place->ZespIkonkaNaMapie->object);
    UI_Space::instance->Celownik->Hide();
}

void Gen_Mapy_Swiata::ZaznaczKolejneMiejsceNaTymArea() {
    // When this returns true, the route choice has taken over the next step and no stage is set
    // here.
    if (RouteChoice->AdvanceAfterCompletion()) return;
    const std::vector<Shared<Dane_O_Miejscu>> stages = GetActivePlaces(WybranyObszar);
    const int count = static_cast<int>(stages.size());
    for (int i = 0; i < count; ++i) {
        // Starts at the saved stage and wraps around: from 2 of 4 it tries 2, 3, 0, 1. A negative
        // saved stage counts as 0, since the remainder would otherwise be negative. Without stages
        // the loop doesn't run, so nothing is divided by zero.
        const int stage = (std::max(0, Saved().Stage) + i) % count;
        if (stages[static_cast<size_t>(stage)]->Zdobyta) continue;
        // Saved before the place is chosen, because RefreshSelectableIcons reads it on the way.
        Saved().Stage = stage;
        return ZaznaczNaKtorymStaguPlanecieJestem(WybranyObszar, stage);
    }
}

// --- What was taken

void Gen_Mapy_Swiata::ZaznaczJakoZdobyta(const Shared<Dane_O_Miejscu>& place, bool withAnimation, std::function<void()> onComplete) {
    const Ref<Iko_NaMapie> icon = place ? place->ZespIkonkaNaMapie : nullptr;
    // With no picture to animate, onComplete runs at once, so a caller waiting for it can go on.
    if (!icon || !icon->Sprite) {
        if (onComplete) onComplete();
        return;
    }
    const Ref<Object> picture = icon->Sprite->object;
    icon->Sprite->color = Iko_NaMapie::Taken;
    // Changes the place and its icon, not the saved entry. It is done before the animation, so the
    // state doesn't depend on how that ends.
    place->Zdobyta = true;
    place->PokazEfektZdobycia = false;
    if (icon->ZdobytySprite) icon->ZdobytySprite->object->SetActive(true);
    if (!withAnimation) return;
    Play(UI_Space::instance->SoundUnlockMiejsce, 1);
    // The picture swells, not the icon, whose own scale is set by breathing and growth. Two loops
    // take it to 1.5 times its size and back.
    Tween swells = Tweens::Scale(picture, picture->LocalScale().x * 1.5f, 0.2f);
    swells.SetEase(Ease::InOutSine).SetLoops(2, LoopKind::ThereAndBack);
    if (onComplete) swells.OnComplete(std::move(onComplete));
    if (!SparkleExploPart) return;
    SparkleExploPart->object->SetPosition(icon->object->Position());
    SparkleExploPart->Play();
}

void Gen_Mapy_Swiata::SetZaznaczonaJakoZdobyta() {
    if (!DaneZaznaczanego) return;
    const std::string& name = DaneZaznaczanego->NamePlanety;
    // On the first call the entry is absent and false is stored, which MakePlace reads as an
    // effect still to be shown. A second call finds the entry and stores true.
    const bool known = Saved().MiejsceZdobyte->Contains(name);
    Saved().MiejsceZdobyte[name] = known;   // at first the next map has still to show it
    DataCr::instance->SaveZmienne(true);
}

void Gen_Mapy_Swiata::EfektOdlokowaniaDanegoArea(std::function<void()> onComplete) { StartRoutine(BurstLock(std::move(onComplete))); }

// The callback is taken by value, since the routine outlives the call that started it. Each tween
// is waited for by a pause matched to its length, so changing one means changing the other; with a
// lock the whole takes about 1.4 seconds.
Routine Gen_Mapy_Swiata::BurstLock(std::function<void()> onComplete) {
    co_await Seconds(0.5f);
    UI_Space& ui = *UI_Space::instance;
    // Looked up after the first pause, so it is the area shown by then. Without a lock only the
    // sounds, the notice and the callback remain.
    const ObszarComp* area = Area(WybranyObszar);
    const Ref<Object> lock = area ? area->IkonkaKlodki : nullptr;
    Play(ui.SoundUnlockArea2, 1);
    if (lock) {
        const Ref<SpriteRenderer> picture = lock->Get<SpriteRenderer>(), green = lock->FindChild("Green")->Get<SpriteRenderer>();
        const float size = lock->LocalScale().x;
        // Runs alongside the growth and on into the shaking, which ends 0.2 seconds after it.
        Tweens::To(green, green->color, Color::White, 0.5f);
        Tweens::Scale(lock, 1.3f * size, 0.2f).SetEase(Ease::OutQuad);
        co_await Seconds(0.2f);
        Tweens::ShakePosition(lock, {0.3f, 0.3f, 0}, 0.5f, 70, 100, false);
        co_await Seconds(0.5f);
        Tweens::Scale(lock, size, 0.1f);
        co_await Seconds(0.1f);
        Play(ui.SoundUnlockMiejsce, 1);
        for (const Ref<SpriteRenderer>& one : {picture, green}) Tweens::To(one, one->color, one->color.WithAlpha(0), 0.1f);
        co_await Seconds(0.1f);
        if (ui.IskryOdblkowane) {
            // The lock's position has to be read before the lock is destroyed below.
            ui.IskryOdblkowane->SetPosition(lock->Position());
            ui.IskryOdblkowane->SetActive(true);
        }
        Destroy(lock);
    }
    Panels::Show(ui.Napis_NewAreaOnlock);
    Play(ui.SoundUnlockArea, 1);
    if (onComplete) onComplete();
}
