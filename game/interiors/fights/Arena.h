#pragma once

#include <utility>
#include <vector>

#include "engine/animation/Tween.h"
#include "engine/object/Component.h"
#include "engine/object/Object.h"

class AudioEvent_;
class Doors;
class LiczikWrogowArena;
class MyFunction;
class Room;
class WorldText;
class WrogwieArena;
class ArenaWaveSpamer;

// A room that locks the captain in until he has beaten who comes. It fights once each time its object is switched on.
class ArenaManager : public Component {
public:
    Ref<Room> MojPokoik;                   // none: the one it lies in
    Ref<MyFunction> MyFunctionSkr;
    Ref<::ArenaWaveSpamer> ArenaWaveSpamer;
    bool AktywnaArena = false;             // the fight is on
    Ref<AudioEvent_> SoundArenaWin;
    static bool LocksHimIn() { return locked && locked->AktywnaArena; }
    static bool ShutsOut(Vector2 place);   // he is locked in elsewhere

    void WlaczDrzwiOtwarte();              // doors stand open
    void Zatrzasnij();                     // doors slam, the fight begins
    void ZakonczonoFale();                 // it is over

    void SprawdzajCzyPlayerJestWSrodkuPokoju();
    void SprCzyWJakisSposobPlayerNieWydostalSieZAreny();
    void OnEnable();
    void Update();
    void OnDisable();

private:
    static inline Ref<ArenaManager> locked;   // the last one that locked him in
    std::vector<Ref<Doors>> Ways() const;  // in and out, as far as there are any
    bool CaptainWithin(float part) const;  // of the room, around a point beside its middle
    void CallCrewIn() const;               // who is left behind the doors comes out beside him
    void BreakOff();                       // nobody wins: he leaves the place amid the fight
    void FrameRoom();
    void ReleaseView();
    Vector2 usuallySeen;                   // world units, when the room was framed
};

// Its enemies: portals show where they will stand, then they stand there.
class ArenaWaveSpamer : public Component {
public:
    Ref<::LiczikWrogowArena> LiczikWrogowArena;
    Ref<WrogwieArena> WrogwieArenaC;
    Ref<::ArenaManager> ArenaManager;
    Ref<Room> MojPokoik;
    Ref<MyFunction> MyFunctionSkr;
    Ref<Object> PortalPartikle;                              // template
    std::vector<Ref<Object>> PartikleZesp;                   // portals that are open
    std::vector<Ref<Object>> WrogowieZespamowani;            // who lives
    std::vector<std::pair<Ref<Object>, int>> FaleDoZessp;    // still to come
    Ref<AudioEvent_> NaStartTeleport, NaSpamowanieDzwiek;

    void RozpocznijSpamowanie();
    std::vector<Vector3> RandomPozOnBoundry(int ile) const;  // free cells of the room, away from the captain
    void SpamujFale();
    void CallOff();                                          // it is over: nobody else comes, and no sign counts who is left
    void ForgetWhoIsGone();                                  // who got out through a wall can't be beaten from inside; who hangs in a door comes back
    void FetchWhoIsNeverHit();                               // nobody hurt for long: they may stand where no shot reaches them, and come out where he sees them

    void OnEnable();
    void OnDisable();

private:
    void RozpocznijSpamowanieFali();
    void WrogZabity(Ref<Object> Wrog);
    void ClosePortals();
    void Count();
    bool AreTheLast() const;                                 // few are left, and nobody else comes
    void PointAtTheLast() const;                             // while they aren't in the picture
    int ileWszsytWrogow = 0;                                 // left in this fight
    int lifeLeft = 0, unhurt = 0;                            // of all who live; checks since it changed
    std::vector<Vector3> randomPositions;
};

// Shows how many are left, and jumps with each kill.
class LiczikWrogowArena : public Component {
public:
    Ref<WorldText> LicznikWrogow;
    Ref<Object> task;                      // says what for, as long as anybody is left
    void IleWrogowZostalo(int Ile);

private:
    Tween punch;
};
