#include "engine/render/PackedPicture.h"

#include <zstd.h>

#include <cstdint>
#include <cstring>
#include <fstream>

bool PackedPicture::Read(const std::string& path) {
    constexpr size_t Header = 8;               // width and height, little-endian
    constexpr uint32_t LongestSide = 1 << 14;
    std::ifstream file(path, std::ios::binary | std::ios::ate);
    if (!file) return false;
    std::string bytes(static_cast<size_t>(file.tellg()), '\0');
    file.seekg(0);
    file.read(bytes.data(), static_cast<std::streamsize>(bytes.size()));
    if (!file || bytes.size() < Header) return false;
    uint32_t size[2];
    std::memcpy(size, bytes.data(), Header);
    if (size[0] > LongestSide || size[1] > LongestSide) return false;
    width = static_cast<int>(size[0]);
    height = static_cast<int>(size[1]);
    pixels.resize(size_t{size[0]} * size[1]);
    size_t expected = pixels.size() * sizeof(Color32);
    return ZSTD_decompress(pixels.data(), expected, bytes.data() + Header, bytes.size() - Header) == expected;
}
