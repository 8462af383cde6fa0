#pragma once

#include "engine/object/Component.h"
#include "game/ui/windows/Standstill.h"

class CustomHorizontalLayoutGroup;
class InGameUILoader;
class OpacityGroup;
class PerkData;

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

    void BtnExit();     // back into the run
    void BtnGoHome();   // ends it
    void BtnSettings();

    void OnCreate() { instance = this; }
    void Start();
    void Update();
    void OnDestroy() { standstill.End(); }

private:
    void ShowCards();
    void FitCrew() const;
    Standstill standstill;
};
