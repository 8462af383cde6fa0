#pragma once

#include <string>

#include "engine/animation/Tween.h"
#include "engine/object/Component.h"
#include "game/common/IUsun.h"

class AudioEvent_;
class ObiektZapisywalny;
class Pulki;
class SpriteRenderer;

// The shutter before a storage. It rolls up for a moment when something flies there, and for good as soon as the ship has
// the room that needs what lies behind it; then the captain can carry that, too.
class RoletaLockSkr : public Component, public IUsun {
public:
    bool Unlocked = false;                       // open for good; on in a template wins over the saved game
    std::string myExtrName;                      // tells shutters of one thing apart
    Ref<ObiektZapisywalny> obiektZapisywalny;    // none: the nearest above
    Ref<Pulki> pulka;
    Ref<SpriteRenderer> RoletaSpraite;           // its drawn height is how far it is down
    Ref<AudioEvent_> rolls;

    void isUnlocked(bool flag);
    void OpenRoleta(bool PoChwiliZamknij);       // and down again a moment later, if it isn't open for good
    void CloseRoleta();
    void UnlockFromShipRooms();
    void ScheduleRoomUnlockCheck();
    void SaveDane();
    void LoadDane();
    void UsunTenObiektGdyWPrieview() override;
    void UsunZmienneTegoObiektu() override;

    void OnEnable();
    void Start();
    void OnDisable();

private:
    std::string Key() const;
    void SetRoletTo(float height, float seconds);
    Routine CloseSoon();
    float closedHeight = 0;
    bool _isClosingScheduled = false;
    Tween _tween;
};
