#pragma once

#include "engine/language/Language.h"

// A label in the player's language when it is a term, else as it stands.
inline std::string TermOrText(const std::string& label) { return Language::Has(label) ? Language::Text(label) : label; }
