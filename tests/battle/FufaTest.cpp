/*
 * Checks how a talisman's attributes add to a skill row and to the hero's attack, first through
 * the getters of fufaCtrl, then on a bullet that setBullet fills in.
 */
#include "support/HeroInFight.h"
#include "battle/hero/fufaCtrl.h"
#include "battle/skills/fufaSkill.h"
#include "battle/skills/simpleButtleControll.h"

TEST_F(HeroInFight, ATalismanMakesItsBulletsLargerStrongerAndColder) {
    fufaSkill talisman;
    talisman.fufaAttrDic = {{4, 50}, {6, 7}, {8, 2}, {9, 3}, {10, 20}, {13, 50}};
    const skillConfig row{.id = 5, .hate = 0, .buttleNum = 1, .buttleSpeed = 500, .buttleThroughNum = 1, .rangAddRate = 20};
    hero().hate = 40;
    EXPECT_FLOAT_EQ(fufaCtrl::getMoveSpeed(row, talisman), 6);
    EXPECT_EQ(fufaCtrl::getBulletNum(row, talisman), 3);
    EXPECT_EQ(fufaCtrl::getBulletHate(hero(), row, talisman), 60);

    Object& bullet = Object::make("bullet");
    simpleButtleControll& hits = bullet.add<simpleButtleControll>();
    equip(AttrType::E_HP_MORE50_AddHate);
    // One bullet is filled twice, so setBullet has to set the attack anew: 60 and a fifth more
    // make 72, and at exactly 600 of 1200 points it is 60 again.
    for (const auto& [hp, hate] : {std::pair{1200, 72}, {600, 60}}) {  // above half of the hit points only
        hero().HP = float(hp);
        fufaCtrl::setBullet(bullet, row, talisman);
        EXPECT_EQ(hits.hate, hate);
    }
    EXPECT_FLOAT_EQ(bullet.localScale().x, 1.6f);
    // 1 from the row and 3 from key 9.
    EXPECT_EQ(hits.throughNumbber, 4);
    EXPECT_EQ(hits.critical, 17);
    EXPECT_EQ(hits.buff, 0);
    play(8, 6);
    learn(41208, 9);
    fufaCtrl::setBullet(bullet, row, talisman);
    EXPECT_EQ(hits.buff, BUFF::BINGSHUANG);
    EXPECT_EQ(hits.buffHate, 9);
}
