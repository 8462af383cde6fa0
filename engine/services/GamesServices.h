#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/data/DateTime.h"
#include "engine/services/Answers.h"

enum class ServiceStatus : uint8_t { Success, NotSignedIn, Failed };
std::string_view NameOf(ServiceStatus status);

struct Snapshot {
    std::string name, description;
    DateTime saved;   // UTC
};

// The player's account with its saved games, achievements and scores: a stand-in on this device. Saved games lie in the
// folder "cloud" beside the local ones. Every request gets one answer, in a later frame.
class GamesServices {
public:
    static inline StandIn standIn = StandIn::Works;   // Refuses: nobody is signed in

    static void SignIn(bool mayAsk, std::function<void(ServiceStatus)> answer);   // mayAsk: with a screen of its own
    static void SignOut() { signedIn = false; }
    static bool SignedIn();
    static std::string AccountId();   // the same one every time; empty while signed out

    // An unknown name opens empty. Of two copies the one saved last counts.
    static void OpenSnapshot(const std::string& name, std::function<void(ServiceStatus, std::optional<Snapshot>)> answer);
    static void ReadSnapshot(const Snapshot& snapshot, std::function<void(ServiceStatus, std::string bytes)> answer);
    static void CommitSnapshot(const Snapshot& snapshot, std::string bytes, std::function<void(ServiceStatus)> answer);
    static void ListSnapshots(std::function<void(ServiceStatus, std::vector<Snapshot>)> answer);
    static void DeleteSnapshot(const Snapshot& snapshot);   // an unknown one is gone already

    static void Unlock(const std::string& achievement, std::function<void(bool)> answer);
    static void SetStepsAtLeast(const std::string& achievement, int steps, std::function<void(bool)> answer);
    static void SubmitScore(const std::string& board, int64_t score, std::function<void(bool)> answer);
    static void LoadRank(const std::string& board, std::function<void(std::optional<int64_t>)> answer);   // the player's place
    static void ShowAchievements();
    static void ShowLeaderboards();

private:
    static ServiceStatus Status();
    static inline bool signedIn = false;
};
