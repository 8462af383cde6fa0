#pragma once

#include "engine/object/Component.h"
#include "game/common/IUsun.h"
#include "game/interaction/IInteractable.h"

class AsortymentSklepu;
class AudioEvent_;
class EfektRozw;
class MyFunction;

// The till of the shop on the captain's own planet. There is one. While generators give power the shop is open; customers
// who queue pay when the captain stands here.
class KasaSklepu : public Component, public IInteractable, public IUsun {
public:
    static inline Ref<KasaSklepu> instance;

    Ref<AsortymentSklepu> asortymentSklepu;
    Ref<Object> SpamKlienciPoz, WejscieDoSklepu, KasaPozycja, MonetyLecaDoTegoObiektu;   // for the assortment
    Ref<EfektRozw> EfeknNaNaliczenie;                     // somebody pays
    Ref<MyFunction> myFunction;
    Ref<AudioEvent_> PowerOn, PowerOff, AlarmNoPower;     // power came, went, is missing

    bool SklepCzynny() const { return SkelCzynnyT; }      // open
    void SetSklepCzynny(bool open);                       // everybody hears of it, also when nothing changed
    bool CzyJestPrad() const;
    bool CzyJestPradJesliTakWezGo();                      // the first generator that has power gives a unit
    void CallCaptain();                                   // an arrow leads him here while somebody waits to pay

    std::optional<ButtonSets> ButtonSetsT() override { return std::nullopt; }
    bool CanInteract(float) override { return true; }
    void OnClick(int) override {}
    void OnFocused(Ref<Object> ObiektPlayer) override;
    void OnUnfocused() override;
    void UsunTenObiektGdyWPrieview() override;
    void UsunZmienneTegoObiektu() override {}

    void OnCreate();
    void Start();
    void OnDisable();

private:
    Routine PobierajPradCoChwile();
    Routine ObslugujKolejke();
    void NoPower();
    bool SkelCzynnyT = false;
    bool PlayerObslugujeKase = false;                     // he is here, and so is the camera
    RoutineHandle SprawdzajKlienta;
};
