/*
 * Lays one burning zone at the cast and moves the skill to the hero again on every step. The row
 * and a bonus choose the buff that the zone carries, and the perk adds healing, eruptions or
 * flames, or nothing. Flames take a longer path: their touches are passed back to this object,
 * which puts slowing ground on the enemy in place of the flame.
 */
#include "battle/flow/FightCtrl.h"
#include "battle/hero/charStatus.h"
#include "battle/hero_skills/TreasureSkill.h"
#include "battle/skills/BulletMove.h"
#include "battle/skills/BulletParts.h"
#include "battle/skills/Roster.h"
#include "battle/skills/simpleAreButtleControll.h"
#include "battle/skills/simpleButtleControll.h"
#include "core/pure/Global.h"
#include <ranges>

// Skills 1001 and 40686, the two ways to fuse skill 10: molten ground that goes with the hero.
class SkillYongYanShu_hc : public TreasureSkill {
public:
    static void messages(auto&& on) { on("onTriggerEnemy2", &SkillYongYanShu_hc::onTriggerEnemy2); }

private:
    enum Perk { Healing = 27064, Eruptions = 27065, Flames = 27066 };

    Task DeploySkill() override {
        follow({0, 0.9f});
        Object& lava = shoot();
        simpleAreButtleControll& zone = lava.need<simpleAreButtleControll>();
        if (row().id == 40686) zone.buff = BUFF::RONGLIANDIMIAN;
        // Checked second so that it wins: with the bonus, 40686 gives up RONGLIANDIMIAN for
        // ZHUOSHAO. Row 1001 without the bonus keeps whatever buff the zone came with.
        if (hero().getSkillAddAttr(1001, AttrType::ATTR_NEWFABAO_ADDZHUOSHAO) > 0) zone.buff = BUFF::ZHUOSHAO;  // in its place
        switch (hero().getPoSkillFabaoLv2Entries(1001)) {      // also for 40686. They begin late
            case Healing: zone.callback = [] { game.fightCtrl->addCharStatusHP(5); }; break;
            case Eruptions: repeat("erupt", 15, 2, [this] { erupt(); }); break;
            case Flames: repeat("sendFlames", 4, 2, [this] { sendFlames(); }); break;
        }
        co_await keepUp(lava);
    }
    void step() override { follow({0, 0.9f}); }

    void erupt() {
        Object& burst = place(object().position(), "fabao_yongyanshu_hc2_2_2");
        hits(burst).setSkAtton(XI::QI, 200);
        giveBack(burst, 3);
    }

    // ---- Flames that fly at enemies and leave them on burning ground
    void sendFlames() {
        int left = Global::RDInt(1, 3);
        const Targets near = enemiesWithin(5);
        for (const Ref<Object>& enemy : std::views::reverse(near)) {  // the nearest stand in the lava already
            // At 2, the two farthest enemies get a flame each and the third pass returns. With
            // fewer enemies than flames the loop simply runs out, so no enemy gets two.
            if (left-- <= 0) return;
            Object& flame = place(object().position(), "fabao_yongyanshu_hc2_2_3_1");
            flame.setRight(enemy->position() - flame.position());
            flame.getBelow<BulletMove>()->speed = 7;
            tellTouches(flame, object());
            giveBack(flame, 3);        // it may miss
        }
    }
    void onTriggerEnemy2(const triggerEnemy& touch) {
        giveBack(touch.playerBullet->top());   // the relay sits below the flame
        Object& ground = place(touch.target->position(), "fabao_yongyanshu_hc2_2_3_2");
        // The parent has to change first: the offset and scale below are local, so they count from
        // the enemy, and the ground then moves along with it.
        ground.moveTo(touch.target.get());
        ground.setLocalPosition({0, 0.4f});
        ground.setLocalScale(Helper::isBoss(*touch.target) ? 2 : 1);
        simpleAreButtleControll& zone = ground.need<simpleAreButtleControll>();
        zone.buff = BUFF::MONSTER_REDUCESPEED3;
        zone.baseRadiusLen = zone.radiusLen = 0.4f;
        giveBack(ground, 3.2f);
    }
};

static const Roster roster{{.ids = {1001, 40686}, .script = script<SkillYongYanShu_hc>}};
