#pragma once

#include <cstddef>
#include <string>

// The moments of play that a picture of the tour may name: "-fight", "-fire", "-home" and others.
namespace TourTurns {

inline size_t land = 0;   // the number of this picture's land: others live on each

void Play(int seconds);
bool Take(const std::string& word);   // false: there is none of that name

}
