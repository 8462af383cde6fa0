/*
 * Makes 16-byte identifiers, from the system's random source or, when the game has a seed, from a
 * mix of seed, clock and a running count, so that equal runs give equal ones.
 */
#include "engine/data/Guid.h"

#include <cstring>
#include <random>

#include "engine/Engine.h"
#include "engine/time/Time.h"

std::array<uint8_t, 16> Guid::NewBytes() {
    static uint64_t made = 0;
    std::array<uint8_t, 16> bytes;
    if (uint32_t seed = Engine::GivenOptions().seed) {
        auto now = static_cast<uint64_t>(Time::UtcMicroseconds());
        // A set clock may stand still between two calls; the running count still makes their
        // inputs differ.
        std::seed_seq all{static_cast<uint32_t>(++made), seed, static_cast<uint32_t>(now), static_cast<uint32_t>(now >> 32)};
        std::array<uint32_t, 4> words;
        all.generate(words.begin(), words.end());
        std::memcpy(bytes.data(), words.data(), bytes.size());
    } else {
        std::random_device device;
        for (uint8_t& byte : bytes) byte = static_cast<uint8_t>(device());
    }
    // The marks of a random identifier.
    bytes[7] = static_cast<uint8_t>((bytes[7] & 0x0f) | 0x40);
    bytes[8] = static_cast<uint8_t>((bytes[8] & 0x3f) | 0x80);
    return bytes;
}

std::string Guid::New() {
    std::string text;
    for (uint8_t byte : NewBytes()) {
        constexpr char Digits[] = "0123456789abcdef";
        text += Digits[byte >> 4];
        text += Digits[byte & 15];
    }
    return text;
}
