#pragma once

#include <string>
#include <vector>

#include "engine/data/DateTime.h"
#include "engine/object/Component.h"
#include "game/ship/layout/IUsun.h"

class CreatorWynalazkow;
class FeedbackPlayer;
class ObiektZapisywalny;
class ShipRooms;
class WorldText;

// The inventor's workshop. One of the crew invents here, gadget after gadget, out of nothing but time. Up to three lie about;
// once all are taken he begins anew. He needs to be here to finish one. It goes on by the clock while nobody plays.
class WynalazkiMaker : public Component, public IUsun {
public:
    enum class Stan : int { Brak = 0, WProdukcji = 1 };      // saved: rests, at work

    Ref<CreatorWynalazkow> CreatorWynalazkowSkr;
    Ref<Object> SpamPoz;                                     // where gadgets jump out
    Ref<ShipRooms> ShipRoomsSO;                              // lists it
    int MaksymalnaLiczbaDoWyprodukowania = 3, CzasProdukcjiJednegoPrzedmiotuWSekundach = 15;   // gadgets in a row, s for each
    Ref<::ObiektZapisywalny> ObiektZapisywalny;              // none: the nearest above
    Ref<FeedbackPlayer> ImpulsNaTworzenie, Pracuje;          // a gadget is done; he is at work
    Ref<WorldText> TextOdlicznie;                            // how long it still takes

    struct Gadget {
        std::string id;
        Ref<Object> object;
    };
    std::vector<Gadget> WyprodukowaneObiekty;                // those that lie here
    int IloscWyprodukowanych = 0;                            // made in a row and not yet taken
    std::string PracownikName;                               // the inventor; empty: none
    DateTime StartProdukcji, StartProdukcjiJednegoPrzedmiotu;   // of the row, of this gadget

    const std::string& NameTegoObjektu() const;              // as saved games know it
    Stan StanProdukcji() const { return stan; }
    bool CzyJestemWolny();                                   // it needs an inventor
    bool Obecny() const { return ObecnyT; }                  // he is here
    void SetObecny(bool here);

    void SprawdzCoSekunde();
    void UsunTenObiektGdyWPrieview() override;
    void UsunZmienneTegoObiektu() override;

    void OnCreate();
    void Start();
    void OnEnable();
    void OnDisable();

private:
    bool CzyMoznaRozpoczacProdukcje() const;
    void SprawdzajCoWyprodGdyMnieNieBylo();
    float Elapsed() const;                                   // s on this gadget
    void Finish();
    void TworzObiektZName(const std::string& id);
    void UsunZebranyProdukt(Ref<Object> taken);
    void ShowTextIlePozstalo(float seconds);
    void Say(const char* term);
    void WczytajDane();
    void ZapiszDane();
    std::string Key(const char* what) const { return NameTegoObjektu() + what; }
    Stan stan = Stan::Brak;
    bool ObecnyT = false, loaded = false, removed = false;
};
