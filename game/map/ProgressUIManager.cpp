/*
 * Builds the picture of a level, keeps it turning and plays the flight from one stage to the next.
 * UpdateProgressUI has to fill the icon list before a flight, since the flight looks up both its
 * ends there by stage number. When the spark arrives, UnloadMap raises the transition, waits,
 * unloads the picture and then calls what the caller left in OnCompleteAnimation. The bar below
 * works apart from all this.
 */
#include "game/map/ProgressUIManager.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/animation/Tween.h"
#include "engine/data/Log.h"
#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/render/Camera.h"
#include "engine/render/LineRenderer.h"
#include "engine/render/ParticleSystem.h"
#include "engine/render/Sprite.h"
#include "engine/time/Time.h"
#include "engine/ui/Picture.h"
#include "engine/ui/RectTransform.h"
#include "engine/window/Screen.h"
#include "game/common/Actions.h"
#include "game/flow/GameMenager.h"
#include "game/interface/ButtonBehaviours.h"
#include "game/places/stages/GameStageManager.h"

DESCRIBE(ProgressUIManager, GameStageManager, PartiklePlayer, IkonProgresPrefab, Slonce, LineRenderer, orbit, kinds, view, UnloadMap)
DESCRIBE(UI_prelRect, MatkaRec, PrelRect, Offeset, Koniec, SetPrelProc)

namespace {

constexpr float FirstOrbit = 2, BetweenOrbits = 0.8f;   // world units
// Orbits count from 0 at the inside: orbit 0 has a radius of 2, orbit 3 one of 2 + 3 * 0.8 = 4.4.
float RadiusOf(int orbit) { return FirstOrbit + BetweenOrbits * static_cast<float>(orbit); }
constexpr float OrbitSpeed = 50;                        // degrees/s, divided by the distance from the sun
constexpr float SparkSpeed = 20;                        // world units/s

}

void ProgressUIManager::OnCreate() {
    if (!instance) instance = this;
    UpdateProgressUI(0, 0);
}

void ProgressUIManager::RemoveIcons() {
    PartiklePlayer->object->SetParent(nullptr);   // it may ride on one of them
    for (const Ref<Progress_Ikon>& icon : ZespamowaneIkonki) {
        if (icon) Destroy(icon->object);
    }
    ZespamowaneIkonki.clear();
}

void ProgressUIManager::DrawOrbits(int count) {
    constexpr int Corners = 72;
    for (const Ref<Object>& old : orbits) Destroy(old);
    orbits.clear();
    for (int i = 0; i < count; ++i) {
        Ref<Object> copy = Copy(orbit->object, orbit->object->Parent());
        copy->SetActive(true);
        std::vector<Vector3>& points = copy->Get<::LineRenderer>()->points;
        // 72 corners stand 5 degrees apart, the last at 355; the first isn't repeated, so closing
        // the ring is left to the line itself. The points are appended to those that the copy
        // brings along from the template.
        for (int corner = 0; corner < Corners; ++corner) {
            float angle = 2 * std::numbers::pi_v<float> * static_cast<float>(corner) / Corners;
            points.push_back(Slonce->Position() + Vector3(std::cos(angle), std::sin(angle)) * RadiusOf(i));
        }
        orbits.push_back(copy);
    }
}

Ref<Progress_Ikon> ProgressUIManager::MakeIcon(int orbit, int count) {
    float radius = RadiusOf(orbit);
    // The icons start evenly spread: of four, orbit 1 begins at 90 degrees and orbit 3 at 270. The
    // count includes home, so it is at least 1.
    float angle = 2 * std::numbers::pi_v<float> * static_cast<float>(orbit) / static_cast<float>(count);
    Vector3 place = Slonce->Position() + Vector3(radius * std::cos(angle), radius * std::sin(angle));
    Ref<Progress_Ikon> icon = Copy(IkonProgresPrefab, place, {}, Slonce)->Get<Progress_Ikon>();
    icon->SetNotSelected();
    return icon;
}

void ProgressUIManager::UpdateProgressUI(int Level, int Stage) {
    RemoveIcons();
    GameStageManager->LosujGameStageLevelu(Level);
    int count = static_cast<int>(GameStageManager->GameSetupStageList.size()) + 1;
    for (int i = 0; i < count; ++i) ZespamowaneIkonki.push_back(MakeIcon(i, count));
    SeededRandom random(Level);   // a level always begins with the same picture
    // Turning keeps the distance from the sun, so each icon stays on the orbit that is drawn for
    // it.
    for (const Ref<Progress_Ikon>& icon : ZespamowaneIkonki) Turn(*icon->object, static_cast<float>(random.Range(0, 10000)));
    // The icons were made from the inside out. Reversed, index 0 is home on the outermost orbit
    // and the index equals the stage: with five stages home has a radius of 6, stage 5 one of 2.
    // What follows relies on this order.
    std::reverse(ZespamowaneIkonki.begin(), ZespamowaneIkonki.end());
    for (size_t stage = 1; stage < ZespamowaneIkonki.size(); ++stage) {
        auto kind = static_cast<size_t>(GameStageManager->GameSetupStageList[stage - 1].StageType);
        // A kind without a picture in the list leaves the icon as the prefab has it.
        if (kind < kinds.size()) ZespamowaneIkonki[stage]->Ikonka->SetSprite(kinds[kind]);
    }
    FitView();
    if (orbit) DrawOrbits(count);
    ZaznaczGdzieJestem(Stage);
}

void ProgressUIManager::ZaznaczGdzieJestem(int Stage) {
    const Ref<Progress_Ikon>& home = ZespamowaneIkonki.front();
    if (home->IkoHome) home->IkoHome->SetActive(true);
    // A stage that has no icon counts as being at home: nothing is marked as won.
    if (Stage <= 0 || Stage >= static_cast<int>(ZespamowaneIkonki.size())) return home->SetSelected();
    // Home is marked along with the stages before this one: at stage 3 these are the icons 0, 1
    // and 2.
    for (int i = 0; i < Stage; ++i) ZespamowaneIkonki[static_cast<size_t>(i)]->SetZdobyta();
    ZespamowaneIkonki[static_cast<size_t>(Stage)]->SetSelected();
    StageNaKtorymJestm = Stage;
}

// It stays upright.
void ProgressUIManager::Turn(Object& icon, float degrees) const {
    Vector3 sun = Slonce->Position();
    icon.SetPosition(sun + Quaternion::AroundZ(degrees) * (icon.Position() - sun));
}

// All orbits, with room for who stands on the last one. An upright screen is narrow.
void ProgressUIManager::FitView() {
    // With four icons the reach is 4.4 + 1.1 = 5.5. That is the half height on a square or flat
    // screen; at an aspect of 0.5 it becomes 11, so that the half width is still 5.5.
    const float reach = RadiusOf(static_cast<int>(ZespamowaneIkonki.size()) - 1) + 1.1f;
    if (view) view->halfHeight = reach / std::min(Screen::Aspect(), 1.0f);
}

void ProgressUIManager::Update() {
    if (ZespamowaneIkonki.empty()) return;
    FitView();
    Pozycje.clear();
    for (const Ref<Progress_Ikon>& icon : ZespamowaneIkonki) {
        float distance = (icon->object->Position() - Slonce->Position()).Length();
        // Inner icons overtake the outer ones: at a distance of 2 it is 25 degrees per second, at
        // 4 it is 12.5. One right in the sun has no direction to turn in and would divide by zero.
        if (distance > 0) Turn(*icon->object, OrbitSpeed / distance * Time::Delta());
        if (icon != ZespamowaneIkonki.front()) Pozycje.push_back(icon->object->Position());
    }
    if (LineRenderer) LineRenderer->points = Pozycje;
}

void ProgressUIManager::AnimPrzejsciaDoNowegoStagu(int, int StaryStage, int NowyStage, std::function<void()> OnComplete) {
    OnCompleteAnimation = std::move(OnComplete);
    StageNaKtorymJestm = NowyStage;
    // Both stages must have an icon, as at() throws otherwise.
    Ref<Progress_Ikon> from = ZespamowaneIkonki.at(static_cast<size_t>(StaryStage)), to = ZespamowaneIkonki.at(static_cast<size_t>(NowyStage));
    from->SetNotSelected();
    from->AnimatePlayerIsOut();
    from->SetZdobyta();

    Ref<Object> spark = PartiklePlayer->object;
    spark->SetActive(false);
    spark->SetParent(nullptr);
    spark->SetPosition(from->object->Position());
    // The target goes on circling during the flight. As its child, the spark heads for the local
    // zero and so meets it wherever it has got to.
    spark->SetParent(to->object);
    PartiklePlayer->Clear();
    spark->SetActive(true);
    PartiklePlayer->Play();
    float distance = (to->object->Position() - from->object->Position()).Length();
    Log::Message("Dystans " + std::to_string(distance));
    auto place = [spark] { return spark->LocalPosition(); };
    auto move = [spark](Vector3 local) { spark->SetLocalPosition(local); };
    // The distance at the start sets the time once: 10 units take 0.5 s, after the delay of 0.2 s.
    Tweens::To(spark, place, move, Vector3(), distance / SparkSpeed)
        .SetDelay(0.2f)
        .SetEase(Ease::InOutQuad)
        .OnComplete([self = Ref<ProgressUIManager>(this), to] {
            to->SetSelected();
            to->AimatePlayerIsHere();
            self->PartiklePlayer->Stop();
            Log::Message("Tu jestem");
            self->UnloadMap();
        });
}

void ProgressUIManager::UnloadMap() {
    Actions::UIScenPrzejscie.Raise(true);
    Tweens::Wait(0.4f, [self = Ref<ProgressUIManager>(this)] {
        if (!self) return;
        // The callback is taken out before unloading, which may take this object with it. It runs
        // last, and being moved out it isn't called a second time.
        std::function<void()> then = std::move(self->OnCompleteAnimation);
        if (GameMenager::instance) GameMenager::instance->UnloadMapProgress();
        if (then) then();
    });
}

void UI_prelRect::SetPrelProc(float SetProc) {
    // The right edge moves, the left one stays. In a bar 200 wide with 5 left free, 0.25 gives -5
    // - 150 = -155, and 1 gives -5.
    float right = -Offeset - MatkaRec->Size().x * (1 - SetProc);
    PrelRect->SetOffsets(PrelRect->OffsetMin(), {right, PrelRect->OffsetMax().y});
}

Vector3 UI_prelRect::GetKoniecPoz() const { return Koniec->object->Position(); }
