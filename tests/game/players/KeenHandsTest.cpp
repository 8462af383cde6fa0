#include <gtest/gtest.h>

#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <memory>
#include <string>
#include <string_view>
#include <utility>

#include "engine/data/Files.h"
#include "engine/object/Record.h"
#include "engine/render/Camera.h"
#include "engine/ui/Label.h"
#include "engine/window/Screen.h"
#include "game/controls/ControlSystemManager.h"
#include "game/hints/MagaerKomunikatow.h"
#include "game/hints/PointerManager.h"
#include "game/interaction/InteractionController.h"
#include "game/interface/texts/TextSize.h"
#include "game/items/store/MyResources.h"
#include "game/save/DataCr.h"
#include "game/ship/stores/StatekPaliwo.h"
#include "tests/game/players/Gear.h"
#include "tests/game/players/KeenHands.h"
#include "tests/game/players/PlayDiary.h"
#include "tests/game/players/SoundDiary.h"
#include "tests/support/Growth.h"
#include "tests/support/Way.h"

// A game that stands in a later zone, with the purse of somebody who got there.
static void BeginInZone(int zone, bool equipped) {
    ReachZone(zone);
    constexpr int CoinsAZone = 70;
    if (!equipped) MojeZasoby::instance->myResources->SetItems(Zasoby::Coins, CoinsAZone * zone);
}

// His game as he first sets out in each later zone: what LandingsTest begins with.
static void KeepLaterGame(const std::filesystem::path& folder, int& kept) {
    const Ref<DataCr>& store = DataCr::instance;
    if (!UI_Space::instance || !StatekPaliwo::instance || !StatekPaliwo::instance->CzyZatankowany() || store->InstDataKlas->Level <= kept) return;
    kept = store->InstDataKlas->Level;
    store->SaveZmienne(true);
    const Shared<PlayerData> game = FromJson<PlayerData>(ToJson(*store->InstDataKlas));   // without its long lists, which decide no fight
    game->Achievements = nullptr;
    game->Leaderboards = nullptr;
    Files::Write(std::filesystem::absolute(folder / ("zone-" + std::to_string(kept) + ".json")), ToJson(*game));
}

// What he is asked for just now: words, arrow, and a view that has left him.
static std::string Orders() {
    const Ref<MagaerKomunikatow>& banner = MagaerKomunikatow::instance;
    std::string orders = banner && banner->Shown() ? "reads \"" + banner->TextSizeSkr->Text->Text() + '"' : "reads nothing";
    const Ref<PointerManager>& pointers = PointerManager::instance;
    if (!pointers) return orders;
    for (const auto& [target, pointer] : pointers->pointers) {
        if (target && pointer.Template == pointers->RegularArrow) orders += ", arrow to " + target->name;
    }
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    const Ref<Camera> view = MyFunction::Shared()->WorldCamera();
    if (!captain || !captain->Active() || !view) return orders;
    const Vector2 seen = view->WorldToScreen(captain->Position()).XY();
    const bool inSight = seen.x >= 0 && seen.y >= 0 && seen.x <= static_cast<float>(Screen::width) && seen.y <= static_cast<float>(Screen::height);
    return inSight ? orders : orders + ", out of sight";
}

// A game from the title to a planet and on, without help. KEEN_MINUTES plays longer, KEEN_SEED otherwise, KEEN_LATER from that
// zone on, KEEN_DEVICE names another device, KEEN_CLUMSY makes him one who falls often, KEEN_DIARY a file for what happened (tools/players does all of that), KEEN_STEPS tells each of his wishes and bills, and what he is asked for,
// KEEN_PICTURES takes one every so many seconds, KEEN_SOUND names a folder for what was heard, KEEN_GAMES one for his game in each zone from the sixth on.
static void GetOn(const std::string& device, int minutes) {
    const int seed = Setting("KEEN_SEED", 1);
    const auto [with, screen] = HardwareCalled(device);
    int zone = Setting("KEEN_LATER", 0);
    Play play(zone ? "" : "Loading", screen);
    const bool equipped = TakeLaterGame(zone);
    if (zone) StartLaterGame();
    KeenHands hands(static_cast<unsigned>(seed), with, Setting("KEEN_CLUMSY", 0) != 0);
    PlayDiary diary;
    std::unique_ptr<SoundDiary> sounds;
    if (const char* folder = std::getenv("KEEN_SOUND")) sounds = std::make_unique<SoundDiary>(folder);
    std::string last, orders;
    int kept = 5;   // zone
    const int pause = 60 * Setting("KEEN_PICTURES", 0);   // frames
    for (int frame = 0; frame < minutes * 3600; ++frame) {
        const Ref<ControlSystemManager>& controls = ControlSystemManager::Instance;
        if (device == "drag" && controls && controls->ActiveControlType != ControlType::ScreenRelativeDrag) controls->SwitchSterowanie(ControlType::ScreenRelativeDrag);
        hands.Move();
        play.Frame();
        if (zone > 1 && MyShip_Manager::instance) BeginInZone(std::exchange(zone, 0), equipped);
        TellGrowth(frame);
        const size_t stuck = diary.stuck.size(), bills = diary.bills.size();
        diary.Watch(hands);
        if (const char* folder = std::getenv("KEEN_GAMES")) KeepLaterGame(folder, kept);
        if (std::getenv("KEEN_STEPS") && diary.bills.size() > bills) fprintf(stderr, "%7.1f pays %.0f of %.0f coins\n", frame / 60.0, diary.bills.back()["coins"], diary.bills.back()["of"]);
        if (sounds) sounds->Watch();
        if (diary.stuck.size() > stuck) play.Picture("stuck-" + device + "-" + std::to_string(seed) + "-" + std::to_string(stuck));
        if (pause > 0 && frame % pause == pause - 1) play.Picture("keen-" + device + "-" + std::to_string(1000 + frame / pause));
        if (std::getenv("KEEN_STEPS") && Orders() != orders) fprintf(stderr, "%7.1f %s\n", frame / 60.0, (orders = Orders()).c_str());
        const Ref<InteractionController>& prompts = InteractionController::instance;
        const std::string focus = prompts && prompts->WybranyObiekt ? ", focus on " + prompts->WybranyObiekt->name : "";
        if (!std::getenv("KEEN_STEPS") || hands.Wish() + focus == last) continue;
        last = hands.Wish() + focus;
        const Ref<Object>& captain = MyFunction::Shared()->Player;
        fprintf(stderr, "%7.1f %s at %.0f, %.0f\n", frame / 60.0, last.c_str(), captain ? captain->Position().x : 0, captain ? captain->Position().y : 0);
    }
    if (const char* file = std::getenv("KEEN_DIARY")) {
        if (std::FILE* out = std::fopen(file, "a")) {
            std::fprintf(out, "%s\n", diary.Line(seed).c_str());
            std::fclose(out);
        }
    }
    for (const std::string& line : play.log) ADD_FAILURE() << line;
    EXPECT_TRUE(diary.stuck.empty()) << diary.stuck.front();
    EXPECT_TRUE(diary.first.contains("planets"));
}

TEST(Players, GetOnWithoutHelp) { GetOn(ChosenDevice(), Setting("KEEN_MINUTES", 5)); }

TEST(PlayersOnAPhone, GetOnWithoutHelp) { GetOn("upright", 4); }
