#include "game/captain/work/Digging.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "engine/animation/Animator.h"
#include "engine/input/Controllers.h"
#include "engine/object/Describe.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/tiles/Tilemap.h"
#include "game/captain/CharacterAnimationController.h"
#include "game/captain/CzyWylaczycGrawitacje.h"
#include "game/captain/FigureLayer.h"
#include "game/captain/TapToMoveController.h"
#include "game/captain/UfoControll.h"
#include "game/combat/guns/CzyWidzeWroga_Ufo.h"
#include "game/combat/guns/PlayerWeapon.h"
#include "game/common/fights/Contracts.h"
#include "game/common/goods/IleResourcow.h"
#include "game/common/OnLayer.h"
#include "game/controls/ControlSystemManager.h"
#include "game/effects/EfektRozw.h"
#include "game/hints/Hints.h"
#include "game/interaction/InteractionController.h"
#include "game/planet/making/SO_Resource_Planet.h"
#include "game/planet/terrain/TilemapControl.h"
#include "game/save/records/PlanetCell.h"

DESCRIBE(New_Triger_Mine, playerStateMenager, TagToCheck, MaskiZasobow, checkInterval, reach, TooHard, StrikesOre, Check)

static constexpr float Nothing = 0.02f;                   // no way worth a step, in world units
static constexpr float Inside = 0.3f, Shoulder = 0.45f;   // the ground, from its face; from his middle
static constexpr Color Waiting{0.75f, 0.75f, 0.8f, 0.7f}, Swinging{0.5f, 1, 0.4f, 1};   // the mark on the cell

static Animator* AnimatorOf(PlayerStateMenager& character) { return character.object->GetBelow<Animator>().get(); }

static Vector3 BeforeHim(const PlayerStateMenager& character) {
    constexpr float Reach = 1.2f;   // of his tool
    const Ref<CharacterAnimationController>& figure = character.CharacterAnimationControllerSkr;
    return character.object->Position() + Vector3(figure && figure->Kierunek() == -1 ? -Reach : Reach, 0, 0);
}

static Ref<SO_Resource_Planet> OreAt(const TilemapControl& terrain, Vector3 place) {
    const Shared<PlanetCell> cell = terrain.GetPlanetCellFromWorldPos(place);
    return cell && cell->Resource && terrain.SoBiblResourcePlanet ? terrain.SoBiblResourcePlanet->GetResourceData(cell->Resource->Typ) : nullptr;
}

// Rays and chips of the ore's colour, up from the hammer's head, clear of his face and of the ore.
static void ThrowChips(const PlayerStateMenager& character, const SO_Resource_Planet& ore, Vector2 blow) {
    constexpr float Head = 1.55f, Above = 0.6f;   // world units from his middle
    const Ref<New_Triger_Mine> hammer = character.object->Get<New_Triger_Mine>();
    if (!hammer || !hammer->StrikesOre) return;
    hammer->StrikesOre->Kolor = ore.chips;
    hammer->StrikesOre->RozwalTo(character.object->Position() + Vector3(blow * Head) + Vector3(0, Above * std::fabs(blow.x)), Vector3(0.2f * blow.x, 1));
}

// With a thumb on the joystick he digs by himself. On the old gamepad scheme the button is for the hammer alone.
static bool WantsToDig(const PlayerStateMenager& character) {
    const bool button = ControlSystemManager::ActiveType() == ControlType::PhysicJoystick && ControlSystemManager::GetFireButton(Controllers::Player(0));
    return ControlSystemManager::UsesTouch() || button || character.PlayerWeaponSkr->FiresByHand();
}

void Kopanie_State::EnterState(PlayerStateMenager& character) {
    Kop = told = false;
    CancelStep();
    character.LookDetermined(true);
    character.KiedyByloKopanie = Time::Now();
    if (character.PlayerWeaponSkr) character.PlayerWeaponSkr->HideGun();
    if (character.CzyWylaczycGrawitacjeSkr) character.CzyWylaczycGrawitacjeSkr->WylaczGrawitacje(true);
    if (character.CharacterAnimationControllerSkr) character.CharacterAnimationControllerSkr->WorksHere(true);
    if (Animator* animator = AnimatorOf(character)) animator->Play("SetMlotek", FigureLayer::Gun);
    Kolider = nullptr;
    PozObiektu = BeforeHim(character);   // until he is told what to dig
    if (character.MineTrgiger) character.MineTrgiger->SetPosition(PozObiektu);
}

void Kopanie_State::OnColision(PlayerStateMenager& character, Vector3 position, Ref<Collider> other) {
    PozObiektu = position;
    Kolider = other;
    if (character.MineTrgiger) character.MineTrgiger->SetPosition(position);
    if (!character.DigIkon) return;
    character.DigIkon->object->SetActive(true);
    character.DigIkon->object->SetPosition(position);
    character.DigIkon->color = Kop ? Swinging : Waiting;
}

// Who leans against the ground and waits doesn't know yet how it is done. Whoever has dug does.
void Kopanie_State::Teach(PlayerStateMenager& character, bool digs) {
    constexpr float Patience = 1.2f;   // s
    if (told || (!digs && Time::Now() < character.KiedyByloKopanie + Patience)) return;
    told = true;
    if (digs) Hints::Learnt("HowToDig");
    else Hints::Tell("HowToDig", [this, owner = Ref<PlayerStateMenager>(&character)] { return owner && !Kop; });
}

void Kopanie_State::UpdateState(PlayerStateMenager& character) {
    character.OdwrocWKierunkucelu(PozObiektu);
    character.AimBoneUpdate(PozObiektu);
    if (!IsStepping() && character.Rig) character.Rig->SetVelocity({});
    if (character.DigIkon) character.DigIkon->object->SetPosition(PozObiektu);   // it hangs on him, but marks the ground
    const bool digs = WantsToDig(character) || IsAboutToStrike();
    if (!Kop) Teach(character, digs);
    if (digs == Kop) return;
    Kop = digs;
    swingsAt = Time::Now();
    if (character.DigIkon) character.DigIkon->color = Kop ? Swinging : Waiting;
    if (Animator* animator = AnimatorOf(character)) animator->CrossFadeSeconds(Kop ? "Mining" : "Idle", 0.1f, FigureLayer::Work);
}

// Nobody has told him what to dig: whatever lies under his tool.
void Kopanie_State::FindUnderTool(PlayerStateMenager& character) {
    constexpr float Around = 0.1f;
    std::array<Ref<Collider>, 8> found;
    const Vector3 tip = BeforeHim(character);
    const int count = Physics::OverlapCircle(tip.XY(), Around, character.MaskaResourcow, found);
    for (int i = 0; i < count; ++i) {
        const Ref<Collider>& one = found[static_cast<size_t>(i)];
        if (one->object->tag != "Resources") continue;
        const Ref<TilemapControl> terrain = one->object->Get<TilemapControl>();
        return OnColision(character, terrain ? terrain->GetPozOfCell(tip) : tip, one);
    }
}

void Kopanie_State::OnHitFromAnim(PlayerStateMenager& character) {
    if (Kop && !Kolider) FindUnderTool(character);
    if (!Kop || !Kolider) return;
    DamageInfo blow(character.object, 1, 0, (PozObiektu - character.object->Position()).XY().Normalized(), 0, DamageType::Pocisk);
    Ref<TilemapControl> terrain = Kolider->object->Get<TilemapControl>();
    if (!terrain) {
        if (Ref<ITakeDamage> thing = Kolider->object->Get<ITakeDamage>()) thing->TakeDamage(blow);
        return;
    }
    const Ref<New_Triger_Mine> hammer = character.object->Get<New_Triger_Mine>();
    if (hammer && !terrain->MogeKopac(PozObiektu)) return hammer->Bounce(blow.Direction);
    const Ref<SO_Resource_Planet> ore = OreAt(*terrain, PozObiektu);   // before it breaks
    bool destroyed = false;
    if (!terrain->TryMineCellAt(PozObiektu, blow, PozObiektu, destroyed)) return;
    if (ore) ThrowChips(character, *ore, blow.Direction);
    if (!destroyed) return;
    if (character.DigIkon) character.DigIkon->object->SetActive(false);   // he steps in there
    const Vector2 size = terrain->tilemap->Pitch().XY();
    BeginStep(character, PozObiektu.XY(), 1.75f * std::min(size.x, size.y));
}

void Kopanie_State::OnExitState(PlayerStateMenager& character) {
    CancelStep();
    character.LookDetermined(false);
    if (character.DigIkon) character.DigIkon->object->SetActive(false);
    if (character.CzyWylaczycGrawitacjeSkr) character.CzyWylaczycGrawitacjeSkr->WylaczGrawitacje(false);
    if (character.CharacterAnimationControllerSkr) character.CharacterAnimationControllerSkr->WorksHere(false);
    character.LowerTool();
    if (Animator* animator = AnimatorOf(character)) {
        animator->CrossFadeSeconds("Idle", 0.04f, FigureLayer::Work);
        animator->Play("NoGuns", FigureLayer::Gun);
    }
    Kop = stands = false;
    Kolider = nullptr;
}

// --- The step

// He lines up with the opening before he goes in, or his shoulder would catch on its edge.
void Kopanie_State::BeginStep(PlayerStateMenager& character, Vector2 target, float maxDistance) {
    constexpr float Duration = 0.1f;   // s
    if (!character.Rig) return;
    const Vector2 here = character.Rig->Position(), whole = target - here;
    if (whole.Length() <= Nothing || whole.Length() > maxDistance) return;
    const bool sideways = std::fabs(whole.x) > std::fabs(whole.y);
    way = {target, sideways ? Vector2(here.x, target.y) : Vector2(target.x, here.y)};
    stepFrom = {Infinity, Infinity};
    stepSpeed = (std::fabs(whole.x) + std::fabs(whole.y)) / Duration;
    character.Rig->SetVelocity({});
}

// The body is stopped by what is in its way, or thrown back; that ends this leg of the step too.
bool Kopanie_State::TryApplyStep(PlayerStateMenager& character) {
    if (way.empty() && !stands) return false;
    character.Rig->SetVelocity({});
    const Vector2 here = character.Rig->Position();
    while (!way.empty() && (Distance(here, way.back()) <= Nothing || Distance(here, way.back()) > Distance(stepFrom, way.back()) - Nothing)) {
        way.pop_back();
        stepFrom = {Infinity, Infinity};
    }
    if (way.empty()) return true;
    stepFrom = here;
    const Vector2 rest = way.back() - here;
    character.Rig->MoveTo(here + rest * std::min(1.0f, stepSpeed * Time::Delta() / rest.Length()));
    return true;
}

// --- Where he digs

Ref<TilemapControl> New_Triger_Mine::TerrainAt(const RayHit& hit) { return hit ? hit.collider->object->Get<TilemapControl>() : nullptr; }

bool New_Triger_Mine::Slants(Vector2 push) {
    constexpr float Tangent = 0.41f;
    const float x = std::fabs(push.x), y = std::fabs(push.y);
    return std::min(x, y) > Tangent * std::max(x, y);
}

RayHit New_Triger_Mine::Look(Vector2 way, float far, float aside) const {
    const LayerMask stops = LayerMask(MaskiZasobow.bits | OnLayer::Walls.bits).With(OnLayer::Metal);   // he digs nothing behind a house or a crate
    return Physics::Ray(object->Position().XY() + Vector2(way.y, -way.x) * aside, way, far, ContactFilter(stops, false));
}

// Ground, or a thing that breaks.
bool New_Triger_Mine::GivesWay(const RayHit& hit, Vector2 way) const {
    if (!hit || hit.collider->object->tag != TagToCheck) return false;
    const Ref<TilemapControl> terrain = TerrainAt(hit);
    return terrain ? terrain->MogeKopac(hit.point + way * Inside) : hit.collider->object->Get<ITakeDamage>().Alive();
}

// Whoever points at the cell right beside him means that one, at whatever part of it.
Vector2 New_Triger_Mine::WayTo(Vector2 pointer) const {
    constexpr float NextCell = 3;   // world units; he may stand at the far side of his own
    for (const Vector2 way : {Vector2(0, -1), Vector2(-1, 0), Vector2(1, 0), Vector2(0, 1)}) {
        const RayHit hit = Look(way, NextCell);
        const Ref<TilemapControl> terrain = TerrainAt(hit);
        if (terrain && terrain->tilemap->WorldToCell(Vector3(hit.point + way * Inside)) == terrain->tilemap->WorldToCell(Vector3(pointer))) return way;
    }
    return (pointer - object->Position().XY()).Normalized();
}

// Up along a wall, as long as there is room overhead, or above the side to which he leans.
bool New_Triger_Mine::Climbs(Vector2 push) const {
    constexpr float Steep = 0.7f, Leans = 0.04f;   // up for each part sideways; of a push
    const auto open = [this](float aside) { return !Look({0, 1}, reach, aside); };
    const float leans = std::fabs(push.x);
    return push.y > Steep * leans && (open(0) || (leans > Leans && open(push.x + std::copysign(Shoulder, push.x))));
}

// Slantwise he makes steps: he stays with a cell until it breaks, then takes one the other way.
bool New_Triger_Mine::DigsSideways(Vector2 push) const {
    constexpr float Here = 1, LastCell = 3, Elsewhere = 0.15f;   // world units; so little of his push still goes towards the cell
    const bool dugSideways = std::fabs(dug.x) > std::fabs(dug.y);
    const float since = Distance(object->Position().XY(), dugFrom), x = std::fabs(push.x), y = std::fabs(push.y), there = Dot(push, dug);
    if (Digs() && since < Here && there > Elsewhere * (dugSideways ? y : x)) return dugSideways;   // no thumb is steady
    if (there < 0 || !Slants(push) || since > LastCell) return x >= y;
    return since < Here ? dugSideways : !dugSideways;
}

// Slantwise he also goes the other way: round rock, and by trigger along the ground.
std::vector<Vector2> New_Triger_Mine::Ways(Vector2 push) const {
    const Vector2 across(push.x < 0 ? -1.0f : 1.0f, 0), along(0, push.y < 0 ? -1.0f : 1.0f);
    const bool sideways = DigsSideways(push);
    std::vector<Vector2> ways{sideways ? across : along};
    const bool slides = ControlSystemManager::UsesTouch() && !Look(ways[0], reach);   // a thumb that leans aside slides along
    if (Slants(push) && WantsToDig(*playerStateMenager) && !slides) ways.push_back(sideways ? along : across);
    return ways;
}

// What gives way comes first, then rock, last the ground to which he has to go.
bool New_Triger_Mine::Dig() {
    constexpr float Corner = 2.6f;   // world units to the cell aslant
    const PlayerStateMenager& state = *playerStateMenager;
    const Vector2 steered = Steered();
    const bool touch = ControlSystemManager::UsesTouch(), pulls = WantsToDig(state), points = steered == Vector2();
    if (points && !pulls) return false;
    const Vector2 push = points ? Pointed() : steered;
    if (push == Vector2() || (!points && Climbs(push))) return false;
    const Vector2 ahead = touch ? Ways(push)[0] : push.Normalized();               // a thumb that leans aside slides along
    const bool exactly = points && state.CzyWidzeWrogaSkr->IsSomebodyNear(true);   // else a shot that misses would become a blow beside him
    const float far = exactly && Slants(push) ? Corner : reach;
    for (Vector2 way : exactly ? std::vector{ahead} : Ways(push)) {
        if (DigsEarth(way, far)) return true;
    }
    const Ref<TapToMoveController> route = object->Get<TapToMoveController>();
    if (!pulls || (touch && route && route->Leads())) return false;   // it leads him round rock
    const RayHit rock = Look(ahead, far);
    if (!TerrainAt(rock)) return points && GoesTo(ahead);
    const bool fights = touch ? state.HasAttackTargetInRange() : !state.PlayerWeaponSkr->ShotsRunOut() && state.CzyWidzeWrogaSkr->IsSomebodyNear(false);
    if (!fights) WorkAt(rock, ahead);
    return !fights;
}

// Where his middle meets rock, one of his shoulders may meet what gives way.
bool New_Triger_Mine::DigsEarth(Vector2 way, float far) {
    if (!Look(way, far)) return false;
    for (float aside : {0.0f, Shoulder, -Shoulder}) {
        if (const RayHit hit = Look(way, far, aside); GivesWay(hit, way)) return WorkAt(hit, way), true;
    }
    return false;
}

// A stick points at nothing far away.
float New_Triger_Mine::Farthest() const { return !ControlSystemManager::UsesPhysicalJoystick() ? 8 : Aims() ? 4 : 0; }

// Up to the ground at which he points, as if he was steered there, unless an enemy is there or he is about to go aboard.
bool New_Triger_Mine::GoesTo(Vector2 way) {
    constexpr float Pace = 8, Moment = 0.05f, Towards = 60;   // world units a second; s; degrees to each side
    PlayerStateMenager& state = *playerStateMenager;
    UfoControll& steering = *object->Get<UfoControll>();
    const bool boards = InteractionController::instance && InteractionController::instance->OnlyCircklePrel;
    if (boards || steering.WylaczSterowanie || !TerrainAt(Look(way, Farthest())) || state.CzyWidzeWrogaSkr->IsSomebodyNear(true, Towards)) return false;
    if (Digs()) state.TransitionToState(state.IdleState.get());
    steering.Throw(way * Pace, Moment);
    return true;
}

void New_Triger_Mine::WorkAt(const RayHit& hit, Vector2 way) {
    constexpr float TooClose = 1.2f, ElbowRoom = 1.4f, TooFar = 1.8f;   // from the ground to his middle
    PlayerStateMenager& state = *playerStateMenager;
    Kopanie_State& digging = static_cast<Kopanie_State&>(*state.KopanieState);
    const Ref<TilemapControl> terrain = TerrainAt(hit);
    const Vector3 inside = hit.point + way * Inside;
    const bool breaks = GivesWay(hit, way);
    state.TransitionToState(&digging);
    state.OnColision(terrain ? terrain->GetPozOfCell(inside) : inside, hit.collider);
    digging.stands = breaks && WantsToDig(state);
    if (!breaks) {
        if (state.DigIkon) state.DigIkon->object->SetActive(false);
        state.KiedyByloKopanie = -Infinity;   // his gun needn't wait
        return;
    }
    if (state.KiedyByloKopanie == -Infinity) state.KiedyByloKopanie = Time::Now();   // until now it was rock
    bounces = 0;
    const bool steps = (hit.distance > TooFar && !Slants(way)) || (way.y == 0 && hit.distance < TooClose);   // slantwise he would slide past
    if (steps && digging.stands) digging.BeginStep(state, hit.point - way * ElbowRoom, reach);
    const Vector2 here = object->Position().XY();
    if (way != dug || Distance(here, dugFrom) >= 1) dugFrom = here, dug = way;
}

// Beginners are told what the sparks mean. Whoever reads it already may finish; whoever digs on or has turned away needn't begin.
void New_Triger_Mine::Bounce(Vector2 blow) {
    constexpr float Head = 1.5f;              // world units from his middle
    constexpr int Patience = 2, Again = 20;   // blows
    if (TooHard) TooHard->RozwalTo(object->Position() + Vector3(blow * Head), -blow);
    if (++bounces % Again != Patience) return;
    Hints::Tell("TooHard", [self = Ref<New_Triger_Mine>(this)] { return Hints::Tells("TooHard") || (self && self->bounces > 0 && self->Digs()); });
}
