#pragma once

#include <functional>
#include <string>

// A term at the top of the screen for a few seconds, which the player reads only the first `most` times in a saved game.
// These are counted under the key, once he sees them: whoever has learnt it without being told saves `most` there himself.
// True: he reads it now, or next; false also while another one waits already. It goes, or never comes, once it no longer
// `holds` (which also brings it before others that don't depend on where he is), and while he looks at the whole ship, chooses
// a place for a room or leaves it. Without `holds` it tells of this moment: it comes within seconds or not at all. Aboard,
// whoever lets one pass reads it again only after another trip, unless `most` has no limit.
bool TellABeginner(const std::string& key, const std::string& term, int most, float seconds = 5, std::function<bool()> holds = {});

// The first time that it is asked for this key since he came home. Away from the ship always.
bool IsNewSinceHome(const std::string& key);

// The term that tells it for what he plays with: "X" for keyboard and mouse, "X/Gamepad", "X/Phone".
std::string ForControls(const std::string& term);
