#pragma once

#include <string>

#include "engine/object/Component.h"
#include "game/common/goods/Zasoby.h"
#include "game/common/IUsun.h"

class ObiektZapisywalny;
class Pulki;

// Keeps what lies on a shelf in the saved game, under the name of the thing that it stands in.
class PulkaDataLoader : public Component, public IUsun {
public:
    Ref<Pulki> pulki;
    std::string ExtraName;                                 // tells shelves of one thing apart
    Ref<ObiektZapisywalny> obiektZapisywalny;              // none: the nearest above
    Zasoby::ItemType MigrujZapisanyTyp = Zasoby::Empty;    // older games had these here; they become the shelf's own type

    void LoadTowar();
    void ZapiszIleMamTowaru();
    void UsunAllDane();                                    // what was saved
    void UsunTenObiektGdyWPrieview() override;
    void UsunZmienneTegoObiektu() override;                // the shelf goes for good: what lies there goes into the chest

    void OnEnable();
    void Start();
    void OnDisable();

private:
    std::string Key(const char* what) const;
    Routine PrzeniesZapisaneZasoby(Zasoby::ItemType poprzedniTyp, Zasoby::ItemType nowyTyp, int ilosc);
    bool loaded = false, _migrationPending = false;        // nothing is saved before it was loaded, or while types change
};
