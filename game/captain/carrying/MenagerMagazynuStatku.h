#pragma once

#include "engine/math/Vector.h"
#include "engine/object/Component.h"
#include "game/items/loot/Collect.h"

class AudioEvent_;
class FeedbackPlayer;
class MagazynStatku;
class MyFunction;
class OnEnablAddMagazineShelf;

// On the lander: takes what is brought, as long as it can carry it, and unloads at home. Goods fly out of it onto the
// shelves that have room, the rest into the chest.
class MenagerMagazynuStatku : public Component, public ITakeZasoby {
public:
    static inline Ref<MenagerMagazynuStatku> instance;   // the newest
    Ref<::MagazynStatku> magazynStatku;
    Ref<MyFunction> myFunction;
    Ref<FeedbackPlayer> PrzyjecieEfekt;                  // something arrives, or is refused
    Ref<AudioEvent_> DzwiekDodaniaDoStatku, DzwiekOddajmowaniaZeStatku, BrakMiejscaSound;   // it comes, it goes, it doesn't fit
    float WagaTegoCoLeciDoMnie = 0;                      // weight of what is on its way
    bool Zrzucam = false;                                // it unloads, or has done so since it was switched on
    bool BrakMiejsca = false, KomunikatWracajDoStatku = false;   // the captain knows that nothing more fits
    bool JestemNaInnejPlanecie = false;                  // away from the ship

    bool CzyMogePrzyjacRzeczyNaStatek(Zasoby::ItemType typ);   // one more of it, with all that is on its way
    float ProcentZapelnienia() const;                    // 1: it is full
    void Dodanie(Zasoby::ItemType typ);                  // one more, at once
    void KomunikatBrakMiejsca();                         // tells that it doesn't fit; the first time it ends the visit
    bool CzyMamWMagazynieTyleTejRzeczy(Zasoby::ItemType typ, int ile) const;

    void ZrzucToCoWioze();                               // unloads, once
    void ZrzucToCoMamButton();                           // unloads again
    static Ref<OnEnablAddMagazineShelf> MagazynKtoryMozetoPrzyjac(Zasoby::ItemType item);   // a storage with room for it; may be none
    // One, by air. It is booked when it arrives, unless it is already (`zaksiegowane`).
    static void WyslijNaPolke(const Ref<OnEnablAddMagazineShelf>& shelf, Zasoby::ItemType type, Vector3 from, bool zaksiegowane = false);

    // The ship has reached another zone and celebrates that first.
    static bool CzyLeceDoNowejGalaktyki();
    void KartaBedzieszLecialDoNowejGalaktyki();

    void WysylamZasoby(int ilosc, Zasoby::ItemType typ) override;
    void TakeZasoby(int ilosc, Zasoby::ItemType typ, SposobPrzenoszenia sposobPrzenoszenia) override;
    void UpdateTextAll();
    void TellThatItIsFull();
    void OnCreate();
    void OnEnable();
    void OnDisable();

private:
    void Sound(const Ref<AudioEvent_>& sound);
    Routine Unload();
    void EndUnloading();
    bool unloading = false;
    float quietUntil = 0;   // game time; he has just been told that nothing more fits
    Ref<Object> watched;   // where the camera looks, too, while goods fly there
    void Watch(const Ref<Object>& place);
};
