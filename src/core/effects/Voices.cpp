#include "core/effects/Voices.h"
#include "core/GameManager.h"
#include "engine/base/Random.h"
#include "engine/object/Time.h"
#include "engine/sound/Sound.h"
#include "state/GameRuning.h"

namespace {

struct Voice {
    Ref<Sound> sound;
    double began = 0;                  // real seconds: a fast fight is no louder
};
std::array<Voice, Voices::kMost> voices;
Random chance(2);                      // its own, with any seed: what is only heard leaves the game's draws alone

// The first sound makes the voices.
bool ready() {
    if (voices[0].sound) return true;
    if (!GameManager::instance) return false;
    Object& holder = Object::make("Voices", &GameManager::instance->object());
    for (Voice& voice : voices) voice = {holder.add<Sound>(), -1e9};
    return true;
}

}  // namespace

void Voices::play(std::string_view clip, float volume, float pause, float pitch) {
    if (clip.empty() || game.yinxiaoSet != 1 || !ready()) return;
    const double now = Time::real();
    for (const Voice& voice : voices)
        if (now - voice.began < pause && voice.sound->clip == clip) return;

    // Of the silent ones that which began first: the others keep their clips, by which the pause above is told.
    Voice* free = nullptr;
    int others = 0;
    for (Voice& voice : voices)
        if (voice.sound->playing()) ++others;
        else if (!free || voice.began < free->began) free = &voice;
    if (!free) return;
    free->began = now;
    constexpr float kFull = 3;         // more of them together are no louder
    free->sound->volume = volume * std::min(1.f, std::sqrt(kFull / float(others + 1)));
    free->sound->pitch = pitch * chance.real(0.92f, 1.08f);
    free->sound->play(clip);
}
