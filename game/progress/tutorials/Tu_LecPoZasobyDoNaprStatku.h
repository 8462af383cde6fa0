#pragma once

#include <cstddef>
#include <string>
#include <vector>

#include "engine/math/Vector.h"
#include "engine/time/Routine.h"
#include "game/progress/missions/Mission.h"
#include "game/save/SavedKeys.h"
#include "game/ship/layout/ShipRooms.h"

class BudowanieUI;
class CameraRig;
class CustomButton;
class IntroRoomBreakup;
class KomoraHibernacyjna;
class RoomInfo;
class Room_DestrManager;
class Statek;

// The opening of a new game. A row of sleepers, and the ship is torn apart around them; the captain wakes, fights, welds,
// builds and fills his lander, and has learnt all of it by doing. It is over as soon as he boards. Whoever closes the game
// before sees it from the beginning again.
//   Tu_LecPoZasobyDoNaprStatku.cpp        the film, up to the moment in which his eyes open
//   Tu_LecPoZasobyDoNaprStatkuSteps.cpp   what he does then, step by step
class Tu_LecPoZasobyDoNaprStatku : public Mission {
public:
    static constexpr const char* Done = SavedKeys::OpeningDone;   // saved: it lies behind the player

    void StartMission(Ref<MissionsManager> missionsManager) override;
    void CancelMission() override;

    void WsiadlDoStatku();                        // the captain boarded the lander
    bool CzyWszyscyWrogowieSaZaibicie() const;    // all pirates are beaten, or fell out of the world

private:
    // --- The film
    void PutSleepersIntoPods();
    void ShowFromAfar();
    void ShowScreen(bool on);                     // all that lies over the picture
    void SpawnWreckage();
    void SpawnPirates();
    Routine RozwLosowoStatek();                   // the row is torn apart
    void Losowo();                                // one more pod room
    Ref<RoomInfo> PickRoom() const;
    void PlayIntroImpact(bool finalImpact);
    Routine ShowAwakeningCloseup(Ref<KomoraHibernacyjna> pod, float lingers, float width = 0);   // s after whoever sleeps in it is out; world units that are seen at least
    void RestoreAwakeningZoom(float duration);
    const Ref<KomoraHibernacyjna>& CaptainsPod() const { return ListaKomor.at(1); }

    // --- The steps
    Routine OdpalajKolejno();
    Routine LearnToMove();
    Routine ShowControls();
    Routine Fight(Ref<Object> weapon);
    std::string FightWords(bool armed) const;     // the term that fits now
    Routine TellInTheFight(Ref<Object> weapon);
    Routine HoldHimAtTheShip();
    Routine TearOffHisChamber();
    Routine CleanUp();
    Routine Repair();
    Routine WakeTheOther();
    Routine MeetTheOther(Ref<KomoraHibernacyjna> pod);
    Routine Build(ShipRooms::RodzajCzesciStatku room);
    Routine FillTheLander();
    Routine BoardTheLander();
    std::ptrdiff_t Beaten() const;                // pirates
    void DropJunk();
    void SendWreckageAway();
    void PointAt(const Ref<Object>& target, bool enemy = false);
    void ForgetPointers();

    Ref<MissionsManager> missionsManagerSkr;
    Ref<Room_DestrManager> _roomDestrManager;     // of the battery room: what has to be welded
    bool CzyOdlecial = false;                     // he has boarded
    bool screenHidden = false;
    std::vector<Ref<Object>> SmieciZesp, ZespKosmici;   // junk, the four pirates
    Ref<Object> ZespKoniecStatkuDoIntro;          // the torn end of the ship
    std::vector<Ref<Object>> wreckage;            // what drifts beyond it
    std::vector<Ref<KomoraHibernacyjna>> ListaKomor;    // all pods. The captain lies in the second one, a member of the crew in the first
    std::vector<Ref<RoomInfo>> ListaKomorRoomHiber;     // their rooms, those that still hang together
    std::vector<Ref<Object>> pointedAt;           // with an arrow over them
    Ref<Object> hand;                             // on a button that has to be pressed

    RoutineHandle _coroutine, introDestruction, awakeningCloseup, showsControls, tellsInTheFight;
    Ref<IntroRoomBreakup> introBreakup;
    Ref<::CameraRig> awakeningCamera;             // while it is closer
    float awakeningOriginalHeight = 0;            // world units
    int introImpactCount = 0;
    float nextIntroImpactTime = 0, introShakeStartedAt = 0;   // game time, s
};
