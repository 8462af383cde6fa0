/*
 * Runs a fight behind locked doors. ArenaManager waits until the captain is well inside, shuts the
 * doors, takes over the view and starts ArenaWaveSpamer, which opens portals, puts enemies in
 * their places a second later and counts them down as kills are reported. When nobody is left, it
 * calls ZakonczonoFale on the manager, which opens the doors and gives the view back. Both rely on
 * AktywnaArena: kills count while it is set, and the end runs once because it clears the flag. A
 * check each second deals with whoever got out, got stuck or can't be reached.
 */
#include "game/interiors/fights/Arena.h"

#include <algorithm>
#include <cmath>
#include <unordered_set>

#include "engine/Engine.h"
#include "engine/ai/PathAgent.h"
#include "engine/animation/Animator.h"
#include "engine/camera/CameraRig.h"
#include "engine/data/Log.h"
#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/object/Pool.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "engine/ui/WorldText.h"
#include "game/captain/lander/MiniStatek_Obsluga.h"
#include "game/common/Actions.h"
#include "game/common/AudioEvent_.h"
#include "game/common/fights/Contracts.h"
#include "game/common/MyFunction.h"
#include "game/common/OnLayer.h"
#include "game/common/Values.h"
#include "game/effects/MySetColor.h"
#include "game/flow/GameMenager.h"
#include "game/hints/PointerManager.h"
#include "game/interiors/doors/Doors.h"
#include "game/interiors/Room.h"
#include "game/interiors/fights/WrogwieArena.h"

DESCRIBE(WrogowieDoFal, Szablon, IleWrogowMinMax)
DESCRIBE(WrogwieArena, Wrogowie)
DESCRIBE(ArenaManager, MojPokoik, MyFunctionSkr, ArenaWaveSpamer, SoundArenaWin, WlaczDrzwiOtwarte, SprawdzajCzyPlayerJestWSrodkuPokoju,
         SprCzyWJakisSposobPlayerNieWydostalSieZAreny)
DESCRIBE(ArenaWaveSpamer, LiczikWrogowArena, WrogwieArenaC, ArenaManager, MojPokoik, MyFunctionSkr, PortalPartikle, NaStartTeleport, NaSpamowanieDzwiek, SpamujFale)
DESCRIBE(LiczikWrogowArena, LicznikWrogow, task)

std::vector<std::pair<Ref<Object>, int>> WrogwieArena::WybierzWroga() const {
    // One kind is drawn for the whole fight, so the result has a single entry. With no kinds to
    // draw from, at() throws.
    const WrogowieDoFal& one = Wrogowie.at(static_cast<size_t>(Random::Range(0, static_cast<int>(Wrogowie.size()))));
    return {{one.Szablon, Random::Range(one.IleWrogowMinMax[0], one.IleWrogowMinMax[1])}};
}

// --- The room waits

void ArenaManager::OnEnable() {
    if (!MojPokoik) MojPokoik = object->GetAbove<Room>(true);
    CallLater("WlaczDrzwiOtwarte", 1);
    CallLater("SprawdzajCzyPlayerJestWSrodkuPokoju", 1, 1);
    Actions::WyjscieZGamePlajuGry.Add(this, &ArenaManager::BreakOff);
}

void ArenaManager::OnDisable() {
    Actions::WyjscieZGamePlajuGry.Remove(this, &ArenaManager::BreakOff);
    BreakOff();
}

// Runs on leaving the game and again from OnDisable; the second time the flag is already down and
// the view is left alone. The exchange stands first, so that the flag falls even if the engine
// isn't playing.
void ArenaManager::BreakOff() {
    CancelCalls();
    if (std::exchange(AktywnaArena, false) && Engine::Playing()) ReleaseView();
}

std::vector<Ref<Doors>> ArenaManager::Ways() const {
    std::vector<Ref<Doors>> ways;
    for (const Ref<ConnectionPoint>& point : {MojPokoik->EnterConnectionPoints, MojPokoik->ExitConnectionPoints}) {
        if (point && point->Door) ways.push_back(point->Door);
    }
    return ways;
}

void ArenaManager::WlaczDrzwiOtwarte() {
    for (const Ref<Doors>& door : Ways()) {
        door->object->SetActive(true);
        door->Anim->Play(door->AnimOpen, 0, 0);
        door->Anim->SetBool("Open", true);
    }
}

bool ArenaManager::CaptainWithin(float part) const { return MojPokoik->HasInside(MyFunctionSkr->PlayerPoz->position.XY(), part); }

void ArenaManager::SprawdzajCzyPlayerJestWSrodkuPokoju() {
    // Less than the 1.1 of the check during the fight, so the doors don't shut while he is on the
    // threshold, and a step towards the wall afterwards doesn't end the fight.
    constexpr float WellInside = 0.7f;
    if (!MyFunctionSkr->Player || !MyFunctionSkr->Player->Active() || !CaptainWithin(WellInside)) return;
    Log::Message("Player jest w srodku pokoju", this);
    CancelCalls("SprawdzajCzyPlayerJestWSrodkuPokoju");
    Zatrzasnij();
}

// LocksHimIn comes first because locked may be null. While no fight is on, no place is shut out.
bool ArenaManager::ShutsOut(Vector2 place) { return LocksHimIn() && !locked->MojPokoik->Contains(place); }

static void Flash(const Ref<Object>& one) {
    if (Ref<MySetColor> colors = one->Get<MySetColor>()) colors->ChangeKolorOverlayTween_Zopoznieniem(0.01f, Color::White, 0.05f, 0.1f, 0.2f);
}

// No door, hatch or wall has caught him.
static bool StandsFree(Object& one) {
    static const LayerMask Solid = LayerMask::Of({OnLayer::Platforms, OnLayer::ShipDoors});
    constexpr Vector2 Body(0.9f, 2);   // world units
    return !Physics::OverlapBox(one.Position().XY(), Body, 0, Solid);
}

void ArenaManager::CallCrewIn() const {
    constexpr float Legs = 0.9f;   // world units: nobody is left amid the hatch
    if (!MiniStatek_Obsluga::instance) return;
    for (const Ref<Object>& one : MiniStatek_Obsluga::instance->PomocnicyZesp) {
        if (!one || !one->Active()) continue;
        PathAgent& agent = *one->Get<PathAgent>();
        // The feet are tested, not the middle: a helper at y = 5 has to be in the room at 4.1.
        const bool inside = StandsFree(*one) && !ShutsOut(one->Position().XY() - Vector2(0, Legs));
        // Three cases: one who stands inside and is heading for a place inside is left alone, one
        // inside who is heading out gets a new goal, and one outside is moved to the captain as
        // well.
        if (inside && !ShutsOut(agent.destination.XY())) continue;
        agent.destination = MyFunctionSkr->Player->Position();   // the old one may lie beyond the floor
        if (!inside) agent.Teleport(agent.destination.XY()), Flash(one);
        agent.Search();
    }
}

// --- It fights

void ArenaManager::Zatrzasnij() {
    // The call to open falls due as early as the first check for the captain. If it were still
    // waiting, it would open the doors amid the fight.
    CancelCalls("WlaczDrzwiOtwarte");
    FrameRoom();
    // This flag and locked have to be set before CallCrewIn, which would otherwise find nobody
    // shut out.
    AktywnaArena = true;
    locked = this;
    for (const Ref<Doors>& door : Ways()) {
        door->Anim->SetBool("Open", false);
        door->Anim->Play("Closed_Dorr", 0, 0);   // at once: who falls towards a hatch doesn't slip through
        door->Anim->Advance(0);
        if (const Ref<Dorr_AutoOpenTriger> zone = door->Opener()) zone->SetRodzaj(Dorr_AutoOpenTriger::Rodzaj::WylaczOtwieranie);
        door->SetLock();
        if (door->CloseSound) door->CloseSound->PlayInPoz(door->object->Position(), 3, 1);
    }
    CallCrewIn();
    CallLater("SprCzyWJakisSposobPlayerNieWydostalSieZAreny", 1, 1);
    ArenaWaveSpamer->RozpocznijSpamowanie();
}

static constexpr float AroundRoom = 2, Lower = 0.6f;   // world units; a sign hangs below the floor

// All of the room, as long as figures stay large enough; in a wider one the view goes along with him.
void ArenaManager::FrameRoom() {
    Actions::WylaczSledzenieKamery.Raise();
    MyFunctionSkr->WylaczZoomToFitTarget();
    Ref<CameraRig> rig = MyFunctionSkr->CameraRig();
    if (!rig || !GameMenager::instance) return;
    const Bounds room = MojPokoik->GetBounds();
    const Ref<Object>& anchor = GameMenager::instance->KamPoz;
    anchor->SetPosition({room.center.x, room.center.y - Lower, 0});
    rig->RemoveAllTargets(1);
    rig->AddTarget(anchor, 1, 1);
    constexpr float Widest = 1.6f;   // times what is usually seen
    // Remembered for Update, which frames the room anew when this value changes; storing it here
    // makes that happen once per change.
    usuallySeen = rig->StartScreenSize();
    const Vector2 shown = rig->ScreenSize();
    // Half the height of view at which the whole width fits. With extents of 18 by 4, a screen of
    // 16 by 9 and a usual height of 10, wide is 20 * 9 / 16 = 11.25, the limit is 5 * 1.6 = 8 and
    // the height needs 6, so the zoom goes to 8. The height of the room wins even over the limit.
    const float wide = (room.extents.x + AroundRoom) * shown.y / std::max(shown.x, 0.1f);
    rig->ZoomTo(std::max(room.extents.y + AroundRoom, std::min(wide, usuallySeen.y / 2 * Widest)), 1);
}

void ArenaManager::Update() {
    const Ref<CameraRig> rig = AktywnaArena ? MyFunctionSkr->CameraRig() : nullptr;
    if (!rig || !GameMenager::instance) return;
    if (rig->StartScreenSize() != usuallySeen) FrameRoom();   // he turned his phone
    const Bounds room = MojPokoik->GetBounds();
    // How far the view may move from the middle. With half a width of 18 and a screen 28 wide it
    // is 18 + 2 - 14 = 6: a captain 9 to the right gets a view centred at 6. If the room fits the
    // screen it is 0, and the view stands still.
    const float aside = std::max(room.extents.x + AroundRoom - rig->ScreenSize().x / 2, 0.0f);
    GameMenager::instance->KamPoz->SetPosition({room.center.x + Clamp(MyFunctionSkr->PlayerPoz->position.x - room.center.x, -aside, aside), room.center.y - Lower, 0});
}

void ArenaManager::ReleaseView() {
    if (!Camera::Main()) return;   // the game ends amid the fight
    Ref<CameraRig> rig = MyFunctionSkr->CameraRig();
    if (!rig || !GameMenager::instance) return;
    rig->RemoveTarget(GameMenager::instance->KamPoz, 1);
    const Ref<Object>& captain = MyFunctionSkr->Player;
    // He may be a target again already, if he was revived during the fight.
    if (captain && !rig->HasTarget(captain)) rig->AddTarget(captain);
    MyFunctionSkr->KamZoomReset(1);
    MyFunctionSkr->WlaczZoomToFitTarget();
    Actions::WlaczSledzenieKamery.Raise();
}

void ArenaManager::SprCzyWJakisSposobPlayerNieWydostalSieZAreny() {
    constexpr float WholeRoom = 1.1f;
    const Ref<Object>& captain = MyFunctionSkr->Player;
    // While he is down the fight goes on unchecked, so that it is still there if he is revived.
    if (!captain || !captain->Active()) return;
    if (CaptainWithin(WholeRoom)) {
        Ref<CameraRig> rig = MyFunctionSkr->CameraRig();
        if (rig && rig->HasTarget(captain)) FrameRoom();   // he was revived
        CallCrewIn();
        // Has to come before FetchWhoIsNeverHit, which uses each enemy without asking for null. If
        // this removes the last one, the list is empty and the next call does nothing.
        ArenaWaveSpamer->ForgetWhoIsGone();
        return ArenaWaveSpamer->FetchWhoIsNeverHit();
    }
    Log::Message("Player nie jest w srodku pokoju", this);
    ZakonczonoFale();
}

void ArenaManager::ZakonczonoFale() {
    CancelCalls("SprCzyWJakisSposobPlayerNieWydostalSieZAreny");
    // The end can be reached from a kill, from an empty wave or from the captain being outside;
    // whichever comes second stops here.
    if (!std::exchange(AktywnaArena, false)) return;
    ArenaWaveSpamer->CallOff();
    ReleaseView();
    WlaczDrzwiOtwarte();
    for (const Ref<Doors>& door : Ways()) {
        door->SetUnlock();
        if (door->OpenSound) door->OpenSound->PlayInPoz(door->object->Position(), 3, 1);
    }
    if (SoundArenaWin) SoundArenaWin->PlayInPoz(MojPokoik->GetBounds().center, 3, 1);
}

// --- Its enemies

void ArenaWaveSpamer::OnEnable() {
    if (!MojPokoik) MojPokoik = object->GetAbove<Room>(true);
    Actions::WrogZabity.Add(this, &ArenaWaveSpamer::WrogZabity);
}

void ArenaWaveSpamer::OnDisable() {
    Actions::WrogZabity.Remove(this, &ArenaWaveSpamer::WrogZabity);
    CancelCalls();
    // With the calls cancelled, SpamujFale won't come to close the portals.
    ClosePortals();
}

void ArenaWaveSpamer::RozpocznijSpamowanie() {
    LiczikWrogowArena->object->SetActive(true);
    WrogowieZespamowani.clear();   // who was left of the last fight is no part of this one
    FaleDoZessp = WrogwieArenaC->WybierzWroga();
    Count();
    RozpocznijSpamowanieFali();
}

void ArenaWaveSpamer::Count() {
    // Who lives plus who is to come: 0 + 5 when a fight begins, 4 + 0 if only four of them found a
    // place.
    ileWszsytWrogow = static_cast<int>(WrogowieZespamowani.size());
    for (const auto& [kind, count] : FaleDoZessp) ileWszsytWrogow += count;
    LiczikWrogowArena->IleWrogowZostalo(ileWszsytWrogow);
}

void ArenaWaveSpamer::RozpocznijSpamowanieFali() {
    // Needs a wave in the list; both callers see to that. The places are kept, so that the enemies
    // appear where the portals were.
    randomPositions = RandomPozOnBoundry(FaleDoZessp.front().second);
    const Vector3 middle = MojPokoik->GetBounds().center;
    if (NaStartTeleport) NaStartTeleport->PlayInPoz(middle, 2, 1);
    for (Vector3 place : randomPositions) {
        if (PortalPartikle) PartikleZesp.push_back(Pools::Get("Part").Take(PortalPartikle, place));
    }
    CallLater("SpamujFale", 1);
}

std::vector<Vector3> ArenaWaveSpamer::RandomPozOnBoundry(int ile) const {
    const Bounds room = MojPokoik->GetBounds();
    const Vector3 low = room.Min() + Vector3(1, 1, 0), high = room.Max() - Vector3(1, 1, 0);
    std::vector<Vector3> places;
    std::unordered_set<Cell> taken;
    constexpr float Apart = 3, FromHim = 6, AtLeast = 4;   // as long as there is room
    const Vector2 captain = MyFunctionSkr->PlayerPoz->position.XY();
    // The demands fall as the tries run out. For 5 places there are 50 tries: the first 30 want 3
    // units between places and 6 from the captain, the next 15 just 4 from him, and the last 5 no
    // distance at all. Walls and taken cells are refused throughout. The result may be shorter
    // than asked for, even empty.
    for (int tries = 10 * ile; tries > 0 && static_cast<int>(places.size()) < ile; --tries) {
        const float x = Random::Range(low.x, high.x), y = Random::Range(low.y, high.y);
        // Rounded down before the cast, which alone would cut towards zero: x = -0.3 belongs to
        // cell -1 with its middle at -0.5, not to cell 0.
        const Cell cell(static_cast<int>(std::floor(x)), static_cast<int>(std::floor(y)), 0);
        const Vector3 place(static_cast<float>(cell.x) + 0.5f, static_cast<float>(cell.y) + 0.5f, 0);
        if (taken.contains(cell) || Physics::OverlapBox(place.XY(), {1, 1}, 0, LayerMask::Of({OnLayer::Platforms}))) continue;
        if (tries > 4 * ile && std::ranges::any_of(places, [&](Vector3 other) { return Distance(place, other) < Apart; })) continue;
        if (tries > ile && Distance(place.XY(), captain) < (tries > 4 * ile ? FromHim : AtLeast)) continue;
        taken.insert(cell);
        places.push_back(place);
    }
    if (static_cast<int>(places.size()) < ile) Log::Error("Nie udało się znaleźć pozycji dla wszystkich wrogów", this);
    return places;
}

void ArenaWaveSpamer::ClosePortals() {
    // The list is emptied before the portals are given back, so a later call can't give one back
    // twice.
    for (const Ref<Object>& portal : std::exchange(PartikleZesp, {})) {
        if (portal) GiveBackOrDestroy(portal);
    }
}

void ArenaWaveSpamer::CallOff() {
    CancelCalls("SpamujFale");
    ClosePortals();
    // Enemies are still in the list if the captain got out before beating them; they lose their
    // arrows but aren't removed.
    for (const Ref<Object>& enemy : WrogowieZespamowani) {
        if (PointerManager::instance) PointerManager::instance->RemovePointer(enemy);
    }
    // After a win the count is 0 and the counter stays on.
    if (ileWszsytWrogow > 0) LiczikWrogowArena->object->SetActive(false);
}

void ArenaWaveSpamer::SpamujFale() {
    ClosePortals();
    if (FaleDoZessp.empty()) return;
    if (NaSpamowanieDzwiek) NaSpamowanieDzwiek->PlayInPoz(MojPokoik->GetBounds().center, 3, 1);
    const Ref<Object> kind = FaleDoZessp.front().first;
    // Taken off before Count, or five enemies would be counted both as living and as still to
    // come.
    FaleDoZessp.erase(FaleDoZessp.begin());
    for (Vector3 place : randomPositions) {
        WrogowieZespamowani.push_back(Pools::Get("P").Take(kind, place));
        Flash(WrogowieZespamowani.back());
    }
    Count();   // there may have been room for fewer
    PointAtTheLast();
    // With no place found there is nobody to kill, and no kill would ever end the fight.
    if (WrogowieZespamowani.empty() && FaleDoZessp.empty()) ArenaManager->ZakonczonoFale();
}

void ArenaWaveSpamer::WrogZabity(Ref<Object> Wrog) {
    // Deaths of enemies from elsewhere erase nothing and are ignored. Several may go at once, as
    // all null entries are equal, so the number erased is what is subtracted.
    const int fewer = ArenaManager->AktywnaArena ? static_cast<int>(std::erase(WrogowieZespamowani, Wrog)) : 0;
    if (fewer == 0) return;
    LiczikWrogowArena->IleWrogowZostalo(ileWszsytWrogow -= fewer);
    if (!WrogowieZespamowani.empty()) return PointAtTheLast();
    if (FaleDoZessp.empty()) ArenaManager->ZakonczonoFale();
    else RozpocznijSpamowanieFali();
}

void ArenaWaveSpamer::ForgetWhoIsGone() {
    constexpr float Wall = 1.5f, InDoor = 0.4f;   // world units
    const Bounds room = MojPokoik->GetBounds();
    // Goes through a copy, since WrogZabity erases from the list and may start the end of the
    // fight.
    for (const Ref<Object>& enemy : std::vector(WrogowieZespamowani)) {
        const Vector3 from = enemy ? enemy->Position() - room.center : Vector3();
        // With extents of 10 by 5, an enemy at x = 11.6 from the middle is gone and counts as
        // killed. One at (9.8, 4) hangs in a door and is put back at (8.5, 3.5), as both axes are
        // clamped.
        if (!enemy || !enemy->Active() || std::fabs(from.x) > room.extents.x + Wall || std::fabs(from.y) > room.extents.y + Wall) {
            WrogZabity(enemy);
        } else if (std::fabs(from.x) > room.extents.x - InDoor || std::fabs(from.y) > room.extents.y) {
            Log::Message("Wrog utknal w drzwiach: " + enemy->name, this);
            const Vector2 most = room.extents.XY() - Vector2(Wall, Wall);
            enemy->SetPosition(room.center + Vector3(Clamp(from.x, -most.x, most.x), Clamp(from.y, -most.y, most.y), from.z));
        }
    }
}

bool ArenaWaveSpamer::AreTheLast() const {
    constexpr int Few = 2;
    return FaleDoZessp.empty() && WrogowieZespamowani.size() <= Few;
}

void ArenaWaveSpamer::PointAtTheLast() const {
    const Ref<PointerManager>& arrows = PointerManager::instance;
    if (!arrows || !AreTheLast()) return;
    for (const Ref<Object>& enemy : WrogowieZespamowani) {
        // Runs after each wave and each counted kill, so an enemy may have its arrow already.
        if (!arrows->IsThisTargetOnTheList(enemy)) arrows->AddPointer(enemy, arrows->EnemyArrow, true, true, false, 0.04f, false, true);
    }
}

void ArenaWaveSpamer::FetchWhoIsNeverHit() {
    constexpr int Patience = 30, WithTheLast = 8;   // checks, one a second
    int life = 0;
    for (const Ref<Object>& enemy : WrogowieZespamowani) {
        if (const auto body = enemy->Get<ITakeDamage>()) life += body->HitPoints();
    }
    // A change of the sum, up or down, starts the count anew. The check that sees it counts as 1,
    // so for the last two enemies seven more without a change make 8, and they are moved.
    if (life != std::exchange(lifeLeft, life)) unhurt = 0;
    if (WrogowieZespamowani.empty() || ++unhurt < (AreTheLast() ? WithTheLast : Patience)) return;
    unhurt = 0;
    constexpr int Choice = 6;
    constexpr float AtArmsLength = 3;   // world units
    // Asks for more than it needs, to have a choice: 2 enemies get the best of up to 8 places.
    std::vector<Vector3> places = RandomPozOnBoundry(static_cast<int>(WrogowieZespamowani.size()) + Choice);
    const Vector2 captain = MyFunctionSkr->PlayerPoz->position.XY();
    // The key is true for a bad place, and false sorts before true. Places too near or behind a
    // wall go to the end but are still used if there aren't enough others.
    std::ranges::stable_sort(places, {}, [&](Vector3 place) {   // where he can shoot at them comes first
        return Distance(place.XY(), captain) < AtArmsLength || Physics::Line(captain, place.XY(), ContactFilter(LayerMask::Of({OnLayer::Platforms}), false));
    });
    if (NaSpamowanieDzwiek) NaSpamowanieDzwiek->PlayInPoz(MojPokoik->GetBounds().center, 3, 1);
    for (size_t i = 0; i < std::min(places.size(), WrogowieZespamowani.size()); ++i) {
        WrogowieZespamowani[i]->SetPosition(places[i]);
        Flash(WrogowieZespamowani[i]);
    }
}

// --- The counter

void LiczikWrogowArena::IleWrogowZostalo(int Ile) {
    LicznikWrogow->SetText(std::to_string(Ile));
    if (task) task->SetActive(Ile > 0);
    // Ended first, so that quick kills don't leave two tweens pulling at one scale.
    punch.Kill();
    punch = Tweens::PunchScale(LicznikWrogow->object, {0.2f, 0.2f, 0.2f}, 0.5f, 10, 1);
}
