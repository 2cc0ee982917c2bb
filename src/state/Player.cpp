/*
 * Answers questions about the player from the GameRuning record it is handed, and makes small
 * changes to that record. Unlocked heroes and skills lie in comma-joined strings, which are split
 * anew for each question; levels lie in dictionaries. The strength values build on one another:
 * getShenShi takes the realm's base, adds the worn mind arts through getEquipXinFaAtton and then
 * the divine weapons through wornInBeiBao. Levels of stars and mind arts count from 1 but their
 * value lists from 0, hence the "- 1" at the lookups; the rules in SaveRules.cpp keep those levels
 * within the lists.
 */
#include "state/Player.h"
#include "config/Heroes.h"
#include "config/Items.h"
#include "config/Npc.h"
#include "config/Sect.h"
#include "config/Skills.h"
#include "core/pure/Packed.h"
#include "state/Saves.h"

bool isHerounLock(const GameRuning& game, int id) {
    return id == 1 || Helper::getSplitArray(game.strOpenHero).contains(id);
}
// Appends without looking, so ask isHerounLock first: an id listed twice would count twice in
// getUnlockAllHeroMingZuoNumber.
void addUnLockHero(GameRuning& game, int id) { game.strOpenHero += "," + std::to_string(id); }
void addUnLockSkill(GameRuning& game, int id) { game.strOpenSkill += "," + std::to_string(id); }

bool isSkillunLock(const GameRuning& game, int id) {
    if (Helper::getSplitArray(game.strOpenSkill).contains(id)) return true;
    const skillConfig* skill = SD::skillInfo_Dic.find(id);
    return skill && skill->isshentong == 1;
}

// Goes by what is noted: a hero's first level is that only once his constellation was looked at.
bool getIsUnLockHeroMingZuo(const GameRuning& game, int heroid, int LV) {
    // Without an entry the answer is false even for LV 0.
    const int* lv = game.dicHeroMingZuo.find(heroid);
    return lv && *lv >= LV;
}

int getMingZuoLv(const GameRuning& game, int heroid) {
    if (!game.curHero || game.curHero->id != heroid) return 0;
    return isHerounLock(game, heroid) ? std::max(game.dicHeroMingZuo.get(heroid, 0), 1) : 0;  // the first level comes with the hero
}

int getUnlockAllHeroMingZuoNumber(const GameRuning& game) {
    int all = 0;
    for (const int hero : Helper::getSplitArray(game.strOpenHero)) all += std::max(game.dicHeroMingZuo.get(hero, 0), 1);
    return all;
}

int getGongFaValue(const GameRuning& game, int id) {
    const int* lv = game.dicGongFa.find(id);
    // With the values "5,8,12" a star of level 2 gives 8.
    return lv ? Helper::getSplitArray(SD::gongfa_Dic.at(id).value)[*lv - 1] : 0;
}

// The divine weapons beside the main one, by weapon id (an item's `value`).
static List<int> wornInBeiBao(const GameRuning& game) {
    // The slots hold the numbers of single copies, 0 for an empty one, and the first slot is the
    // main weapon's. From "7,0,12,0,0,0" the 7 is dropped, the copy numbered 12 is looked up, and
    // its item leads to the weapon id.
    List<int> slots = Helper::getSplitArray(game.strShenBinEquip), weapons;
    if (!slots.empty()) slots.removeAt(0);
    for (const auto& [item, stack] : game.dicShenBin)
        for (const Shared<shengbinLV>& copy : stack.list)
            if (slots.contains(copy->onlyid) && SD::Item_Dic.has(item)) weapons.add(SD::Item_Dic.at(item).value);
    return weapons;
}

int getShenShi(const GameRuning& game, int withoutXinFa) {
    // The default 0 equals none of the ids asked for below, so then no art is left out.
    const auto art = [&](int id) { return id == withoutXinFa ? 0 : getEquipXinFaAtton(game, id); };
    float value = float(SD::break_Dic.at(game.lv).shenshi + game.addShenshi) + art(41901);
    // The arts come as floats, so the division keeps its fraction. With a base of 1000, 100 from
    // 41901, 10 percent from 41902 and hero 9's gift, it is 1100 * 1.3, about 1430. The weapons'
    // bonuses come after this and are not multiplied.
    float factor = (100 + art(41902) + art(41903)) / 100;  // these two arts give percent
    // Being played is not enough: the hero must be unlocked as well.
    if (game.curHero && game.curHero->id == 9 && isHerounLock(game, 9)) factor += 0.2f;  // his own gift
    value *= factor;
    // The capture gathers the weapons once, for all the questions that follow.
    const auto worn = [weapons = wornInBeiBao(game)](int id) { return weapons.contains(id); };
    if (worn(320) || worn(325)) value += 500;          // not twice for both
    if (worn(335) && worn(336)) value += 500;          // the swords of yin and yang
    // The pairs run from 351 and 352 to 359 and 360, so five full pairs give 500.
    for (int id = 351; id <= 359; id += 2)
        if (worn(id) && worn(id + 1)) value += 100;    // the left and the right ring of an element
    return toInt(value);
}

bool hasEquipXinfa(const GameRuning& game, int id) {
    const Dict<int, int>& worn = game.zongMenData.dicEquipXinFa;
    return worn.has(id) || (id == 41604 && worn.has(41510));  // who wears 41510 has the effect of 41604, too
}

float getEquipXinFaAtton(const GameRuning& game, int id) {
    // For 41604 it is that art's own level that counts, even when 41510 is the one worn.
    const int lv = hasEquipXinfa(game, id) ? game.zongMenData.dicXinFa.get(id, 0) : 0;  // 0: worn only by way of another
    return lv < 1 ? 0 : SD::zongmen_xinfa_dic.at(id).upgrades[lv - 1];
}

bool getHasEquipedInBeiBao(const GameRuning& game, int id) { return wornInBeiBao(game).contains(id); }

int GetNpcAttrValue(const npcInfo& npc, int attType) {
    if (npc.NpcType == 1) return 0;                    // a mortal
    int sum = 0;
    // Either list may be absent. An id without a row adds nothing, and one listed twice adds
    // twice.
    for (const std::optional<List<int>>* traits : {&npc.listJingLi, &npc.listNitianGaiMing}) {
        if (!*traits) continue;
        for (const int id : **traits)
            if (const npc_buff* row = SD::npc_buff_dic.find(id); row && row->effect == attType) sum += row->effectVal;
    }
    return sum;
}

double getShenTongEffect(const npcInfo& npc, int id, int index) {
    const int quality = npc.dicShenTong.get(id, 0);
    return quality < 1 ? 0 : SD::npcShenTong_Dic.at(id).value(index, quality);
}

int getPetLv(const GameRuning& game) {
    const petInfo& pets = game.petData;
    if (pets.index < 1) return 0;
    // The first two pets have level fields of their own; the others share dicPets, where a missing
    // one has level 0.
    return pets.index == 1 ? pets.yutuLv : pets.index == 2 ? pets.longLv : pets.dicPets.get(pets.index, 0);
}

// Both clocks keep their time in the same entry, so a name set by one of these must be asked about
// with the getter of the same clock.
void setCoolDown(GameRuning& game, const std::string& type) { game.dicCoolDown[type].setNow(); }
void setCoolDown2(GameRuning& game, const std::string& type) { game.dicCoolDown[type].setNow2(); }
bool getCanCoolDown(const GameRuning& game, const std::string& type, double seconds) {
    const coolDownData* last = game.dicCoolDown.find(type);
    return !last || last->getSecond(seconds);
}
bool getCanCoolDown2(const GameRuning& game, const std::string& type, double seconds) {
    const coolDownData* last = game.dicCoolDown.find(type);
    return !last || last->getSecond2(seconds);
}

int getCurChengHaoId(const GameRuning& game) { return game.huanjingdata.chenghaoId; }

void addHechengTujian(GameRuning& game, int id) {
    if (game.dicHcTujian.has(id)) return;
    game.dicHcTujian[id] = 1;
    saveData();
}

void addJuQingEvent(GameRuning& game, int eventId) {
    ++game.dicJuQingEvent[eventId];
    saveJuQingEvent();
}
int getJuQingEventDoTimes(const GameRuning& game, int eventId) { return game.dicJuQingEvent.get(eventId, 0); }

void saveChapterData(GameRuning& game, int chapterId, Shared<chapterData> data) {
    game.dicChapterData[chapterId] = std::move(data);
    // This is the overload without arguments, which does the writing, not a call to itself.
    saveChapterData();
}
void resetChapterData(GameRuning& game, int chapterId) {
    // Writes only when there was something to remove.
    if (game.dicChapterData.remove(chapterId)) saveChapterData();
}
Shared<chapterData> loadChapterData(const GameRuning& game, int chapterId) {
    return game.dicChapterData.get(chapterId, nullptr);
}
