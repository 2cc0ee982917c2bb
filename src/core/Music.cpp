/*
 * Plays music through one Sound per object, with fades that run as tasks over frames. Track holds
 * the shared playing and fading, music follows its object being shown and hidden, and OggFade
 * changes between a normal track and the boss music. A running fade keeps writing the volume and a
 * fade-out ends by stopping the Sound, so OggFade stops old tasks before it starts a track.
 */
#include "core/Music.h"
#include "engine/object/Time.h"
#include "state/GameRuning.h"

static const Registered<music> musicEntry("music");
static const Registered<OggFade> oggFadeEntry("OggFade");

void Track::made() {
    if (!audioMy) audioMy = object().getOrAdd<Sound>();
}

void Track::closeOrPlayerMusic() {
    if (game.shenyinSet == 1 && !audioMy->clip.empty()) audioMy->play();  // a map may have no track before its boss
    else audioMy->stop();
}

void Track::playTrack(std::string_view clip, float volume, bool loop) {
    audioMy->stop();
    audioMy->clip = clip;
    audioMy->loop = loop;
    audioMy->setVolume(volume);
    // Clip, loop and volume are set even with music off, so closeOrPlayerMusic can start the track
    // later.
    if (game.shenyinSet == 1) audioMy->play();
}

Task Track::FadeIn() {
    audioMy->setVolume(0);
    for (float elapsed = 0; elapsed < fadeInTime;) {
        co_await nextFrame();
        elapsed += Time::delta();
        audioMy->setVolume(std::min(1.f, elapsed / fadeInTime));
    }
}

Task Track::FadeOut() {
    for (float elapsed = 0; elapsed < fadeOutTime;) {
        co_await nextFrame();
        elapsed += Time::delta();
        // With fadeOutTime 2 the volume after 0.5 s is 0.75.
        audioMy->setVolume(std::max(0.f, 1 - elapsed / fadeOutTime));
    }
    audioMy->stop();
}

void music::shown() {
    audioMy->stop();
    audioMy->loop = true;              // also for when it is switched on later
    if ((isBGM ? game.shenyinSet : game.yinxiaoSet) != 1) return;
    audioMy->play();
    FadeIn();
}
void music::hidden() { audioMy->stop(); }

void OggFade::shown() {
    audioMy->stop();
    audioMy->clip.clear();             // else StartOggBGM would take it for still playing
}

void OggFade::StartOggBGM(std::string_view track) {
    // The same track asked for again plays on, unless the change to the boss has begun.
    if (track.empty() || (audioMy->clip == track && !havedo) || Sound::length(track) <= 0) return;
    havedo = false;
    boss.stop();
    fade.stop();
    playTrack(track, 0, true);
    fade = FadeIn();
}

void OggFade::startBefore5Seconds() {
    // A second call does nothing until StartOggBGM clears havedo.
    if (!std::exchange(havedo, true)) boss = changeToBoss();
}

Task OggFade::changeToBoss() {
    fade.stop();
    if (audioMy->playing()) fade = FadeOut();
    co_await seconds(3);               // half the time until a road's boss (kBossMusic)
    // An unfinished fade would otherwise silence the boss track.
    fade.stop();
    if (Sound::length("bgm_fight_2") <= 0) co_return;
    playTrack("bgm_fight_2", 1, false);
    co_await realSeconds(float(Sound::length("bgm_fight_2")));  // it plays on while the player chooses cards
    if (Sound::length("bgm_fight_3") > 0) playTrack("bgm_fight_3", 1, true);
}
