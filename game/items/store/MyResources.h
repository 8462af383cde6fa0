#pragma once

#include <vector>

#include "engine/data/Map.h"
#include "engine/data/Shared.h"
#include "engine/object/Asset.h"
#include "engine/object/Component.h"
#include "game/common/goods/Zasoby.h"

class Bibl_AllZasoby;

// So much of one resource: prices, entries of a wallet, rewards.
struct ZasobyInfo {
    Zasoby::ItemType Type = Zasoby::Empty;
    int ilosc = 0;

    ZasobyInfo() = default;
    ZasobyInfo(Zasoby::ItemType type, int amount) : Type(type), ilosc(amount) {}
};

// An amount of every resource there is. It is empty until Inicjalizacja.
class MyResources : public Asset {
public:
    static constexpr int Most = 1000000000;   // of each resource

    Ref<Bibl_AllZasoby> biblAllZasoby;
    std::vector<Shared<ZasobyInfo>> ZasobyInfoList;   // in the library's order
    Map<Zasoby::ItemType, Shared<ZasobyInfo>> ZasobyInfoDict;   // the same entries
    Map<Zasoby::ItemType, int> GetItemsAmmountList;   // gained, not yet announced

    void Inicjalizacja();   // all zero
    bool CzyMamToWZasobach(Zasoby::ItemType type, int ile) const { return GetItemsAmmount(type) >= ile; }
    int GetItemsAmmount(Zasoby::ItemType type) const;
    int GetCenaItemsu(Zasoby::ItemType type) const;   // of one

    void AddItems(Zasoby::ItemType type, int ile, bool PokazKomunikat);
    void ZabierzZasoby(Zasoby::ItemType type, int ile);   // never below zero
    void SetItems(Zasoby::ItemType type, int ile);        // tells nobody
    // Gains that follow each other closely are announced together.
    void KomunikatODodaniu(Zasoby::ItemType type, int ile);
    void UsunWszystkieZasobyKtoreMam();

    // To and from the saved game, under each resource's name and the ending.
    void Save(const std::string& ending) const;
    void Load(const std::string& ending);

private:
    Routine Announce();
    RoutineHandle announcement;
};

// What the captain owns.
class MojeZasoby : public Component {
public:
    static inline Ref<MojeZasoby> instance;
    Ref<MyResources> myResources;

    void Inicialize();
    void SaveZasoby() { myResources->Save(""); }
    void WyczyscZasoby();

    void Start();
    void OnDestroy();
};
