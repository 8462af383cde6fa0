#pragma once

#include <vector>

#include "engine/animation/Tween.h"
#include "engine/object/Component.h"
#include "engine/window/Screen.h"

class GunnerSeat;
class LineRenderer;
class MyFunction;
class Room;
class ShipRooms;
class WorldText;
struct Gesture;

namespace ShipGuns {
class Dzialko;
}

// The captain at the ship's guns: while the ship is defended arrows lead to those that are of use, and who comes into the room of one mans it.
class ObslugaDzialek : public Component {
public:
    static inline Ref<ObslugaDzialek> instance;

    Ref<ShipRooms> SO_Statku;
    Ref<MyFunction> myFunction;
    Ref<Object> Celownik, CelownikWidze, CelownikNieWidze;   // his mark, and its looks with and without an enemy near it
    Ref<Object> outOfReach;               // and where the gun can't fire
    Ref<WorldText> left;                  // beside it: how many attackers there still are
    Ref<LineRenderer> toFinger;           // from the mark
    Ref<Object> view;                     // the camera's target while he aims
    std::vector<Ref<Room>> Dzialka;
    Ref<Room> WybraneDzialko;             // manned
    bool ObronaStatku = false;

    void WybieramDzialko(Ref<Room> room);
    void OpuscDzialko();
    void TakeView();                      // to where he aims and as far as the gun reaches; nothing while he mans none
    void FinishObronaStatku();            // the arrows go
    bool AllInside() const;               // the last attackers have got in
    static bool HoldsCaptain() { return instance && instance->WybraneDzialko; }   // he mans one
    static float AboveFinger() { return 0.15f * static_cast<float>(std::min(Screen::width, Screen::height)); }   // pixels: a thumb's width

    void OnCreate() { instance = this; }
    void OnEnable();
    void Update();
    void OnDisable();

private:
    static constexpr float Near = 7;      // units: so near to his mark the gun finds somebody

    void AlarmBroncieStatku();
    void UsuwamTenPokoj(Ref<Room> room);
    void FindUsefulGuns();
    void ShowArrows(bool on);
    void SendHimOut();
    void OnTapped(const Gesture& gesture);
    bool CaptainIsHere() const;              // alive, and not in the lander
    bool RestsAt(const Room& room);          // beside its seat
    void Aim(bool looks);
    void SendHimInside();
    void ExplainSeats();
    void MoveMark();
    Ref<Object> CaughtAt(Vector2 place) const;
    static Vector3 Pushed(Vector3 place, Vector2 by);
    void ShowFinger(bool touched);
    void CountThem();
    void LeadShots(const Ref<Object>& caught);
    void MoveView();
    void WidenView();                        // as far as the gun reaches
    Vector2 Ahead(Vector2 place) const;      // as far that way as he looks
    void Sit(bool on);

    std::vector<Ref<Room>> useful;        // of Dzialka: they have an arrow, and seat him
    float reachedAt = 0;                  // game time: a gun had somebody to shoot at
    bool onlyFromOutside = false;         // can he get at a leech
    Ref<ShipGuns::Dzialko> WybraneDzialkoSkr;
    Ref<GunnerSeat> seat;                 // his
    bool walksOn = false;                 // he still pushes the stick or keys that brought him there,
    std::vector<int> walkedWith;          // or these fingers
    bool points = false;                  // with a mouse or a finger,
    Vector2 pointer;                      // there: pixels
    bool pushes = false;                  // the mark, by a stick or keys,
    Vector3 pushedTo;                     // there, whoever it catches on the way
    Ref<Object> lastCaught;               // by whoever aims, a frame ago,
    Vector2 caughtAt;                     // and where
    int counted = 0;                      // attackers, as it is shown
    float steersUntil = 0;                // game time up to which the mark is the captain's
    float viewSpeed = 0;                  // units/s
    float reachesUntil = 0;               // game time: the gun had somebody to shoot at not long before
    Tween slips;                          // into it
    Ref<Room> OstatnioWybnray;            // the one he left: not again before he has walked out
    Vector2 restsAt;                      // where he stands still, since
    float rested = 0;                     // s
    float nextEnemyVisibilityCheckTime = 0;
};
