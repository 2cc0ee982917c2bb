#pragma once
#include "battle/companions/INpcSkill.h"
#include "battle/flow/FightCtrl.h"
#include "battle/hero/BuffManager.h"
#include "battle/hero/Growth.h"
#include "battle/hero/MingZuo.h"
#include "battle/hero/ShenTongCtrl.h"
#include "battle/hero/charStatus.h"
#include "battle/hero/shenBinCtrl.h"
#include "battle/skills/BulletMove.h"
#include "battle/skills/BulletSetting.h"
#include "battle/skills/IPlayerSkill.h"
#include "battle/skills/Roster.h"
#include "battle/skills/StrikeWindow.h"
#include "core/FactroyManager.h"
#include "core/Layers.h"
#include "core/SceneHelper.h"
#include "core/pure/Global.h"
#include "engine/data/FieldList.h"
#include "state/Player.h"

// What the scripts of divine abilities share. Their twins, which companions and NPC enemies cast, are INpcSkills: the same
// motion, none of the hero's mind arts and buffs.
class DivineArt : public IPlayerSkill {
public:
    static float art(int id) { return ShenTongCtrl::getEquipXinFaAtton(id); }  // a mind art's value; 0 when it is not worn
    static bool wears(int id) { return ShenTongCtrl::hasEquipXinfa(id); }
    static float byArt(int id) { return 1 + art(id) / 100; }
    static Vec2 walking() { return game.fightCtrl->getPlayerMoveDir(); }
    static int roomGifts() { return game.fightCtrl->getZldgItemCount(91012); }  // each is one more sword or dragon

    // Towards the first enemy near `centre`, measured from `from`; else where the hero walks.
    static Vec2 aimFrom(const Object& centre, float radius, Vec2 from) {
        const Targets near = Helper::findTargetCircle(centre, radius);
        return near.empty() ? walking() : near[0]->position() - from;
    }
    static Vec2 aimFrom(const Object& centre, float radius) { return aimFrom(centre, radius, centre.position()); }

    // Each of those near once, then any of them again: at least one. Without anyone, so many times null.
    static void eachAim(const Targets& near, int number, auto&& visit) {
        for (int i = 0; i < std::max(number, near.empty() ? 0 : 1); ++i)
            visit(near.empty() ? nullptr : near[i < near.count() ? i : Global::RDInt(0, near.count() - 1)].get());
    }
    static void spin(Object& thing, float degreesASecond) { thing.setLocalAngle(thing.localAngle() + degreesASecond * Time::delta()); }
    static void enlarge(Object& thing, float factor) { thing.setLocalScale(thing.localScale() * factor); }

    // What is only seen, carried or armed later: below a parent, or by itself for so many seconds.
    static Object& hang(std::string_view name, Object& parent, float degrees = 0);
    static Object& show(std::string_view name, Vec2 at, float seconds = 0);

protected:
    int attr(int id) const { return hero().getAddAttr(id); }
    int moreBullets(int share = 1) const { return attr(AttrType::ammonumber) / share + ShenTongCtrl::getShenBinAttonBulletNum(row()); }
    int bullets(int mindArt) const { return row().buttleNum + moreBullets() + countOf(art(mindArt)); }
    float speed() const { return float(row().buttleSpeed) / 100; }
    float haste() const { return 1 + float(hero().getBallisticSpeed() + hero().getSkillBallisticSpeed(row().id)) / 100; }
    bool onBoard() const { return &caster() != &hero().object(); }
    void gain(int buff, int stacks) const { hero().buffManager->addBuff(buff, 0, 0, {}, {}, stacks); }

    // The bullet that the red pet, or the option of pale bullets, puts in place of the row's. Empty: that one has none.
    std::string_view getButtlePre(std::string_view red, std::string_view pale = {}) const;
    Object& readied(Object& bullet) const;                              // size and pierce as divine abilities have them
    // The target works the damage out from the row; this is what makes a single bullet stronger than that.
    static void strengthen(simpleButtleControll& hit, float times) { hit.setSkAtton(XI::BUFF, (times - 1) * 100); }
    static void empower(simpleButtleControll& hit, int ofElement);      // by the weapon effect of an element, and by that of all

    static void lay(simpleButtleControll& hit, int buff, int stacks) { hit.buff = buff, hit.addbuffLay = stacks; }
    static void layToo(simpleButtleControll& hit, int buff, int stacks) { hit.buff1 = buff, hit.addbuffLay1 = stacks; }
    void mayBleed(simpleButtleControll& hit, int ownChance) const;      // by the chance in that attribute, else in that of all swords
    bool frostsFirst(simpleButtleControll& hit) const;                  // if a constellation gives that; false: none does
};

// Fire arts: what they hit burns.
class FireArt : public DivineArt {
protected:
    Object& alight(Object& bullet, bool stacks = true) const;
};

// Arts of frost swords.
class FrostArt : public DivineArt {
protected:
    Object& chilled(Object& sword, bool larger = true) const;
    void feedsSwordQi(Object& sword) const;                             // with weapon 317, at each hit
};

// Takes the pooled things that it carries back with it.
class Carrier : public Component {
public:
    void hidden() override { Helper::RemoveAllChildrenPool(object()); }
};
