#pragma once

#include <string>

#include "engine/math/Vector.h"
#include "engine/object/Component.h"
#include "game/common/IUsun.h"

class Animator;
class CameraDrag;
class FeedbackPlayer;
class ShipRooms;
class Statek;

// The room where the lander stands. He boards it here and looks at the map; after a trip it flies in, its goods go to
// their shelves, and he climbs out.
class Hangar : public Component, public IUsun {
public:
    static inline Ref<Hangar> instance;          // of this ship; none away from it

    Ref<Statek> MojStatek;                       // the lander
    Ref<Animator> Anim;                          // moves it
    std::string AnimacjaWlotu, AnimacjaOdlotu;   // its states: flying in, flying off
    Ref<FeedbackPlayer> LadowanieFeedback;       // the legs come out
    Ref<ShipRooms> ShipRoomsSO;
    bool OczekujeOdrodzenia = false;             // a dead captain came home and waits to be revived at the lander
    bool BoardingBlockedUntilExit = false;       // he has just climbed out, or is busy there
    void BlockBoarding(bool untilHeSteers);      // or else until he has walked away
    float RingTime() const;                      // s
    bool RingShows() const;                      // he is about to board
    bool Wyladowal = false;                      // it stands here

    void WsiadlDoStatku();                       // the captain boards; a second later the map opens
    void SetPlayerInKokpit();                    // out of the lander, into the cockpit
    void LudekWysiadaZeStatku();                 // out of the lander, here
    void IdzDoKokpitu();                         // in the view of the ship: he walks there by himself
    void UnloadSoon();                           // what the lander still holds
    void ReleaseArrivalCamera();
    Routine HurryHome();   // a press shortens the arrival

    // --- The arrival. The animation calls these at its marks, `Ladowanie` last.
    void AnimacjaWlatywania();
    void AnimZmianaWarstwyStatku();              // it passes before the building
    void WlaczNogi();
    void WylaczNogi();
    void PrzedLadowaniem();                      // its goods fly out
    void Ladowanie();
    void AnimOdlot();                            // it leaves

    void UsunTenObiektGdyWPrieview() override;
    void UsunZmienneTegoObiektu() override {}

    // --- Called later
    void WlaczPoChwiliMape();
    void PobierzPaliwo();
    void EfektLeceDoNowejGalaktyki();
    void LandAtOnce();

    void OnEnable();
    void Start();
    void Update();
    void OnDisable();

private:
    void Park();
    void ShowBetween(const char* layer, int order);
    void ClimbOutAfterTheMap();
    Ref<CameraDrag> arrivalCamera;               // held at the hangar meanwhile
    bool steeringFrees = false;                  // ends the block; or else the way that he has gone
    float lookedElsewhere = -100;                // game time: at a window, a choice or news, or it lacked fuel
    Vector3 restPlace;                           // of the lander, within the room
    bool restKnown = false;
};
