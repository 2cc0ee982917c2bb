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

// What the scripts of divine abilities share. Companions and NPC enemies cast twins of them, which are INpcSkills: the same
// motion, and of the hero's bonuses only the few that their scripts name, for enemies too.
class DivineArt : public IPlayerSkill {
public:
    // Mind arts that several scripts ask for, by what they give. The value of those for more of something is a number of bullets, which
    // need not be whole (see countOf); of the others it is a percentage.
    enum MindArt : int {
        kMoreSwords = 41108, kFasterSwords = 41109,
        kOftenFrost = 41204, kAlwaysFrost = 41208,     // frost swords lay frost, seven times in ten or always
        kLargerFrost = 41209, kFasterFrost = 41210, kMoreFrostSwords = 41212,
        kMoreFlames = 41308, kLargerFlames = 41309,
    };
    static float art(int id) { return ShenTongCtrl::getEquipXinFaAtton(id); }  // a mind art's value; 0 when it is not worn
    static bool wears(int id) { return ShenTongCtrl::hasEquipXinfa(id); }
    static float byArt(int id) { return 1 + art(id) / 100; }                   // the factor that its percentage makes
    static Vec2 walking() { return game.fightCtrl->getPlayerMoveDir(); }       // where the hero walks
    static int swordCases() { return game.fightCtrl->getZldgItemCount(91012); }  // of the room dungeon: each is a sword or dragon more

    // The way from `from` to the enemy nearest to the hero, of those within the radius about `centre`; without one, where he walks.
    static Vec2 aimFrom(const Object& centre, float radius, Vec2 from) {
        const Targets near = Helper::findTargetCircle(centre, radius);
        return near.empty() ? walking() : near[0]->position() - from;
    }
    static Vec2 aimFrom(const Object& centre, float radius) { return aimFrom(centre, radius, centre.position()); }

    // Calls visit(target) `number` times: with each of those near in turn, then with any of them again. If somebody is near, at least
    // once; if nobody is, with null.
    static void eachAim(const Targets& near, int number, auto&& visit) {
        for (int i = 0; i < std::max(number, near.empty() ? 0 : 1); ++i)
            visit(near.empty() ? nullptr : near[i < near.count() ? i : Global::RDInt(0, near.count() - 1)].get());
    }
    static void spin(Object& thing, float degreesASecond) { thing.setLocalAngle(thing.localAngle() + degreesASecond * Time::delta()); }
    static void enlarge(Object& thing, float factor) { thing.setLocalScale(thing.localScale() * factor); }

    // Make something from its template that isn't ready to hit: an effect, a carrier of bullets, or what its maker arms himself.
    static Object& hang(std::string_view name, Object& parent, float degrees = 0);     // below a parent
    static Object& show(std::string_view name, Vec2 at, float seconds = 0);            // by itself, for so long; 0: its maker gives it back

protected:
    int attr(int id) const { return hero().getAddAttr(id); }           // id: an AttrType
    // Bullets beside the row's. Of those that the hero's attribute gives only one in `share` counts.
    int moreBullets(int share = 1) const { return attr(AttrType::ammonumber) / share + ShenTongCtrl::getShenBinAttonBulletNum(row()); }
    int bullets(int mindArt) const { return row().buttleNum + moreBullets() + countOf(art(mindArt)); }     // in all
    float speed() const { return float(row().buttleSpeed) / 100; }     // the row's, units a second
    float haste() const { return 1 + float(hero().getBallisticSpeed() + hero().getSkillBallisticSpeed(row().id)) / 100; }  // factor of speed
    bool onBoard() const { return &caster() != &hero().object(); }     // a unit of the treasure board casts
    void gain(int buff, int stacks) const { hero().buffManager->addBuff(buff, 0, 0, {}, {}, stacks); }

    // The template of its bullets: `red` with a certain pet, `pale` where the player has set bullets to be pale, else the row's. Empty:
    // there is none of that look.
    std::string_view getButtlePre(std::string_view red, std::string_view pale = {}) const;
    Object& readied(Object& bullet) const;                              // size and pierce by ShenTongCtrl, which only a few arts have
    // The target works the damage out from the row, not from the bullet's `hate`. This multiplies what it finds.
    static void strengthen(simpleButtleControll& hit, float times) { hit.setSkAtton(XI::BUFF, (times - 1) * 100); }

    // Buffs for whom the bullet hits, in its first and its second place. Below 1 stack: one.
    static void lay(simpleButtleControll& hit, int buff, int stacks) { hit.buff = buff, hit.addbuffLay = stacks; }
    static void layToo(simpleButtleControll& hit, int buff, int stacks) { hit.buff1 = buff, hit.addbuffLay1 = stacks; }
    void mayBleed(simpleButtleControll& hit, int ownChance) const;      // by the chance in that attribute, else in that of all swords
    bool frostsFirst(simpleButtleControll& hit) const;                  // frost in the first place, if a constellation gives it
};

// Fire arts: what they hit burns.
class FireArt : public DivineArt {
protected:
    Object& alight(Object& bullet, bool stacks = true) const;           // stacks: as many at each hit as the row says; false: one
};

// Arts of frost swords.
class FrostArt : public DivineArt {
protected:
    // With what mind arts add: frost, and if `larger` size. The others widen their ring by that art.
    Object& chilled(Object& sword, bool larger = true) const;
    void feedsSwordQi(Object& sword) const;                             // gives the hero some at each hit, with weapon 317
};

// On templates of carriers: when one goes back to its pool, so does what hangs below it.
class Carrier : public Component {
public:
    void hidden() override { Helper::RemoveAllChildrenPool(object()); }
};
