#include <benchmark/benchmark.h>

#include "bench/BigShip.h"
#include "bench/Stay.h"
#include "engine/audio/SoundClip.h"
#include "engine/data/Log.h"
#include "engine/object/Pool.h"
#include "engine/scene/ObjectFile.h"
#include "game/combat/damage/DeathEffectManager.h"
#include "game/flow/startup/GameLaunchFlow.h"
#include "game/flow/startup/TermsOfUse.h"
#include "game/interiors/Room.h"
#include "game/interiors/chain/DungeonCrator.h"
#include "game/interiors/fights/Arena.h"
#include "game/places/Bibl_SetPlanet.h"
#include "game/planet/making/PlanetGenerationDebugOverrides.h"
#include "game/planet/terrain/SpamPozNaPlanecie.h"
#include "game/save/Dane_Miejsca_Manager.h"
#include "game/save/OB_ObiektyZespamowane.h"
#include "game/ship/attacks/ShipAttackDebris.h"
#include "game/ship/attacks/WaveSpamerWokolStatku.h"
#include "game/ship/hazards/RoomHazards.h"
#include "game/ship/windows/BudowanieUI.h"
#include "tests/game/players/KeenHands.h"
#include "tests/support/Way.h"

// Every place of the game, in the fullest state that play can reach. `tools/speed` writes what they cost into docs/speed.md.
namespace {

constexpr int Width = 320, Height = 180;   // the driver is not what is measured

struct Player : Play {
    Player() : Play("", {.width = Width, .height = Height}) {
        Time::SetUtcMicroseconds(Time::UtcMicroseconds());   // what goes by the clock keeps pace with the frames
        Log::lowest = Log::Kind::Warning;
        SoundClip::inBackground = true;                      // sounds are decoded on a thread of their own, as for players
        LegalConsentService::AcceptCurrentTerms();
    }
};

void Survive() { Captain()->Get<DeathEffectManager>()->Niesmiertelny = true; }

// A key for a moment of a stay: pressed, and let go after so many s.
void Add(Stay::Moments& moments, float when, Key key, float seconds = 0.1f) {
    moments.emplace_back(when, [key] { Input::KeyChanged(key, true); });
    moments.emplace_back(when + seconds, [key] { Input::KeyChanged(key, false); });
}

// He flies to and fro, shoots, throws a bomb, and opens the pause.
Stay::Moments Busy() {
    Stay::Moments moments;
    Add(moments, 0.5f, Key::D, 1);
    Add(moments, 1.5f, Key::LeftCtrl, 2);
    Add(moments, 2, Key::A, 2);
    Add(moments, 4, Key::T);
    Add(moments, 5, Key::LeftCtrl, 4);
    Add(moments, 10, Key::Escape);
    Add(moments, 11, Key::Escape);
    return moments;
}
constexpr float Busyness = 12;   // s

// The same aboard, where he has more windows, and can look at the whole ship from outside.
Stay::Moments BusyAboard() {
    Stay::Moments moments = Busy();
    moments.emplace_back(12, [] { MyShip_Manager::instance->BtnClick_BudujUI(); });
    moments.emplace_back(14, [] { BudowanieUI::instance->BtnExit(); });
    moments.emplace_back(15, [] { MyShip_Manager::instance->BtnInventoryClick(); });
    Add(moments, 16, Key::Escape);
    moments.emplace_back(17, [] { MyShip_Manager::instance->Click_Btn_SterujStatkiem(); });
    return moments;
}

void Title(Player& player, Stay& stay) {
    stay.Open([] {
        Scenes::Load(GameLaunchFlow::LoadingSceneName);
        while (!Scenes::IsLoaded(GameLaunchFlow::MainMenuSceneName)) Engine::Frame(1 / 60.0f);
    });
    stay.Look(10);
}

void BeginNewGame() {
    GameLaunchFlow::StartSelectedSlot("GamePlay");
    while (!Scenes::IsLoaded("MyShip")) Engine::Frame(1 / 60.0f);
}

// From its first picture until he wakes.
void Film(Player& player, Stay& stay) {
    stay.Open(BeginNewGame);
    stay.Look(30);
}

void Ship(Player& player, Stay& stay) {
    stay.Open([&] { BeginAboard(player); });
    BuildABigShip();
    player.Run(3);
    stay.Look(Busyness + 10, BusyAboard());
}

// Every cell of it burns, twenty attackers are there, and wreckage flies about.
void ShipInDistress(Player& player, Stay& stay) {
    stay.Open([&] { BeginAboard(player); });
    const Ref<MyShip_Spamer> ship = BuildABigShip();
    player.Run(3);
    Survive();
    for (const Ref<RoomHazards>& room : std::vector(RoomHazards::ActiveRooms())) {
        for (int cell = 0; cell < room->Layout.CellCount(); ++cell) room->Ignite(cell);
    }
    const Vector3 middle = ship->GetTilemapBoundsWithMargin(0).center;
    ShipAttackDebris::BeginAttack();
    ShipAttackDebris::SpawnBurstAt(middle + Vector3(0, 40), 15, 6);
    const std::array kinds{"Enemies/Abordazysta", "Enemies/Kanonierka", "Enemies/CiezkiAbordazysta", "Enemies/Abordazysta"};
    for (size_t i = 0; i < 20; ++i) Pools::Get("P").Take(Templates::Find(kinds[i % kinds.size()]), middle + Vector3(-30 + 3 * static_cast<float>(i), 30));
    stay.Look(Busyness + 10, BusyAboard());
}

// Two leeches on their way, in the hull, and with their brood inside.
void Leeches(Player& player, Stay& stay) {
    stay.Open([&] { BeginAboard(player); });
    BuildABigShip();
    player.Run(3);
    Survive();
    WaveSpamerWokolStatku::instance->forceNextLeechCount = 2;
    WaveSpamerWokolStatku::instance->StartSpamingWaveLevel(1);
    stay.Look(60, {{1, [] { MyShip_Manager::instance->Click_Btn_SterujStatkiem(); }}});
}

void SpaceMap(Player& player, Stay& stay) {
    BeginAboard(player);
    stay.Open([&] { OpenMap(player); });
    stay.Look(10);
}

// The largest that there is, to the brim with 70 enemies and 3,000 things.
void Planet(Player& player, Stay& stay) {
    BeginAboard(player);
    using Overrides = PlanetGenerationDebugOverrides;
    Overrides::ForceShape = Overrides::ForceRadius = true;
    Overrides::ForcedShape = SO_SetPlanety::TypPlanety::Kwadratowa;
    Overrides::ForcedRadius = 56;
    stay.Open([&] { GoToAPlanet(player); });
    Overrides::Reset();
    StepOut(player);
    Survive();
    const std::vector<Vector3> spots = *SpamPozNaPlanecie::instance->DostepnePozycje_NAD_Powierzchnia();
    const std::array kinds{"Enemies/Robal", "Enemies/Zelek", "Enemies/Wasp", "Enemies/Latwy", "Enemies/Hound", "Enemies/Pajak", "Enemies/Scout"};
    for (size_t i = 0; i < 70; ++i) Pools::Get("P").Take(Templates::Find(kinds[i % kinds.size()]), spots[i * spots.size() / 70]);
    for (size_t i = 0; i < 3000; ++i) Pools::Get("P").Take(Templates::Find("Props/Coin"), spots[i % spots.size()] + Vector3(static_cast<float>(i % 7) * 0.4f - 1.2f, 0));
    player.Run(5);
    stay.Look(Busyness, Busy());
}

// The hall that locks him in, with everybody who fights there.
void PirateShip(Player& player, Stay& stay) {
    BeginAboard(player);
    stay.Open([&] { GoToPirates(player); });
    player.RunUntil([] { return Captain() && Captain()->Active(); }, 8);
    player.Run(2);
    Survive();
    for (const Ref<Room>& room : FindAny<DungeonCrator>()->spawnedRooms) {
        if (!room->object->GetBelow<ArenaManager>()) continue;
        Captain()->SetPosition(room->object->PointToWorld({9, 1.3f, 0}));
        break;
    }
    stay.Look(Busyness, Busy());
}

void Arena(Player& player, Stay& stay) {
    BeginAboard(player);
    stay.Open([&] {
        GameMenager::instance->MyShipScenLoader->UnloadUI([] { GameMenager::instance->StartGryLataJakUfo(); });
        player.RunUntil([] { return Scenes::IsLoaded("Arena_Na_Planecie"); }, 8);
    });
    player.RunUntil([] { return Captain() && Captain()->Active(); }, 8);
    player.Run(2);
    Survive();
    stay.Look(Busyness, Busy());
}

// With a whole shop and twenty customers.
void OwnPlanet(Player& player, Stay& stay) {
    BeginAboard(player);
    stay.Open([&] { GoToHisPlanet(player); });
    StepOut(player);
    std::vector<Vector3> spots = *SpamPozNaPlanecie::instance->DostepnePozycje_NAD_Powierzchnia();
    std::ranges::sort(spots, {}, [](Vector3 at) { return Distance(at, Captain()->Position()); });
    const std::array shop{"Sklepik", "GeneratorSklepu", "BanerSklepu", "GrillSklepu", "PulkaBurger", "PulkaOwoc1", "PulkaOwoc2", "PulkaOwoc3", "PulkaOwoc4"};
    for (size_t i = 0; i < shop.size(); ++i) {
        Dane_Miejsca_Manager::instance->OB_ObiektyZaspamowanyScrOBj->Place(Templates::Find(std::string("Shop/") + shop[i]), shop[i], spots[2 * i]);
    }
    for (size_t i = 0; i < 20; ++i) Pools::Get("P").Take(Templates::Find("Shop/Customer"), spots[i] + Vector3(0, 12));
    player.Run(5);
    Captain()->SetPosition(spots[0]);   // at the till
    stay.Look(Busyness);
}

// A fountain's bosses, the longest worm among them.
void Boss(Player& player, Stay& stay) {
    BeginAboard(player);
    const Shared<Dane_O_Miejscu> place = New;
    place->NamePlanety = "Boss";
    place->Seed = 12;
    place->setMiejsca = New;
    place->setMiejsca->WybranySetPlanety = Assets::Find<SO_SetPlanety>("Planets/Boss");
    DataCr::instance->InstDataKlas->Level = 2;
    stay.Open([&] { Launch(player, place); });
    StepOut(player);
    Survive();
    for (float aside : {-8.0f, 8.0f}) Pools::Get("P").Take(Templates::Find("Worm/Long"), Captain()->Position() + Vector3(aside, 10));
    stay.Look(Busyness, Busy());
}

// A new game in the hands of somebody who wants to get on: what the places above don't show.
void Game(Player& player, Stay& stay) {
    constexpr int Minutes = 10;
    const auto places = Scenes::loaded.Add([&](Scene* scene, LoadMode) {
        for (const char* place : {"GamePlay", "MyShip", "UI_Space", "Planeta", "Kosmos_ObcyStatek", "Arena_Na_Planecie"}) {
            if (scene->name == place) stay.OpensAnother();
        }
    });
    stay.Open(BeginNewGame);
    KeenHands hands(1);
    for (int frame = 0; frame < Minutes * 3600; ++frame) {
        hands.Move();
        stay.Frame();
    }
    Scenes::loaded.Remove(places);
}

void Visit(benchmark::State& state, void (*place)(Player&, Stay&), const char* what) {
    Player player;
    Stay stay;
    for (auto _ : state) place(player, stay);
    stay.Tell(state);
    state.SetLabel(what);
}

#define PLACE(name, what) BENCHMARK_CAPTURE(Visit, name, name, what)->Iterations(1)->Unit(benchmark::kMillisecond)
PLACE(Title, "Title");
PLACE(Film, "Film of a new game, until he has woken");
PLACE(Ship, "Ship: 30 rooms, a crew of 8");
PLACE(ShipInDistress, "The same, every cell ablaze, 20 attackers");
PLACE(Leeches, "The same, two leeches and their brood");
PLACE(SpaceMap, "Map");
PLACE(Planet, "Largest planet, 70 enemies, 3,000 things");
PLACE(Boss, "Planet with two long worms");
PLACE(OwnPlanet, "His own planet, a whole shop, 20 customers");
PLACE(PirateShip, "Pirate ship, in its arena");
PLACE(Arena, "Arena on a planet");
PLACE(Game, "10 minutes of a new game, by a test player");

}
