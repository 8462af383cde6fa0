#pragma once

#include <string>

#include "engine/object/AuthoredEvent.h"
#include "engine/object/Component.h"

class FeedbackPlayer;
class Int_Var;
enum class MisionType : int;

// When the ship is attacked, and how an attack begins and ends. From the second area on the seconds run down while
// somebody is aboard; the next attack is stronger with every one that was won. One that sends nobody ends by itself.
class ManagerEventowyNaStatku : public Component {
public:
    static inline Ref<ManagerEventowyNaStatku> instance;

    int KtoryToAtak = 0;                    // so many were won; saved
    int KiedyPierwszyAtak = 120;            // s
    int CoIleAtakNaStatek = 240;            // s from one to the next
    Ref<Int_Var> CzasDoAtakuNaStatek;       // s left; below 0 while it waits for its moment; saved
    int ZonePierwszegoAtaku = 2;            // the area in which the first one comes soon:
    int OpoznieniePierwszegoAtakuWZone = 10;   // s at most
    bool JestAtakNaStatek = false;
    AuthoredEvent<> On_Tick;                // each second
    Ref<FeedbackPlayer> FedbackStartSpamowanieWrogow;   // an attack begins

    void AtakNaStatek();                    // now
    void KoniecAtakuNaStatek();             // won
    void AbortFailedAttack();               // nobody came
    void OpoznijAtakPoOdblokowaniuPrzycisku(int opoznienieSekundy);
    void PrzyspieszPierwszyAtakWDocelowejZone();
    static int WaveLevel(int level, int won);   // how strong the next one is
    static constexpr int Close = 6;         // s before it the radar calls everybody to the defence,
    bool IsNear() const;                    // and they stay there
    static bool ShipIsAttacked() { return instance && instance->JestAtakNaStatek; }   // false away from the ship; the hub's state AtakNaStatek lasts some seconds longer
    static bool IsNext();                   // whatever else there is to say waits until it is over

    void OnCreate() { instance = this; }
    void OnEnable();
    void Start();
    void OnDisable();
    void OnDestroy();

    void CoSekunda();
    void SterujLudkiemPoChwoli();           // the ship is the captain's again

private:
    bool IsDue() const;                     // and nothing is in its way
    void LoadDane();
    void WyslijDaneDoDataCR();
    void MisjaWykonana(MisionType missionType);
    Routine Watchdog();

    std::string achievementAttackId;
    RoutineHandle attackSpawnWatchdog;
};
