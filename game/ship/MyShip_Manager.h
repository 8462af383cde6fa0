#pragma once

#include <vector>

#include "engine/object/Component.h"
#include "game/items/Zasoby.h"

class CameraDrag;
class Room;
class RoomHazards;
class ShipRooms;
class SpriteRenderer;
struct Gesture;

// The hub of the player's ship.
class MyShip_Manager : public Component {
public:
    enum class StanInterfacu {
        SterujLudkiem,    // the player steers the captain
        SterujStatkiem,   // and here the view of the ship
        WtrakcieBudowania,
        TylkoResourcyNaGorze,
        None
    };

    enum class StanStatku { None, WLocieDoNastepnejGalaktyki, TutorialWylaczonyInterface, AtakNaStatek, RozladowywanieZdobytychZasobow };

    static inline Ref<MyShip_Manager> instance;

    StanInterfacu ObecnyStanInterfacuT = StanInterfacu::SterujLudkiem;
    StanStatku StanStatkuTemp = StanStatku::None;   // what the ship goes through
    Ref<CameraDrag> KamDrag;   // the free view of the ship
    Ref<ShipRooms> SO_ShipRooms;

    Ref<Object> PunktStartu;    // where the captain wakes up
    Ref<Object> PrzyLadowniku;  // beside the lander, for when he comes home from a trip

    // --- The view of the whole ship: the player drags and zooms it and selects rooms.
    Ref<Room> ZaznaczonyRoom;                // the selected one; may be none
    Ref<SpriteRenderer> ZaznaczenieRoomSprite;   // the frame around it
    void Click_Btn_SterujStatkiem();             // into the view
    void Click_Btn_SterujLudkiem();              // back to the captain
    void RoomClicked(Ref<Room> room);        // the selected one again: no longer
    void WylaczZaznaczonyRoom();
    void BtnBottomClicked();                     // tells about the selected room

    void ShowRoom(Ref<Room> room);           // in the view of the ship, selected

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
    void WylaczWlaczKameraDrag(bool Wlacz);
    void OnTapped(const Gesture& gesture);
    void ShowRoomButton();
    void OnStockChanged(Zasoby::ItemType type, int amount);
    Ref<RoomHazards> DamageOfSelected() const;
    void Paid(Zasoby::ItemType type, int amount);
    Ref<Object> captain;
};
