#pragma once

#include <string>
#include <vector>

#include "engine/time/Time.h"
#include "game/captain/PlayerStateMenager.h"

class EfektRozw;
class TilemapControl;
struct RayHit;

// He swings his hammer at the terrain before him. When a cell breaks, he steps into the gap.
class Kopanie_State : public IPlayerState {
public:
    void EnterState(PlayerStateMenager& character) override;
    void UpdateState(PlayerStateMenager& character) override;
    void OnColision(PlayerStateMenager& character, Vector3 position, Ref<Collider> other) override;
    void OnHitFromAnim(PlayerStateMenager& character) override;
    void OnExitState(PlayerStateMenager& character) override;

    bool Swings() const { return Kop; }
    bool IsAboutToStrike() const { return Kop && Time::Now() < swingsAt + 0.3f; }   // his first blow, also for who only clicks
    bool IsStepping() const { return !way.empty(); }
    void CancelStep() { way.clear(); }
    void BeginStep(PlayerStateMenager& character, Vector2 target, float maxDistance);
    bool TryApplyStep(PlayerStateMenager& character);   // true: it moved him, or he stands
    bool stands = false;     // steered slantwise, he would slide along the ground that he digs

private:
    void Teach(PlayerStateMenager& character, bool digs);
    void FindUnderTool(PlayerStateMenager& character);
    Ref<Collider> Kolider;   // of the terrain
    Vector3 PozObiektu;      // the middle of the cell that he strikes
    bool Kop = false;        // the swinging has begun
    float swingsAt = 0;      // game time since which
    bool told = false;       // this time, how it is done
    std::vector<Vector2> way;   // of the step, the end first: to the opening, then in
    Vector2 stepFrom;
    float stepSpeed = 0;
};

// Who pushes against terrain that can be dug gets ready to dig. It holds the tool there, and tells what a pulled trigger is for.
class New_Triger_Mine : public Component {
public:
    Ref<PlayerStateMenager> playerStateMenager;
    std::string TagToCheck = "Resource";     // of terrain
    LayerMask MaskiZasobow = LayerMask(0);   // of terrain
    float checkInterval = 0.05f;             // s; nobody lets go of a trigger for less
    float reach = 1.9f;                      // world units from his middle
    Ref<EfektRozw> TooHard;                  // where his hammer bounces off
    Ref<EfektRozw> StrikesOre;               // at its head

    bool TakesTrigger();                     // it is for the hammer; false: for his gun
    void Check();                            // who only leans against the ground gets ready
    void Bounce(Vector2 blow);               // off rock
    void OnEnable() { CallLater("Check", checkInterval, checkInterval); }
    void OnDisable() { CancelCalls(); }

private:
    bool Digs() const { return playerStateMenager->CurrentState() == playerStateMenager->KopanieState.get(); }

    // --- What a press means: HammerOrGun.cpp
    bool Shoots();                           // it is for somebody
    bool FindsSomebody();
    bool OnlySteers() const;
    bool MeansSomebody(float passes);        // s for which somebody may be in the way of who digs
    bool SparesShots() const;                // then it is for neither
    float pressedAt = -1000, dugAt = -1000;  // game time at which he last pulled the trigger; at which the hammer last had work
    bool HasDug() const { return pressedAt < dugAt; }   // this press
    float fought = 0;                        // s that this press has been for somebody, less those since
    bool hasFought = false;                  // this press

    Vector2 Steered() const;
    Vector2 Pointed();                       // at ground; (0, 0): nowhere
    Vector2 PointedByGamepad() const;
    Vector2 PointedByMouse();
    Vector2 WayTo(Vector2 pointer) const;
    static bool Aims();                      // the aiming stick isn't at rest
    void WatchHand();
    float movedAt = 0;                       // game time at which he last moved his pointer or a stick, or didn't dig
    Vector2 restsAt, chosen;                 // the pointer since then, pixels; where he digs because he points there
    static constexpr float Follows = 0.5f;   // s until the camera has come after him, and leads the pointer elsewhere
    bool IsPointerLed() const { return Time::Now() > movedAt + Follows; }

    // --- Where he digs: Digging.cpp
    bool Dig();                              // where he steers, or standing still where he points; false: there is no ground
    bool DigsEarth(Vector2 way, float far);   // not rock
    bool GoesTo(Vector2 way);
    float Farthest() const;                  // ground to which he goes; world units
    void WorkAt(const RayHit& hit, Vector2 way);   // gets ready there; who pulls the trigger swings
    RayHit Look(Vector2 way, float far, float aside = 0) const;   // what ground is there; world units, to the right of it
    static Ref<TilemapControl> TerrainAt(const RayHit& hit);
    bool GivesWay(const RayHit& hit, Vector2 way) const;
    bool Climbs(Vector2 push) const;
    bool DigsSideways(Vector2 push) const;
    static bool Slants(Vector2 push);        // nearer to a diagonal than to straight on
    std::vector<Vector2> Ways(Vector2 push) const;
    Vector2 dugFrom{Infinity, Infinity}, dug{0, -1};   // where he stood as he began with the last cell; which way that lay
    int bounces = 0;                         // since he dug last
};
