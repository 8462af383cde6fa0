#pragma once

#include "engine/physics/Body.h"
#include "engine/scene/ObjectFile.h"
#include "engine/tiles/Tilemap.h"
#include "engine/ui/Label.h"
#include "game/captain/lander/Statek.h"
#include "game/combat/damage/Life.h"
#include "game/common/MyFunction.h"
#include "game/devtools/LaterGame.h"
#include "game/flow/GameMenager.h"
#include "game/hints/MagaerKomunikatow.h"
#include "game/interface/InGameUILoader.h"
#include "game/interface/texts/TextSize.h"
#include "game/interiors/Room.h"
#include "game/items/loot/ItemLoot.h"
#include "game/map/UI_Space.h"
#include "game/places/Dane_O_Miejscu.h"
#include "game/places/landing/MojaPlaneta.h"
#include "game/planet/making/GeneratorPlanety.h"
#include "game/planet/outposts/PlanetOutpostHouse.h"
#include "game/planet/terrain/Hollow.h"
#include "game/planet/terrain/TilemapControl.h"
#include "game/planet/visit/Place_Manager.h"
#include "game/save/DataCr.h"
#include "game/save/records/PlanetCell.h"
#include "game/save/SavedKeys.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ship/rooms/Hangar.h"
#include "tests/support/Play.h"

// The sentence at the top of the screen, as it was last shown.
inline std::string LastTold() { return MagaerKomunikatow::instance->TextSizeSkr->Text->Text(); }

inline const Ref<Object>& Captain() { return MyFunction::Shared()->Player; }

// Somebody attacks him, for as long as this lives.
class InAFight {
public:
    InAFight() : enemy(Copy(Templates::Find("Enemies/Target"), Captain()->Position() + Vector3(2, 1))) { enemy->Get<Life>()->LifeMax = enemy->Get<Life>()->LifeT = 100000; }
    ~InAFight() {
        if (enemy) Destroy(enemy);
    }
    InAFight(const InAFight&) = delete;

private:
    Ref<Object> enemy;
};

// A game behind its opening, up to the captain in his cockpit.
inline bool BeginAboard(Play& play) {
    StartLaterGame();
    bool aboard = play.RunUntil([] { return Scenes::IsLoaded("MyShip"); }, 5);
    play.Run(1);
    return aboard;
}

// Where he stands in front of a board aboard.
inline Vector2 Below(const Ref<Object>& board) { return board->Position().XY() + Vector2(0, -2.4f); }

// He stays in front of one of the boards aboard until it has opened what it is for. False: it never did.
inline bool UseBoard(Play& play, const Ref<Object>& board) {
    const Ref<Object>& captain = Captain();
    bool opened = play.RunUntil([&] {
        captain->Get<Body>()->SetPosition(board->Position().XY() + Vector2(0.3f, -0.3f));
        return MyShip_Manager::instance->ObecnyStanInterfacu() != MyShip_Manager::StanInterfacu::SterujLudkiem;
    }, 3);
    play.Run(1);
    return opened;
}

// In the view of the whole ship.
inline void SelectRoom(const Ref<Room>& room) {
    MyShip_Manager::instance->Click_Btn_SterujStatkiem();
    MyShip_Manager::instance->RoomClicked(room);
}

// Beside the tank, where new rooms are shown to him.
inline void RestInTheHangar() { Captain()->Get<Body>()->SetPosition(Hangar::instance->object->Position().XY() + Vector2(3.82f, 1.2f)); }

// From the ship to the map, which can be used then.
inline bool OpenMap(Play& play) {
    MyShip_Manager::instance->BtnClickedMap();
    bool open = play.RunUntil([] { return UI_Space::instance.Alive(); }, 5);
    play.Run(0.5f);
    return open;
}

// From the ship over the map to the area's next planet, which is the same one each time.
inline bool GoToAPlanet(Play& play) {
    DataCr::instance->InstDataKlas->SeedSwiata = 1;
    DataCr::instance->SaveInt(SavedKeys::FuelAboard, 3);
    if (!OpenMap(play)) return false;
    UI_Space::instance->BtnGoToPlanet();
    return play.RunUntil([] { return Scenes::IsLoaded("Planeta"); }, 5);
}

// Over the map to the captain's own planet.
inline bool GoToHisPlanet(Play& play) {
    if (!OpenMap(play)) return false;
    UI_Space::instance->BtnMojaPlaneta();
    return play.RunUntil([] { return Scenes::IsLoaded("Planeta"); }, 5);
}

// Over the map to the pirate ship with which the second area ends.
inline bool GoToPirates(Play& play) {
    ReachZone(2, 1);
    DataCr::instance->SaveInt(SavedKeys::FuelAboard, 3);
    if (!OpenMap(play)) return false;
    UI_Space::instance->BtnGoToPlanet();
    return play.RunUntil([] { return Scenes::IsLoaded("Kosmos_ObcyStatek"); }, 5);
}

// From the ship to a place that is on no map.
inline bool Launch(Play& play, const Shared<Dane_O_Miejscu>& place) {
    GameMenager::instance->MyShipScenLoader->UnloadUI([place] { GameMenager::instance->LoadPlaneta(place); });
    return play.RunUntil([] { return Scenes::IsLoaded("Planeta"); }, 5);
}

// The lander comes down through the gate, and the captain steps out.
inline bool StepOut(Play& play) {
    const Ref<Object>& captain = Captain();
    bool out = play.RunUntil([&] { return MojaPlaneta::instance && MojaPlaneta::instance->WyszedlPierwszyRazZEStatku && captain && captain->Active(); }, 10);
    play.Run(1.5f);
    return out;
}

// A new game, up to the captain on the ground of a planet.
inline bool BeginOnAPlanet(Play& play) { return BeginAboard(play) && GoToAPlanet(play) && StepOut(play); }

// No enemies come, and none wait there.
inline void CalmThePlanet(Play& play) {
    play.Find("Planet enemies")->SetActive(false);
    for (const Ref<PlanetOutpostHouse>& house : FindAll<PlanetOutpostHouse>()) house->object->SetActive(false);
}

inline bool BeginOnACalmPlanet(Play& play) {
    if (!BeginAboard(play) || !GoToAPlanet(play)) return false;
    CalmThePlanet(play);
    return StepOut(play);
}

inline auto& EarthCells() { return Place_Manager::instance->generatorPlanety->TmapContrZiemia->GridCellsDict; }

// Deep in a planet, in a tunnel five cells long.
inline bool HideInARock(Play& play) {
    if (!BeginOnACalmPlanet(play)) return false;
    constexpr float Deep = 14, Cell = 3;
    const Vector3 middle = Captain()->Position() - Vector3(0, Deep);
    for (int i = -2; i <= 2; ++i) Hollow::OpenAround(middle + Vector3(Cell * static_cast<float>(i), 0), 0.1f);
    Captain()->Get<Body>()->SetPosition(middle.XY());
    play.Run(1);
    Captain()->Get<Life>()->LifeMax = Captain()->Get<Life>()->LifeT = 30;
    return true;
}

// The same, and all round is earth.
inline bool HideInEarth(Play& play) {
    if (!HideInARock(play)) return false;
    for (const auto& [at, cell] : EarthCells()) cell->NieMoznaKopac = false, cell->Life = 2;
    return true;
}

// The sleeper of the first planets, now beside the lander. He stands over her, and takes her.
inline Ref<Object> MeetTheSleeper() {
    const Ref<Object> sleeper = FindObject("LandedPod(Clone)")->GetBelow<ItemLoot>()->object;
    sleeper->SetPosition(MyFunction::Shared()->StatekPlayer->Position() + Vector3(7.5f, 1));
    Captain()->SetPosition(sleeper->Position() + Vector3(0.5f, 1));
    return sleeper;
}

// Breaks the cell in which something lies that is called so, and answers what it was.
inline Ref<Object> DigOut(const std::string& name) {
    for (const Ref<Object>& thing : Place_Manager::instance->ZespObiektyWPlanecie) {
        if (!thing || !thing->name.starts_with(name)) continue;
        TilemapControl& earth = *Place_Manager::instance->generatorPlanety->TmapContrZiemia;
        earth.UsunKomorke(earth.tilemap->WorldToCell(thing->Position() + Vector3(0.5f, 0.5f)), true);
        return thing;
    }
    return nullptr;
}

// From the cockpit to the shaft, down through its hatch, and to the lander, which takes him to the map. False: he never got
// there.
inline bool WalkOutOfTheShip(Play& play) {
    const Ref<Object>& captain = Captain();
    play.Hold(Key::A);
    bool inTheShaft = play.RunUntil([&] { return captain && captain->Position().x < 1.3f; }, 12);
    play.Release(Key::A);
    play.Hold(Key::S);
    bool down = play.RunUntil([&] { return captain && captain->Position().y < -4; }, 5);
    play.Release(Key::S);
    if (!inTheShaft || !down || !Hangar::instance) return false;
    const float door = Hangar::instance->MojStatek->BtnEnter->Position().x;
    play.Hold(Key::A);
    play.RunUntil([&] { return captain->Position().x < door + 0.5f; }, 5);
    play.Release(Key::A);
    return play.RunUntil([] { return UI_Space::instance.Alive(); }, 5);
}

// Behind a place after which the trip goes on, he takes the first perk that is offered. False: none was.
inline bool TakePerk(Play& play) {
    if (!play.RunUntil([&] { return play.IsOpen("Perk_UI"); }, 20)) return false;
    play.Run(1.5f);
    play.Press(Key::Escape);
    return play.RunUntil([&] { return !play.IsOpen("Perk_UI"); }, 3);
}

// Behind an area's last place: a card ends the trip, and aboard another one begins the leap. False: one didn't come.
inline bool LeapOn(Play& play, std::string_view place) {
    for (std::string_view scene : {place, std::string_view("MyShip")}) {
        if (!play.RunUntil([&] { return play.IsOpen("GameOver") && Scenes::IsLoaded(scene); }, 15)) return false;
        play.Run(5);   // all is counted
        play.Press(Key::Enter);
        play.Run(0.5f);
        if (play.IsOpen("GameOver")) return false;
    }
    return true;
}
