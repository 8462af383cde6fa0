#pragma once

#include <vector>

#include "engine/object/Component.h"
#include "game/common/goods/Zasoby.h"

class Klient;
class KoszykKlienta;
class SpriteRenderer;
class WorldText;

// A small window over a customer: one kind of goods, "2 / 5".
class OknoNadUfo : public Component {
public:
    Ref<Object> Ikonka_NieOk, Ikonka_Ok;     // he can't get it; he has paid for it
    Ref<SpriteRenderer> Ikonka;              // the goods
    Ref<WorldText> TextIlosc;
    int IleJuzKupione = 0;
};

// The windows that show what a customer wants and already has. Where customers crowd, those of the later ones stand
// higher, or wait until others are served.
class KlientNotyfikacje : public Component {
public:
    struct Produkt {
        Zasoby::ItemType itemType = Zasoby::Empty;
        int ilosc = 0, IleJuzKupione = 0;    // wanted, in his basket
    };

    Ref<Object> Prefab;                      // template of a window
    Ref<Object> OknoParent;                  // they stand here, one above the other
    Ref<Klient> klient;                      // beside it
    Ref<KoszykKlienta> koszykKlienta;        // beside it
    std::vector<Ref<OknoNadUfo>> ZespamowaneOkna;

    void SpamujOknaTegoCoPotrzebuje();       // anew
    void UpdateCoPotrzebuje();               // after he took something
    void ZamigotajBanerkiem();               // they call for what is missing
    void ZostalemObsluzony();                // what he has paid for is ticked off

    void OnEnable();
    void Update();
    void OnDisable();

private:
    std::vector<Produkt> TworzeListeProdukotow() const;
    float Top() const { return foot + static_cast<float>(ZespamowaneOkna.size()); }
    static inline std::vector<Ref<KlientNotyfikacje>> Shown;   // in the order in which they came
    float rest = 0, foot = 0;                // height of the lowest window: over him, in the world
};
