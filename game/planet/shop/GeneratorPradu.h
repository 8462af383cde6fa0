#pragma once

#include <string>
#include <vector>

#include "engine/object/Component.h"
#include "game/common/IUsun.h"
#include "game/interaction/IInteractable.h"

class Animator;
class AudioEvent_;
class MyFunction;
class ObiektZapisywalny;

// Burns the ship's crystals for the power of the shop. It pulls them while the captain stands beside it; once it was full, it
// takes none until it is empty.
class GeneratorPradu : public Component, public IInteractable, public IUsun {
public:
    static constexpr float CrystalsAUnit = 0.01f;         // of power

    Ref<MyFunction> MyFunctionSkr;
    Ref<Object> PrelSkala;                                // the gauge: its height is how full it is
    int MaxKrszytalow = 20;
    float IleMamKrysztalow = 0;
    bool FreePower = false;                               // the wind turns it: it needs no crystals
    float JakSZybkooPobieramKrszytalu = 0.1f;             // s from one crystal to the next
    Ref<Object> MiejsceDoKtoregoLEcaKrysztaly;            // its funnel
    Ref<ObiektZapisywalny> obiektZapisywalny;             // none: MyName is its name
    std::string MyName, ExtraName;
    std::vector<Ref<Object>> WylaczJesliNieMamPradu;      // there while it has fuel
    Ref<Animator> AnimNaPrad;                             // "PowerOn"
    bool Naladowany = false;                              // it takes none now
    Ref<AudioEvent_> SoundNaPobranieKryszt;
    Ref<Object> WlaczGdyNieMamKrysztalow;                 // he has none, and it needs some

    bool CzyMamEnergie() const { return FreePower || IleMamKrysztalow > 0; }
    void PoborJednostkiPradu();                           // the till draws a unit of power

    std::optional<ButtonSets> ButtonSetsT() override { return std::nullopt; }
    bool CanInteract(float) override { return !Naladowany; }
    bool GivesWay() const override;               // without crystals he can only look at it, also where it stands over a bed
    void OnClick(int) override {}
    void OnFocused(Ref<Object> ObiektPlayer) override;
    void OnUnfocused() override;
    void UsunTenObiektGdyWPrieview() override;
    void UsunZmienneTegoObiektu() override {}

    void OnEnable();
    void Start();
    void OnDisable();

private:
    Routine PobierajKrysztalyOdPlayera();
    void PobieramKrysztaly();
    void UpdateSkala();
    void ZapiszIleMamTowaru();
    std::string Key() const { return MyName + ExtraName + "IleMamTowaru"; }
    bool loaded = false;
    RoutineHandle PobieranieKrysztalow;
};
