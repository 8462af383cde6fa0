#pragma once

#include <string>
#include <vector>

#include "engine/data/Shared.h"
#include "engine/object/AuthoredEvent.h"
#include "engine/object/Component.h"

class MyShip_Spamer;
class OB_ObiektyZespamowane;
class SO_BazaPrefabow;
class ShipRooms;
struct ComposeObiekt;
struct SpaceShip_Data;

// Writes down which rooms the ship has, and builds it again from that. What can't stand today (a room that this version doesn't
// know, one that lies on another) is kept and written back.
class EdytorMyShip : public Component {
public:
    Ref<SO_BazaPrefabow> BazaPrefabowCzesciStatku;      // the templates of rooms by name
    Ref<OB_ObiektyZespamowane> OB_obiektyNaStart;       // the ship of a new game
    Ref<OB_ObiektyZespamowane> OB_obiektyNaStartTutorial;   // the ship of the opening
    Ref<OB_ObiektyZespamowane> OB_ToCoNaScenie;         // the rooms that stand now
    Shared<SpaceShip_Data> SpaceShipData;               // the layout as it was loaded or saved last
    Ref<MyShip_Spamer> MyShipSpamer;
    std::string Nazwa = "MyShip";                       // of the layout in the saved game
    AuthoredEvent<> EventNaZespStatek;                  // a loaded ship stands complete
    Ref<ShipRooms> ShipRoomsSO;

    void LoadAllZRzeczZ_OB_ObiektyZesp(bool UzyjTegoNaTutorial);   // builds the saved ship, else that of a new game
    void ZapiszToCoJestNaScenie();                                 // after every change
    void ZapiszNaDysku();
    void Restart();                                                // the next load builds the ship of a new game

    // Building: offers all places for the template of this number.
    int GetIndexFromName(const std::string& Name) const;           // -1: there is none
    void WlaczEdytorDoklejaniaDanegoPokoju(int Index);

    // For whoever makes a new ship to begin with: the rooms that stand in the scene become it.
    void Edytor_Zapisz_DoSO_NaStart();
    void Edytor_Zapisz_DoSO_NaStartTutorial();

private:
    using Entry = Shared<ComposeObiekt>;
    void Build(const Entry& entry);
    void BringBack(const std::string& prefabName);
    void WriteTo(OB_ObiektyZespamowane& target);
    std::vector<Entry> keptAside;                       // what couldn't stand
};
