#include "battle/flow/FightCtrl.h"
#include "battle/hero/charStatus.h"
#include "battle/skills/BulletMove.h"
#include "battle/skills/IPlayerSkill.h"
#include "battle/skills/Roster.h"
#include "battle/skills/simpleButtleControll.h"
#include "core/Layers.h"
#include "core/pure/Global.h"
#include "engine/base/Log.h"
#include "engine/object/Time.h"

// Throws at the enemies around, the rest anywhere.
class ThrowsAround : public IPlayerSkill {
protected:
    // An enemy in reach gets its throw even when count() is 0. `special` makes each what its skill wants.
    template <class Enemies, class Special>
    void throwAt(const Enemies& enemies, Special&& special) {
        int thrown = 0;
        for (const Ref<Object>& enemy : enemies) {
            special(shootAt(*enemy));
            if (++thrown >= count()) return;
        }
        for (; thrown < count(); ++thrown) special(shoot(float(Global::RDInt(0, 360))));
    }
};

// Skill 7: rings that turn back to where they were thrown from, and fly on beyond.
class SkillLiangYiHuan : public ThrowsAround {
    Task DeploySkill() override {
        const Vec2 home = caster().position();
        throwAt(enemiesWithin(6), [](Object&) {});
        co_await seconds(0.6f);
        object().eachChild([home](Object& ring) { ring.setRight(home - ring.position()); });
    }
};

// Skill 12: arrows that bounce off the edges of the view. They also find enemies beyond it.
class SkillLongYaGong : public ThrowsAround {
    Task DeploySkill() override {
        List<Ref<Object>> enemies;
        eachWithin(object().position(), 6, On::Monster, [&](Object& enemy) {
            if (enemy.tag == "Enemy") enemies.add(enemy);  // others on that layer are no targets
        });
        throwAt(enemies, [](Object& arrow) { hits(arrow).setIsWindowReflex(true); });
        co_return;
    }
};

// Skill 15: crosses of blades, one after another.
class SkillSiLiKou : public IPlayerSkill {
    Task DeploySkill() override {
        for (int cross = 0; cross < count(); ++cross) {
            co_await seconds(0.1f);
            for (const float angle : {45, 135, 225, 315}) shoot(angle).moveAlong(1);
        }
    }
};

// A mountain rises from the hero, each piece faster than the last, and comes down. No skill casts it yet: a template may
// carry it.
class SkillKunLunShan : public IPlayerSkill {
    struct kunlunshang {
        Ref<Object> buttle;
        double sendTick;               // s
    };

    Task DeploySkill() override {
        List<kunlunshang> listButtle;
        for (int i = 0; i < count(); ++i) {
            co_await seconds(0.06f);
            listButtle.add({send(float(10 + i)), Time::now()});
        }
        Log::debug("所有第1阶段结束");     // all are up
        for (const kunlunshang& piece : listButtle) {      // one a step
            co_await seconds(std::max(float(piece.sendTick + 0.5 - Time::now()), Time::kStep));
            if (!piece.buttle.sameUse()) continue;
            piece.buttle->setRight({0, -1});
            piece.buttle->need<BulletMove>().speed = 10;
        }
    }

    Object& send(float speed) {
        Object& piece = shootTo({game.fightCtrl->getPlayerIsRight() ? 0.5f : -0.5f, 2});
        piece.setPosition(hero().object().position());
        piece.need<BulletMove>().speed = speed;
        return piece;
    }
};
static const Registered<SkillKunLunShan> mountain("SkillKunLunShan");

static const Roster roster{
    {.ids = {7}, .script = script<SkillLiangYiHuan>},
    {.ids = {12}, .script = script<SkillLongYaGong>},
    {.ids = {15}, .script = script<SkillSiLiKou>},
};
