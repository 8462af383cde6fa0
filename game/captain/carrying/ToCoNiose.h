#pragma once

#include <vector>

#include "engine/math/Vector.h"
#include "engine/object/Component.h"
#include "engine/object/Event.h"
#include "game/common/goods/Zasoby.h"

class IShelf;
class Kosz;
class OnEnableAddIshelf;
class ParametryPlayera;
class PlayerStateMenager;
class SpriteRenderer;

// What a character holds in his hands: a stack over his head. Things fly to him (TakeZasobyCollector), and leave for a
// shelf, a bin or the lander. When the captain's body goes, the ship has them.
class ToCoNiose : public Component {
public:
    struct itemsData {
        Zasoby::ItemType typ = Zasoby::None;
        Ref<Object> ZespamowanaIkonka;   // its picture
        bool operator==(const itemsData&) const = default;
    };

    Zasoby::ItemType CoNiose = Zasoby::None;             // what he took last
    Ref<::ParametryPlayera> ParametryPlayera;            // how much he can carry
    int ZasobyWLocie = 0;                                // on their way to him
    std::vector<itemsData> items;                        // the last one is on top
    Ref<Object> Kontener;                                // where the stack stands
    Ref<Object> PrefabSprajt;                            // template of a picture
    Ref<OnEnableAddIshelf> ShelfWZasiegu, ShelfDoKtorejWysylam;   // the one in reach that takes something, the one he serves
    float offset = 0.5f;                                 // world units from one to the next
    float JakSzybkoDodaje = 0.1f;                        // s between two that go onto a shelf
    float MnoznikSkaliIkonek = 1;                        // of a few pieces; more are drawn at their own size
    Ref<PlayerStateMenager> playerStateMenager;          // beside it
    bool bearerIsSaved = false;                          // his record has what he holds, when his body goes
    bool NieSprawdzajCzyCosNiose = false;                // he may hold something and do something else
    Event<Zasoby::ItemType> PrzyjalNowaRzecz, UsunalRzecz;   // something came, something went

    static bool CaptainCarries();                        // anything: he is on his way with it
    void TakeZasoby(int ilosc, Zasoby::ItemType typ);    // one more of it; `ilosc` less are on their way
    bool CzyMogePrzyjacObiekt(Zasoby::ItemType typ) const;   // one more may be sent to him
    bool IsCaptainFood(Zasoby::ItemType typ) const;      // his own soup: he puts it down nowhere
    bool CzyJestemPelny() const;
    int PobierzLimitDlaOwocowLubDomyslny(Zasoby::ItemType typ) const;
    bool CzyMamZasob(Zasoby::ItemType typ) const { return IleMamZasobu(typ) > 0; }
    int IleMamZasobu(Zasoby::ItemType typ) const;
    bool CzyObslugujeAwarieStatku() const;               // he repairs the ship, with something in his hands

    void ZacznijWyslacZasoby();                          // what ShelfWZasiegu takes goes there, one by one
    bool WyslijZasobNaPolke(const Ref<IShelf>& polka, Zasoby::ItemType typ);   // one, now; false: it can't
    void WysylajNaStatekZasob();                         // the top one, into the lander
    void WyslijDoKosza(const Ref<Kosz>& kosz);           // the top one
    void UsuwamItem(Zasoby::ItemType typ, const Ref<Object>& icon) { RemoveCarriedItem(typ, icon, true); }
    void UsuwamWszsytkoCoMam();

    // Holds his load there instead, such as a bowl to eat from, and does other things meanwhile.
    void HoldAt(const Ref<Object>& place);
    void HoldAbove();                                        // in his arms again
    void RemoveCarriedItem(Zasoby::ItemType typ, Ref<Object> icon, bool stopCarryingWhenEmpty);

    // --- Fuel near a fire
    bool TryGetFuelExplosionCenter(Vector3& center) const;   // he holds fuel; where
    bool TryGetFuelExplosionCenterNear(Vector3 firePosition, float maxDistanceSquared, Vector3& center) const;
    bool TryConsumeFuelForExplosion(Vector3& center);        // all of it is gone

    void Save();
    void SprawdzCzyCosNiose();
    void SprawdzPaliwoPrzyOgniu();                           // fuel in his hands blows up near a flame
    void OnCreate();
    void OnEnable();
    void OnDisable();
    void OnDestroy();

private:
    Vector3 Top() const;
    Vector3 PlaceOf(const itemsData& item) const;
    const itemsData* TopmostFor(const IShelf& shelf) const;
    void SendToShelf(const Ref<IShelf>& shelf, itemsData item);
    void Stack();
    void Carry();
    Routine WysylanieNaPulke();
    bool consumingFuelForExplosion = false;
    Ref<Object> aboveParent;                                 // none: the load is where it belongs
    Vector3 abovePlace;
};
