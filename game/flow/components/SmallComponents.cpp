#include "game/flow/components/SmallComponents.h"

#include <algorithm>

#include "engine/object/Describe.h"
#include "game/save/MyFunction.h"

DESCRIBE(AddTuTurnOffWhenOffScreen, MyFunctionSkr, ObiektDoSprawdzenia)

void AddTuTurnOffWhenOffScreen::OnEnable() {
    auto& list = MyFunctionSkr->ObjToTurnOffWhenOffScreen;
    if (std::find(list.begin(), list.end(), Ref<AddTuTurnOffWhenOffScreen>(this)) == list.end()) list.emplace_back(this);
}

void AddTuTurnOffWhenOffScreen::OnDisable() { std::erase(MyFunctionSkr->ObjToTurnOffWhenOffScreen, Ref<AddTuTurnOffWhenOffScreen>(this)); }
