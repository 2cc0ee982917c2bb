/*
 * Three hero skills run as coroutines: each DeploySkill() shoots its bullets, waits with co_await,
 * then changes those already in flight. Where a bullet is kept as a Ref over such a wait,
 * sameUse() tells whether it is still the same one before it is steered or switched. In two of the
 * skills level2() picks the perk's bullet or buff. The roster at the end ties each class to its
 * skill id.
 */
#include "battle/flow/FightCtrl.h"
#include "battle/hero/BuffManager.h"
#include "battle/hero/charStatus.h"
#include "battle/skills/BulletMove.h"
#include "battle/skills/BulletParts.h"
#include "battle/skills/BulletSetting.h"
#include "battle/skills/IPlayerSkill.h"
#include "battle/skills/Roster.h"
#include "battle/skills/simpleButtleControll.h"
#include "core/pure/Global.h"
#include "engine/object/Tween.h"

// Skill 701: rings are thrown all around, one by one, and come back to where it began.
class SkillLiangYiHuan_hc : public IPlayerSkill {
    static constexpr float kOut = 0.6f, kBack = 0.8f;  // s
    // Taken once, before the first throw, and shared by the rings of the cast, so they turn to
    // this spot even if the caster has walked on.
    Vec2 home;

    Task DeploySkill() override {
        home = caster().position();
        for (const float angle : fan(row().buttleNum, 360)) {  // bonuses on the number of bullets don't count
            // Not awaited: each ring runs its own coroutine while the loop goes on to throw the
            // next.
            fly(angle);
            co_await interval();
        }
    }

    Task fly(float angle) {
        const Ref<Object> thrown = send(angle);
        co_await seconds(kOut);
        if (!thrown.sameUse()) co_return;
        thrown->setRight(home - thrown->position());
        // Over kBack this makes 20 * 0.8 = 16 units, so a ring that turns nearer than that flies
        // on past home.
        thrown->need<BulletMove>().speed = 20;     // units a second
        giveBack(thrown, kBack);
    }

    Object& send(float angle) {
        // Perk rings start at scale 0 and reach full size after kOut, just as they turn back. The
        // default ring skips this and gets no buff here.
        const auto growing = [&](const char* bullet, int buff) -> Object& {
            Object& thrown = shoot(angle, bullet);
            thrown.setLocalScale(0);
            scaleTo(thrown, {1, 1}, kOut);
            hits(thrown).buff = buff;
            hits(thrown).addbuffLay = 1;
            return thrown;
        };
        switch (level2()) {
            case 24065: return growing("fabao_guiyihuan_hc2_2_2", BUFF::MONSTER_REDUCESPEED3);
            case 24066: return growing("fabao_guiyihuan_hc2_2_3_2", BUFF::MONSTER_LAOYING);
            default: return shoot(angle);
        }
    }
};

// Skill 1201: blades that bounce between the edges of the view. Every 5 s a lost one is replaced.
class SkillLongYaGong_hc : public IPlayerSkill {
    Task DeploySkill() override {
        for (int i = count(); i > 0; --i) send();
        for (;;) {
            co_await seconds(5);
            int flying = 0;
            constexpr bool kHiddenToo = false;
            object().eachBelow<simpleButtleControll>([&](simpleButtleControll&) { ++flying; }, kHiddenToo);
            // At most one blade comes back a round: with 3 of 5 flying it takes two rounds, 10 s,
            // and the others are renewed only in a round that finds none lost.
            if (flying < count()) send();
            else object().eachBelow<simpleButtleControll>([&](simpleButtleControll& blade) { renew(blade); }, kHiddenToo);
        }
    }

    void send() { hits(shoot(float(Global::RDInt(0, 360)))).setIsWindowReflex(true); }
    void renew(simpleButtleControll& blade) {      // as strong as the hero is by now
        BulletSetting::setBullet(blade.object(), row());
        blade.setIsWindowReflex(true);
    }
};

// Skill 601: three palms draw the enemies together, then strike.
class SkillQiJingZhang_hc : public IPlayerSkill {
    Task DeploySkill() override {
        List<Ref<Object>> palms;
        for (const float angle : ring(3)) palms.add(open(angle));
        co_await seconds(3);

        for (const Ref<Object>& palm : palms)
            if (palm.sameUse()) strikes(*palm, true);
        co_await seconds(2);
        for (const Ref<Object>& palm : palms) giveBack(palm);
    }

    Object& open(float angle) {
        const int perk = level2();
        Object& palm = shoot(angle, perk == 23064 ? "fabao_qijingzhang_hc2_2_1" : perk == 23066 ? "fabao_qijingzhang_hc2_2_3" : "");
        // The move goes along the shot's angle, so it must come before the angle is cleared, or
        // the palms would not spread.
        palm.moveAlong(6);
        palm.setAngle(0);
        AdsorbEnemy& pull = palm.getOrAdd<AdsorbEnemy>();
        pull.radisLen = 3;
        pull.lastAdsorbTick = pull.IntervalTime = 0.5f;    // at once, and again
        // Needs the AdsorbEnemy added above. The collider stays off while the palm pulls.
        strikes(palm, false);

        // Rolled for each palm, so one cast can mix palms with and without the buff.
        if (perk == 23064 && Global::byChance(51)) hits(palm).buff = BUFF::ZHONGDU;
        if (perk == 23065 && Global::byChance(86)) hits(palm).buff = BUFF::CHENGMO;
        if (perk == 23066) hits(palm).callback = [] { game.fightCtrl->chinfo->buffManager->addBuff(BUFF::ZHILIAO, 0, 0, {}, {}); };
        return palm;
    }

    static void strikes(Object& palm, bool now) {  // or pulls
        palm.need<Collider>().enable(now);
        palm.need<AdsorbEnemy>().enable(!now);
        palm.find("pull")->activate(!now);
        palm.find("strike")->activate(now);
    }
};

static const Roster roster{
    {.ids = {601}, .script = script<SkillQiJingZhang_hc>},
    {.ids = {701}, .script = script<SkillLiangYiHuan_hc>},
    {.ids = {1201}, .script = script<SkillLongYaGong_hc>},
};
