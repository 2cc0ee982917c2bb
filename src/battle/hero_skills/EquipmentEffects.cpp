#include "battle/hero/BuffManager.h"
#include "battle/hero/charStatus.h"
#include "battle/monsters/monsterStatus.h"
#include "battle/skills/SkillObject_Base.h"
#include "core/Targets.h"
#include "core/pure/Global.h"
#include "engine/object/Time.h"

// What equipment sets off where a hit lands. Templates hold the numbers.

// One burst among the monsters around.
class HitBurst : public SkillObject_Base {
public:
    int buff = BUFF::NONE;             // for everyone it hits
    FIELDS_AFTER(SkillObject_Base, buff)

private:
    void begin() override { HitEnemy(); }

    Task HitEnemy() {
        co_await seconds(0.5f);
        for (const Ref<Object>& target : Helper::findTargetCircle(object(), attackRadius)) {
            monsterStatus* monster = target ? target->get<monsterStatus>() : nullptr;  // none: an earlier strike destroyed it
            if (!monster) continue;
            strike(*target);
            if (buff != BUFF::NONE) monster->buffManager->addBuff(buff, 0, 0, {}, {});
        }
    }
};

// Lightning that strikes one of the monsters around up to five times, as long as it lives.
class HitChain : public SkillObject_Base {
    void begin() override { HitEnemy(); }

    Task HitEnemy() {
        co_await seconds(0.5f);
        if (const Ref<Object> target = anyMonster()) {
            int left = 5;
            for (; left > 0 && target.sameUse() && target->need<monsterStatus>().HP > 0; --left) {
                object().setPosition(target->position());
                strike(*target);
                co_await seconds(Time::kStep);
            }
            if (left == 0) co_await realSeconds(0.1f);     // the last bolt is seen a moment longer, at any game speed
        }
        FinishSkillEffect();
    }

    Ref<Object> anyMonster() const {
        Targets monsters;
        for (const Ref<Object>& target : Helper::findTargetCircle(object(), attackRadius))
            if (target->get<monsterStatus>()) monsters.add(target);
        return monsters.empty() ? Ref<Object>() : monsters[Global::RDInt(0, monsters.count() - 1)];
    }
};

// A wall that protects the hero while he is near.
class HeroBarrier : public SkillObject_Base {
    void begin() override { CheckPlayer(); }

    Task CheckPlayer() {
        for (float time = 0; time < lifeTime; time += intervalTime) {
            if ((hero().object().position() - object().position()).length() < attackRadius)
                hero().buffManager->addBuff(BUFF::TianhePingzhang, 0, 0, {}, {});
            co_await seconds(intervalTime);
        }
    }
};

static const Registered<HitBurst> burst("HitBurst");
static const Registered<HitChain> chain("HitChain");
static const Registered<HeroBarrier> barrier("HeroBarrier");
