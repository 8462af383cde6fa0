/*
 * Turns each command-line argument into one PNG screenshot by starting the game anew and driving
 * it as a player would. Visit splits the name at its dashes: the first word picks a place through
 * Places, OverAPlace or a plain scene load, and later words run entries of Moments in the order
 * written. The steps share the running game through its singletons, so a moment works only after a
 * place that has created what it uses. Logged errors and failed saves are gathered into the exit
 * code, while the remaining pictures are still taken.
 */
#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <ranges>
#include <span>
#include <sstream>
#include <string>
#include <string_view>
#include <vector>

#include "engine/data/Log.h"
#include "engine/object/Pool.h"
#include "engine/render/Camera.h"
#include "engine/render/Rendering.h"
#include "engine/scene/ObjectFile.h"
#include "game/combat/shots/TrigerPocisk.h"
#include "game/combat/waves/WaveBossSpamer.h"
#include "game/common/Actions.h"
#include "game/enemies/leech/PirateLeechBoss2D.h"
#include "game/flow/startup/TermsOfUse.h"
#include "game/interiors/Room.h"
#include "game/interiors/chain/DungeonCrator.h"
#include "game/interiors/fights/Arena.h"
#include "game/interiors/fights/LaserTraps.h"
#include "game/map/route/MapRoute.h"
#include "game/places/Bibl_SetPlanet.h"
#include "game/places/landing/Fontanna.h"
#include "game/ship/SkokDoNastLevelu.h"
#include "game/ship/attacks/WaveSpamerWokolStatku.h"
#include "game/ship/events/ShipEventHUD.h"
#include "game/ship/hazards/RoomHazards.h"
#include "tests/support/Hands.h"
#include "tests/support/Way.h"
#include "tests/tour/Staged.h"

// A word in a picture's name, and what brings him to what it names.
struct Step {
    std::string_view word;
    // A plain function pointer, so the lambdas in the tables can't capture; steps that differ by a
    // value are template instances instead, such as LandFarOut<3>.
    void (*take)(Hands& play);
};

// --- Places

static void Land(Hands& play) { BeginOnAPlanet(play); }

template <int Zone>
static void LandFarOut(Hands& play) {
    BeginAboard(play);
    ReachZone(Zone);
    GoToAPlanet(play);
    StepOut(play);
}

template <RodzajMiejsca::Rodzaj Kind>
static void BoardPirates(Hands& play) {
    // The callback below holds its own reference to this, so the place outlives this function if
    // the unloading finishes later.
    auto place = Shared<Dane_O_Miejscu>::New();
    place->Seed = 10;
    place->setMiejsca = New;
    place->setMiejsca->rodzajMiejsca = Kind;
    BeginAboard(play);
    GameMenager::instance->MyShipScenLoader->UnloadUI([place] { GameMenager::instance->LoadPlaneta(place); });
    play.Run(8);   // until he has left the lander
}

static const Step Places[] = {
    {"StagedAboard", StageTheShip},
    {"StagedPlanet", StageAPlanet},
    {"MyShip", [](Hands& play) { BeginAboard(play); }},
    {"Budowanie_UI_", [](Hands& play) { BeginAboard(play), MyShip_Manager::instance->BtnClick_BudujUI(); }},
    {"UI_Space", [](Hands& play) { BeginAboard(play), MyShip_Manager::instance->BtnClickedMap(); }},
    {"Planeta", Land}, {"PlanetOfZone3", LandFarOut<3>}, {"PlanetOfZone5", LandFarOut<5>}, {"PlanetOfZone8", LandFarOut<8>}, {"PlanetOfZone12", LandFarOut<12>},
    {"Arena", [](Hands& play) { BeginAboard(play), OpenMap(play), UI_Space::instance->BtnArena(), play.Run(8); }},
    {"Pirates", [](Hands& play) { BeginAboard(play), GoToPirates(play), play.Run(6); }},
    {"PirateMaze", BoardPirates<RodzajMiejsca::Rodzaj::StatekPirackiLabirynt>},
    {"PirateBomb", BoardPirates<RodzajMiejsca::Rodzaj::StatekPiratowDestroy>},
};
// These are loaded on top of a planet, which GoTo starts first.
constexpr std::string_view OverAPlace[] = {"Pause", "UI_Inventory", "UI_Equipment", "UI_Planety", "Team_UI", "Perk_UI", "Revive_UI", "GameOver"};   // windows

// --- Moments there

static void PutOutAFire(Hands& play) {
    RoomHazards& room = **std::ranges::find_if(RoomHazards::ActiveRooms(), [](const Ref<RoomHazards>& one) { return one->object->name == "Generator"; });
    // Multiplied before dividing, as 2 / 3 alone would be 0 in integers: 10 columns give 20 / 3 =
    // 6, so cells 0 to 5 burn.
    for (int cell = 0; cell < room.Columns() * 2 / 3; ++cell) room.Ignite(cell);
    play.Run(1);
    Captain()->Get<Body>()->SetPosition(room.object->Position().XY() + Vector2(7.6f, 1.2f));
    play.Run(1);
}

static void MeetTheLeech(Hands& play) {
    WaveSpamerWokolStatku& attacks = *WaveSpamerWokolStatku::instance;
    // Set before the wave starts, so that the count is in place when the wave is made up.
    attacks.forceNextLeechCount = 1;
    attacks.StartSpamingWaveLevel(1);
    // Compares by the order of the enumerators: Latch and whatever is declared after it count as
    // biting.
    const auto bites = [](const PirateLeechBoss2D* leech) { return leech->State >= PirateLeechBoss2D::BossState::Latch; };
    play.RunUntil([&] { return std::ranges::any_of(PirateLeechBoss2D::ActiveWorms, bites); }, 45);
}

static void JumpToTheNextZone(Hands&) {
    DataCr::instance->SaveBool(GameMenager::AreaWon, true);
    FindAny<MyEventManager>()->AddEvent(std::make_shared<SkokDoNastLevelu>());
}

// He shoots at the nearest one who comes, until a shot is in the air.
static void Fight(Hands& play) {
    // Both the range and the distance to beat while nobody has been found.
    constexpr float Near = 9;   // world units
    const auto nearest = [] {
        Ref<Object> found;
        for (const Ref<Object>& enemy : MyFunction::Shared()->EnemyList) {
            const float away = enemy && enemy->Active() ? Distance(enemy->Position(), Captain()->Position()) : Near;
            // Strictly less, so dead or inactive ones, given Near as their distance, never win.
            // With enemies at 12, 7 and 5 the first is out of range, the second is taken and the
            // third replaces it.
            if (away < (found ? Distance(found->Position(), Captain()->Position()) : Near)) found = enemy;
        }
        return found;
    };
    play.RunUntil([&] { return nearest().Alive(); }, 90);
    play.Run(0.5f);
    // The condition also does the shooting: each check looks for the nearest enemy again and aims
    // afresh, as both may have moved. With nobody near it doesn't fire, but still looks for a shot
    // within 4 units of the captain.
    play.RunUntil([&] {
        if (const Ref<Object> enemy = nearest()) play.Fire(true, Camera::Main()->WorldToScreen(enemy->Position()).XY(), (enemy->Position() - Captain()->Position()).XY().Normalized());
        return std::ranges::any_of(FindAll<TrigerPocisk>(), [](const Ref<TrigerPocisk>& shot) { return Distance(shot->object->Position(), Captain()->Position()) < 4; });
    }, 5);
}

static void WakeAFountain(Hands& play) {
    const Ref<Fontanna> fountain = Copy(Templates::Find("Planets/Fountain"), Captain()->Position() + Vector3(5, -1, 0))->Get<Fontanna>();
    fountain->Aktywowana();
    // The fountain's list fills some time after it is activated, and Fight needs somebody to aim
    // at.
    play.RunUntil([&] { return !fountain->Bosses->ListaZesp.empty(); }, 25);
    play.Run(3);
    Fight(play);
}

static void Dig(Hands& play) {
    // By finger, steering down is the whole input; otherwise the key is held with it. Neither is
    // released here.
    if (play.with != With::Finger) play.Hold(Key::LeftCtrl);
    play.Steer({0, -1});
    play.Run(5);
}

template <class Danger>
static void Enter(Hands&) {
    // Takes the first room that contains a Danger and stops there; if none does, the captain stays
    // where he was. The width is cast before halving, so a room 5 wide gives 2.5, not 2.
    for (const Ref<Room>& room : FindAny<DungeonCrator>()->spawnedRooms) {
        if (room->object->GetBelow<Danger>()) return Captain()->SetPosition(room->object->PointToWorld({static_cast<float>(room->Width) / 2, 1.3f, 0}));
    }
}

static void ComeToAFork(Hands&) {
    const auto places = Assets::Find<Bibl_SetPlanet>("Planets/All");
    // Not every area yields a branch, so areas are tried upwards from 3 until one does. The
    // branch's Order goes along to ReachZone, which brings the game to that very fork.
    for (int area = 3;; ++area) {
        const auto branch = MapRouteGenerator(area).GenerateBranch(static_cast<int>(places->GetAreaSetup(area).SetyMiejsc.size()), 0.4f, false);
        if (branch) return ReachZone(area, branch->Order);
    }
}

static void FlyHome(Hands& play) {
    play.Run(1);
    // Needs the map open, as in "UI_Space-home".
    UI_Space::instance->BtnMojaPlaneta();
    play.Run(10);
}

static const Step Moments[] = {
    {"fire", PutOutAFire}, {"leech", MeetTheLeech}, {"jump", JumpToTheNextZone}, {"flight", [](Hands&) { MyShip_Manager::instance->Click_Btn_SterujStatkiem(); }},
    {"fight", Fight}, {"boss", WakeAFountain}, {"dig", Dig},
    {"arena", Enter<ArenaManager>}, {"trap", Enter<GunPulapka>}, {"blast", [](Hands&) { Actions::WysadzStatek.Raise(); }},
    {"fork", ComeToAFork}, {"home", FlyHome},
};

// --- Pictures

static bool Take(std::span<const Step> steps, std::string_view word, Hands& play) {
    const auto step = std::ranges::find(steps, word, &Step::word);
    // Nothing has been run yet at this point, so the caller is free to try another meaning of the
    // word.
    if (step == steps.end()) return false;
    step->take(play);
    return true;
}

static void GoTo(const std::string& place, Hands& play) {
    if (Take(Places, place, play)) return;
    const bool window = std::ranges::count(OverAPlace, place) > 0;
    if (window) Land(play);
    // A name found in neither table is taken as a scene's own name and loaded alone, with no game
    // begun before it.
    Scenes::Load(place, window ? LoadMode::OnTop : LoadMode::Alone);
}

static bool Visit(const std::string& picture) {
    std::vector<std::string> words;
    std::istringstream name(picture);
    for (std::string word; std::getline(name, word, '-');) words.push_back(word);
    // Both are read before the pop below, which changes what back() returns.
    const bool flat = words.back() == "phone", upright = words.back() == "upright";
    if (flat || upright) words.pop_back();
    Hands play(flat || upright ? With::Finger : With::Mouse, upright ? UprightPhone() : flat ? FlatPhone() : Engine::Options{.width = 1600, .height = 900}, "");
    Input::PointerMovedTo({-60, -60});   // out of the picture
    LegalConsentService::AcceptCurrentTerms();
    GoTo(words.front(), play);
    float seconds = 3;
    for (const std::string& word : words | std::views::drop(1)) {
        // A moment ends at the instant to be shown, so it cancels the default wait, and a time
        // counts only after it: "MyShip-fire-2s" goes 3, 0, 2, but "MyShip-2s-fire" ends at 0.
        if (Take(Moments, word, play)) seconds = 0;
        else if (std::sscanf(word.c_str(), "%fs", &seconds) != 1) Log::Error("tests/tour.txt: " + picture + ": the tour doesn't know \"" + word + '"');
    }
    play.Run(seconds);
    return Rendering::SavePicture("out/tour/" + picture + ".png");
}

// Plays the game off screen, and leaves each picture that is named in out/tour. A name is a place or a sample scene, then,
// after dashes, a moment there, how long to look on, and on which phone: "MyShip-fire-2s-upright". 1: there were errors.
int main(int count, char** pictures) {
    bool well = true;
    // Once false, it stays false, whatever is logged later.
    Log::AddHandler([&well](Log::Kind kind, const std::string&) { well &= kind < Log::Kind::Error; });
    std::filesystem::create_directories("out/tour");
    for (const std::string picture : std::span(pictures, count).subspan(1)) {
        std::printf("tour: %s\n", picture.c_str());
        try {
            // With &= the visit runs even after an earlier failure, where && would skip it.
            well &= Visit(picture);
        } catch (const std::exception& problem) {
            // Only this picture is lost: the loop goes on with the next name.
            Log::Exception(problem);
        }
    }
    return well ? 0 : 1;
}
