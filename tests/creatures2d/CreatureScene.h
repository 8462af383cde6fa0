#pragma once

#include <gtest/gtest.h>

#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "game/creatures2d/body/ProceduralCreature2D.h"
#include "tests/support/Play.h"

// A place with ground and creatures on it.
class CreatureScene : public testing::Test {
protected:
    Play play;

    static Ref<BoxCollider> Ground(Vector2 center = {0, -1}, Vector2 size = {200, 2}, float angle = 0) {
        Ref<Object> object = Object::Create("ground");
        object->SetPosition(center);
        object->SetAngle(angle);
        Ref<BoxCollider> box = object->Add<BoxCollider>();
        box->SetSize(size);
        return box;
    }

    // With companions, if any, that are there before the body is made.
    template <class... Companions>
    static Ref<ProceduralCreature2D> Make(CreatureSpecies species, Vector2 at, float size = 1) {
        Ref<Object> object = Object::Create("creature");
        object->SetActive(false);
        object->SetPosition(at);
        Ref<ProceduralCreature2D> creature = object->Add<ProceduralCreature2D>();
        creature->tuning = CreatureTuning::Preset(species).Copy();
        creature->sizeScale = size;
        (object->Add<Companions>(), ...);
        object->SetActive(true);
        return creature;
    }

    // A creature in physics steps of its own, frame by frame.
    void Steps(int count) {
        for (int i = 0; i < count; ++i) play.Frame(Time::FixedStep());
    }
};
