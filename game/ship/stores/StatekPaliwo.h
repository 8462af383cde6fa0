#pragma once

#include <vector>

#include "engine/math/Color.h"
#include "engine/object/AuthoredEvent.h"
#include "engine/object/Component.h"
#include "game/common/goods/Zasoby.h"
#include "game/ship/machines/IMaszyna.h"
#include "game/ship/stores/FuelGuide.h"
#include "game/ship/stores/Pulki.h"

class FeedbackPlayer;
class PreloaderFromSpriteRender;
class SpriteRenderer;
class Statek;

// Shows whether the lander in the hangar is ready to fly.
class StatekCzyMaPaliwo : public Component {
public:
    Ref<Statek> statek;                               // its door opens only when it is ready; may be none
    Ref<FeedbackPlayer> FedbackGotowyDolatania, FedbackBrakPaliwa;
    std::vector<Ref<Object>> WlaczyGdyGotowyDoLatania;   // on while it is ready
    std::vector<Ref<SpriteRenderer>> Czesci;          // its parts, dark while it isn't
    Color KolorBezPaliwa{0.45f, 0.42f, 0.6f, 1};
    bool Gotowy = false;

    void GotowyDoLatania();
    void BrakPaliwa();
    void Update();

private:
    void Show(bool ready);
    Routine StoreSpareFuel();
    RoutineHandle storesFuel;
    FuelGuide guide;                                  // while it lacks some
};

// The lander's tank. What comes to lie on its shelf fills it, unit by unit; a full one makes the lander ready. Coming home
// empties it.
class StatekPaliwo : public Component, public I_IlePotrzebuje {
public:
    static inline Ref<StatekPaliwo> instance;   // the newest
    Ref<PreloaderFromSpriteRender> MyPrel;      // shows how full it is
    int PojemnoscBaku = 6;                      // units it holds
    int ObecnyStanPaliwa = 0;
    Ref<Pulki> InputPulki;
    Ref<StatekCzyMaPaliwo> StatekCzyMaPaliwoSkr;
    Ref<FeedbackPlayer> FedbackNaDodawanie;
    AuthoredEvent<int, Zasoby::ItemType> IleCzegoPotrzbujeEvent;   // it lacks so many

    bool CzyZatankowany() const { return ObecnyStanPaliwa >= PojemnoscBaku; }
    int IlePotrzebujeT() const override { return PojemnoscBaku - ObecnyStanPaliwa; }
    Zasoby::ItemType ZasobyInfo() const override { return Zasoby::Fuel; }
    bool PobierzCalePaliwo();                   // all of it is gone
    bool TryConsumeFuelForExplosion();          // false: there was none
    void DodajEnergie(int Ile);
    static std::vector<Ref<IMaszyna>> Boilers();
    static std::vector<Ref<Pulki>> TraysOfBoilers();   // for what they burn
    static Ref<Object> WhereItWaits(Zasoby::ItemType type, int wanted = 1);   // the nearest shelf aboard with so many, else with some; none: there is none
    void UpdatePreloader();
    void UpdateIleCzegoPotrzbujeEvent();        // tells again what it lacks

    void NaPobranie(Ref<Pulki> shelf);
    void SprawdzGotowosc();                     // after an attack
    void OnCreate();
    void Start();
};

// In the interface: one thing is shown while the lander is ready, another while it isn't.
class JesliJestPaliwoWStatku : public Component {
public:
    Ref<Object> WlaczGdyJestPaliwo, WylaczGdyJestPaliwo;
    void CzyJestPalio(bool czyJest);
    void OnEnable();
    void OnDisable();
};
