#pragma once

#include <vector>

#include "engine/object/Component.h"
#include "engine/object/Listed.h"
#include "engine/physics/Layers.h"
#include "game/combat/guns/EnemyAimSelector.h"
#include "game/common/fights/Contracts.h"
#include "game/ship/hub/IUpgradeable.h"
#include "game/ship/hub/I_ShowOnSelected.h"

class ArcLine;
class FeedbackPlayer;
class FireBullet;
class MyFunction;
class UI_Reloading;

namespace ShipGuns {

// The gun of a room. The captain aims it himself; once somebody has switched it on it also fires on its own at the nearest
// enemy in its cone. Each upgrade makes it stronger and faster.
class Dzialko : public Component, public Listed<Dzialko>, public IUpgradeable, public I_ShowOnSelected, public I_TurnOn_TurnOff {
public:
    bool Stop = true;                     // it rests until its first gunner comes
    bool PlayerSteruje = false, PlayerWidziWroga = false;   // the captain aims; somebody is near his mark
    Vector2 targetMoves;                  // units/s, of whom he has caught: shots meet him
    LayerMask WarstwyWrogowKtoreWidze, WarstwaScian;   // for enemies with several regions
    float Dystans = 5, ViewAngle = 90;    // range; degrees, around its x axis
    Ref<ArcLine> Range;                   // shows both while the room is selected
    Ref<MyFunction> myFunction;
    float SprawdzajCoIle = 1.5f;          // s between two looks
    int CenaUpgradu = 10;                 // coins
    Ref<Object> AimAxe;                   // the barrel
    float AngleSmothSpeed = 0.1f;         // s
    Ref<FireBullet> fireBulletSkr;
    int Damage = 20, MagazineMaxSet = 10, UpgradeLevel = 0;
    float SetFireRate = 0.1f, ReloadTime = 3;   // s
    Ref<FeedbackPlayer> FireFeedback;
    Ref<::UI_Reloading> UI_Reloading;     // shows how far a reload is

    void SterujPlaerem(Ref<Object> mark);
    void KoniecSterujPlayerem() { PlayerSteruje = PlayerWidziWroga = false; }
    Ref<Object> FindEnemy(const Vector2* near = nullptr, float distance = 0);   // the nearest in reach, or one so near to a place; infinite: also out of reach
    bool ReachesSomebody();               // now, or a moment ago

    bool PointsTo(Vector2 place) const;   // it can turn so far, and no room of the ship stands between

    int DamageZaleaznyOdUpgradeu(int level) const;
    float FireRateBasedOnUpgrade(int level) const;
    float ReloadingTimeBaseOnUpgrade(int level) const;
    int GetCenaUpgradu(int level) const;
    std::vector<DaneOUpgradzie> GetUpgradeData() override;
    void OnUpgrade() override;
    void OnSelected() override;
    void OnDeselected() override;
    void TurnOn() override { Stop = false; }
    void TurnOff() override {}            // it goes on alone

    void Start();
    void OnEnable();
    void Update();
    void OnDisable();

private:
    void TurnTo(Vector2 place, float time);
    void Fire();
    void LadowanieMagazynka();
    void PrzeliczNaPodstawieUpgradeu();
    std::string Key() const;
    void SaveDane();

    Ref<Object> Celownik, NajblizszyWrog;
    EnemyAimSelector aimSelector;
    int DamageOnStart = 0, Magazine = 0;
    float SetFireRateNaStart = 0, ReloadingTimeOnStart = 0, AngleTempVelocity = 0, angle = 90;
    float barrel = 0;                     // length, in its own units
    float nextLook = 0, nextShot = 0, loaded = 0, reachesUntil = 0;   // game time
    bool Reloading = false;
};

}
