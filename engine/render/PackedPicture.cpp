/*
 * Reads a picture file made of two 32-bit sides and a single zstd block of pixels; ReadSize stops
 * after the header, while Read goes on to unpack the block into the pixels.
 */
#include "engine/render/PackedPicture.h"

#include <zstd.h>

#include <cstdint>
#include <cstring>
#include <fstream>

namespace {

constexpr size_t Header = 8;   // width and height, little-endian

bool ReadHeader(std::istream& file, int& width, int& height) {
    constexpr uint32_t LongestSide = 1 << 14;
    char bytes[Header];
    uint32_t size[2];
    if (!file.read(bytes, Header)) return false;
    std::memcpy(size, bytes, Header);
    width = static_cast<int>(size[0]);
    height = static_cast<int>(size[1]);
    // Sides above 16384 are refused, so a damaged header cannot lead Read to ask for pixels
    // without bound.
    return size[0] <= LongestSide && size[1] <= LongestSide;
}

}

bool PackedPicture::ReadSize(const std::string& path, int& width, int& height) {
    std::ifstream file(path, std::ios::binary);
    return ReadHeader(file, width, height);
}

bool PackedPicture::Read(const std::string& path) {
    std::ifstream file(path, std::ios::binary | std::ios::ate);
    if (!file) return false;
    const auto length = static_cast<size_t>(file.tellg());
    file.seekg(0);
    if (!ReadHeader(file, width, height)) return false;
    std::string bytes(length - Header, '\0');
    if (!file.read(bytes.data(), static_cast<std::streamsize>(bytes.size()))) return false;
    pixels.resize(static_cast<size_t>(width) * static_cast<size_t>(height));
    size_t expected = pixels.size() * sizeof(Color32);
    // Fails for a block of another size and for damage alike, since zstd returns its errors as
    // huge numbers.
    return ZSTD_decompress(pixels.data(), expected, bytes.data(), bytes.size()) == expected;
}
