/*
 * Runs the card that closes a run, or that aboard the ship announces the next zone. Start chooses
 * the card first, because the later steps branch on JakaKartaJestem; then it sets the texts,
 * settles the cargo and the scores, and leaves their display to delayed routines. ShowCargo starts
 * one ShowNextIcon for each entry of DoZesp, which empties the list from the front, and ShowScores
 * follows the last. The standstill lasts from Start to BtnContinue or OnDestroy, so delays and
 * tweens count real time. MakeRoom shares the goods between two rows and does so again when the
 * screen is turned.
 */
#include "game/ui/windows/GameOver_UI.h"

#include <algorithm>
#include <utility>

#include "engine/animation/Animator.h"
#include "engine/animation/Feedback.h"
#include "engine/animation/Tween.h"
#include "engine/language/Language.h"
#include "engine/object/Describe.h"
#include "engine/render/Sprite.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/time/Time.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "engine/window/Screen.h"
#include "game/captain/CharacterFaceController.h"
#include "game/captain/carrying/MagazynStatku.h"
#include "game/common/AudioEvent_.h"
#include "game/flow/GameMenager.h"
#include "game/hud/bars/UI_Tlen_Pasek.h"
#include "game/hud/MenagerPowiadomien.h"
#include "game/interface/IleTextAndIcon.h"
#include "game/interface/InGameUILoader.h"
#include "game/interface/Rows.h"
#include "game/items/perks/Perk.h"
#include "game/items/perks/PerkData.h"
#include "game/map/Iko_NaMapie.h"
#include "game/places/Bibl_SetPlanet.h"
#include "game/planet/SO_SetPlanety.h"
#include "game/progress/LeaderboardManager.h"
#include "game/save/DataCr.h"
#include "game/ship/hub/MyShipPage.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/sound/AudioManager.h"
#include "game/ui/windows/GameOverLeaderboardPanel.h"

DESCRIBE(GameOver_UI, PrefabTextIcon, horizontalLayGroupCustom, more, upper, FeedbackOnSpamIkon, TextTop, TextBot, AnimRzeton, AnimPasek, nextZone, fall, plaster, captain,
         continueButton, scorePanelFrameSprite, scoresRevealSound, newBestSound, BtnContinue)

void GameOver_UI::Start() {
    if (!GameMenager::instance) return;   // a scene on its own
    if (UI_Tlen_Pasek::Instance) UI_Tlen_Pasek::Instance->Wylacz();
    ChooseCard();
    if (AudioManager::instance) AudioManager::instance->WylaczMuzeZa(1);
    // BtnContinue gives the controls back and ends the standstill; OnDestroy ends the standstill
    // too, for a card that goes away without the button.
    GameMenager::instance->StopSterowanieZajaca();
    standstill.Begin(0.01f);
    ShowTexts();
    ShowCaptain();
    // Has to come before the next check, since it is what creates leaderboardPanel, and that only
    // after a success. With a panel, Create has already moved the button down; without one, the
    // button's parent is lowered here instead.
    if (JakaKartaJestem != NewAreaUnlock) CloseExpedition();
    constexpr float Lower = 85;
    if (!leaderboardPanel && continueButton) continueButton->ParentRect()->SetAnchoredPosition({0, -Lower});   // no bests stand below
    if (JakaKartaJestem == NewAreaUnlock) return;
    CountCargo();
    // Needs the full DoZesp from CountCargo, because it decides how many icons the first row takes
    // before the first of them appears.
    MakeRoom();
    // By now CountCargo has taken the lost goods out of the hold.
    if (JakaKartaJestem == GameOver) GameMenager::instance->SettleDeath();
    InvokeUnscaled([this] { ShowCargo(); }, JakaKartaJestem == Sukcess ? 1.5f : 0);
}

void GameOver_UI::ChooseCard() {
    GameMenager& flow = *GameMenager::instance;
    // Aboard the ship this wins over the death flag, which then stays as it is. In the other
    // branches the flag is read and cleared at once, so one death can't show its card twice.
    if (MyShip_Manager::instance) {
        JakaKartaJestem = NewAreaUnlock;
    } else if (std::exchange(flow.PlayerIsDeadB, false)) {
        JakaKartaJestem = GameOver;
    } else {
        JakaKartaJestem = Sukcess;
        flow.EfektPrzejsciaDoNowegoZone = true;
    }
}

void GameOver_UI::ShowTexts() {
    PlayerData& data = *DataCr::instance->InstDataKlas;
    auto zone = [](int number) { return Language::Text("Zone") + ": " + std::to_string(number); };
    AnimRzeton->SetActive(JakaKartaJestem != GameOver);
    AnimPasek->SetActive(false);   // until there is something on it
    if (JakaKartaJestem == GameOver) {
        TextTop->SetText(zone(data.Level));
        // Stage counts from 0: Stage 2 with IleStageow 5 reads "3 / 5". The larger of the two
        // numbers is the total, so Stage 5 reads "6 / 6" and not "6 / 5".
        TextBot->SetText(Language::Text("Sector") + ": " + std::to_string(data.Stage + 1) + " / " + std::to_string(std::max(data.IleStageow, data.Stage + 1)));
        constexpr float Line = 40;   // canvas units
        fall->object->SetActive(true);
        // Makes room for the line about the fall, which only this card has.
        continueButton->SetAnchoredPosition(continueButton->AnchoredPosition() - Vector2(0, Line));
        fall->SetText(Language::Text(GameMenager::instance->TripBeginsAnew() ? "Fell/Again" : "Fell"));
    } else if (JakaKartaJestem == Sukcess) {
        TextTop->SetText(Language::Text("Mission Completed"));
        TextBot->SetText(zone(data.Level));
    } else {
        TextTop->SetText(Language::Text("READY TO JUMP") + ":");
        TextBot->SetText(zone(data.Level + 1) + " " + Language::Text("Unlocked"));
        // The first place of the next zone stands for the whole of it, so that zone's list must
        // not be empty.
        const Shared<SetMiejsca> first = Assets::Find<Bibl_SetPlanet>("Planets/All")->GetAreaSetup(data.Level + 1).SetyMiejsc.front();
        // The look is asked for by the place's seed and a key made from it; seed 7 gives the key
        // "Asteroida7". Another key could give another look than the map has.
        const int look = data.GetPlanetAppearanceSeed(first->SeedMiejsca, "Asteroida" + std::to_string(first->SeedMiejsca));
        const Ref<Object> icon = first->WybranySetPlanety->IconOnMap(look);
        nextZone->Get<Picture>()->SetSprite(icon->Get<Iko_NaMapie>()->Sprite->sprite);   // as the map will show it
        nextZone->SetActive(true);
    }
}

void GameOver_UI::ShowCaptain() {
    bool hurt = JakaKartaJestem == GameOver;
    plaster->SetActive(hurt);
    if (Ref<CharacterFaceController> face = CharacterFaceController::GetOrCreate(captain)) {
        using Expression = CharacterFaceController::Expression;
        face->SetMood(hurt ? Expression::Sad : Expression::VeryHappy);
    }
    captain->Play(hurt ? "Idle" : "Store_Happy", 0, 0);
}

// A winner goes on cheering, and the light behind him turns.
void GameOver_UI::Update() {
    object->Get<Canvas>()->match = Screen::Upright() ? 0.5f : 1;   // it needs the whole height of a lying phone
    // Cheap on most frames: it returns early as long as the band's width is the same.
    if (JakaKartaJestem != NewAreaUnlock) MakeRoom();
    if (JakaKartaJestem == GameOver) return;
    constexpr float Turn = 12;   // degrees/s
    // The angle comes from the clock instead of being added up per frame, so the frame rate
    // doesn't matter. One full turn takes 30 s.
    AnimRzeton->SetLocalEulerAngles({0, 0, Turn * static_cast<float>(Time::RealNow())});
    // Once the cheer has fallen back to Idle it is started again. The captain of a lost run has
    // left this method above and stays in Idle.
    if (captain->Current().Is("Idle")) captain->Play("Store_Happy", 0, 0);
}

// --- What he brings home ------------------------------------------------------------------------------------------------

// Of so many, so many are lost when the captain falls.
static int LostByDeath(Zasoby::ItemType type, int count) {
    switch (type) {
        case Zasoby::Ruda:
        case Zasoby::Gems:
        case Zasoby::Water:
        case Zasoby::Coins:
        case Zasoby::Mieso:
        case Zasoby::Uranium: return 0;
        case Zasoby::KomoraHiber:
        case Zasoby::BuildingTokens:
        case Zasoby::LifeShot: return count;
        // Half, rounded down: of 5 he loses 2, and a single one stays with him.
        default: return count / 2;
    }
}

void GameOver_UI::CountCargo() {
    // A reference, not a copy: what is erased below is really gone from the ship.
    std::vector<Zasoby::ItemType>& hold = GameMenager::instance->MagazynStatkuOB->CoNaStatku;
    auto count = [this](const std::vector<Zasoby::ItemType>& goods) {
        for (Zasoby::ItemType type : goods) {
            // One entry for each type, in the order in which the types first turn up; further
            // pieces only raise its count.
            auto known = std::ranges::find(DoZesp, type, &Cargo::type);
            if (known == DoZesp.end()) DoZesp.push_back({type, 1, 0});
            else ++known->count;
        }
    };
    count(hold);
    // Losses are worked out between the two counts, so that goods sent ahead don't add to them.
    // With 5 in the hold and 3 sent ahead, 2 of a halved type are lost and the card shows 8 with
    // "-2"; the count still includes what was lost.
    for (Cargo& goods : DoZesp) {
        if (JakaKartaJestem == GameOver) goods.lost = LostByDeath(goods.type, goods.count);
        // The search can't come up empty: lost is at most count, and count was just taken from
        // this same hold.
        for (int i = 0; i < goods.lost; ++i) hold.erase(std::ranges::find(hold, goods.type));
    }
    count(GameMenager::instance->MagazynStatkuOB->SentAhead);   // nobody loses these
    if (JakaKartaJestem == Sukcess) AddPerks();
}

// They begin with his next trip: or he would wonder at them there. Found guns end with this one, so he hasn't won them.
void GameOver_UI::AddPerks() {
    for (const Ref<Perk>& perk : GameMenager::instance->PerkDataSO->GetPerkiNaStart()) {
        // Perks all have the type None, so the icon tells them apart. A perk that is listed three
        // times becomes one entry with a count of 3.
        const auto known = std::ranges::find(DoZesp, perk->icon, &Cargo::icon);
        if (known == DoZesp.end()) DoZesp.push_back({Zasoby::None, 1, 0, perk->icon, perk->GetTytulNameForTransl()});
        else ++known->count;
    }
}

// Upright, many goods stand in two rows; he may turn his phone while he looks at them.
void GameOver_UI::MakeRoom() {
    constexpr size_t Fit = 6;
    constexpr float Row = 138;   // canvas units
    RectTransform& band = *RectTransform::Of(*AnimPasek);
    // Stores the new width and compares the old one with it. bandWidth starts at 0, so the first
    // call with a laid-out band does the work, and later ones only after a change of width. A
    // change in the number of goods alone doesn't get past this line.
    if (std::exchange(bandWidth, band.Size().x) == band.Size().x) return;
    std::vector<Ref<Object>> icons;
    // Gathered into a list of its own first, because SetParent below changes the children of both
    // rows.
    for (const Ref<CustomHorizontalLayoutGroup>& row : {horizontalLayGroupCustom, more}) icons.insert(icons.end(), row->object->Children().begin(), row->object->Children().end());
    // Icons on show plus those still to come, so the split is the same whether he turns the phone
    // during the display or after it.
    const size_t all = icons.size() + DoZesp.size();
    const bool two = Screen::Upright() && all > Fit;
    // The first row takes the odd one: 7 goods stand as 4 and 3. On one row everything goes into
    // the first.
    inFirstRow = two ? (all + 1) / 2 : all;
    // The change since last time: 138 when a second row appears, -138 when it goes, 0 otherwise.
    // The band is resized by this difference, so repeated calls don't make it grow further.
    const float higher = two ? Row : 0, grows = higher - std::exchange(secondRow, higher);
    band.SetSizeDelta(band.SizeDelta() + Vector2(0, grows));
    // Up by half of what it grows, so that a band with its pivot in the middle keeps its lower
    // edge. What stands above moves by the full height, and the rows go 69 units up and down from
    // the middle.
    band.SetAnchoredPosition(band.AnchoredPosition() + Vector2(0, grows / 2));
    upper->SetAnchoredPosition({0, higher});
    RectTransform::Of(*horizontalLayGroupCustom->object)->SetAnchoredPosition({0, higher / 2});
    RectTransform::Of(*more->object)->SetAnchoredPosition({0, -higher / 2});
    for (size_t i = 0; i < icons.size(); ++i) icons[i]->SetParent((i < inFirstRow ? horizontalLayGroupCustom : more)->object, false);
    UpdateLayoutElementS();
}

void GameOver_UI::ShowCargo() {
    constexpr float First = 0.4f, Each = 0.15f, Scores = 0.25f;   // s
    // With 4 goods the icons come at 0.4, 0.55, 0.7 and 0.85 s, and the scores at 0.4 + 0.6 + 0.25
    // = 1.25 s. Without goods the band stays hidden and the scores come after 0.65 s.
    const float all = First + Each * static_cast<float>(DoZesp.size());
    AnimPasek->SetActive(!DoZesp.empty());
    for (size_t i = 0; i < DoZesp.size(); ++i) InvokeUnscaled([this] { ShowNextIcon(); }, First + Each * static_cast<float>(i));
    InvokeUnscaled([this] { ShowScores(); }, all + Scores);
}

void GameOver_UI::ShowNextIcon() {
    if (DoZesp.empty()) return;
    // A copy, since the entry is erased from the list on the next line.
    Cargo goods = DoZesp.front();
    DoZesp.erase(DoZesp.begin());
    if (FeedbackOnSpamIkon) FeedbackOnSpamIkon->Play();
    // The first row is filled up to the number MakeRoom has set; the rest goes below.
    const bool below = static_cast<size_t>(horizontalLayGroupCustom->object->ChildCount()) >= inFirstRow;
    Ref<Object> icon = Copy(PrefabTextIcon, (below ? more : horizontalLayGroupCustom)->object);
    const Ref<IleTextAndIcon> amount = icon->Get<IleTextAndIcon>();
    amount->UpdateText(goods.type, std::to_string(goods.count));
    if (goods.icon) amount->icon->SetSprite(goods.icon);
    // The term that tells what the goods are for. Perks share one, and so do all seeds; other
    // goods have one by their name. If the language has no such term, the line stays empty.
    const std::string use = "HaulFor/" + (goods.icon ? "Perk" : Zasoby::IsSeed(goods.type) ? "Seeds" : Zasoby::NameOf(goods.type));
    icon->FindChild("Name")->Get<Label>()->SetText(goods.icon ? Language::Text(goods.name) : MenagerPowiadomien::NameOf(goods.type, goods.count));
    Label& told = *icon->FindChild("Use")->Get<Label>();
    told.SetText(Language::Has(use) ? Format(Language::Text(IleTextAndIcon::HereOrOnAPhone(use)), {goods.count}) : "");
    // For goods he has lost some of, the loss takes the place of their use.
    if (goods.lost > 0) {
        told.SetText(Format(Language::Text("HaulFor/Lost"), {goods.lost}));
        told.SetColor(Color::Hex(0xff7a7a));
    }
    Ref<Object> lost = icon->FindChild("Lost");
    lost->SetActive(goods.lost > 0);
    lost->Get<Label>()->SetText("-" + std::to_string(goods.lost));
    // It drops in from four times its size.
    icon->SetLocalScale(4);
    Tweens::Scale(icon, 1, 0.1f).SetEase(Ease::OutQuad).SetRealTime();
    UpdateLayoutElementS();
}

// A long row shrinks until the screen holds it.
void GameOver_UI::UpdateLayoutElementS() {
    constexpr float Margin = 30;
    for (const Ref<CustomHorizontalLayoutGroup>& row : {horizontalLayGroupCustom, more}) {
        // Before the width is read below, so that a new icon counts.
        row->LayoutElements();
        const RectTransform& place = *RectTransform::Of(*row->object);
        // A row of 1200 in a parent of 1000 gets (1000 - 30) / 1200, about 0.81. A short row stays
        // at 1, and the lower bound of 1 keeps an empty row from dividing by zero.
        row->object->SetLocalScale(std::min(1.0f, (place.ParentRect()->Size().x - Margin) / std::max(place.Size().x, 1.0f)));
    }
}

// --- His bests ----------------------------------------------------------------------------------------------------------

void GameOver_UI::CloseExpedition() {
    const int zone = DataCr::instance->InstDataKlas->Level;
    const Ref<LeaderboardManager>& boards = LeaderboardManager::Instance;
    // Closes the expedition after a death as well as a success, though only a success gets a
    // panel. Without the manager the result holds just the zone, and its other fields keep their
    // defaults.
    leaderboardResult = boards ? boards->FinishExpedition(zone) : LeaderboardResult{.Zone = zone, .DeepestJourneyBest = zone};
    if (JakaKartaJestem != Sukcess) return;
    if (!continueButton) return Log::Warning("[Leaderboards] GameOver_UI has no Continue RectTransform; result panel skipped.", this);
    leaderboardPanel = GameOverLeaderboardPanel::Create(continueButton->ParentRect(), continueButton, scorePanelFrameSprite, TextTop, leaderboardResult);
}

void GameOver_UI::ShowScores() {
    if (!leaderboardPanel) return;
    leaderboardPanel->Reveal(scoresRevealSound, newBestSound);
    if (!LeaderboardManager::Instance) return;
    // The answer may come when the card has long been closed. So the callback keeps the panel
    // instead of this card, and checks that it still exists.
    LeaderboardManager::Instance->RequestBeastwatchWorldRank([panel = leaderboardPanel](std::optional<int64_t> rank) {
        if (panel) panel->SetBeastwatchWorldRank(rank);
    });
}

// --- On -----------------------------------------------------------------------------------------------------------------

void GameOver_UI::BtnContinue() {
    // A second press would end the run twice.
    if (std::exchange(left, true)) return;
    GameMenager& flow = *GameMenager::instance;
    standstill.End();
    flow.StartSterowanieZajaca();
    flow.GameOverUI->UnloadUI();
    if (JakaKartaJestem == GameOver) flow.BtnKoniecGry();
    else if (JakaKartaJestem == Sukcess) flow.BtnKoniecGryPoSukcesie();
    else if (MyShipPage::instance) MyShipPage::instance->EfektPrzejsciaDoNowejGalaktyki(DataCr::instance->InstDataKlas->Level + 1);
}

// Takes both parameters by value: the coroutine lives on after InvokeUnscaled has returned, and
// references to that call's arguments would dangle by the time the delay is over.
static Routine After(float delay, std::function<void()> method) {
    co_await RealSeconds(delay);
    method();
}

void GameOver_UI::InvokeUnscaled(std::function<void()> method, float delay) { StartRoutine(After(delay, std::move(method))); }
