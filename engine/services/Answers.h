#pragma once

#include <cstdint>
#include <functional>

// How a local stand-in of an outside service behaves. Tests switch it.
enum class StandIn : uint8_t { Works, Refuses, Fails, Silent /* never answers */ };

// What outside services have to say reaches the game here: on the main thread, at the start of a later frame, never
// inside the call that asked.
class Answers {
public:
    static void Later(std::function<void()> call, float realSeconds = 0);   // from any thread
    static void Deliver();   // the engine's side
    static void Clear();
};
