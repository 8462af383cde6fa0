#pragma once

#include <vector>

#include "engine/object/AuthoredEvent.h"
#include "engine/object/Component.h"
#include "game/common/IUsun.h"
#include "game/items/loot/Collect.h"
#include "game/ship/stores/IShelf.h"

class SpriteRenderer;

// Shows the goods that lie on it, in rows from its starting point up: a storage, the tray of a machine, a counter of the
// shop. The goods are the only children of its object.
//
// A storage (MagazynNaStatku) is part of the ship's stock: what comes to lie on it is booked by who brings it
// (ZasobyNaStatku::DodajeZasobyDoMagazynow), what is taken off is booked here. A tray is no stock.
class Pulki : public Component, public IShelf, public ITakeZasoby, public IUsun {
public:
    bool Zablokowany = false;                             // takes nothing, and nobody takes from it
    Zasoby::ItemType CoPrzyjmujeNaPulke = Zasoby::Empty;  // the main type
    std::vector<Zasoby::ItemType> DodatkoweAkceptowaneTypy;   // what it takes as well
    Ref<ObjQueueManager> MyObjQueueManager;               // its own, if it has one
    Ref<Object> PrefabSprajt;                             // template: a SpriteRenderer
    int liczbaRzedow = 3, maxPrzedmiotowWRzedzie = 5;     // rows, items in a row
    float odlegloscPozioma = 1, odlegloscPionowa = 1;     // world units from item to item, from row to row
    float OffsetPoziomy = 0;                              // of rows that aren't centred
    int showsEvery = 1;                                   // so many pieces show as one, which can be larger
    int seenInRow = 0;                                    // 0: as many as a row holds
    float loose = 0;                                      // pieces lie so far out of line, in world units, tilt, and differ in size
    bool CentrujPrzedmioty = false;                       // rows are centred on the starting point, and glide there
    int obecnaLiczbaPrzedmiotow = 0;                      // so many lie here
    int PrzedmiotyKtoreDoMnieLeca = 0;                    // so many more have a place kept
    float MnoznikSkaliIkonek = 1;
    Ref<SpriteRenderer> MyspriteRenderer;                 // goods are drawn right before it
    Ref<Object> StartingPoint;
    bool ObracajRandomowo = false;                        // goods lie any way up
    float OffsetRotationZ = 0;                            // degrees
    bool UkladajNieRowno = false;                         // rows are shifted at random
    Vector2 MaxymalneWychylenie;                          // by so much from row to row, by so much in all
    AuthoredEvent<> NaPobranieEvent;                      // somebody took something
    AuthoredEvent<Ref<Pulki>> NaPrzyjecieEvent;           // something came to lie here
    bool MagazynNaStatku = false;
    // Its shutter, if it has one (RoletaLockSkr), listens to these.
    bool RoletIsUnlocked = true;
    AuthoredEvent<bool> OpenRoletaEvent, RoletIsUnlockedEvent;   // open, and close again after a moment? open for good?
    AuthoredEvent<> CloseRoletaEvent;

    int MaxLiczbaPrzedmiotowKtoreMogePrzyjac() const { return liczbaRzedow * maxPrzedmiotowWRzedzie; }
    bool CzyJestemPelny() const { return obecnaLiczbaPrzedmiotow >= MaxLiczbaPrzedmiotowKtoreMogePrzyjac(); }
    bool CzyAkceptujeZasob(Zasoby::ItemType typ) const;
    bool MaMiejsce() const { return obecnaLiczbaPrzedmiotow + PrzedmiotyKtoreDoMnieLeca < MaxLiczbaPrzedmiotowKtoreMogePrzyjac(); }
    int IleMamTowaru() const { return obecnaLiczbaPrzedmiotow; }

    // These ask for nothing and book nothing.
    void UmiescNaPulce(Zasoby::ItemType typ);             // one of any type
    void ZaladujTowarNaPulke(int Ile);                    // of the main type
    void UsunPierwszyObiekt();
    void UsunZPulkiJedenObiekt();                         // the last one

    Ref<ObjQueueManager> ObjQueueManagerGet() const override { return MyObjQueueManager; }
    Zasoby::ItemType itemType() const override { return CoPrzyjmujeNaPulke; }
    std::vector<Zasoby::ItemType> AkceptowaneTypy() const override;
    bool CzyMogePrzyjacZasob(Zasoby::ItemType itemType) const override;
    Ref<Object> GetTransform() const override { return object; }
    void PobieramZasobZPulki(Ref<Object> KtoChcePobrac, int Ile, bool PobieramOstatni) override;
    bool CzyMamTowar() const override { return obecnaLiczbaPrzedmiotow > 0; }
    Vector3 WyslamPrzedmiotDoCiebie() override;
    void AddPrzedmiotOdrazu(int ile) override { ZaladujTowarNaPulke(ile); }
    void WysylamZasoby(int, Zasoby::ItemType) override {}
    void TakeZasoby(int ilosc, Zasoby::ItemType typ, SposobPrzenoszenia sposobPrzenoszenia) override;

    void UsunTenObiektGdyWPrieview() override { Zablokowany = true; }
    void UsunZmienneTegoObiektu() override {}             // that is PulkaDataLoader's affair

    void OnCreate();
    void AktualizajcaPozycjiZAnimacja();                  // the goods move up, by themselves

private:
    void PutDown(Zasoby::ItemType typ);
    void Remove(int index);
    void AktualizujPozycjePrzedmiotow();
    void Arrange() { CentrujPrzedmioty ? AktualizajcaPozycjiZAnimacja() : AktualizujPozycjePrzedmiotow(); }
    int SeenInRow() const;
    Vector3 Slot(int index) const;
    void Show(int index);
    std::vector<float> PozRzeda;                          // shift of each row
};
