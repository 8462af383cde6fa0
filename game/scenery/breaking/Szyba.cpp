/*
 * Holds a pane of glass that breaks on touch or damage, and a power-up that flies towards changing
 * goals. Both ways of breaking end in Rozwal, which hides the pane, scatters pieces at the given
 * points and switches on what belongs to the broken state; OnEnable turns the pane's parts back.
 * The power-up splits its work: a routine picks the goal now and then, and Update steers there
 * each frame.
 */
#include "game/scenery/breaking/Szyba.h"

#include "engine/Engine.h"
#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/object/Pool.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Contact.h"
#include "engine/render/ParticleSystem.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/time/Time.h"
#include "game/common/AudioEvent_.h"
#include "game/common/MyFunction.h"
#include "game/common/Values.h"
#include "game/effects/MyPartikle.h"

DESCRIBE(Szyba, MyFunctionSkr, ZCzymKoliduje, MyKol, SpriteR, SpamPoz, PartGlass, GlassSound, SpamujSkrawwekSVG, SpamujSkrawkiDsziury, RzeczyDoWlaczeniaPoRozw)
DESCRIBE(FlyPowerUp, myFunction, PlayerPoz)

void Szyba::OnEnable() {
    MyKol->SetEnabled(true);
    if (SpriteR) SpriteR->SetEnabled(true);
    if (RzeczyDoWlaczeniaPoRozw) RzeczyDoWlaczeniaPoRozw->SetActive(false);
}

void Szyba::OnTriggerBegin(const Contact& contact) {
    // The collider doubles as the mark of a whole pane: Rozwal switches it off, so further touches
    // do nothing.
    if (ZCzymKoliduje.Has(contact.Layer()) && MyKol->Enabled()) Rozwal(contact.object);
}

void Szyba::Rozwal(Ref<Object> breaker) {
    MyKol->SetEnabled(false);
    if (SpriteR) SpriteR->SetEnabled(false);
    Vector2 direction;
    if (breaker) {
        Ref<Body> body = breaker->Get<Body>();
        direction = body ? body->Velocity() : breaker->Position().XY() - object->Position().XY();
    }
    for (const Ref<Object>& point : SpamPoz) {
        Vector3 place = point->Position();
        if (SpamujSkrawwekSVG) {
            float size = Random::Range(0.9f, 1.4f);
            // Both pieces of a point share this spot, shifted sideways by up to 0.1.
            Vector3 beside = place + Vector3(Random::Range(-0.1f, 0.1f), 0, 0);
            for (const Ref<Object>& piece : {MyFunctionSkr->SpamujSkrawekSciany(MyFunctionSkr->SkrawekSciany, beside),
                                             MyFunctionSkr->SpamujSkrawekSVG(MyFunctionSkr->SkrawekSVG, beside, {size, 2 * size, 2 * size})}) {
                if (!piece) continue;
                piece->SetParent(object);
                // Remembered so that OnDestroy can hand them back to the pool.
                ZespSrkawki.push_back(piece);
            }
        }
        Ref<ParticleSystem> splinters = MyPartikle::instance ? MyPartikle::instance->SpamujWTymMiejscuBezZmainyKoloru(PartGlass, place) : nullptr;
        // Without a breaker, or with one that does not move, the direction is zero and the
        // splinters keep angle 0.
        if (splinters) splinters->object->SetAngle(direction.Length() > 0.00001f ? AngleOf(direction) : 0);
    }
    if (GlassSound) GlassSound->PlayInPoz(object->Position(), 1, 1);
    if (RzeczyDoWlaczeniaPoRozw) RzeczyDoWlaczeniaPoRozw->SetActive(true);
    if (SpamujSkrawkiDsziury) ZespamowaneSkrawki = MyFunctionSkr->SpamujSkrawek(object, object->Position(), 0, {});
}

void Szyba::OnDestroy() {
    if (!Engine::Playing()) return;
    Pool& pool = Pools::Get("P");
    for (const Ref<Object>& piece : ZespSrkawki) {
        // Skips pieces that are gone or did not come from this pool.
        if (!piece || !pool.Gave(piece)) continue;
        // Taken from under the pane first, so that they do not go down with it.
        piece->SetParent(pool.Self());
        pool.GiveBack(piece);
    }
}

// --- The power-up

Routine FlyPowerUp::ChooseGoals() {
    SpeeSmot = Random::Range(0.5f, 1.0f);
    Speed = static_cast<float>(Random::Range(4, 6));
    // Runs without end, taking turns between a random enemy and the player; with no enemies the
    // player is the goal every time. The position is copied, so the goal stays put until the next
    // choice.
    for (bool toEnemy = true;; toEnemy = !toEnemy) {
        const std::vector<Ref<Object>>& enemies = myFunction->EnemyList;
        Ref<Object> enemy = toEnemy && !enemies.empty() ? Random::Of(enemies) : nullptr;
        CelPoz = enemy ? enemy->Position() : PlayerPoz->position;
        co_await Seconds(static_cast<float>(Random::Range(5, 8)));
    }
}

void FlyPowerUp::Update() {
    AngleS = SmoothDampAngle(AngleS, AngleOf(CelPoz.XY() - object->Position().XY()), SmothS, SpeeSmot, Time::Delta());
    Vector3 angles = object->EulerAngles();
    object->SetEulerAngles({angles.x, angles.y, AngleS});
    // Moves along its own right side after turning, so it flies in curves instead of straight at
    // the goal.
    object->SetPosition(object->Position() + object->Right() * (Speed * Time::Delta()));
}
