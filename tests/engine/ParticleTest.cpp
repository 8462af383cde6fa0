/*
 * Checks how particles are born, fly, are drawn by forces, hit things and die. The tests set up a
 * system that stays still and quiet, turn on only what they are about, let time pass and then read
 * the particle list. That list can also be written: a particle whose remaining time is set to 0 is
 * gone after the next frame, and the hit listener uses this to end particles.
 */
#include <gtest/gtest.h>

#include "engine/physics/Collider.h"
#include "engine/object/Describe.h"
#include "engine/render/ParticleSystem.h"
#include "engine/scene/ObjectFile.h"
#include "tests/support/Play.h"

namespace {

// The object is active when the system is added, so the system is stopped and emptied by hand as
// well as told not to play. The lifetime of 10 seconds outlasts every run here, so no particle
// dies of age during a test.
Ref<ParticleSystem> Make(const char* name = "Particles") {
    Ref<ParticleSystem> system = Object::Create(name)->Add<ParticleSystem>();
    system->playWhenActivated = false;
    system->Stop(true, true);
    system->startLifetime = 10;
    system->startSpeed = 0;
    return system;
}

}

// What particles have hit, as the guns and flying goods of the game hear it.
class HitListener : public Component {
public:
    std::vector<std::pair<std::string, size_t>> hits;
    int entered = 0;
    void OnParticleHit(const ParticleHit& hit) {
        hits.emplace_back(hit.object.name, hit.events.size());
        // The event gives an index into the particle list. Setting the time to 0 instead of
        // erasing keeps the indices of the other events valid.
        for (const ParticleHit::Event& event : hit.events) hit.system.Particles()[static_cast<size_t>(event.particle)].remaining = 0;
    }
    void OnParticlesEntered(ParticleSystem& system) { entered += static_cast<int>(system.Entered().size()); }
};
DESCRIBE(HitListener)

TEST(Particles, KeepSeedAndOrderWhileOthersDie) {
    Play play;
    Ref<ParticleSystem> system = Make();
    system->Emit(5);
    std::vector<uint32_t> seeds;
    for (const Particle& one : system->Particles()) seeds.push_back(one.seed);
    system->Particles()[1].remaining = 0;
    system->Particles()[3].remaining = 0;
    play.Frame();
    ASSERT_EQ(system->Count(), 3);
    // Of five particles 1 and 3 die, so 0, 2 and 4 must follow each other in that order. Filling a
    // gap with the last particle would break it.
    for (size_t i = 0; i < 3; ++i) EXPECT_EQ(system->Particles()[i].seed, seeds[i * 2]);
}

TEST(Particles, EmitByRateBurstAndHand) {
    Play play;
    Ref<ParticleSystem> system = Make();
    system->duration = 1;
    system->emission.rate = 30;
    system->emission.bursts = {{.time = 0.5f, .count = 7}};
    system->most = 40;
    system->Play();
    play.Run(0.4f);
    // 30 a second for 0.4 seconds gives 12, and the burst at 0.5 is still to come. The full second
    // gives 30 and the burst 7, so 37.
    EXPECT_NEAR(system->Count(), 12, 1);
    play.Run(1);
    EXPECT_NEAR(system->Count(), 37, 1);              // the duration is over
    EXPECT_TRUE(system->IsPlaying());                 // what was born still flies
    system->Emit(100);
    // Only 3 of the 100 fit below the limit of 40.
    EXPECT_EQ(system->Count(), 40);
    system->Stop(true, true);
    EXPECT_FALSE(system->IsAlive());
    system->EmitAt({3, 4, 0}, 2);                     // also while it is stopped
    EXPECT_EQ(system->Particles()[0].position, Vector3(3, 4, 0));
}

TEST(Particles, PausedOnesStayAsTheyWereWritten) {
    Play play;
    Ref<ParticleSystem> system = Make();
    system->Pause();
    Particle star;
    star.velocity = {5, 0, 0};
    system->SetParticles(std::vector<Particle>(64, star));
    play.Run(2);
    EXPECT_EQ(system->Count(), 64);
    // Running, they would have flown 10 units in these 2 seconds.
    EXPECT_EQ(system->Particles()[63].position, Vector3(0, 0, 0));
}

TEST(Particles, GrowOnceWithTheirObjectInEverySpace) {
    Play play;
    Ref<ParticleSystem> system = Make();
    system->object->SetPosition({10, 5, 0});
    system->object->SetLocalEulerAngles({0, 0, 90});
    system->object->SetLocalScale({2, 2, 2});
    system->shape.angle = 0;
    system->startSpeed = 1;
    for (auto space : {ParticleSystem::Space::World, ParticleSystem::Space::Local}) {
        // The list holds world values in one space and local ones in the other, so both are
        // compared only after SpaceToWorld.
        system->space = space;
        system->Clear();
        system->Emit(1);
        play.Run(1);
        const Particle& one = system->Particles()[0];
        const Matrix& toWorld = system->SpaceToWorld();
        // A speed of 1 for one second, doubled by the scale and turned by 90 degrees, leads from
        // (10, 5) to (10, 7). Scaling twice would end at 9. The size goes from 1 to 2 in the same
        // way.
        EXPECT_LT(Distance(toWorld.Point(one.position), {10, 7, 0}), 0.01f);
        EXPECT_NEAR(toWorld.Vector({one.size.x, 0, 0}).Length(), 2, 0.001f);
    }
}

TEST(Particles, AreDrawnIntoAForceFieldFromEverywhere) {
    Play play;
    Ref<ParticleSystem> system = Make();
    system->startSpeed = {3, 8};
    system->shape.kind = ParticleSystem::Shape::Kind::Point;
    Ref<ForceField> field = Object::Create("Receiver")->Add<ForceField>();
    field->object->SetPosition({12, 5, 0});
    system->forces = {true, {field}};
    system->Emit(20);
    play.Run(2);
    // The field lies 13 units from the origin, and at a speed of 3 a particle covers only 6 in
    // this time. Its own flight can't bring it there; the pull has to.
    for (const Particle& one : system->Particles()) EXPECT_LT(Distance(one.position, {12, 5, 0}), 1);
}

TEST(Particles, TellWhatTheyHitAndDieWhenTold) {
    Play play;
    Ref<ParticleSystem> system = Make("Gun");
    Ref<HitListener> listener = system->object->Add<HitListener>();
    auto box = [](const char* name, Vector3 position, bool trigger) {
        Ref<Object> object = Object::Create(name);
        object->SetPosition(position);
        Ref<BoxCollider> collider = object->Add<BoxCollider>();
        collider->SetTrigger(trigger);
    };
    box("Wall", {5, 0, 0}, false);
    // Stands in front of the wall as a trigger: it must report the particles and let them through.
    box("Glass", {2, 0, 0}, true);
    system->shape.on = false;
    system->startSpeed = 20;
    system->collision.on = system->collision.notices = true;
    system->collision.triggers = LayerMask::All();
    system->Emit(3);
    // At a speed of 20 they could cover 10 units, enough to pass both boxes.
    play.Run(0.5f);
    // The three fly alike and reach the wall together, so the listener hears one call with three
    // events. The glass doesn't show up among the hits but only in entered.
    ASSERT_EQ(listener->hits.size(), 1u);
    EXPECT_EQ(listener->hits[0], std::make_pair(std::string("Wall"), size_t{3}));
    EXPECT_EQ(listener->entered, 3);
    EXPECT_EQ(system->Count(), 0);
}
