#pragma once

#include <vector>

#include "engine/data/Map.h"
#include "engine/object/Component.h"
#include "game/items/store/PodstronaSklepu.h"
#include "game/ui/windows/Standstill.h"

class Button;
class InGameUILoader;
class Label;
class Picture;
class RectTransform;
class Spamer_Cen_zeStoreItem;

// A button with the icon of a thing, or of a kind of things.
class Btn_Ikonka : public Component {
public:
    Ref<Picture> Ikonka;
    Ref<Object> Ramka;              // shown around the one that was chosen
    Ref<Button> Btn;
};

// The shop of the captain's own planet: kinds of things on the left, those of the chosen kind in the middle, and what one
// of them costs. He sets up at once what he builds, and comes back here when he calls that off.
class UI_Planety : public Component {
public:
    static inline Ref<UI_Planety> instance;        // while it is open

    Ref<InGameUILoader> MojaScenaLoader;
    Ref<Bibl_PodstronSklepu> bibl_PodstronSklepu;
    Ref<Object> Btn_IkoKategori, Pref_IkoBtn;      // templates: a kind, a thing
    Ref<RectTransform> Kategorie, Kafelki;         // what holds them
    Ref<Label> Tytul, Opis;                        // of the chosen thing
    Ref<Picture> Ikonka;
    Ref<Spamer_Cen_zeStoreItem> Cena;
    Ref<Button> Btn, BtnExit;

    static void Open();
    static void PowrodDoSklepu() { Open(); }       // where he left it
    void OnKategoriaClick(PodstronaSklepu::Kategorie kat);
    void OnKafelkaClick(Ref<SO_StoreItem> item);
    void BudujClick();
    void ZamknijUIPlanet();

    void OnCreate() { instance = this; }
    void Start();
    void Update();
    void OnDestroy() { standstill.End(); }

private:
    Standstill standstill;
    Map<PodstronaSklepu::Kategorie, Ref<Btn_Ikonka>> ZespamowaneKategorie;
    Map<Ref<SO_StoreItem>, Ref<Btn_Ikonka>> ZespamowaneIkonki;
    Ref<SO_StoreItem> Wybrany;
};

// Offers that shop at the bottom of the screen while the captain walks about.
class OfertaSklepuPlanety : public Component {
public:
    void Update();
    void OnDisable();

private:
    void Withdraw();
    bool offered = false;
};
