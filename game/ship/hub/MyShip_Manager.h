#pragma once

#include <initializer_list>
#include <string>
#include <vector>

#include "engine/math/Vector.h"
#include "engine/object/Component.h"
#include "game/common/goods/Zasoby.h"

class AsortymentStatkuSO;
class Camera;
class CameraDrag;
class EdytorMyShip;
class FeedbackPlayer;
class ForFix;
class Hangar;
class InGameUILoader;
class MyShip_Spamer;
class Room;
class RoomHazards;
class RoomsUpgradeManager;
class Room_DestrManager;
class ShipRooms;
class SpriteRenderer;
class WorldText;
struct Bounds;
struct ZasobyInfo;

// The hub: rules the player's ship while its scene is loaded. Who the player steers, what the ship goes through, which
// room is selected, and everything that can be done to rooms. There is none away from the ship, so ask `instance` first.
//   MyShip_Manager.cpp          its states, the selected room, the map
//   MyShip_ManagerBuild.cpp     building, moving, removing and upgrading rooms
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

    // Setting a state leaves the old one and enters the new one with all that this brings, also when it stays the same.
    StanInterfacu ObecnyStanInterfacu() const { return ObecnyStanInterfacuT; }
    bool TakesCancelKey() const;   // back puts away the room that waits for its place, and does nothing else
    bool CaptainWalks() const;     // he is steered: no window is open, no place is chosen, nobody looks at the whole ship
    void SetObecnyStanInterfacu(StanInterfacu state);
    StanStatku StanStatkuT() const { return StanStatkuTemp; }
    bool IsCalm() const { return StanStatkuTemp == StanStatku::None || StanStatkuTemp == StanStatku::TutorialWylaczonyInterface; }   // boards, boxes and the lander can be used
    void SetStanStatkuT(StanStatku state);

    // --- Authored with the scene
    Ref<AsortymentStatkuSO> Asortyment_Statku;
    Ref<ShipRooms> SO_ShipRooms;
    Ref<MyShip_Spamer> MyShipSpamer;             // the builder
    Ref<EdytorMyShip> EdytorMyShipSkr;           // the layout
    Ref<Object> ScenKontener;                    // all of the ship that the map and the build menu hide
    Ref<SpriteRenderer> ZaznaczenieRoomSprite;   // the frame around the selected room
    Ref<FeedbackPlayer> ZaznaczonyRoomFeedback, OnLevelUpFeedback;
    Ref<WorldText> TextLevelUpgrade;             // the level of the selected room
    Ref<InGameUILoader> InGameUILoaderSkr;       // of the build menu
    Ref<CameraDrag> KamDrag;                     // the free view of the ship
    Ref<Object> BudowaObjButton, UpgradeObjButton, TeamObjButton;   // boards aboard: building, the ship, the crew
    Ref<Object> SelectRoomWithJoystick;          // selects the room in the middle of the screen

    Ref<Hangar> HangarSkr;                       // once it has begun

    // --- The buttons of the screen, which follow the interface's state
    Ref<Object> Btn_SterujLudkiem, Btn_Map, BtnInventory, Btn_NieBuduRezygnuj;

    // --- The view of the whole ship
    Ref<Room> ZaznaczonyRoom;                    // the selected one; may be none
    Ref<RoomsUpgradeManager> zaznaczonyRoomsUpgradeManager;   // of the last one that needed no repair
    void Click_Btn_SterujStatkiem();             // into the view
    void Click_Btn_SterujLudkiem();              // back to the captain
    void RoomClicked(Ref<Room> room);            // the selected one again: no longer
    void WylaczZaznaczonyRoom();
    void BtnBottomClicked();                     // opens the card of the selected room
    void WylaczWlaczKameraDrag(bool Wlacz, bool WihAnimMove = false);   // the free view; off: back to the captain
    bool CzyMnieStacnNaUpgrade(const Ref<RoomsUpgradeManager>& upgrades) const;   // the next level; false without devices

    // --- The map. The ship stays loaded below it, hidden.
    void BtnClickedMap();
    void WylaczMape();                           // back aboard

    // --- Building. The builder does the work; these open and close what the player sees meanwhile.
    void BtnClick_BudujUI();                     // the build menu
    void WyjscieZBudujUI();
    void ProbujBudowac(const std::string& Name); // offers the places where this part fits: the name of its store item
    void Btn_NieBudujRezygnuj();                 // no more placing or moving
    void WylaczBtnRezygnujZBudowania(const Ref<Room>& room);   // it was placed or moved: the player has a look at it, then goes on
    void BtnDestroyOnClick();                    // asks, then takes the selected room away for half its price
    void BtnDestroyCantDestroy();
    void BtnMoveOnClick();                       // offers new places for the selected room
    void BtnMoveCantMove();
    void BtnUpgradeClicked();
    static std::string ZbudujOpisRozbiorki(const std::vector<ZasobyInfo>& odzysk);   // the question before a removal
    static std::string PobierzNazweZasobu(Zasoby::ItemType type);

    // --- Repairs and fires, paid from the ship's stock: a piece of ore for each broken wall, some water for all fires
    static constexpr int ExtinguishAllWaterCost = 5;
    int KosztNaprawyPokju(const Ref<Room_DestrManager>& room) const;
    int KosztNaprawyCalegoStatku() const;
    bool CzyMnieStacNaNaprawPokoju() const;      // the selected one
    bool CzyMnieStacNaNapraweCalegoStatku(int koszt) const;
    std::vector<Ref<RoomHazards>> BurningShipRooms() const;
    static bool HasWaterForAllFires();
    void OdswiezPrzyciskNaprawWszystko();        // offers what is due and can be paid
    void BtnFixClicked();
    void BtnFixAllClicked();                     // asks first
    void NaprawCalyStatek(int potwierdzonyKoszt);
    void BtnExtinguishAllClicked();

    void BtnInventoryClick();

    void NaStartHanagru();                       // the hangar is there: the captain comes aboard
    void NaZespamowanyStatek();                  // all rooms of the ship are
    void SprawdzCzyWlaczycTutorial();            // now and then: may he learn something new?

    void OnCreate();
    void OnEnable();
    void Update();
    void OnDisable();

private:
    void Leave();
    void Enter(StanInterfacu state);
    void ShowButtons(std::initializer_list<Ref<Object>> shown);   // and hides the others
    void BlockJoystick(bool& held, bool block);
    void FindBoards();
    void ShowWholeShip();
    void ShowPlaces(const Camera& camera);
    void ShowFrom(const Camera& camera, Vector3 middle, float halfHeight);
    void ShowRoomButton();
    void OnStockChanged(Zasoby::ItemType type, int amount);
    void OnWallBroken();
    void OnControlTypeChanged();
    void BeginPlacing();
    void SelectAPlace();
    void SelectAPlaceAgain();
    void DestroyRoom(const Ref<Room>& room, const std::vector<ZasobyInfo>& salvage);
    void SterujLudkiemPoBudowaniu();
    Ref<Room_DestrManager> DamageOfSelected() const;
    std::vector<Ref<ForFix>> PobierzNaprawyCalegoStatku() const;
    void Paid();

    StanInterfacu ObecnyStanInterfacuT = StanInterfacu::SterujLudkiem;
    StanStatku StanStatkuTemp = StanStatku::None;
    bool _shipControlVirtualJoystickBlockActive = false, _buildingVirtualJoystickBlockActive = false, leapBlocksJoystick = false;
    bool _czyTrwaRozbieraniePokoju = false;        // a removal runs
    bool viewCovered = false;                      // a card or a question lay over the view of the ship
    bool shownUpright = false;                     // the whole ship was shown on an upright screen
};
