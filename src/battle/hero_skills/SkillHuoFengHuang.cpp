/*
 * The cast puts out the fires, starts the phoenix on its way and then lights the fires one by one,
 * in the order of listBomObj. Nothing waits for the flight: the pace of the fires comes from
 * interval() alone. Fires and phoenix are objects of the skill that each cast uses again, while
 * the lasting fires are placed anew.
 */
#include "battle/hero/charStatus.h"
#include "battle/skills/BulletSetting.h"
#include "battle/skills/IPlayerSkill.h"
#include "battle/skills/Roster.h"
#include "battle/skills/simpleAreButtleControll.h"
#include "engine/data/FieldList.h"
#include "engine/object/Tween.h"

// Skill 501, fire phoenix: it crosses the screen, and the ground catches fire bit by bit.
class SkillHuoFengHuang : public IPlayerSkill {
public:
    List<Ref<Object>> listBomObj;      // the fires
    Ref<Object> huoFengHuang;          // the phoenix
    FIELDS(listBomObj, huoFengHuang)

private:
    static constexpr int kLastingFire = 29066;     // perk

    Task DeploySkill() override {
        const bool burns = hero().getSkillAddAttr(row().id, AttrType::ATTR_NEWFABAO_ADDZHUOSHAO) > 0;
        for (const Ref<Object>& fire : listBomObj) fire->activate(false);
        flyAcross();
        for (const Ref<Object>& fire : listBomObj) {
            co_await interval();
            fire->activate(true);
            light(*fire, burns);
            if (level2() == kLastingFire) leaveFire(fire->position());
        }
    }

    void flyAcross() {                 // from beyond the view's left edge to beyond the right one
        huoFengHuang->setLocalPosition({-13.6f, 2.2f});
        huoFengHuang->activate(true);
        // The callback holds its own Ref to the bird and looks whether it still exists when the
        // flight ends.
        moveXTo(*huoFengHuang, 14, 2.5f).then([bird = huoFengHuang] { if (bird) bird->activate(false); });
    }
    void light(Object& fire, bool burns) {
        BulletSetting::setBullet(fire, row());
        // Set either way, since a fire used again would otherwise keep the buff of an earlier
        // cast.
        fire.need<simpleAreButtleControll>().buff = burns ? BUFF::ZHUOSHAO : BUFF::NONE;
    }
    void leaveFire(Vec2 at) {
        Object& fire = place(at, "fabao_dinglinghuo_hc2_2_3");
        // These burn even when ATTR_NEWFABAO_ADDZHUOSHAO is 0.
        fire.need<simpleAreButtleControll>().buff = BUFF::ZHUOSHAO;
        giveBack(fire, 7);
    }
};
static const Registered<SkillHuoFengHuang> phoenix("SkillHuoFengHuang");

static const Roster roster{{.ids = {501}, .script = script<SkillHuoFengHuang>}};
