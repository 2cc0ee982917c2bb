#pragma once
#include "engine/base/Containers.h"
#include <mutex>

struct OggVorbis_File;

// Mixes clips into one stereo stream. WAV files lie in memory as samples, OGG files are decoded while they play:
// short sounds are the one, music the other. Safe to use while the device's thread mixes.
class Mixer {
public:
    static constexpr int kRate = 44100;

    explicit Mixer(const std::string& folder);        // its .wav and .ogg files, by name without the ending
    ~Mixer();
    List<std::string> names() const;
    double length(std::string_view clip);             // seconds; 0 when there is no such clip

    uint32_t play(std::string_view clip, float volume, bool loop, float pitch = 1);  // a voice; 0 when there is no such clip
    void stop(uint32_t voice);
    void setVolume(uint32_t voice, float volume);
    bool playing(uint32_t voice);

    void mix(float* stereo, int frames);              // the next part of all that plays
    void skip(double seconds);                        // the same where nobody listens

private:
    struct Clip;
    struct Decoder;
    struct Voice;
    Clip* find(std::string_view name);
    static bool load(Clip& clip);
    Voice* voice(uint32_t number);

    Dict<std::string, std::unique_ptr<Clip>> clips;
    std::mutex lock;                                  // of what follows
    std::vector<Voice> voices;
    inline static uint32_t lastVoice = 0;             // never used twice, also by a later mixer
    std::vector<float> part;
};
