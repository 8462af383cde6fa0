#pragma once

#include <string>
#include <vector>

#include "engine/data/DateTime.h"
#include "game/ship/machines/SavedMachine.h"

class CreatorWynalazkow;
class FeedbackPlayer;
class WorldText;
class WsadZlozony;

// The gadget workshop: a full intake becomes a weapon, a perk or a life shot, which lies in the room until the captain takes
// it. It works by the clock, also while nobody plays, and rests while too many lie there.
class ProdukcjaGadzetow : public SavedMachine {
public:
    enum class Stan : int { None = 0, Empty = 1, CzekamNaPelnyWsad = 2, WProdukcji = 3, PelnyOutCzekamNaObior = 4 };   // saved

    Ref<WsadZlozony> Input_WsadZlozony;
    Ref<CreatorWynalazkow> CreatorWynalazkowSkr;
    Ref<Object> SpamPoz;                                     // where gadgets drop
    int MaksymalnaLiczbaDoWyprodukowania = 3;                // so many may lie there
    float CzasProdukcjiJednegoPrzedmiotuWSekundach = 5;
    Ref<WorldText> TextOdlicznie;                            // how long it still takes, while it works
    Ref<FeedbackPlayer> FFZamknikWsad, FFOtworzWsad, FF_Working, FF_Produkcja;   // shut, open, at work, a gadget is done

    struct Gadget {
        std::string id;
        Ref<Object> object;                                  // none: it couldn't be made again
    };
    std::vector<Gadget> WyprodukowaneObiekty;                // those that lie there
    DateTime StartProdukcji;
    std::string CoBedeProdukowal;                            // the one in the making

    Stan StanProdukcji() const { return stan; }
    void SprawdzajCoWyprodGdyMnieNieBylo();                  // once a second

    void Start();
    void OnEnable();
    void OnDisable();

private:
    void SetStan(Stan value);
    float Left() const;                                      // s
    void ShowTextIlePozstalo();
    void UtworzProdukt(const std::string& id);
    void UsunZebranyProdukt(Ref<Object> taken);
    void WczytajDane();
    void ZapiszDane(Dane_Miejsca_Manager& place) override;
    void UsunDane(Dane_Miejsca_Manager& place) override;
    Stan stan = Stan::None;
};
