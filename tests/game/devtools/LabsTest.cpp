/*
 * Checks from two sides that the developer scenes stay apart from the game: a text search through
 * scene and template files for lab parts and ways into labs, then short runs of three labs whose
 * data folder has to end up empty. The search works on raw JSON text, so it depends on how the
 * files quote and space their entries.
 */
#include <gtest/gtest.h>

#include <filesystem>

#include "engine/data/Content.h"
#include "engine/data/Files.h"
#include "engine/data/Preferences.h"
#include "tests/support/Way.h"

// Players never meet a lab: no other scene or template carries its parts, and none leads there.
TEST(Labs, LieBesideTheGame) {
    const std::vector<std::string> labs{"Cable", "Cheats", "Glass", "Inside360", "MechFlip", "Mechs", "Outside360", "SupportTilt", "TestowanieMiejsc", "TimeLoop", "Walkers"};
    const std::vector<std::string> parts{"PlaceDebuggerController", "UI_Setings", "TrailerCameraProjection", "GroundWalker2D", "SurfaceWalker3602D", "WalkerRuntimeCheck",
                                         "CreaturePlanetTestScene", "CreatureGunnerPlanetTest", "MechCablePreview", "BCBreakOnClickExample", "Services/PlaceLab", "Walkers/Stage"};
    Play play;
    std::vector<std::string> files = Content::List("scenes", ".json");
    for (const std::string& path : Content::List("templates", ".json")) files.push_back(path);
    for (const std::string& path : files) {
        const std::string name = path.substr(path.rfind('/') + 1, path.rfind('.') - path.rfind('/') - 1);
        // The labs' own templates carry these parts by right, as do the lab scenes on the next
        // line.
        if (path.starts_with("templates/Walkers/") || path == "templates/Services/PlaceLab.json") continue;
        if (path.starts_with("scenes/") && std::ranges::find(labs, name) != labs.end()) continue;
        std::string text;
        Content::Read(path, text);
        // With both quotes the part must be a whole JSON string; as a piece of a longer one it
        // doesn't count.
        for (const std::string& part : parts) EXPECT_EQ(text.find('"' + part + '"'), std::string::npos) << path << " has " << part;
        for (const std::string& lab : labs) EXPECT_EQ(text.find("\"ScenName\": \"" + lab + '"'), std::string::npos) << path << " leads to " << lab;
    }
}

// Whatever is done in one, the player finds his games, their copies in the cloud and his settings as he left them.
TEST(Labs, LeaveThePlayersGamesAlone) {
    for (const char* lab : {"Cheats", "Mechs", "TestowanieMiejsc"}) {
        SCOPED_TRACE(lab);
        // Declared before the play, the folder is destroyed after it.
        const OwnFolder players;
        Engine::Options options;
        options.dataFolder = players.path;
        Play play(lab, options);
        play.Run(3);
        // A lab without a DataCr gets a game begun, since the saves below go through that
        // instance.
        if (!DataCr::instance) ASSERT_TRUE(BeginAboard(play));
        Preferences::SetInt("Lab", 1);
        Preferences::Flush();
        DataCr::instance->SaveZmienne(true);
        DataCr::instance->SendDataToCloud();
        play.Run(2);
        EXPECT_EQ(Files::List(players.path), std::vector<std::string>());
        EXPECT_FALSE(std::filesystem::exists(players.path + "/cloud"));
    }
}
