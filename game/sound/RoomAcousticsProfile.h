#pragma once

// How a room answers to sounds. Automatic: by its size.
enum class RoomAcousticsProfile : int { Automatic, Dry, SmallRoom, LargeRoom, Hangar };

// Where a sound belongs. Auto: found out from where it plays.
enum class RoomAcousticsSoundType : int { Auto, Interior, Exterior, Interface };
