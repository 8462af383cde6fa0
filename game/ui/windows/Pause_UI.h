#pragma once

#include "engine/object/Component.h"
#include "game/ui/windows/Standstill.h"

class CustomHorizontalLayoutGroup;
class InGameUILoader;
class OpacityGroup;
class PerkData;
class TermLabel;

// The pause screen: while it is open, the run stands nearly still and the captain can't be hurt. It shows the perks of
// the run and how the crew is.
class Pause_UI : public Component {
public:
    static inline Ref<Pause_UI> instance;

    Ref<InGameUILoader> MojaScenaLoader;
    Ref<OpacityGroup> panel;
    Ref<PerkData> perkData;
    Ref<Object> PerkPauzaIkonPrefab, CrewKartaPrefab;   // templates of cards
    Ref<CustomHorizontalLayoutGroup> KontenerNaPerki;
    Ref<Object> KontenerNaCrewKarty;
    Ref<TermLabel> goHome;                              // on the button that does it

    void BtnExit();     // back into the run
    void AskToGoHome();   // ends it; asks first where that costs him the zone's way
    void BtnGoHome();
    void BtnSettings();

    void OnCreate() { instance = this; }
    void Start();
    void Update();
    void OnDestroy();

private:
    void ShowCards();
    void FitCrew() const;
    void FitPerks() const;
    Standstill standstill;
};
