/*
 * Writes finished sound to disk: mono WAV with 16 bits a sample, and stereo Ogg Vorbis. The WAV
 * header is put together byte by byte, while the Ogg pages come from libvorbis and libogg. Both
 * writers gather the whole file in memory before write() touches the disk.
 */
#include "Wave.h"
#include <cstring>
#include <filesystem>
#include <fstream>
#include <stdexcept>
#include <unistd.h>
#include <vorbis/vorbisenc.h>

// Written aside and then renamed: nobody ever reads half a file.
static void write(const std::string& path, const std::string& bytes) {
    // In the target's own folder, so that the rename stays within one file system. The process
    // number keeps two running processes apart.
    const std::string aside = path + "." + std::to_string(getpid());
    // The unnamed stream is closed at the end of this statement; without that the size below could
    // miss bytes.
    std::ofstream(aside, std::ios::binary) << bytes;
    if (std::filesystem::file_size(aside) != bytes.size()) throw std::runtime_error("could not write " + path);
    std::filesystem::rename(aside, path);
}

void writeWav(const std::string& path, const Wave& wave) {
    std::string bytes;
    const auto number = [&](uint32_t value, int size) {
        // Lowest byte first, as WAV wants it: 0x1234 in two bytes becomes 34 12.
        for (int i = 0; i < size; ++i) bytes += char(value >> (8 * i) & 255);
    };
    const uint32_t size = uint32_t(wave.size() * 2);
    bytes += "RIFF";
    // Counts what follows this field: 36 more bytes of header and the samples.
    number(36 + size, 4);
    bytes += "WAVEfmt ";
    number(16, 4);
    number(1, 2);           // plain samples
    number(1, 2);           // one channel
    number(kRate, 4);
    number(kRate * 2, 4);   // bytes a second
    number(2, 2);           // bytes for a moment of all channels
    number(16, 2);          // bits of a sample
    bytes += "data";
    number(size, 4);
    // Without the clamp 1.2 would become 39320, which 16 bits read as a negative number.
    for (const float x : wave) number(uint32_t(std::lround(std::clamp(x, -1.f, 1.f) * 32767)), 2);
    write(path, bytes);
}

void writeOgg(const std::string& path, const Stereo& music) {
    std::string bytes;
    vorbis_info info;
    vorbis_comment comment;
    vorbis_dsp_state state;
    vorbis_block block;
    ogg_stream_state stream;
    ogg_packet packet;
    ogg_page page;

    vorbis_info_init(&info);
    constexpr float kQuality = 0.2f;   // -0.1 to 1
    if (vorbis_encode_init_vbr(&info, 2, kRate, kQuality)) throw std::runtime_error("no encoder");
    vorbis_comment_init(&comment);
    vorbis_analysis_init(&state, &info);
    vorbis_block_init(&state, &block);
    ogg_stream_init(&stream, 1);

    ogg_packet headers[3];
    vorbis_analysis_headerout(&state, &comment, &headers[0], &headers[1], &headers[2]);
    for (ogg_packet& header : headers) ogg_stream_packetin(&stream, &header);
    // Copies at once, since the page's memory belongs to the stream and is used again.
    const auto store = [&] {
        bytes.append(reinterpret_cast<char*>(page.header), size_t(page.header_len));
        bytes.append(reinterpret_cast<char*>(page.body), size_t(page.body_len));
    };
    while (ogg_stream_flush(&stream, &page)) store();

    constexpr size_t kPart = 4096;
    // The <= gives a length that is a multiple of 4096, or zero, one more round with count 0,
    // which tells the encoder of the end. Otherwise the last, shorter part does so below.
    for (size_t at = 0; at <= music.left.size(); at += kPart) {
        const size_t count = std::min(kPart, music.left.size() - at);
        float** buffer = vorbis_analysis_buffer(&state, int(kPart));
        std::memcpy(buffer[0], music.left.data() + at, count * sizeof(float));
        std::memcpy(buffer[1], music.right.data() + at, count * sizeof(float));
        vorbis_analysis_wrote(&state, int(count));
        if (count && count < kPart) vorbis_analysis_wrote(&state, 0);  // none = the end
        while (vorbis_analysis_blockout(&state, &block) == 1) {
            vorbis_analysis(&block, nullptr);
            vorbis_bitrate_addblock(&block);
            while (vorbis_bitrate_flushpacket(&state, &packet)) {
                ogg_stream_packetin(&stream, &packet);
                while (ogg_stream_pageout(&stream, &page)) store();
            }
        }
    }
    while (ogg_stream_flush(&stream, &page)) store();
    // The info goes last, because the encoder state refers to it.
    ogg_stream_clear(&stream);
    vorbis_block_clear(&block);
    vorbis_dsp_clear(&state);
    vorbis_comment_clear(&comment);
    vorbis_info_clear(&info);
    write(path, bytes);
}
