#pragma once

#include <memory>

#include "engine/object/Component.h"
#include "game/creatures2d/body/CreatureFeedbackBridge2D.h"
#include "game/creatures2d/look/InkMesh2D.h"

// --- What the creatures' sample scenes are made of: ground, a moving platform, dust and flashes, a camera.

// Draws the outline of its object's PolygonCollider as a piece of a planet: soil with moss where one can stand.
class SampleGround : public Component {
public:
    Color soil = Color::Hex(0x7a4a90), moss = Color::Hex(0x4fb9ae);
    void Start();

private:
    std::unique_ptr<InkMesh2D> drawing;
};

// Carries its kinematic body to and fro.
class SampleShuttle : public Component {
public:
    Vector2 way{3, 0};         // from where it stands
    float seconds = 4;         // for one way
    void Start();
    void PhysicsStep();

private:
    Vector2 start;
    float time = 0;
};

// A picture that grows, fades and is gone.
class SampleFlash : public Component {
public:
    float seconds = 0.35f, growth = 1.6f;
    static void Show(const std::string& sprite, Vector2 at, float size, float angle = 0);
    void Update();

private:
    float age = 0, size = 1;
};

// Shows such a picture where a creature steps, lands, fires or is hit.
class SamplePuff : public CreatureFeedbackReceiver2D {
public:
    std::string sprite = "effects/puff-dust";
    float size = 0.5f;         // of the picture, for a signal of strength 1
    bool aimed = false;        // turned along the signal's direction
    void Play(const CreatureSignal2D& signal) override;
};

// Makes the camera of its object go along with all creatures that the scene starts with, at its own height.
class SampleCamera : public Component {
public:
    void Start();
};
