#pragma once

#include <vector>

#include "engine/object/Component.h"
#include "game/ui/pieces/Standstill.h"

class InGameUILoader;
class Label;
class PerkData;
class Perks_Ikon;

// Stops the run for a choice of perks, and lets it go on afterwards.
class PerkiTriger : public Component {
public:
    static inline Ref<PerkiTriger> instance;

    Ref<InGameUILoader> window;

    void Uruchom();             // not on a mining planet
    bool Choosing() const { return choosing; }
    void UstawieniaNaExit();

    void OnCreate() { instance = this; }
    void OnDestroy() { standstill.End(); }

private:
    bool choosing = false;
    Standstill standstill;
};

// Three perks at random, of which the captain takes one. It helps him at once.
class Perks_Window : public Component {
public:
    static inline Ref<Perks_Window> Instance;

    Ref<InGameUILoader> MojaScenaLoader;
    Ref<PerkData> perkData;
    std::vector<Ref<Perks_Ikon>> perkIcons;   // the cards
    std::vector<Ref<Label>> effects;          // what each of them does

    void OnClickedPerk(int Index);
    void Wylacz();

    void OnCreate() { Instance = this; }
    void Start() { StartRoutine(Deal()); }
    void Update();

private:
    Routine Deal();
    bool chosen = false;
};
