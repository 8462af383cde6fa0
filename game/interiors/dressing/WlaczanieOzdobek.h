#pragma once

#include <vector>

#include "engine/object/Component.h"
#include "engine/object/Object.h"

class DungeonCrator;
class MyFunction;
class Room;
class SafeAreaRandomSelector;

// Lets the things of a chain of rooms be chosen, always in the same order, so that a seed always gives the same ones.
class WlaczanieOzdobek : public Component {
public:
    bool enableFeature = true;
    Ref<MyFunction> MyFunctionSkr;
    Ref<DungeonCrator> DungeonCratorSkr;                       // its extra rooms are dressed, too

    void OnDungeonCreated(std::vector<Ref<Room>>& ZespamowanePokoje);
    // Once more with another seed; the next ordinary choice is as if nothing had happened. False: it is switched off.
    bool ActivateForSeed(std::vector<Ref<Room>>& spawnedRooms, int seed);

    // What is tagged "Blacha" (plates) goes first and to the second list, the last one first.
    using Selectors = std::vector<Ref<SafeAreaRandomSelector>>;
    static void Sort(const Selectors& all, Selectors& things, Selectors& plates);
    static void Choose(const Selectors& selectors);            // those that wait for somebody to start them
};

// The same for a single room that was joined later.
class WlacznikOzdobNaPokoju : public Component {
public:
    WlaczanieOzdobek::Selectors AllSafeAreaRandomSelector, AllSafeAreaKtoreSaBlacha;
    void WlaczOzdoby();
};
