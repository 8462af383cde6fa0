#pragma once

#include <cstdint>
#include <cstring>
#include <stdexcept>
#include <string>
#include <string_view>

// Packed data. What cannot be unpacked throws std::runtime_error.

std::string Gzip(std::string_view data);     // at the fastest level
std::string Gunzip(std::string_view data, size_t most = 256u << 20);   // refuses to grow beyond `most` bytes
std::string ToBase64(std::string_view data);
std::string FromBase64(std::string_view text);

// Numbers in a row, the lowest byte first. Strings of bytes stay as they are.
class BinaryWriter {
public:
    explicit BinaryWriter(size_t room = 0) { data.reserve(room); }   // bytes, so that it needn't grow

    void Byte(int value) { data += static_cast<char>(value); }
    void Int(int32_t value) {
        const uint32_t bits = static_cast<uint32_t>(value);
        const char bytes[] = {static_cast<char>(bits), static_cast<char>(bits >> 8), static_cast<char>(bits >> 16), static_cast<char>(bits >> 24)};
        data.append(bytes, sizeof bytes);
    }
    void Float(float value) {
        int32_t bits;
        std::memcpy(&bits, &value, sizeof bits);
        Int(bits);
    }
    std::string Take() { return std::move(data); }

private:
    std::string data;
};

class BinaryReader {
public:
    explicit BinaryReader(std::string_view data) : data(data) {}

    uint8_t Byte() {
        if (data.empty()) throw std::runtime_error("the data ends too early");
        auto value = static_cast<uint8_t>(data.front());
        data.remove_prefix(1);
        return value;
    }
    int32_t Int() {
        uint32_t value = 0;
        for (int shift = 0; shift < 32; shift += 8) value |= static_cast<uint32_t>(Byte()) << shift;
        return static_cast<int32_t>(value);
    }
    float Float() {
        int32_t bits = Int();
        float value;
        std::memcpy(&value, &bits, sizeof value);
        return value;
    }

private:
    std::string_view data;
};
