/*
 * Ties an object's active state to whether others are in view, and keeps a list on MyFunction of
 * components whose objects depend on the view.
 */
#include "game/scenery/OffScreen.h"

#include <algorithm>

#include "engine/object/Describe.h"
#include "game/common/MyFunction.h"

DESCRIBE(WhenObjectsOffScreenTurnOff, MyFunctionSkr, ObjKtoreMajaBycWidoczne, OffestZaEkranem, ObjDoWylaczenia, Sprawdzaj)
DESCRIBE(AddTuTurnOffWhenOffScreen, MyFunctionSkr, ObiektDoSprawdzenia)

void WhenObjectsOffScreenTurnOff::Sprawdzaj() {
    bool seen = false;
    for (const Ref<Object>& one : ObjKtoreMajaBycWidoczne) {
        if (!one) continue;
        Vector2 at = MyFunctionSkr->PozWKamerze(one->Position());
        float margin = OffestZaEkranem;
        // One object in view is enough. A margin of 0.2 accepts -0.2 to 1.2 on both axes; if every
        // entry is empty, the target goes off.
        seen |= at.x > -margin && at.x < 1 + margin && at.y > -margin && at.y < 1 + margin;
    }
    ObjDoWylaczenia->SetActive(seen);
}

void AddTuTurnOffWhenOffScreen::OnEnable() {
    auto& list = MyFunctionSkr->ObjToTurnOffWhenOffScreen;
    // The search keeps a component from being listed twice.
    if (std::find(list.begin(), list.end(), Ref<AddTuTurnOffWhenOffScreen>(this)) == list.end()) list.emplace_back(this);
}

void AddTuTurnOffWhenOffScreen::OnDisable() { std::erase(MyFunctionSkr->ObjToTurnOffWhenOffScreen, Ref<AddTuTurnOffWhenOffScreen>(this)); }
