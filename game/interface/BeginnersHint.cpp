#include "game/interface/BeginnersHint.h"

#include <algorithm>
#include <utility>

#include "engine/language/Language.h"
#include "game/controls/ControlSystemManager.h"
#include "game/interface/ShortTexts.h"
#include "game/save/DataCr.h"

bool TellABeginner(const std::string& key, const std::string& term, int most, float seconds, std::function<bool()> holds) {
    if (!DataCr::instance || !MagaerKomunikatow::instance || MagaerKomunikatow::instance->HasWaiting()) return false;
    const int told = std::max(DataCr::instance->LoadInt(key), 0);
    if (told >= most) return false;
    MagaerKomunikatow::instance->WyswietlKomunikat(Language::Text(term), seconds, std::move(holds), [key, told] { DataCr::instance->SaveInt(key, told + 1); });
    return true;
}

std::string ForControls(const std::string& term) {
    using Controls = ControlSystemManager;
    const ControlType type = Controls::Instance ? Controls::Instance->ActiveControlType : Controls::GetDefaultControlType();
    return Controls::UsesKeyboardMouse(type) ? term : term + (Controls::UsesPhysicalJoystick(type) ? "/Gamepad" : "/Phone");
}
