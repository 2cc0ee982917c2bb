#pragma once
#include "engine/sound/Sound.h"

// Short sounds, by the names of assets/sound: on two channels, where a new sound cuts the old one, and on pooled
// objects that go back by themselves. The player's option yinxiaoSet (1 = on) rules the two channels alone.
class AudioManager {
public:
    static void PlayUISound(std::string_view soundName, bool loop = false);              // channel 1
    static void playUISound(std::string_view clip, bool loop, int numCode);              // channel 1 for numCode 1, else channel 2
    static void playPickUp();                                                            // channel 1: several in a row go up a scale and down
    static void StopNormalAudioSource(int numCode);                                      // 1 or 2
    static void SetNormalAudioValume(float volume);                                      // channel 1, until its next sound

    // A third channel, for background music at half volume; no option rules it. The game's own music is in core/Music.h.
    static void PlayerBgAudioSource(std::string_view name, bool loop);
    static void StopBgAudioSource();
    static void SetBgAudioValume(float volume);                                          // until the next track

    static Sound* PlayOtherSound(std::string_view soundName, bool loop = false);         // null when there is no template for it
    static void SetAllOtherAudioSourceValue(float volume);                               // of all that PlayOtherSound started
};

// On the template "AudioSource": gives its object back once the sound has ended.
class AudioSourceTool : public Component {
public:
    void shown() override;

private:
    void CheckIsPlaye();
};
