#pragma once

#include <vector>

#include "engine/math/Vector.h"
#include "engine/object/AuthoredEvent.h"
#include "engine/object/Component.h"
#include "engine/physics/Layers.h"
#include "game/controls/IStopSterowanie.h"

class Collider;
class FeedbackPlayer;
class SpriteRenderer;
struct Contact;

// Objects that are on while this one is off.
class OnDisableWlaczObj : public Component {
public:
    std::vector<Ref<Object>> ObjDoWlaczenia;
    void OnEnable();
    void OnDisable();
};

// Switches objects off while this one is on.
class OnEnableDisable_Event : public Component {
public:
    bool WlaczNaDisableToCoWlaczone = true;   // and on again afterwards
    std::vector<Ref<Object>> WylaczNaOnEnable;
    AuthoredEvent<> OnEnableEvent, OnDisableEvent;
    void OnEnable();
    void OnDisable();
};

// Tells that something of the right layer came in.
class OnTrigger2dEvent : public Component {
public:
    AuthoredEvent<> OnEnter;
    LayerMask Warstwa = LayerMask(0);
    void OnTriggerBegin(const Contact& contact);
};

// A collider that is off while the player's controls are.
class WylaczKolider : public Component, public IStopSterowanie {
public:
    Ref<Collider> Kolider;
    void iSterowanie(bool Stop) override;
};

// On another physics layer while a finger touches the screen.
class ChangeLayerWhenTouching : public Component {
public:
    int MyDefaultLayer = 0, MyNewLayer = 0;
    void Update();
    void OnDisable();

private:
    bool touched = false;
};

class OnDisableTurnOnFFPlayer : public Component {
public:
    Ref<FeedbackPlayer> player;           // stopped when this is switched off
    void OnDisable();
};

class OnEnableWylaczSpriteRend : public Component {
public:
    Ref<SpriteRenderer> spriteRenderer;   // switched off when this is switched on
    void OnEnable();
};

// Plays a feedback sequence once, a frame after the scene has begun.
class OnEnableWlaczFeedbackPlayer : public Component {
public:
    Ref<Object> Target;   // carries the player
    void Start();
};

// Two objects that take turns.
class WlaczWylaczAnim : public Component {
public:
    Ref<Object> objectA, objectB;
    float switchInterval = 2;                    // s
    void Toggle();
    void OnEnable();
    void OnDisable() { CancelCalls("Toggle"); }
};
