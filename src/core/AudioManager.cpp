/*
 * Plays short sounds and background music on three lasting channels, and further sounds on pooled
 * objects. ready() makes the channels at the first need, and play() is the one place where a sound
 * starts, so its rules hold for all of them. The player's option is tested before play(), by the
 * functions of the two short-sound channels. A pooled object watches its own sound through
 * AudioSourceTool and returns itself to the pool.
 */
#include "core/AudioManager.h"
#include "core/GameManager.h"
#include "engine/base/Log.h"
#include "engine/object/Time.h"
#include "state/GameRuning.h"

namespace {

const Registered<AudioSourceTool> entry("AudioSourceTool");
Ref<Sound> bgAudioSource, normalAudioSource, normalAudioSource2;

// The first sound makes the channels.
bool ready() {
    // The channels are made together, so one stands for all three. Before there is a GameManager
    // the answer is false and the sound is dropped.
    if (normalAudioSource) return true;
    if (!GameManager::instance) return false;
    Object& channels = Object::make("AudioSources", &GameManager::instance->object());
    bgAudioSource = channels.add<Sound>();
    normalAudioSource = channels.add<Sound>();
    normalAudioSource2 = channels.add<Sound>();
    return true;
}

void play(Sound& source, std::string_view clip, float volume, bool loop, float pitch = 1) {
    if (Sound::length(clip) <= 0) return Log::once(Log::Level::Warning, "音乐为空: " + std::string(clip));
    // The same sound again within this time is left out: twenty explosions at once would only crackle. Not so a loop:
    // what plays may be the same sound once.
    constexpr double kPause = 0.07;    // s
    static Dict<std::string, double> began;
    const double now = Time::real();
    // The time is kept by clip, whichever source plays it, and moves on only when a sound starts.
    // If a long clip is asked for at 0, 0.05 and 0.1 s on one source, it starts at 0 and again at
    // 0.1.
    double& last = began[std::string(clip)];
    if (!loop && source.playing() && source.clip == clip && now - last < kPause) return;
    last = now;
    source.setVolume(volume);
    // Set at each start, or a raised tone from playPickUp() would stay on the channel for the next
    // sound.
    source.pitch = pitch;
    source.play(clip, loop);
}

}  // namespace

void AudioManager::PlayUISound(std::string_view soundName, bool loop) { playUISound(soundName, loop, 1); }

void AudioManager::playPickUp() {
    constexpr double kApart = 0.1, kQuick = 0.6;       // s since the last one: sooner is silent, later begins at the lowest tone
    constexpr std::array kTones{0, 2, 4, 7, 9, 12, 14, 16, 19, 21};  // halftones above the sound's own D
    constexpr int kTop = int(kTones.size()) - 1;
    static double last = 0;
    static int run = 0;                // place on the way up to kTop and back down
    const double now = Time::real();
    // Returns before `last` is touched, so pick-ups left out here neither lengthen the pause nor
    // move the scale on.
    if (game.yinxiaoSet != 1 || !ready() || now - last < kApart) return;
    // The place runs from 0 to 17 and then back to 0, and the index into kTones is 9 - |9 - run|.
    // Place 3 gives index 3, 7 halftones up and a pitch of about 1.5; place 12 gives index 6, 14
    // halftones; place 17 gives index 1.
    run = now - std::exchange(last, now) < kQuick ? (run + 1) % (2 * kTop) : 0;
    play(*normalAudioSource, "pickItem", 1, false, std::exp2(float(kTones[size_t(kTop - std::abs(kTop - run))]) / 12));
}

void AudioManager::playUISound(std::string_view clip, bool loop, int numCode) {
    if (game.yinxiaoSet == 1 && ready()) play(numCode == 1 ? *normalAudioSource : *normalAudioSource2, clip, 1, loop);
}

void AudioManager::StopNormalAudioSource(int numCode) {
    if (numCode == 1 && normalAudioSource) normalAudioSource->stop();
    if (numCode == 2 && normalAudioSource2) normalAudioSource2->stop();
}

void AudioManager::SetNormalAudioValume(float volume) {
    if (normalAudioSource) normalAudioSource->setVolume(volume);
}

void AudioManager::PlayerBgAudioSource(std::string_view name, bool loop) {
    // Stopping comes first, so the old music ends even when the new clip is unknown and play()
    // returns without touching the channel.
    StopBgAudioSource();
    if (ready()) play(*bgAudioSource, name, 0.5f, loop);
}

void AudioManager::StopBgAudioSource() {
    if (bgAudioSource) bgAudioSource->stop();
}

void AudioManager::SetBgAudioValume(float volume) {
    if (bgAudioSource) bgAudioSource->setVolume(volume);
}

// The caller gets a sound on a pooled object that goes back once it is silent, so the pointer
// should not be kept beyond that.
Sound* AudioManager::PlayOtherSound(std::string_view soundName, bool loop) {
    Object* source = FactroyManager::CreactGamePrefab("AudioSource");
    if (!source) return nullptr;
    Sound& sound = source->need<Sound>();
    play(sound, soundName, 1, loop);
    return &sound;
}

void AudioManager::SetAllOtherAudioSourceValue(float volume) {
    for (Object* source : GameObjectPool::instance->FindActiveObject("AudioSource")) source->need<Sound>().setVolume(volume);
}

void AudioSourceTool::shown() {
    repeat("CheckIsPlaye", 1, 0.3f, [this] { CheckIsPlaye(); });
}

// The object goes back at the first check that finds it silent. A looping sound therefore keeps
// its object until somebody stops it.
void AudioSourceTool::CheckIsPlaye() {
    if (!object().need<Sound>().playing()) FactroyManager::Despawn(object());
}
