#pragma once

#include <functional>
#include <optional>
#include <string>

#include "engine/services/Answers.h"

// What the player agreed to about ads: a stand-in that needs no form and allows them. Errors are texts; none: it went well.
class Consent {
public:
    using Answer = std::function<void(std::optional<std::string> error)>;

    static inline StandIn standIn = StandIn::Works;   // Refuses: ads aren't allowed
    static inline bool privacyOptions = false;        // whether the player must be able to change it later

    static void Update(bool underAge, Answer answer);
    static void ShowFormIfRequired(Answer answer);
    static void ShowPrivacyOptions(Answer answer);

    static bool CanRequestAds() { return updated && standIn != StandIn::Refuses; }
    static bool PrivacyOptionsRequired() { return privacyOptions; }
    static const char* StatusName() { return !updated ? "Unknown" : standIn == StandIn::Refuses ? "Required" : "NotRequired"; }
    static const char* PrivacyOptionsName() { return privacyOptions ? "Required" : "NotRequired"; }
    static void Clear();

private:
    static void Reply(Answer answer);
    static inline bool updated = false;
};
