/*
 * Packs bytes as gzip and as Base64 and unpacks both. Packing goes through libdeflate, which wants
 * the whole output buffer up front; unpacking goes through zlib, which can go on in pieces while
 * the text grows to a size not known beforehand. Failures are thrown as exceptions, so a
 * half-unpacked text is not returned.
 */
#include "engine/data/Encoding.h"

#include <libdeflate.h>
#include <zlib.h>

#include <algorithm>
#include <array>
#include <memory>
#include <new>
#include <stdexcept>

namespace {

constexpr int GzipFormat = 15 + 16;   // largest window, with the gzip header

constexpr char Letters[] = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";

}

// Saved games are packed within a frame: this takes less than half the time of zlib.
std::string Gzip(std::string_view data) {
    constexpr int Fastest = 1;
    std::unique_ptr<libdeflate_compressor, decltype(&libdeflate_free_compressor)> packer(libdeflate_alloc_compressor(Fastest), &libdeflate_free_compressor);
    if (!packer) throw std::bad_alloc();
    std::string packed(libdeflate_gzip_compress_bound(packer.get(), data.size()), '\0');
    packed.resize(libdeflate_gzip_compress(packer.get(), data.data(), data.size(), packed.data(), packed.size()));
    // The packer returns 0 when the result does not fit. Even empty input gives a gzip header, so
    // an empty result can only mean failure.
    if (packed.empty()) throw std::runtime_error("the data cannot be packed");
    return packed;
}

std::string Gunzip(std::string_view data, size_t most) {
    z_stream stream{};
    if (inflateInit2(&stream, GzipFormat) != Z_OK) throw std::bad_alloc();
    std::string text;
    stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(data.data()));
    stream.avail_in = static_cast<uInt>(data.size());
    int result = Z_OK;
    while (result == Z_OK && text.size() < most) {
        // The first piece is 64 KiB, and each further one doubles the text: 64, 128, 256 KiB, with
        // most as the ceiling.
        size_t length = text.size(), room = std::min(most - length, std::max<size_t>(length, 1 << 16));
        text.resize(length + room);
        stream.next_out = reinterpret_cast<Bytef*>(text.data() + length);
        stream.avail_out = static_cast<uInt>(room);
        result = inflate(&stream, Z_NO_FLUSH);
        text.resize(text.size() - stream.avail_out);
    }
    inflateEnd(&stream);
    // Reached also when the input stops short, or when the text hits its limit before the stream
    // has ended.
    if (result != Z_STREAM_END) throw std::runtime_error("the packed data is damaged");
    return text;
}

std::string ToBase64(std::string_view data) {
    std::string text((data.size() + 2) / 3 * 4, '=');
    char* out = text.data();
    for (size_t i = 0; i < data.size(); i += 3, out += 4) {
        const size_t here = std::min<size_t>(data.size() - i, 3);
        uint32_t bits = 0;
        for (size_t j = 0; j < 3; ++j) bits = bits << 8 | (j < here ? static_cast<uint8_t>(data[i + j]) : 0);
        // One byte gives two letters, two bytes give three; the rest of the group keeps the = it
        // was filled with. M is 77, so its six-bit values are 19 and 16, which gives TQ==.
        for (size_t j = 0; j <= here; ++j) out[j] = Letters[bits >> (18 - 6 * j) & 63];
    }
    return text;
}

std::string FromBase64(std::string_view text) {
    static const auto values = [] {
        std::array<int8_t, 256> all;
        all.fill(-1);
        for (int i = 0; i < 64; ++i) all[static_cast<uint8_t>(Letters[i])] = static_cast<int8_t>(i);
        return all;
    }();
    std::string data;
    data.reserve(text.size() / 4 * 3);
    if (text.size() % 4 != 0) throw std::runtime_error("a Base64 text of the wrong length");
    for (size_t i = 0; i < text.size(); i += 4) {
        bool last = i + 4 == text.size();
        // Only the last group may end in =. Elsewhere the table gives -1 for it and the text is
        // refused.
        int missing = last && text[i + 3] == '=' ? text[i + 2] == '=' ? 2 : 1 : 0;
        uint32_t bits = 0;
        for (size_t j = 0; j < 4; ++j) {
            int value = static_cast<int>(j) >= 4 - missing ? 0 : values[static_cast<uint8_t>(text[i + j])];
            if (value < 0) throw std::runtime_error("a character that Base64 does not know");
            bits = bits << 6 | static_cast<uint32_t>(value);
        }
        for (int j = 0; j < 3 - missing; ++j) data += static_cast<char>(bits >> (16 - 8 * j));
    }
    return data;
}
