#pragma once
#include "battle/flow/FightCtrl.h"
#include "battle/hero/charStatus.h"
#include "battle/hero/fufaCtrl.h"
#include "battle/skills/BulletMove.h"
#include "battle/skills/IPlayerSkill.h"
#include "battle/skills/Roster.h"
#include "battle/skills/simpleButtleControll.h"
#include "battle/skills/simpleSkillSystem.h"
#include "core/FactroyManager.h"
#include "core/SceneHelper.h"
#include "core/pure/Global.h"
#include "engine/contact/Collider.h"
#include "engine/object/Time.h"
#include "state/records/oneFu.h"

// The skills of the core runes. Their bullets take their number, size and speed from the talisman's other runes.
class TalismanSkill : public IPlayerSkill {
protected:
    const fufaSkill& runes() const {                   // the talisman's attributes
        static const fufaSkill bare{oneFu{}};          // for a skill that was learnt without a talisman
        return hero().sksys->isFuFaSkill(row().id) ? talisman() : bare;
    }
    int bullets() const { return fufaCtrl::getBulletNum(row(), runes()); }
    float speed() const { return fufaCtrl::getMoveSpeed(row(), runes()); }

    Object& make(float degrees = 0, std::string_view name = {}) {  // at the skill's middle, not yet set up
        Object* made = FactroyManager::CreactSkillBullet(name.empty() ? bulletName() : name, &object(), object().position(), degrees, true);
        if (!made) throw Failure("skill " + std::to_string(row().id) + " has no bullet");
        return *made;
    }
    // Sets a made bullet up: damage, size and speed by the row and the runes.
    Object& arm(Object& bullet) const { return fufaCtrl::setBullet(bullet, row(), runes()), bullet; }

    // One direction for each enemy near, the rest anywhere.
    List<float> aims() const {
        const Targets near = enemiesWithin(6);
        List<float> angles;
        for (int i = 0; i < bullets(); ++i) angles.add(i < near.count() ? (near[i]->position() - object().position()).degrees() : Global::anyAngle());
        return angles;
    }
    void makeRing(float radius) {      // units
        for (const float angle : ring(bullets())) arm(make(angle)).moveAlong(radius);
        hero().setMaxFuNeng(10);       // as a ring of skill 8 does: see SkillBaGua::begin
    }
    void spin(int percentMore) {       // one step of the ring: 200 degrees a second, and faster by bonuses
        const int percent = 100 + hero().getBallisticSpeed() + hero().getSkillBallisticSpeed(row().id) + percentMore;
        object().setLocalAngle(object().localAngle() + Time::kStep * 200 * float(percent) / 100);
    }
};
