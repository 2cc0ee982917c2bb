/*
 * Checks sound on two levels: Sound components, whose clips end by the frames' time or by a
 * device, and the Mixer, whose output is compared sample by sample. The fixture writes clips of
 * constant level into a folder of its own, so the expected mix is plain arithmetic. Audio has to
 * be opened on that folder before a Sound plays; TearDown closes it before the folder is removed.
 */
#include "engine/base/Log.h"
#include "engine/object/Loop.h"
#include "engine/sound/Mixer.h"
#include "engine/sound/Sound.h"
#include "sounds/Wave.h"
#include <filesystem>
#include <gtest/gtest.h>
#include <thread>
#include <unistd.h>

// A folder with sounds whose every sample is known.
class SoundTest : public testing::Test {
protected:
    // The process id keeps test programs that run at the same time out of each other's folder.
    const std::string folder = std::filesystem::temp_directory_path() / ("sounds-" + std::to_string(getpid()));
    void SetUp() override {
        std::filesystem::create_directories(folder);
        writeWav(folder + "/quarter.wav", Wave(4410, 0.25f));  // 0.1 s
        writeWav(folder + "/tenth.wav", Wave(44100, 0.1f));
    }
    void TearDown() override {
        Audio::close();
        Loop::clear();
        std::filesystem::remove_all(folder);
    }
    static void frame(double seconds) {
        Loop::frame(seconds, false);
        Audio::frame();
    }
    static Sound& voice(const char* name = "voice") { return Object::make(name).add<Sound>(); }
    // Left and right alternate in the result, so back() is the right channel of the last frame.
    static std::vector<float> mixed(Mixer& mixer, int frames) {
        std::vector<float> stereo(size_t(frames) * 2);
        mixer.mix(stereo.data(), frames);
        return stereo;
    }
};

TEST_F(SoundTest, WithoutADeviceClipsLastAsLongAsTheyWouldSound) {
    Audio::open(folder, false);
    EXPECT_DOUBLE_EQ(Sound::length("quarter"), 0.1);
    Sound &once = voice(), &looped = voice();
    once.play("quarter");
    looped.play("quarter", true);
    frame(0.09);
    EXPECT_TRUE(once.playing());
    frame(0.02);
    EXPECT_FALSE(once.playing());
    EXPECT_TRUE(looped.playing());

    once.play("tenth");
    once.play("quarter");  // cuts the other
    // The first clip would last a whole second, so silence after 0.11 s shows that the second took
    // its place.
    frame(0.11);
    EXPECT_FALSE(once.playing());
}

TEST_F(SoundTest, FallsSilentWithItsObjectAndMayStartWithIt) {
    Audio::open(folder, false);
    Sound& sound = voice();
    sound.clip = "tenth";
    sound.onShown = true;
    sound.object().activate(false);
    sound.play();
    EXPECT_FALSE(sound.playing());
    sound.object().activate(true);
    EXPECT_TRUE(sound.playing());
    sound.object().activate(false);
    EXPECT_FALSE(sound.playing());
}

TEST_F(SoundTest, AMissingClipIsSilentAndSaidOnce) {
    Audio::open(folder, false);
    Sound& sound = voice();
    for (int i = 0; i < 3; ++i) sound.play("no such clip");
    EXPECT_FALSE(sound.playing());
    EXPECT_EQ(Sound::length("no such clip"), 0);
    int lines = 0;
    // Each matching line adds 1, so three plays and one question for the length have to leave a
    // single line.
    Log::each([&](const Log::Line& line) { lines += line.text.find("no such clip") != std::string::npos; });
    EXPECT_EQ(lines, 1);
}

TEST_F(SoundTest, VoicesAddUpByTheirVolumesAndFadeInsteadOfBreakingOff) {
    Mixer mixer(folder);
    const uint32_t loud = mixer.play("quarter", 1, true);
    mixer.play("tenth", 0.5f, false);
    // The loop gives 0.25 and the other voice 0.1 * 0.5 = 0.05.
    EXPECT_NEAR(mixed(mixer, 10000).back(), 0.3f, 0.001f);  // the loop has no seam after its 4410 frames
    mixer.stop(loud);
    EXPECT_FALSE(mixer.playing(loud));
    // playing() is false at once, but the sound itself fades: it begins at the full 0.3, and 500
    // frames later the 0.25 of the loop is gone.
    const std::vector<float> fade = mixed(mixer, 500);
    EXPECT_NEAR(fade.front(), 0.3f, 0.001f);
    EXPECT_NEAR(fade.back(), 0.05f, 0.002f);
}

TEST_F(SoundTest, AHigherPitchEndsSooner) {
    Mixer mixer(folder);
    const uint32_t usual = mixer.play("quarter", 1, false), high = mixer.play("quarter", 1, false, 2);
    // At double pitch the 4410 frames last 2205, so after 2000 frames both voices sound and after
    // 2400 just the usual one.
    EXPECT_NEAR(mixed(mixer, 2000).back(), 0.5f, 0.001f);
    EXPECT_NEAR(mixed(mixer, 400).back(), 0.25f, 0.001f);
    EXPECT_TRUE(mixer.playing(usual));
    EXPECT_FALSE(mixer.playing(high));
}

TEST_F(SoundTest, MusicIsDecodedWhileItPlaysAndLoopsWithoutASeam) {
    Stereo music;
    music.left = music.right = draw(0.5f, [](float t) { return 0.5f * std::sin(kTurn * 440 * t); });  // 220 whole waves
    writeOgg(folder + "/music.ogg", music);
    Mixer mixer(folder);
    EXPECT_DOUBLE_EQ(mixer.length("music"), 0.5);
    const uint32_t once = mixer.play("music", 1, false), looped = mixer.play("music", 0.5f, true);
    mixed(mixer, 22050);
    EXPECT_TRUE(mixer.playing(once));
    // The end is noticed by the next mix, hence one frame more. It also moves the loop one frame
    // on, which is the i + 1 in the comparison below.
    mixed(mixer, 1);
    EXPECT_FALSE(mixer.playing(once));

    // What is heard over the next seams is still that wave.
    EXPECT_TRUE(mixer.playing(looped));
    const std::vector<float> heard = mixed(mixer, 44100);
    // Compares the left channel over two more rounds of the loop; the margin leaves room for the
    // losses of the Ogg coding.
    for (size_t i = 0; i < 44100; ++i)
        ASSERT_NEAR(heard[i * 2], 0.25f * std::sin(kTurn * 440 * float((i + 1) % 22050) / kRate), 0.05f) << i;
}

TEST_F(SoundTest, ADeviceEndsWhatItHasPlayed) {
    // Has to be set before the device is opened. SDL's dummy driver needs no sound hardware.
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    Audio::open(folder, true);
    Sound& sound = voice();
    sound.play("tenth");
    EXPECT_TRUE(sound.playing());
    frame(2);  // the device's own time counts
    EXPECT_TRUE(sound.playing());
    // Waits up to about ten seconds for a clip of one second, since the device goes by real time
    // and not by frames.
    for (int i = 0; i < 10000 && sound.playing(); ++i) std::this_thread::sleep_for(std::chrono::milliseconds(1));
    EXPECT_FALSE(sound.playing());
}

TEST_F(SoundTest, EverySoundOfTheGameIsHeardAndNoneIsCut) {
    Mixer mixer("assets/sound");
    EXPECT_GE(mixer.names().count(), 50);
    for (const std::string& name : mixer.names()) {
        SCOPED_TRACE(name);
        const uint32_t voice = mixer.play(name, 1, false);
        // A long piece is judged by its first two seconds.
        const std::vector<float> heard = mixed(mixer, int(std::min(2.0, mixer.length(name)) * Mixer::kRate));
        const float loudest = *std::max_element(heard.begin(), heard.end());
        EXPECT_GT(loudest, 0.1f);
        EXPECT_LT(loudest, 0.7f);  // beyond, the mixer bends
        mixer.stop(voice);
        mixed(mixer, 1);
    }
}
