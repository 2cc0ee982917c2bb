/*
 * Proves for each gift of the tower that it changes a battle. seenWith sets up a new battle with a
 * gift and its chain of prerequisites, and see turns the gift's function number into one figure
 * that must grow. The test compares the figure of the whole chain with that of the chain without
 * its last link. Both battles ask for the same function, and repeated chances are reseeded alike,
 * so the difference comes from the gift.
 */
#include "battle/hero/BuffManager.h"
#include "battle/hero/CharacteMotor.h"
#include "battle/hero/Dodge.h"
#include "battle/skills/simpleSkillSystem.h"
#include "config/Skills.h"
#include "core/GameObjectPool.h"
#include "engine/base/Random.h"
#include "modes/tower/TowerRules.h"
#include "modes/tower/equipCopyManager.h"
#include "support/BattleFixture.h"

class TowerGifts : public BattleFixture {
protected:
    static constexpr int kWolf = 121, kRolls = 150;

    // What a gift's function shall raise, seen in a battle with that gift and all that it needs.
    double seenWith(int gift, int function) {
        game.danyaoSys.equipCopyGiftDic.clear();
        // Follows preId down to 0. A gift without a prerequisite is therefore compared with a
        // battle that has no gifts at all.
        for (int id = gift; id > 0; id = SD::equipCopyGift_Dic.at(id).preId) game.danyaoSys.equipCopyGiftDic[id] = 1;
        game.zongMenData.dicEquipShentong = game.zongMenData.dicShentong = {{40201, 1}, {40105, 1}};
        game.fightSceneId = 1;
        // Experience and the last battle would otherwise carry over into this measurement.
        game.curFightExp = 0;
        if (game.fightCtrl) fight().clearOnFightEnd();
        begin(tower::kStage);
        fight().chSkillSys->setBeenSkill(true);
        return see(function);
    }

private:
    double see(int function) {
        switch (function) {
            // A larger figure has to mean a stronger gift in each case. Most cases first bring
            // about a situation and then count, joined by the comma operator, whose last part is
            // the result.
            case 1: return taken(false);
            case 2: return taken(true);
            case 3: return killWolves(), drops(dropType::exp);
            case 4: return fight().chSkillSys->hasSkill(40201) + fight().chSkillSys->hasSkill(40105);
            case 5: return double(std::ranges::count_if(enemies(), [](const monsterStatus* one) { return !one->bLimitMove; }));
            case 6: return experienceOfOneOrb();
            case 7: return pass(2.1), drops(dropType::exp);
            // Here less time is better, hence the minus: 20 seconds against 30 become -20 against
            // -30.
            case 8: case 25: return -secondsToSecondPill();
            case 9: return eachRoll([] { tower().dropEquips(*enemies()[0], "1:0:0"); }), drops(dropType::zhuangbei);
            case 10: case 15: return enemies()[0]->MAXHP;
            case 11: return killWolves(), drops(dropType::zhuangbei);
            case 12: return callBoss(), enemies()[0]->MAXHP;
            case 13: return enemies().count();
            // Only drops of one quality count, which are rarer, so 3000 rolls are made instead of
            // the usual 450.
            case 14: return killWolves(20), drops(dropType::zhuangbei, ZhuangBeiQuality::Xuan);
            case 16: return callBoss(), enemies().count();
            case 17: case 20: return hero().HP = 1, fight().chSkillSys->setBeenSkill(false), pass(1.1), hero().HP;
            case 18: { const Ref<monsterStatus> near = wolfBeside(); return pass(1.2), near->buffManager->getBuffNum(5004); }
            case 19: return dodgeChance(hero());
            case 21: case 24: return pass(0.1), traps();
            case 22: return freezings();
            case 23: return trapOnBoss();
        }
        // A new function number needs a case of its own; until then the test fails here with the
        // number.
        ADD_FAILURE() << "nothing is known of function " << function;
        return 0;
    }

    static equipCopyManager& tower() { return dynamic_cast<equipCopyManager&>(*TowerBonus::current); }
    static List<monsterStatus*> enemies() {
        List<monsterStatus*> found;
        for (const Ref<Object>& one : fight().findScreenRangMonter(0))
            if (monsterStatus* unit = one->get<monsterStatus>(); unit && unit->HP > 0) found.add(unit);
        return found;
    }
    static double drops(dropType type, std::optional<ZhuangBeiQuality> quality = {}) {
        return double(std::ranges::count_if(GameObjectPool::instance->FindActiveObject("itemDrop"), [&](const Object* one) {
            const ItemDrop& drop = one->need<ItemDrop>();
            // Without a wanted quality the drop is compared with its own, which is true for any
            // drop.
            return drop.thistype == type && drop.thiszbQuality == quality.value_or(drop.thiszbQuality);
        }));
    }
    static double traps() { return GameObjectPool::instance->FindActiveObject("bullet_ziyuanben_zhuangbei_xianjing_1").count(); }

    // The same chances with the gift and without it.
    static void eachRoll(const std::function<void()>& action, int times = 1) {
        // The seeds run from 0 upwards in both battles, so a raised chance shows as more hits and
        // not as luck.
        for (int roll = 0; roll < kRolls * times; ++roll) Random::shared().reseed(uint64_t(roll)), action();
    }
    monsterStatus& wolfBeside() {
        monsterStatus& wolf = spawn(kWolf, hero().object().position() + Vec2{3, 0});
        // So many hit points that no measurement kills it.
        wolf.HP = wolf.MAXHP = 1e9;
        return wolf;
    }
    // The wolf is made once, when the capture is set up, and does not die; its drop is called
    // directly for each roll.
    void killWolves(int times = 3) { eachRoll([wolf = &wolfBeside()] { wolf->monsterDrop({40, 20}); }, times); }
    double taken(bool critical) {
        monsterStatus& wolf = wolfBeside();
        wolf.OnDamage(1000, critical, &SD::skillInfo_Dic.at(3));
        return wolf.MAXHP - wolf.HP;
    }
    static double experienceOfOneOrb() {
        hero().lv = 30;                // far from the next level
        pass(0.5);
        fight().fixCamra();
        dungeon::makeDrop(dropType::exp, hero().object().position() + Vec2{6, 0});
        fight().chMotor->CheckDropItemFullScreen();
        pass(2);
        return game.curFightExp;
    }
    double freezings() {
        monsterStatus& wolf = wolfBeside();
        int frozen = 0;
        pass(0.6);
        // The mark is cleared before each roll, so that one freezing is not counted again in the
        // next.
        eachRoll([&] { wolf.isBinDong = false, tower().TimerSpeed(), frozen += wolf.isBinDong; });
        return frozen;
    }
    static double secondsToSecondPill() {
        int seconds = 0;
        // Ends after 45 seconds even without a second pill, which then counts as the slowest
        // result.
        for (; seconds < 45 && drops(dropType::yao) < 2; ++seconds) pass(1);
        return seconds;
    }
    static void callBoss() {
        // The hit points are set to 0 before the blow of their former size is dealt. enemies() has
        // made its own list, which the deaths do not disturb.
        for (monsterStatus* elite : enemies()) elite->ReduceHpFromBuff(std::exchange(elite->HP, 0));
        // The boss comes only after the fall of the others; from here on enemies()[0] is he.
        pass(5.1);
    }
    static double trapOnBoss() {
        callBoss();
        const Ref<monsterStatus> boss = *enemies()[0];
        tower().createTrap(boss->object().position());
        pass(1.5);
        return boss->MAXHP - boss->HP;
    }
};

TEST_F(TowerGifts, EachChangesTheBattleBeyondThoseThatItNeeds) {
    // The number is fixed so that a changed table draws attention to this test.
    ASSERT_EQ(SD::equipCopyGift_Dic.count(), 63);
    for (const auto& [id, gift] : SD::equipCopyGift_Dic) {
        // For a gift whose preId is 5 this is the battle with 5 and all that 5 needs.
        const double without = seenWith(gift.preId, gift.function);
        EXPECT_GT(seenWith(id, gift.function), without) << id << " " << gift.name;
    }
}
