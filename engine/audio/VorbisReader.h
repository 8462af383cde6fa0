#pragma once

#include <cstdint>
#include <memory>
#include <string>

// Reads a compressed sound that lies in memory.
class VorbisReader {
public:
    explicit VorbisReader(const std::string& file);   // the text must outlive the reader
    ~VorbisReader();

    bool Valid() const { return source != nullptr; }
    int Channels() const;
    int Rate() const;
    int64_t Frames() const;
    void Seek(int64_t frame);
    int Read(int16_t* samples, int frames);   // interleaved; fewer than asked for only at the end

private:
    struct Source;
    std::unique_ptr<Source> source;
};
