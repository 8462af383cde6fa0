#pragma once

#include <map>
#include <optional>

#include "game/crew/tasks/CarryingCrewAction.h"

// Carries goods from the stores to whatever aboard wants them: machines, the pot, the lander's tank. What no shelf takes
// any more goes into a bin. Ends when nothing is left to do.
class Uzupelniaj_PolkinaStatku : public CarryingCrewAction {
public:
    enum class WJakimStanieJestem : int {
        None, IdeDoPolki /* carries to a shelf */, IdeDoMagazynu /* walks to a storage */, PobieramZMagazynu /* takes there */, UzupelniamPolke /* unloads */, IdeDoKosza
    };
    struct OpcjaUzupelnienia {
        Ref<IShelf> Polka;              // takes one more
        Zasoby::ItemType Typ;           // of it, and some storage has it
    };
    WJakimStanieJestem MyState = WJakimStanieJestem::None;

    static int Fetched(const Ref<IShelf>& shelf);              // so many pieces will come into the hands of who is on his way to get them for it
    static void LeaveToTheCaptain(const Ref<IShelf>& shelf);   // he fetches what it lacks: nobody else sets off for it; none: he doesn't

protected:
    void OnCrewStart() override;
    TaskStatus OnCrewUpdate() override;
    void OnCrewEnd() override;
    virtual std::optional<Zasoby::ItemType> SprobujWybracProdukt(const IShelf& shelf) const;
    std::optional<Zasoby::ItemType> Lacks(const IShelf& shelf) const;        // and some storage has it
    bool SprawdzamCzyDanyItamJestWMoichMagazynach(Zasoby::ItemType type) const { return !StoragesWith(type).empty(); }

private:
    std::vector<OpcjaUzupelnienia> ZnajdzOpcjeUzupelnienia() const;
    bool GoesToStorageOf(Zasoby::ItemType type);   // false: there is none
    bool Begins();
    bool StillWanted() const;           // somebody else may have filled the shelf meanwhile
    void Loads();
    void Unloads();
    void CarriesAway();                 // to a shelf that takes it, or to a bin
    bool BoilerComesFirst(Zasoby::ItemType type, const IShelf& shelf) const;   // before this shelf

    void Serves(const Ref<IShelf>& shelf);   // none: no shelf any more
    static inline std::map<int, Ref<Uzupelniaj_PolkinaStatku>> helpers;   // who serves which shelf, by its object's id: one is enough
    static inline Ref<IShelf> servedByCaptain;

    Ref<IShelf> WybranaPolka, WybranyMagazyn;
    int served = 0;                     // id of the shelf's object; 0: none
    float lastPiece = 0;                // game time at which he got or gave one
};

// The same for one product, when he is hungry. Where it is the main one, whatever else the shelf takes stands in for it: fruit for meat in the pot.
class UzupelnijDanyProdukt : public Uzupelniaj_PolkinaStatku {
public:
    Zasoby::ItemType ITEM_DoUzupelnienia = Zasoby::Mieso;

protected:
    std::optional<Zasoby::ItemType> SprobujWybracProdukt(const IShelf& shelf) const override;
};
