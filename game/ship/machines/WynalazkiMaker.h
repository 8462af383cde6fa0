#pragma once

#include <string>
#include <vector>

#include "engine/data/DateTime.h"
#include "game/ship/machines/SavedMachine.h"

class CreatorWynalazkow;
class FeedbackPlayer;
class ShipRooms;
class WorldText;

// The inventor's workshop. One of the crew invents here, gadget after gadget, out of nothing but time. Up to three lie about;
// once all are taken he begins anew. He needs to be here to finish one. It goes on by the clock while nobody plays.
class WynalazkiMaker : public SavedMachine {
public:
    enum class Stan : int { Brak = 0, WProdukcji = 1 };      // saved: rests, at work

    Ref<CreatorWynalazkow> CreatorWynalazkowSkr;
    Ref<Object> SpamPoz;                                     // where gadgets jump out
    Ref<ShipRooms> ShipRoomsSO;                              // lists it
    int MaksymalnaLiczbaDoWyprodukowania = 3, CzasProdukcjiJednegoPrzedmiotuWSekundach = 15;   // gadgets in a row, s for each
    Ref<FeedbackPlayer> ImpulsNaTworzenie, Pracuje;          // a gadget is done; he is at work
    Ref<WorldText> TextOdlicznie;                            // how long it still takes

    struct Gadget {
        std::string id;
        Ref<Object> object;
    };
    std::vector<Gadget> WyprodukowaneObiekty;                // those that lie here
    int IloscWyprodukowanych = 0;                            // made in a row and not yet taken
    float ProgresProdukcjiJednegoPrzedmiotu = 0;             // of this gadget; 1: done
    std::string PracownikName;                               // the inventor; empty: none
    DateTime StartProdukcji, StartProdukcjiJednegoPrzedmiotu;   // of the row, of this gadget

    Stan StanProdukcji() const { return stan; }
    bool CzyJestemWolny();                                   // it needs an inventor
    bool Obecny() const { return ObecnyT; }                  // he is here
    void SetObecny(bool here);

    void UpdateProgres(float progres) { ProgresProdukcjiJednegoPrzedmiotu = progres; }
    void UsunProdukt();                                      // the first gadget counts as taken

    void SprawdzCoSekunde();

    void Start();
    void OnEnable();
    void OnDisable();

private:
    bool CzyMoznaRozpoczacProdukcje() const;
    void SprawdzajCoWyprodGdyMnieNieBylo();
    float Elapsed() const;                                   // s on this gadget
    void Finish();
    void TworzObiekt();                                      // a new idea
    void TworzObiektZName(const std::string& id);
    void UsunZebranyProdukt(Ref<Object> taken);
    void ShowTextIlePozstalo(float seconds);
    void Say(const char* term);
    void WczytajDane();
    void ZapiszDane(Dane_Miejsca_Manager& place) override;
    void UsunDane(Dane_Miejsca_Manager& place) override;
    Stan stan = Stan::Brak;
    bool ObecnyT = false;
};
