#pragma once

#include "engine/math/Vector.h"
#include "engine/object/Component.h"

class FeedbackPlayer;
class MyFunction;
class PerkData;

// Puffs now and then and blows all bugs about it away; the red one hurts them, too.
class BugSpray : public Component {
public:
    bool Red = false;
    Ref<FeedbackPlayer> Feedback;     // a puff
    Ref<::MyFunction> MyFunction;
    float Radious = 20;               // world units
    float Delley = 2;                 // s to the first puff

    static float Interval(int IleKart);   // s from puff to puff, with so many cards
    void Aktywuj(int IleKart);
    void Puff();
    void OnDisable() { CancelCalls(); }
};

// Lets rockets go that find their own way, one after the other, now and then.
class RocketLauncher : public Component {
public:
    Ref<Object> PrefabRocket;         // template
    int IleRakiet = 1;                // in a salvo

    void Aktywuj(int IleKart);
    void Salwa();
    void OnDisable() { CancelCalls(); }

private:
    Routine Salvo();
};

// Enemies who fall burst like popcorn and take their neighbours along.
class Popcorn : public Component {
public:
    Ref<Object> Pop;                  // template
    float Delley = 0.12f;             // s from the fall to the first, and from one to the next

    void Aktywuj(int IleKart);
    void OnEnable();
    void OnDisable();

private:
    void Fell(Ref<Object> enemy);
    Routine Burst(Vector3 place);
    int pops = 1;                     // for each who falls
};

// On the captain: switches on what the trip's perks give him, wherever he arrives but aboard.
class PlayerPerkAktywator : public Component {
public:
    Ref<PerkData> perkData;
    Ref<::BugSpray> BugSpray, BugSpray2;   // below him, switched off; the second one is red
    Ref<RocketLauncher> Rocket;
    Ref<::Popcorn> Popcorn;

    void Aktywuj();
    void OnEnable();
};
