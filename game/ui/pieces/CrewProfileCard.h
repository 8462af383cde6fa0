#pragma once

#include <string>
#include <vector>

#include "engine/data/Shared.h"
#include "engine/math/Color.h"
#include "engine/object/Component.h"

class CustomButton;
class FeedbackPlayer;
class Label;
class Picture;
class ProgressBar;
class RectTransform;
class Skeleton;
class TextContener;
struct ZalogantData;

// A bar with its caption.
class Stats_Prel : public Component {
public:
    Ref<Label> CText;
    Ref<ProgressBar> progressBar;

    void Show(const std::string& caption, float value, float empty, float full);
};

// Somebody of the crew, or the captain: what he can do, how he feels, and what his next level costs. The card has a front,
// a back, and a side for the dead, who can be revived there.
class CrewProfileCard : public Component {
public:
    std::string Name;
    bool JestemPlayerem = false;                                 // the captain's
    Ref<Object> GoldRamka, KapitanTabliczka, BtnDrugaStrona;     // the captain's frame and plate; the button that flips
    Ref<Picture> TloImage;
    Color KolorTlaGdyPlayer;                                     // of the captain's card
    Shared<ZalogantData> ZalogantDataWczytana;                   // the very record of the saved game
    Ref<CustomButton> BtnBuyUpgrade, BtnCureForCureShoots;
    Ref<Skeleton> SkelFront, SkelBack, SkelDeath;
    Ref<RectTransform> ShadowFront, ShadowBack, ShadowDeath;
    Ref<Label> TextKtoryLevel, TextKtoryLevelDeath;
    Ref<Label> job, name, work;                                  // where he works; on the back his name, and what is done there
    Ref<TextContener> StatsLife, StatsAttack, StatsFireRate;
    enum Side { Front, Back, Death };
    int KtoraStronaPokazana = Front;
    std::vector<Ref<Object>> KontStrony;                         // by side
    Ref<Stats_Prel> Morale, Hungry, Zmecznie;                    // happiness, food, energy
    Ref<FeedbackPlayer> NaOdwrcanie, FFNaCureAndREwive, EfektNaUpgrade;   // flipped, revived, upgraded
    bool CzyMnieStac = false;                                    // the upgrade can be paid
    int Cena = 0;                                                // its price in coins

    void Inicjalizacja(Shared<ZalogantData> zalogantData, bool CzyJestemPlayerem);
    void UpdateNaCoMnieStac();      // prices, and what can be paid
    void PokazDrugaStrone();        // flips it
    void GetUpgradeEfekt();         // the upgrade was paid
    void BtnClick();                // asks for it
    void BtnClickCureForCureShoots();
    static void PunchIfChanged(const Ref<Object>& rect, float oldVal, float newVal, bool lowerIsBetter);

    void OnEnable();
    void OnDisable();

private:
    void OnCrewRevived(const std::string& revived);
    bool Dead() const;
    void ShowStats();
    void ShowNeeds();
    void ShowSide(int side);
    void SkeletonUpdateOnEnable();
    void SkeletonUpdateSoon();
    void Cheer();
};
