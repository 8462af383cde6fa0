#pragma once

#include <vector>

#include "engine/object/Component.h"
#include "game/interaction/Boards.h"
#include "game/ui/windows/UI_DanieNagrody.h"

// A box of rewards that stands aboard: for free, or for watching an ad. Whoever stays at it for a moment opens it.
class LootBox_Launcher : public Component, public UsedByStaying {
public:
    enum class Typ { Free, ForAds };

    std::vector<UI_DanieNagrody::NagrodaComp> JakaNagroda;
    Typ JakiTyp = Typ::Free;
    Ref<InGameUILoader> ScenLoader;

    void WlaczNaStart() { OnClick(0); }

    bool CanInteract(float Dyst) override;
    void OnClick(int IndexBtnu) override;

    void Update();      // an arrow leads to a free one, while nothing else leads him
    void OnDisable();

private:
    void OpenFreeLootBox();
};

// Decides, some seconds after the captain came aboard, whether boxes wait for him. Only on phones.
class LootBoxManager : public Component {
public:
    Ref<Object> LootFree, LootForAds;   // hidden until then

    void CzyDawacLootBox();
    void TestFreeBox();                 // for developers: the free box at once, with any rewards
    void TestBoxForStart();             // or with those of the first one
    void Start();

private:
    bool BylGameOver = false;           // he came home because he fell
};
