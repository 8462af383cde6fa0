#include "game/progress/ProgressScreens.h"

#include <algorithm>
#include <cctype>

#include "engine/language/Language.h"
#include "engine/object/Object.h"
#include "engine/scene/ObjectFile.h"
#include "engine/text/TextPictures.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/dialogs/core/Dialogs.h"
#include "game/progress/AchievementTracker.h"
#include "game/progress/LeaderboardState.h"
#include "game/save/DataCr.h"
#include "game/save/SaveSlotService.h"

namespace {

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
    std::erase_if(name, [](char letter) { return !std::isalpha(static_cast<unsigned char>(letter)); });
    return TextPictures::Find(TextPictures::Default(), name);
}

std::string Named(const std::string& term) { return Language::Find(term).value_or(term); }

void FillRow(const Object& row, const AchievementDefinition& one, bool unlocked, int progress) {
    Ref<Picture> icon = row.FindChild("Icon")->Get<Picture>();
    icon->SetSprite(Icon(one.Name));
    Ref<Label> name = row.FindChild("Name")->Get<Label>();
    name->SetText(Named(one.Name));
    row.FindChild("Done")->SetActive(unlocked);
    if (unlocked) return name->SetColor({1, 0.82f, 0.24f, 1});
    icon->SetAlpha(0.6f);
    if (one.Incremental) row.FindChild("Progress")->Get<Label>()->SetText(std::to_string(std::min(progress, one.Steps)) + " / " + std::to_string(one.Steps));
}

}

void ProgressScreens::ShowAchievements() {
    Shared<PlayerData> data = LastPlayed();
    AchievementTracker tracker(data->Achievements ? data->Achievements : New, {});
    const std::vector<AchievementDefinition>& all = AchievementCatalog::All();
    auto unlocked = [state = tracker.State](const AchievementDefinition& one) { return state->Unlocked->Contains(one.Id); };
    auto done = std::count_if(all.begin(), all.end(), unlocked);
    DialogBuilder dialog = Dialogs::Create("achievements");
    dialog.Title(Language::Text("Achievements") + "  " + std::to_string(done) + " / " + std::to_string(all.size()));
    const float rowHeight = 90;   // with the gap below it
    dialog.Prefab(Templates::Find("Title/Achievements"), static_cast<float>(all.size()) * rowHeight, [tracker, unlocked, &all](Ref<Object> list) {
        // Those that are done first.
        for (bool first : {true, false}) {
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
    Dialogs::Message(Language::Text("Your bests"),
                     Language::Text("Deepest zone") + ":  <color=#FFD23E>" + std::to_string(bests.DeepestJourney) + "</color>\n" +
                         Language::Text("Most enemies beaten on one trip") + ":  <color=#FFD23E>" + std::to_string(bests.BestBeastwatchKills) + "</color>",
                     Language::Text("OK"));
}
