#include "battle/companions/INpcSkill.h"
#include "battle/flow/FightCtrl.h"
#include "battle/hero/HeroSteps.h"
#include "battle/hud/FightTopUI.h"
#include "battle/monster_skills/DangerMark.h"
#include "battle/monster_skills/guardCheck.h"
#include "engine/base/Log.h"
#include "engine/data/FieldList.h"

// What NPC bosses do beside throwing things.

// The boss rises under a cover and attacks from there. When the cover breaks in time, the boss falls and is dazed. Its animations:
// skill1a rising, 1b under the cover, 1c falling, 1f dazed; 1e coming down with the cover whole.
class ShieldPhase : public INpcSkill {
protected:
    virtual Task attack() = 0;         // runs beside the rest, from the cast until the cover breaks

private:
    static constexpr Vec2 kMiddle{0, 2};           // of the unit's body, from its feet

    Task DeploySkill() override {
        MAX_FHZ_HP = int64_t(row().fhzhp) * row().fhzHPadd;
        broken = false;
        unit().holdBySkill(true);
        unit().fangHuZhaoHP = double(MAX_FHZ_HP);
        showBar(true);
        attack();
        co_await play("skill1a");
        animate("skill1b");
        fhz = hang("bullet_monster_8888001_1");
    }

    void step() override {
        if (broken || unit().buffStacks(BUFF::XUANYUN)) return;        // a cover can't break while the boss is dazed otherwise
        const double left = unit().fangHuZhaoHP;
        if (FightTopUI* ui = screen()) ui->freshBossFHZHPSlider(float(left / double(MAX_FHZ_HP)), left, MAX_FHZ_HP, unit().buffManager.get());
        if (left > 0) return;
        broken = true;
        stopTasks();
        showBar(false);
        addStacks(*unit().buffManager, BUFF::XUANYUN);
        giveBack(fhz);
        giveBack(hang("bullet_monster_8888001_2"), 1.5f);
        fall(unit());
    }

    void endSkill() override {
        if (broken) return;
        giveBack(fhz);
        unit().fangHuZhaoHP = 0;
        showBar(false);
        land(unit());
    }

    // Both outlast the cast, so they know only the boss.
    static Task fall(NpcStatus& boss) {
        co_await seconds(boss.play("skill1c", 1));
        boss.play("skill1f", 0);
        boss.setXuanYuan();
    }
    static Task land(NpcStatus& boss) {
        co_await seconds(boss.play("skill1e", 1));
        boss.holdBySkill(false);
    }

    Object& hang(std::string_view effect) const {      // on the unit
        Object& made = place({}, effect);
        made.moveTo(&owner(), Object::Keep::Local);
        made.setLocalPosition(kMiddle);
        return made;
    }
    static FightTopUI* screen() { return game.fightCtrl->topUI.get(); }
    static void showBar(bool shown) {
        if (FightTopUI* ui = screen()) ui->showFangHuZhaoSlider(shown);
    }

    int64_t MAX_FHZ_HP = 0;            // the cover's full points
    Ref<Object> fhz;                   // the cover's picture
    bool broken = false;
};

// Skill 43: thorns in five widening rings, which go with the cast, then around the hero again and again. Those outlast it.
class skillNpc8888003 : public ShieldPhase {
    Task attack() override {
        constexpr float kTick = 0.6f;                          // s
        Log::debug("88888003技能deploySkill");                  // on purpose one 8 too many
        for (int number = 3; number <= 15; number += 3) {      // so many thorns, as many units away
            co_await seconds(kTick);
            for (const float angle : ring(number)) thorn(object().position() + Vec2::towards(angle) * float(number)).moveTo(&object());
        }
        for (co_await seconds(kTick);;) {                      // that tick passes without thorns
            co_await seconds(2 * kTick);
            for (const float angle : {45.f, 135.f, 225.f, 315.f}) thorn(hero().object().position() + Vec2::towards(angle) * 4.2f);
        }
    }

    Object& thorn(Vec2 at) const {
        constexpr float kRadius = 1.1f, kWarning = 0.9f;       // units, as the thorn's collider; s
        Object& made = plain(place(at, "bullet_monster_8888001_4"));
        made.need<DangerMark>().fill(kRadius, kWarning);
        strikeBetween(made, kWarning, kWarning + 0.4f);
        made.need<DangerMark>().after(kWarning, [&made] { made.need<DangerMark>().strike(); });
        giveBack(made, 2.5f);
        return made;
    }
};

// Skills 44 and 49: a wave of monsters every 2 s. With 49 the boss also heals a hundredth of its hit points each second.
class skillNpc44 : public ShieldPhase {
    Task attack() override {
        const bool heals = row().id == 49;
        const int freshWaveId = heals ? 88102 : 88101;
        for (int second = 1;; ++second) {
            co_await seconds(1);
            if (second % 2 == 0) game.fightCtrl->addMonsterWave(freshWaveId, 0, 0, 0);  // as strong as in its row
            if (heals) heal();
        }
    }

    void heal() const {
        NpcStatus& boss = unit();
        boss.addHP(std::trunc(boss.MAXHP / 100));
        if (boss.isBoss()) game.fightCtrl->freshBossHPSlider(float(boss.HP / boss.MAXHP), boss.HP, boss.MAXHP, &*boss.buffManager, false);
    }
};

// Skills 46 and 51: monsters appear half way to the hero.
class NpcSkill46 : public INpcSkill {
public:
    List<Ref<Object>> listVecs;        // a monster appears at each
    FIELDS(listVecs)

private:
    Task DeploySkill() override {
        const int monsterID = row().id == 46 ? 88807 : 88808;
        const Vec2 target = hero().object().position();
        object().setRight(target - object().position());
        object().moveAlong((target - owner().position()).length() / 2);
        for (const Ref<Object>& marker : listVecs) game.fightCtrl->freshMonsterOnPostion(monsterID, marker->position(), &hero().object());
        co_return;
    }
};
static const Registered<NpcSkill46> summons("NpcSkill46");

// Skill 47: a breath at where the hero stood, for 3 s.
class NpcSkill47 : public INpcSkill {
public:
    Ref<Object> parButtle;             // the breath, part of the template
    FIELDS(parButtle)

private:
    Task DeploySkill() override {
        const Vec2 target = hero().object().position();
        unit().holdBySkill(true);
        FartparticleCollision& partScript = parButtle->need<FartparticleCollision>();
        partScript.hate = row().getHate(unit().jingjie);
        partScript.ownerMonster = owner();
        parButtle->setRight(target - owner().position());
        parButtle->activate(true);
        animate("skill2");
        face(target);
        co_await seconds(3);
        endSkill();
    }
    void endSkill() override {
        if (!parButtle->active()) return;
        parButtle->activate(false);
        unit().holdBySkill(false);
    }
};
static const Registered<NpcSkill47> breath("NpcSkill47");
class NpcSkill45 : public NpcSkill47 {};           // unused: the same under another name
static const Registered<NpcSkill45> sameBreath("NpcSkill45");

static const NpcRoster roster{
    {.ids = {43}, .script = script<skillNpc8888003>},
    {.ids = {44, 49}, .script = script<skillNpc44>},
    {.ids = {46, 51}, .script = script<NpcSkill46>, .lift = 1},
    {.ids = {47}, .script = script<NpcSkill47>, .lift = 1},
};
