#pragma once

#include "engine/ai/behaviour/TreeTask.h"

class CharacterAnimationController;
class CrewWalk;
class ObslugaZachowania;
class RoomHazards;

// What a crew member does aboard, as a task of his tree. When the room that he is bound for burns, he drops everything,
// runs to the nearest room that doesn't, and calls out now and then. Every two seconds he looks whether he can begin anew.
// While the ship is attacked he has no eye for flames.
class FireAwareCrewAction : public TreeAction {
public:
    void OnAwake() override;
    void OnStart() final;
    TaskStatus OnUpdate() final;
    void OnEnd() final;

protected:
    virtual void OnCrewStart() {}
    virtual TaskStatus OnCrewUpdate() = 0;
    virtual void OnCrewEnd() {}         // gives back seat, bed and pose; may come twice

    void GoTo(Vector2 ground);          // where his feet shall stand
    void ShowPose(const char* state);   // "Siedzi", "Spi"; until EndPose
    void EndPose();
    bool TimeToTick();                  // five times a second

    // Those that don't burn; all when every one does.
    template <class T>
    static std::vector<Ref<T>> PreferSafe(const std::vector<Ref<T>>& places) {
        std::vector<Ref<T>> safe;
        for (const Ref<T>& place : places) {
            if (!Burns(place->object->Position().XY())) safe.push_back(place);
        }
        return safe.empty() ? places : safe;
    }

    Ref<ObslugaZachowania> host;
    Ref<CrewWalk> walk;
    Ref<CharacterAnimationController> figure;

private:
    static bool Burns(Vector2 ground);  // the room there
    bool WaitForFire();
    void Wait(bool on);
    void RunToShelter();

    Vector2 goal;
    Ref<RoomHazards> shelter;
    bool waiting = false, posing = false;
    float nextTick = 0, nextGoalRetry = 0, nextCry = 0;   // game time
};
