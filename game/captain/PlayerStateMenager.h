#pragma once

#include <memory>
#include <span>

#include "engine/math/Vector.h"
#include "engine/object/AuthoredEvent.h"
#include "engine/object/Component.h"
#include "engine/physics/Layers.h"

class Body;
class CharacterAnimationController;
class Collider;
class CzyWidzeWroga_Ufo;
class CzyWylaczycGrawitacje;
class I_CzyWidze;
class MyFunction;
class Odkurzacz;
class PlantRoomInteractable;
class PlayerStateMenager;
class PlayerWeapon;
class ShipHazardView;
class SpriteRenderer;

// What a character is busy with. One object each, kept between visits.
class IPlayerState {
public:
    virtual ~IPlayerState() = default;
    virtual void EnterState(PlayerStateMenager&) {}
    virtual void UpdateState(PlayerStateMenager&) {}   // each frame
    virtual void OnColision(PlayerStateMenager&, Vector3 /*position*/, Ref<Collider>) {}   // something to work on
    virtual void OnHitFromAnim(PlayerStateMenager&) {}   // the tool strikes
    virtual void OnExitState(PlayerStateMenager&) {}
};

// Decides what a character's hands do: nothing, fight, dig, carry, repair, trim a plant, open a lock. While the captain's ship is attacked
// only some of it is allowed.
class PlayerStateMenager : public Component {
public:
    bool isPlayer = false;                     // the captain, not one of the crew
    std::unique_ptr<IPlayerState> IdleState, ComatState, KopanieState, Hakowanie_State, NiesieState, SpawaState, PrzycinanieState;

    Ref<Object> TargetDoKtoregoCeluje;         // the enemy he aims at
    Ref<CzyWidzeWroga_Ufo> CzyWidzeWrogaSkr;   // finds it
    Ref<Object> ObiektKtoryNapawiam;           // the damage he repairs
    Ref<PlayerWeapon> PlayerWeaponSkr;
    Ref<CzyWylaczycGrawitacje> CzyWylaczycGrawitacjeSkr;
    Ref<CharacterAnimationController> CharacterAnimationControllerSkr;
    Ref<Body> Rig;
    Ref<Object> RotLufa;                       // the aim bone, below the figure: turns the hand with his tool while it is on
    Ref<Object> AimObjLookAt;
    Ref<Object> MineTrgiger;                   // where his tool strikes
    Ref<Odkurzacz> odkurzacz;                  // the hoses of his tool; may be none
    Ref<SpriteRenderer> DigIkon;               // marks the cell he digs
    Ref<MyFunction> myFunction;
    Ref<PlantRoomInteractable> PlantTrimTarget; // the plant he trims
    float PlantTrimAutoExitDelay = 3;          // s without a branch in reach, then he stops
    float PlantTrimTargetSearchDistance = 8;   // from how far he is shown the next one
    float PlantTrimAimSmoothTime = 0.08f;      // s
    LayerMask MaskaCoWidzi;   // what blocks his sight
    LayerMask MaskaResourcow = LayerMask(0);   // what can be dug
    float RotationOffset = 0;                  // degrees, of the aim bone
    bool MogeSpawac = true;                    // he may use the repair tool
    bool MogeZbieracSmieci = false;            // he has learnt to clear junk away
    float KiedyByloKopanie = -1000;            // game time at which he last began to dig

    PlayerStateMenager();

    IPlayerState* CurrentState() const { return currentState; }
    const I_CzyWidze* Sight() const { return _iCzyWidze.get(); }   // none: he sees no enemies
    void TransitionToState(IPlayerState* newState);   // refused ones and the present one change nothing
    void OnColision(Vector3 position, Ref<Collider> other) { currentState->OnColision(*this, position, other); }
    void HitFromAnim() { currentState->OnHitFromAnim(*this); }
    bool ZaczynamSpawanie(Ref<Object> target); // begins to repair it; false: not now
    bool IsRepairing() const { return currentState == SpawaState.get() && ObiektKtoryNapawiam; }
    bool IsRepairToolWorking() const;          // and he has begun
    void CompleteRepairWork();                 // it is whole again, or out
    bool CanUseRepairTool() const;
    bool CanUseShipHazard(const Ref<ShipHazardView>& hazard) const;
    void StartPlantTrimming(const Ref<PlantRoomInteractable>& target);   // not while the ship is attacked
    bool IsPlantTrimming() const { return currentState == PrzycinanieState.get(); }
    void WlaczTrybWalki();                     // fights, unless he carries something

    bool IsShipUnderAttack() const;            // for the captain
    bool CanCollectLoot() const { return !IsShipUnderAttack(); }
    bool CanEnterStateDuringShipAttack(const IPlayerState* state) const;
    bool HasAttackTargetInRange() const;
    bool GunWaits() const;                     // he has just begun to dig: no enemy makes him draw it, only his own trigger

    // --- A step into the cell that he has dug out, while which nothing else moves him
    bool TryApplyMiningStep();                 // in each physics step; true: it moved him
    bool IsMiningMovementHeld() const;
    void CancelMiningStep();

    void AimBoneUpdate(Vector3 position);      // points the aim bone there
    void UpdateAimBoneBaseDir(Vector2 direction);
    void LookDetermined(bool on);              // the captain, while he fights or digs
    void LowerTool();                          // the aim bone lets go of his arm
    void OdwrocWKierunkucelu(Vector2 place);   // turns him towards it
    // The nearest one in reach that he sees: the first thing on the way is on one of these layers.
    Ref<Object> ZwrcamNajblizszyObietkZListy(std::span<const Ref<Object>> list, float range, LayerMask mask) const;

    void OnCreate();
    void OnEnable();
    void Update();
    void OnDisable();

private:
    bool Works() const { return ActiveAndEnabled() && currentState; }
    void CheckEnvironment();

    IPlayerState* currentState;                // never none
    float LastTimeCheckHasEnemyNearby = 0;     // s ago
    Ref<I_CzyWidze> _iCzyWidze;
};

// On the animator's object: tells the character that his tool strikes now.
class AnimPrzekazHitFromAnim : public Component {
public:
    Ref<PlayerStateMenager> PlayerStateMenagerr;
    AuthoredEvent<> OnHitFromAnimEvent;
    void HitFromAnim();
};
