#pragma once

#include <array>
#include <cstdint>
#include <string>

// Identifiers that are never given twice. With a seeded game and a set clock they repeat from run to run.
namespace Guid {

std::array<uint8_t, 16> NewBytes();
std::string New();   // 32 lower-case hexadecimal digits

}
