#pragma once

#include <functional>
#include <map>
#include <set>
#include <string>

#include "game/save/records/AchievementState.h"

class AchievementTracker;

// Brings progress to the games service: each achievement again until the service has confirmed what there is.
class AchievementSynchronizer {
public:
    // `mapping`: the service's name of an achievement; blank for one that it doesn't know.
    explicit AchievementSynchronizer(std::function<std::string(AchievementId)> mapping) : mapping(std::move(mapping)) {}

    bool Flush(const AchievementTracker& tracker);   // true while something waits for its confirmation
    void ResetSession();                             // another account: all of it is sent again
    void ExpirePending();                            // requests without an answer are sent again
    std::string Status(AchievementId id) const;      // in words, for whoever looks for a fault

private:
    std::function<std::string(AchievementId)> mapping;
    std::map<AchievementId, int> acknowledged, pending;   // steps
    std::set<AchievementId> warned;
    std::string account;
    std::shared_ptr<int> generation = std::make_shared<int>(0);   // answers to requests of an older one are ignored
};
