/*
 * Carries a shelf's count and main type between the saved game and the shelf. Start finds the
 * owner whose name goes into the keys and loads once; after that the save event and the disabling
 * of the component write both values back. The flags loaded and _migrationPending hold back the
 * writing, so that a shelf not yet read, or one between two types, can't overwrite what was saved.
 */
#include "game/ship/stores/PulkaDataLoader.h"

#include <algorithm>

#include "engine/object/Describe.h"
#include "game/common/Actions.h"
#include "game/common/MyFunction.h"
#include "game/save/Dane_Miejsca_Manager.h"
#include "game/save/ObiektZapisywalny.h"
#include "game/ship/stores/Pulki.h"
#include "game/ship/stores/ShelfHooks.h"
#include "game/ship/stores/ZasobyNaStatku.h"

DESCRIBE(PulkaDataLoader, pulki, ExtraName, obiektZapisywalny, MigrujZapisanyTyp, LoadTowar)

static constexpr const char *SavedCount = "IleMamTowaru", *SavedType = "JakiItemType";

std::string PulkaDataLoader::Key(const char* what) const { return obiektZapisywalny->Name() + ExtraName + what; }

void PulkaDataLoader::OnEnable() { Actions::BeforeSaveZmienne.Add(this, &PulkaDataLoader::ZapiszIleMamTowaru); }

void PulkaDataLoader::OnDisable() {
    if (Dane_Miejsca_Manager::instance) ZapiszIleMamTowaru();   // the place may be left before the next save
    Actions::BeforeSaveZmienne.Remove(this, &PulkaDataLoader::ZapiszIleMamTowaru);
}

void PulkaDataLoader::Start() {
    if (!obiektZapisywalny) obiektZapisywalny = object->GetAbove<ObiektZapisywalny>();
    LoadTowar();
}

void PulkaDataLoader::LoadTowar() {
    const Ref<Dane_Miejsca_Manager>& place = Dane_Miejsca_Manager::instance;
    // Whatever is missing here, loaded stays false: a later call can try again, and
    // ZapiszIleMamTowaru writes nothing until then.
    if (loaded || !obiektZapisywalny || !pulki || !place || !place->dane_miejsca) return;
    if (!pulki->PrefabSprajt) return;   // its template can't be read: what was saved waits until it can
    loaded = true;
    constexpr int Most = 200;   // a shelf that became smaller still shows all it had
    int type = place->LoadInt(Key(SavedType));
    // On a shelf of 3 rows of 5 a saved 230 becomes 200 and a saved 40 stays 40; only room for
    // more than 200 raises the limit.
    int count = Clamp(place->LoadInt(Key(SavedCount)), 0, std::max(Most, pulki->MaxLiczbaPrzedmiotowKtoreMogePrzyjac()));
    // A type number out of range doesn't cost the goods: they come back as the shelf's present
    // main type.
    if (type <= Zasoby::Empty || type >= Zasoby::ItemTypeCount) return pulki->ZaladujTowarNaPulke(count);
    auto saved = static_cast<Zasoby::ItemType>(type);
    // Left at Empty, MigrujZapisanyTyp never matches, because Empty has already returned above.
    // Any other saved type replaces the shelf's own.
    bool changes = saved == MigrujZapisanyTyp && saved != pulki->CoPrzyjmujeNaPulke;
    if (!changes) pulki->CoPrzyjmujeNaPulke = saved;
    pulki->ZaladujTowarNaPulke(count);
    if (changes && count > 0) StartRoutine(PrzeniesZapisaneZasoby(saved, pulki->CoPrzyjmujeNaPulke, count));
}

Routine PulkaDataLoader::PrzeniesZapisaneZasoby(Zasoby::ItemType poprzedniTyp, Zasoby::ItemType nowyTyp, int ilosc) {
    // If the new type were saved before the stock has followed, the next load would see nothing to
    // migrate, and the goods would stay booked under the old type.
    _migrationPending = true;
    co_await Until([poprzedniTyp, nowyTyp] {
        const Ref<ZasobyNaStatku>& stock = ZasobyNaStatku::instance;
        return stock && stock->MyResoOnShip->ZasobyInfoDict.Find(poprzedniTyp) && stock->MyResoOnShip->ZasobyInfoDict.Find(nowyTyp);
    });
    ZasobyNaStatku& stock = *ZasobyNaStatku::instance;
    stock.MyResoOnShip->ZabierzZasoby(poprzedniTyp, ilosc);
    stock.DodajeZasobyDoMagazynow(nowyTyp, ilosc);
    stock.UpdateZasobText(poprzedniTyp);
    _migrationPending = false;
}

void PulkaDataLoader::ZapiszIleMamTowaru() {
    if (!loaded || _migrationPending || !pulki || !obiektZapisywalny) return;
    Dane_Miejsca_Manager::instance->SaveInt(Key(SavedCount), pulki->IleMamTowaru());
    Dane_Miejsca_Manager::instance->SaveInt(Key(SavedType), pulki->CoPrzyjmujeNaPulke);
}

void PulkaDataLoader::UsunAllDane() {
    Dane_Miejsca_Manager::instance->DeleteInt(Key(SavedCount));
    Dane_Miejsca_Manager::instance->DeleteInt(Key(SavedType));
}

void PulkaDataLoader::UsunTenObiektGdyWPrieview() {
    loaded = false;   // it writes nothing any more
    Destroy(Ref<Component>(this));
}

void PulkaDataLoader::UsunZmienneTegoObiektu() {
    if (!loaded || !obiektZapisywalny) return;
    // Goods of a storage are already part of the ship's stock, so storing them here as well would
    // count them twice.
    if (!pulki->MagazynNaStatku && pulki->IleMamTowaru() > 0) ZasobyNaStatku::Przechowaj(pulki->CoPrzyjmujeNaPulke, pulki->IleMamTowaru());   // of a tray
    for (const Ref<OnEnablAddMagazineShelf>& shelf : MyFunction::Shared()->ObiektyMagazynShelfs) {
        if (shelf && shelf->PulkaSkrypt == pulki && ZasobyNaStatku::instance) ZasobyNaStatku::instance->OproznijCalyMagazynMagazynJesliKasowany(shelf);
    }
    UsunAllDane();
}
