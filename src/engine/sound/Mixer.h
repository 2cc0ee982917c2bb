#pragma once
#include "engine/base/Containers.h"
#include <mutex>

struct OggVorbis_File;

// Mixes clips into one stereo stream. WAV files lie in memory as samples, OGG files are decoded while they play:
// short sounds are the one, music the other. Safe to use while the device's thread mixes.
class Mixer {
public:
    static constexpr int kRate = 44100;               // frames a second; a frame is one sample for each side

    explicit Mixer(const std::string& folder);        // its .wav and .ogg files, by name without the ending
    ~Mixer();
    List<std::string> names() const;
    double length(std::string_view clip);             // seconds; 0 when there is no such clip

    // Gives the number of the new voice, 0 when there is no such clip. Volume 1 is as loud as the file. Pitch: how fast a WAV
    // file plays, 0.25 to 4; an OGG file always plays as it is.
    uint32_t play(std::string_view clip, float volume, bool loop, float pitch = 1);
    void stop(uint32_t voice);
    void setVolume(uint32_t voice, float volume);
    bool playing(uint32_t voice);

    void mix(float* stereo, int frames);              // writes the next part of all that plays: left and right by turns
    void skip(double seconds);                        // lets that time pass unheard

private:
    struct Clip;
    struct Decoder;
    struct Voice;
    Clip* find(std::string_view name);                // loaded; null when it is missing or unreadable
    static bool load(Clip& clip);
    Voice* voice(uint32_t number);                    // null when it has ended

    Dict<std::string, std::unique_ptr<Clip>> clips;
    std::mutex lock;                                  // for what follows: the device's thread uses it too
    std::vector<Voice> voices;
    inline static uint32_t lastVoice = 0;             // never used twice, also by a later mixer
    std::vector<float> part;                          // of one voice, while mix() adds it; kept for its memory
};
