/*
 * Decodes Ogg Vorbis data from a string in memory to 16-bit samples. vorbisfile reads through
 * callbacks that move a position within the string, and it keeps the Source pointer it was opened
 * with, so the Source stays at one heap address. If opening fails, `source` is empty and the other
 * calls, which use it unchecked, must not be made.
 */
#include "engine/audio/VorbisReader.h"

#include <vorbis/vorbisfile.h>

#include <algorithm>
#include <cstring>

struct VorbisReader::Source {
    const std::string* file;
    size_t at = 0;
    OggVorbis_File vorbis{};
};

namespace {

// A template because VorbisReader::Source is private: this function can't name it, but the
// constructor can pass it in.
template <class Source>
ov_callbacks FromMemory() {
    return {[](void* target, size_t size, size_t count, void* from) {
                auto& source = *static_cast<Source*>(from);
                size_t bytes = std::min(size * count, source.file->size() - source.at);
                std::memcpy(target, source.file->data() + source.at, bytes);
                source.at += bytes;
                return bytes / size;
            },
            [](void* from, ogg_int64_t offset, int whence) {
                auto& source = *static_cast<Source*>(from);
                auto size = static_cast<ogg_int64_t>(source.file->size());
                ogg_int64_t start = whence == SEEK_SET ? 0 : whence == SEEK_CUR ? static_cast<ogg_int64_t>(source.at) : size;
                // A refused seek leaves `at` unchanged. The end itself is a valid place, which
                // lets vorbisfile measure the length by seeking there.
                if (start + offset < 0 || start + offset > size) return -1;
                source.at = static_cast<size_t>(start + offset);
                return 0;
            },
            nullptr, [](void* from) { return static_cast<long>(static_cast<Source*>(from)->at); }};
}

}

VorbisReader::VorbisReader(const std::string& file) : source(new Source{&file}) {
    if (ov_open_callbacks(source.get(), &source->vorbis, nullptr, 0, FromMemory<Source>()) != 0) source.reset();
}

VorbisReader::~VorbisReader() {
    if (source) ov_clear(&source->vorbis);
}

int VorbisReader::Channels() const { return ov_info(&source->vorbis, -1)->channels; }
int VorbisReader::Rate() const { return static_cast<int>(ov_info(&source->vorbis, -1)->rate); }
int64_t VorbisReader::Frames() const { return ov_pcm_total(&source->vorbis, -1); }
void VorbisReader::Seek(int64_t frame) { ov_pcm_seek(&source->vorbis, frame); }

int VorbisReader::Read(int16_t* samples, int frames) {
    int channels = Channels(), done = 0, section = 0;
    while (done < frames) {
        // One call may give less than asked for, hence the loop. In stereo a frame is 4 bytes:
        // 2048 bytes are 512 frames, and the next call writes 1024 values further on.
        long bytes = ov_read(&source->vorbis, reinterpret_cast<char*>(samples + done * channels),
                             (frames - done) * channels * 2, 0, 2, 1, &section);
        if (bytes == OV_HOLE) continue;   // a damaged piece is left out
        if (bytes <= 0) break;
        done += static_cast<int>(bytes) / (2 * channels);
    }
    return done;
}
