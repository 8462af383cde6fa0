/*
 * Starts the random selectors of a whole chain, or of one room, in a fixed order: plates, then the
 * other things. For a chain the selectors are gathered from the rooms and then the extra rooms,
 * and the shared index is set to 0 before the choice. A single room leaves that index as it
 * stands.
 */
#include "game/interiors/dressing/WlaczanieOzdobek.h"

#include <ranges>

#include "engine/data/Log.h"
#include "engine/object/Describe.h"
#include "game/common/MyFunction.h"
#include "game/interiors/Room.h"
#include "game/interiors/chain/DungeonCrator.h"
#include "game/interiors/dressing/ClearSpaceChecker.h"

DESCRIBE(WlaczanieOzdobek, enableFeature, MyFunctionSkr, DungeonCratorSkr, OnDungeonCreated)
DESCRIBE(WlacznikOzdobNaPokoju, WlaczOzdoby)

void WlaczanieOzdobek::Sort(const Selectors& all, Selectors& things, Selectors& plates) {
    for (const Ref<SafeAreaRandomSelector>& one : all) {
        if (one->object->tag != "Blacha") things.push_back(one);
    }
    // From A, plate 1, B, plate 2 come the things A, B and the plates 2, 1. Both lists are added
    // to, not replaced.
    for (const Ref<SafeAreaRandomSelector>& one : std::views::reverse(all)) {
        if (one->object->tag == "Blacha") plates.push_back(one);
    }
}

void WlaczanieOzdobek::Choose(const Selectors& selectors) {
    for (const Ref<SafeAreaRandomSelector>& one : selectors) {
        if (!one) Log::Error("AllSafeAreaRandomSelector[i] == null");
        else if (one->JakMaSieWlaczac == SafeAreaRandomSelector::JakWlaczaj::PoWygengrowaniuDungeona) one->CheckRandomChild();
    }
}

void WlaczanieOzdobek::OnDungeonCreated(std::vector<Ref<Room>>& rooms) {
    if (!enableFeature) return;
    Selectors all, things, plates;
    for (const auto* list : {&std::as_const(rooms), &std::as_const(DungeonCratorSkr->spawnedDodatkoweRoomy)}) {
        for (const Ref<Room>& room : *list) {
            for (const Ref<SafeAreaRandomSelector>& one : room->object->GetAllBelow<SafeAreaRandomSelector>(true)) all.push_back(one);
        }
    }
    Sort(all, things, plates);
    // Has to come before both choices; swapping them would change the order that a seed relies on.
    MyFunctionSkr->IndexSafeAreaRandomSelector = 0;
    Choose(plates);
    Choose(things);
}

bool WlaczanieOzdobek::ActivateForSeed(std::vector<Ref<Room>>& rooms, int seed) {
    if (!enableFeature || !MyFunctionSkr) return false;
    struct Kept {
        // Must stay the first member, since the two below are initialised from it. With seed 7 and
        // index 12, a call for seed 99 runs with 99 and index 0, and the destructor puts 7 and 12
        // back on the way out.
        MyFunction& board;
        int seed = board.SeedDungeona, index = board.IndexSafeAreaRandomSelector;
        ~Kept() {
            board.SeedDungeona = seed;
            board.IndexSafeAreaRandomSelector = index;
        }
    } kept{*MyFunctionSkr};
    MyFunctionSkr->SeedDungeona = seed;
    OnDungeonCreated(rooms);
    return true;
}

void WlacznikOzdobNaPokoju::WlaczOzdoby() {
    // Sort appends, so a second call would otherwise start the old selectors again.
    AllSafeAreaRandomSelector.clear();
    AllSafeAreaKtoreSaBlacha.clear();
    WlaczanieOzdobek::Sort(object->GetAllBelow<SafeAreaRandomSelector>(true), AllSafeAreaRandomSelector, AllSafeAreaKtoreSaBlacha);
    WlaczanieOzdobek::Choose(AllSafeAreaKtoreSaBlacha);
    WlaczanieOzdobek::Choose(AllSafeAreaRandomSelector);
}
