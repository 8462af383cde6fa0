#include "game/progress/ProgressScreens.h"

#include <algorithm>
#include <cctype>

#include "engine/language/Language.h"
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

// Its icon within a text.
std::string Picture(std::string name) {
    std::erase_if(name, [](char letter) { return !std::isalpha(static_cast<unsigned char>(letter)); });
    return "<sprite name=" + name + ">  ";
}

std::string Named(const std::string& term) { return Language::Find(term).value_or(term); }

}

void ProgressScreens::ShowAchievements() {
    Shared<PlayerData> data = LastPlayed();
    AchievementTracker tracker(data->Achievements ? data->Achievements : New, {});
    std::string list;
    int done = 0;
    // Those that are done first.
    for (bool unlocked : {true, false}) {
        for (const AchievementDefinition& one : AchievementCatalog::All()) {
            if (tracker.State->Unlocked->Contains(one.Id) != unlocked) continue;
            done += unlocked;
            list += Picture(one.Name) + (unlocked ? "<color=#FFD23E>" : "<color=#B9AEE0>") + Named(one.Name);
            if (!unlocked && one.Incremental) list += "   " + std::to_string(std::min(tracker.Progress(one.Id), one.Steps)) + " / " + std::to_string(one.Steps);
            list += "</color>\n";
        }
    }
    list.pop_back();
    Dialogs::Message(Language::Text("Achievements") + "  " + std::to_string(done) + " / " + std::to_string(AchievementCatalog::All().size()), list, Language::Text("OK"));
}

void ProgressScreens::ShowLeaderboards() {
    Shared<PlayerData> data = LastPlayed();
    const LeaderboardState& bests = *data->Leaderboards;
    Dialogs::Message(Language::Text("Your bests"),
                     Language::Text("Deepest zone") + ":  <color=#FFD23E>" + std::to_string(bests.DeepestJourney) + "</color>\n" +
                         Language::Text("Most enemies beaten on one trip") + ":  <color=#FFD23E>" + std::to_string(bests.BestBeastwatchKills) + "</color>",
                     Language::Text("OK"));
}
