#pragma once

#include "engine/ai/behaviour/TreeTask.h"
#include "game/common/goods/Zasoby.h"

class AsortymentSklepu;
class IShelf;
class PathAgent;
class TakeZasobyCollector;
class ToCoNiose;

// On the captain's own planet: carries goods from where they are made to the shelves of his shop. Ends when nothing is to be
// done; elsewhere that is at once.
class Uzupelniaj_Poly : public TreeAction {
public:
    enum class WJakimStanieJestem : int { None, IdeDoPolki /* to a shelf of the shop */, IdeDoMagazynu /* to the goods */, PobieramZMagazynu /* takes them */, UzupelniamPolke /* fills the shelf */ };
    WJakimStanieJestem MyState = WJakimStanieJestem::None;

    void OnAwake() override;
    TaskStatus OnUpdate() override;

private:
    bool Begins();                      // false: no shelf lacks what somewhere lies ready
    void Takes();
    std::vector<Ref<IShelf>> ListaPolekKtoreNieSaPelne() const;             // of the shop, and their goods lie ready
    Ref<IShelf> MagazynZProduktem(Zasoby::ItemType type) const;             // that has some; none: there is none
    Ref<IShelf> JakaPolkaNieJestPelnaZTymItemem(Zasoby::ItemType type) const;   // of the shop
    void FlyTo(const Ref<IShelf>& shelf);
    bool Arrived() const;

    Ref<AsortymentSklepu> Asortyment_;
    Ref<TakeZasobyCollector> TakeZasobyCollectorSkr;
    Ref<ToCoNiose> toCoNiose;
    Ref<PathAgent> agent;
    Ref<IShelf> WybranaPolka, WybranyMagazyn;
    float CzasOstatniegoUpdate = 0, since = 0;   // game time; since when nothing has moved on
};
