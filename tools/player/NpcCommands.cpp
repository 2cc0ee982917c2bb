#include "battle/companions/NpcSkillSystem.h"
#include "battle/companions/NpcStatus.h"
#include "battle/flow/FightCtrl.h"
#include "config/Npc.h"
#include "config/Skills.h"
#include "player/OpenBattle.h"
#include "player/Player.h"
#include "sect/disciples/npcCtrl.h"
#include "state/GameRuning.h"

// companion SKILL...: a disciple with just these skills and mind arts, of the best quality, joins the hero and casts them.
// foe NPC [SKILL]: that row of npc_monsterinfo comes to the hero's side; with a skill it has only that, and casts it at once.

static void castAtOnce(NpcStatus& unit, int skill) {
    unit.sksys->addSkill(skill);
    if (!unit.sksys->cast(skill)) throw Failure("skill " + std::to_string(skill) + " doesn't start");
}

static std::string companion(const List<std::string>& words) {
    constexpr int kBestQuality = 3, kPicture = 21;  // of disciples
    FightCtrl& fight = battle();
    if (fight.curFightNpc) fight.curFightNpc->leaveMap();
    const Shared<npcInfo> npc{npcInfo()};
    npc->lv = game.lv;
    npc->hp = SD::npc_dic.at(std::min(game.lv, npcCtrl::kTopLevel)).hp;
    npc->npcpic = npc->npchead = kPicture;
    for (const std::string& word : words)
        if (const int id = Player::whole(word); SD::npcShenTong_Dic.has(id)) npc->dicShenTong.set(id, kBestQuality);
    fight.curFightNpc = fight.freshFightNpc(npc, fight.player->position() + Vec2{2, 0});
    for (const std::string& word : words)              // mind arts alone are not cast; an unknown id is tried, and refused
        if (const int id = Player::whole(word); SD::npcSkill_Dic.has(id) || !npc->dicShenTong.has(id)) castAtOnce(*fight.curFightNpc, id);
    return {};
}

static std::string foe(const List<std::string>& words) {
    FightCtrl& fight = battle();
    Object* made = fight.freshNPCMonsterOnPostion({}, Player::whole(words[0]), fight.player->position() + Vec2{6, 0}, nullptr);
    if (!made || words.count() < 2) return {};
    NpcStatus& unit = made->need<NpcStatus>();
    unit.sksys->removeAllSkills();
    castAtOnce(unit, Player::whole(words[1]));
    return {};
}

[[maybe_unused]] static const bool known = [] {
    Player::add("companion SKILL...", 1, 9, companion);
    Player::add("foe NPC [SKILL]", 1, 2, foe);
    return true;
}();
