#pragma once

#include <string>

#include "engine/object/Ref.h"

class Object;
class OnEnablAddMagazineShelf;
class ToCoNiose;

// Leads newcomers to what the lander's tank lacks, by an arrow and by words, while they walk about aboard with nothing more urgent
// to do: to cans, to a boiler that cooks some, or with potatoes to one that could.
class FuelGuide {
public:
    static bool IsTaught();                                // he is a newcomer
    static std::string AsksToFill();                       // in words, with what the tank lacks
    static std::string TellsWhatToDo();                    // the next step to a full tank, for who stands there

    void Update(const Ref<Object>& lander, bool ready);    // each frame; ready: it lacks nothing
    const Ref<Object>& Goal() const { return goal; }       // where the arrow leads; none: nowhere

private:
    bool OthersComeFirst() const;
    bool Wonders() const;                                  // what the tank lacks: then he is told before anything else
    bool Fetches(const ToCoNiose& hands);
    Ref<Object> NextGoal(const ToCoNiose& hands, bool onHisWay) const;
    void Send(const Ref<Object>& place);
    void KeepForHim(const Ref<Object>& place);
    void AnswerAtTheTank(const Ref<Object>& lander, const Ref<ToCoNiose>& hands);
    void TellThatItCooks() const;
    void TellToFill(const Ref<ToCoNiose>& hands);
    void TellWhereItIs(const Ref<ToCoNiose>& hands);

    // Times are seconds of game time.
    float freeSince = 0;                                   // nothing else happens aboard

    Ref<Object> goal;
    float goalSince = 0, sentAt = -100;                    // sent by the arrow or by words
    float walkedAt = -100, besideGoalSince = 0;
    Ref<OnEnablAddMagazineShelf> kept;                     // the crew takes nothing there

    bool toldWhere = false, toldToFill = false, toldAtTank = false;
    float atTankSince = 0, wonderedAt = -100;              // he stands there with empty hands
};
