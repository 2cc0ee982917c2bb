#pragma once
#include "engine/data/FieldList.h"
#include "engine/object/Object.h"

// A voice that plays one clip at a time; a new clip cuts the old one. Silent while its object is off.
class Sound : public Component {
public:
    std::string clip;                  // its name in assets/sound
    float volume = 1;                  // 1 = as loud as the file
    float pitch = 1;                   // how fast a short sound plays, from its next start on; not for music
    bool loop = false;
    bool onShown = false;              // plays each time its object is switched on

    void play(std::string_view clip, bool loop = false);
    void play() { play(clip, loop); }
    void stop();
    void setVolume(float volume);
    bool playing() const;
    static double length(std::string_view clip);       // seconds; 0 when there is no such clip
    FIELDS(clip, volume, loop, onShown)
    void shown() override;
    void hidden() override;

private:
    uint32_t voice = 0;                // the mixer's number for it; 0 = none
};

// The device's side. Without one the game is silent and all else goes on: clips keep their lengths.
class Audio {
public:
    static void open(const std::string& folder, bool device);  // device: false = plays to nobody
    static void close();
    static List<std::string> names();  // of all clips
    static void rest(bool still);      // true: all that plays waits; false: it goes on
    static void record(const std::string& file);  // without a device: what would be heard from now on, as stereo floats; "" ends it
    static void frame();               // ends voices on the game's clock where there is no device
};
