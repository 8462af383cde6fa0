#pragma once

#include <optional>

#include "engine/data/Shared.h"
#include "engine/math/Vector.h"
#include "engine/object/Component.h"
#include "game/common/ControlType.h"
#include "game/common/fights/Contracts.h"

class Animator;
class BiblioBroni;
class InputPlayer;
class WeaponObject;
struct WeaponClass;
struct ZalogantData;

// The weapons of the captain or of a gunner: which one he holds, how many shots are left, and when the trigger is pulled.
// The gun itself is the IFire on the same object.
class PlayerWeapon : public Component, public IInputControlFire {
public:
    static constexpr int Order = 1;      // the gun has turned before the trigger counts
    bool JestemPlayerem_ = true;         // the captain
    Ref<BiblioBroni> BibliotBroni;       // what he owns
    Ref<WeaponObject> WybranaBrom;       // in his hands; may be none
    Ref<Animator> Anim;                  // layer 1 holds the gun, 2 shows its shots
    bool HideGunB = false;               // put away; it doesn't fire then
    Shared<ZalogantData> Strzelec;       // a gunner's record; the captain's is in the saved game

    const ZalogantData& Record() const;

    void WybieramBron(Ref<WeaponObject> WeaponObjZebrany, bool Silent);
    void WylaczBronKtoraMam();           // empty hands
    void HideGun();
    void HideGunOff();
    void NextWeapon();                   // the captain's next one with shots
    void ChooseNext();                   // the same by his own hand: he keeps that one
    void WybierzNajlepszaBron();         // the one with most shots
    void ZebralemBron(Ref<WeaponObject> WeaponObjZebrany, int Ammo);   // picked up: he holds it now
    void OdbierzPocisk();                // a shot was fired
    void DubbleTap(Vector3 Pos);

    void OnFireStart(bool CzyPlayer) override;   // pulls the trigger, unless it is too soon
    void OnFireHold(bool) override;      // a finger is on the trigger; each frame anew
    void OnFireRelase(bool CzyPlayer) override;

    // Does the right stick (or the fire button) pull the trigger?
    bool PullsByStick(const InputPlayer& player, ControlType type) const;

    bool ShotsRunOut() const;            // those of the one in his hands
    bool Fires() const { return FireOffEnum || FireRateTime > 0; }   // or did a moment ago
    bool WasTouched() const;             // its button on a phone, just now or a moment ago
    bool FiresByHand() const { return TriggerInHand().value_or(false); }   // not by itself, as on phones

    void OnEnable();
    void Start();
    void Update();
    void OnDisable();
    bool Chose() const;                  // the weapon in his hands stays there

private:
    void PlayHold();
    std::optional<bool> TriggerInHand() const;   // does the player pull it? None for gunners, and on phones while no finger is on it: the gun fires at what it sees
    bool KeepsShots() const;
    void Pulse();
    Routine FireOff();

    Ref<IFire> ObjWithIFire;
    Ref<I_CzyWidze> _iCzyWidze;
    bool FireOffEnum = false;            // the trigger is held for a moment
    float aimsGadgetUntil = 0;           // game time; till then the stick is no trigger
    bool threw = false;                  // the trigger, a gadget: until he lets go of it it is none for the gun
    float touchedAt = -1000;             // game time at which a finger last was on the trigger
    float FireRateTimeToSet = 1, FireRateTime = 0;   // s between two pulls; until the next one
};
