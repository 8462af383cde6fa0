/*
 * Passes on what comes to a character. Goods announced by WysylamZasoby count as on their way in
 * ToCoNiose; on arrival by hand it takes them over, while other ways only lower that count. Hooked
 * objects go to the tow line.
 */
#include "game/captain/carrying/TakeZasobyCollector.h"

#include <algorithm>

#include "engine/object/Describe.h"
#include "game/captain/carrying/ToCoCiagnieNaLinie.h"
#include "game/captain/carrying/ToCoNiose.h"

DESCRIBE(TakeZasobyCollector, ToCoNiose, ToCoCiagnieNaLinie)

void TakeZasobyCollector::WysylamZasoby(int ilosc, Zasoby::ItemType) {
    if (ToCoNiose) ToCoNiose->ZasobyWLocie += ilosc;
}

void TakeZasobyCollector::TakeZasoby(int ilosc, Zasoby::ItemType typ, SposobPrzenoszenia sposobPrzenoszenia) {
    if (!ToCoNiose) return;
    if (sposobPrzenoszenia == SposobPrzenoszenia::Reka) ToCoNiose->TakeZasoby(ilosc, typ);
    else ToCoNiose->ZasobyWLocie = std::max(0, ToCoNiose->ZasobyWLocie - ilosc);   // somebody else books it
}

void TakeZasobyCollector::Take(Ref<Object> ObiektDoCiagniecia, Zasoby::ItemType typ) { ToCoCiagnieNaLinie->Take(ObiektDoCiagniecia, typ); }
