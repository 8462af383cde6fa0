#pragma once

#include <string>

#include "engine/math/Vector.h"
#include "engine/object/Component.h"
#include "game/common/IUsun.h"
#include "game/interaction/IInteractable.h"
#include "game/items/loot/Collect.h"

class Bili_Roslin;
class Collider;
class Roslina;
class WlasciwosciRosliny;

// A garden bed. Who comes near with a seed sows it; after the harvest it is free again.
class Grzadka : public Component, public IInteractable, public ITakeZasoby, public IUsun {
public:
    enum class JakiStan : int { None = 0, CzekamNaZasianie = 1, Zasiana = 2 };

    Ref<Bili_Roslin> BiblRoslin;
    bool ZasianaNaStart = false;                  // RoslinaNaStart grows here from the start: ripe, and in need of nobody
    Ref<WlasciwosciRosliny> RoslinaNaStart;
    Ref<Object> PozSpamowania;                    // where plants grow
    Ref<Collider> MyKol;
    Ref<Object> PokazGdyNieMaNasionka;            // he has no seed
    float CoIlePokazujZeCzegosNieMasz = 12;       // s from one such hint to the next, at least

    JakiStan Stan() const { return StanT; }
    const Ref<Roslina>& RoslinaZesp() const { return plant; }
    Vector3 Place() const { return place; }       // also while it still sprouts
    void Zasiej(const WlasciwosciRosliny& species);
    void UsunZasianaRosline();                    // it was harvested

    std::optional<ButtonSets> ButtonSetsT() override { return std::nullopt; }
    bool CanInteract(float Dyst) override;
    void OnClick(int) override {}
    void OnFocused(Ref<Object> ObiektPlayer) override;
    void OnUnfocused() override {}
    void WysylamZasoby(int ilosc, Zasoby::ItemType) override { LeciNiasionko = ilosc; }
    void TakeZasoby(int ilosc, Zasoby::ItemType typ, ::SposobPrzenoszenia sposobPrzenoszenia) override;
    void UsunTenObiektGdyWPrieview() override;
    void UsunZmienneTegoObiektu() override;

    void Start();

private:
    void Inicjacja();
    void SetStan(JakiStan value);
    void SpamujRosline();
    Ref<WlasciwosciRosliny> SpeciesThatIsToBeHad() const;
    std::string MyName, CoZasiane;                // its name, that of its species
    Vector3 place;
    JakiStan StanT = JakiStan::None;
    Ref<Roslina> plant;
    int LeciNiasionko = 0;                        // seeds on their way
    float LastPoproszonePodlewanie = -100, CzasOstatniegoPokazania = -100;   // game time of the last seed, and hint
};
