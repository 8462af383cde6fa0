#pragma once

#include "engine/object/Component.h"
#include "game/items/loot/Collect.h"

class ToCoCiagnieNaLinie;
class ToCoNiose;

// On a character: what flies to him goes into his hands, what he hooks goes on his tow line.
class TakeZasobyCollector : public Component, public ITakeZasoby, public ITakeZasobyNaLinie {
public:
    Ref<::ToCoNiose> ToCoNiose;
    Ref<::ToCoCiagnieNaLinie> ToCoCiagnieNaLinie;

    void WysylamZasoby(int ilosc, Zasoby::ItemType typ) override;
    void TakeZasoby(int ilosc, Zasoby::ItemType typ, SposobPrzenoszenia sposobPrzenoszenia) override;
    void Take(Ref<Object> ObiektDoCiagniecia, Zasoby::ItemType typ) override;
};
