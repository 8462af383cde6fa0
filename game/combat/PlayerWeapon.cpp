/*
 * Hides and shows the gun by setting HideGunB and fading animator layer 1 to "NoGuns" or to the
 * state named in AnimSetup; without an animator only the flag changes.
 */
#include "game/combat/PlayerWeapon.h"

#include "engine/animation/Animator.h"
#include "engine/object/Describe.h"

DESCRIBE(PlayerWeapon, animator, AnimSetup, HideGunB, HideGun, HideGunOff)

void PlayerWeapon::HideGun() {
    HideGunB = true;
    if (animator) animator->CrossFadeSeconds("NoGuns", 0.1f, 1);
}

void PlayerWeapon::HideGunOff() {
    HideGunB = false;
    if (animator) animator->CrossFadeSeconds(AnimSetup, 0.1f, 1);
}
