/*
 * Arms bullets and zones just before use. Each setBullet writes speed, damage, critical chance and
 * side into the parts that the object has and passes over those it lacks; what the numbers are
 * made of depends on who shoots. Objects come back from a pool, so values are set outright or
 * worked out from a base, not added to what the last use left. The parts keep pointers to the
 * rows, not copies, so a row must outlive the bullets armed with it.
 */
#include "battle/skills/BulletSetting.h"
#include "battle/companions/NpcStatus.h"
#include "battle/flow/Danger.h"
#include "battle/flow/FightCtrl.h"
#include "battle/hero/charStatus.h"
#include "battle/monsters/monsterStatus.h"
#include "battle/skills/BulletMove.h"
#include "battle/skills/simpleAreButtleControll.h"
#include "battle/skills/simpleButtleControll.h"
#include "core/effects/Effect.h"
#include "core/effects/Elements.h"

// Runs when getOrAdd() first puts this on a bullet. A part added to the bullet later would not be
// found here.
void BulletInfo::made() {
    mv = object().get<BulletMove>();
    bc = object().get<simpleButtleControll>();
    Areabc = object().get<simpleAreButtleControll>();
}

// Speeds are hundredths in the rows: 800 with 25 percent more gives 8 * 1.25 = 10 units a second.
static float unitsASecond(int hundredths, int percentMore = 0) { return float(hundredths) / 100 * (1 + float(percentMore) / 100); }

// ---- The hero ----------------------------------------------------------------------------------------------------

void BulletSetting::setBullet(Object& go, const skillConfig& row) {
    const charStatus* const hero = fightHero();
    if (!hero) return;
    BulletInfo& parts = go.getOrAdd<BulletInfo>();
    // The general and the skill's own percent are added before they count: 10 and 20 make a factor
    // of 1.3, not 1.32.
    if (parts.mv) parts.mv->speed = unitsASecond(row.buttleSpeed, hero->getBallisticSpeed() + hero->getSkillBallisticSpeed(row.id));

    int range = hero->getBallisticRange() + hero->getSkillBallisticRange(row.id);
    // The rate raises the bonus, not the size itself: a range of 20 at a rate of 50 becomes 30, so
    // the scale is 1.3. Without a bonus it changes nothing.
    if (row.rangAddRate >= 1) range = toInt((1 + float(row.rangAddRate) / 100) * float(range));
    const float scale = 1 + float(range) / 100;
    go.setLocalScale(scale);
    if (!parts.bc && !parts.Areabc) return;

    int critical = hero->getCritical();
    // Health is looked at when the bullet is armed; a wound while it flies doesn't change this
    // value.
    if (hero->HP >= float(hero->getMaxHp())) critical += toInt(hero->getGongFaBuffAdd(AttrType::criticalOnFullofBlood));
    if (simpleButtleControll* hits = parts.bc.get()) {
        // It comes before the assignments, so that it can't undo them.
        hits->clear();                 // some are set up again in flight
        hits->skillCfg = &row;
        hits->throughNumbber = row.buttleThroughNum + hero->getBalllisticPass() + hero->getSkillBalllisticPass(row.id);
        hits->skillBulletLayer = "Player";
        hits->hate = getBulletHate(*hero, row);
        hits->critical = critical;
    }
    if (simpleAreButtleControll* zone = parts.Areabc.get()) {
        zone->skillCfg = &row;         // its side is its template's
        zone->hate = getBulletHate(*hero, row);
        zone->critical = critical;
        // Worked out from the base, so that growth doesn't pile up from use to use: a base of 2 at
        // a scale of 1.3 reaches 2.6 each time.
        zone->radiusLen = scale * zone->baseRadiusLen;
    }
}

void BulletSetting::setBullet(Object& go, Object& fromGo) {
    BulletMove* mover = go.get<BulletMove>();
    const BulletMove* fromMover = fromGo.get<BulletMove>();
    if (mover && fromMover) mover->speed = fromMover->speed;

    simpleButtleControll* hits = go.get<simpleButtleControll>();
    const simpleButtleControll* from = fromGo.get<simpleButtleControll>();
    // Copied only if both have the part; otherwise `go` keeps the values it had.
    if (hits && from) {
        hits->skillCfg = from->skillCfg;
        hits->throughNumbber = from->throughNumbber;
        hits->skillBulletLayer = from->skillBulletLayer;
        hits->hate = from->hate;
        hits->critical = from->critical;
        hits->listBuffRand = from->listBuffRand;
        hits->randBuffTimes = from->randBuffTimes;
    }
    simpleAreButtleControll* zone = go.get<simpleAreButtleControll>();
    const simpleAreButtleControll* fromZone = fromGo.get<simpleAreButtleControll>();
    if (zone && fromZone) {
        zone->skillCfg = fromZone->skillCfg;
        zone->hate = fromZone->hate;
        zone->critical = fromZone->critical;
        // Taken over as it stands: the scale is already in the radius of a zone that the hero's
        // setBullet armed, and must not count twice.
        zone->radiusLen = fromZone->radiusLen;
    }
    go.setLocalScale(fromGo.localScale());
}

// ---- Monsters ----------------------------------------------------------------------------------------------------

void BulletSetting::setBullet(Object& go, const monsterSkill& row, monsterStatus& monster, int throughNumbber) {
    // One body for bullets and zones, which have these fields under the same names.
    const auto set = [&](auto& hits) {
        hits.skillBulletLayer = "Enemy";
        // Widened first, so that the sum is made in 64 bits.
        hits.hate = int64_t(row.hate) + monster.hate;
        hits.monsterSta = monster;
        // Written although it is zero, as the object may have been armed with another chance
        // before.
        hits.critical = 0;
    };
    if (BulletMove* mover = go.get<BulletMove>()) mover->speed = unitsASecond(row.buttleSpeed);
    if (simpleButtleControll* hits = go.get<simpleButtleControll>()) {
        hits->monsterSkillCfg = &row;
        hits->throughNumbber = throughNumbber;
        set(*hits);
    }
    if (simpleAreButtleControll* zone = go.get<simpleAreButtleControll>()) {
        zone->radiusLen = zone->baseRadiusLen;
        set(*zone);
    }
}

// ---- NPCs --------------------------------------------------------------------------------------------------------

// Companions and their hostile like share their bullets. What hurts the hero is red, for as long as it is out.
class HostileLook : public Component {
public:
    void wear() {
        // Already red. A second round would take the red for the effects' own look, and hidden()
        // could no longer bring that back.
        if (!own.empty()) return;
        object().eachBelow<Effect>([&](Effect& effect) {
            // Red by its own template: it isn't noted, so hidden() leaves it as it is.
            if (effect.of->name == "foe") return;
            own.push_back({effect, effect.of, effect.paint.tint});
            effect.of = &effectElement("foe");
            effect.paint.tint = Colour::hex(0xFF6A5A);
        });
    }
    void hidden() override {
        // Puts back what wear() noted. An effect may have gone in the meantime, hence the test.
        for (const auto& [effect, of, tint] : own)
            if (effect) effect->of = of, effect->paint.tint = tint;
        // Also lets wear() work again on the next use.
        own.clear();
    }

private:
    struct Look { Ref<Effect> effect; const EffectElement* of; Colour tint; };
    std::vector<Look> own;
};

void BulletSetting::showSide(Object& go, const NpcStatus& npc) {
    if (!npc.isPet()) go.getOrAdd<HostileLook>().wear();
}

// The side goes by isPet(), as the red look does, while the realm and the danger bonus below go by
// isEnemy().
static const char* sideOf(const NpcStatus& npc) { return npc.isPet() ? "Player" : "Enemy"; }

void BulletSetting::setBullet(Object& go, NpcStatus& npc, const npcSkill& row) {
    if (!game.fightCtrl) return;
    showSide(go, npc);
    if (BulletMove* mover = go.get<BulletMove>()) mover->speed = unitsASecond(row.buttleSpeed);
    if (simpleButtleControll* hits = go.get<simpleButtleControll>()) {
        hits->npcSkillCfg = &row;
        hits->npcSta = npc;
        hits->throughNumbber = row.buttleThroughNum;
        hits->skillBulletLayer = sideOf(npc);
        // Only an enemy's realm counts; the shooter's own damage is added on top in both cases.
        hits->hate = (npc.isEnemy() ? row.getHate(npc.jingjie) : row.getHate()) + toLong(npc.hate);
        hits->critical = toInt(npc.Critical);
    }
    if (simpleAreButtleControll* zone = go.get<simpleAreButtleControll>()) {
        zone->npcSkillCfg = &row;
        zone->npcSta = npc;
        zone->skillBulletLayer = sideOf(npc);
        zone->hate = row.getHate();    // neither realm nor his own damage count here
        zone->critical = toInt(npc.Critical);
        zone->radiusLen = zone->baseRadiusLen;
    }
}

// Percent by the hero's level: 100 to 700.
constexpr float HelperNpcAttong(int heroLv) { return float(90 + 10 * std::clamp(heroLv, 1, 61)); }

// Percent by which a disciple's damage grows: an enemy's by the danger of the room, a companion's by the hero's level.
static float percentMore(const NpcStatus& npc) {
    // Followed without a test: setBulletNPC has made sure that there is a fight.
    const FightCtrl& fight = *game.fightCtrl;
    if (npc.isEnemy() && fight.isZLDG()) {
        if (fight.isZLDG_ZLS()) return fight.curDamageVal >= 1 ? 100 : 0;  // the endless map: the same at any danger
        return Danger::at(Danger::EnemyHateAtton, fight.curDamageVal);
    }
    // At hero level 11 this is 90 + 110 = 200 percent more, three times the row's damage.
    return npc.isPet() ? HelperNpcAttong(fight.chinfo->lv) : 0;
}

// The row's damage at a realm (from 0), with the disciple's own on top.
static int64_t damageOf(const NpcStatus& npc, const npcSkill& row, int realm) {
    // Only the row's part is raised: 50 from the row at 200 percent more and 20 of his own make 3
    // * 50 + 20 = 170.
    return toLong((1 + percentMore(npc) / 100) * float(row.getHate(realm))) + toLong(npc.hate);
}

// Percent more damage by that element.
static int elementBonus(const NpcStatus& npc, int xi) {
    constexpr AttrType::Name kBonus[] = {AttrType::ATTR_JIAN_ADD, AttrType::ATTR_SHUI_ADD, AttrType::ATTR_HUO_ADD,
                                         AttrType::ATTR_MU_ADD,   AttrType::ATTR_LEI_ADD,  AttrType::ATTR_QI_ADD};
    // Elements count from 1 and the table from 0, so its order must stay: 3 reads ATTR_HUO_ADD. A
    // number outside 1 to 6 gives no bonus.
    return xi >= 1 && xi <= 6 ? npc.getAddAttr(kBonus[xi - 1]) : 0;
}

void BulletSetting::setBulletNPC(Object& go, NpcStatus& npc, const npcSkill& row) {
    if (!game.fightCtrl) return;
    showSide(go, npc);
    // The traits count only for one with thisNpc; other shooters get by with the row, the level or
    // danger, and their own damage.
    const bool disciple = bool(npc.thisNpc);
    simpleButtleControll* hits = go.get<simpleButtleControll>();
    if (BulletMove* mover = go.get<BulletMove>())      // what only carries other bullets gets no bonus
        mover->speed = unitsASecond(row.buttleSpeed, disciple && hits ? npc.getAddAttr(AttrType::ammospeed) : 0);

    // The realm that the damage counts with differs below: for companions it is always 1 with a zone, and with a bullet unless a disciple
    // shoots it. Nor does a zone reach further when its picture grows.
    const auto set = [&](auto& hits, int realm) {
        hits.npcSkillCfg = &row;
        hits.npcSta = npc;
        hits.hate = damageOf(npc, row, realm);
        hits.critical = toInt(npc.Critical);
        if (!disciple) return;
        hits.critical += npc.getAddAttr(AttrType::critical);
        // Unlike the percent in damageOf, this raises the whole sum, his own damage included: 170
        // with 10 percent becomes 187.
        hits.hate = toLong((1 + double(elementBonus(npc, row.xi)) / 100) * double(hits.hate));
        // Set from 1, not multiplied, so an object with both a bullet and a zone, for which this
        // runs twice, doesn't grow twice.
        go.setLocalScale(1 + float(npc.getAddAttr(AttrType::ammorange)) / 100);
    };
    if (hits) {
        hits->throughNumbber = row.buttleThroughNum + (disciple ? npc.getAddAttr(AttrType::ammopass) : 0);
        hits->skillBulletLayer = sideOf(npc);
        set(*hits, npc.isEnemy() || disciple ? npc.jingjie : 1);
    }
    // No `else`: an object may have both parts, and each gets its own damage, perhaps at different
    // realms.
    if (simpleAreButtleControll* zone = go.get<simpleAreButtleControll>()) {
        zone->radiusLen = zone->baseRadiusLen;
        zone->skillBulletLayer = sideOf(npc);
        set(*zone, npc.isEnemy() ? npc.jingjie : 1);
    }
}
