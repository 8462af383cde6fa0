/*
 * Walks the data, templates and scenes folders, has the engine load what it finds, and turns the
 * complaints in Play's log into failures that point at a file and, where possible, a line. Further
 * tests check rules between assets: names of operations, tasks, layers and terms, and the parts
 * that pirate ships, planets and skies need. Failures are mostly gathered rather than fatal, so
 * one run can show many mistakes.
 */
#include <gtest/gtest.h>

#include <algorithm>

#include "engine/animation/AnimatorController.h"
#include "engine/data/Content.h"
#include "engine/data/Json.h"
#include "engine/language/Language.h"
#include "engine/object/Asset.h"
#include "engine/physics/Layers.h"
#include "engine/scene/ObjectFile.h"
#include "game/captain/FigureLayer.h"
#include "game/common/OnLayer.h"
#include "game/creatures2d/Creatures2D.h"
#include "game/interiors/Room.h"
#include "game/interiors/chain/RoomListContener.h"
#include "game/interiors/fights/LaserTraps.h"
#include "game/items/perks/Perk.h"
#include "game/places/Bibl_SetPlanet.h"
#include "game/planet/KolorystykaPlanet.h"
#include "game/planet/SO_SetPlanety.h"
#include "game/sky/planet/PlanetBackgroundCity.h"
#include "tests/support/Play.h"

// Every authored file is read once; whatever the engine has to say about one is a mistake in it.

namespace {

// Cuts off the folder, its slash and the ending: "data/Planets/All.json" in "data" gives
// "Planets/All". The path must have all three, since the length is worked out from them.
std::string NameOf(const std::string& path, const std::string& folder) {
    return path.substr(folder.size() + 1, path.size() - folder.size() - 1 - std::string(".json").size());
}

// Complaints that name no file of their own ("There is no picture "x"") get the line that mentions what they quote.
std::string Place(const std::string& complaint, const std::string& path) {
    if (complaint.find(".json:") != std::string::npos) return complaint;
    std::string text;
    Content::Read(path, text);
    // Without a quote, from is npos, from + 1 wraps to 0 and the second search finds nothing
    // either, so from < to fails below and the complaint gets the bare path.
    size_t from = complaint.find('"'), to = complaint.find('"', from + 1);
    // The quotes stay in the search text, so a short name isn't found inside a longer one.
    size_t at = from < to && to != std::string::npos ? text.find(complaint.substr(from, to - from + 1)) : std::string::npos;
    if (at == std::string::npos) return path + ": " + complaint;
    return path + ":" + std::to_string(std::count(text.begin(), text.begin() + static_cast<ptrdiff_t>(at), '\n') + 1) + ": " + complaint;
}

void Report(Play& play, const std::string& path) {
    for (const std::string& complaint : play.log) ADD_FAILURE() << "content/" << Place(complaint, path);
    // Emptied so that the next file isn't blamed for these.
    play.log.clear();
}

}

TEST(Content, DataFilesAreRight) {
    Play play;
    for (const std::string& path : Content::List("data", ".json")) {
        std::string text;
        Content::Read(path, text);
        // A parse error is caught for this file alone, and the loop goes on to the next.
        try {
            JsonText json = JsonText::Parse(text, path);
            const Type* type = Type::Find(json.Top()["type"].AsString());
            if (!type) ADD_FAILURE() << "content/" << path << ": there is no asset type \"" << json.Top()["type"].AsString() << "\"";
            else if (!Assets::Find(NameOf(path, "data"), *type)) ADD_FAILURE() << "content/" << path << ": it cannot be read";
        } catch (const JsonError& error) {
            ADD_FAILURE() << "content/" << error.what();
        }
        Report(play, path);
    }
}

TEST(Content, ClipsCallOperationsThatExist) {
    Play play;
    // Takes the asset and its clips separately, because the two kinds of asset below both keep
    // clips but are different types.
    auto check = [](const Asset& asset, const Map<std::string, Clip>& clips) {
        for (const auto& [name, clip] : clips) {
            for (const Cue& cue : clip.events) {
                // One component type with such an operation is enough; whether it sits on the
                // object that plays the clip isn't asked.
                bool known = std::ranges::any_of(Type::All(), [&](const Type* type) { return type->isComponent && type->FindOperation(cue.name); });
                EXPECT_TRUE(known) << "content/data/" << asset.name << ".json: the clip " << name << " calls " << cue.name << ", which no component has";
            }
        }
    };
    for (const Ref<ClipLibrary>& library : Assets::FindAll<ClipLibrary>("")) check(*library, library->clips);
    for (const Ref<AnimatorController>& controller : Assets::FindAll<AnimatorController>("")) check(*controller, controller->clips);
}

// A task that stands in no tree is one that no player ever meets.
TEST(Content, EveryTaskStandsInATree) {
    Play play;
    std::string trees;
    for (const std::string& path : Content::List("data", ".json")) {
        std::string text;
        Content::Read(path, text);
        // Plain text is gathered, so a task counts as placed when its quoted name occurs anywhere
        // in these files.
        if (text.find("TreeAsset") != std::string::npos) trees += text;
    }
    const Type* task = Type::Find("TreeTask");
    // A type that another one derives from needs no place of its own; CrewTask is excused by name,
    // whether or not something derives from it.
    auto isBase = [](const Type* type) { return type->name == "CrewTask" || std::ranges::any_of(Type::All(), [type](const Type* other) { return other->base == type; }); };
    for (const Type* type : Type::All()) {
        if (!type->Is(*task) || isBase(type) || type->name.starts_with("Tree")) continue;   // those are the engine's own
        EXPECT_NE(trees.find('"' + std::string(type->name) + '"'), std::string::npos) << type->name << " stands in no tree of content/data";
    }
}

TEST(Content, TemplatesAreRight) {
    Play play;
    for (const std::string& path : Content::List("templates", ".json")) {
        // The result is dropped, since the complaints in the log are what counts.
        Templates::Find(NameOf(path, "templates"));
        Report(play, path);
    }
}

TEST(Content, ScenesLoadWithoutAComplaint) {
    for (const std::string& path : Content::List("scenes", ".json")) {
        // A new Play for each scene starts in it, and the short run lets the first frames speak up
        // too.
        Play play(NameOf(path, "scenes"));
        play.Run(0.1f);
        Report(play, path);
    }
}

TEST(Content, LayersBearTheNumbersThatCodeKnows) {
    Play play;
    const std::pair<int, const char*> layers[] = {
        {OnLayer::Default, "Default"}, {FlameLayer, "Fire"}, {OnLayer::Drawing, "Drawing"}, {OnLayer::Interface, "UI"}, {OnLayer::Rooms, "Rooms"}, {OnLayer::BackWalls, "8_wall_Tlo"},
        {OnLayer::Enemies, "EnemyColliders"}, {OnLayer::Hero, "Hero"}, {OnLayer::TowLine, "TowLine"}, {OnLayer::SightTarget, "SightTarget"}, {OnLayer::Loot, "13-Loot"},
        {OnLayer::PirateCore, "PirateCore"}, {OnLayer::Metal, "Metal"}, {OnLayer::Platforms, "19_WallPlatform"}, {OnLayer::ShipDoors, "ShipDoors"},
        {OnLayer::Earth, "22-Ziemia"}, {OnLayer::ShipWalls, "ShipWalls"}, {OnLayer::EnemyBarrier, "27__Szyba_InvisibleWallForEnemy"}};
    // The constants are compiled in while the names are looked up, so renumbering a layer on one
    // side shows here.
    for (const auto& [number, name] : layers) EXPECT_EQ(Layers::Find(name), number) << name;
    const auto& figure = Assets::Find<AnimatorController>("Animators/Captain")->layers;
    // Joining the names checks three positions at once: Gun, Miny and Work must stand where the
    // constants point, and at throws if a position is missing.
    EXPECT_EQ(figure.at(FigureLayer::Gun).name + figure.at(FigureLayer::Face).name + figure.at(FigureLayer::Work).name, "GunMinyWork");
}

TEST(Content, PerksHaveTheirWords) {
    Play play;
    for (const Ref<Perk>& perk : Assets::FindAll<Perk>("Perks/")) {
        for (const std::string& term : {perk->GetTytulNameForTransl(), perk->GetOpisNameForTransl()}) {
            EXPECT_TRUE(Language::Has(term)) << "content/data/" << perk->name << ".json: content/terms/perks.json lacks \"" << term << '"';
        }
    }
}

// What the engine can't see: a plan of a pirate ship that can't be built, a trap that isn't one.
TEST(Content, PirateShipsCanBeBuilt) {
    Play play;
    for (const Ref<RoomListContener>& plan : Assets::FindAll<RoomListContener>("Pirates/")) {
        const std::string file = "content/data/" + plan->name + ".json: ";
        EXPECT_FALSE(plan->ZbioryPokoi.empty()) << file << "it has no sets of rooms";
        for (const RoomList& set : plan->ZbioryPokoi) {
            EXPECT_FALSE(set.Rooms.empty()) << file << "a set has no rooms";
            for (const Ref<Object>& room : set.Rooms) {
                Ref<Room> shape = room ? room->Get<Room>() : nullptr;
                // Ends the whole test, unlike the checks around it, because the lines below use
                // room and shape.
                ASSERT_TRUE(shape) << file << "something is no room";
                EXPECT_FALSE(shape->ConnectionPoints.empty()) << file << room->name << " has no connection points";
                Ref<CoBedzieWRoomie> purpose = room->Get<CoBedzieWRoomie>();
                // A set of kind None takes any room; another kind needs a CoBedzieWRoomie on the
                // room that has something for it.
                EXPECT_TRUE(set.RodzajPokoju == CoBedzieWRoomie::Rodzaj::None || (purpose && purpose->Has(set.RodzajPokoju))) << file << room->name << " has nothing for its purpose";
                for (const Ref<LaserPulapka>& trap : room->GetAllBelow<LaserPulapka>(true)) EXPECT_TRUE(trap->LaserReferecnyjny && trap->Room) << file << room->name << ": a trap has no beam";
                for (const Ref<GunPulapka>& trap : room->GetAllBelow<GunPulapka>(true)) EXPECT_TRUE(trap->GunReferecnyjny && trap->Room) << file << room->name << ": a trap has no beam";
            }
        }
    }
}

// A planet without colours or ground is none, and a plant without its template never grows.
TEST(Content, PlanetsCanBeMade) {
    Play play;
    for (const Ref<SO_SetPlanety>& preset : Assets::FindAll<SO_SetPlanety>("Planets/")) {
        const std::string file = "content/data/" + preset->name + ".json: ";
        // One fixed scheme or a list to choose from will do; having neither fails.
        EXPECT_TRUE(preset->KolorystykaPlanet || !preset->JakieMogaBycKolorystkiPlanety.empty()) << file << "it has no colours";
        EXPECT_TRUE(preset->SO_TilesNoiseZiemi && preset->SO_TilesNoiseKamienie && preset->So_TileDrugiePlan) << file << "earth, rock or background is missing";
        // Both lists hold ComposePref, so pointers to them let one loop check the two.
        for (const auto* things : {&preset->Rosliny, &preset->ObiektyWPlanecie}) {
            EXPECT_FALSE(things->empty()) << file << "nothing grows on it, or nothing lies in it";
            for (const SO_SetPlanety::ComposePref& thing : *things) EXPECT_TRUE(thing.Prefab) << file << "a plant or a thing has no template";
        }
    }
}

TEST(Content, PlacesHaveAnIconOnTheMap) {
    Play play;
    const auto places = Assets::Find<Bibl_SetPlanet>("Planets/All");
    // A copy, so that the places added below don't end up in the asset.
    std::vector<Ref<SO_SetPlanety>> presets = places->ZestawPlanet;
    presets.insert(presets.end(), places->ZestawPlanetNiezamieszkanych.begin(), places->ZestawPlanetNiezamieszkanych.end());
    presets.insert(presets.end(), {places->SetPierwszegoObszaru, places->SetPlanetyZBosem, places->SetPlanetyZMechami});
    // A preset may be null here; the message then names Planets/All, the list it came from, as
    // there is no name of its own to show.
    for (const Ref<SO_SetPlanety>& preset : presets) EXPECT_TRUE(preset && preset->IkonkaNaMapie) << (preset ? "content/data/" + preset->name : "content/data/Planets/All") << ".json: no icon";
}

// A patch of sky without a colour of its own, or a far house that hangs in the air.
TEST(Content, SkiesCanBeMade) {
    Play play;
    for (const Ref<KolorystykaPlanet>& scheme : Assets::FindAll<KolorystykaPlanet>("Planets/")) {
        // Spare colours do no harm: three gradients pass with three or four colours and fail with
        // two.
        EXPECT_GE(scheme->KoloryPlackowWtle.size(), scheme->KoloryGradientowWTle.size()) << "content/data/" << scheme->name << ".json: it has fewer colours than gradients";
    }
    for (const Ref<PlanetBackgroundCityPreset>& city : Assets::FindAll<PlanetBackgroundCityPreset>("Planets/")) {
        for (const PlanetBackgroundBuilding& house : city->Buildings) {
            // The left edge must lie strictly left of the right one, so a footing of no width
            // fails too.
            EXPECT_TRUE(house.Sprite && house.BaseLeft < house.BaseRight) << "content/data/" << city->name << ".json: a building has no picture or no footing";
        }
    }
}
