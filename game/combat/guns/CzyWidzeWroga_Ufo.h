#pragma once

#include <span>

#include "engine/math/Vector.h"
#include "engine/object/Component.h"
#include "engine/physics/Layers.h"
#include "game/combat/guns/EnemyAimSelector.h"
#include "game/common/fights/Contracts.h"

class LineRenderer;
class MyFunction;
class PlayerWeapon;

// The sight of a gun: finds the nearest enemy in the range of the weapon that nothing hides.
class CzyWidzeWroga_Ufo : public Component, public I_CzyWidze {
public:
    Ref<PlayerWeapon> PlayrWeaponClass;
    Ref<MyFunction> MyFunctionSkr;     // knows the enemies
    LayerMask MaskaWrogow, MaskaScian; // enemies; what hides them
    Ref<Object> Lufa;                  // the muzzle: he looks from there
    Ref<Object> AimObjLookAt;          // its x axis is where the gun points
    Ref<Object> WybranyWrogTenDoKtoregoCeluje;
    float AngleView = 30;              // degrees to each side that count as ahead

    void SzukajWroga();                // all round; for weapons that aim by themselves
    Ref<Object> Ahead() const;         // the nearest one where the gun points
    bool PointsAtSomebody(float from = 0) const;   // a shot would hit him or pass close by, be he too far away; world units before him
    bool IsSomebodyNear(bool inSight, float towards = 180) const;   // on the screen and in range, degrees from his aim; or else behind ground, too
    void CelowanieManualne() { if (AimObjLookAt) Choose(Ahead()); }
    Ref<Object> FindFirstVisibleEnemy(std::span<const Ref<Object>> enemies);   // or the region of one

    void OnEnable();
    void Update();
    void OnDisable();

private:
    float Range() const;
    bool Sees(Vector2 from, Vector2 to, float distance) const;
    void Choose(Ref<Object> target);
    EnemyAimSelector aimSelector;         // for enemies with several regions
    float JakDlugoWidzeNowegoWroga = 0;   // s that he has seen somebody, whoever it was
};
