/*
 * Cuts the sample scene out of docs/game.md, puts it as Meadow.json into a content folder that
 * otherwise consists of links to the game's own, and plays it. The captain must appear there and
 * stay within the view and the bounds while he is steered each way. Content::SetRoot decides which
 * folder is read, so it is set before Play starts and set back afterwards.
 */
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <sstream>

#include "engine/data/Content.h"
#include "engine/render/Camera.h"
#include "tests/support/Way.h"

// The place that docs/game.md makes, word for word.
class Meadow : public Generowanie_Miejsca {
public:
    void StartGenerowanieMiejsca(int, int) override {
        PlayerSpamPoz = CameraStartPozystion = object->Position() + Vector3(0, 2, 0);
        GameMenager::instance->SpamPlayer(GameMenager::instance->WybraneSterowanie);
    }
};
DESCRIBE(Meadow)

static std::string SceneOnThePage() {
    std::stringstream page;
    page << std::ifstream("docs/game.md").rdbuf();
    const std::string text = page.str(), opening = "```json\n";
    // Finds the heading first, so that an earlier json block on the page isn't taken. Adding the
    // length of the opening puts from on the first character of the JSON.
    const size_t from = text.find(opening, text.find("**A new place**")) + opening.size();
    return text.substr(from, text.find("```", from) - from);
}

TEST(NewPlace, ShowsTheCaptainAndKeepsHimInside) {
    namespace fs = std::filesystem;
    const fs::path game = fs::path(Content::FullPath("scenes/GamePlay.json")).parent_path().parent_path().parent_path();
    const OwnFolder folder;   // the game's content with one more scene
    const fs::path own = folder.path;
    fs::create_directories(own / "content/scenes");
    fs::create_directory_symlink(game / "build", own / "build");
    for (const auto& part : fs::directory_iterator(game / "content")) {
        // scenes must be a real directory here: through a link to it Meadow.json would be written
        // into the game's own content.
        if (part.path().filename() != "scenes") fs::create_symlink(part.path(), own / "content" / part.path().filename());
    }
    for (const auto& scene : fs::directory_iterator(game / "content/scenes")) fs::create_symlink(scene.path(), own / "content/scenes" / scene.path().filename());
    std::ofstream(own / "content/scenes/Meadow.json") << SceneOnThePage();
    Content::SetRoot(own.string());
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    GameMenager::instance->MyShipScenLoader->UnloadUI([] { GameMenager::instance->WczytajSceneZ_Generowanie_Miejsca({}, "Meadow", 1, nullptr); });
    ASSERT_TRUE(play.RunUntil([&] { return play.IsOpen("Meadow") && Captain() && Captain()->Active(); }, 10));
    play.Run(1);
    for (Key way : {Key::A, Key::S, Key::D, Key::W}) {
        play.Hold(way);
        play.Run(5);
        play.Release(way);
        const Vector3 seen = Camera::Main()->WorldToViewport(Captain()->Position());
        EXPECT_TRUE(Rect(0, 0, 1, 1).Contains(seen.XY())) << seen.x << " " << seen.y;
        EXPECT_TRUE(Rect(-20, -5, 40, 17).Contains(Captain()->Position().XY()));
    }
    Content::SetRoot(game.string());
}
