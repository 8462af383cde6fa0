#pragma once

#include <string>

// Plays every scene named in tests/tour.txt off screen and leaves its picture in the folder. The program's exit code: 0
// when all went without an error line.
int PlayTour(const std::string& folder);
