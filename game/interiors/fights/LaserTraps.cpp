/*
 * Runs beams that warn, burn and rest in a loop, and fills rooms with such beams or with sensors.
 * Each stage of a beam queues the next by name, while Update draws whichever line is on, cuts it
 * off at the first obstacle and deals the damage. The BurningWay beside it is enabled from the
 * warning until the beam is out, so the crew's grid is shut for that time. The room traps set up
 * their copies while these are inactive, because a beam starts its loop as soon as it is enabled.
 */
#include "game/interiors/fights/LaserTraps.h"

#include <numeric>

#include "engine/animation/Tween.h"
#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/render/LineRenderer.h"
#include "engine/render/ParticleSystem.h"
#include "engine/time/Time.h"
#include "game/common/AudioEvent_.h"
#include "game/common/ExtRandom.h"
#include "game/common/fights/Contracts.h"
#include "game/interiors/fights/LaserWykrywacz.h"
#include "game/interiors/Room.h"

DESCRIBE(MojLaserEfekt, WarstwaWroga, Damage, MaskaScian, LineLaser, LineOstrzezenie, Distance, DeleyToStart, DeleyToStartOstrzezenie, DeleyToStopOstrzezenie,
         DeleyToStop, DeleyToStartLaser, WidthLasera, WidthOstrzezenia, SpeedLerp, DamageCoIle, WylaczNaKoniec, PartStart, PartStop, PartStopWall, AudioAktywacji,
         AudioDezaktywacji, StartDeley, StartOstrzezenie, WlaczamLaserPrawidziwy, WylaczamLaser)
DESCRIBE(LaserPulapka, LaserReferecnyjny, Room, SpamujPulapke)
DESCRIBE(GunPulapka, GunReferecnyjny, Room, SpamujPulapke)
DESCRIBE(LatajacyLaser, StayHere, CoJakisCzas)

// --- The beam

void MojLaserEfekt::OnEnable() {
    WlaczOstrzeznie = WlaczLaser = false;
    object->Get<BurningWay>()->SetEnabled(false);
    Hide(LineLaser);
    Hide(LineOstrzezenie);
    for (const Ref<ParticleSystem>& end : {PartStart, PartStop}) {
        if (end) end->Stop(true, true);
    }
    if (PartStopWall) PartStopWall->SetActive(false);
    // With all delays at 1 the first warning comes after 2 s, and from then on one follows every 4
    // s: warning, beam, rest and the wait before the warning.
    CallLater("StartDeley", DeleyToStart);
}

void MojLaserEfekt::OnDisable() { CancelCalls(); }

void MojLaserEfekt::Hide(const Ref<LineRenderer>& line) {
    line->SetEnabled(false);
    line->points = {{}, {}};
}

void MojLaserEfekt::Widen(const Ref<LineRenderer>& line, float from, float to, float seconds) {
    // An older tween on the same line would go on writing the width against the new one.
    Tweens::Kill(line);
    line->look.startWidth = line->look.endWidth = from;
    Tweens::To(line, [line] { return line->look.startWidth; }, [line](float now) { line->look.startWidth = line->look.endWidth = now; }, to, seconds);
}

void MojLaserEfekt::StartDeley() { CallLater("StartOstrzezenie", DeleyToStartOstrzezenie); }

void MojLaserEfekt::StartOstrzezenie() {
    DystansLerp = VelD = 0;
    WlaczOstrzeznie = true;
    // The end has to be set first: BurningWay works out its area once, when it is enabled.
    object->Get<BurningWay>()->end = {Distance, 0};
    object->Get<BurningWay>()->SetEnabled(true);
    LineOstrzezenie->SetEnabled(true);
    Widen(LineOstrzezenie, 0, WidthOstrzezenia, 0.5f);
    CallLater("WlaczamLaserPrawidziwy", DeleyToStopOstrzezenie);
}

void MojLaserEfekt::WlaczamLaserPrawidziwy() {
    // Warning and beam share this length, so both shoot out from zero again while the warning
    // fades.
    DystansLerp = VelD = 0;
    if (AudioAktywacji) AudioAktywacji->PlayInPoz(object->Position(), 2, 1);
    if (PartStart) PartStart->Play();
    if (PartStop) {
        PartStop->object->SetActive(true);
        PartStop->Play();
    }
    Widen(LineOstrzezenie, WidthOstrzezenia, 0, 0.1f);
    // The warning stays on for the 0.1 s in which it narrows; hidden at once, the tween would not
    // be seen.
    Tweens::Wait(0.1f, [this] {
        WlaczOstrzeznie = false;
        Hide(LineOstrzezenie);
    }).SetTarget(this);
    LineLaser->SetEnabled(true);
    WlaczLaser = true;
    Widen(LineLaser, 0, WidthLasera, 0.5f);
    CallLater("WylaczamLaser", DeleyToStop);
}

void MojLaserEfekt::WylaczamLaser() {
    DystansLerp = VelD = 0;
    Widen(LineLaser, WidthLasera, 0, 0.1f);
    // Until this runs the beam still burns and its way stays shut, though it is already narrowing.
    Tweens::Wait(0.1f, [this] {
        WlaczLaser = false;
        object->Get<BurningWay>()->SetEnabled(false);
        Hide(LineLaser);
        for (const Ref<ParticleSystem>& end : {PartStart, PartStop}) {
            if (end) end->Stop(true, true);
        }
        if (PartStop) PartStop->object->SetActive(false);
        if (PartStopWall) PartStopWall->SetActive(false);
        if (AudioDezaktywacji) AudioDezaktywacji->PlayInPoz(object->Position(), 2, 1);
        // The next StartDeley has been queued by then; switching the object off runs OnDisable,
        // which cancels it.
        if (WylaczNaKoniec) object->SetActive(false);
    }).SetTarget(this);
    CallLater("StartDeley", DeleyToStartLaser);
}

void MojLaserEfekt::Hit(const Ref<Object>& target) {
    // During the warning Update calls this too, and WlaczLaser keeps it harmless. After a hit at
    // 10 s with DamageCoIle 1, the next one needs a time later than 11 s.
    if (!WlaczLaser || Time::Now() <= CzasDoNastepnegoDamagu || !WarstwaWroga.Has(target->layer)) return;
    constexpr int Side = 5;
    DamageInfo burn(object, Damage, Side, {}, 1, DamageType::Przypieczka);
    if (Ref<ITakeDamage> body = target->Get<ITakeDamage>()) body->TakeDamage(burn);
    CzasDoNastepnegoDamagu = Time::Now() + DamageCoIle;
}

void MojLaserEfekt::Update() {
    // This runs on even while no line shows, which is why each stage sets length and speed back to
    // zero.
    DystansLerp = SmoothDamp(DystansLerp, Distance, VelD, SpeedLerp, Time::Delta());
    if (!WlaczLaser && !WlaczOstrzeznie) return;
    const Vector3 start = object->Position();
    Vector3 end = start + object->Right() * DystansLerp;
    // The ray is as long as the beam is now, so nothing is hit before the beam has reached it. It
    // ends at the first collider, which shields whatever stands behind.
    const RayHit hit = Physics::Ray(start.XY(), object->Right().XY(), DystansLerp, ContactFilter(MaskaScian, false));
    if (hit) end = Vector3(hit.point.x, hit.point.y, start.z);
    if (PartStopWall) {
        PartStopWall->SetPosition(end);
        PartStopWall->SetActive(hit && WlaczLaser);
    }
    if (PartStop) PartStop->object->SetPosition(end);
    if (PartStart) PartStart->object->SetPosition(start);
    if (WlaczOstrzeznie) LineOstrzezenie->points = {start, end};
    if (WlaczLaser) LineLaser->points = {start, end};
    if (hit) Hit(hit.collider->object);
}

// --- Rooms full of them

// Copies of the model stand in the middle third of the room. `place` gets each with its height in the trap.
template <class Beam, class Call>
static void FillRoom(Component& trap, const Room& room, const Ref<Object>& model, int count, std::vector<Ref<Beam>>& beams, Call place) {
    // The list is emptied before the old beams are destroyed, so a second call replaces them
    // instead of adding more.
    for (const Ref<Beam>& beam : std::exchange(beams, {})) {
        if (beam) Destroy(beam->object);
    }
    const float third = room.GetBounds().Size().x / 3;
    constexpr float Walls = 1.1f;   // floor and ceiling, and a little air
    const Bounds area(room.GetBounds().center, room.GetBounds().Size() - Vector3(0, Walls, 0));
    trap.object->SetPosition(area.center + Vector3(1, 0, 0));
    // The copies must not wake before `place` has set their length and delays.
    model->SetActive(false);
    for (int k = 1; k <= count; ++k) {
        Ref<Object> made = CopyInactive(model, Ref<Object>(trap.object));
        Ref<Beam> beam = made->Get<Beam>();
        beams.push_back(beam);
        // In a room 24 wide the third is 8; three beams get 8 / 4 * k - 4, that is -2, 0 and 2
        // from the trap.
        place(*beam, third / static_cast<float>(count + 1) * static_cast<float>(k) - third / 2, area);
    }
    for (const Ref<Beam>& beam : beams) beam->object->SetActive(true);
}

void LaserPulapka::SpamujPulapke() {
    const int count = Random::Range(2, 4);
    std::vector<int> order(static_cast<size_t>(count));
    std::iota(order.begin(), order.end(), 0);
    // Each beam gets its own whole number of seconds from 0 to count - 1. With 2, 0, 1 the middle
    // one warns first. The delay is part of every round, not just the first, so the beams drift
    // apart.
    order = ExtRandom<int>::Shuffle(std::move(order));
    size_t next = 0;
    FillRoom(*this, *Room, LaserReferecnyjny, count, Lasery, [&](MojLaserEfekt& beam, float x, const Bounds& area) {
        // It starts at the floor and is as long as the area is high, so the model's x axis has to
        // point up.
        beam.object->SetLocalPosition({x, -area.extents.y, 0});
        beam.Distance = area.Size().y;
        beam.DeleyToStartOstrzezenie = static_cast<float>(order[next++]);   // one after the other
    });
}

void GunPulapka::SpamujPulapke() {
    FillRoom(*this, *Room, GunReferecnyjny, Random::Range(4, 15), Lasery, [](LaserWykrywacz& beam, float x, const Bounds& area) {
        // These hang from the ceiling, so here the x axis has to point down.
        beam.object->SetLocalPosition({x, area.extents.y, 0});
        beam.Dystans = area.Size().y;
    });
}

// --- One that flies

void LatajacyLaser::StayHere() {
    StartPoz = object->Position() + Random::InUnitSphere() * 2;
    CallLater("CoJakisCzas", 0, 0.3f);
}

void LatajacyLaser::CoJakisCzas() {
    Ref<Body> body = object->Get<Body>();
    if (!body) return;
    body->SetAngularVelocity(10);
    // The pull grows with the distance, like a spring: 100 at 2 units away, nothing at the place
    // itself.
    body->AddForce((StartPoz - object->Position()).XY() * 50);
}
