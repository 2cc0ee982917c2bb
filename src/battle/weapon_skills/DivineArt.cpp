/*
 * Makes the objects of divine abilities and writes look, size and buffs onto their bullets.
 * Objects start at scale 1; callers arm them, then the fire and frost helpers add buffs and size.
 * A bullet has two buff places, and a later write to one replaces what it held.
 */
#include "battle/weapon_skills/DivineArt.h"
#include "core/pure/Global.h"

static const Registered<Carrier> carrierEntry("Carrier");

static Object& fresh(Object* thing, std::string_view name) {
    if (!thing) throw Failure("a divine ability lacks " + std::string(name));
    // enlarge() multiplies, so a size left from earlier use would carry over.
    thing->setLocalScale(1);
    return *thing;
}

Object& DivineArt::hang(std::string_view name, Object& parent, float degrees) {
    return fresh(FactroyManager::CreactSkillBullet(name, &parent, parent.position(), degrees, true), name);
}

Object& DivineArt::show(std::string_view name, Vec2 at, float seconds) {
    Object& thing = fresh(FactroyManager::CreactSkillBullet(name, at, 0, true), name);
    if (seconds > 0) giveBack(thing, seconds);
    return thing;
}

std::string_view DivineArt::getButtlePre(std::string_view red, std::string_view pale) const {
    if (!red.empty() && isLiFuPet(game)) return red;
    return !pale.empty() && game.skillBulletAlpha == 1 ? pale : bulletName();
}

Object& DivineArt::readied(Object& bullet) const {
    ShenTongCtrl::setBullet(hero(), row(), bullet, &hits(bullet), nullptr);
    return bullet;
}

void DivineArt::mayBleed(simpleButtleControll& hit, int ownChance) const {
    // The own chance replaces the shared one, not adds to it: 20 beside 30 gives 20.
    const int percent = attr(ownChance) >= 1 ? attr(ownChance) : attr(AttrType::ATTR_72103);
    if (percent >= 1 && Global::byChance(percent)) layToo(hit, BUFF::LIUXUE, 1);
}

bool DivineArt::frostsFirst(simpleButtleControll& hit) const {
    const bool alone = gift(Gift::SwordsFreeze);       // no bleeding beside it
    // Nothing is laid here, so the first place stays free for the caller.
    if (!alone && !gift(Gift::SwordsFreezeAndBleed)) return false;
    lay(hit, BUFF::BINGSHUANG, 5);
    if (!alone) layToo(hit, BUFF::LIUXUE, row().getCastEffect());
    return true;
}

Object& FireArt::alight(Object& bullet, bool stacks) const {
    lay(hits(bullet), BUFF::ZHUOSHAO, stacks ? row().getCastEffect() : 0);
    // A value of 20 gives 1.2; lighting twice without resetting the scale gives 1.44.
    enlarge(bullet, byArt(kLargerFlames));
    return bullet;
}

Object& FrostArt::chilled(Object& sword, bool larger) const {
    // Rolls of 31 to 100 pass; otherwise the first place keeps its buff.
    if ((wears(kOftenFrost) && Global::RDInt(1, 100) > 30) || wears(kAlwaysFrost)) lay(hits(sword), BUFF::BINGSHUANG, 0);
    if (larger) enlarge(sword, byArt(kLargerFrost));
    return sword;
}

void FrostArt::feedsSwordQi(Object& sword) const {
    // The callback holds this script, which must outlive the sword's hits.
    if (shenBinCtrl::hasEquipShenBin(317)) hits(sword).callback = [this] { gain(BUFF::JIANQI, 1); };
}
