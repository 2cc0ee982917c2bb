/*
 * Adds up the hero's dodge chance from separate sources, each counted only while its condition
 * holds, and caps the sum.
 */
#include "battle/hero/Dodge.h"
#include "battle/hero/BUFF.h"
#include "battle/hero/BuffManager.h"
#include "battle/hero/HeroAttributes.h"
#include "battle/hero/MingZuo.h"
#include "battle/hero/ModeBonuses.h"
#include "state/Player.h"

int dodgeChance(const HeroAttributes& hero) {
    constexpr int kTowerDodge = 19;        // talent of the equipment tower, percent
    constexpr int kCallThunder = 7001001;  // art of a companion: its thunder light brings speed and dodging
    int chance = gift(Gift::Dodges);
    if (TowerBonus::current) chance += TowerBonus::current->getCopyGiftFunctionParam(kTowerDodge).first;
    // The buff is looked up only once a stack is counted, and its companion must be set, as the
    // art's effect is read from it.
    if (hero.buffs(BUFF::NPC_LEIGUANG) >= 1)
        if (const buff* light = hero.buffManager->getBuff(BUFF::NPC_LEIGUANG); light && light->npc)
            chance += hero.getAddAttr(AttrType::ATTR_173) + toInt(getShenTongEffect(*light->npc, kCallThunder, 1));
    if (hero.getAddAttr(AttrType::ATTR_752501) >= 1 && hero.buffs(BUFF::XUNLEI) >= 1) chance += 50;
    if (isMoXiePet(game)) chance += 50;
    // The cap comes last: 10 from gifts and 50 from the pet make 60, returned as 50.
    return std::min(chance, 50);
}
