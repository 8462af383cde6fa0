#pragma once

#include "engine/object/Component.h"
#include "game/common/goods/Zasoby.h"
#include "game/ui/windows/Standstill.h"

class CustomButton;
class FeedbackPlayer;
class InGameUILoader;
class Label;
class Picture;

// The captain fell: for some seconds the player may bring him back. The first time in a run is free, later ones cost gems
// or a life shot.
class Revive_UI : public Component {
public:
    static inline Ref<Revive_UI> instance;

    float JakDlugoOdliczaj = 5;          // s, real time
    int CeneWGemsachNaStart = 20;
    int CenaWGemach = 0;                 // of this offer
    bool BedePlacilCureShotem = false;   // the second button takes a life shot
    bool StopOdliczanie = false;
    Ref<Picture> progressBar;            // full at the start
    Ref<Label> Text;                     // the seconds left
    Ref<Object> stake;                   // says what it costs not to be revived
    Ref<Object> BtnNoThenks;             // appears after a while
    Ref<FeedbackPlayer> FedbackOnSecond; // beats
    Ref<CustomButton> BtnDiamenty, BtnReklama;
    Ref<InGameUILoader> MyLoader;

    void GetReviveZaDiamnetyy();         // the first button
    void GetReviveZaReklame();           // the second one
    void NaOdliczanieComplete();         // no revive: the run is over
    void GetRevive();
    void Wyjscie();
    void ResetCzasOdliczania();

    void OnCreate() { instance = this; }
    void Start();
    void OnDestroy() { standstill.End(); }

private:
    Routine CountDown();
    void ShowTime();
    void Pay(Zasoby::ItemType type, int amount);
    int IleSekund = 0;                   // left
    bool reviveResolved = false;
    Standstill standstill;
};
