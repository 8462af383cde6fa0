#pragma once

#include <string>
#include <vector>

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
    bool told = false;       // this time, how it is done
    std::vector<Vector2> way;   // of the step, the end first: to the opening, then in
    Vector2 stepFrom;
    float stepSpeed = 0;
};

// Who pushes against terrain that can be dug gets ready to dig. It holds the tool there.
class New_Triger_Mine : public Component {
public:
    Ref<PlayerStateMenager> playerStateMenager;
    std::string TagToCheck = "Resource";     // of terrain
    LayerMask MaskiZasobow = LayerMask(0);   // of terrain
    float checkInterval = 0.1f;              // s
    float reach = 1.9f;                      // world units from his middle
    Ref<EfektRozw> TooHard;                  // where his hammer bounces off
    Ref<EfektRozw> StrikesOre;               // at its head

    Vector2 Push() const;                    // where he steers, 0 to 1 long; standing still, the ground at which he aims
    bool Pushes() const { return pushes; }   // against ground, be it too hard: his trigger is for the hammer
    bool StrikesRock() const { return swings; }   // that is too hard
    bool Nears(float distance) const;        // he is steered to ground that is so near
    bool AimsAside() const;                  // his gun, not where he pushes
    bool Fights() const;                     // he points at somebody in sight, not where he pushes
    void Check();
    void OnEnable() { CallLater("Check", checkInterval, checkInterval); }
    void OnDisable() { CancelCalls(); }

private:
    Vector2 Steered() const;
    Vector2 AimAtGround() const;
    bool KeepsTo(Vector2 pointer) const;
    float StepsUp() const;
    bool Shoots();
    RayHit Look(Vector2 way, float far, float aside = 0) const;   // what ground is there; world units, to the right of it
    bool GivesWay(const RayHit& hit, Vector2 way) const;
    RayHit Meet(Vector2 way, float far) const;
    bool Begin(Vector2 way, RayHit& hit, float far);
    void Bounce(const RayHit& hit, Vector2 way);
    void PutHammerAway();
    bool Climbs(Vector2 push) const;
    bool DigsSideways(Vector2 push) const;
    void Remember(Vector2 way, bool stands);
    bool pushes = false;
    float foughtAt = -Infinity;              // game time, with his gun in his hands
    Vector2 dugFrom{Infinity, Infinity};     // where he stood as he began with the last cell
    Vector2 dug{0, -1};                      // which way that lay
    Vector2 aimed, pointed;                  // where he digs because he aims there, or (0, 0); the pointer then, pixels
    float pointedAt = 0;                     // game time, or when he stepped into a gap right after it
    float bounced = 0;                       // when it did so last
    bool swings = false;                     // his hammer, at what is too hard
    int bounces = 0;                         // since he dug last
};
