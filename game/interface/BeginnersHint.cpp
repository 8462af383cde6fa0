/*
 * Shows a hint a limited number of times per saved game, and a limited one once per loaded ship.
 * TellABeginner first checks whether it may speak at all, then hands MagaerKomunikatow the text
 * with two callbacks: one says whether it is still of use, the other counts it. Nothing is counted
 * at the request itself.
 */
#include "game/interface/BeginnersHint.h"

#include <algorithm>
#include <limits>
#include <memory>
#include <set>
#include <utility>

#include "engine/language/Language.h"
#include "engine/time/Time.h"
#include "game/captain/lander/Statek.h"
#include "game/controls/ControlSystemManager.h"
#include "game/interface/ShortTexts.h"
#include "game/save/DataCr.h"
#include "game/ship/hub/MyShip_Manager.h"

// He looks at the whole ship, chooses a place for a room, or flies off: what the captain may do is of no use then.
static bool NobodyWalks() {
    using enum MyShip_Manager::StanInterfacu;
    if (!MyShip_Manager::instance) return false;
    const MyShip_Manager::StanInterfacu state = MyShip_Manager::instance->ObecnyStanInterfacu();
    return state == SterujStatkiem || state == WtrakcieBudowania || Statek::HoldsCaptain();
}

// What he has read since this ship was loaded, which each trip home does anew.
static std::set<std::string>& ReadSinceHome() {
    static Ref<MyShip_Manager> ship;
    static std::set<std::string> read;
    // Compared at each access, so a new ship empties the set without anybody having to reset it.
    if (ship != MyShip_Manager::instance) read.clear();
    ship = MyShip_Manager::instance;
    return read;
}

// Asking also marks the key as read: aboard, the first call gives true and the next one false.
// Without a ship the set isn't touched.
bool IsNewSinceHome(const std::string& key) { return !MyShip_Manager::instance || ReadSinceHome().insert(key).second; }

bool TellABeginner(const std::string& key, const std::string& term, int most, float seconds, std::function<bool()> holds) {
    // Has to be noted before the lambda below moves holds away, since the choice at the end still
    // needs it.
    const bool here = static_cast<bool>(holds);
    if (!DataCr::instance || !MagaerKomunikatow::instance || MagaerKomunikatow::instance->HasWaiting(here) || NobodyWalks()) return false;
    const int told = std::max(DataCr::instance->LoadInt(key), 0);
    const bool lesson = most < std::numeric_limits<int>::max();
    if (told >= most || (lesson && MyShip_Manager::instance && ReadSinceHome().contains(key))) return false;
    constexpr float Soon = 3;   // s
    // Both callbacks share this deadline. Asked at 10 s, the text must come by 13; shown at 12 for
    // 5 s, it is good until 20, so it doesn't expire while he reads it.
    const auto latest = std::make_shared<double>(Time::NowExact() + Soon);
    const auto useful = [holds = std::move(holds), latest] { return !NobodyWalks() && (holds ? holds() : Time::NowExact() < *latest); };
    const auto count = [key, told, seconds, latest] {
        DataCr::instance->SaveInt(key, told + 1);
        IsNewSinceHome(key);
        *latest = Time::NowExact() + seconds + Soon;
    };
    if (here) MagaerKomunikatow::instance->TellHere(Language::Text(term), seconds, useful, count);
    else MagaerKomunikatow::instance->WyswietlKomunikat(Language::Text(term), seconds, useful, count);
    return true;
}

std::string ForControls(const std::string& term) {
    using Controls = ControlSystemManager;
    const ControlType type = Controls::Instance ? Controls::Instance->ActiveControlType : Controls::GetDefaultControlType();
    return Controls::UsesKeyboardMouse(type) ? term : term + (Controls::UsesPhysicalJoystick(type) ? "/Gamepad" : "/Phone");
}
