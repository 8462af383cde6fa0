/*
 * Aims a barrel and fires in bursts, on two clocks that meet only in Strzelam and LastPozPlayera.
 * CheckCzyWidzeTarget writes both; Update turns the barrel towards the place, and the Bursts
 * routine, started on enabling, lets FireBullet shoot only while the flag is set.
 */
#include "game/enemies/minds/aim/Turret.h"

#include "engine/animation/Feedback.h"
#include "engine/object/Describe.h"
#include "engine/time/Time.h"
#include "game/combat/shots/FireBullet.h"
#include "game/common/MyFunction.h"
#include "game/common/Values.h"
#include "game/enemies/steering/Steering.h"

DESCRIBE(Dzialko::CzyWidzeTarget, UseOwnUpdate, UsePlayerPoz, PlayerPoz, DystansDoWidzenia, myFunction, AiDataSkr, fireBullet, FireRate, IleStrzlowWSeri,
         PrzrwaMiedzySeriami, DzialkoDoObracania, AngleSmothSpeed, MinAngle, MaxAngle, febackNaFire, CheckCzyWidzeTarget, FireBullet)

namespace Dzialko {

void CzyWidzeTarget::CheckCzyWidzeTarget() {
    if (UsePlayerPoz) {
        LastPozPlayera = PlayerPoz->position.XY();
        Strzelam = Distance(DzialkoDoObracania->Position().XY(), LastPozPlayera) < DystansDoWidzenia;
        return;
    }
    std::vector<Ref<Object>>& targets = AiDataSkr->targets;
    // Drops dead entries from AIData's own list, so that the first one left can be followed below.
    std::erase_if(targets, [](const Ref<Object>& one) { return !one; });
    Strzelam = !targets.empty();
    // Without a target the old place stays, and the barrel keeps pointing there.
    if (Strzelam) LastPozPlayera = targets[0]->Position().XY();
}

void CzyWidzeTarget::Update() {
    if (UseOwnUpdate) CheckCzyWidzeTarget();
    Object& barrel = *DzialkoDoObracania;
    float holder = barrel.Parent() ? barrel.Parent()->Angle() : 0;
    // The arc turns with the holder: at 90 degrees, with limits of -45 and 45, a target at 200 is
    // 110 off, so the barrel goes to 135.
    float wanted = holder + WithinArc(DeltaAngle(holder, AngleOf(LastPozPlayera - barrel.Position().XY())));
    barrel.SetEulerAngles({0, 0, SmoothDampAngle(barrel.Angle(), wanted, AngleTempVelocity, AngleSmothSpeed, Time::Delta())});
}

float CzyWidzeTarget::WithinArc(float angle) const {
    if (angle >= MinAngle && angle <= MaxAngle) return angle;
    // Nearest round the circle, which a plain clamp would miss: for 170 and an arc from -150 to 0
    // it is -150, 40 away.
    return std::fabs(DeltaAngle(angle, MinAngle)) < std::fabs(DeltaAngle(angle, MaxAngle)) ? MinAngle : MaxAngle;
}

void CzyWidzeTarget::OnEnable() { StartRoutine(Bursts()); }

Routine CzyWidzeTarget::Bursts() {
    while (true) {
        // Counts on without a target: one found after six of ten gets at most four shots before
        // the pause.
        for (int left = IleStrzlowWSeri; left > 0; --left) {
            co_await Seconds(FireRate);
            FireBullet();
        }
        co_await Seconds(PrzrwaMiedzySeriami);
        co_await NextFrame();
    }
}

void CzyWidzeTarget::FireBullet() {
    if (!Strzelam) return;
    if (febackNaFire) febackNaFire->Play();
    // The list may have changed since the last look, which somebody else times here.
    if (!UseOwnUpdate && (AiDataSkr->targets.empty() || !AiDataSkr->targets[0])) return;
    Vector3 place = UseOwnUpdate ? object->Position() : AiDataSkr->targets[0]->Position();
    if (myFunction->CzyWKamerze(place)) fireBullet->Fire();
}

}
