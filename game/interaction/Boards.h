#pragma once

#include <string>

#include "engine/object/AuthoredEvent.h"
#include "engine/object/Component.h"
#include "game/interaction/IInteractable.h"

class InGameUILoader;
struct Gesture;

// Boards on the ship's walls and the like. Whoever stops in front of one for a moment has used it.

// A ring fills over it while he stays.
class UsedByStaying : public IInteractable {
public:
    bool CzyWlaczony = true;
    float TimeToOpen = 0.5f;       // s
    float OffsetY = 0;             // of the ring, world units

    std::optional<ButtonSets> ButtonSetsT() override;
    void OnFocused(Ref<Object>) override {}
    void OnUnfocused() override {}

    void NotNow();                 // he has seen it: it offers itself once he has stepped aside
    void Later(float seconds);     // he stays for something else: it offers itself only then
    void Reads(float seconds);     // he is led here, and reads first: until then, or until he takes a step
    void Now();                    // he asks for it
    void StaysShut(const char* why);   // a term; called all the time while he is near: who stops there reads it
    static bool CaptainRuns();     // he is on his way elsewhere

protected:
    void Watch();                  // called all the time while he is near
    bool HasCome() const;          // and stopped, for this

private:
    float asked = -1;              // game time at which he was last near
    int lookAsked = 0;             // and at which of his looks
    float stoodSince = 0;          // game time
    bool cameByHimself = false;    // work that he does alone may lead him anywhere
    float seenFrom = 0;            // where he stood when it was to wait
    float patience = 0;            // s that he must stand there before the ring shows
    bool wanted = false;           // he has asked for it
    bool reads = false;
};

// Opens a window.
class LoadScenOnInput : public Component, public UsedByStaying {
public:
    std::string TekstBtn;
    Ref<InGameUILoader> ScenLoader;

    void WlaczNaStart() { OnClick(0); }

    bool CanInteract(float Dyst) override;
    void OnClick(int IndexBtnu) override;
};

// Leads to the view of the whole ship.
class TablicaUpgradeStatku : public Component, public UsedByStaying {
public:
    std::string TekstBtn;

    bool CanInteract(float Dyst) override;
    void OnClick(int IndexBtnu) override;
};

// Lies before a board, as its child: a tap there uses the board, however far away the captain is.
class BoardUnderFinger : public Component {
public:
    static bool IsInWorld(const Gesture& gesture);            // no button lies there
    static bool Hits(const Gesture& gesture, Object& thing);   // its collider

    void OnEnable();
    void OnDisable();

private:
    void OnTapped(const Gesture& gesture);
};

// A button that does whatever its event says.
class Btn_ActionInWorld_Event : public Component, public IInteractable {
public:
    AuthoredEvent<> OnClickEvent;
    std::string TextDoWyswietlniaDown, TextDoWyswietlniaUp;   // the main line, the small one above it
    bool CzyTesktUpWlaczonyB = false;
    bool KliknijGdyJestBlisko = false;    // it clicks itself, once, when he stays within 3 units
    bool BtnFallowTarget = false;         // the button floats over it, `Offset` units higher
    float Offset = 0;

    std::optional<ButtonSets> ButtonSetsT() override;
    bool CanInteract(float) override { return true; }
    void OnClick(int IndexBtnu) override;
    void OnFocused(Ref<Object> ObiektPlayer) override { captain = ObiektPlayer; }
    void OnUnfocused() override { captain = nullptr; }

    void Update();

private:
    Ref<Object> captain;                  // while it has the focus
    float JakDlugoTuJestem = 0;           // s that he has been near
};
