#include "battle/flow/FightCtrl.h"
#include "battle/hero/BuffManager.h"
#include "battle/hero/charStatus.h"
#include "battle/hero_skills/TreasureSkill.h"
#include "battle/skills/BulletSetting.h"
#include "battle/skills/Permutation.h"
#include "battle/skills/SkillObject_Base.h"
#include "battle/skills/simpleButtleControll.h"
#include "core/FactroyManager.h"
#include "core/Targets.h"
#include "core/pure/Global.h"
#include "core/pure/Picks.h"
#include "engine/object/Time.h"
#include "engine/object/Tween.h"

// Winds, vortices and a formation that treasures call up. Their numbers stand in their templates.

// A wind that lets the skill throw enemies farther while it blows, and ends in a gust. When two overlap the first to end takes
// that from both.
class EscapeWind : public SkillObject_Base {
protected:
    void throwFarther(int percent) { hero().addSkillAttr(row().id, AttrType::beatback, percent); }
    void undo(charStatus& lentTo) override { lentTo.RemoveSkillAttrValue(row().id, AttrType::beatback); }
    void finish() override { FactroyManager::Despawn(makeVfx(), 1); }
};

class SkillObject_EyeWind : public EscapeWind {        // draws the common monsters in
    void begin() override {
        throwFarther(50);
        repeat("PullEnemies", 0, Time::kStep, [this] { PullEnemies(3); });
    }
};

class SkillObject_FollowWind : public EscapeWind {     // hurts around the hero
    void begin() override {
        throwFarther(20);
        repeat("DamageToEnemies", 0, intervalTime, [this] {
            FindEnemiesInRadius([this](Object& enemy) { strike(enemy, std::trunc(1.5 * row().hate)); });
        });
    }
    void frame() override { followHero(); }
};

class SkillObject_WindRing : public SkillObject_Base { // makes the hero and his bullets faster
    static inline Ref<SkillObject_WindRing> blowing;
    float baseSpeed = 0;

    void begin() override {
        // A ring that still blows ends first: else the speed that it lent would be kept as the hero's own.
        if (blowing && blowing != this && blowing->status) blowing->FinishSkillEffect();
        blowing = this;
        hero().addAttr(AttrType::ammospeed, 50);
        baseSpeed = hero().baseSpeed;
        hero().baseSpeed = baseSpeed * (1.5f + float(hero().getSkillAddAttr(row().id, AttrType::ATTR_NEWFABAO_ADDFLYSPEED)) / 100);
    }
    void frame() override { followHero(); }
    void undo(charStatus& lentTo) override {
        lentTo.reduceAttr(AttrType::ammospeed, 50);
        lentTo.baseSpeed = baseSpeed;
    }
};

class SkillObject_WildWind : public SkillObject_Base { // carries what ails one enemy to all
    void begin() override { repeat("SpreadBuff", 0, intervalTime, [this] { SpreadBuff(); }); }

    void SpreadBuff() {
        checkBuff.clear();
        FindEnemiesInRadius([this](Object& enemy) { CheckAllBuff(buffsOf(enemy)); });
        FindEnemiesInRadius([this](Object& enemy) {
            if (BuffManager* buffs = buffsOf(enemy))
                for (const int buff : checkBuff) buffs->addBuff(buff, 0, 0, {}, {});
        });
    }
    void CheckAllBuff(const BuffManager* buffs) {
        for (const int buff : {BUFF::LIUXUE, BUFF::ZHUOSHAO, BUFF::BINGSHUANG, BUFF::ZHONGDU})
            if (buffs && buffs->getBuffNum(buff) > 0 && !checkBuff.contains(buff)) checkBuff.add(buff);
    }
    List<int> checkBuff;               // kinds found
};

class SkillObject_Xumie : public SkillObject_Base {    // a vortex that draws the common monsters in
    void begin() override {
        repeat("PullEnemies", 0, Time::kStep, [this] { PullEnemies(5); });
        FactroyManager::Despawn(makeVfx(), lifeTime);
    }
};

// The void itself: it grows, bursts, and throws out three rings of swords.
class SkillObject_XumiePlus : public SkillObject_Base {
    void begin() override { collapse(); }

    Task collapse() {
        object().setLocalScale(1);                     // a bonus on range shows only as it grows
        scaleTo(object(), Vec2{2, 2} * wider(), 5);    // s
        co_await seconds(2.5f);
        FactroyManager::Despawn(makeVfx(), lifeTime - 2.5f);
        co_await seconds(2.5f);
        HideAnimator();
        FindEnemiesInRadius([this](Object& enemy) { strike(enemy, 2.0 * row().hate); });
        for (int volley = 0; volley < 3; ++volley) {
            CreateBullet(volley);
            co_await seconds(intervalTime);
        }
    }

    void CreateBullet(int num) {       // turned to where the hero aims: from him, not from the void
        const Targets near = Helper::findTargetCircle(object(), 5, 1);
        const Vec2 aim = near.empty() ? game.fightCtrl->getPlayerMoveDir() : near[0]->position() - hero().object().position();
        for (const float ring : Permutation::BulletPermutation360Data(12, 360, false)) {
            const float angle = aim.degrees() + ring + (num % 2 == 0 ? 15 : 0);  // each ring into the gaps of the last
            Object* sword = FactroyManager::CreactSkillBullet("SkillObject_XumiePlus_Bullet", object().position() + Vec2::towards(angle) * attackRadius, angle, true);
            if (!sword) return;
            FactroyManager::Despawn(sword, 2);
            BulletSetting::setBullet(*sword, row());
            simpleButtleControll& hits = sword->need<simpleButtleControll>();
            hits.buff = BUFF::LIUXUE;
            hits.addbuffLay = 10;
        }
    }
};

// A formation into which swords of thunder, water and fire keep falling.
class SkillObject_YujianZhen : public SkillObject_Base {
    struct Kind {
        XI xi;
        int buff;                      // one sword in five gives it
        const char* bulletPre;
    };
    static constexpr Kind kKinds[] = {
        {XI::LEI, BUFF::RUOLEI, "yujianshu_hc_lei"}, {XI::SHUI, BUFF::RUOSHUI, "yujianshu_hc_shui"}, {XI::HUO, BUFF::RUOHUO, "yujianshu_hc_huo"}};
    skillConfig rows[std::size(kKinds)];               // the row in each element

    void begin() override {
        for (size_t i = 0; i < std::size(kKinds); ++i) {
            rows[i] = row();
            rows[i].xi = std::to_string(int(kKinds[i].xi));
        }
        repeat("RandomCreateSword", 0, float(row().buttleInterval) / 1000, [this] { CreateSword(size_t(Global::RDInt(0, 2))); });
    }

    void CreateSword(size_t which) {
        const Kind& kind = kKinds[which];
        Object* sword = FactroyManager::CreactSkillBullet(kind.bulletPre, Helper::RandomCircle(object().position(), GetAttackRange(), 0.1f), 0, true);
        if (!sword) return;
        FactroyManager::Despawn(sword, 2.6f);
        sword->setLocalScale(wider());
        simpleButtleControll& hits = sword->need<simpleButtleControll>();
        hits.skillCfg = &rows[which];
        hits.throughNumbber = 9999;
        hits.setSkAtton(kind.xi, float(hero().getAttackAtton()));
        hits.hate = BulletSetting::getBulletHate(hero(), row());
        hits.buff = Global::byChance(20) ? kind.buff : BUFF::NONE;
        hits.addbuffLay = 1;
        strikeLate(*sword);
    }
};

static const Registered<SkillObject_EyeWind> eyeWind("SkillObject_EyeWind");
static const Registered<SkillObject_FollowWind> followWind("SkillObject_FollowWind");
static const Registered<SkillObject_WindRing> windRing("SkillObject_WindRing");
static const Registered<SkillObject_WildWind> wildWind("SkillObject_WildWind");
static const Registered<SkillObject_Xumie> vortex("SkillObject_Xumie");
static const Registered<SkillObject_XumiePlus> collapse("SkillObject_XumiePlus");
static const Registered<SkillObject_YujianZhen> formation("SkillObject_YujianZhen");
