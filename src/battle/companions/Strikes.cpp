#include "battle/companions/INpcSkill.h"
#include "battle/flow/FightCtrl.h"
#include "battle/hero/charStatus.h"
#include "battle/skills/simpleButtleControll.h"
#include "engine/base/Log.h"
#include "engine/data/FieldList.h"

// Skills of the one disciple who fights with her own body: she dashes and leaps.

class BodilyStrike : public INpcSkill {
protected:
    // The enemy nearest to the hero, else the hero.
    Ref<Object> target() const {
        Object* enemy = isPet() ? Helper::findTargetCircleJustOne(hero().object(), 10) : nullptr;
        return enemy ? enemy : &hero().object();
    }
    void endSkill() override { unit().holdBySkill(false); }
    void hidden() override { moving.stop(); }

    Tween moving;
};

// Skill 10701: through the target and 5.5 units beyond. The skill's object goes along and is the hit.
class npcSkill10701 : public BodilyStrike {
    Task DeploySkill() override {
        const Ref<Object> aimed = target();
        const Vec2 from = owner().position(), through = aimed->position();
        unit().holdBySkill(true);
        face(through);
        animate("run");
        object().setRight(through - from);
        simpleButtleControll& hit = hits(withTraits(object()));
        hit.buff = BUFF::BUFFREDUCESPEED;
        hit.buff1 = BUFF::YINGRUO;
        moving = moveTo(owner(), through + (through - from).unit() * 5.5f, 1.5f).ease(Ease::Linear);
        co_await moving.pending();
        if (aimed) face(aimed->position());
    }
    void step() override { follow(); }
};

// Skills 10702 to 10705: a leap onto the target. Nothing hits her in the air.
class npcSkill10702 : public BodilyStrike {
public:
    Ref<Object> par_jump, par_down;    // the take-off; the blast where she lands
    FIELDS(par_jump, par_down)

private:
    Task DeploySkill() override {
        constexpr int kStunning = 10704;   // skill
        const Vec2 targetPos = target()->position();
        unit().holdBySkill(true);
        unit().closeDamgeBox();
        face(targetPos);
        par_down->activate(false);
        par_jump->activate(true);
        co_await play("s1_1");
        unit().play("s1_2a", 1);
        moving = moveTo(owner(), targetPos, 1);
        co_await seconds(1);

        Log::debug("跳跃动作播放完毕");
        land();
        animate("run");
        par_down->setPosition(targetPos);
        par_down->activate(true);
        simpleButtleControll& hit = hits(withTraits(*par_down));
        if (row().id == kStunning) hit.buff = BUFF::XUANYUN;
        co_await seconds(1);
        endSkill();
        giveBack(object());
    }

    void land() {
        par_jump->activate(false);
        if (unit().boxcollider2D) unit().boxcollider2D->enable(true);
    }
    void endSkill() override {
        land();
        par_down->activate(false);
        BodilyStrike::endSkill();
    }
};
static const Registered<npcSkill10702> leap("npcSkill10702");  // for its templates, which set the fields

static const NpcRoster roster{
    {.ids = {10701}, .script = script<npcSkill10701>, .held = WhileHeld::Stops},
    {.ids = {10702, 10703, 10704, 10705}, .script = script<npcSkill10702>, .held = WhileHeld::Stops},
};
