#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/time/Routine.h"
#include "engine/time/Time.h"
#include "game/progress/missions/Mission.h"
#include "game/save/SavedKeys.h"

// How the ship is looked after: repairing rooms, improving the gun, improving the crew. Each waits until nothing else goes on
// aboard, shows the board that leads to it, and points at one button after the other. It gives up as soon as something more
// important happens, and then comes again some other time.
class ShipTutorial : public Mission {
public:
    void StartMission(Ref<MissionsManager> missionsManager) override;
    void CancelMission() override;
    static bool HasBoard(const std::string& done);         // he was shown the board it leads to, however that lesson ended
    bool IsDue() const { return Time::Now() >= restsUntil; }

protected:
    ShipTutorial(const char* saved, const char* hint) : saved(saved), hint(hint) {}
    virtual Ref<Object> Board() const = 0;                 // which leads to it
    virtual Routine Pokoleji() = 0;                        // what he does then, step by step
    virtual bool Possible() const { return true; }         // as long as nothing is in its way
    virtual bool Begun() const { return false; }           // he has come there without being sent

    void PointAtButton(const Ref<Object>& button, Vector2 offset = {});   // with a hand, the only one
    void PointAtRoom(const Ref<Object>& room);
    void TakeHandAway();
    void TakeArrowAway();
    std::shared_ptr<bool> WhenClicked(const Ref<Object>& button) const;   // becomes true
    void Finish();                                         // he knows it now
    void FinishIfUsed();                                   // else he has only looked, and is told again later
    Ref<MissionsManager> missionsManagerSkr;

private:
    Routine Run();
    void GiveBoard();
    void LeadToBoard();
    Routine ShowBoard();
    Routine SprawdzjaCzyAnulowacMisje();
    const char* saved;
    const char* hint;                                      // leads to its board
    float restsUntil = 0;                                  // game time
    Ref<Object> hand, leadsTo;
    float usualReach = 0;                                  // of the board that the arrow points at
    RoutineHandle _korutynaMisji, _korutynaAnulowaniaMisji;
};

class Tut_NaprawStatek : public ShipTutorial {
public:
    static constexpr const char* Done = SavedKeys::RepairsTaught;
    Tut_NaprawStatek() : ShipTutorial(Done, "RoomsCanBeRepaired") {}

private:
    Ref<Object> Board() const override;
    Routine Pokoleji() override;
    bool Possible() const override;                        // a room can be repaired
};

class Tu_UpgradeStatku : public ShipTutorial {
public:
    static constexpr const char* Done = SavedKeys::GunsTaught;
    Tu_UpgradeStatku() : ShipTutorial(Done, "GunCanImprove") {}

private:
    Ref<Object> Board() const override;
    Routine Pokoleji() override;
};

class Tut_TeemUI : public ShipTutorial {
public:
    static constexpr const char* Done = SavedKeys::CrewTaught;
    Tut_TeemUI() : ShipTutorial(Done, "CrewCanImprove") {}

private:
    Ref<Object> Board() const override;
    Routine Pokoleji() override;
    bool Possible() const override;                        // he doesn't look at the whole ship
    bool Begun() const override;
};
