/*
 * Works out speed, number, size and damage of talisman bullets from the skill's row, the
 * talisman's runes and the mind arts of the water. Those arts read as 0 without their gift, so the
 * formulas need no case for it. setBullet writes the results into whichever parts the object has:
 * a mover, bullet hits, an area, or several of them.
 */
#include "battle/hero/fufaCtrl.h"
#include "battle/flow/FightCtrl.h"
#include "battle/hero/BuffManager.h"
#include "battle/hero/Growth.h"
#include "battle/hero/MingZuo.h"
#include "battle/hero/ShenTongCtrl.h"
#include "battle/hero/charStatus.h"
#include "battle/skills/BulletMove.h"
#include "battle/skills/fufaSkill.h"
#include "battle/skills/simpleAreButtleControll.h"
#include "battle/skills/simpleButtleControll.h"
#include "config/Skills.h"
#include "core/pure/Global.h"

static bool knowsWater() { return gift(Gift::WaterTalismans); }
// Value of a mind art of the water, in its own unit; 0 when it isn't worn or doesn't count for talismans.
static float waterArt(int art) { return knowsWater() ? ShenTongCtrl::getEquipXinFaAtton(art) : 0; }

// The row holds hundredths of a unit: 1200 with 25 percent more is 12 * 1.25 = 15 units a second.
static float speedOf(const skillConfig& row, float percentMore) { return float(row.buttleSpeed) / 100 * (1 + percentMore / 100); }

float fufaCtrl::getMoveSpeed(const skillConfig& row, const fufaSkill& talisman) {
    // Runes and mind art are summed before they multiply: 20 and 10 percent make 1.3 times the
    // speed, not 1.32.
    return speedOf(row, talisman.getAttr(AttrType::ammospeed) + waterArt(41210));
}

int fufaCtrl::getBulletNum(const skillConfig& row, const fufaSkill& talisman) {
    return row.buttleNum + countOf(talisman.getAttr(AttrType::ammonumber) + waterArt(41212));
}

int64_t fufaCtrl::getBulletHate(const charStatus& hero, const skillConfig& row, const fufaSkill& talisman) {
    // The runes raise the sum of both damages: (200 + 300) with 10 percent more is 550, and the
    // gift then makes it 660.
    const float hate = (row.getHate() + float(hero.getHate())) * (1 + talisman.getAttr(AttrType::attack) / 100);
    return toLong(gift(Gift::StrongerTalismans) ? hate * 1.2f : hate);
}

// Size of a bullet: 1 is that of its template.
static float scaleOf(const skillConfig& row, const fufaSkill& talisman) {
    const float range = talisman.getAttr(AttrType::ammorange) + std::trunc(waterArt(41209));
    // Cut to whole percents: a range of 15 with a rangAddRate of 50 is 22.5, which becomes 22 and
    // a scale of 1.22.
    return 1 + std::trunc((1 + float(row.rangAddRate) / 100) * range) / 100;
}

// What bullets and zones share.
template <class Hits>
static void setHits(Hits& hits, const charStatus& hero, const skillConfig& row, const fufaSkill& talisman) {
    const auto most = float(hero.getMaxHp());
    // Only the address is kept, so the row must live longer than the bullet.
    hits.skillCfg = &row;
    hits.hate = fufaCtrl::getBulletHate(hero, row, talisman);
    // Strictly more than half: at exactly 50 percent there is no bonus.
    if (hero.zhuangbeiBuff.has(AttrType::E_HP_MORE50_AddHate) && hero.HP / most > 0.5f) hits.hate = toLong(double(hits.hate) * 1.2);
    hits.critical = toInt(hero.Critical) + countOf(talisman.getAttr(AttrType::critical));  // of the hero only the base chance
    if (hero.HP >= most) hits.critical += toInt(hero.getGongFaBuffAdd(AttrType::criticalOnFullofBlood));
}

// For bullets alone: zones don't freeze.
static void addFrost(simpleButtleControll& hits) {
    const auto freeze = [&](int art) {
        hits.buff = BUFF::BINGSHUANG;
        hits.buffHate = toInt(ShenTongCtrl::getEquipXinFaAtton(art));
    };
    if (ShenTongCtrl::hasEquipXinfa(41204) && Global::RDInt(1, 100) > 30) freeze(41204);  // 7 in 10
    // With both arts worn this overwrites the strength set above, so the roll for 41204 then makes
    // no difference.
    if (ShenTongCtrl::hasEquipXinfa(41208)) freeze(41208);
}

void fufaCtrl::setBullet(Object& bullet, const skillConfig& row, const fufaSkill& talisman) {
    if (!game.fightCtrl || !game.fightCtrl->chinfo) return;
    const charStatus& hero = *game.fightCtrl->chinfo;
    // The speed from the water's mind art (41210) counts only for scripts that ask getMoveSpeed.
    if (BulletMove* mover = bullet.get<BulletMove>()) mover->speed = speedOf(row, talisman.getAttr(AttrType::ammospeed));
    const float scale = scaleOf(row, talisman);
    bullet.setLocalScale(scale);
    if (simpleButtleControll* hits = bullet.get<simpleButtleControll>()) {
        // Before the new values are written, since an object from the pool may still carry those
        // of its last use.
        hits->clear();
        setHits(*hits, hero, row, talisman);
        hits->throughNumbber = row.buttleThroughNum + countOf(talisman.getAttr(AttrType::ammopass));
        hits->skillBulletLayer = "Player";
        if (knowsWater()) addFrost(*hits);
    }
    if (simpleAreButtleControll* area = bullet.get<simpleAreButtleControll>()) {
        setHits(*area, hero, row, talisman);
        // Reckoned from the base radius and not from the current one, otherwise a reused zone
        // would change its size with each use.
        area->radiusLen = scale * area->baseRadiusLen;
    }
}
