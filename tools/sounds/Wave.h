#pragma once
#include <algorithm>
#include <cmath>
#include <functional>
#include <random>
#include <string>
#include <vector>

// What sounds are made of. Everything is drawn from seeds: the same files on every machine.
constexpr int kRate = 44100;           // samples a second
constexpr float kTurn = 6.2831853f;    // a full turn in radians

using Wave = std::vector<float>;       // one channel, about -1..1

struct Noise {                         // -1..1
    std::minstd_rand source;
    explicit Noise(uint32_t seed = 1) : source(seed) {}
    float operator()() { return float(source() % 65536) / 32767.5f - 1; }
    // The value, more or less by up to that part of it.
    float around(float value, float part) { return value * (1 + part * (*this)()); }
};

inline size_t samples(float seconds) { return size_t(std::max(0.f, seconds) * kRate); }

// A wave drawn by a function of the time in seconds.
template <class At>
Wave draw(float seconds, At&& at) {
    Wave wave(samples(seconds));
    for (size_t i = 0; i < wave.size(); ++i) wave[i] = at(float(i) / kRate);
    return wave;
}

// Lays a sound over another, from `at` seconds on.
inline void add(Wave& into, float at, const Wave& what, float volume = 1) {
    const size_t start = samples(at);
    if (into.size() < start + what.size()) into.resize(start + what.size());
    for (size_t i = 0; i < what.size(); ++i) into[start + i] += what[i] * volume;
}

// A tone whose pitch and loudness are functions of the time.
template <class Hertz, class Loudness>
Wave tone(float seconds, Hertz&& hertz, Loudness&& loudness) {
    float phase = 0;
    return draw(seconds, [&](float t) {
        phase += hertz(t) / kRate;
        phase -= std::floor(phase);
        return std::sin(kTurn * phase) * loudness(t);
    });
}

// A second-order filter: lets pass what is below, above or around a pitch, or lifts it. q: how sharply.
class Filter {
public:
    static Filter low(float hertz, float q = 0.7f) { return {Kind::Low, hertz, q, 0}; }
    static Filter high(float hertz, float q = 0.7f) { return {Kind::High, hertz, q, 0}; }
    static Filter band(float hertz, float q) { return {Kind::Band, hertz, q, 0}; }
    static Filter peak(float hertz, float q, float decibels) { return {Kind::Peak, hertz, q, decibels}; }
    static Filter shelf(float hertz, float decibels) { return {Kind::Shelf, hertz, 0.7f, decibels}; }  // lifts all above it

    float operator()(float x) {
        const float y = b0 * x + z1;
        z1 = b1 * x - a1 * y + z2;
        z2 = b2 * x - a2 * y;
        return y;
    }
    Wave operator()(Wave wave) {
        for (float& x : wave) x = (*this)(x);
        return wave;
    }

private:
    enum class Kind { Low, High, Band, Peak, Shelf };
    Filter(Kind kind, float hertz, float q, float decibels);
    float b0, b1, b2, a1, a2, z1 = 0, z2 = 0;
};

// Fades the last part, so that nothing ends in a crack.
void fadeOut(Wave& wave, float seconds);
float peak(const Wave& wave);          // its greatest height, above 0

// The loudest stretch of so many seconds, as broadcasters measure it (LUFS). Behind a shorter sound silence counts.
float loudness(const Wave& wave, float seconds);

// A phone plays nothing deep. Overtones of the deep tones are added: from them the ear guesses the tones themselves.
Wave withOvertones(Wave wave, bool loops);
float bent(float x, float straight);   // x up to the height `straight`; higher ones are pressed together below 1

// ---- Instruments: each gives one note

struct Strings {                       // plucked
    float ring;                        // seconds until it is gone, of an A below middle C
    float bright;                      // highest tones of the stroke, hertz
    float damp;                        // what the string loses of its highs, 0..1
    float pick;                        // where it is plucked, a part of the string
    float nail;                        // loudness of the nail's click
};
constexpr Strings kGuzheng{5.5f, 3000, 0.16f, 0.13f, 0.05f};
constexpr Strings kPipa{1.9f, 4200, 0.22f, 0.09f, 0.22f};
constexpr Strings kRuan{2.6f, 1100, 0.4f, 0.2f, 0.03f};   // low and round

// `strength`: 0 to 1; `hold`: seconds until it is damped; `slide`: it begins so many halftones lower, 4 at most, and is pressed up.
Wave pluck(const Strings& strings, float hertz, float strength, float hold, float slide, Noise& noise);

struct Pitch {                         // a note of a line played in one breath or bow
    float start, length;               // seconds
    float hertz, strength;
};
struct Breath {                        // a wind or bowed instrument, or a choir
    std::vector<float> partials;       // loudness of the tone and of each overtone
    float air;                         // noise beside the tone
    float attack, glide;               // seconds to full loudness, and from one pitch to the next
    float vibrato;                     // halftones
};
extern const Breath kXiao, kDizi, kErhu, kChoir;
Wave line(const Breath& breath, const std::vector<Pitch>& notes, Noise& noise);

Wave bigDrum(float hertz, float strength, Noise& noise);
Wave woodBlock(float hertz, float strength);
Wave cymbal(float seconds, float strength, Noise& noise);
Wave gong(float hertz, float seconds);
Wave bell(float hertz, float seconds);

// ---- Rooms and files

struct Stereo {
    Wave left, right;
    bool loop = false;                 // what rings beyond the end is heard at the start, and what begins before 0 at the end
    void add(float at, const Wave& what, float volume, float side);  // side: -1 left .. 1 right
};
// Adds the room's echo of `sent`, a track as long as the music. The echo dies away in so many seconds.
void addRoom(Stereo& music, const Stereo& sent, float seconds);

void writeWav(const std::string& path, const Wave& wave);
void writeOgg(const std::string& path, const Stereo& music);

// ---- What there is to make

inline float pitchOf(int key) { return 440 * std::exp2(float(key - 69) / 12); }  // hertz; keys are halftones, 60 is middle C

struct Job {
    std::string file;
    std::function<void(const std::string& path)> make;
};
std::vector<Job> effects();            // the short sounds
std::vector<Job> pieces();             // the music
