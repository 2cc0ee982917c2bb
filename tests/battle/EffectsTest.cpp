/*
 * Checks what a fight shows and sounds like: how grand the effects of a skill are, what a hit
 * leaves behind, how the player's options thin out his own bullets, and how many voices play at
 * once. The fixture opens the audio on top of a normal battle. The tests cause effects through the
 * factory, Effect::hit() or Voices::play(), then count the living sparks and playing sounds in the
 * scene with the helpers.
 */
#include "config/Skills.h"
#include "core/FactroyManager.h"
#include "core/GameManager.h"
#include "core/effects/Effect.h"
#include "core/effects/Sparks.h"
#include "core/effects/Voices.h"
#include "engine/base/Text.h"
#include "engine/object/Templates.h"
#include "engine/sound/Sound.h"
#include "support/BattleFixture.h"
#include <set>

namespace {

struct EffectsTest : BattleFixture {
    void SetUp() override {
        BattleFixture::SetUp();
        Audio::open("assets/sound", false);
        game.yinxiaoSet = 1;
    }
    void TearDown() override {
        // The fight is taken down before the audio that its sounds play through, the reverse of
        // SetUp.
        BattleFixture::TearDown();
        Audio::close();
    }
    static int alive(const char* sparks) { return Object::findInScene(std::string("Main/") + sparks)->need<Sparks>().alive(); }
    // Without a clip it returns whatever is playing. Before the first voice there may be no
    // "Voices" object, and then the list is empty.
    static List<Sound*> heard(std::string_view clip = {}) {
        List<Sound*> sounds;
        if (Object* voices = GameManager::instance->object().find("Voices"))
            voices->eachBelow<Sound>([&](Sound& sound) { if (sound.playing() && (clip.empty() || sound.clip == clip)) sounds.add(&sound); });
        return sounds;
    }
    // Makes each prefab that the skill names, takes the highest grandeur among the effects in it
    // and destroys it again. Names without a template are passed over, so 0 means that no effect
    // was found.
    static int grandeurOf(int skill) {
        int most = 0;
        const skillConfig& row = SD::skillInfo_Dic.at(skill);
        for (const std::string& name : text::split(row.skillPre + "|" + row.buttlePre, '|'))
            if (Object* made = Templates::make(name)) {
                made->eachBelow<Effect>([&](Effect& effect) { most = std::max(most, effect.grandeur); });
                made->destroy();
            }
        return most;
    }
};

TEST_F(EffectsTest, AFusionIsGranderThanItsParent) {
    begin();
    struct Case { int parent, fusion; };
    for (const Case& c : {Case{1, 101}, {2, 201}, {3, 301}, {4, 401}, {5, 501}, {6, 601}, {7, 701}, {8, 801}, {9, 901}, {10, 1001},
                          {11, 1101}, {12, 1201}, {13, 1301}, {14, 1401}, {15, 1501}, {16, 1601}, {17, 1701}, {20, 2001}}) {
        SCOPED_TRACE(c.parent);
        // Without this, a parent with no effects would count as 0 and nearly any fusion would pass
        // the next check.
        EXPECT_GE(grandeurOf(c.parent), 1);
        EXPECT_GT(grandeurOf(c.fusion), grandeurOf(c.parent));
    }
}

TEST_F(EffectsTest, AHitIsSeenAndHeardInTheElementOfItsBullet) {
    begin();
    touching = true;
    const Vec2 at = hero().object().position() + Vec2{-4, 0};
    // So much health that the monster outlives the hit, and its death adds no effects to those
    // counted.
    spawn(101, at).HP = 1e9;
    FactroyManager::CreactSkillBullet("bullet_40202", at + Vec2{0, 0.4f}, 0, true);
    step(2);
    // One sound for the cast and one for the hit, each of them in ice like the bullet.
    EXPECT_EQ(heard("skill_ice").count(), 1);
    EXPECT_EQ(heard("hit_ice").count(), 1);
    EXPECT_GE(alive("impacts"), 1);
    EXPECT_EQ(alive("marks"), 1);
}

TEST_F(EffectsTest, ThePlayerThinsOutWhatHisSideCastsAndNothingElse) {
    begin();
    const auto strength = [](const char* bullet, bool isPlayer = true) {
        return FactroyManager::CreactSkillBullet(bullet, {}, 0, isPlayer)->getBelow<Effect>()->strength();
    };
    EXPECT_FLOAT_EQ(strength("bullet_40207"), 1);
    game.skillAlpha = 0.25f;
    EXPECT_FLOAT_EQ(strength("bullet_40207"), 0.25f);
    game.skillBulletAlpha = 1;
    // The second option comes on top of the first and brings the strength from 0.25 to below 0.1.
    // A bullet named with "_alpha" is spared by it and stays at 0.25, and the other side's bullets
    // stay at 1.
    EXPECT_LT(strength("bullet_40207"), 0.1f);
    EXPECT_FLOAT_EQ(strength("bullet_40207_alpha"), 0.25f);
    EXPECT_FLOAT_EQ(strength("bullet_40207", false), 1);
}

TEST_F(EffectsTest, AStormOfHitsStaysWithinItsRingsAndIsOverSoon) {
    begin();
    Object& bullet = *FactroyManager::CreactSkillBullet("bullet_40202", hero().object().position(), 0, true);
    for (int i = 0; i < 5000; ++i) Effect::hit(bullet, bullet.position());
    // The ring holds 40 marks, so 5000 hits end with 40 and not more. The sound of the hit is not
    // stacked either.
    EXPECT_EQ(alive("marks"), 40);
    EXPECT_EQ(heard("hit_ice").count(), 1);
    // The bullet goes first, so that it can't add a new mark during the wait.
    FactroyManager::Despawn(bullet);
    pass(2);
    EXPECT_EQ(alive("marks"), 0);
}

TEST_F(EffectsTest, VoicesAreLimitedDifferInPitchAndFollowTheOption) {
    game.yinxiaoSet = 0;
    Voices::play("hit_fire", 1, 0);
    EXPECT_TRUE(heard().empty());
    game.yinxiaoSet = 1;
    // With the same clip started 50 times at once, the limit is what decides the count below.
    for (int i = 0; i < 50; ++i) Voices::play("hit_fire", 1, 0);
    std::set<float> pitches;
    for (const Sound* sound : heard()) pitches.insert(sound->pitch);
    EXPECT_EQ(heard().count(), Voices::kMost);
    // A set keeps equal pitches once, so more than one entry means that repeated sounds differ.
    EXPECT_GT(pitches.size(), 1u);
}

}  // namespace
