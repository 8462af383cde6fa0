#pragma once

// The side of a room on which a door lies. Saved as its number.
enum class ConnectionDirection { Up, Down, Left, Right };
