#pragma once

#include <string_view>

#include "engine/object/Ref.h"
#include "engine/time/Routine.h"

class Object;
class Type;
enum class Callback : uint8_t;

// In a component: `using Needs = Types<Body, Collider>;` brings these along.
template <class... T>
struct Types {};

// Behaviour of an object. Derived classes write the callbacks they need (engine/object/Callbacks.h) as plain public
// functions and are named once by DESCRIBE in their .cpp.
class Component : public Entity {
public:
    Object* object = nullptr;   // set before the first callback; never none

    ~Component() override;

    const Type& GetType() const { return *engineSide.type; }
    bool Enabled() const { return engineSide.enabled; }   // its own switch
    void SetEnabled(bool on);
    bool ActiveAndEnabled() const { return engineSide.live; }   // its own switch is on and its object is active in the hierarchy

    // Calls a described operation after `delay` seconds of game time, then every `period` seconds; 0 means once. Calls
    // survive switching off and end with the component.
    void CallLater(std::string_view operation, float delay, float period = 0);
    void CancelCalls(std::string_view operation);
    void CancelCalls();
    bool CallPending(std::string_view operation) const;
    bool CallPending() const;

    // Runs the routine at once up to its first wait. It ends when this component's object becomes inactive; on an
    // inactive object nothing starts.
    RoutineHandle StartRoutine(Routine routine);
    void StopRoutines();

    void Call(std::string_view operation);                 // by name, now; an unknown name is logged
    void Notify(Callback callback, void* argument = nullptr);   // if it has that callback; an exception is logged

    // For the engine's own components that must work on inactive objects and templates too: `object` has just been set,
    // the authored values follow.
    virtual void Attached() {}

private:
    friend class Object;
    friend class Type;
    friend struct LifeCycle;
    friend struct Copying;
    friend class ObjectFile;
    friend class Routines;
    friend class DelayedCalls;

    // One member, so that no name is taken from derived components.
    struct EngineSide {
        const Type* type = nullptr;
        int calls = 0;      // delayed calls pending
        int routines = 0;   // routines hosted
        int keepers = 0;    // routines whose code belongs to it: its memory stays until they are done
        int places[3] = {-1, -1, -1};   // in the lists of those called each step and frame
        bool enabled = true;
        bool created = false, live = false, started = false, waitsForStart = false, dying = false;
    } engineSide;
};
