#pragma once

// Occasions on which others have the captain say something.
enum class PlayerVoiceType : int { GoToTheShip = 0, OnLevelBegin = 1, Bravo = 2 };
