#include "battle/flow/FightCtrl.h"
#include "battle/hero/BuffManager.h"
#include "battle/hero/MingZuo.h"
#include "battle/hero/ShenTongCtrl.h"
#include "battle/hero/charStatus.h"
#include "battle/hero/shenBinCtrl.h"
#include "battle/skills/BulletMove.h"
#include "battle/skills/BulletSetting.h"
#include "battle/skills/IPlayerSkill.h"
#include "battle/skills/Roster.h"
#include "battle/skills/simpleAreButtleControll.h"
#include "battle/skills/simpleButtleControll.h"
#include "config/SD.h"
#include "core/pure/Global.h"
#include "state/Player.h"

// Divine abilities of thunder.
class ThunderArt : public IPlayerSkill {
protected:
    static float art(int id) { return ShenTongCtrl::getEquipXinFaAtton(id); }
    static float larger() { return 1 + art(41507) / 100; }
    int bolts(int base) const {
        return base + hero().getAddAttr(AttrType::ammonumber) + ShenTongCtrl::getShenBinAttonBulletNum(row()) + toInt(art(41501)) + toInt(art(41504));
    }
    static void grow(simpleAreButtleControll& zone, float scale) {
        zone.object().setLocalScale(scale);
        zone.radiusLen = scale * zone.baseRadiusLen;
    }
};

// 40501, thunder waves: the hits that the hero lands pay for them.
class ShenBin40501 : public ThunderArt {
    static constexpr int kMostWaves = 5;
    int waves = 0;                     // under way

    Task DeploySkill() override {
        waves = 0;
        for (;; co_await seconds(0.2f)) {
            const int cost = hitsForAWave();
            if (hero().hateNum < cost) continue;
            const Targets near = Helper::findTargetCircle(hero().object(), 9);
            if (near.empty()) continue;
            const int number = bolts(3);
            if (getMingZuoLv(8785) >= 1) hero().num8785times += number;
            hero().hateNum -= cost;
            thank(cost);
            if (waves < kMostWaves) strike(chosen(near, number));
        }
    }

    static int hitsForAWave() {
        struct Saving { int hero, level, hits; };
        static constexpr Saving kSavings[] = {{8985, 4, 2},  {8986, 5, 8},  {8780, 3, 7},  {8988, 4, 95},
                                              {8989, 5, 98}, {8996, 4, 98}, {8997, 4, 98}, {17, 3, 40}};
        constexpr int kGuided = 3;     // kind of stage
        const int cost = game.fightCtrl->curStage().type == kGuided ? 5 : 100 - toInt(art(41506)) - toInt(art(41503));
        for (const Saving& saving : kSavings)
            if (getMingZuoLv(saving.hero) >= saving.level) return cost < saving.hits ? 1 : cost - saving.hits;
        return cost < 0 ? 1 : cost;
    }

    // A disciple whose lightning is on the hero may pay for the wave, and heal.
    void thank(int cost) {
        const buff* lightning = hero().buffManager->getBuff(BUFF::NPC_LEIGUANG);
        if (!lightning || !lightning->npc) return;
        const npcInfo& npc = *lightning->npc;
        if (chance(toInt(getShenTongEffect(npc, 7101002, 0)))) hero().hateNum += cost;
        if (!chance(toInt(getShenTongEffect(npc, 7101003, 0)))) return;
        const double healed = getShenTongEffect(npc, 7101003, 1) / 100 * double(npc.hp);
        hero().heal(float(healed));
        hero().freshHPSlider();
    }

    // Everyone near once, then any of them again.
    static List<Ref<Object>> chosen(const Targets& near, int number) {
        const bool onlyFirst = getMingZuoLv(8985) >= 5;
        List<Ref<Object>> targets;
        for (int i = 0; i < std::max(number, 1); ++i)
            targets.add(near[onlyFirst ? 0 : i < near.count() ? i : Global::RDInt(0, near.count() - 1)]);
        return targets;
    }

    Task strike(List<Ref<Object>> targets) {
        ++waves;
        for (const Ref<Object>& target : targets) {
            if (target) createButtle(target->position());
            co_await seconds(0.2f);
        }
        --waves;
    }

    void createButtle(Vec2 at) {
        Object& bolt = place(at, getButtlePre());
        simpleButtleControll& hit = hits(bolt);
        hit.throughNumbber = 999999999;
        hit.hate += hit.hate * std::max(0, hero().getAddAttr(759901)) / 100;
        if (hero().getAddAttr(739903) > 0) hit.hate *= 2;
        freeze(hit);
        if (getMingZuoLv(8100) >= 3) hit.callback = [this] { hero().buffManager->addBuff(BUFF::JIANQI, lasting(BUFF::JIANQI), 0, {}, {}, 5); };
        bolt.setLocalScale(larger() + float(hero().getBallisticRange()) / 100);
        giveBack(bolt, 1.2f);
    }
    static void freeze(simpleButtleControll& hit) {
        const bool five = shenBinCtrl::hasEquipShenBin(323) || getMingZuoLv(8766) >= 7, seven = shenBinCtrl::hasEquipShenBin(342);
        if (shenBinCtrl::hasEquipShenBin(316)) hit.buffHate = lasting(BUFF::BINGSHUANG);
        else if (!five && !seven) return;
        hit.buff = BUFF::BINGSHUANG;
        if (five || seven) hit.addbuffLay = seven ? 7 : 5;
    }
    static int lasting(int buff) { return toInt(SD::skillbuff_dic.at(buff).effectTime); }

    std::string_view getButtlePre() const {
        if (getMingZuoLv(8985) >= 2 || isLiFuPet(game)) return "bullet_40501_red";
        return getMingZuoLv(8988) >= 2 ? "bullet_40501_zi" : bulletName();
    }
};

// 40502, a field of thunder that goes with its caster.
class ShenBin40502 : public ThunderArt {
    Task DeploySkill() override {
        follow({0, 0.8f});
        const Ref<Object> field = shoot();
        simpleAreButtleControll& zone = field->need<simpleAreButtleControll>();
        for (;;) {
            grow(zone, larger() + float(hero().getBallisticRange()) / 100);
            co_await seconds(2);
            BulletSetting::setBullet(*field, row());
            const float shorter = (100 - float(hero().getReduceCD())) / 100 * (100 - ShenTongCtrl::getShenTongCDReduceAtton(row().id)) / 100;
            zone.checktick = std::max(0.1f, 0.3f * shorter);
        }
    }
    void step() override { follow({0, 0.8f}); }
};

// 40504, a fan of bolts. Where they stop thunder goes on until the cast ends.
class ShenBin40504 : public ThunderArt {
    List<Ref<Object>> listZhaoHuanWu;  // the thunder they left

    Task DeploySkill() override {
        const Targets near = Helper::findTargetCircle(caster(), 6);
        object().setRight(near.empty() ? game.fightCtrl->getPlayerMoveDir() : near[0]->position() - caster().position());
        const int number = bolts(row().buttleNum);
        for (const float angle : fan(number, float(15 * number))) {
            BulletMoveCanStop& mover = shoot(angle, game.skillBulletAlpha == 1 ? "bullet_40504_1_alpha" : "").need<BulletMoveCanStop>();
            mover.speed = float(row().buttleSpeed) / 100;
            mover.howTimeToStop = 0.25f;
            mover.callback = [this](Object& bolt) { onTriggerEnemy(bolt); };
        }
        co_return;
    }

    void onTriggerEnemy(Object& bolt) {
        Object& blast = place(bolt.position(), "bullet_40504_2");
        simpleAreButtleControll& zone = blast.need<simpleAreButtleControll>();
        for (const int effect : {2025, 209}) zone.hate += zone.hate * shenBinCtrl::jue(effect) / 100;
        grow(zone, blast.localScale().x * larger());
        listZhaoHuanWu.add(blast);
        giveBack(bolt);
    }
    void hidden() override {
        for (const Ref<Object>& blast : listZhaoHuanWu)
            if (blast.sameUse()) giveBack(blast);
        listZhaoHuanWu.clear();
    }
};

static const Roster roster{
    {.ids = {40501}, .script = script<ShenBin40501>},
    {.ids = {40502}, .script = script<ShenBin40502>},
    {.ids = {40504}, .script = script<ShenBin40504>},
};
