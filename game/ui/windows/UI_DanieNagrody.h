#pragma once

#include <string>
#include <vector>

#include "engine/object/Component.h"
#include "game/ui/windows/Standstill.h"

class CustomHorizontalLayoutGroup;
class FeedbackPlayer;
class InGameUILoader;
class Label;
class PerkData;
class Picture;
class Sprite;

// The window of a loot box: a chest drops in, opens at a touch and shows its rewards one by one. They go into the ship's
// chest, perks to the next trip. They are his from the start, so that whoever leaves early has all of them, too.
class UI_DanieNagrody : public Component {
public:
    static inline Ref<UI_DanieNagrody> instance;   // the open one

    enum class JakaNagroda {
        SmallCoinPack, SmallUraniumPack, SmallRudaPack, SmallFuelPack, GunsPack, PerksPack, LifeShotsPack, TokenBudowy, FrozenPack, GemsPack,
    };
    struct NagrodaComp {
        JakaNagroda jakaNagroda;
        int ilosc = 1;
        std::string nazwa = {};   // of a perk
        Ref<Object> icon = {};    // once it is seen
    };

    Ref<InGameUILoader> inGameUILoader;
    Ref<Picture> chest;
    Ref<Sprite> openChest;
    Ref<Object> BtnOpenBox, BtnCollect;
    Ref<CustomHorizontalLayoutGroup> Kontener;                     // the rewards that are seen
    Ref<Object> NagrodaPrefab_IconAndText, PerPrefabIkonka;
    Ref<PerkData> perkData;
    Ref<Label> words;                                               // what each perk does
    Ref<FeedbackPlayer> lands, shows;

    std::vector<NagrodaComp> ListaNagrod;
    bool GotowaNaKlikSkrzynia = false;                             // the chest has landed

    static std::vector<NagrodaComp> GenerujPierwszaPaczke();
    static std::vector<NagrodaComp> GenerujListeDarmowyhLosowychNagrod();   // three things the ship is short of, or perks

    void DajNagrodeZBoxa(std::vector<NagrodaComp> NagrodaListT);   // settles what is in it, and gives it to him
    void OpenBoxBtn();
    void CollectBtn();                                             // works once

    void OnCreate() { instance = this; }
    void Start();
    void Update();
    void OnDestroy() { standstill.End(); }

private:
    void SkrzyniaSpadla();
    Routine Reveal();
    void SpamujNagrody(NagrodaComp& reward);
    void Give(const NagrodaComp& reward);
    void ShowPerkComing(const NagrodaComp& reward);   // it flies to his face

    Standstill standstill;
    bool collected = false;
};
