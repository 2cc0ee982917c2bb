/*
 * Checks the music and the sounds against the real files in assets/sound, with time moved on by
 * pass(). The first tests follow the one music source through fades and changes of track, the next
 * ones the channels for interface sounds and the one-shots that return to their pool. The options
 * for music and sound lie in the shared game object, so a test that turns one off turns it on
 * again. The flip-book at the end needs no sound and uses the plain core fixture.
 */
#include "core/Music.h"
#include "support/CoreTest.h"
#include "core/SceneTools.h"

namespace {

struct MusicTest : CoreTest {
    void SetUp() override {
        CoreTest::SetUp();
        Audio::open("assets/sound", false);
    }
    void TearDown() override {
        // The scene is taken down while the audio is still open, in the reverse order of SetUp().
        CoreTest::TearDown();
        Audio::close();
    }
};

TEST_F(MusicTest, TheBossGetsHisOwnTrackOnceThenALoop) {
    OggFade& fade = Object::make("music").add<OggFade>();
    Sound& sound = *fade.audioMy;
    fade.StartOggBGM();
    // The fade-in takes ten seconds, so half the volume is reached after five.
    pass(5);
    EXPECT_EQ(sound.clip, "bgm_fight_1");
    EXPECT_NEAR(sound.volume, 0.5f, 0.02f);

    // Ten calls must start a single change. The fade-out takes three seconds from volume 1, so 0.5
    // is right after 1.5 seconds; the next track then starts at full volume.
    for (int i = 0; i < 10; ++i) fade.startBefore5Seconds();
    pass(1.5);
    EXPECT_NEAR(sound.volume, 0.5f, 0.02f);            // the old piece fades out from its full volume
    pass(1.6);
    EXPECT_EQ(sound.clip, "bgm_fight_2");
    EXPECT_EQ(sound.volume, 1);
    EXPECT_TRUE(sound.playing());
    game.shenyinSet = 0;
    fade.closeOrPlayerMusic();
    EXPECT_FALSE(sound.playing());
    Time::setScale(0);                                 // a pause, in which music goes on
    // As long as the whole boss track, so it ends within the pause and the looping track is
    // chosen. Music is turned off by then, so that track must wait until the option is back on.
    pass(Sound::length("bgm_fight_2"));
    Time::setScale(1);
    EXPECT_EQ(sound.clip, "bgm_fight_3");              // chosen, but not heard
    EXPECT_FALSE(sound.playing());
    game.shenyinSet = 1;
    fade.closeOrPlayerMusic();
    EXPECT_TRUE(sound.playing());
}

TEST_F(MusicTest, TheNextRoomGoesOnWithTheMusicOfTheLast) {
    OggFade& fade = Object::make("music").add<OggFade>();
    const Sound& sound = *fade.audioMy;
    fade.StartOggBGM("bgm_dungeon");
    // Longer than the ten seconds of the fade-in, so that the volume is full. A second start of
    // the same piece would otherwise show nothing.
    pass(11);
    fade.StartOggBGM("bgm_dungeon");
    EXPECT_EQ(sound.volume, 1);                        // the same piece goes on, and doesn't fade in anew
    fade.startBefore5Seconds();
    pass(4);
    EXPECT_EQ(sound.clip, "bgm_fight_2");
    fade.StartOggBGM("bgm_dungeon");                   // the boss is behind him
    // The dungeon track was asked for during the boss track, so it follows in place of the loop
    // bgm_fight_3.
    pass(Sound::length("bgm_fight_2") + 1);
    EXPECT_EQ(sound.clip, "bgm_dungeon");
}

TEST_F(MusicTest, SoundsFollowTheirOptionAndTheirChannel) {
    Object& host = GameManager::instance->object();
    game.yinxiaoSet = 0;
    AudioManager::PlayUISound("common_clickA");
    EXPECT_EQ(host.childCount(), 0);                   // sounds are off: not even their channels were made
    game.yinxiaoSet = 1;
    // The 3 puts bom1 on the third channel, channels[2] below. The click goes to channels[1] and
    // leaves it alone.
    AudioManager::playUISound("bom1", false, 3);
    AudioManager::PlayUISound("common_clickA");
    AudioManager::PlayUISound("noSuchSound");          // cuts nothing off
    ASSERT_EQ(host.childCount(), 1);
    List<Sound*> channels;
    // The cast holds only as long as the child carries nothing but Sound components; another kind
    // of component there would be misread.
    host.child(0)->eachComponent([&](Component& part) { channels.add(static_cast<Sound*>(&part)); });
    ASSERT_EQ(channels.count(), 3);
    EXPECT_EQ(channels[1]->clip, "common_clickA");
    EXPECT_EQ(channels[2]->clip, "bom1");
    EXPECT_EQ(logged("音乐为空"), 1);
    AudioManager::StopNormalAudioSource(2);
    EXPECT_TRUE(channels[1]->playing());
    EXPECT_FALSE(channels[2]->playing());

    // Waits, plays the pick-up sound and returns its pitch. Pick-ups 0.2 seconds apart climb in
    // pitch, and a gap of two seconds starts again at the first.
    const auto pickUp = [&](double after) {
        pass(after);
        AudioManager::playPickUp();
        return channels[1]->pitch;
    };
    const float first = pickUp(2), second = pickUp(0.2), third = pickUp(0.2);
    EXPECT_LT(first, second);
    EXPECT_LT(second, third);
    EXPECT_EQ(pickUp(2), first);
    AudioManager::PlayUISound("common_clickA");
    // The click shares the channel with the pick-ups and must not inherit their pitch.
    EXPECT_EQ(channels[1]->pitch, 1);
}

TEST_F(MusicTest, AOneShotGoesBackOnceItHasEnded) {
    Templates::addText("AudioSource : Sound : AudioSourceTool\n", "test");
    Sound* shot = AudioManager::PlayOtherSound("common_clickA");
    ASSERT_TRUE(shot && shot->playing());
    // Goes step by step because Audio::frame() has to run along with the time. The 1.4 seconds on
    // top leave room for the object to be put away after the sound has ended.
    for (double left = Sound::length("common_clickA") + 1.4; left > 0; left -= Time::kStep) {
        pass(Time::kStep);
        Audio::frame();
    }
    EXPECT_FALSE(shot->object().active());
    // The same pointer comes back, so the object was reused and not made anew.
    EXPECT_EQ(AudioManager::PlayOtherSound("common_clickA"), shot);
}

// ---- Flip-book --------------------------------------------------------------------------------------------------

TEST_F(CoreTest, AFlipBookTurnsItsPagesByItsRate) {
    struct Case { float rate; bool loop; std::string shown; int ends; };
    // At a rate of 20 a page lasts 0.05 seconds, so each wait of 0.06 turns one: 1, 2, 3 and then
    // back to 0, or staying at 3 without the loop. A negative rate goes from 0 to 3 first, and
    // that wrap is its one end. Rate 0 never turns.
    for (const Case& c : {Case{20, true, "1230", 1}, Case{20, false, "1233", 1}, Case{-20, true, "3210", 1}, Case{0, true, "0000", 0}}) {
        FrameAnimator& book = Object::make("book").add<FrameAnimator>();
        book.frames.resize(4);
        book.framerate = c.rate;
        book.loop = c.loop;
        book.ignoreTimeScale = false;
        int ends = 0;
        book.FinishEvent.listen(book, "end", [&] { ++ends; });
        std::string shown;
        for (int i = 0; i < 4; ++i) {
            pass(0.06);
            shown += std::to_string(book.currentFrame());
        }
        EXPECT_EQ(shown, c.shown) << c.rate;
        EXPECT_EQ(ends, c.ends) << c.rate;
        // Without the loop the book switches itself off at its end.
        EXPECT_EQ(book.enabled(), c.loop);
        // The listener refers to ends, which lives for this round alone, so the book goes with it.
        book.object().destroy();
    }
}

}  // namespace
