#pragma once

#include <string>

#include "engine/data/DateTime.h"
#include "engine/object/AuthoredEvent.h"
#include "game/ship/machines/IMaszyna.h"
#include "game/ship/machines/SavedMachine.h"

class AudioEvent_;
class FeedbackPlayer;
class ProgressBar;
class SoundClip;
class SoundSource;

// Turns what lies on its intake into what its tray accepts: it waits until the intake is full and the tray has room,
// swallows piece by piece, works, and puts the products out one after the other. It works by the clock, also while nobody
// plays.
class MaszynaPrzetwarzajaca : public SavedMachine, public IMaszyna, public I_IlePotrzebuje {
public:
    enum class Stan : int { None = 0, CzekamNaWsad = 1, PobieramToCoWeWsadzie = 2, Przetwarzam = 3, CzekamNaOdbior = 4 };   // saved

    std::string MojaNazwa = "Maszyna";               // tells machines of one room apart
    float IleSekundTrwaPrzetwarzanie = 5;            // s it works
    int IloscProduktowNaWsad = 1;                    // so many products a load
    float OpoznienieMiedzyProduktami = 0.1f;         // s from one to the next
    Ref<Pulki> InputPulki, OutputPulki;
    bool ZamknijWsadPrzedPobraniem = false;          // its lid shuts as soon as the intake is full
    Ref<FeedbackPlayer> ZamknijWsad, OtworzWsad, PracaIdle, ZamknijOutput, OtworzOutput;   // PracaIdle runs while it works
    Ref<FeedbackPlayer> FedbackNaPrzyjecieWInput;
    AuthoredEvent<> OnTakieFromOutputEvent, OnWyplutyGotowy;   // somebody took a product; one has come out
    AuthoredEvent<float> SkalaWypelnienia;           // how full the intake is, 0 to 1
    AuthoredEvent<int, Zasoby::ItemType> IleCzegoPotrzbujeEvent;
    std::string WhatItLacks;                         // a term: told to the captain who stops before it while its intake lacks something
    Ref<ProgressBar> progressBar;                    // seen while it works
    Ref<SoundClip> DzwiekPetliPrzetwarzania;         // heard while it works
    Ref<Object> PunktDzwiekuPrzetwarzania, PunktDzwiekuGotowegoProduktu;   // none: the machine itself
    float GlosnoscDzwiekuPrzetwarzania = 0.32f, MinimalnyDystansDzwieku = 16, MaksymalnyDystansDzwieku = 42;
    Ref<AudioEvent_> DzwiekUtworzonegoProduktu;
    float GlosnoscDzwiekuGotowegoProduktu = 0.8f;

    DateTime StartPrzetwarzania;
    int IleSekundDoKonca = 0;

    Stan WJakimStanie() const { return stan; }
    bool TrayHasRoom() const;                        // for one more load
    void SetWJakimStanie(Stan value);
    Ref<Pulki> InpuShelf() const override { return InputPulki; }
    Ref<Pulki> OutputShel() const override { return OutputPulki; }
    int IlePotrzebujeT() const override;
    Zasoby::ItemType ZasobyInfo() const override;

    // Each state's own look at whether it is over.
    void SprawdzjCzyPolkaInputZaladowana();
    void CzekamNaRozpoczecieProdkcji();
    void EfektWessaniaToCoByloWeWsadzie();
    void Przetwarzam();
    void CzekamNaOdbior() { SetWJakimStanie(Stan::CzekamNaWsad); }
    void WyplujProdukt();
    void BookTheTray();                              // one that is a storage: the ship pays from it

    void OnCreate();
    void OnEnable();
    void OnDisable();

private:
    int Load() const;                                // products
    int FreeRoom() const;                            // of the tray, with all that is on its way there
    void Fill();
    void TellWhatItLacks() const;
    void NaPrzyjecieWInput();
    void OnTakeFromOutputEventFunction() { OnTakieFromOutputEvent.Raise(); }
    void UstawDzwiekPrzetwarzania(bool odtwarzaj);
    void LoadDane();
    void ZapiszDane(Dane_Miejsca_Manager& place) override;
    void UsunDane(Dane_Miejsca_Manager& place) override;

    Stan stan = Stan::None;
    int doWyplucia = 0;                              // finished products that are still to come out
    Ref<SoundSource> dzwiekPrzetwarzaniaSource;
};
