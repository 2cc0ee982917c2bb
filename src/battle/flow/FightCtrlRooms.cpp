#include "battle/companions/NpcSkillSystem.h"
#include "battle/companions/NpcStatus.h"
#include "battle/flow/Danger.h"
#include "battle/flow/FightCtrl.h"
#include "battle/flow/RoomBag.h"
#include "battle/hero/CharacterArmatureAnimtion.h"
#include "battle/hero/charStatus.h"
#include "battle/hud/FightTopUI.h"
#include "config/Modes.h"
#include "config/Npc.h"
#include "core/FactroyManager.h"
#include "core/Layers.h"
#include "core/pure/Packed.h"
#include "engine/base/Log.h"

// The bag of a run through the room dungeon, the endless map, and the disciples met or brought along.

// ---- Bag -----------------------------------------------------------------------------------------------------------

void FightCtrl::addZldgItem(int id, int count) { dicZldgItems[id] += count; }

void FightCtrl::addZldgItem(std::string_view items) {
    for (const ItemInfo& item : Helper::AnalyzeReward(items)) addZldgItem(item.itemId, item.itemCount);
}

void FightCtrl::reduceZldgItem(int id, int count) {
    if ((dicZldgItems.at(id) -= count) == 0) dicZldgItems.remove(id);
}

void findInRooms(const ItemInfo& item) {
    FightCtrl& run = *game.fightCtrl;
    run.addZldgItem(item.itemId, item.itemCount);
    if (!run.topUI) return;
    run.topUI->freshZLDGBeiBao();
    run.topUI->listAllGetItemInZLDG.add(item);
}

int Danger::pace(const FightCtrl& run) {
    constexpr int kCalms = 91002, kDraws = 91010;      // finds, each worth 20 percent
    constexpr int kLeastPace = 20;                     // percent
    const int percent = 100 - 20 * run.getZldgItemCount(kCalms) + 20 * run.getZldgItemCount(kDraws) + run.chinfo->getAddAttr(AttrType::ATTR_130) -
                        run.chinfo->getAddAttr(AttrType::ATTR_131);
    return std::max(percent, kLeastPace);
}

// ---- Endless map ---------------------------------------------------------------------------------------------------

bool FightCtrl::canSelectPoint(int pointID) const {
    constexpr int kLast = 99;          // open from every point
    if (pointID == kLast) return true;
    for (const auto& [id, point] : SD::zlsMap)
        if (point.mapID == game.zldkLevel && point.pointID == CurZLSStagePointId) return Helper::getSplitArray(point.nextPoint).contains(pointID);
    return false;
}

void FightCtrl::showSelectArea(bool bshow) { topUI->btnOtherArea->object().activate(bshow); }

bool FightCtrl::getIsZLDGAllMosterBeenKilled() {
    const int left = getEnemyLeftCount();
    topUI->txtLeftMonsterNumber->set(std::to_string(left));
    return listallWave.empty() && listWaveing.empty() && listGenerateList.empty() && left < 1;
}

// ---- Disciples -----------------------------------------------------------------------------------------------------

constexpr int kDuNi = 8000;            // a disciple with a template of her own

// Disciples who are recruited in the cave have templates of their own, too.
static std::string lookOf(const npcInfo& npc) {
    for (const auto& [id, card] : SD::NPCInspectCardDic)
        if (card.type == 2 && card.npcpic == npc.npcpic) return "hero_npc_female_" + std::to_string(npc.npcpic);
    return npc.npchead == kDuNi ? "hero_npc_female_duni" : "common_Npc_Pre";
}

// The disciple who fights at the hero's side brings her active arts, any other her known skills.
static List<int> skillsOf(const npcInfo& npc, bool fights) {
    if (!fights || npc.npchead == kDuNi) return npc.listSkill;
    List<int> arts;
    for (const auto& [id, quality] : npc.dicShenTong)
        if (const npcShenTong* art = SD::npcShenTong_Dic.find(id); art && art->type == 0) arts.add(id);
    return arts;
}

Ref<NpcStatus> FightCtrl::freshNpc(const Shared<npcInfo>& npc, float x, float y, float, bool isEnemy, bool isFightNPC) {
    constexpr float kScale = 0.65f;
    const std::string look = lookOf(*npc);
    Object* made = FactroyManager::CreactMonsterPrefab(look);
    if (!made) {
        Log::error("怪物预制体找不到:" + look);
        return {};
    }
    made->moveTo(&object());
    made->setPosition({x, y});
    made->setLocalScale(kScale);
    made->tag = isEnemy ? "Enemy" : "Untagged";
    made->layer = isEnemy ? On::Monster : On::Default;
    NpcStatus& unit = made->need<NpcStatus>();
    if (const npc_pifu* skin = look == "common_Npc_Pre" ? SD::npc_pifu_Dic.find(npc->npcpic) : nullptr; skin && unit.characteAnimation)
        unit.characteAnimation->changeSlot(skin->desc);
    unit.type = isEnemy ? NPCTYPE::ENEMY : NPCTYPE::PET;
    unit.jingjie = npc->lv / 10 - (npc->lv % 10 == 0);     // realm: ten levels each, the first is 0
    unit.maxSpeed = unit.initialSpeed = chinfo->getSpeed();
    unit.strMonsterPreName = look;
    unit.MAXHP = unit.HP = double(npc->hp);
    // The endless map has no disciples to meet, so its own factor isn't asked for.
    if (isZLDG()) unit.MAXHP = unit.HP = std::trunc(unit.HP * Danger::hitPoints(curDamageVal));
    unit.hate = 0;
    unit.playerUnit = player;
    unit.monsterConfig = nullptr;
    if (NpcSkillSystem* skills = made->get<NpcSkillSystem>()) skills->addSkills(skillsOf(*npc, isFightNPC));
    ++game.curBronMonsterNumber;       // also for one at the hero's side
    unit.InitializationComplete();
    return unit;
}
