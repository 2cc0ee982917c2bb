/*
 * Connects Sound components and the program to one shared mixer. Audio::open() makes the mixer
 * and, if wanted, a device whose thread then calls mix() by itself. Without a device,
 * Audio::frame() moves the clips on by the time passed, either mixing them into a recording or
 * skipping. Sound keeps just the number of its voice, 0 for none, and does without a mixer too.
 */
#include "engine/sound/Sound.h"
#include "engine/base/Log.h"
#include "engine/object/Time.h"
#include "engine/sound/Mixer.h"
#include <SDL.h>
#include <fstream>

static const Registered<Sound> entry("Sound");

static std::unique_ptr<Mixer> mixer;
static SDL_AudioDeviceID device = 0;
static double heardUntil = 0;          // Time::real() up to which clips have played; counts where there is no device
static std::ofstream recording;
// Must stay below `mixer`: statics are destroyed in reverse order, so this one goes first and
// stops the device while its mixer still exists.
static const struct AtExit {
    ~AtExit() { Audio::close(); }      // before the mixer goes
} atExit;

void Sound::play(std::string_view name, bool looped) {
    // The old voice ends first, as `voice` can hold only one number.
    stop();
    clip = std::string(name);
    loop = looped;
    if (mixer && running()) voice = mixer->play(clip, volume, loop, pitch);
}
void Sound::stop() {
    if (mixer && voice) mixer->stop(voice);
    voice = 0;
}
void Sound::setVolume(float to) {
    volume = to;
    if (mixer && voice) mixer->setVolume(voice, volume);
}
bool Sound::playing() const { return mixer && voice && mixer->playing(voice); }
double Sound::length(std::string_view clip) { return mixer ? mixer->length(clip) : 0; }

void Sound::shown() { if (onShown) play(); }
void Sound::hidden() { stop(); }

void Audio::open(const std::string& folder, bool wantDevice) {
    close();
    mixer = std::make_unique<Mixer>(folder);
    heardUntil = Time::real();
    if (!wantDevice) return;

    SDL_AudioSpec wanted{};
    wanted.freq = Mixer::kRate;
    wanted.format = AUDIO_F32SYS;
    wanted.channels = 2;
    wanted.samples = 1024;             // 23 ms
    wanted.userdata = mixer.get();
    wanted.callback = [](void* from, Uint8* stream, int bytes) {
        static_cast<Mixer*>(from)->mix(reinterpret_cast<float*>(stream), bytes / int(2 * sizeof(float)));
    };
    // The 0 at the end allows no other format, so SDL converts if need be and the callback can
    // count on stereo floats.
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) == 0) device = SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0);
    if (device) SDL_PauseAudioDevice(device, 0);
    else Log::warn(std::string("no sound device: ") + SDL_GetError());
}

void Audio::close() {
    // The device must go before the mixer, to which its callback holds a plain pointer.
    if (device) SDL_CloseAudioDevice(std::exchange(device, 0));  // waits for the device's thread
    mixer.reset();
}

void Audio::rest(bool still) {
    if (device) SDL_PauseAudioDevice(device, still);
}

List<std::string> Audio::names() { return mixer ? mixer->names() : List<std::string>{}; }

void Audio::record(const std::string& file) {
    recording.close();
    if (file.empty()) return;
    recording.open(file, std::ios::binary);
    if (!recording) throw Failure("can't write " + file);
}

void Audio::frame() {
    const double now = Time::real();
    if (mixer && !device) {
        if (recording.is_open()) {
            // Rounds both ends, not the difference, so errors don't add up: four game frames of
            // 12.5 ms give 2205 in all, where rounding 551.25 each time would give 2204.
            const auto frames = int(std::llround(now * Mixer::kRate) - std::llround(heardUntil * Mixer::kRate));
            std::vector<float> stereo(size_t(frames) * 2);
            mixer->mix(stereo.data(), frames);
            recording.write(reinterpret_cast<const char*>(stereo.data()), std::streamsize(stereo.size() * sizeof(float)));
        } else {
            mixer->skip(now - heardUntil);
        }
    }
    heardUntil = now;
}
