#include "game/captain/work/Digging.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <utility>

#include "engine/animation/Animator.h"
#include "engine/input/Controllers.h"
#include "engine/input/Input.h"
#include "engine/object/Describe.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/tiles/Tilemap.h"
#include "engine/time/Time.h"
#include "engine/window/Screen.h"
#include "game/captain/CharacterAnimationController.h"
#include "game/captain/CzyWylaczycGrawitacje.h"
#include "game/captain/FigureLayer.h"
#include "game/captain/TapToMoveController.h"
#include "game/captain/UfoControll.h"
#include "game/combat/guns/CzyWidzeWroga_Ufo.h"
#include "game/combat/guns/PlayerWeapon.h"
#include "game/common/fights/Contracts.h"
#include "game/common/goods/IleResourcow.h"
#include "game/common/Values.h"
#include "game/controls/ControlSystemManager.h"
#include "game/effects/EfektRozw.h"
#include "game/hints/Hints.h"
#include "game/interaction/InteractionController.h"
#include "game/planet/making/SO_Resource_Planet.h"
#include "game/planet/terrain/TilemapControl.h"
#include "game/save/DataCr.h"
#include "game/save/records/PlanetCell.h"

DESCRIBE(New_Triger_Mine, playerStateMenager, TagToCheck, MaskiZasobow, checkInterval, reach, TooHard, StrikesOre, Check)

namespace {

constexpr float Nothing = 0.02f;             // no way worth a step, in world units
constexpr float Inside = 0.3f;               // the ground, from its face
constexpr float Shoulder = 0.45f;            // from his middle
constexpr float BetweenBounces = 0.35f;      // s
constexpr float Himself = 1;                 // world units from his middle: the pointer lies on him
constexpr float Follows = 0.3f;              // s that the camera may need to come after him
constexpr Color Waiting{0.75f, 0.75f, 0.8f, 0.7f}, Swinging{0.5f, 1, 0.4f, 1};   // the mark on the cell

Animator* AnimatorOf(PlayerStateMenager& character) { return character.object->GetBelow<Animator>().get(); }

Vector3 BeforeHim(const PlayerStateMenager& character) {
    constexpr float Reach = 1.2f;   // of his tool
    const Ref<CharacterAnimationController>& figure = character.CharacterAnimationControllerSkr;
    return character.object->Position() + Vector3(figure && figure->Kierunek() == -1 ? -Reach : Reach, 0, 0);
}

Ref<SO_Resource_Planet> OreAt(const TilemapControl& terrain, Vector3 place) {
    const Shared<PlanetCell> cell = terrain.GetPlanetCellFromWorldPos(place);
    return cell && cell->Resource && terrain.SoBiblResourcePlanet ? terrain.SoBiblResourcePlanet->GetResourceData(cell->Resource->Typ) : nullptr;
}

// Rays and chips of the ore's colour, up from the hammer's head, clear of his face and of the ore.
void ThrowChips(const PlayerStateMenager& character, const SO_Resource_Planet& ore, Vector2 blow) {
    constexpr float Head = 1.55f, Above = 0.6f;   // world units from his middle
    const Ref<New_Triger_Mine> hammer = character.object->Get<New_Triger_Mine>();
    if (!hammer || !hammer->StrikesOre) return;
    hammer->StrikesOre->Kolor = ore.chips;
    hammer->StrikesOre->RozwalTo(character.object->Position() + Vector3(blow * Head) + Vector3(0, Above * std::fabs(blow.x)), Vector3(0.2f * blow.x, 1));
}

// Of the aiming stick, 0 to 1.
float Tilt() {
    const InputPlayer* player = Controllers::Player(0);
    return player ? Vector2(player->Axis("Look Horizontal"), player->Axis("Look Vertical")).Length() : 0;
}

// By the button or the aiming stick. Few sticks reach their full length slantwise.
bool PullsTrigger() {
    constexpr float Meant = 0.8f;
    return ControlSystemManager::GetFireButton(Controllers::Player(0)) || Tilt() > Meant;
}

// By gamepad his gun still points where he aimed last: that spares his shots, but digs nothing.
bool HasLetGo() {
    constexpr float LetGo = 0.1f;
    return ControlSystemManager::UsesPhysicalJoystick() && Tilt() <= LetGo && ControlSystemManager::GetMovementInput(Controllers::Player(0)).Length() <= LetGo;
}

// With a thumb on the joystick he digs by himself.
bool WantsToDig() { return ControlSystemManager::UsesTouch() || PullsTrigger(); }

// Nearer to a diagonal than to straight on.
bool Slants(Vector2 push) {
    constexpr float Tangent = 0.41f;
    const float x = std::fabs(push.x), y = std::fabs(push.y);
    return std::min(x, y) > Tangent * std::max(x, y);
}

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
    if (Kop) return;
    const bool digs = WantsToDig();
    Teach(character, digs);
    if (!digs) return;
    Kop = true;
    if (character.DigIkon) character.DigIkon->color = Swinging;
    if (Animator* animator = AnimatorOf(character)) animator->CrossFadeSeconds("Mining", 0.1f, FigureLayer::Work);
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
    if (!Kop) return;
    if (!Kolider) FindUnderTool(character);
    if (!Kolider) return;
    const Vector3 here = character.object->Position();
    DamageInfo blow(character.object, 1, 0, (PozObiektu - here).XY().Normalized(), 0, DamageType::Pocisk);
    Ref<TilemapControl> terrain = Kolider->object->Get<TilemapControl>();
    if (!terrain) {
        if (Ref<ITakeDamage> thing = Kolider->object->Get<ITakeDamage>()) thing->TakeDamage(blow);
        return;
    }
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
    const float distance = whole.Length();
    if (distance <= Nothing || distance > maxDistance) return;
    const bool sideways = std::fabs(whole.x) > std::fabs(whole.y);
    way = {target, sideways ? Vector2(here.x, target.y) : Vector2(target.x, here.y)};
    stepFrom = {Infinity, Infinity};
    stepSpeed = (std::fabs(whole.x) + std::fabs(whole.y)) / Duration;
    character.Rig->SetVelocity({});
}

// The body is stopped by what is in its way; that ends this leg of the step too.
bool Kopanie_State::TryApplyStep(PlayerStateMenager& character) {
    if (way.empty()) {
        if (stands) character.Rig->SetVelocity({});
        return stands;
    }
    const Vector2 here = character.Rig->Position();
    while (!way.empty() && (Distance(here, way.back()) <= Nothing || Distance(here, stepFrom) < Nothing)) {
        way.pop_back();
        stepFrom = {Infinity, Infinity};
    }
    character.Rig->SetVelocity({});
    if (way.empty()) return true;
    stepFrom = here;
    const Vector2 rest = way.back() - here;
    character.Rig->MoveTo(here + rest * std::min(1.0f, stepSpeed * Time::Delta() / rest.Length()));
    return true;
}

// --- What begins and ends it

static Ref<TilemapControl> TerrainAt(const RayHit& hit) { return hit ? hit.collider->object->Get<TilemapControl>() : nullptr; }

RayHit New_Triger_Mine::Look(Vector2 way, float far, float aside) const {
    return Physics::Ray(object->Position().XY() + Vector2(way.y, -way.x) * aside, way, far, ContactFilter(MaskiZasobow, false));
}

// Ground, or a thing that breaks.
bool New_Triger_Mine::GivesWay(const RayHit& hit, Vector2 way) const {
    if (!hit || hit.collider->object->tag != TagToCheck) return false;
    const Ref<TilemapControl> terrain = TerrainAt(hit);
    return terrain ? terrain->MogeKopac(hit.point + way * Inside) : hit.collider->object->Get<ITakeDamage>().Alive();
}

// Where his middle meets rock, one of his shoulders may meet what gives way.
RayHit New_Triger_Mine::Meet(Vector2 way, float far) const {
    const RayHit middle = Look(way, far);
    if (!middle || GivesWay(middle, way)) return middle;
    for (float aside : {Shoulder, -Shoulder}) {
        if (const RayHit hit = Look(way, far, aside); GivesWay(hit, way)) return hit;
    }
    return middle;
}

// True: there is something to dig that way, and he gets ready to.
bool New_Triger_Mine::Begin(Vector2 way, RayHit& hit, float far) {
    PlayerStateMenager& state = *playerStateMenager;
    hit = Meet(way, far);
    if (!GivesWay(hit, way)) return false;
    const Ref<TilemapControl> terrain = TerrainAt(hit);
    const Vector3 inside = hit.point + way * Inside;
    state.TransitionToState(state.KopanieState.get());
    state.OnColision(terrain ? terrain->GetPozOfCell(inside) : inside, hit.collider);
    constexpr float TooClose = 1.2f, ElbowRoom = 1.4f;   // from the ground to his middle
    Kopanie_State& digging = static_cast<Kopanie_State&>(*state.KopanieState);
    const bool stepsUp = hit.distance > reach || (way.y == 0 && hit.distance < TooClose);
    if (stepsUp && !digging.IsStepping()) digging.BeginStep(state, hit.point - way * ElbowRoom, far);
    bounces = 0;
    return true;
}

void New_Triger_Mine::PutHammerAway() {
    PlayerStateMenager& state = *playerStateMenager;
    Animator* animator = AnimatorOf(state);
    if (!std::exchange(swings, false) || !animator || state.CurrentState() == state.KopanieState.get()) return;
    animator->CrossFadeSeconds("Idle", 0.04f, FigureLayer::Work);
    if (!state.PlayerWeaponSkr || state.PlayerWeaponSkr->HideGunB) animator->Play("NoGuns", FigureLayer::Gun);   // else he has drawn his gun
    state.LowerTool();
}

// Beginners are told what the sparks mean.
void New_Triger_Mine::Bounce(const RayHit& hit, Vector2 way) {
    constexpr int Patience = 2, Again = 20;   // blows
    if (!TooHard || !WantsToDig()) return;
    PlayerStateMenager& state = *playerStateMenager;
    if (state.PlayerWeaponSkr && !state.PlayerWeaponSkr->HideGunB) {   // rock isn't worth a shot
        state.TransitionToState(state.IdleState.get());
        state.PlayerWeaponSkr->HideGun();
    }
    if (Time::Now() <= bounced + BetweenBounces) return;
    bounced = Time::Now();
    TooHard->RozwalTo(hit.point, -way);
    state.OdwrocWKierunkucelu(hit.point);
    state.AimBoneUpdate(hit.point);
    if (Animator* animator = AnimatorOf(state)) {
        constexpr float Struck = 0.65f;   // of the swing: the hammer leaps back
        animator->Play("SetMlotek", FigureLayer::Gun);
        animator->Play("Mining", FigureLayer::Work, Struck);
        swings = true;
    }
    if (++bounces % Again != Patience) return;
    Hints::Tell("TooHard", [self = Ref<New_Triger_Mine>(this)] {
        constexpr float Turns = 1.5f;   // s after which he has turned away
        // Whoever reads it already may finish; whoever digs on or has turned away needn't begin.
        return Hints::Tells("TooHard") || (self && self->bounces > 0 && Time::Now() < self->bounced + Turns);
    });
}

// (0, 0) unless he means it. On the stick on the screen a quarter of the thumb's way is enough, but to begin with an enemy in sight: whoever
// only dodges needs his gun.
Vector2 New_Triger_Mine::Steered() const {
    constexpr float Thumb = 0.09f, Meant = 0.5f;   // of a full push
    const Ref<UfoControll> steering = object->Get<UfoControll>();
    const Vector2 push = steering ? steering->Push() : Vector2();
    const PlayerStateMenager& state = *playerStateMenager;
    const bool dodges = state.HasAttackTargetInRange() && state.CurrentState() != state.KopanieState.get();
    return push.Length() > (ControlSystemManager::UsesVirtualJoystick() && !dodges ? Thumb : Meant) ? push : Vector2();
}

Vector2 New_Triger_Mine::Push() const {
    const Vector2 steered = Steered();
    return steered == Vector2() ? AimAtGround() : steered;
}

bool New_Triger_Mine::Nears(float distance) const {
    const Vector2 push = Push();
    const RayHit hit = push != Vector2() ? Look(push, distance) : RayHit();
    return hit && hit.collider->object->tag == TagToCheck;
}

// Up along a wall, as long as there is room overhead, or above the side to which he leans.
bool New_Triger_Mine::Climbs(Vector2 push) const {
    constexpr float Steep = 0.7f;     // up for each part sideways
    constexpr float Leans = 0.04f;    // of a push
    const auto open = [this](float aside) { return !Look({0, 1}, reach, aside); };
    const float leans = std::fabs(push.x);
    return push.y > Steep * leans && (open(0) || (leans > Leans && open(push.x + std::copysign(Shoulder, push.x))));
}

// Slantwise he makes steps: he stays with a cell until it breaks, then takes one the other way.
bool New_Triger_Mine::DigsSideways(Vector2 push) const {
    constexpr float Here = 1, LastCell = 3;   // world units
    constexpr float Elsewhere = 0.15f;        // so little of his push still goes towards the cell
    const bool digs = playerStateMenager->CurrentState() == playerStateMenager->KopanieState.get(), dugSideways = dug.x != 0;
    const float since = Distance(object->Position().XY(), dugFrom), x = std::fabs(push.x), y = std::fabs(push.y), there = Dot(push, dug);
    if (digs && since < Here && there > Elsewhere * (dugSideways ? y : x)) return dugSideways;   // no thumb is steady
    if (there < 0 || !Slants(push) || since > LastCell) return x >= y;
    return since < Here ? dugSideways : !dugSideways;
}

void New_Triger_Mine::Remember(Vector2 way, bool stands) {
    static_cast<Kopanie_State&>(*playerStateMenager->KopanieState).stands = stands;
    const Vector2 here = object->Position().XY();
    if (way == dug && Distance(here, dugFrom) < 1) return;
    dugFrom = here;
    dug = way;
}

// How far off the ground is at which he may aim: he steps up to it, but not out of the ring that takes him aboard.
float New_Triger_Mine::StepsUp() const {
    const Ref<InteractionController>& ring = InteractionController::instance;
    return ring && ring->OnlyCircklePrel ? reach : 2 * reach;
}

static bool PointsElsewhere(Vector2 pointed) {
    constexpr float Still = 0.02f;   // of the screen's height: no hand is steady
    return Distance(Input::Pointer(), pointed) > Still * Screen::Size().y;
}

// As long as he holds the button he digs on the same way, wherever the camera leads the pointer: past him, or towards an enemy.
bool New_Triger_Mine::KeepsTo(Vector2 pointer) const {
    if (aimed == Vector2() || PointsElsewhere(pointed)) return false;
    return pointer.Length() < Himself || (!Input::WentDown(MouseButton::Left) && Time::Now() > pointedAt + Follows);
}

// Who stands still and pulls the trigger at the ground before him means the hammer: a shot would do nothing there. Rock that he doesn't
// reach may be shot at.
Vector2 New_Triger_Mine::AimAtGround() const {
    const PlayerStateMenager& state = *playerStateMenager;
    const Ref<CzyWidzeWroga_Ufo>& sight = state.CzyWidzeWrogaSkr;
    const bool throws = state.PlayerWeaponSkr && !state.PlayerWeaponSkr->FiresByHand();   // a gadget
    if (ControlSystemManager::UsesTouch() || !state.AimObjLookAt || !PullsTrigger() || throws) return {};
    const Vector3 here = object->Position();
    Vector2 aim = state.AimObjLookAt->Right().XY();
    if (ControlSystemManager::Instance && ControlSystemManager::UsesKeyboardMouse(ControlSystemManager::Instance->ActiveControlType)) {
        const Ref<Camera> camera = Camera::Main();
        if (!camera || !Input::Held(MouseButton::Left)) return {};
        const Vector2 pointer = camera->ScreenToPlane(Input::Pointer(), here.z).XY();
        constexpr float OnIt = 1.2f;   // world units: then he means the enemy, be there earth between them
        if (sight && Physics::OverlapCircle(pointer, OnIt, sight->MaskaWrogow)) return {};
        const bool keeps = KeepsTo(pointer - here.XY());
        if (keeps && state.CurrentState() == state.KopanieState.get()) return aimed;
        if (keeps) aim = aimed;
        else if (Distance(pointer, here.XY()) < Himself) return {};
    }
    if (sight && sight->PointsAtSomebody()) return {};
    const RayHit hit = Look(aim, StepsUp());
    return GivesWay(hit, aim) || (TerrainAt(hit) && hit.distance <= reach) ? aim : Vector2();
}

bool New_Triger_Mine::AimsAside() const {
    constexpr float Aside = 45;   // degrees
    const Ref<Object>& aim = playerStateMenager->AimObjLookAt;
    return aim && AngleBetween(aim->Right().XY(), Push()) > Aside;
}

bool New_Triger_Mine::Fights() const {
    const Ref<CzyWidzeWroga_Ufo>& sight = playerStateMenager->CzyWidzeWrogaSkr;
    return sight && AimsAside() && sight->PointsAtSomebody();
}

// With his gun drawn he shoots on, whatever he leans against. On a phone his finger tells: there the gun aims by itself.
bool New_Triger_Mine::Shoots() {
    constexpr float Steady = 0.6f;   // s in which the other may dodge
    const Ref<PlayerWeapon>& gun = playerStateMenager->PlayerWeaponSkr;
    if (!gun || gun->HideGunB || ControlSystemManager::UsesTouch()) return gun && gun->WasTouched();
    if (Fights()) foughtAt = Time::Now();
    return Time::Now() - foughtAt < Steady;
}

void New_Triger_Mine::Check() {
    PlayerStateMenager& state = *playerStateMenager;
    const IPlayerState* busy = state.CurrentState();
    const bool shoots = Shoots();
    if (shoots || Time::Now() > bounced + BetweenBounces) PutHammerAway();
    pushes = false;
    if (shoots || busy == state.SpawaState.get() || busy == state.Hakowanie_State.get()) return;
    if (Ref<TapToMoveController> route = object->Get<TapToMoveController>(); route && route->IsMining()) return;   // it knows which cell
    pushes = state.IsMiningMovementHeld();   // into the gap
    if (pushes && Time::Now() < pointedAt + Follows) pointedAt = Time::Now();   // the camera has yet to come after him
    if (pushes) return;
    const Vector2 push = HasLetGo() ? Vector2() : Push();
    const bool slants = Slants(push), aims = Steered() == Vector2();
    if (!aims || !PullsTrigger() || PointsElsewhere(pointed)) aimed = {};
    if (aimed == Vector2() || Input::WentDown(MouseButton::Left)) pointed = Input::Pointer(), pointedAt = Time::Now();
    if (aims && push != Vector2()) aimed = push;
    if (push != Vector2() && (aims || !Climbs(push))) {
        const Vector2 across(push.x < 0 ? -1.0f : 1.0f, 0), along(0, push.y < 0 ? -1.0f : 1.0f);
        const bool sideways = DigsSideways(push);
        const Vector2 way = sideways ? across : along, otherWay = sideways ? along : across;
        const bool stays = WantsToDig();
        const bool asks = stays && slants && !ControlSystemManager::UsesTouch();   // by trigger he also digs the ground along which he runs
        RayHit hit, other;
        pushes = Begin(way, hit, aims && !slants ? StepsUp() : reach);
        if (pushes) return Remember(way, stays);
        pushes = TerrainAt(hit) && hit.distance <= reach;
        if (slants && (pushes || (asks && !hit))) {   // round rock
            const bool turns = Begin(otherWay, other, reach);
            if (turns || (asks && !other && Begin(push.Normalized(), other, aims ? StepsUp() : reach))) {   // or the corner between
                pushes = true;
                return Remember(turns ? otherWay : way, stays);
            }
        }
        pushes = pushes && !state.HasAttackTargetInRange();   // rock yields nothing: then he shoots
        if (pushes) Bounce(hit, way);
    }
    if (busy == state.KopanieState.get()) state.TransitionToState(state.IdleState.get());
}
