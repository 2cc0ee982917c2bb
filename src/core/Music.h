#pragma once
#include "engine/data/FieldList.h"
#include "engine/object/Task.h"
#include "engine/sound/Sound.h"

// A track that fades in, and follows the player's music option shenyinSet (1 = on).
class Track : public Component {
public:
    Ref<Sound> audioMy;                // none given: the one on the same object
    float fadeInTime = 10, fadeOutTime = 3;  // s
    void closeOrPlayerMusic();         // plays or stops as the option says now
    void made() override;

protected:
    void playTrack(std::string_view clip, float volume, bool loop);  // heard at once if music is on
    Task FadeIn();                     // the volume from 0 to 1
    Task FadeOut();                    // from 1 to 0, also when it was still fading in; then it stops
};

// A scene's own track.
class music : public Track {
public:
    // False: an effect that loops. It appears by the option for sounds; closeOrPlayerMusic goes by that for music all the same.
    bool isBGM = true;
    FIELDS(audioMy, isBGM, fadeInTime)
    void shown() override;
    void hidden() override;
};

// The music of a battle: a track that loops; before the boss comes it makes way for the boss's own, which is played
// once, and a last one that loops.
class OggFade : public Track {
public:
    void StartOggBGM(std::string_view track = "bgm_fight_1");  // changes nothing while it plays that track already
    // Called on every step from 6 s before a road's boss on, and when any boss shows himself; only the first call counts.
    void startBefore5Seconds();

    static void fields(auto& self, auto&& field) {
        field("audioSource", self.audioMy);
        field("fadeInTime", self.fadeInTime);
        field("fadeOutTime", self.fadeOutTime);
    }
    void shown() override;

private:
    Task changeToBoss();
    Task fade, boss;
    bool havedo = false;               // the change to the boss's music has begun
};
