#pragma once

#include <utility>

#include "engine/ai/behaviour/TreeTask.h"
#include "engine/render/SortingLayer.h"
#include "game/ship/hazards/RoomHazards.h"

class CharacterAnimationController;
class ObslugaZachowania;
class PathAgent;
class Room;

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
    virtual void OnFireBlocked() { OnCrewEnd(); }

    void GoTo(Vector2 ground);          // where his feet shall stand
    bool Arrived() const;               // or as near as one gets
    void StayAt(Vector2 place);         // the middle of his body, there at once: seats and beds aren't on the way
    void WalkTo(const Ref<Object>& thing);   // onto the floor below it
    float WayTo(const Ref<Object>& thing) const;   // how far he walks and climbs, world units
    void GoSomewhereIn(const Room& room, float fromTheWalls);   // where he is in nobody's way
    void GoSomewhereNear(const Room& room, float fromTheWalls); // in it, or in the nearest one that isn't full
    static std::vector<Ref<Room>> RoomsToStayIn();   // shafts and airlocks are ways
    bool IsOnHisWay() const;            // to where he was last told to go, or there, and nobody else is
    std::vector<Vector2> Others() const;   // where the feet of the others stand, and where they go
    bool CaptainWithin(float reach) const;
    Vector2 Feet() const;                  // where he stands
    bool Crowded(Vector2 ground, float body = 2.3f) const;   // who stands there stands in one of them, or in the captain
    static float FromLadders(Vector2 ground);   // world units to the nearest end of one on this floor; infinite: none
    float Aside() const;                // -1 to 1, another one for each of the crew, so that they don't all stand on one spot
    Vector2 Goal() const { return goal; }

    // Until EndPose: "Siedzi" and "Spi" take the whole body, on the layer of the hands he goes on standing. Seats and beds
    // have him drawn among the furniture.
    void ShowPose(const char* state);
    void ShowHands(const char* state);
    void ShowTool(const char* state);
    bool HandsRest() const;             // something else ended what they did
    void DrawAmongFurniture(int order);
    void EndPose();
    bool TimeToTick();                  // five times a second

    // Those that don't burn; all when every one does. `object` tells which object one is.
    template <class T, class Which>
    static std::vector<T> PreferSafe(const std::vector<T>& places, Which object) {
        std::vector<T> safe;
        for (const T& place : places) {
            if (!RoomHazards::IsTargetOnFire(object(place))) safe.push_back(place);
        }
        return safe.empty() ? places : safe;
    }
    template <class T>
    static std::vector<Ref<T>> PreferSafe(const std::vector<Ref<T>>& places) {
        return PreferSafe(places, [](const Ref<T>& place) { return Ref<Object>(place->object); });
    }

    // The nearest of these; none when there is none.
    template <class T, class Which>
    T Nearest(const std::vector<T>& places, Which object) const {
        T nearest;
        float best = Infinity;
        for (const T& place : PreferSafe(places, object)) {
            const float distance = Distance(object(place)->Position(), Position());
            if (distance >= best) continue;
            best = distance;
            nearest = place;
        }
        return nearest;
    }

    Ref<ObslugaZachowania> host;
    Ref<PathAgent> agent;
    Ref<CharacterAnimationController> figure;

private:
    bool BlockedByFire();
    float PlaceIn(const Room& room, float fromTheWalls, Vector2& ground) const;   // the best one; how far the next person stands from it
    void Send(Vector2 ground);
    bool WaitForFire();
    void StartWaiting();
    void StopWaiting();
    void RunToShelter();
    bool TryFindShelter(Vector2 from, Ref<RoomHazards>& room, Vector2& place) const;   // the nearest one he can get to

    Vector2 goal{Infinity, Infinity};           // of his feet; infinite: none yet
    Vector2 blockedAt, refuge;
    std::pair<SortingLayer, int> drawnBefore;   // the layer and order of his figure
    Ref<RoomHazards> shelter;
    bool waiting = false, posing = false, handsPosing = false, holdsTool = false, amongFurniture = false;
    float nextTick = 0, nextGoalRetry = 0, nextCry = 0;   // game time
};
