#pragma once

#include "game/places/Generowanie_Miejsca.h"

class Body;
class MyFunction;
class SideScrollerManager;

// A flight over a city: the view moves on at an even speed, and the captain's lander with it.
class SideScroller_Miasto : public Generowanie_Miejsca {
public:
    Ref<MyFunction> MyFunctionSkr;
    Ref<Object> ZespamowanyStatek, ZespamowanyPlayer;   // the lander; who came in it
    Ref<::SideScrollerManager> SideScrollerManagerSkr;

    void StartGenerowanieMiejsca(int seed, int LewelT) override;
    void UsuwanieMiejsca() override;
    void Start() { StartGenerowanieMiejsca(0, 0); }
};

// Moves what the view follows, and takes the lander along.
class SideScrollerManager : public Component {
public:
    Ref<MyFunction> MyFunctionSkr;
    float Speed = 6;                                    // units/s
    Ref<Body> Rig, RigSamolotu;                         // what the view follows; the lander

    void isTouchingIsWylaczamSterowanie(bool, bool) {}  // steering doesn't stop the flight
    void OnEnable();
    void PhysicsStep();
};
