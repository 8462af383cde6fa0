/*
 * Runs a chain of building sites that are paid for one unit at a time. While the captain stands on
 * a site, Interakcja moves units out of his purse; each counts as paid when it is sent, and its
 * arrival redraws the icons and the bar and starts the building once nothing is missing. When that
 * building is placed, NowaBudowalaPostawiona tells ManagerRozbudowy, which saves the site as
 * built, looks for ground again and shows the next one. Amounts and built flags are kept in the
 * planet's record under the site's object name, so these names must differ and stay the same.
 */
#include "game/planet/building/BuildSites.h"

#include <algorithm>
#include <cmath>

#include "engine/animation/Tween.h"
#include "engine/data/Log.h"
#include "engine/object/Describe.h"
#include "engine/physics/Body.h"
#include "engine/physics/Physics.h"
#include "engine/render/Sprite.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/ui/TermLabel.h"
#include "engine/ui/WorldText.h"
#include "game/captain/CzyWylaczycGrawitacje.h"
#include "game/common/Actions.h"
#include "game/common/AudioEvent_.h"
#include "game/common/goods/Bibl_AllZasoby.h"
#include "game/common/MyFunction.h"
#include "game/common/OnLayer.h"
#include "game/flow/GameMenager.h"
#include "game/interaction/Boards.h"
#include "game/items/loot/ZasobyEmiter.h"
#include "game/items/store/SO_StoreItem.h"
#include "game/places/landing/MojaPlaneta.h"
#include "game/planet/SO_SetPlanety.h"
#include "game/planet/building/BuildPlanetManager.h"
#include "game/planet/building/MyPlaceManager.h"
#include "game/planet/building/PreviewSystem.h"
#include "game/planet/building/SO_BazaPrefabow.h"
#include "game/planet/grid/GridManager.h"
#include "game/planet/terrain/SpamPozNaPlanecie.h"
#include "game/planet/visit/Place_Manager.h"
#include "game/save/Dane_Miejsca_Manager.h"
#include "game/save/OB_ObiektyZespamowane.h"
#include "game/scenery/SpriteGridArranger.h"

DESCRIBE(Iko_Up, Text, IkonkaSprite)
DESCRIBE(PlusIc_PriceProgress, SO_Item, NiePozwalajNaprzesuwanie, Prefab_Ico_Up, GridSprite, PreloaderTlo, What, Title, Buduj, BudujKrok2, Prev, SkasujPrev)
DESCRIBE(Interakcja, myFunction, SprawdzajCzyMamCos)
DESCRIBE(ManagerRozbudowy, Begin, KameraBackToPlayer)

static Dane_Miejsca_Manager& Record() { return *Dane_Miejsca_Manager::instance; }

// --- A site

void PlusIc_PriceProgress::OnCreate() {
    // Both lists start as copies of the price, so the same index means the same resource in each;
    // the loops below rely on that.
    ZasobyKtoreMuszeZebrac = ZasobyKtoreZebralem = SO_Item->priceData.ItemsList;
    for (ZasobyInfo& got : ZasobyKtoreZebralem) got.ilosc = Record().LoadInt(object->name + Zasoby::NameOf(got.Type));
    GridSprite->sprites.clear();
    for (const ZasobyInfo& price : ZasobyKtoreMuszeZebrac) {
        Ref<Iko_Up> icon = Copy(Prefab_Ico_Up, GridSprite->object)->Get<Iko_Up>();
        if (price.Type != Zasoby::Coins) icon->IkonkaSprite->sprite = MojeZasoby::instance->myResources->biblAllZasoby->GetCurrencyIcon(price.Type);
        GridSprite->sprites.push_back(icon->IkonkaSprite);
        ZespIkoUps[price.Type] = icon;
    }
    UpdateIloscAndProgress();
    if (Title) Title->SetTerm("_" + SO_Item->ItemName() + "_Tytul");
    if (!What || !SO_Item->Ikonka) return;
    constexpr Vector2 Room(2.4f, 1.65f);   // world units, on its board
    const float size = std::min(Room.x / SO_Item->Ikonka->Size().x, Room.y / SO_Item->Ikonka->Size().y);
    What->sprite = SO_Item->Ikonka;
    What->object->SetLocalScale(size);
    What->object->SetLocalPosition(What->object->LocalPosition() - What->LocalBounds().center * size);   // many stand on their place
}

void PlusIc_PriceProgress::OnEnable() { Actions::BeforeSaveZmienne.Add(this, &PlusIc_PriceProgress::SaveData); }
void PlusIc_PriceProgress::OnDisable() { Actions::BeforeSaveZmienne.Remove(this, &PlusIc_PriceProgress::SaveData); }

void PlusIc_PriceProgress::SaveData() {
    for (const ZasobyInfo& got : ZasobyKtoreZebralem) Record().SaveInt(object->name + Zasoby::NameOf(got.Type), got.ilosc);
}

// Counts units as they are sent, not as they land, so that CzegoPotrzebuje doesn't ask for them
// twice and a save in mid-flight includes them. A resource outside the price is ignored.
void PlusIc_PriceProgress::WysylamZasoby(int ilosc, Zasoby::ItemType typ) {
    auto got = std::ranges::find(ZasobyKtoreZebralem, typ, &ZasobyInfo::Type);
    if (got != ZasobyKtoreZebralem.end()) got->ilosc += ilosc;
}

// The units were counted when sent, so this only redraws and checks. With 8 of 10 landed and 2 in
// flight, the first to land already finds nothing missing and calls Buduj; the second calls it
// again, which Zbudowany stops.
void PlusIc_PriceProgress::TakeZasoby(int, Zasoby::ItemType, ::SposobPrzenoszenia) {
    UpdateIloscAndProgress();
    if (CzyMamJuzWszystko()) Buduj();
}

std::vector<Zasoby::ItemType> PlusIc_PriceProgress::CzegoPotrzebuje() const {
    std::vector<Zasoby::ItemType> missing;
    for (size_t i = 0; i < ZasobyKtoreMuszeZebrac.size(); ++i) {
        if (ZasobyKtoreZebralem[i].ilosc < ZasobyKtoreMuszeZebrac[i].ilosc) missing.push_back(ZasobyKtoreMuszeZebrac[i].Type);
    }
    return missing;
}

// Units of all resources weigh the same: with 30 and 10 wanted, 30 and 0 paid give 0.75. An empty
// price counts as paid in full, which also avoids dividing by zero.
float PlusIc_PriceProgress::CalculateCollectedPercentage() const {
    int price = 0, got = 0;
    for (size_t i = 0; i < ZasobyKtoreMuszeZebrac.size(); ++i) {
        price += ZasobyKtoreMuszeZebrac[i].ilosc;
        got += ZasobyKtoreZebralem[i].ilosc;
    }
    return price > 0 ? std::clamp(static_cast<float>(got) / static_cast<float>(price), 0.0f, 1.0f) : 1;
}

void PlusIc_PriceProgress::UpdateIloscAndProgress() {
    constexpr float FullBar = 2;   // world units
    for (size_t i = 0; i < ZasobyKtoreMuszeZebrac.size(); ++i) {
        const int missing = ZasobyKtoreMuszeZebrac[i].ilosc - ZasobyKtoreZebralem[i].ilosc;
        Iko_Up& icon = *ZespIkoUps[ZasobyKtoreMuszeZebrac[i].Type];
        icon.object->SetActive(missing >= 1);
        icon.Text->SetText(std::to_string(missing));
    }
    GridSprite->ArrangeSprites();
    // Half paid gives a width of 1 and an x of -0.5, so the left edge of a centred bar stays at -1
    // while the right one moves. The width stops at 0.01 rather than reaching zero.
    PreloaderTlo->size.x = std::max(0.01f, FullBar * CalculateCollectedPercentage());
    PreloaderTlo->object->SetLocalPosition({(PreloaderTlo->size.x - FullBar) / 2, 0, 0});   // it fills from the left
}

// The flag goes up before the routine starts, so repeated calls start only one. It isn't saved
// with the amounts; after a reload, a site that was paid in full is built when the captain steps
// on it.
void PlusIc_PriceProgress::Buduj() {
    if (!std::exchange(Zbudowany, true)) StartRoutine(BudujE());
}

Routine PlusIc_PriceProgress::BudujE() {
    MyFunction& board = *MyFunction::Shared();
    const MyPlaceManager& placing = *BuildPlanetManager::instance->myPlacmentState;
    // The half second of zooming leaves time to begin another placement, so the check is repeated
    // after it and, if need be, the wait and the zoom too.
    do {
        while (placing.Placing()) co_await NextFrame();   // what he has just bought comes first
        board.ZoomToTarget(object, 8, 0.5f);
        co_await Seconds(0.5f);
    } while (placing.Placing());
    BuildPlanetManager::instance->WlaczBudowanieObiektu(SO_Item, false, NiePozwalajNaprzesuwanie, false, object->Position());
    if (board.PurchaseSound) MyFunction::PlayAudio2dZOpoznieniem(board.PurchaseSound, 0.5f, 1, 1);
    object->SetActive(false);
}

void PlusIc_PriceProgress::BudujKrok2() {
    MyFunction::Shared()->KameraBackToPlayer(0.1f);
    GameMenager::instance->StartSterowanieZajaca();
}

void PlusIc_PriceProgress::Prev() {
    SkasujPrev();
    const Ref<Object> building = BuildPlanetManager::instance->myPlacmentState->So_BazaPrefabow->GetPrefab(SO_Item->ItemName());
    if (!building) return;
    ZespPrev = MyPreviewSystem::Look(building, object);
    ZespPrev->SetPosition(object->Position());
    ZespPrev->SetActive(true);
}

void PlusIc_PriceProgress::SkasujPrev() {
    if (ZespPrev) DestroyNow(std::exchange(ZespPrev, nullptr));
}

// --- Who stands there

bool Interakcja::CanInteract(float) {
    const PlusIc_PriceProgress& site = *object->Get<PlusIc_PriceProgress>();
    const Ref<MojeZasoby>& purse = MojeZasoby::instance;
    const std::vector<Zasoby::ItemType> needed = site.CzegoPotrzebuje();
    if (site.Zbudowany || !purse || UsedByStaying::CaptainRuns()) return false;
    // A site with nothing missing still accepts him, since standing on it is what starts a
    // building that was paid for but not begun.
    return needed.empty() || std::ranges::any_of(needed, [&](Zasoby::ItemType type) { return purse->myResources->CzyMamToWZasobach(type, 1); });
}

// Anyone with the gravity switch is held still here, but only myFunction->Player pays. The call
// repeats every 0.05 s with one unit each, so 100 units take about 5 s.
void Interakcja::OnFocused(Ref<Object> ObiektPlayer) {
    Log::Message("OnFocused_____");
    CzyWlaczycGrawitacjePlayera = ObiektPlayer->Get<CzyWylaczycGrawitacje>();
    if (CzyWlaczycGrawitacjePlayera) {
        CzyWlaczycGrawitacjePlayera->WylaczGrawitacje(true);
        if (Ref<Body> body = ObiektPlayer->Get<Body>()) body->SetVelocity({});
    }
    if (ObiektPlayer == myFunction->Player) CallLater("SprawdzajCzyMamCos", 0, 0.05f);
}

// Also runs from OnDisable, so a site that is hidden under the captain gives his gravity back.
// Clearing the reference keeps a second run from switching it again.
void Interakcja::OnUnfocused() {
    CancelCalls();
    if (CzyWlaczycGrawitacjePlayera) CzyWlaczycGrawitacjePlayera->WylaczGrawitacje(false);
    CzyWlaczycGrawitacjePlayera = nullptr;
}

// One call moves one unit, of the first missing resource that the purse holds; if he lacks the
// first in the price, the next gets its turn.
void Interakcja::SprawdzajCzyMamCos() {
    Ref<PlusIc_PriceProgress> site = object->Get<PlusIc_PriceProgress>();
    const std::vector<Zasoby::ItemType> needed = site->CzegoPotrzebuje();
    if (needed.empty()) {
        site->Buduj();   // it was paid for at an earlier visit
        return CancelCalls();
    }
    MyResources& purse = *MojeZasoby::instance->myResources;
    auto has = std::ranges::find_if(needed, [&](Zasoby::ItemType type) { return purse.CzyMamToWZasobach(type, 1); });
    if (has == needed.end()) {
        if (myFunction->ErrorSound) myFunction->ErrorSound->Play(1, 1);
        return CancelCalls();
    }
    purse.ZabierzZasoby(*has, 1);
    ZasobyEmiter::instance->SpamujZasony(myFunction->Player->Position(), *has, object, SposobPrzenoszenia::Niewidoczny, 1, 0.1f, true, {0, 1}, {}, {}, true);   // the site counts it from now on
}

// --- One after the other

void ManagerRozbudowy::OnCreate() {
    // The order of the children is the order of building. Children that aren't sites are hidden
    // too.
    for (Object* child : object->Children()) {
        if (Ref<PlusIc_PriceProgress> site = child->Get<PlusIc_PriceProgress>()) IkoPlusButtony.push_back(site);
        child->SetActive(false);
    }
}

void ManagerRozbudowy::OnEnable() {
    Actions::NowaBudowalaPostawiona.Add(this, &ManagerRozbudowy::NowaBudowalaPostawiona);
    CallLater("Begin", 0.5f);
}

void ManagerRozbudowy::OnDisable() {
    Actions::NowaBudowalaPostawiona.Remove(this, &ManagerRozbudowy::NowaBudowalaPostawiona);
    CancelCalls();
}

// What stands there, in world units of a detour that he would rather make: wild plants may grow behind a building, nothing else.
static float Covered(Vector3 at, float wild, float setUp) {
    constexpr float Near = 2;   // world units
    const SO_SetPlanety& planet = *Place_Manager::instance->WybrSetPlanety;
    float most = 0;
    for (const Shared<ComposeObiekt>& thing : Record().OB_ObiektyZaspamowanyScrOBj->ComposeObiekty) {
        // The worst thing nearby decides, not the sum: a plant and a building close by give 180
        // with the values from FindGround, not 200.
        if (thing && Distance(thing->Position(), at) < Near) most = std::max(most, planet.GetSavedObjectPrefab(thing->PrefabName) ? wild : setUp);
    }
    return most;
}

static bool IsUnderground(Vector3 at) {
    constexpr float Sky = 120;   // world units
    return static_cast<bool>(Physics::Ray(at.XY(), {0, 1}, Sky, ContactFilter(OnLayer::Walls, false)));
}

// High up, near where it was authored; where a lander has room, unless that is much further away, and as good as never in a cave or
// on what he set up. Rugged planets have few such places, or none.
void ManagerRozbudowy::FindGround() {
    constexpr float Room = 3.2f;                              // world units to the next site
    constexpr float Wild = 20, Detour = 30, Farthest = 180;   // world units
    constexpr float Gate = 12;       // world units to each side that the first one leaves free: he would pay for what he falls onto
    // Without a MojaPlaneta, Infinity makes the gate test below false for every spot.
    const float arrival = MojaPlaneta::instance ? MojaPlaneta::instance->PlayerSpamPoz.x : Infinity;
    struct Spot {
        Vector3 at;
        float drawbacks;
    };
    const float cell = GridManager::instance->tileSize;
    const std::vector<Vector3> roomy = *SpamPozNaPlanecie::instance->PozycjeNaPowierzchniDlaStatku();   // a cell above the others
    const std::vector<Vector3> flat = *SpamPozNaPlanecie::instance->PozycjeNaPowierzchni();
    std::vector<Spot> spots;
    for (const Vector3 at : flat) {
        // The roomy spots lie one cell higher than the flat ones, so the spot is lifted by a cell
        // before comparing; half a cell is the tolerance.
        const bool tight = std::ranges::none_of(roomy, [&](Vector3 other) { return Distance(other, at + Vector3(0, cell)) < cell / 2; });
        // Less is better. A tight spot among wild plants at a height of 10 gets 30 + 20 - 20 = 30,
        // a free one at 5 gets -10, so the free one wins until it lies 40 units further away in x.
        spots.push_back({at, (tight ? Detour : 0) + Covered(at, Wild, Farthest) + (IsUnderground(at) ? Farthest : 0) - 2 * at.y});
    }
    for (const Ref<PlusIc_PriceProgress>& site : IkoPlusButtony) {
        if (Record().LoadBool(site->BuiltKey())) continue;   // it needs no place any more
        const float wanted = site->object->Position().x;
        const bool first = site == IkoPlusButtony.front();
        auto spot = std::ranges::min_element(spots, {}, [&](const Spot& one) {
            // Only the first site in the list shuns the arrival point. It costs 60 there, so the
            // site can still end up near it if the other spots are worse.
            const bool below = first && std::fabs(one.at.x - arrival) < Gate;   // where he arrives
            return std::fabs(one.at.x - wanted) + one.drawbacks + (below ? 2 * Detour : 0);
        });
        if (spot == spots.end()) break;
        // A copy, since erase_if moves the elements that spot points into. Dropping the neighbours
        // keeps later sites at least 3.2 away from this one.
        const Vector3 taken = spot->at;
        site->object->SetPosition(taken);
        std::erase_if(spots, [taken](const Spot& one) { return Distance(one.at, taken) < Room; });
    }
}

void ManagerRozbudowy::Begin() {
    FindGround();
    ShowNext(false);
}

void ManagerRozbudowy::NowaBudowalaPostawiona(const std::string& name) {
    // The event also comes for buildings that have nothing to do with a site; it counts here only
    // if the current site has begun to build and the name is that of its item.
    if (!WybranyObiekt || !WybranyObiekt->Zbudowany || WybranyObiekt->SO_Item->ItemName() != name) return;
    if (BuildPlanetManager::instance->FromShop()) return;   // another one of the same kind
    // Saved before the two calls below, because both pass over sites by this key.
    Record().SaveBool(WybranyObiekt->BuiltKey(), true);   // from now on it stands
    FindGround();                                         // he may have set up something else where the next one was meant to be
    ShowNext(true);
}

void ManagerRozbudowy::ShowNext(bool CzyPokazacKamera) {
    WybranyObiekt = nullptr;
    for (const Ref<PlusIc_PriceProgress>& site : IkoPlusButtony) {
        // True for one site at most, the first without a saved flag, as WybranyObiekt is set right
        // after. With the camera, that site stays hidden until PokazZOpoznieniem reveals it.
        const bool next = !WybranyObiekt && !Record().LoadBool(site->BuiltKey());
        if (next) WybranyObiekt = site;
        site->object->SetActive(next && !CzyPokazacKamera);
    }
    if (!CzyPokazacKamera) return;
    if (WybranyObiekt) StartRoutine(PokazZOpoznieniem(WybranyObiekt->object));
    else Tweens::Wait(2, [] {
        if (!BuildPlanetManager::instance->myPlacmentState->Placing()) GameMenager::instance->KameraNaZajaca();
    }).SetTarget(this);
}

void ManagerRozbudowy::KameraBackToPlayer() { MyFunction::Shared()->KameraBackToPlayer(0.1f); }

Routine ManagerRozbudowy::PokazZOpoznieniem(Ref<Object> site) {
    MyFunction& board = *MyFunction::Shared();
    const MyPlaceManager& placing = *BuildPlanetManager::instance->myPlacmentState;
    co_await Seconds(2);
    while (placing.Placing()) co_await NextFrame();   // the view is with what he sets up himself
    board.ZoomToTarget(site, 1, 0.8f);
    co_await Seconds(1);
    // Shown a second after the zoom begins, so that it pops up in view. With no placement to wait
    // for, he has control back after 2 + 1 + 1.4 = 4.4 s.
    site->SetActive(true);
    if (board.SoundWykrzyknik) board.SoundWykrzyknik->Play(4, 1);
    Tweens::PunchScale(site, {0.4f, 0.4f, 0.4f}, 1, 4);
    co_await Seconds(1.4f);
    if (placing.Placing()) co_return;   // he has begun meanwhile
    GameMenager::instance->KameraNaZajaca();
    GameMenager::instance->StartSterowanieZajaca();
}
