#pragma once

#include <vector>

#include "engine/object/Component.h"
#include "engine/physics/Layers.h"
#include "game/ui/windows/Standstill.h"

class FeedbackPlayer;
class InGameUILoader;
class Label;
class PerkData;
class Perks_Ikon;
struct Contact;

// Stops the run for a choice of perks, and lets it go on afterwards.
class PerkiTriger : public Component {
public:
    static inline Ref<PerkiTriger> instance;
    static constexpr const char* Waits = "PerkDoWyboru";   // saved: he has earned a perk, and may have closed the game before he chose it

    Ref<InGameUILoader> window;
    LayerMask WarstwaGracza = LayerMask(0);   // who sets it off by touching its collider, once

    void Uruchom();             // not on a mining planet
    bool Choosing() const { return choosing; }
    void UstawieniaNaExit();

    void OnCreate() { instance = this; }
    void OnEnable();
    void OnDisable();
    void OnTriggerBegin(const Contact& contact);
    void OnDestroy() { standstill.End(); }

private:
    void OfferWaiting();
    bool choosing = false, Uruchomiony = false;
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
    Ref<FeedbackPlayer> OnClickEfekt;         // one was picked

    void OnClickedPerk(int Index);
    void Wylacz();

    void OnCreate() { Instance = this; }
    void Start() { StartRoutine(Deal()); }
    void Update();

private:
    Routine Deal();
    bool chosen = false;
};
