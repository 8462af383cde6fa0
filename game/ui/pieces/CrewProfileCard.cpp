/*
 * Fills the card of a crew member or the captain from a shared record, and answers upgrades and
 * revivals. Inicjalizacja has to come first, since the other methods read the record it stores; it
 * writes the texts, stats and needs, picks the side and poses the figures. Prices are worked out
 * again when the resources event is raised. Buying is handed to Team_UI and reviving to
 * ZalogaManager; the card shows the outcome later, in GetUpgradeEfekt and OnCrewRevived.
 */
#include "game/ui/pieces/CrewProfileCard.h"

#include <cmath>

#include "engine/animation/Animator.h"
#include "engine/animation/Feedback.h"
#include "engine/animation/Skeleton.h"
#include "engine/animation/Tween.h"
#include "engine/language/Language.h"
#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/ui/Control.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "engine/ui/ProgressBar.h"
#include "game/captain/needs/CaptainHungerController.h"
#include "game/captain/needs/CaptainSleepController.h"
#include "game/captain/Player_Data.h"
#include "game/combat/damage/Life.h"
#include "game/common/Actions.h"
#include "game/common/MyFunction.h"
#include "game/common/OfCaptain.h"
#include "game/common/UpgradeStatGenerator.h"
#include "game/crew/mind/ObslugaZachowania.h"
#include "game/crew/looks/WygladPostaci.h"
#include "game/crew/roster/ZalogaManager.h"
#include "game/flow/GameMenager.h"
#include "game/interface/texts/TextSize.h"
#include "game/interface/Themes.h"
#include "game/save/records/ZalogantData.h"
#include "game/ship/stores/ZasobyNaStatku.h"
#include "game/ui/windows/Team_UI.h"

DESCRIBE(Stats_Prel, CText, progressBar)
DESCRIBE(CrewProfileCard, GoldRamka, KapitanTabliczka, BtnDrugaStrona, TloImage, KolorTlaGdyPlayer, BtnBuyUpgrade, BtnCureForCureShoots,
         SkelFront, SkelBack, SkelDeath, ShadowFront, ShadowBack, ShadowDeath, TextKtoryLevel, TextKtoryLevelDeath, job, name, work, StatsLife,
         StatsAttack, StatsFireRate, KontStrony, Morale, Hungry, Zmecznie, NaOdwrcanie, FFNaCureAndREwive, EfektNaUpgrade, PokazDrugaStrone,
         BtnClick, BtnClickCureForCureShoots)

void Stats_Prel::Show(const std::string& caption, float value, float empty, float full) {
    CText->SetText(caption);
    progressBar->SetRange(empty, full);
    progressBar->Set(value);
}

// The price event is heard while the card is enabled, the revival event only if there is a
// ZalogaManager; OnDisable takes back both.
void CrewProfileCard::OnEnable() {
    Actions::SprawdzNaCoMnieStac.Add(this, &CrewProfileCard::UpdateNaCoMnieStac);
    if (ZalogaManager::instance) ZalogaManager::instance->CrewRevived.Add(this, &CrewProfileCard::OnCrewRevived);
}

void CrewProfileCard::OnDisable() {
    Actions::SprawdzNaCoMnieStac.Remove(this, &CrewProfileCard::UpdateNaCoMnieStac);
    if (ZalogaManager::instance) ZalogaManager::instance->CrewRevived.Remove(this, &CrewProfileCard::OnCrewRevived);
}

// Less than one point of health counts as dead. This is asked anew each time, so a change in the
// shared record shows at the next refresh.
bool CrewProfileCard::Dead() const { return ZalogantDataWczytana->Zdrowie < 1; }

// --- What it shows

void CrewProfileCard::Inicjalizacja(Shared<ZalogantData> zalogantData, bool CzyJestemPlayerem) {
    ZalogantDataWczytana = zalogantData;
    Name = zalogantData->Name.value_or("");
    JestemPlayerem = CzyJestemPlayerem;
    GoldRamka->SetActive(JestemPlayerem);
    KapitanTabliczka->SetActive(JestemPlayerem);
    BtnDrugaStrona->SetActive(!JestemPlayerem);
    job->object->SetActive(!JestemPlayerem);
    if (JestemPlayerem) {
        TloImage->SetColor(KolorTlaGdyPlayer);
    } else {
        const auto title = [](const std::string& room) { return Language::Text("_" + room + "_Tytul"); };
        // The room he wants and the room he is in now can differ; the front names the present one,
        // and the back says that he will work in the other later.
        const std::string wanted = zalogantData->GdziePracuje, now = ZalogaManager::WorkroomOf(*zalogantData);
        job->SetText("<size=70%>" + Language::Text("WorksIn") + "</size> " + title(now));
        name->SetText(Name);
        work->SetText(now == wanted ? Language::Text("_" + wanted + "_Opis") : Format(Language::Text("WorksThereLater"), {title(wanted)}));
    }
    std::string level = Language::Text("Level") + " " + std::to_string(zalogantData->LevelUp);
    TextKtoryLevel->SetText(level);
    TextKtoryLevelDeath->SetText(level);
    ShowStats();
    ShowNeeds();
    BtnBuyUpgrade->object->SetActive(!Dead());
    // Comes after the texts, because the dead get their own side with its own level label.
    ShowSide(Dead() ? Death : Front);
    UpdateNaCoMnieStac();
    SkeletonUpdateOnEnable();
    SkeletonUpdateSoon();
}

void CrewProfileCard::ShowStats() {
    const UpgradeStatSnapshot& now = UpgradeStatGenerator::PobierzOdpLevel(ZalogantDataWczytana->LevelUp, JestemPlayerem);
    // The stats of the level above serve only for the green hints; a value that wouldn't grow is
    // shown without one.
    const UpgradeStatSnapshot& next = UpgradeStatGenerator::PobierzOdpLevel(ZalogantDataWczytana->LevelUp + 1, JestemPlayerem);
    auto growing = [](int value, int later) {
        std::string text = std::to_string(value);
        return later > value ? text + Format(" <voffset=0.3em><size=60%><color=#49FF00>>> {0}</color></size></voffset>", {later}) : text;
    };
    StatsLife->text->SetText(growing(now.MaxZdrowie, next.MaxZdrowie));
    StatsAttack->text->SetText(growing(now.Damage, next.Damage));
    // FireRate is the time between shots, so its inverse is shown: 0.5 becomes 2.0 per second.
    // That is also why a smaller value at the next level earns the arrow.
    std::string shots = Language::Number(1 / now.FireRate, "F1") + "<voffset=-0.05em><size=50%>/s</size></voffset>";
    if (next.FireRate < now.FireRate) shots += " <voffset=0.3em><size=60%><color=#49FF00>>></color></size></voffset>";
    StatsFireRate->text->SetText(shots);
}

void CrewProfileCard::ShowNeeds() {
    Morale->Show(Language::Text("Happiness"), ZalogantDataWczytana->Morale, 0, 100);
    const Ref<CaptainHungerController> hunger = JestemPlayerem ? OfCaptain<CaptainHungerController>() : nullptr;   // his record doesn't know
    const Ref<CaptainSleepController> sleep = JestemPlayerem ? OfCaptain<CaptainSleepController>() : nullptr;
    // The range runs backwards, from 100 as empty to 0 as full: a hunger of 20 fills four fifths
    // of the bar.
    Hungry->Show(Language::Text("Food"), hunger ? hunger->Hunger() : ZalogantDataWczytana->Glod, 100, 0);
    // The captain's controller counts tiredness and the record counts energy, so the first is
    // turned round: a fatigue of 30 shows as 70.
    Zmecznie->Show(Language::Text("Energy"), sleep ? 100 - sleep->Fatigue() : ZalogantDataWczytana->Energia, 0, 100);
}

void CrewProfileCard::UpdateNaCoMnieStac() {
    int level = ZalogantDataWczytana->LevelUp;
    Cena = JestemPlayerem ? MyFunction::PrzelicznikCenyUpgraduPlayera(level) : MyFunction::PrzelicznikCenyUpgraduPostaci(level);
    const Ref<ZasobyNaStatku>& ship = ZasobyNaStatku::instance;
    // Without a ship's store 100 coins are assumed: a price of 80 can be paid, one of 120 can't.
    CzyMnieStac = (ship ? ship->IleTegoMamWZasobach(Zasoby::Coins) : 100) >= Cena;
    BtnBuyUpgrade->ChangeStyle(CzyMnieStac ? Style::Secondary : Style::Disable);
    BtnBuyUpgrade->SetTextUpAndDown(Language::Text("Upgrade"), "<sprite=0>" + std::to_string(Cena));
    // Unlike the upgrade, a revival has no assumed stock: without a ship the button takes the
    // disabled style.
    bool canRevive = ship && ship->CzyMamToWZasobach(Zasoby::LifeShot, ZalogaManager::CrewReviveCost);
    BtnCureForCureShoots->ChangeStyle(canRevive ? Style::Secondary : Style::Disable);
    BtnCureForCureShoots->SetTextUpAndDown(Language::Text("Revive"), "<sprite name=LifeShot>" + std::to_string(ZalogaManager::CrewReviveCost));
}

// Starts the animation at a random point, so that figures shown side by side don't move in step.
static void Pose(const Ref<Skeleton>& figure, const char* state) { figure->object->Get<Animator>()->Play(state, 0, Random::Range(0.0f, 1.0f)); }

static void Place(const Ref<Skeleton>& figure, const Ref<RectTransform>& shadow, Vector3 at, Vector3 shadowAt) {
    figure->object->SetLocalPosition(at);
    shadow->object->SetLocalPosition(shadowAt);
}

void CrewProfileCard::SkeletonUpdateOnEnable() {
    // Looks are loaded for the three figures, except on the captain's card, where they stay as
    // they are. The figure of the dead is posed only when it is needed.
    for (const Ref<Skeleton>& figure : {SkelFront, SkelBack, SkelDeath}) {
        if (!JestemPlayerem) WygladPostaci::WczytahWyglad(*figure, *ZalogantDataWczytana);
        if (figure == SkelDeath && !Dead()) continue;
        Pose(figure, Dead() ? "DethGround" : "Idle");
        if (!Dead() && !JestemPlayerem) ObslugaZachowania::SetOdpowiedniaMina(figure->object->Get<Animator>(), *ZalogantDataWczytana);
    }
    if (Dead()) {
        Place(SkelFront, ShadowFront, {42, -169, 0}, {0, -169, 0});
        Place(SkelDeath, ShadowDeath, {50, 180, 0}, {0, 180, 0});
    } else {
        Place(SkelFront, ShadowFront, {10, -169, 0}, {0, -169, 0});
    }
}

void CrewProfileCard::SkeletonUpdateSoon() {
    // Poses the figures a second time 0.1 s later, in real time, so it also happens while the game
    // stands still. Whatever is played on them before that is overwritten.
    Tweens::Wait(0.1f, [this] { SkeletonUpdateOnEnable(); }).SetRealTime().SetTarget(this);
}

void CrewProfileCard::Cheer() { Pose(SkelFront, "Store_Happy"); }

// --- Its sides

void CrewProfileCard::ShowSide(int side) {
    KtoraStronaPokazana = side;
    for (int i = 0; i < static_cast<int>(KontStrony.size()); ++i) KontStrony[static_cast<size_t>(i)]->SetActive(i == side);
}

void CrewProfileCard::PokazDrugaStrone() {
    // From the back or the side of the dead it goes to the front; from the front it goes to the
    // back, or to the side of the dead if he is dead. After a revival the card therefore turns
    // from the dead side to the front.
    int next = KtoraStronaPokazana != Front ? Front : Dead() ? Death : Back;
    NaOdwrcanie->Play();
    constexpr float Half = 0.1f;   // s
    Tweens::Kill(Ref<Entity>(object));
    // The card is squeezed to no width, changes its side while nothing of it can be seen, and
    // widens again: 0.2 s in all.
    Tweens::Scale(object, {0, 1, 1}, Half).SetRealTime().OnComplete([this, next] {
        // Read before ShowSide hides the revive button, so that a gamepad's selection can pass on
        // to the upgrade button instead of staying on something hidden.
        const bool worksHere = BtnCureForCureShoots->_button->IsSelected();
        ShowSide(next);
        SkeletonUpdateOnEnable();
        if (worksHere && next == Front) BtnBuyUpgrade->_button->Select();
        Tweens::Scale(object, {1, 1, 1}, Half).SetRealTime();
        SkeletonUpdateSoon();
    });
}

// --- Upgrades

void CrewProfileCard::BtnClick() { Team_UI::instance->BtnBuyClick(ZalogantDataWczytana); }

void CrewProfileCard::PunchIfChanged(const Ref<Object>& rect, float oldVal, float newVal, bool lowerIsBetter) {
    // Only an improvement is punched. For the fire rate that means a smaller number: from 0.5 to
    // 0.4 punches, from 0.5 to 0.5 doesn't.
    if (lowerIsBetter ? newVal >= oldVal : newVal <= oldVal) return;
    // A punch still running is ended and the scale put back, or the new one would start from a
    // distorted size.
    Tweens::Kill(Ref<Entity>(rect));
    rect->SetLocalScale(1);
    Tweens::PunchScale(rect, {0.6f, 0.6f, 0}, 0.8f, 3, 1).SetRealTime();
}

void CrewProfileCard::GetUpgradeEfekt() {
    ZalogantData& data = *ZalogantDataWczytana;
    // A copy of the old stats, taken before the record is recalculated; the punches below compare
    // it with the new values.
    UpgradeStatSnapshot before = UpgradeStatGenerator::PobierzOdpLevel(data.LevelUp, JestemPlayerem);
    data.PrzeliczWlasciwosciNaPodstawieLevelUp(data.LevelUp + 1);
    // An upgrade also satisfies his needs: no hunger, full morale and full energy.
    data.Glod = 0;
    data.Morale = data.Energia = 100;
    PunchIfChanged(StatsLife->object, static_cast<float>(before.MaxZdrowie), static_cast<float>(data.MaxZdrowie), false);
    PunchIfChanged(StatsAttack->object, static_cast<float>(before.Damage), static_cast<float>(data.Damage), false);
    PunchIfChanged(StatsFireRate->object, before.FireRate, data.FireRate, true);

    if (JestemPlayerem && GameMenager::instance) {
        GameMenager::instance->Player_DataSO->ResetLife();
        if (const Ref<PlayerHealthManager> life = OfCaptain<PlayerHealthManager>()) life->ResetLifeToMax();
    }
    Ref<ObslugaZachowania> member = ZalogaManager::instance ? ZalogaManager::instance->GetByZalogantData(ZalogantDataWczytana) : nullptr;
    if (member) {
        // The figure in the game has a Life of its own beside the record, so the new maximum and
        // that much life are passed on to it too.
        if (Ref<Life> life = member->object->Get<Life>()) {
            life->LifeMax = data.MaxZdrowie;
            life->AddLife(data.MaxZdrowie);
        }
        member->SetOdpowiedniaMina();
    }
    // Refills the whole card for the new level, its next price included, and starts the delayed
    // second posing.
    Inicjalizacja(ZalogantDataWczytana, JestemPlayerem);
    EfektNaUpgrade->Play();
    // The 0.12 s outlast the 0.1 s of SkeletonUpdateSoon; a cheer played earlier would be replaced
    // by the idle pose.
    Tweens::Wait(0.12f, [this] { Cheer(); }).SetRealTime().SetTarget(this);   // after the figures were set up anew
    if (!member) return;
    // He may be gone when the 0.3 s are over, so the reference is checked again.
    Tweens::Wait(0.3f, [member] {
        if (member) member->Say(member->SoundVerryHappy);
    }).SetRealTime().SetTarget(this);
}

// --- Revival

void CrewProfileCard::BtnClickCureForCureShoots() { ZalogaManager::instance->TryReviveCrew(Name, true); }

void CrewProfileCard::OnCrewRevived(const std::string& revived) {
    // The event names one member, and the other cards ignore it. The match is by name, not by
    // record.
    if (revived != Name) return;
    BtnBuyUpgrade->object->SetActive(true);
    ShowNeeds();
    PokazDrugaStrone();
    // The flip poses the figures at 0.1 s and again at 0.2 s, so the cheer at 0.35 s comes after
    // both.
    Tweens::Wait(0.35f, [this] {
        Cheer();
        FFNaCureAndREwive->Play();
    }).SetRealTime().SetTarget(this);
}
