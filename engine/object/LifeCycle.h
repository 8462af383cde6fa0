#pragma once

#include <vector>

#include "engine/object/Object.h"

// How objects come alive, run and go: the engine's side of Object and Component.
struct LifeCycle {
    // The lists of those called in every step and frame.
    enum Phase { Steps, Updates, LateUpdates, PhaseCount };

    // Runs created, then enabled, for whatever below these objects has become active. Parents before children; the
    // order numbers of the component types come first.
    static void Activate(const std::vector<Object*>& tops);
    static void Deactivate(Object& top);
    static void EnableComponent(Component& component);
    static void DisableComponent(Component& component);

    static void RunStarts();
    static void Run(Phase phase);
    static void DestroyMarked();        // the end of the frame
    static void DestroyTree(Object& top);
    static void DestroyComponent(Component& component);

private:
    static void SetActiveBelow(Object& object, bool parentActive, std::vector<Object*>& changed);
    static void Create(Component& component);
    static void Join(Component& component);    // the lists its type asks for
    static void Leave(Component& component);
    static void Release();                     // memory that nothing needs any more
};

// Calls a handler and logs what it throws.
void CallGuarded(Component& component, Type::Handler handler, void* argument);
