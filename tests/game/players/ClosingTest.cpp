#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>
#include <map>
#include <random>
#include <sstream>
#include <utility>

#include "engine/data/Files.h"
#include "game/captain/carrying/MagazynStatku.h"
#include "game/captain/carrying/ToCoCiagnieNaLinie.h"
#include "game/captain/carrying/ToCoNiose.h"
#include "game/combat/guns/PlayerWeapon.h"
#include "game/combat/guns/WeaponObject.h"
#include "game/common/Actions.h"
#include "game/flow/startup/GameLaunchFlow.h"
#include "game/items/loot/PickUps.h"
#include "game/items/loot/ZasobyEmiter.h"
#include "game/interiors/Room.h"
#include "game/items/perks/PerkData.h"
#include "game/items/store/MyResources.h"
#include "game/map/route/MapRoute.h"
#include "game/places/Bibl_SetPlanet.h"
#include "game/places/stages/Kosmos_ObcyStatekPiracki.h"
#include "game/progress/tutorials/Tu_LecPoZasobyDoNaprStatku.h"
#include "game/save/records/ZalogantData.h"
#include "game/save/SaveSlotService.h"
#include "game/save/SavedKeys.h"
#include "game/ship/layout/ShipRooms.h"
#include "game/ship/stores/Pulki.h"
#include "game/ship/stores/ZasobyNaStatku.h"
#include "tests/game/players/KeenHands.h"
#include "tests/support/Way.h"

using Belongings = std::map<std::string, int>;

// All that the captain can call his own, wherever it is.
static Belongings Count() {
    Belongings all;
    const DataCr& store = *DataCr::instance;
    const PlayerData& data = *store.InstDataKlas;
    const GameMenager& flow = *GameMenager::instance;
    auto add = [&all](Zasoby::ItemType type, int count) {
        if (type != Zasoby::Citizens) all[Zasoby::NameOf(type)] += count;
    };
    for (const auto& entry : MojeZasoby::instance->myResources->ZasobyInfoList) {
        if (entry->ilosc) all["purse " + Zasoby::NameOf(entry->Type)] = entry->ilosc;
    }
    for (const auto& entry : ZasobyNaStatku::instance->ZwrocCaleZasobyJakieMamWSkrzyniINaStatku()) add(entry->Type, entry->ilosc);
    if (store.LoadBool(ZasobyNaStatku::KitchenStarterMeatKey)) add(Zasoby::Mieso, -6);   // a gift that comes at the start
    for (Zasoby::ItemType type : flow.MagazynStatkuOB->CoNaStatku) add(type, 1);
    for (int type = 1; type < Zasoby::ItemTypeCount; ++type) add(static_cast<Zasoby::ItemType>(type), ZasobyEmiter::WLocie(static_cast<Zasoby::ItemType>(type)));
    if (const Ref<Object>& captain = MyFunction::Shared()->Player) {
        if (Ref<ToCoNiose> hands = captain->GetBelow<ToCoNiose>(true)) {
            for (const auto& item : hands->items) add(item.typ, 1);
        }
        if (Ref<PlayerWeapon> weapon = captain->Get<PlayerWeapon>()) {
            for (const WeaponClass& owned : weapon->BibliotBroni->WeaponsInf) ++all["gun " + owned.JakaBron->name];
        }
    }
    const bool opening = !store.LoadBool(Tu_LecPoZasobyDoNaprStatku::Done);   // each time on a new ship, and alone
    if (MyShip_Manager::instance && !opening) {
        for (const Ref<Pulki>& tray : FindAll<Pulki>()) {
            const bool takenIn = tray->Zablokowany;   // by its machine, piece by piece
            if (!tray->MagazynNaStatku && !takenIn && tray->IleMamTowaru()) all["tray " + Zasoby::NameOf(tray->CoPrzyjmujeNaPulke)] += tray->IleMamTowaru();
        }
        for (const KompCzesci& part : flow.SO_ShipRooms->ListaCzesciStatku) ++all["room " + std::to_string(static_cast<int>(part.JakiRodzajCZesci))];
    }
    for (const auto& [name, member] : data.DictMyZaloganci) {
        if (!opening) all["crew " + name] = 1;
    }
    all["fuel aboard"] = store.LoadInt(SavedKeys::FuelAboard);
    all["area"] = data.Level;
    all["areas open"] = data.OdblokowanyLevel;
    all["sector"] = store.LoadInt(SavedKeys::LastSector);
    all["places won"] = static_cast<int>(data.MiejsceZdobyte.size());
    return all;
}

// What he had and hasn't, or has twice. What came or went in the frame of the save may be in it or not: so there are several
// counts of what he had, and each thing must be as in one of them. Of what is seen only aboard (rooms, trays) or in his hands
// (guns) this tells when it was seen both times.
static std::string Differences(const std::vector<Belongings>& before, const Belongings& after) {
    std::ostringstream text;
    auto at = [](const Belongings& all, const std::string& what) {
        auto found = all.find(what);
        return found == all.end() ? 0 : found->second;
    };
    auto some = [](const Belongings& all, const std::string& kind) { return std::ranges::any_of(all, [&](const auto& one) { return one.first.starts_with(kind); }); };
    Belongings both = after;
    for (const Belongings& one : before) both.insert(one.begin(), one.end());
    for (const auto& [what, count] : both) {
        const std::string kind = what.substr(0, 4);
        if ((kind == "room" || kind == "tray" || kind == "gun ") && !(some(before.front(), kind) && some(after, kind))) continue;
        if (kind == "tray" && !some(before.front(), "room")) continue;
        const bool asBefore = std::ranges::any_of(before, [&](const Belongings& one) { return at(one, what) == at(after, what); });
        if (!asBefore) text << "  " << what << " " << at(before.front(), what) << " -> " << at(after, what);
    }
    return text.str();
}

// The data folder as a killed program leaves it at this moment.
static std::unique_ptr<OwnFolder> AsAfterAKill(const OwnFolder& running) {
    auto left = std::make_unique<OwnFolder>();
    for (const std::string& name : Files::List(running.path)) {
        try {
            Files::Write(left->path + "/" + name, Files::Read(running.path + "/" + name));
        } catch (const FileError&) {
            // The writer has just given it its real name.
        }
    }
    return left;
}

// Somebody plays, and again and again the program ends: closed, or killed, with the files as they lie then; at any moment, or
// while a save is being written, or shortly after a scene came or went. The game goes on where it was. This happens
// KEEN_CLOSINGS times, KEEN_BETWEEN seconds apart at most, or a little more; KEEN_SEED plays otherwise, KEEN_NEW begins with
// the opening, KEEN_STEPS tells each of them.
TEST(Closings, LoseNothing) {
    const int seed = Setting("KEEN_SEED", 1), closings = Setting("KEEN_CLOSINGS", 8);
    std::mt19937 random(static_cast<unsigned>(seed));
    auto part = [&random] { return std::uniform_real_distribution<float>(0, 1)(random); };
    auto folder = std::make_unique<OwnFolder>();
    int64_t now = 1'800'000'000'000'000;
    std::vector<Belongings> before;
    std::string where;
    bool killed = false;
    for (int closing = 0; closing <= closings; ++closing) {
        std::unique_ptr<OwnFolder> left;   // of a killed game; it goes after that
        Engine::Options options;
        options.dataFolder = folder->path;
        options.seed = static_cast<uint32_t>(random() | 1);
        Play play("", options);
        Time::SetUtcMicroseconds(now);
        if (closing == 0 && !std::getenv("KEEN_NEW")) StartLaterGame();
        else GameLaunchFlow::StartSelectedSlot("GamePlay");
        ASSERT_TRUE(play.RunUntil([] { return Scenes::IsLoaded("MyShip") || Scenes::IsLoaded("WindowTwoBtn_UI"); }, 10)) << where;
        KeenHands hands(static_cast<unsigned>(random()));
        const bool asked = Scenes::IsLoaded("WindowTwoBtn_UI");
        play.Run(0.1f);
        if (closing == 0) DataCr::instance->SaveZmienne(true);
        if (closing > 0) {
            const Belongings after = Count();
            const std::string lost = Differences(before, after);
            EXPECT_EQ(lost, "") << (killed ? "killed " : "closed ") << where;
            if (std::getenv("KEEN_STEPS")) fprintf(stderr, "%3d %s %s%s:%s\n", closing, killed ? "killed" : "closed", where.c_str(), asked ? " (asked)" : "", lost.c_str());
        }
        struct Saved {
            int64_t when = 0;
            std::vector<Belongings> counts;
        };
        std::map<int, Saved> saved;   // by revision
        Belongings lastCount = Count();
        const auto revisionNow = [] { return DataCr::instance->InstDataKlas->Kroki; };
        auto token = Actions::BeforeSaveZmienne.Add([&] { saved[revisionNow() + 1].counts = {lastCount = Count()}; });
        const int frames = static_cast<int>(60 * (3 + Setting("KEEN_BETWEEN", 45) * part()));
        killed = part() < 0.5f;
        enum Moment { Any, WhileSaving, AfterAChange };
        const auto moment = static_cast<Moment>(random() % 3);
        const int atLast = frames + 3600, shortly = static_cast<int>(100 * part());
        int toGo = moment == Any ? frames : -1;   // frames; -1: as soon as it happens
        int revision = revisionNow();
        saved[revision] = {Time::UtcMicroseconds(), {lastCount}};
        size_t scenes = Scenes::Loaded().size();
        for (int frame = 0; toGo && frame < atLast; ++frame) {
            hands.Move();
            play.Frame();
            const bool saving = revisionNow() != revision;
            while (killed && revision < revisionNow()) {
                Saved& one = saved[++revision];
                one.when = Time::UtcMicroseconds();
                one.counts.insert(one.counts.end(), {lastCount, Count()});   // a save that asks nobody holds the last one's
            }
            revision = revisionNow();
            const bool changed = std::exchange(scenes, Scenes::Loaded().size()) != scenes;
            if (toGo > 0) --toGo;
            else if (frame >= frames && (moment == WhileSaving ? saving : changed)) toGo = moment == WhileSaving ? 0 : shortly;
        }
        Actions::BeforeSaveZmienne.Remove(token);
        for (const std::string& line : play.log) ADD_FAILURE() << line;
        before = {Count()};
        const Ref<Place_Manager>& planet = Place_Manager::instance;
        where = (MyShip_Manager::instance ? "aboard" : planet ? "on " + planet->PlanetaNanme : Scenes::IsLoaded("UI_Space") ? "map" : "elsewhere") + std::string(", ") + hands.Wish() +
                (moment == WhileSaving ? ", saving" : moment == AfterAChange ? ", after a change" : "");
        now = Time::UtcMicroseconds();
        if (killed) {
            left = std::exchange(folder, AsAfterAKill(*folder));
            Files::SetFolder(folder->path);
            Shared<PlayerData> data;
            bool fromBackup;
            Text error;
            ASSERT_TRUE(SaveSlotService::TryReadPlayerData(SaveSlotService::GetSavePath(0), data, fromBackup, error)) << where << error.value_or("");
            Files::SetFolder(left->path);
            ASSERT_TRUE(saved.contains(data->Kroki)) << data->Kroki;
            now = saved[data->Kroki].when;
            before = saved[data->Kroki].counts;
        }
    }
}

// Closed on the last planet of a zone with all that lay there. Whoever flies there anew finds goods, but no second token; whoever
// goes on begins the place again, and has as much as after the first time.
TEST(Closings, APlaceBegunAgainGivesNothingTwice) {
    const OwnFolder folder;
    Engine::Options options;
    options.dataFolder = folder.path;
    const auto has = [](Zasoby::ItemType type) { return ZasobyNaStatku::instance->IleTegoMamWZasobach(type); };
    int water = 0;
    enum Answer { NewGame, FliesAnew, GoesOn };
    for (const Answer answer : {NewGame, FliesAnew, GoesOn, GoesOn}) {
        SCOPED_TRACE(answer);
        Play play("", options);
        if (answer == NewGame) {
            ASSERT_TRUE(BeginAboard(play));
            ReachZone(1, 1);
        } else {
            GameLaunchFlow::StartSelectedSlot("GamePlay");
            ASSERT_TRUE(play.RunUntil([] { return Scenes::IsLoaded("WindowTwoBtn_UI"); }));
            play.Run(2);
            DataCr::instance->SaveZmienne(true);   // the question doesn't hinder it
            play.Press(answer == GoesOn ? Key::Enter : Key::Escape);
            play.Run(1);
        }
        if (answer != GoesOn) {
            DataCr::instance->SaveInt(SavedKeys::FuelAboard, 3);
            ASSERT_TRUE(OpenMap(play));
            UI_Space::instance->BtnGoToPlanet();
        }
        ASSERT_TRUE(play.RunUntil([] { return Scenes::IsLoaded("Planeta"); }) && StepOut(play));
        const int before = has(Zasoby::Water);
        for (const Ref<PickUp_Zasob>& one : FindAll<PickUp_Zasob>()) one->Collect(Captain());
        EXPECT_EQ(has(Zasoby::BuildingTokens), 1);
        EXPECT_GT(has(Zasoby::Water), before);
        if (answer == GoesOn) EXPECT_EQ(has(Zasoby::Water), water);
        water = has(Zasoby::Water);
    }
}

// To the pirate ship on the other way of an area's fork.
static bool GoToPiratesAtAFork(Play& play) {
    constexpr int Area = 4;
    const size_t stages = Assets::Find<Bibl_SetPlanet>("Planets/All")->GetAreaSetup(Area).SetyMiejsc.size();
    const int stage = MapRouteGenerator(Area).GenerateBranch(static_cast<int>(stages), 1, true)->Order;
    ReachZone(Area, stage);
    DataCr::instance->InstDataKlas->MapRouteChoices = New;
    DataCr::instance->InstDataKlas->MapRouteChoices[MapRouteNames::Choice(Area, stage)] = MapRouteNames::Place(Area, stage, true);
    DataCr::instance->SaveInt(SavedKeys::FuelAboard, 3);
    if (!OpenMap(play)) return false;
    UI_Space::instance->BtnGoToPlanet();
    return play.RunUntil([] { return Scenes::IsLoaded("Kosmos_ObcyStatek"); }, 5);
}

// Closed while the lander comes for him, or as soon as it takes off: the pirate ship stays beaten, and whom he towed is aboard
// once. Behind one that lies on the way he may still choose his perk, at the next place, and keeps it.
TEST(Closings, ABeatenPirateShipStaysBeaten) {
    for (const bool onTheWay : {false, true}) {
        SCOPED_TRACE(onTheWay);
        const OwnFolder folder;
        Engine::Options options;
        options.dataFolder = folder.path;
        const auto sleepers = [] { return Count()[Zasoby::NameOf(Zasoby::KomoraHiber)]; };
        {
            Play play("", options);
            ASSERT_TRUE(BeginAboard(play) && (onTheWay ? GoToPiratesAtAFork(play) : GoToPirates(play)));
            ASSERT_TRUE(play.RunUntil([] { return Captain() && Captain()->Active(); }, 8));
            play.Run(2);
            Captain()->Get<ToCoCiagnieNaLinie>()->Take(play.Find("Pod(Clone)"), Zasoby::KomoraHiber);
            const Ref<Kosmos_ObcyStatekPiracki> place = play.FindA<Kosmos_ObcyStatekPiracki>();
            if (onTheWay) place->ZespamowanyStatek->Get<Statek>()->WsiadlDoStatku(true);
            place->CallLater(onTheWay ? "TakeOff" : "ShipZabieraPlayera", 0);
            play.Run(0.1f);
            EXPECT_EQ(sleepers(), 1);
        }
        for (const bool again : {false, true}) {
            SCOPED_TRACE(again);
            Play play("", options);
            GameLaunchFlow::StartSelectedSlot("GamePlay");
            ASSERT_TRUE(play.RunUntil([&] { return Scenes::IsLoaded(onTheWay ? "WindowTwoBtn_UI" : "MyShip"); }));
            play.Run(2);
            EXPECT_EQ(sleepers(), 1);
            EXPECT_EQ(DataCr::instance->LoadBool(GameMenager::AreaWon), !onTheWay);
            if (!onTheWay) continue;
            play.Press(Key::Enter);
            ASSERT_TRUE(play.RunUntil([] { return Scenes::IsLoaded("Planeta"); }, 20) && StepOut(play));
            EXPECT_EQ(play.IsOpen("Perk_UI"), !again);
            play.Picture("perk-chosen-later");
            if (!again) EXPECT_TRUE(TakePerk(play));
            EXPECT_EQ(Assets::Find<PerkData>("Captain/Perks")->Used_perks_List.size(), 1u);
        }
    }
}

// The opening is seen from the beginning again, on the ship as it was left. Whoever was interrupted KEEN_CLOSINGS times, from the
// first frame on, plays it to its end all the same, and has what everybody has then.
TEST(Closings, LeadBackIntoTheOpening) {
    using Kind = ShipRooms::RodzajCzesciStatku;
    std::mt19937 random(static_cast<unsigned>(Setting("KEEN_SEED", 1)));
    auto part = [&random] { return std::uniform_real_distribution<float>(0, 1)(random); };
    auto folder = std::make_unique<OwnFolder>();
    int64_t now = 1'800'000'000'000'000;
    for (int closings = Setting("KEEN_CLOSINGS", 1); closings >= 0; --closings) {
        std::unique_ptr<OwnFolder> left;   // of a killed game; it goes after that
        Engine::Options options;
        options.dataFolder = folder->path;
        options.seed = static_cast<uint32_t>(random() | 1);
        Play play("", options);
        Time::SetUtcMicroseconds(now);
        GameLaunchFlow::StartSelectedSlot("GamePlay");
        KeenHands hands(static_cast<unsigned>(random()));
        constexpr float Film = 15, Opening = 170, Patience = 900;   // s
        const float seconds = closings == 0 ? Patience : part() * (part() < 0.3f ? Film : Opening);
        auto learnt = [] { return DataCr::instance && DataCr::instance->LoadBool(Tu_LecPoZasobyDoNaprStatku::Done); };
        bool done = false;
        for (int frame = 0; frame < static_cast<int>(60 * seconds) && !(done = learnt()); ++frame) {
            hands.Move();
            play.Frame();
        }
        if (std::getenv("KEEN_STEPS")) fprintf(stderr, "%3d left after %.1f s: %s\n", closings, seconds, hands.Wish().c_str());
        for (const std::string& line : play.log) ADD_FAILURE() << line;
        if (done || closings == 0) {
            ASSERT_TRUE(done) << hands.Wish();
            const ShipRooms& rooms = *GameMenager::instance->SO_ShipRooms;
            EXPECT_EQ(DataCr::instance->InstDataKlas->DictMyZaloganci.size(), 1u);
            for (Kind once : {Kind::Kokpit, Kind::HangarZeStatkiem, Kind::Dzialko, Kind::Magazyn, Kind::Bateria, Kind::KomoraHibernacji, Kind::BoilRoom, Kind::PotatoGreenhouse}) {
                EXPECT_EQ(std::ranges::count(rooms.ListaCzesciStatku, once, &KompCzesci::JakiRodzajCZesci), 1) << static_cast<int>(once);
            }
            for (const Ref<Room>& one : rooms.AllRoomsStatku) {
                for (const Ref<Room>& other : rooms.AllRoomsStatku) {
                    EXPECT_TRUE(one == other || !one->Contains(other->GetBounds().center.XY())) << one->object->name << " on " << other->object->name;
                }
            }
            return;
        }
        now = Time::UtcMicroseconds();
        if (part() < 0.5f) left = std::exchange(folder, AsAfterAKill(*folder));
    }
}
