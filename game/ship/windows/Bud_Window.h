#pragma once

#include <string>
#include <vector>

#include "engine/math/Color.h"
#include "engine/math/Math.h"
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
    static constexpr float UnlockSeconds = 2.5f;   // that its unlocking takes

    bool Locked = false;
    Ref<SO_StoreShipPart> So_Part;
    Ref<Object> body;                        // all of it that is seen
    Ref<CustomButton> buttonBuy;
    Ref<Picture> icon;                       // where the room is shown
    Ref<Label> nameText, TextFromLevel;      // title; the zone from which it can be built
    Ref<BudowanieUI> budowanieUI;
    Ref<Spamer_Cen_zeStoreItem> spamerCenZeStoreItem;
    Ref<Object> glow;                        // behind a room that can be built now
    Ref<Object> ribbon;                      // over the one to build next
    Ref<FeedbackPlayer> FF_NiestacMnie, NaOdwrcanie, EfektOdblokowaniaFeedback;
    int KtoraStronaPokazana = 0;             // 0: the front, 1: the back
    std::vector<Ref<Object>> KontStrony;
    Ref<Label> Tyl_nameText, Tyl_OpisText, purpose;   // what it is for stands on both sides
    Ref<Picture> Boundry;                    // the card's outline
    Ref<Object> LockKlodka, CenaKont;
    Ref<Object> costsToken;                  // beside the lock: the room costs a building token, too
    Color KolorStacMnie, KolorNieStacMnie, KolorLock, KolorTlaLock, KolorTlaOdblkowanego;
    Ref<Picture> KolorTla;                   // the card's face

    void Inicjuj(Ref<BudowanieUI> menu, Ref<SO_StoreShipPart> part, int zone);
    void ComeIn(float delay);                // falls into its place
    void SetLock() { ShowLocked(true); }
    void SetUnLock() { ShowLocked(false); }
    void ShowPrice();                        // after what he owns has changed
    void Select();                           // for keys and gamepads
    void Announce();                         // it will be unlocked
    void EfektOdblokowania();                // its lock opens; when that is done, call:
    void Unlock();
    int FromZone() const { return zone; }

    void BtnBuduj();                         // its button
    void PokazDrugaStrone();                 // flips it

    void OnEnable();
    void OnDisable();

private:
    void ShowLocked(bool locked);
    void RefreshLocalizedText();
    int zone = 0;
    double unlockedAt = -Infinity;           // real time, while he looked
};
