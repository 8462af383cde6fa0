#pragma once

#include <string>

struct PlayerData;

// A revive paid with an advertisement isn't lost when the program is killed meanwhile: the saved game remembers it, and
// a confirmed one counts when the unfinished run is resumed.
class ReviveAdRecovery {
public:
    static inline bool ResumeRequested = false;   // the run now resumed was paid for

    static std::string Begin(PlayerData* data);   // a token for Confirm; empty: nothing could be saved, show no ad
    static bool Confirm(PlayerData* data, const std::string& token);   // false: it belongs to something else
    static bool HasConfirmed(const PlayerData* data);
    static void Clear(const std::string& token = "");   // empty: whatever there is
    static void InspectStartup();                 // drops one that was never confirmed
};
