#include "battle/flow/FightCtrl.h"
#include "battle/flow/TileScene.h"
#include "battle/monster_skills/MonsterScripts.h"
#include "battle/monster_skills/MonsterSkill.h"
#include "battle/monsters/monsterStatus.h"

// What the monster's skills have noted on it; 0 or false when none has.
template <class Value>
static Value parameter(const monsterStatus& unit, std::string_view name) {
    const std::any value = unit.GetParam(name);
    return value.has_value() ? std::any_cast<Value>(value) : Value{};
}

// In his first phase the mushroom king doesn't shoot while waves of poison are still to come.
static bool partAllows(const monsterStatus& unit) {
    const Ref<TileScene>& map = game.fightCtrl->curtilescent;
    const BossLoops* dungeon = map ? map->object().get<BossLoops>() : nullptr;
    return parameter<int>(unit, "PartIndex") != 1 || !dungeon || dungeon->wavesLeft() <= 0;
}

bool mayStart(int skillid, monsterStatus& unit) {
    switch (skillid) {
        case 1035: return false;       // not for monsters: a disciple's skill has this number
        case 1062: case 1063: return partAllows(unit);
        case 1064: return parameter<bool>(unit, "SwitchPoison");       // the mushroom king may call the poison
        case 1070: case 1071: return !parameter<bool>(unit, "bihe");   // bihe: its shell is closed
        case 1072: return parameter<bool>(unit, "bihe");
        default: return true;
    }
}
