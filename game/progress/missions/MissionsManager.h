#pragma once

#include <memory>
#include <vector>

#include "engine/object/AuthoredEvent.h"
#include "engine/object/Component.h"
#include "game/progress/missions/MisionType.h"

class DestroyTheShip;
class HuntDownTheBugsMision;
class KillAllEnemy;
class Mission;
class MyFunction;
class ObronaStatku;
class RescueMission;
class Tu_Gadzety;
class Tu_Jadalnia;
class Tu_LecPoZasobyDoNaprStatku;
class Tu_UpgradeStatku;
class Tut_NaPlaneciePierwszRaz;
class Tut_NaprawStatek;
class Tut_TeemUI;
class UI_Mision_Menager;
class WydobadzCaleZloto;

// The missions that run now. A place starts them, a new place or the end of a trip clears them.
class MissionsManager : public Component {
public:
    using MisionType = ::MisionType;

    static inline Ref<MissionsManager> instance;

    Ref<MyFunction> myFunction;
    std::unique_ptr<::RescueMission> RescueMission;
    std::unique_ptr<::KillAllEnemy> KillAllEnemy;
    std::unique_ptr<::DestroyTheShip> DestroyTheShip;
    std::unique_ptr<::HuntDownTheBugsMision> HuntDownTheBugsMision;
    std::unique_ptr<::WydobadzCaleZloto> WydobadzCaleZloto;
    std::unique_ptr<::ObronaStatku> ObronaStatku;
    std::unique_ptr<Tu_LecPoZasobyDoNaprStatku> Tu_LecPoZasobyDoNaprStatku_;   // the opening
    std::unique_ptr<Tut_NaPlaneciePierwszRaz> Tut_NaPlaneciePierwszRaz_;       // the first landing
    std::unique_ptr<Tut_NaprawStatek> Tut_NaprawStatek_;                       // how to repair rooms,
    std::unique_ptr<Tu_UpgradeStatku> Tu_UpgradeStatku_;                       // to improve a gun,
    std::unique_ptr<Tut_TeemUI> Tut_TeemUI_;                                   // to improve the crew
    std::unique_ptr<Tu_Jadalnia> Tu_Jadalnia_;                                 // the first kitchen,
    std::unique_ptr<Tu_Gadzety> Tu_Gadzety_;                                   // the first gadget workshop
    std::vector<Ref<Mission>> MissionsToComplete;   // those that run, in the order in which they were started
    Ref<UI_Mision_Menager> UIMisionMenager;         // their windows
    AuthoredEvent<> MisjeWykonaneEvent;             // all are done

    void UruchomMisje(MisionType misionType);
    void AddMisionToComplete(Ref<Mission> mission);   // starts it
    bool CzyTakaMisjaJestDodana(const Ref<Mission>& mission) const;
    bool CzyTakaMisjaJestWTrakcie(MisionType misionType) const;   // tutorials count as RescueMission

    // --- The end of one. The last one tells Actions::WszystkieMisjeWykonane.
    void MisjaWykonana(Ref<Mission> mission);                // done; Actions::MisjaWykonana tells of it
    void CancelWybranaMisja(Ref<Mission> mission);           // it gives up
    void CancelMissionWithoutCompletion(Ref<Mission> mission);   // taken off from outside; nobody hears of it
    void EndMissions();

    // --- The end of all; nobody hears of it
    void CancelAllMisions();
    void NowyLewelRozpoczety();
    void ResetWhenGameOver() { NowyLewelRozpoczety(); }

    MissionsManager();
    ~MissionsManager() override;
    void OnCreate() { instance = this; }
    void OnEnable();
    void OnDisable();

private:
    Mission& Kind(MisionType misionType) const;
    bool TakeOff(const Ref<Mission>& mission);   // true: it was on the list
};
