/*
 * Turns sound files into one stereo stream. The constructor just lists a folder; find() loads a
 * clip when it is first asked for, and play() appends a voice that points to it. mix() lets each
 * voice read its next stretch, from the samples of a WAV file or through a decoder of its own for
 * an OGG file, and adds it up at the voice's volume, while skip() moves the positions on without a
 * sound. Whatever touches the voices holds the lock, as mix() may run on another thread.
 */
#include "engine/sound/Mixer.h"
#include "engine/base/Assets.h"
#include "engine/base/Log.h"
#include <SDL.h>
#include <cstring>
#include <filesystem>
#include <vorbis/vorbisfile.h>

struct Mixer::Clip {
    std::string path;
    bool tried = false;                // to load it
    int64_t frames = 0;                // at the mixer's rate; 0 = unreadable
    std::vector<int16_t> samples;      // of a WAV file, 16 bits as there: making floats of them would hold up the frame that plays it first
    int channels = 2;                  // of those; 1 or 2
    std::string ogg;                   // else the file as it is

    // Frame 5, right side, is sample 11 of a stereo clip, but sample 5 of a mono one, which serves
    // both sides. The result goes from -1 to just below 1.
    float at(size_t frame, size_t side) const { return float(samples[frame * size_t(channels) + (channels == 2 ? side : 0)]) / 32768; }
};

// Reads an OGG file that lies in memory.
struct Mixer::Decoder {
    // A view into the clip's `ogg`, so the clip must outlive the decoder.
    std::string_view file;
    size_t at = 0;
    OggVorbis_File vorbis{};
    SDL_AudioStream* converter = nullptr;
    bool open = false;

    explicit Decoder(std::string_view file) : file(file) {
        const ov_callbacks memory{
            [](void* to, size_t size, size_t count, void* self) {
                Decoder& d = *static_cast<Decoder*>(self);
                const size_t bytes = std::min(size * count, d.file.size() - d.at);
                std::memcpy(to, d.file.data() + d.at, bytes);
                d.at += bytes;
                return size ? bytes / size : 0;
            },
            [](void* self, ogg_int64_t offset, int from) {
                Decoder& d = *static_cast<Decoder*>(self);
                const int64_t to = offset + int64_t(from == SEEK_SET ? 0 : from == SEEK_CUR ? d.at : d.file.size());
                // The very end is a valid place: Vorbis seeks there and asks for the position to
                // learn the length.
                if (to < 0 || to > int64_t(d.file.size())) return -1;
                d.at = size_t(to);
                return 0;
            },
            nullptr,
            [](void* self) { return long(static_cast<Decoder*>(self)->at); }};
        // Vorbis keeps `this` for its callbacks, so a decoder must not move. Voices do move within
        // their vector, which is why they hold it by pointer.
        open = ov_open_callbacks(this, &vorbis, nullptr, 0, memory) == 0;
        if (!open) return;
        const vorbis_info& info = *ov_info(&vorbis, -1);
        converter = SDL_NewAudioStream(AUDIO_F32SYS, Uint8(info.channels), int(info.rate), AUDIO_F32SYS, 2, kRate);
    }
    ~Decoder() {
        if (open) ov_clear(&vorbis);
        if (converter) SDL_FreeAudioStream(converter);
    }
    int64_t frames() {
        // Counted at the mixer's rate: 96000 frames of a file with 48000 a second become 88200.
        return open && converter ? ov_pcm_total(&vorbis, -1) * kRate / ov_info(&vorbis, -1)->rate : 0;
    }
    // Gives the number of frames it could read: fewer than `count` when the clip is over.
    int read(float* stereo, int count, bool loop) {
        constexpr int kFrame = 2 * sizeof(float);
        bool restarted = false;
        while (SDL_AudioStreamAvailable(converter) < count * kFrame) {
            float** channels;
            int section;
            const long got = ov_read_float(&vorbis, &channels, 1024, &section);
            if (got > 0) {
                restarted = false;
                const int width = ov_info(&vorbis, -1)->channels;
                std::vector<float> mixed(size_t(got * width));
                // Vorbis gives each channel as an array of its own; the converter wants the
                // channels by turns.
                for (long i = 0; i < got; ++i)
                    for (int c = 0; c < width; ++c) mixed[size_t(i * width + c)] = channels[c][i];
                SDL_AudioStreamPut(converter, mixed.data(), int(mixed.size() * sizeof(float)));
            } else if (loop && !restarted && ov_pcm_seek(&vorbis, 0) == 0) {
                restarted = true;      // twice without a sample between: nothing will come
            } else {
                // Brings out the samples that the converter still holds back for resampling. A
                // loop doesn't come here, so its end is converted straight on into its beginning.
                SDL_AudioStreamFlush(converter);
                break;
            }
        }
        return std::max(0, SDL_AudioStreamGet(converter, stereo, count * kFrame)) / kFrame;
    }
};

struct Mixer::Voice {
    uint32_t number;
    const Clip* clip;
    float wantedVolume, volume;        // `volume` slides to the wanted one within a call of mix(): a jump would crack
    bool loop;
    double pitch;                      // frames of the clip for each one heard
    bool ending = false;               // stopped: fades out in the next call of mix()
    double at = 0;                     // frame of the clip; an OGG file's is counted by skip() alone: mix() after that begins it anew
    std::unique_ptr<Decoder> decoder;

    int read(float* stereo, int count) {
        if (!clip->ogg.empty()) {
            // Made by the first read and not by play(), so a voice that is only skipped never
            // decodes anything.
            if (!decoder) decoder = std::make_unique<Decoder>(clip->ogg);
            return decoder->read(stereo, count, loop);
        }
        int done = 0;
        for (; done < count; ++done, at += pitch) {
            if (at >= double(clip->frames)) {
                if (!loop) break;
                // Keeps the fraction: 44100.5 in a clip of 44100 frames goes on at 0.5.
                at = std::fmod(at, double(clip->frames));
            }
            // At 10.25 these are frames 10 and 11, and `between` is 0.25. The last frame is its
            // own neighbour, so nothing is read past the end.
            const auto frame = size_t(at), next = std::min(frame + 1, size_t(clip->frames - 1));
            const auto between = float(at - double(frame));
            for (size_t side = 0; side < 2; ++side) stereo[size_t(done) * 2 + side] = ::mix(clip->at(frame, side), clip->at(next, side), between);
        }
        return done;
    }
};

// ---- Clips

Mixer::Mixer(const std::string& folder) {
    std::error_code missing;
    // With the error code, a folder that can't be opened gives an empty listing instead of an
    // exception, and the warning below tells of it.
    for (const auto& entry : std::filesystem::directory_iterator(folder, missing)) {
        const std::filesystem::path& path = entry.path();
        if (path.extension() != ".wav" && path.extension() != ".ogg") continue;
        auto& clip = clips[path.stem().string()] = std::make_unique<Clip>();
        clip->path = path.string();
    }
    if (clips.empty()) Log::warn("no sounds in " + folder);
}
// Stands here because the header only declares Clip and Voice, and deleting them needs their full
// types.
Mixer::~Mixer() = default;

List<std::string> Mixer::names() const {
    List<std::string> names = clips.keys();
    std::sort(names.begin(), names.end());
    return names;
}

bool Mixer::load(Clip& clip) {
    if (clip.path.ends_with(".ogg")) {
        clip.ogg = wholeFile(clip.path).value_or("");
        // This decoder only counts the frames and goes at once; each voice later makes its own.
        clip.frames = Decoder(clip.ogg).frames();
        return clip.frames > 0;
    }
    SDL_AudioSpec spec;
    Uint8* bytes;
    Uint32 size;
    if (!SDL_LoadWAV(clip.path.c_str(), &spec, &bytes, &size)) return false;
    clip.channels = std::min<int>(spec.channels, 2);
    // Converting once here, to the mixer's rate and at most two channels, lets read() step through
    // the samples without regard to the file's format. Without a converter the samples stay empty,
    // and the clip counts as unreadable.
    SDL_AudioStream* converter = SDL_NewAudioStream(spec.format, spec.channels, spec.freq, AUDIO_S16SYS, Uint8(clip.channels), kRate);
    if (converter) {
        SDL_AudioStreamPut(converter, bytes, int(size));
        SDL_AudioStreamFlush(converter);
        clip.samples.resize(size_t(SDL_AudioStreamAvailable(converter)) / sizeof(int16_t));
        SDL_AudioStreamGet(converter, clip.samples.data(), int(clip.samples.size() * sizeof(int16_t)));
        SDL_FreeAudioStream(converter);
    }
    SDL_FreeWAV(bytes);
    clip.frames = int64_t(clip.samples.size()) / clip.channels;
    return clip.frames > 0;
}

Mixer::Clip* Mixer::find(std::string_view name) {
    const auto* found = clips.find(std::string(name));
    if (!found) {
        Log::once(Log::Level::Error, "there is no sound " + std::string(name));
        return nullptr;
    }
    Clip& clip = **found;
    // `tried` is set before the loading, so a broken file is read and reported once. A clip of 0
    // frames isn't given out: read() and skip() take remainders by that number.
    if (!std::exchange(clip.tried, true) && !load(clip)) Log::error("unreadable sound " + clip.path);
    return clip.frames ? &clip : nullptr;
}

double Mixer::length(std::string_view name) {
    const Clip* clip = find(name);
    return clip ? double(clip->frames) / kRate : 0;
}

// ---- Voices

Mixer::Voice* Mixer::voice(uint32_t number) {
    // Takes no lock itself; the caller must hold it for as long as it uses the pointer, since the
    // vector may move its voices. One that fades out no longer counts, so playing() is false right
    // after stop().
    const auto at = std::find_if(voices.begin(), voices.end(), [&](const Voice& v) { return v.number == number && !v.ending; });
    return at == voices.end() ? nullptr : &*at;
}

uint32_t Mixer::play(std::string_view name, float volume, bool loop, float pitch) {
    // Before the lock, so that reading a file doesn't hold up the thread that mixes.
    const Clip* clip = find(name);
    if (!clip) return 0;
    const std::lock_guard held(lock);
    voices.push_back({++lastVoice, clip, volume, volume, loop, clip->ogg.empty() ? clamp(pitch, 0.25f, 4.f) : 1});
    return lastVoice;
}
void Mixer::stop(uint32_t number) {
    const std::lock_guard held(lock);
    // Only marked: mix() still needs the voice for its fade, and removes it then.
    if (Voice* v = voice(number)) v->ending = true;
}
void Mixer::setVolume(uint32_t number, float volume) {
    const std::lock_guard held(lock);
    if (Voice* v = voice(number)) v->wantedVolume = volume;
}
bool Mixer::playing(uint32_t number) {
    const std::lock_guard held(lock);
    return voice(number) != nullptr;
}

// ---- Mixing

// Samples beyond -1..1 would be cut off, which sounds broken: loud ones are pressed together instead.
static float bent(float x) {
    constexpr float kStraight = 0.7f, kRest = 1 - kStraight;
    const float size = std::abs(x);
    // 0.7 stays 0.7, while 1 becomes 0.7 + 0.3 * tanh(1), about 0.93. Both parts meet at the same
    // slope, so there is no kink, and the size never exceeds 1.
    return size <= kStraight ? x : std::copysign(kStraight + kRest * std::tanh((size - kStraight) / kRest), x);
}

void Mixer::mix(float* stereo, int frames) {
    const std::lock_guard held(lock);
    std::fill_n(stereo, frames * 2, 0.f);
    part.resize(size_t(frames) * 2);
    // Mixes and tidies up in one pass: the condition adds the voice to the stream, then says
    // whether it is done.
    std::erase_if(voices, [&](Voice& v) {
        const int got = v.read(part.data(), frames);
        const float from = v.volume, to = v.ending ? 0 : v.wantedVolume;
        for (int i = 0; i < got; ++i) {
            // From 1 to 0 over 1024 frames, frame 512 is at 0.5. The next call starts from `to`,
            // so the slide has no jump between calls.
            const float volume = from + (to - from) * float(i) / float(frames);
            stereo[i * 2] += part[size_t(i) * 2] * volume;
            stereo[i * 2 + 1] += part[size_t(i) * 2 + 1] * volume;
        }
        v.volume = to;
        return got < frames || v.ending;
    });
    // Bent after adding up, since voices that are each within range can exceed it together.
    std::transform(stereo, stereo + frames * 2, stereo, bent);
}

void Mixer::skip(double seconds) {
    const std::lock_guard held(lock);
    const auto frames = int64_t(std::llround(seconds * kRate));
    std::erase_if(voices, [&](Voice& v) {
        // One second at pitch 2 passes 88200 frames of the clip. Voices that end here need no
        // fade, as nobody hears them.
        v.at += double(frames) * v.pitch;
        if (v.loop) v.at = std::fmod(v.at, double(v.clip->frames));
        return v.ending || v.at >= double(v.clip->frames);
    });
}
