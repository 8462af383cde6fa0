#pragma once

// A side of a room. Saved as its number.
enum class ConnectionDirection { Up, Down, Left, Right };
