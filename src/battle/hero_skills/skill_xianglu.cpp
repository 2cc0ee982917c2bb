#include "battle/flow/FightCtrl.h"
#include "battle/hero/ShenTongCtrl.h"
#include "battle/hero/charStatus.h"
#include "battle/skills/IPlayerSkill.h"
#include "battle/skills/Roster.h"
#include "core/FactroyManager.h"
#include "core/pure/Global.h"
#include "engine/contact/Collider.h"
#include "engine/data/FieldList.h"
#include "engine/object/Time.h"

// Smoke of the censer: swings out behind the hero's back, comes round to its aim in a bow, and flies on.
class bullet_xianglu : public Component {
public:
    static constexpr int rank = Rank::Movers;
    float trackRadius = 3;             // how far it swings out, units

    void Init(const skillConfig& row, const Ref<Object>& aim) {
        const Vec2 walk = game.fightCtrl->getPlayerMoveDir();
        skillConfig = &row;
        target = aim;
        startPos = object().position();
        midPos = startPos + Vec2::towards(walk.degrees() + 180 + Global::RDFloat(-90, 90)) * trackRadius;
        endPos = target ? target->position() : game.fightCtrl->player->position() + walk * 10;
        speedPercent = getBulletSpeed() / std::max(0.001f, (endPos - startPos).length());
        percent = 0;
        lastTick = gameClock.flyTimes;
        object().setLocalScale(1);
        object().need<Collider>().enable(false);
    }

    FIELDS(trackRadius)
    void step() override {
        if (!skillConfig) return;
        // A slow aim is followed; one that jumps away is let go.
        if (target && (target->position() - endPos).length() < 0.5f) endPos = target->position();
        if (percent < 1) flyBow();
        else object().moveAlong(getBulletSpeed() * Time::kStep);
        if (gameClock.flyTimes - lastTick > 2) FactroyManager::Despawn(&object());
    }

private:
    void flyBow() {
        percent = std::min(1.f, percent + speedPercent * Time::kStep);
        if (percent >= 0.3f) object().need<Collider>().enable(true);
        const Vec2 a = startPos + (midPos - startPos) * percent, b = midPos + (endPos - midPos) * percent;
        const Vec2 way = a + (b - a) * percent - object().position();
        const Vec2 right = object().right();
        object().setPosition(object().position() + way.unit() * std::min(way.length(), getBulletSpeed() * Time::kStep));
        object().setRight(right + (way - right) * 0.8f);
    }
    float getBulletSpeed() const {     // units a second
        const charStatus& hero = *game.fightCtrl->chinfo;
        const int points = hero.getBallisticSpeed() + hero.getSkillBallisticSpeed(skillConfig->id);
        return float(skillConfig->buttleSpeed) / 100 * (1 + float(points) / 100) * (1 + ShenTongCtrl::getEquipXinFaAtton(41109) / 100);
    }

    const struct skillConfig* skillConfig = nullptr;
    Ref<Object> target;
    Vec2 startPos, midPos, endPos;     // of the curve that it flies
    float speedPercent = 0;            // share of the curve a second
    float percent = 0;                 // share of the curve flown
    double lastTick = 0;               // s, when the flight began
};
static const Registered<bullet_xianglu> smoke("bullet_xianglu");

// Skill 21, the censer: a volley twice a second, all at the enemy that was nearest when it was lit, even after its death.
class skill_xianglu : public IPlayerSkill {
    Task DeploySkill() override {
        for (const Ref<Object> target = nearest(9);;) {
            ShowBullet(target);
            co_await seconds(0.5f);
        }
    }

    void ShowBullet(const Ref<Object>& target) {
        const Vec2 sendDir = target ? (target->position() - object().position()).unit() : game.fightCtrl->getPlayerMoveDir();
        for (int i = count(); i > 0; --i) {
            Object& bullet = shootTo(sendDir);
            bullet.setLocalPosition(-sendDir);
            bullet.need<bullet_xianglu>().Init(row(), target);
        }
    }
};

static const Roster roster{{.ids = {21}, .script = script<skill_xianglu>}};
