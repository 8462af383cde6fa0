#pragma once

#include <vector>

#include "engine/math/Color.h"
#include "engine/object/Component.h"

class BudowanieUI;
class CustomButton;
class FeedbackPlayer;
class Label;
class Picture;
class SO_StoreShipPart;
class Spamer_Cen_zeStoreItem;

// A card of the build menu: the room itself, what it costs, and, on its back, what it is for.
class Bud_Window : public Component {
public:
    bool Locked = false;
    Ref<SO_StoreShipPart> So_Part;
    Ref<Object> body;                        // all of it that is seen
    Ref<CustomButton> buttonBuy;
    Ref<Picture> icon;                       // where the room is shown
    Ref<Label> nameText, TextFromLevel;      // title; the zone from which it can be built
    Ref<BudowanieUI> budowanieUI;
    Ref<Spamer_Cen_zeStoreItem> spamerCenZeStoreItem;
    Ref<Object> glow;                        // behind a room that can be built now
    Ref<FeedbackPlayer> FF_NiestacMnie, NaOdwrcanie;
    Ref<FeedbackPlayer> EfektOdblokowania;   // its lock opens
    int KtoraStronaPokazana = 0;             // 0: the front, 1: the back
    std::vector<Ref<Object>> KontStrony;
    Ref<Label> Tyl_nameText, Tyl_OpisText;   // title and description
    Ref<Picture> Boundry;                    // the card's outline
    Ref<Object> LockKlodka, CenaKont;
    Color KolorStacMnie, KolorNieStacMnie, KolorLock, KolorTlaLock, KolorTlaOdblkowanego;
    Ref<Picture> KolorTla;                   // the card's face

    void Inicjuj(Ref<BudowanieUI> menu, Ref<SO_StoreShipPart> part, int zone);
    void ComeIn(float delay);                // falls into its place
    void SetLock() { ShowLocked(true); }
    void SetUnLock() { ShowLocked(false); }
    void ShowPrice();                        // after what he owns has changed
    void Select();                           // for keys and gamepads

    void BtnBuduj();                         // its button
    void PokazDrugaStrone();                 // flips it

    void OnEnable();
    void OnDisable();

private:
    void ShowLocked(bool locked);
    void RefreshLocalizedText();
    int zone = 0;                            // from which it can be built
};
