/*
 * Builds the two progress dialogs, achievements and personal bests, from saved data. Both work
 * during a game and without one, because LastPlayed falls back from the live data to the active
 * slot and then to empty data. The rows of both come from the same template and go through the
 * same basic FillRow, which expects the template to have children with fixed names.
 */
#include "game/progress/ProgressScreens.h"

#include <algorithm>
#include <cctype>

#include "engine/language/Language.h"
#include "engine/object/Asset.h"
#include "engine/object/Object.h"
#include "engine/render/Sprite.h"
#include "engine/scene/ObjectFile.h"
#include "engine/text/TextPictures.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/dialogs/core/Dialogs.h"
#include "game/progress/AchievementTracker.h"
#include "game/save/cloud/MyGooglePlayServices.h"
#include "game/save/DataCr.h"
#include "game/save/records/LeaderboardState.h"
#include "game/save/SaveSlotService.h"

// The screens are hooked in while the program's statics are set up, so the services class can open
// them without knowing this one.
static const auto achievements = MyGooglePlayServices::ShowsAchievements.Add(ProgressScreens::ShowAchievements);
static const auto leaderboards = MyGooglePlayServices::ShowsLeaderboards.Add(ProgressScreens::ShowLeaderboards);

namespace {

// With a game running this is the live object itself, not a copy, so the screens must only read
// it. An unreadable slot gives new, empty data instead of an error.
Shared<PlayerData> LastPlayed() {
    if (DataCr::instance) return DataCr::instance->InstDataKlas;
    Shared<PlayerData> data;
    bool fromBackup;
    Text error;
    if (!SaveSlotService::TryReadSlotPlayerData(SaveSlotService::ActiveSlotIndex(), data, fromBackup, error)) data = New;
    data->SprawdzamCzyCosNowegoNieZostaloDodaneDoKlasy();
    return data;
}

Ref<Sprite> Icon(std::string name) {
    // Pictures are looked up by letters alone: "Long Trip 2" becomes "LongTrip". The cast is
    // needed because isalpha is undefined for negative char values.
    std::erase_if(name, [](char letter) { return !std::isalpha(static_cast<unsigned char>(letter)); });
    return TextPictures::Find(TextPictures::Default(), name);
}

// With how to win it below.
std::string Named(const std::string& term) { return Language::Find(term).value_or(term) + "\n<size=65%>" + Language::Text(term + "/How") + "</size>"; }

void FillRow(const Object& row, const Ref<Sprite>& icon, const std::string& name, const std::string& value) {
    row.FindChild("Icon")->Get<Picture>()->SetSprite(icon);
    row.FindChild("Name")->Get<Label>()->SetText(name);
    row.FindChild("Progress")->Get<Label>()->SetText(value);
}

void FillRow(const Object& row, const AchievementDefinition& one, bool unlocked, int progress) {
    bool counts = one.Incremental && !unlocked;
    // The counter is capped at the goal: 130 of 100 steps shows "100 / 100". Unlocked achievements
    // and those without steps show no number.
    FillRow(row, Icon(one.Name), Named(one.Name), counts ? std::to_string(std::min(progress, one.Steps)) + " / " + std::to_string(one.Steps) : "");
    row.FindChild("Done")->SetActive(unlocked);
    if (unlocked) row.FindChild("Name")->Get<Label>()->SetColor({1, 0.82f, 0.24f, 1});
    else row.FindChild("Icon")->Get<Picture>()->SetAlpha(0.6f);
}

}

void ProgressScreens::ShowAchievements() {
    Shared<PlayerData> data = LastPlayed();
    // The tracker serves only for reading here, so the list of required rooms can stay empty. A
    // saved game without achievements is shown with a new state.
    AchievementTracker tracker(data->Achievements ? data->Achievements : New, {});
    const std::vector<AchievementDefinition>& all = AchievementCatalog::All();
    // Holds its own share of the state, so it stays usable inside the dialog's function after this
    // method has returned.
    auto unlocked = [state = tracker.State](const AchievementDefinition& one) { return state->Unlocked->Contains(one.Id); };
    auto done = std::count_if(all.begin(), all.end(), unlocked);
    DialogBuilder dialog = Dialogs::Create("achievements");
    dialog.Title(Language::Text("Achievements") + "  " + std::to_string(done) + " / " + std::to_string(all.size()));
    const float rowHeight = 90;   // with the gap below it
    // The height is given for the whole list, 2700 for 30 entries. The tracker is a local and goes
    // in as a copy, while the list belongs to the catalogue.
    dialog.Prefab(Templates::Find("Title/Achievements"), static_cast<float>(all.size()) * rowHeight, [tracker, unlocked, &all](Ref<Object> list) {
        // Those that are done first.
        for (bool first : {true, false}) {
            // Two passes over the catalogue keep its order within each group; in each pass `first`
            // is also the unlocked state of the rows made.
            for (const AchievementDefinition& one : all) {
                if (unlocked(one) == first) FillRow(*Copy(Templates::Find("Title/Achievement"), list), one, first, tracker.Progress(one.Id));
            }
        }
    });
    dialog.Button("ok", Language::Text("OK")).DefaultButton("ok").Show();
}

void ProgressScreens::ShowLeaderboards() {
    Shared<PlayerData> data = LastPlayed();
    const LeaderboardState& bests = *data->Leaderboards;
    DialogBuilder dialog = Dialogs::Create("bests");
    dialog.Title(Language::Text("Your bests"));
    // The row function copies the two pointers, not the texts, so term and icon must be literals
    // or live as long as the dialog.
    auto add = [&](const char* term, const char* icon, int value) {
        dialog.Prefab(Templates::Find("Title/Achievement"), 112, [=](Ref<Object> row) {
            FillRow(*row, Assets::Find<Sprite>(icon), Language::Text(term), std::to_string(value));
            // The row template is the one for achievements; a best has no finished state, so its
            // mark is hidden.
            row->FindChild("Done")->SetActive(false);
        });
    };
    add("Deepest zone", "icons/map", bests.DeepestJourney);
    add("Most enemies beaten on one trip", "icons/skull", bests.BestBeastwatchKills);
    dialog.Button("ok", Language::Text("OK")).DefaultButton("ok").Show();
}
