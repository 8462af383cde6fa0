#pragma once

#include <vector>

#include "engine/object/Component.h"
#include "game/interaction/IInteractable.h"
#include "game/ui/windows/UI_DanieNagrody.h"

// A box of rewards that stands aboard: for free, or for watching an ad. Whoever stays at it for a moment opens it.
class LootBox_Launcher : public Component, public IInteractable {
public:
    enum class Typ { Free, ForAds };

    std::vector<UI_DanieNagrody::NagrodaComp> JakaNagroda;
    Typ JakiTyp = Typ::Free;
    bool CzyWlaczony = true;
    float TimeToOpen = 0.5f;   // s
    float OffsetY = 0;         // of the ring, world units
    Ref<InGameUILoader> ScenLoader;

    void WlaczNaStart() { OnClick(0); }

    std::optional<ButtonSets> ButtonSetsT() override { return ButtonSets().OnlyCirkleP(TimeToOpen, OffsetY); }
    bool CanInteract(float Dyst) override;
    void OnClick(int IndexBtnu) override;
    void OnFocused(Ref<Object>) override {}
    void OnUnfocused() override {}

private:
    void OpenFreeLootBox();
};

// Decides, some seconds after the captain came aboard, whether boxes wait for him. Only on phones.
class LootBoxManager : public Component {
public:
    Ref<Object> LootFree, LootForAds;   // hidden until then

    void CzyDawacLootBox();
    void Start();

private:
    bool BylGameOver = false;           // he came home because he fell
};
