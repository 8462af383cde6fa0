#include <algorithm>
#include <cmath>

#include "engine/render/Camera.h"
#include "engine/render/Sprite.h"
#include "engine/ui/Control.h"
#include "engine/ui/Picture.h"
#include "game/captain/carrying/ToCoNiose.h"
#include "game/common/MyFunction.h"
#include "game/items/store/MyResources.h"
#include "game/items/store/SO_StoreItem.h"
#include "game/items/windows/UI_Planety.h"
#include "game/places/landing/EnterExitFromPlanet.h"
#include "game/places/landing/MojaPlaneta.h"
#include "game/planet/building/BuildPlanetManager.h"
#include "game/planet/building/BuildSites.h"
#include "game/planet/building/FirmGround.h"
#include "game/planet/building/MyPlaceManager.h"
#include "game/planet/garden/ChceWodyWzywacz.h"
#include "game/planet/garden/Grzadka.h"
#include "game/planet/garden/WlasciwosciRosliny.h"
#include "game/planet/terrain/SpamPozNaPlanecie.h"
#include "game/save/Dane_Miejsca_Manager.h"
#include "game/save/OB_ObiektyZespamowane.h"
#include "game/ship/stores/ZasobyNaStatku.h"
#include "tests/game/players/KeenHands.h"
#include "tests/support/Way.h"

// On his own planet he looks about: he pays for what is asked for, buys a garden bed, sows it, waters it, buys what he has
// saved for, and leaves.

static bool HasSeeds() {
    return std::ranges::any_of(Assets::Find<Bili_Roslin>("Garden/Plants")->AllPlants, [](const Ref<WlasciwosciRosliny>& plant) { return ZasobyNaStatku::instance->CzyMamToWZasobach(plant->JakiegoNasionkaPotrzebuje, 1); });
}

static bool Stands(const std::string& building) { return Dane_Miejsca_Manager::instance->OB_ObiektyZaspamowanyScrOBj->IleTakichJest(building) > 0; }

// One of each, if he can pay for it.
static std::string NextBuilding() {
    for (const char* one : {"GrzadkaOgrodu", "Fireworks", "NeonSign", "Carousel", "Gardener", "Statue"}) {
        const bool useful = one != std::string("GrzadkaOgrodu") || HasSeeds();
        if (useful && !Stands(one) && Assets::Find<SO_StoreItem>("Planets/Shop/" + std::string(one))->priceData.CheckIfICanBuy()) return one;
    }
    return "";
}

void KeenHands::AtHome() {
    flights = 0;
    if (BuildPlanetManager::instance->myPlacmentState->Placing()) return SetUp();
    constexpr float Patience = 12;   // s for each thing; then he looks at the next one
    const std::vector<Ref<Grzadka>> beds = FindAll<Grzadka>();
    for (const Ref<Grzadka>& bed : beds) {
        if (bed->Stan() != Grzadka::JakiStan::CzekamNaZasianie || !HasSeeds() || tried[bed->object] > Patience) continue;
        tried[bed->object] += ThinksEvery;
        return Want("sow", bed->object);
    }
    for (const Ref<ChceWodyWzywacz>& thirsty : FindAll<ChceWodyWzywacz>()) {
        if (thirsty->IleWodyPotrzebuje < 1 || !ZasobyNaStatku::instance->CzyMamToWZasobach(Zasoby::Water, 1) || tried[thirsty->object] > Patience) continue;
        tried[thirsty->object] += ThinksEvery;
        return Want("water the garden", thirsty->object);
    }
    const MyResources& purse = *MojeZasoby::instance->myResources;
    if (looks < 3 && !noRoom && !NextBuilding().empty()) {
        wish = "look into the shop";
        if (sincePress < 2) return;
        ++looks;
        return PressOnce(Key::G);
    }
    for (const Ref<PlusIc_PriceProgress>& site : FindAll<PlusIc_PriceProgress>()) {
        const std::vector<Zasoby::ItemType> missing = site->CzegoPotrzebuje();
        const bool pays = missing.empty() || std::ranges::any_of(missing, [&](Zasoby::ItemType type) { return purse.CzyMamToWZasobach(type, 1); });
        constexpr float ForADearOne = 60;   // s: a coin takes 0.05
        if (!pays || tried[site->object] > ForADearOne) continue;
        tried[site->object] += ThinksEvery;
        return Want("pay for " + site->SO_Item->ItemName(), site->object);
    }
    constexpr float AtLeast = 25;   // s that he looks about: sites come one after the other
    if (here < AtLeast) return Want("look about", Captain()->Position().XY());
    const Ref<Object>& lander = MyFunction::Shared()->StatekPlayer;
    if (!lander || !lander->Active()) return Want("leave his planet", MojaPlaneta::instance->EnterExitFromPlanetSkr->object);
    Want("leave his planet", lander, {std::fmod(here, 12.0f) > 9 ? 6.0f : 0.0f, 0});   // who has come out of it steps aside first
}

// He sees where something stands already.
static bool IsTaken(Vector3 spot) {
    constexpr float Near = 1.5f;   // world units: half a cell
    return std::ranges::any_of(FindAll<FirmGround>(), [&](const Ref<FirmGround>& one) { return Distance(one->object->Position().XY(), spot.XY()) < Near; });
}

// He pulls what he has bought to free ground near him, and lets it stand there.
void KeenHands::SetUp() {
    BuildPlanetManager& builder = *BuildPlanetManager::instance;
    if (wish != "set it up") sinceProgress = 0;
    wish = "set it up";
    constexpr float Patience = 20;   // s
    const Key cancel = device.with == With::Finger ? Key::F : Key::Escape;
    noRoom |= sinceProgress > Patience;
    if (noRoom || (builder.FromShop() && Stands(building))) return PressOnce(cancel);   // one is enough
    if (builder.myPlacmentState->CanIPlaceStructure()) {
        if (sincePress > 1) PressOnce(Key::E);
        return;
    }
    const Vector3 at = builder.myPlacmentState->Pointer->Position();
    std::vector<Vector3> spots = *SpamPozNaPlanecie::instance->DostepnePozycje_NAD_Powierzchnia();
    std::erase_if(spots, IsTaken);
    noRoom = spots.empty();
    if (noRoom) return PressOnce(cancel);
    std::ranges::sort(spots, {}, [](Vector3 one) { return Distance(one, Captain()->Position()); });
    constexpr float ForEach = 1.5f;   // s; then he tries the next spot
    const Vector2 by = (spots[static_cast<size_t>(sinceProgress / ForEach) % spots.size()] - at).XY();
    // One thought puts the finger down, the next one pulls, the third one lifts it.
    pulls = (pulls + 1) % 3;
    firing = pulls > 0;
    if (device.with == With::Gamepad) return device.Fire(firing = true, {}, by / std::max(by.Length(), 5.0f));
    if (firing) device.Touch(true, Camera::Main()->WorldToScreen(pulls == 1 ? at : at + Vector3(by)).XY());
}

// In the shop there: its page, itself, and the button that builds it.
Ref<Object> KeenHands::ChooseBuilding() {
    const UI_Planety& shop = *UI_Planety::instance;
    building = noRoom ? "" : NextBuilding();
    if (building.empty()) return nullptr;
    const Ref<SO_StoreItem> wanted = Assets::Find<SO_StoreItem>("Planets/Shop/" + building);
    auto tile = [](const Ref<Sprite>& picture) {
        const std::vector<Ref<Btn_Ikonka>> all = FindAll<Btn_Ikonka>();
        auto found = std::ranges::find_if(all, [&](const Ref<Btn_Ikonka>& one) { return one->Ikonka->GetSprite() == picture; });
        return found == all.end() ? nullptr : *found;
    };
    for (const Ref<PodstronaSklepu>& page : shop.bibl_PodstronSklepu->PodstronySklepu) {
        if (std::ranges::count(page->StoreItems, wanted) == 0) continue;
        for (const Ref<Btn_Ikonka>& next : {tile(page->Ikonka), tile(wanted->Ikonka)}) {
            if (next && !next->Ramka->Active()) return next->object;
        }
        return shop.Btn->object;
    }
    return nullptr;
}
