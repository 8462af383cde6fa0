/*
 * Runs a fuel fountain from its waking to its canister. Aktywowana starts the filling and the boss
 * wave side by side; Fill waits until the time is up and BossPokonany is set, and then
 * WyplujPaliwo brings out the fuel. Update explains a sleeping fountain to a captain close by and
 * takes the fountain away when the planet breaks up. The flags woken, BossPokonany and
 * JuzZespamowana tie these steps together.
 */
#include "game/places/landing/Fontanna.h"

#include <algorithm>

#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/object/Pool.h"
#include "engine/physics/Physics.h"
#include "engine/tiles/Tilemap.h"
#include "engine/time/Time.h"
#include "engine/ui/ProgressBar.h"
#include "game/combat/waves/WaveBossSpamer.h"
#include "game/common/Actions.h"
#include "game/common/MyFunction.h"
#include "game/common/OnLayer.h"
#include "game/effects/EfektRozw.h"
#include "game/hints/Hints.h"
#include "game/hints/PointerManager.h"
#include "game/hud/bars/UI_Tlen_Pasek.h"
#include "game/planet/making/GeneratorPlanety.h"
#include "game/planet/terrain/TilemapControl.h"
#include "game/planet/visit/Place_Manager.h"
#include "game/save/DataCr.h"

DESCRIBE(Fontanna, Bosses, Basin, IleSekund, PivOBjekt, RedTriger, RedLights, Jet, EfektNaPuszczenie, Kanister, PozSpam, BossLife, TileDrugiPlan,
         Aktywowana, WyplujPaliwo)

// Old walls stand behind it, the same ones in every game's area.
void Fontanna::OnCreate() {
    const Ref<Place_Manager>& visit = Place_Manager::instance;
    if (!visit || !visit->generatorPlanety || !TileDrugiPlan) return;
    constexpr int Fields = 10;
    constexpr float Step = 1.5f;   // world units
    const GeneratorPlanety& planet = *visit->generatorPlanety;
    Ref<Tilemap> back = planet.TileDrugiPlan;
    SeededRandom random(DataCr::instance ? DataCr::instance->InstDataKlas->Level : 1);
    for (int row = 0; row < Fields; ++row) {
        for (int column = 1; column <= Fields; ++column) {
            // Drawn before the ground is looked at: each field uses up one number, so the pattern
            // of gaps doesn't shift with the terrain.
            if (random.Range(0, 2) == 0) continue;
            const Cell cell = back->WorldToCell(object->Position() + Vector3(Step * static_cast<float>(column), Step * static_cast<float>(row)));
            const bool inGround = planet.TmapContrZiemia->tilemap->HasTile(cell) || planet.TmapContrKamien->tilemap->HasTile(cell);
            if (inGround) back->SetTile(cell, TileDrugiPlan);   // none in the open air
        }
    }
}

void Fontanna::OnDisable() {
    Actions::OnShipIsFullEvent.Remove(this, &Fontanna::TimeIsOver);
    if (Bosses) Bosses->NaPokonanieBossa.Remove(this, &Fontanna::NaPokonanieBossa);
}

void Fontanna::Aktywowana() {
    // A second call must not start another Fill or add the handlers twice.
    if (std::exchange(woken, true)) return;
    Hints::Learnt("FountainGives");
    StartRoutine(Fill());
    if (!Bosses) return NaPokonanieBossa();
    Bosses->NaPokonanieBossa.Add(this, &Fontanna::NaPokonanieBossa);
    Bosses->Aktywuj();
    Actions::OnShipIsFullEvent.Add(this, &Fontanna::TimeIsOver);
    if (BossLife) showsBosses = StartRoutine(ShowBosses());
}

static Ref<ProgressBar> shownBosses;

bool Fontanna::ShowsBosses() { return shownBosses && shownBosses->object->Active(); }

// Some stay where they came. Once he has left them behind, only their arrows tell of them.
Routine Fontanna::ShowBosses() {
    constexpr float Lingers = 2;   // s
    shownBosses = BossLife;
    for (float shown = 0; !BossPokonany; co_await NextFrame()) {
        // The bar stays hidden until a boss has been in the picture. Each frame with one in it
        // sets the time back to 2 s, and it runs down only once Zespamowal is true.
        if (Bosses->AreInPicture()) shown = Lingers;
        else if (Bosses->Zespamowal) shown -= Time::Delta();   // else the next one is on his way
        BossLife->object->SetActive(shown > 0);
        if (BossLife->Value() != Bosses->LifeLeft()) BossLife->MoveTo(Bosses->LifeLeft());
    }
    BossLife->Hide();
}

void Fontanna::NaPokonanieBossa() {
    BossPokonany = true;
    // True while the canister is still to come, or is out and not yet on the tow line. It holds a
    // Ref and checks it, as the hint may outlast the fountain.
    const auto waitsForHim = [self = Ref<Fontanna>(this)] {
        return self && (!self->JuzZespamowana || (self->fuel && self->fuel->Active() && self->fuel->layer != OnLayer::TowLine));
    };
    if (woken) Hints::Tell("BossBeaten", waitsForHim);
}

void Fontanna::TimeIsOver() {
    if (BossPokonany) return;
    // Stopped before the bar is hidden: BossPokonany stays false here, so the routine would go on
    // and could show the bar again.
    showsBosses.Stop();
    if (BossLife) BossLife->Hide();
    Hints::Tell("BossLeft");
}

static bool PlanetBreaksUp() { return UI_Tlen_Pasek::Instance && UI_Tlen_Pasek::Instance->RozwalPlanete; }

// Its signs alone don't tell everybody what they offer.
void Fontanna::Explain() {
    const bool dry = PlanetBreaksUp();
    // Serves both to start the hint and to keep it. The value of dry is kept from the start, so
    // the hint about waking it fails once the planet breaks up, and Update can then tell the other
    // one.
    const auto near = [self = Ref<Fontanna>(this), dry] {
        constexpr Vector2 Middle(3, 1);   // world units
        constexpr float Near = 6;
        const Ref<Object>& captain = MyFunction::Shared()->Player;
        if (!self || self->woken || PlanetBreaksUp() != dry || !captain || !captain->Active()) return false;
        return Distance(captain->Position().XY(), self->object->Position().XY() + Middle) < Near;
    };
    if (near()) Hints::Tell(dry ? "FountainIsDry" : "FountainGives", near);
}

void Fontanna::Update() {
    if (!woken) Explain();
    // A woken fountain that still owes its fuel stays as it is, even while the planet breaks up.
    if (!PlanetBreaksUp() || (woken && !JuzZespamowana)) return;
    if (Basin) Basin->SetActive(false);   // too little air is left to win its fight
    constexpr Vector2 Middle(3, 1);   // world units
    constexpr float Around = 3;
    const Vector2 here = object->Position().XY() + Middle;
    // As long as a platform is left within 3 units of its middle, it stands.
    if (Physics::OverlapCircle(here, Around, LayerMask::Of({OnLayer::Platforms}))) return;
    if (EfektNaPuszczenie) EfektNaPuszczenie->RozwalTo(here);
    object->SetActive(false);
}

Routine Fontanna::Fill() {
    while (IleSekundMinelo < IleSekund) {
        co_await NextFrame();
        // Time counts only while the pivot is active. Its height is the share of the time that has
        // passed: 250 of 1000 s give 0.25, and it stops at 1.
        if (!PivOBjekt->Active()) continue;
        IleSekundMinelo += Time::Delta();
        const Vector3 size = PivOBjekt->LocalScale();
        PivOBjekt->SetLocalScale({size.x, std::min(1.0f, IleSekundMinelo / IleSekund), size.z});
    }
    if (!BossPokonany && RedTriger) RedTriger->SetActive(true);
    while (!BossPokonany) co_await NextFrame();
    WyplujPaliwo();
}

void Fontanna::WyplujPaliwo() {
    if (std::exchange(JuzZespamowana, true)) return;
    if (RedTriger) RedTriger->SetActive(false);
    if (RedLights) RedLights->SetActive(true);
    if (Jet) Jet->SetActive(false);
    PivOBjekt->SetLocalScale({1, 0, 1});
    fuel = Pools::Get("P").Take(Kanister, PozSpam->Position());
    if (const Ref<PointerManager>& pointers = PointerManager::instance) pointers->AddPointer(fuel, pointers->SmallArrow, true, true, false, 0.06f, false, true);
    if (EfektNaPuszczenie) EfektNaPuszczenie->RozwalTo(PozSpam->Position());
}
