#pragma once

#include <string>
#include <vector>

#include "engine/math/Rect.h"
#include "engine/object/Component.h"
#include "game/items/store/Zasoby.h"

class CameraDrag;
class Room;
class RoomHazards;
class ShipRooms;
class SpriteRenderer;
struct Gesture;

// The hub: rules the player's ship while its scene is loaded. Who the player steers, what the ship goes through, which
// room is selected, and everything that can be done to rooms. There is none away from the ship, so ask `instance` first.
//   MyShip_Manager.cpp          its states, the selected room, the map
//   MyShip_ManagerService.cpp   repairs and fires
class MyShip_Manager : public Component {
public:
    // Whom the player steers, and with it which buttons he sees.
    enum class StanInterfacu {
        SterujLudkiem,          // the captain
        SterujStatkiem,         // the view of the whole ship: it can be dragged, rooms can be selected
        WtrakcieBudowania,      // a room is being placed or moved
        TylkoResourcyNaGorze,   // a window fills the screen: only the counters stay
        None                    // nothing: an attack, a jump, the lander's arrival
    };

    // What the ship as a whole goes through.
    enum class StanStatku {
        None,                          // life as usual
        WLocieDoNastepnejGalaktyki,    // it jumps to the next zone
        TutorialWylaczonyInterface,    // the opening runs without an interface
        AtakNaStatek,                  // it is under attack
        RozladowywanieZdobytychZasobow // the lander is being unloaded
    };

    static inline Ref<MyShip_Manager> instance;

    // Setting a state leaves and enters it again with all that this brings, also when it stays the same.
    StanInterfacu ObecnyStanInterfacu() const { return ObecnyStanInterfacuT; }
    void SetObecnyStanInterfacu(StanInterfacu state);
    StanStatku StanStatkuT() const { return StanStatkuTemp; }
    void SetStanStatkuT(StanStatku state);

    // --- Authored with the scene
    Ref<ShipRooms> SO_ShipRooms;
    Ref<CameraDrag> KamDrag;                     // the free view of the ship
    Ref<SpriteRenderer> ZaznaczenieRoomSprite;   // the frame around the selected room

    // --- The view of the whole ship
    Ref<Room> ZaznaczonyRoom;                    // the selected one; may be none
    void Click_Btn_SterujStatkiem();             // into the view
    void Click_Btn_SterujLudkiem();              // back to the captain
    void RoomClicked(Ref<Room> room);            // the selected one again: no longer
    void WylaczZaznaczonyRoom();
    void BtnBottomClicked();                     // tells about the selected room
    void ShowRoom(Ref<Room> room);               // in the view of the ship, selected
    void WylaczWlaczKameraDrag(bool Wlacz, bool WihAnimMove = false);   // the free view; off: back to the captain

    // --- The map. The ship stays loaded below it, hidden.
    void BtnClickedMap();
    void WylaczMape();                           // back aboard

    // --- Building. The builder and the layout do the work; these open and close what the player sees meanwhile.
    Ref<Object> ScenKontener;                    // all of the ship that the map and the build menu hide
    void BtnClick_BudujUI();                     // the build menu
    void WyjscieZBudujUI();
    void ProbujBudowac(const std::string& Name); // offers the places where this part fits: the name of its store item
    void Btn_NieBudujRezygnuj();                 // no more placing or moving
    void WylaczBtnRezygnujZBudowania();          // a room was placed or moved: the captain has a look at it, then goes on
    void BtnDestroyOnClick();                    // asks, then takes the selected room away for half its price
    void BtnDestroyCantDestroy();
    void BtnMoveOnClick();
    void BtnMoveCantMove();
    void BtnUpgradeClicked();
    void NaStartHanagru();                       // the hangar's room is there
    void NaZespamowanyStatek();                  // all rooms are

    // --- Repairs and fires, paid from the ship's stock: ore for torn cables, water for fires
    static constexpr int ExtinguishAllWaterCost = 5;
    int KosztNaprawyPokju(const Ref<RoomHazards>& room) const;
    int KosztNaprawyCalegoStatku() const;
    bool CzyMnieStacNaNaprawPokoju() const;      // the selected one
    bool CzyMnieStacNaNapraweCalegoStatku(int koszt) const;
    std::vector<Ref<RoomHazards>> BurningShipRooms() const;
    void OdswiezPrzyciskNaprawWszystko();        // offers what is due and can be paid
    void BtnFixClicked();
    void BtnFixAllClicked();                     // asks first
    void NaprawCalyStatek(int potwierdzonyKoszt);
    void BtnExtinguishAllClicked();

    void BtnInventoryClick();
    void BtnTeamClick();                         // the crew screen
    void TellTheWayOut();

    void OnCreate();
    void Start();
    void Update();
    void OnDestroy();

private:
    void FitView(const Bounds& ship);
    void OnTapped(const Gesture& gesture);
    void ShowRoomButton();
    void OnStockChanged(Zasoby::ItemType type, int amount);
    Ref<RoomHazards> DamageOfSelected() const;
    void Paid(Zasoby::ItemType type, int amount);

    StanInterfacu ObecnyStanInterfacuT = StanInterfacu::SterujLudkiem;
    StanStatku StanStatkuTemp = StanStatku::None;
    Ref<Object> captain;
};
