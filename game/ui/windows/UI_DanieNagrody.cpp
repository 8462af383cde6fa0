/*
 * Fills a loot box, hands its contents over and then plays the show of opening it. The two Generuj
 * functions choose kinds of rewards, and DajNagrodeZBoxa settles amounts and perks and gives
 * everything at once. What follows is display: Start drops the chest, OpenBoxBtn starts Reveal,
 * which creates the icons one by one, and CollectBtn closes the window and brings the counters up
 * to date. ListaNagrod links the two halves, so it has to be filled before the chest is opened.
 */
#include "game/ui/windows/UI_DanieNagrody.h"

#include <algorithm>
#include <utility>

#include "engine/animation/Feedback.h"
#include "engine/animation/Tween.h"
#include "engine/Engine.h"
#include "engine/input/Input.h"
#include "engine/language/Language.h"
#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/render/Camera.h"
#include "engine/render/Sprite.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/common/Actions.h"
#include "game/crew/mind/ObslugaZachowania.h"
#include "game/crew/roster/ZalogaManager.h"
#include "game/interface/IleTextAndIcon.h"
#include "game/interface/InGameUILoader.h"
#include "game/interface/Rows.h"
#include "game/items/perks/PerkCollectEffect.h"
#include "game/items/perks/PerkData.h"
#include "game/items/perks/Perks_Ikon.h"
#include "game/items/store/MyResources.h"
#include "game/save/DataCr.h"
#include "game/ship/stores/ZasobyNaStatku.h"

DESCRIBE(UI_DanieNagrody, inGameUILoader, chest, openChest, BtnOpenBox, BtnCollect, Kontener, NagrodaPrefab_IconAndText, PerPrefabIkonka, perkData, words, lands,
         shows, OpenBoxBtn, CollectBtn)

using Kind = UI_DanieNagrody::JakaNagroda;
using Rewards = std::vector<UI_DanieNagrody::NagrodaComp>;

// --- What is in a box ---------------------------------------------------------------------------------------------------

struct Pack {
    Kind kind;
    Zasoby::ItemType type;
    int amount;   // 0: as the list says
};
// An amount above 0 replaces the one in the reward list: the coin entry of the first box says 1
// and yields 100. Life shots and building tokens have 0 here and keep the list's amount.
static constexpr Pack Packs[] = {
    {Kind::SmallCoinPack, Zasoby::Coins, 100}, {Kind::SmallUraniumPack, Zasoby::Uranium, 25}, {Kind::SmallRudaPack, Zasoby::Ruda, 25}, {Kind::SmallFuelPack, Zasoby::Fuel, 5},
    {Kind::GemsPack, Zasoby::Gems, 35},        {Kind::LifeShotsPack, Zasoby::LifeShot, 0},    {Kind::TokenBudowy, Zasoby::BuildingTokens, 0},
};

// Null for perks and for kinds without a row in the table; callers then look for a perk by name.
static const Pack* PackOf(Kind kind) {
    const Pack* found = std::ranges::find(Packs, kind, &Pack::kind);
    return found == std::end(Packs) ? nullptr : found;
}

Rewards UI_DanieNagrody::GenerujPierwszaPaczke() {
    Rewards pack{{Kind::SmallCoinPack, 1}};
    if (Engine::IsPhone()) pack.push_back({Kind::GemsPack, 25});
    pack.push_back({Kind::SmallFuelPack, 5});
    return pack;
}

// Draws three rewards from a pool which holds three perks and, for each kind of goods the ship is
// short of, a further entry. Entries leave the pool when drawn, but perks and uranium are in it
// more than once and can come up again. Needs the ship's stores to exist.
Rewards UI_DanieNagrody::GenerujListeDarmowyhLosowychNagrod() {
    constexpr size_t Size = 3;
    auto aboard = [](Zasoby::ItemType type) { return ZasobyNaStatku::instance->IleTegoMamWZasobach(type); };
    const int coins = aboard(Zasoby::Coins), ore = aboard(Zasoby::Ruda);
    Rewards pool(3, {Kind::PerksPack}), result;
    if (coins < 600) pool.push_back({Kind::SmallCoinPack, 100});
    if (aboard(Zasoby::BuildingTokens) < 2) pool.push_back({Kind::TokenBudowy});
    if (aboard(Zasoby::LifeShot) < 2) pool.push_back({Kind::LifeShotsPack});
    if (aboard(Zasoby::Fuel) < 6) pool.push_back({Kind::SmallFuelPack, 10});
    // Two entries, so uranium is twice as likely to be drawn as another single kind.
    if (aboard(Zasoby::Uranium) < 50) pool.insert(pool.end(), 2, {Kind::SmallUraniumPack, 25});
    if (ore < 20) pool.push_back({Kind::SmallRudaPack, 45});

    // Moves the first entry of a kind from the pool to the result. It must be in there: coins
    // below 51 are also below 600, and for ore both tests are the same.
    auto surely = [&](Kind kind) {
        auto one = std::ranges::find(pool, kind, &NagrodaComp::jakaNagroda);
        result.push_back(*one);
        pool.erase(one);
    };
    if (coins < 51) {
        surely(Kind::SmallCoinPack);
        // The three perks stand at the front and the coin pack was behind them, so the first entry
        // is still a perk.
        pool.erase(pool.begin());   // one perk less
    }
    if (ore < 20) surely(Kind::SmallRudaPack);
    // The pool can't run dry. With 40 coins, 10 ore and plenty of all else it had five entries;
    // coins, one perk and ore are gone, and two perks remain for the one place left.
    while (result.size() < Size) {
        auto one = pool.begin() + Random::Range(0, static_cast<int>(pool.size()));
        result.push_back(*one);
        pool.erase(one);
    }
    return result;
}

// Each perk pack draws its perk here and not when it is revealed, because giving it, showing it
// and the final effect all find the perk by this name. With no perks to choose from the name stays
// empty.
void UI_DanieNagrody::DajNagrodeZBoxa(Rewards NagrodaListT) {
    ListaNagrod = std::move(NagrodaListT);
    for (NagrodaComp& reward : ListaNagrod) {
        if (const Pack* pack = PackOf(reward.jakaNagroda); pack && pack->amount > 0) reward.ilosc = pack->amount;
        if (reward.jakaNagroda != Kind::PerksPack || perkData->AllPerks.empty()) continue;
        reward.nazwa = Random::Of(perkData->AllPerks)->name;
    }
    for (const NagrodaComp& reward : ListaNagrod) Give(reward);   // at once: the box has gone, and a phone may end the game while he looks
}

// --- The chest ----------------------------------------------------------------------------------------------------------

void UI_DanieNagrody::Start() {
    constexpr float Above = 700;   // canvas units
    standstill.Begin(0.001f);
    Ref<RectTransform> box = &chest->Rectangle();
    // Read before the chest is lifted, as this is where the fall has to end.
    const Vector2 place = box->AnchoredPosition();
    box->SetAnchoredPosition(place + Vector2(0, Above));
    // Real time, since the standstill would stretch a fall of 0.7 s beyond all patience.
    Tweens::To(box, [box] { return box->AnchoredPosition(); }, [box](Vector2 now) { box->SetAnchoredPosition(now); }, place, 0.7f)
        .SetEase(Ease::OutBounce).SetRealTime().OnComplete([this] { SkrzyniaSpadla(); });
}

void UI_DanieNagrody::SkrzyniaSpadla() {
    GotowaNaKlikSkrzynia = true;
    if (lands) lands->Play();
}

void UI_DanieNagrody::OpenBoxBtn() {
    // Does nothing before the chest has landed, and taking the flag away makes a second press do
    // nothing either.
    if (!std::exchange(GotowaNaKlikSkrzynia, false)) return;
    chest->SetSprite(openChest);
    Tweens::PunchScale(chest->object, {0.25f, 0.25f}, 0.4f, 6).SetRealTime();
    BtnOpenBox->SetActive(false);
    StartRoutine(Reveal());
}

Routine UI_DanieNagrody::Reveal() {
    constexpr float Each = 0.2f;   // s
    // By reference, because SpamujNagrody stores the icon in the list, where ShowPerkComing looks
    // for it. The list must not be replaced while this routine waits.
    for (NagrodaComp& reward : ListaNagrod) {
        SpamujNagrody(reward);
        co_await RealSeconds(Each);
    }
    // Three rewards take 3 * 0.2 s, and with this pause the button appears after 0.8 s.
    co_await RealSeconds(Each);
    BtnCollect->SetActive(true);
}

void UI_DanieNagrody::SpamujNagrody(NagrodaComp& reward) {
    Ref<Object>& icon = reward.icon;
    if (const Pack* pack = PackOf(reward.jakaNagroda)) {
        icon = Copy(NagrodaPrefab_IconAndText, Kontener->object);
        icon->Get<IleTextAndIcon>()->UpdateText(pack->type, "x" + std::to_string(reward.ilosc));
    } else if (Ref<Perk> perk = perkData->GetPerkByName(reward.nazwa)) {
        icon = Copy(PerPrefabIkonka, Kontener->object);
        icon->Get<Perks_Ikon>()->Show(perk);
        // The heading is written once, before the first perk; later perks add their line below.
        if (words->Text().empty()) words->SetText("<color=#FFD23E>" + Language::Text("PerkFound/Note") + "</color>\n");
        words->SetText(words->Text() + Language::Text(perk->GetTytulNameForTransl()) + ": " + Language::Text(perk->GetOpisNameForTransl()) + "\n");
    }
    // Neither goods nor a known perk: there is nothing to show.
    if (!icon) return;
    icon->SetLocalScale(0.1f);
    Tweens::Scale(icon, 1, 0.25f).SetEase(Ease::OutBack).SetRealTime();
    if (shows) shows->Play();
    Kontener->LayoutElements();
}

// --- They are his -------------------------------------------------------------------------------------------------------

void UI_DanieNagrody::CollectBtn() {
    // The button and Escape both lead here, and a second call would repeat the effects and the
    // unloading.
    if (std::exchange(collected, true)) return;
    standstill.End();
    inGameUILoader->UnloadUI();
    const Ref<ZasobyNaStatku>& ship = ZasobyNaStatku::instance;
    for (const NagrodaComp& reward : ListaNagrod) {
        ShowPerkComing(reward);
        // Give added the goods without refreshing the counters; now they catch up.
        if (const Pack* pack = PackOf(reward.jakaNagroda); pack && ship) ship->UpdateZasobText(pack->type);
    }
    if (ship) ship->OdpalZrzucanie();
    Actions::SprawdzNaCoMnieStac.Raise();
    if (const Ref<ZalogaManager>& crew = ZalogaManager::instance) {
        for (const Ref<ObslugaZachowania>& one : crew->Zespamowani) {
            if (one) one->Say(one->SoundVerryHappy);
        }
    }
    if (DataCr::instance) DataCr::instance->SaveZmienneWithDelley(true);
}

void UI_DanieNagrody::Give(const NagrodaComp& reward) {
    if (const Pack* pack = PackOf(reward.jakaNagroda)) {
        if (ZasobyNaStatku::instance) ZasobyNaStatku::instance->ResWSkrzyni->AddItems(pack->type, reward.ilosc, false);   // the counters wait until he has seen it
    } else if (perkData->GetPerkByName(reward.nazwa)) {
        perkData->DodajPerkiZdobytePozaGra(reward.nazwa);
    }
}

// Needs an icon as its starting point, so a perk not yet revealed when the window is left early
// gets no flight, though it was already given.
void UI_DanieNagrody::ShowPerkComing(const NagrodaComp& reward) {
    const Ref<PerkCollectEffect>& effect = PerkCollectEffect::instance;
    const Ref<Perk> perk = perkData->GetPerkByName(reward.nazwa);
    if (effect && perk && reward.icon) effect->PokazAnimacjeZbieraniaPerka(perk, Camera::Main()->ScreenToPlane(RectTransform::Of(*reward.icon)->WorldCenter().XY()));
}

void UI_DanieNagrody::Update() {
    if (!Input::WentDown(Key::Escape) || !inGameUILoader->CzyScenaJestNajwyzsza()) return;
    // The first Escape opens the chest, once it has landed. That hides the open button, so the
    // next one collects, even while rewards are still appearing.
    if (BtnOpenBox->Active()) OpenBoxBtn();
    else CollectBtn();
}
