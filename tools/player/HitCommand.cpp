#include "battle/companions/NpcStatus.h"
#include "battle/monsters/Hit.h"
#include "player/OpenBattle.h"
#include "player/Player.h"

// hit SKILL [critical]: strikes the enemy that is nearest to the hero and tells which rules made the damage.
// hit buff BUFF: the same for a tick of a buff that hurts.

// Unit: monsterStatus or NpcStatus.
template <class Unit>
static std::string hit(Unit& monster, const List<std::string>& words) {
    const bool ofBuff = words[0] == "buff";
    if (ofBuff && words.count() < 2) throw Failure("which buff?");
    const int id = Player::whole(words[ofBuff ? 1 : 0]);
    Breakdown breakdown;
    const double before = monster.HP;
    Breakdown::listener = &breakdown;
    const bool done = guarded(monster.object(), "hit", [&] {
        if (ofBuff) monster.OnDamageBuff(id, 1);       // one stack
        else monster.OnDamage(1, words.count() > 1, &SD::skillInfo_Dic.at(id));  // the damage comes from the row, not from the 1
    });
    Breakdown::listener = nullptr;
    if (!done) throw Failure("the hit failed; `log` tells why");
    breakdown.say("taken from " + (monster.monsterConfig ? monster.monsterConfig->name : monster.object().name()), before - monster.HP);
    std::string told;
    for (const std::string& line : breakdown.lines) told += (told.empty() ? "" : "\n") + line;
    return told;
}

static std::string hitNearest(const List<std::string>& words) {
    for (const Ref<Object>& enemy : battle().findScreenRangMonter(0)) {
        if (monsterStatus* monster = enemy->get<monsterStatus>(); monster && monster->HP > 0) return hit(*monster, words);
        if (NpcStatus* npc = enemy->get<NpcStatus>(); npc && npc->HP > 0) return hit(*npc, words);
    }
    throw Failure("there is no monster");
}

[[maybe_unused]] static const bool known = [] {
    Player::add("hit SKILL [critical], or hit buff BUFF", 1, 2, hitNearest);
    return true;
}();
