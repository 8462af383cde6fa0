/*
 * Plays the game hidden, saves a picture for each line of tests/tour.txt whose scene can be
 * entered, and answers 1 if an error was logged on the way. Visit starts an engine with an empty
 * data folder for each line, Enter brings up the scene, and PlayTurns acts on the words after the
 * dashes before the picture is saved. Those words also choose the land, the screen and the state
 * of the ship. Enter has to start the game and let it run for a while before it can stock the ship
 * or fly off.
 */
#include "game/main/Tour.h"

#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <fstream>

#include "engine/data/Log.h"
#include "engine/Engine.h"
#include "engine/input/Input.h"
#include "engine/object/Pool.h"
#include "engine/render/Rendering.h"
#include "engine/scene/ObjectFile.h"
#include "engine/scene/Scene.h"
#include "engine/time/Time.h"
#include "game/captain/carrying/MagazynStatku.h"
#include "game/combat/damage/DeathEffectManager.h"
#include "game/crew/roster/ZalogaManager.h"
#include "game/crew/roster/ZalogantData.h"
#include "game/devtools/LaterGame.h"
#include "game/flow/GameMenager.h"
#include "game/flow/startup/TermsOfUse.h"
#include "game/hud/PointerManager.h"
#include "game/interface/InGameUILoader.h"
#include "game/main/TourTurns.h"
#include "game/interiors/chain/RoomListContener.h"
#include "game/map/UI_Space.h"
#include "game/places/Dane_O_Miejscu.h"
#include "game/planet/KolorystykaPlanet.h"
#include "game/planet/SO_SetPlanety.h"
#include "game/sky/planet/PlanetBackgroundCity.h"
#include "game/save/DataCr.h"
#include "game/save/MyFunction.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ship/layout/ShipRooms.h"
#include "game/ship/stores/Pulki.h"
#include "game/ship/stores/ShelfHooks.h"
#include "game/ship/stores/StatekPaliwo.h"
#include "game/ship/stores/ZasobyNaStatku.h"

// "Planeta-9s-Ember": a land under the sky of that scheme, each of another shape; "Planeta-9s-lake": he swims.
struct Land {
    // The name is the word looked for in the picture's name, and becomes the planet's name; the
    // scheme finds the asset with the colors. They differ for "lake", which borrows those of
    // Lagoon.
    const char *name, *scheme;
    SO_SetPlanety::TypPlanety shape;
    int seed;
    const char* sight;   // what hangs in its sky
};
// The order counts: FlyTo derives the level and the number of stages from the position, so a land
// put in the middle changes the pictures of those behind it.
static const Land Lands[] = {
    {"Dusk", "Dusk", SO_SetPlanety::TypPlanety::Okragla, 9, "Comet"},
    {"Ember", "Ember", SO_SetPlanety::TypPlanety::Landscape, 3, "Neighbour"},
    {"Ice", "Ice", SO_SetPlanety::TypPlanety::LandscapeGory, 9, "Crescent"},
    {"Clay", "Clay", SO_SetPlanety::TypPlanety::LandscapeDolina, 3, "Crescent"},
    {"Lagoon", "Lagoon", SO_SetPlanety::TypPlanety::Pierscien, 9, "Arch"},
    {"Rose", "Rose", SO_SetPlanety::TypPlanety::AsteroidaNieregularna, 20, "Bitten"},
    {"Amber", "Amber", SO_SetPlanety::TypPlanety::Landscape, 1, "Comet"},
    {"Deep", "Deep", SO_SetPlanety::TypPlanety::Polksiezyc, 7, "Station"},
    {"lake", "Lagoon", SO_SetPlanety::TypPlanety::LandscapeDolina, 12, "Crescent"},
};

// Is this word in the picture's name, after a dash?
static bool Says(const std::string& picture, const std::string& word) { return (picture + "-").find("-" + word + "-") != std::string::npos; }

static const Land* LandOf(const std::string& picture) {
    const char* cold = Says(picture, "boss") ? "Ice" : nullptr;   // where its fire stands out
    // With "boss" the land is Ice, whatever else is named. Otherwise the first entry of the table
    // wins that stands as a whole word: "-Ice" fits, "-Iceberg" doesn't. The string_view makes it
    // compare letters, not pointers.
    auto found = std::ranges::find_if(Lands, [&](const Land& land) { return cold ? land.name == std::string_view(cold) : Says(picture, land.name); });
    return found == std::end(Lands) ? nullptr : found;
}

// In a quiet land the ground is level, nobody lives there, and no city stands behind it.
static void FlyTo(const Land& to, bool quiet) {
    // The index comes from the address, so the argument has to be an element of Lands itself and
    // not a copy.
    TourTurns::land = static_cast<size_t>(&to - Lands);
    auto& saved = *DataCr::instance->InstDataKlas;
    // Clay has index 3: that gives level 2 + 0 = 2, and 3 + 3 = 6 on the next line.
    saved.Level = 2 + static_cast<int>(TourTurns::land % 3);   // in the first area all are discs
    saved.IleStageow = 3 + static_cast<int>(TourTurns::land % 4);
    Ref<SO_SetPlanety> preset = Assets::Find<SO_SetPlanety>("Planets/Lands");
    // Lists with a single entry leave a random draw only one outcome. They are set on the preset
    // itself, so each flight has to set them all anew.
    preset->JakieMogaSieWylosowac = {quiet ? SO_SetPlanety::TypPlanety::Landscape : to.shape};
    preset->JakieMogaBycKolorystkiPlanety = {Assets::Find<KolorystykaPlanet>(std::string("Planets/Colors/") + to.scheme)};
    preset->FarSights = {Templates::Find(std::string("Skies/") + to.sight)};
    preset->UstawieniaWody.Chance = preset->SzansaMiastaWTle = 1;
    if (quiet) preset->UstawieniaWody.AllowedShapes = {static_cast<int>(SO_SetPlanety::TypPlanety::Landscape)};
    preset->UstawieniaMiasta->Settings.Density = quiet ? 0 : 1;
    preset->GenerujDomki = !quiet;
    auto place = Shared<Dane_O_Miejscu>::New();
    place->NamePlanety = to.name;
    constexpr int SunnySeeds[] = {2, 6, 4};   // no hill hides the sun
    // Ice, at index 2, gets seed 4 in a quiet land and its own 9 otherwise.
    place->Seed = quiet ? SunnySeeds[TourTurns::land % std::size(SunnySeeds)] : to.seed;
    saved.SeedSwiata = 0;   // or each run would have another land
    place->setMiejsca = New;
    place->setMiejsca->WybranySetPlanety = preset;
    // Loading the planet is left to the callback of the unloading. It holds the place by value, as
    // it may run after this function has returned.
    GameMenager::instance->MyShipScenLoader->UnloadUI([place] { GameMenager::instance->LoadPlaneta(place); });
}

// What somebody has and knows who plays for an hour; in each picture he has had other luck.
static void Provide(const std::string& picture) {
    // The length of the name serves as luck, so a picture has the same stock in each run.
    // "Planeta-9s-Ember" has 16 letters: 128 coins, 70 Ruda, 16 potatoes.
    const int luck = static_cast<int>(picture.size());
    for (const char* known : {"WhyDigTold", "HowToDig", "PadTold", "FindThePad", "FindTheDetonator", "Toldship-fire"}) DataCr::instance->SaveInt(known, 9);
    const std::pair<Zasoby::ItemType, int> Stock[] = {{Zasoby::Coins, 240 - 7 * luck}, {Zasoby::Ruda, 86 - luck}, {Zasoby::Potato, 8 + luck / 2}, {Zasoby::Mieso, 12}, {Zasoby::Water, Says(picture, "dry") ? 0 : luck}};
    for (auto [kind, amount] : Stock) ZasobyNaStatku::instance->DodajZasobDoSkrzyni(kind, amount);
    MojeZasoby::instance->myResources->AddItems(Zasoby::Coins, 240, false);
    for (const Ref<OnEnablAddMagazineShelf>& shelf : MyFunction::Shared()->ObiektyMagazynShelfs) {
        Pulki& rack = *shelf->PulkaSkrypt;
        // Fills two thirds of the room. Multiplying first matters with whole numbers: room for 10
        // gives 20 / 3 = 6, while 2 / 3 alone would be 0. Water racks are passed over, so "dry"
        // gets none from here.
        if (rack.MagazynNaStatku && rack.CoPrzyjmujeNaPulke != Zasoby::Water) rack.ZaladujTowarNaPulke(rack.MaxLiczbaPrzedmiotowKtoreMogePrzyjac() * 2 / 3);
    }
}

// More hands than the first ones: one is hungry, one is tired, one looks at the stars.
static void LiveAboard() {
    struct Newcomer {
        ShipRooms::RodzajCzesciStatku room;
        float energy, hunger;
    };
    using enum ShipRooms::RodzajCzesciStatku;
    for (const auto& [kind, energy, hunger] : {Newcomer{Jadalnia, 100, 90}, {Sypialnia, 5, 0}, {Kokpit, 100, 0}}) {
        const Shared<ZalogantData> member = ZalogaManager::TrzoeNowegoZaloganta();
        member->Energia = energy;
        member->Glod = hunger;
        member->SetPozycja(MyShip_Manager::instance->SO_ShipRooms->GetByRodzaj(kind)->Position() + Vector3(3, 1.2f));
        // Needs and position are set before he is put aboard, so he never stands there with other
        // values.
        ZalogaManager::instance->SpamujZaloganta(member);
    }
}

// What he has beaten and taken along when the trip ends.
static void ComeHomeLaden() {
    constexpr int Beaten = 14;
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    for (int i = 0; i < Beaten; ++i) {
        DamageInfo end(captain, 1000, 1, {0, 0}, 1, DamageType::Pocisk);
        // Taken from the pool and hit in one go: no frame passes between them in which it could
        // act.
        Pools::Get("P").Take(Templates::Find("Enemies/Robal"), captain->Position() + Vector3(12, 5))->Get<DeathEffectManager>()->TakeDamage(end);
    }
    constexpr std::pair<Zasoby::ItemType, int> Hold[] = {{Zasoby::Ruda, 14}, {Zasoby::Water, 6}, {Zasoby::Mieso, 3}, {Zasoby::Gems, 2}, {Zasoby::KomoraHiber, 1}};
    for (auto [kind, amount] : Hold) {
        std::vector<Zasoby::ItemType>& hold = GameMenager::instance->MagazynStatkuOB->CoNaStatku;
        // The hold is a flat list with one entry for each piece, so Ruda goes in 14 times and the
        // five kinds make 26 entries.
        hold.insert(hold.end(), amount, kind);
    }
}

// The ship and the places lie within a game, windows over a place.
static bool Enter(const std::string& picture, RodzajMiejsca::Rodzaj kind, const Land* land) {
    // A name without a dash is taken whole, as find answers npos then.
    const std::string scene = picture.substr(0, picture.find('-'));
    // These words need a prepared scene, so FlyTo gets this as its quiet and makes the ground
    // level.
    TourTurns::composed = land && (Says(picture, "camp") || Says(picture, "fight") || Says(picture, "boss") || Says(picture, "leap") || Says(picture, "siege"));
    bool arena = scene == "Arena_Na_Planecie", pirates = scene == "Kosmos_ObcyStatek", build = scene == "Budowanie_UI_";
    bool window = scene == "Pause" || scene == "UI_Inventory" || scene == "Team_UI" || scene == "GameOver" || scene == "Revive_UI" ||
                  scene == "UI_Equipment" || scene == "UI_Planety" || scene == "Perk_UI";
    bool map = scene == "UI_Space";
    // Any other scene stands alone and is loaded as it is, with no game started behind it.
    if (scene != "MyShip" && scene != "Planeta" && !window && !arena && !pirates && !build && !map) return Scenes::Load(scene) != nullptr;
    LegalConsentService::AcceptCurrentTerms();
    const bool together = Says(picture, "together"), dinner = Says(picture, "dinner"), defence = Says(picture, "defence");
    // If several of these words are named, the first one in this order wins.
    StartLaterGame(together ? "Ship/Family" : dinner ? "Ship/Dinner" : defence ? "Ship/Defended" : "Ship/Start");
    // Provide and much of what follows reach for instances that belong to the running game, so it
    // gets two seconds to come up.
    TourTurns::Play(2);
    Provide(picture);
    if (scene == "MyShip") {
        if (!together && !dinner && !defence) LiveAboard();
        return true;
    }
    // A land goes before all that follows: a window's name together with a land ends on the
    // planet, without the window.
    if (land) {
        FlyTo(*land, TourTurns::composed);
        return true;
    }
    if (build) {
        MyShip_Manager::instance->BtnClick_BudujUI();
        return true;
    }
    if (pirates && Says(picture, "fight")) {
        // The plans have to hold the rooms of the den before the ship is loaded, so this comes
        // before the unloading.
        for (const char* plan : {"Pirates/Arenas1", "Pirates/Arenas2", "Pirates/Arenas3"}) Assets::Find<RoomListContener>(plan)->ZbioryPokoi = Assets::Find<RoomListContener>("Pirates/Den")->ZbioryPokoi;
        GameMenager::instance->MyShipScenLoader->UnloadUI([] {   // no garage, no landing pad
            GameMenager::instance->LoadStatekPiracjki({RodzajPrzejscia::None, GameStageType::PirackiStatek_Areny, RodzajPrzejscia::None}, 49, nullptr);
        });
        return true;
    }
    // "trap" and "blast" go straight to a place of their kind, with a fixed seed so that each run
    // shows the same one. The arenas go on below, by way of the map.
    if (pirates && kind != RodzajMiejsca::Rodzaj::StatekPirackiAreny) {
        auto place = Shared<Dane_O_Miejscu>::New();
        place->Seed = 10;
        place->setMiejsca = New;
        place->setMiejsca->rodzajMiejsca = kind;
        GameMenager::instance->MyShipScenLoader->UnloadUI([place] { GameMenager::instance->LoadPlaneta(place); });
        return true;
    }
    if (pirates) ReachZone(2, 1);   // it ends with them
    MyShip_Manager::instance->BtnClickedMap();
    if (map) return true;
    // The map needs a second to open, since its instance is used right after.
    TourTurns::Play(1);
    if (arena) UI_Space::instance->BtnArena();
    else UI_Space::instance->BtnGoToPlanet();
    if (!window) return true;
    TourTurns::Play(4);
    // The hold is filled before the window is laid over the place, so it is there when the window
    // starts.
    if (scene == "GameOver") ComeHomeLaden();
    return Scenes::Load(scene, LoadMode::OnTop) != nullptr;
}

// Answers for how many seconds to look on.
static int PlayTurns(const std::string& picture) {
    int seconds = 3;
    for (size_t dash = picture.find('-'); dash != std::string::npos; dash = picture.find('-', dash + 1)) {
        // In "Planeta-9s-Ember" the dashes are at 7 and 10, so the word starts at 8 and is 10 - 7
        // - 1 = 2 long. Behind the last dash npos makes the length huge, and substr cuts it at the
        // end.
        const std::string word = picture.substr(dash + 1, picture.find('-', dash + 1) - dash - 1);
        // Words that only Enter or Visit looks at, such as "trap", must be accepted here as well,
        // or they are logged as unknown below and the tour fails.
        if (TourTurns::Take(word)) continue;
        // In "12s" the first character that is no digit is also the last, so it stands for 12
        // seconds; if two are named, the later one counts. LandOf gets a dash in front because it
        // looks for words between dashes.
        if (word.find_first_not_of("0123456789") == word.size() - 1 && word.ends_with('s')) seconds = std::stoi(word);
        else if (word != "phone" && word != "tablet" && word != "upright" && !LandOf("-" + word)) Log::Error("tests/tour.txt: " + picture + ": the tour doesn't know \"" + word + '"');
    }
    return seconds;
}

// A line names the picture: a scene, and after a dash what is special about it: "Controls-phone" is held sideways in a
// hand, "MyShip-upright" upright, "Planeta-tablet" lies in two, "CreaturesFight-12s" is seen after twelve seconds instead
// of three.
static void Visit(const std::string& picture, const std::string& folder) {
    Engine::Options options;
    options.hidden = options.silent = true;
    // The same seed each time, so that two runs can be compared.
    options.seed = 1;
    options.dataFolder = folder + "/data";
    options.width = 1600;
    options.height = 900;
    options.phone = Says(picture, "phone") || Says(picture, "tablet") || Says(picture, "upright");
    if (Says(picture, "phone")) {
        options.width = 1560;
        options.height = 720;
    }
    // Comes after "phone" and so wins if both are named. "tablet" sets no size and keeps 1600 by
    // 900.
    if (Says(picture, "upright")) {
        options.width = 720;
        options.height = 1560;
    }
    // Emptied before the start too, as a run that broke off leaves its saves behind, and they
    // would change the picture.
    std::filesystem::remove_all(options.dataFolder);
    std::filesystem::create_directories(options.dataFolder);
    Engine::Start(options);
    Time::SetUtcMicroseconds(Time::UtcMicroseconds());   // what goes by the clock keeps pace with the frames
    using enum RodzajMiejsca::Rodzaj;
    const auto pirates = Says(picture, "trap") ? StatekPirackiLabirynt : Says(picture, "blast") ? StatekPiratowDestroy : StatekPirackiAreny;
    // If the scene can't be entered no picture is saved, but the engine is still stopped and the
    // folder removed.
    if (Enter(picture, pirates, LandOf(picture))) {
        Input::PointerMovedTo({-60, -60});   // out of the picture
        TourTurns::Play(PlayTurns(picture));
        if (picture.starts_with("MyShip")) {   // he knows the way to his lander
            DataCr::instance->InstDataKlas->Level = 5;
            PointerManager::instance->RemovePointer(StatekPaliwo::instance->StatekCzyMaPaliwoSkr->object);
            // One more frame, so that the picture shows the ship without the pointer.
            Engine::Frame(1 / 60.0f);
        }
        Rendering::SavePicture(folder + "/" + picture + ".png");
    }
    Engine::Stop();
    std::filesystem::remove_all(options.dataFolder);
}

int PlayTour(const std::string& folder) {
    int errors = 0;
    // The comparison counts as 1 for errors and whatever ranks above them, and as 0 for the rest.
    // The sum runs over all pictures.
    Log::AddHandler([&errors](Log::Kind kind, const std::string&) { errors += kind >= Log::Kind::Error; });
    std::filesystem::create_directories(folder);
    std::ifstream list("tests/tour.txt");
    for (std::string line; std::getline(list, line);) {
        if (line.empty() || line[0] == '#') continue;
        std::printf("tour: %s\n", line.c_str());
        Visit(line, folder);
    }
    std::printf("tour: %d errors\n", errors);
    // One error weighs as much as many: the answer is 1, not their number.
    return errors == 0 ? 0 : 1;
}
