/*
 * Fills the build shop from a library of pages and hands the chosen item to the planet's builder.
 * Start makes a button for each page, a click on one rebuilds the tiles of that kind, and a click
 * on a tile shows the item, its price and whether he can buy it. The item looked at last is kept
 * in a static that outlives the window. The second component offers the shop while the captain is
 * free, and withdraws the offer as soon as he isn't.
 */
#include "game/items/windows/UI_Planety.h"

#include <algorithm>

#include "engine/Engine.h"
#include "engine/animation/Tween.h"
#include "engine/input/Input.h"
#include "engine/language/Language.h"
#include "engine/object/Describe.h"
#include "engine/render/Sprite.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Control.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "engine/ui/RectTransform.h"
#include "game/common/MyFunction.h"
#include "game/flow/GameMenager.h"
#include "game/hud/buttons/DropButtonManager.h"
#include "game/interface/InGameUILoader.h"
#include "game/items/store/SO_StoreItem.h"
#include "game/planet/building/BuildPlanetManager.h"
#include "game/planet/building/MyPlaceManager.h"
#include "game/ship/windows/Spamer_Cen_zeStoreItem.h"

DESCRIBE(Btn_Ikonka, Ikonka, Ramka, Btn)
DESCRIBE(UI_Planety, MojaScenaLoader, bibl_PodstronSklepu, Btn_IkoKategori, Pref_IkoBtn, Kategorie, Kafelki, Tytul, Opis, Ikonka, Cena, Btn, BtnExit, BudujClick,
         ZamknijUIPlanet)
DESCRIBE(OfertaSklepuPlanety)

// What he looked at last, to go on there.
static Ref<SO_StoreItem> lastLookedAt;
// A static outlives the engine's state, so it lets go of the item when that is cleared.
static const EngineHook clear(Engine::Moment::ClearState, [] { lastLookedAt = nullptr; });

void UI_Planety::Open() {
    if (!Scenes::IsLoaded("UI_Planety")) Scenes::Load("Scenes/UI_Planety", LoadMode::OnTop);
}

void UI_Planety::Start() {
    standstill.Begin();
    if (!MojeZasoby::instance) return;   // a scene on its own: there is no game
    PodstronaSklepu* first = nullptr;
    for (const Ref<PodstronaSklepu>& page : bibl_PodstronSklepu->PodstronySklepu) {
        Ref<Btn_Ikonka> button = Copy(Btn_IkoKategori, Kategorie->object)->Get<Btn_Ikonka>();
        button->Ikonka->SetSprite(page->Ikonka);
        button->Btn->clicked.Add(Ref<Entity>(this), [this, kind = page->kategoria] { OnKategoriaClick(kind); });
        ZespamowaneKategorie[page->kategoria] = button;
        // The first page is only the fallback: if the third holds the last item, it takes over.
        // The library needs at least one page, since first is used below.
        if (!first || std::ranges::count(page->StoreItems, lastLookedAt) > 0) first = page.get();
    }
    // Choosing a kind looks at the front item of its page and so overwrites lastLookedAt. The copy
    // has to be taken before that.
    const Ref<SO_StoreItem> again = lastLookedAt;
    OnKategoriaClick(first->kategoria);
    if (again) OnKafelkaClick(again);
}

void UI_Planety::OnKategoriaClick(PodstronaSklepu::Kategorie kat) {
    for (const auto& [kind, button] : ZespamowaneKategorie) button->Ramka->SetActive(kind == kat);
    // The tiles are destroyed while the map still knows them; clearing it first would leave them
    // standing in the window.
    for (const auto& [item, tile] : ZespamowaneIkonki) DestroyNow(tile->object);
    ZespamowaneIkonki.Clear();
    float delay = 0;
    for (const Ref<PodstronaSklepu>& page : bibl_PodstronSklepu->PodstronySklepu) {
        if (page->kategoria != kat) continue;
        for (const Ref<SO_StoreItem>& item : page->StoreItems) {
            constexpr float Growing = 0.4f, OneByOne = 0.1f;   // s of real time
            Ref<Btn_Ikonka> tile = Copy(Pref_IkoBtn, Kafelki->object)->Get<Btn_Ikonka>();
            item->ShowIcon(tile->Ikonka);
            tile->Btn->clicked.Add(Ref<Entity>(this), [this, item] { OnKafelkaClick(item); });
            ZespamowaneIkonki[item] = tile;
            const Ref<Object> picture = tile->Ikonka->object->Parent();   // its slot can be clicked at once
            picture->SetLocalScale(0.01f);
            Tweens::Scale(picture, 1, Growing).SetEase(Ease::OutBack).SetDelay(delay).SetRealTime();
            // The tile at index 3 starts after 0.3 s and has its full size at 0.7 s.
            delay += OneByOne;
        }
        if (!page->StoreItems.empty()) OnKafelkaClick(page->StoreItems.front());
    }
}

void UI_Planety::OnKafelkaClick(Ref<SO_StoreItem> item) {
    Wybrany = lastLookedAt = item;
    for (const auto& [other, tile] : ZespamowaneIkonki) tile->Ramka->SetActive(other == item);
    Tytul->SetText(Language::Text("_" + item->ItemName() + "_Tytul"));
    Opis->SetText(Language::Text("_" + item->ItemName() + "_Opis"));
    item->ShowIcon(Ikonka);
    // The list belongs to the item and outlasts this look. Without clearing, each click would
    // append the same kinds again.
    item->ToCoMam.clear();
    for (const ZasobyInfo& price : item->priceData.ItemsList) {
        item->ToCoMam.emplace_back(price.Type, MojeZasoby::instance->myResources->GetItemsAmmount(price.Type));
    }
    Cena->SpamCene(item);
    Btn->object->SetActive(item->priceData.CheckIfICanBuy());
}

void UI_Planety::BudujClick() {
    // The button shows what was true at the last look; what he owns may have changed since.
    if (!Wybrany->priceData.CheckIfICanBuy() || !BuildPlanetManager::instance) return;
    ZamknijUIPlanet();
    BuildPlanetManager::instance->WlaczBudowanieObiektu(Wybrany, true, false, true, std::nullopt);
}

void UI_Planety::ZamknijUIPlanet() {
    // OnDestroy ends it too, for a window that goes in some other way, so End has to bear a second
    // call.
    standstill.End();
    MojaScenaLoader->UnloadUI();
}

void UI_Planety::Update() {
    if (Input::WentDown(Key::Escape) && MojaScenaLoader->CzyScenaJestNajwyzsza()) ZamknijUIPlanet();
}

// --- Its offer

void OfertaSklepuPlanety::Update() {
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    const Ref<BuildPlanetManager>& builder = BuildPlanetManager::instance;
    const bool builds = builder && (builder->myPlacmentState->Placing() || BuildPlanetManager::TakesCancelKey());   // a gamepad's B is both
    const bool free = captain && captain->Active() && builder && !builds && !GameMenager::instance->IsPlayerInputStopped();
    if (!free) return Withdraw();
    // Without a manager the flag stays down, and the next frame tries again.
    if (offered || !DropButtonManager::instance) return;
    constexpr int BehindAllOthers = 50;
    offered = true;
    DropButtonManager::instance->RequestAction(this, "BuildHere", &UI_Planety::Open, BehindAllOthers);
}

void OfertaSklepuPlanety::OnDisable() { Withdraw(); }

void OfertaSklepuPlanety::Withdraw() {
    // The flag falls even if the manager is gone. Update may call this in every frame, yet one
    // request gets one release.
    if (std::exchange(offered, false) && DropButtonManager::instance) DropButtonManager::instance->ReleaseAction(this);
}
