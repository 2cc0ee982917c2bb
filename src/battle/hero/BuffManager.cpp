#include "battle/hero/BuffManager.h"
#include "battle/companions/NpcStatus.h"
#include "battle/flow/FightCtrl.h"
#include "battle/hero/FightState.h"
#include "battle/hero/Growth.h"
#include "battle/hero/MingZuo.h"
#include "battle/hero/ShenTongCtrl.h"
#include "battle/hero/charStatus.h"
#include "battle/hero/newFabaoSkill.h"
#include "battle/monster_skills/monsterSkillSystem.h"
#include "battle/monsters/monsterStatus.h"
#include "config/Skills.h"
#include "core/pure/Global.h"
#include "state/GameClock.h"
#include "state/Player.h"

const Registered<BuffManager> buffManager("BuffManager");

static charStatus& hero() { return *game.fightCtrl->chinfo; }

void BuffManager::destroyed() { clearAll(); }

// Every change of a number of stacks ends here.
void BuffManager::counted(const Stacks& stacks) {
    effectsLate |= (numbers.get(stacks.id) > 0) != (stacks.count() > 0);
    numbers.set(stacks.id, stacks.count());
}

// ---- Caps ----------------------------------------------------------------------------------------------------------

// Constellations (gift) and the pet at the hero's side (isBaiJi and the like) raise them. The first that holds counts, even where a
// later one would allow more.
int BuffManager::getMaxCanLayCountBuffForBOSS(int id) {
    if (const int most = gift(Gift::BossStacks)) return most;
    const bool many = id == BUFF::BINGSHUANG || id == BUFF::ZHUOSHAO || id == BUFF::HUODU || id == BUFF::LIUXUE || id == BUFF::ZHONGDU;
    if (isXingQingPet(game) || isMoXiePet(game) || isBeiNiPet(game) || isZhaoZhao(game)) {
        if (many) return 8000;
    } else if (isBaiJi(game)) {
        if (many) return 4000;
    } else if (gift(Gift::BladesFillBoss) && (many || id == BUFF::YISHANG)) {
        return (id == BUFF::BINGSHUANG ? 20000 : 10000) + 15 * hero().buffs(BUFF::DAO8995HERO);
    }
    return id == BUFF::YISHANG ? 3000 : 2000;
}
int BuffManager::getMaxCanLayCountShanDianBuffForBoss() {
    return std::max(gift(Gift::BossLightning), 500);
}
int BuffManager::getMaxCanLayCountJianQiBuffForBoss() {
    if (gift(Gift::MillionSwordQi) || isZhaoZhao(game) || hero().getAddAttr(AttrType::ATTR_739943) >= 1)
        return 1000000;
    return isLiFuPet(game) || isMiNaiPet(game) ? 2000000 : 400000;
}

// A unit with so many stacks takes no more, and a refused one counts nowhere.
bool BuffManager::isRefused(int id) const {
    switch (id) {
        case BUFF::JIANQI: return numbers.get(id) >= getMaxCanLayCountJianQiBuffForBoss();
        case BUFF::SHANDIAN: return numbers.get(id) >= getMaxCanLayCountShanDianBuffForBoss();
        case BUFF::JIANYI: return numbers.get(id) >= 100;
        case BUFF::YEJI: return numbers.get(id) >= 80;
        case BUFF::HUNMO: return numbers.get(id) >= 60;
        default: return false;
    }
}

namespace {

constexpr int kNoCap = std::numeric_limits<int>::max();
constexpr int kNoMonster = 0, kOrdinary = 1, kElite = 2;  // kinds of monsters

struct BuffCap {
    int most = kNoCap;
    bool refreshes = false;  // else a further stack is lost
};
BuffCap ownCap(int id) {
    switch (id) {
        case BUFF::XIE: return {500, true};
        case BUFF::ZENGSHANG: return {5000, true};
        case BUFF::XUANYUN: return {1};
        case BUFF::ZHUANZHU: return {50};
        case BUFF::SHENDULIUXUE: return {3};
        case BUFF::KUXIU: return {10};
        case BUFF::BENTING: return {50};
        case BUFF::WATERZENGYI: return {5, true};
        case BUFF::FIREZENGYI: return {3, true};
        case BUFF::FireDamage: return {5};
        case BUFF::WoodDamage: return {3};
        case BUFF::LightningDamage: return {3};
        case BUFF::FireDamage_Jingying: return {5};
        default: return {};
    }
}

// Burns set off an explosion at all that burn, each time a mind art's number is reached.
void countBurn() {
    ++fightState.ZHUOSHAO_BUFF_TOTALNUM_ADD;
    const int art = ShenTongCtrl::hasEquipXinfa(41302) ? 41302 : ShenTongCtrl::hasEquipXinfa(41305) ? 41305 : 0;
    const int needed = art ? toInt(ShenTongCtrl::getEquipXinFaAtton(art)) : 0;
    if (needed < 1 || fightState.ZHUOSHAO_BUFF_TOTALNUM_ADD < needed) return;
    fightState.ZHUOSHAO_BUFF_TOTALNUM_ADD -= needed;
    for (const Ref<Object>& target : game.fightCtrl->listFindTargets) {
        const BuffManager* buffs = target.sameUse() ? target->get<BuffManager>() : nullptr;
        if (!buffs || buffs->getBuffNum(BUFF::ZHUOSHAO) < 1) continue;
        burstInFire(target->position());
        if (const int again = hero().getAddAttr(AttrType::ATTR_72301); again >= 1 && Global::byChance(again)) burstInFire(target->position());
    }
}

}  // namespace

int BuffManager::monsterKind() const { return monsterSta && monsterSta->monsterConfig ? monsterSta->monsterConfig->monsterType : kNoMonster; }

// What the kind of unit allows.
int BuffManager::unitCap(int id) const {
    if (npcStatus) return getMaxCanLayCountBuffForBOSS(id);
    switch (monsterKind()) {
        case kNoMonster: return kNoCap;
        case kOrdinary: return id == BUFF::BINGSHUANG ? kNoCap : 3;  // it takes six frosts and more to freeze
        case kElite: return 10;
        default: return getMaxCanLayCountBuffForBOSS(id);
    }
}

// ---- Adding --------------------------------------------------------------------------------------------------------

void BuffManager::addBuff(int id, int64_t hate, float attonContinueTime, const Shared<npcInfo>& npcinfo, const Ref<monsterStatus>& monsterinfo, int count) {
    const buff bf{.id = id, .addTick = gameClock.serverTime, .hate = hate, .attonContinueSeconds = attonContinueTime, .npc = npcinfo, .monster = monsterinfo};
    int taken = 0;
    if (id == BUFF::JIANQI && charStatus) taken = addSwordQi(bf, count);
    else for (int i = 0; i < count && addOne(bf); ++i) ++taken;
    if (taken > 0) onChangeBuff(true);
}

float BuffManager::extraSeconds(int id, float given) const {
    if (id == BUFF::XUNLEI && hero().zhuangbeiBuff.has(AttrType::E_BuffXulei_AddDuration)) return given + 2;
    if (id == BUFF::NPC_ZHUOHUN && hero().getAddAttr(AttrType::ATTR_175) > 0)  // the disciple who burnt first says how long
        if (const buff* oldest = getBuff(id); oldest && oldest->npc) return float(std::trunc(getShenTongEffect(*oldest->npc, 7004001, 0)));
    return given;
}

// One stack by all rules; false when it is refused. A roll from 1 to 100 must be below the percent of the spirit and of YIRAN: that
// is one percent less.
bool BuffManager::addOne(buff bf) {
    const int id = bf.id;
    bf.attonContinueSeconds = extraSeconds(id, bf.attonContinueSeconds);
    if (const Stacks* has = dicAllBuff.find(id); has && has->single && has->count()) removeBuff(id, 1);
    if (isRefused(id)) return false;
    if (id == BUFF::BINGSHUANG)  // a spirit turns Y percent of the frost into cold to the bone, up to Z stacks
        if (const auto& spirit = hero().qiLingFightData; spirit && spirit->attrId == 8 && spirit->Z > float(numbers.get(BUFF::BINGLENGCIGU)) &&
                                                         spirit->Y > float(Global::RDInt(1, 100)))
            return addOne({.id = BUFF::BINGLENGCIGU, .addTick = bf.addTick});
    place(bf);

    bf.npc = nullptr;                                      // the stacks that come on top have no source
    bf.monster = nullptr;
    if (id != BUFF::YINGRUO && numbers.get(BUFF::YINGRUO) && dicAllBuff.of(id).harms) place(bf);
    if (id == BUFF::ZHUOSHAO && numbers.get(BUFF::YIRAN) && Global::RDInt(1, 100) < SD::skillbuff_dic.at(BUFF::YIRAN).effectVal) place(bf);
    constexpr int kFormation = 110104;
    if (id == BUFF::SHANDIAN && charStatus && charStatus->fabaoExSys && Global::byChance(50) && charStatus->fabaoExSys->getFaZhengIsDoing(kFormation)) place(bf);
    return true;
}

void BuffManager::place(buff bf) {
    const int id = bf.id, has = numbers.get(id);
    if (hasEffectHate(id)) bf.lastHitHate = bf.addTick;
    isDue = true;
    Stacks& stacks = dicAllBuff.of(id);
    const auto refresh = [&] { stacks.renewOldest(bf.addTick, bf.attonContinueSeconds); };

    if (id == BUFF::CHENGMO && monsterSta && monsterSta->skillSystem) monsterSta->skillSystem->silence();
    if (has >= unitCap(id)) return refresh();
    if (id == BUFF::MABI && has > 0 && monsterKind() == kOrdinary)
        return stacks.renewAll(bf.addTick);                // only longer; all others gather stacks of it

    if (id == BUFF::ZHUOSHAO) countBurn();
    if (id == BUFF::JIANQI) ++fightState.JIANQI_BUFF_GOT_TOTALNUM;
    if (id == BUFF::LIUXUE) ++fightState.LIUXUE_BUFF_TOTALNUM;
    if (const BuffCap cap = ownCap(id); has >= cap.most) return cap.refreshes ? refresh() : void();

    stacks.add(bf);
    counted(stacks);
    countTowardsMindArts(id);
    countDebuffs(stacks);
}

// Two mind arts turn every so many stacks into one of another buff.
void BuffManager::countTowardsMindArts(int id) {
    const auto turn = [&](int art, int& number, int into) {
        if (!ShenTongCtrl::hasEquipXinfa(art)) return;
        ++number;
        const float needed = ShenTongCtrl::getEquipXinFaAtton(art);
        if (needed > float(number)) return;
        number -= countOf(needed);
        addBuff(into, 0, 0, {}, {});
    };
    if (hasEffectHate(id)) turn(4140141, addBuffNum, BUFF::KUXIU);
    if (id == BUFF::XUNLEI) turn(4150141, addXunLeiNum, BUFF::BENTING);
}

// Every stack counts, but only a harmful one brings the ember.
void BuffManager::countDebuffs(const Stacks& stacks) {
    if (!gift(Gift::EmbersByAilments) || ++fightState.totalBuffType2AddTimes < 15000 || !stacks.harms) return;
    fightState.totalBuffType2AddTimes = 0;
    hero().buffManager->addBuff(BUFF::YEJI, 0, 0, {}, {});
}

// The hero gains sword qi by the hundred thousand: all at once, with the same rewards on the way. Returns how many.
int BuffManager::addSwordQi(buff bf, int count) {
    count = std::min(count, getMaxCanLayCountJianQiBuffForBoss() - numbers.get(BUFF::JIANQI));
    if (count < 1) return 0;
    Stacks& stacks = dicAllBuff.of(BUFF::JIANQI);
    if (const buff* newest = stacks.newest()) bf.addTick = newest->addTick;  // it never runs out: one entry holds all
    stacks.add(bf, count);
    counted(stacks);

    int& total = fightState.JIANQI_BUFF_GOT_TOTALNUM;
    const int before = std::exchange(total, total + count);
    if (gift(Gift::EmbersByAilments)) fightState.totalBuffType2AddTimes += count;
    if (!charStatus->skill6002) return count;
    constexpr int kEnough = 20;  // so many heals of 5 % fill the hero, and no more than three waves roll at a time
    if (gift(Gift::DragonForHundred))
        for (int i = std::min(total / 100 - before / 100, kEnough); i > 0; --i) charStatus->skill6002->creatLongBo();
    if (gift(Gift::DragonForThreeHundred))
        for (int i = std::min(total / 300 - before / 300, kEnough); i > 0; --i) {
            charStatus->skill6002->creatLongBo();
            charStatus->heal(float(charStatus->getMaxHp()) * 0.05f);
            charStatus->freshHPSlider();
        }
    return count;
}

// ---- Removing ------------------------------------------------------------------------------------------------------

bool BuffManager::removeBuff(int id, int num) {
    Stacks* stacks = dicAllBuff.find(id);
    if (!stacks || stacks->count() < num) return false;
    stacks->dropOldest(num);
    counted(*stacks);
    onChangeBuff(false);
    return true;
}

void BuffManager::clearBuff(int id) {
    Stacks* stacks = dicAllBuff.find(id);
    if (!stacks) return;
    dicAllBuff.remove(id);
    counted(*stacks);
    onChangeBuff(false);
}

void BuffManager::removeBuffForBoss(int num) {
    dicAllBuff.each([&](const Stacks& stacks) {
        if (stacks.count() > num) removeBuff(stacks.id, num);
    });
}

bool BuffManager::removeBuffFromMonster(int id, const Ref<monsterStatus>& monster) {
    Stacks* stacks = dicAllBuff.find(id);
    if (!stacks || !stacks->dropIf([&](const buff& stack, int) { return stack.monster == monster; })) return false;
    counted(*stacks);
    onChangeBuff(true);                                    // at once: the effect of TONGGUANG shows how many monsters look
    return true;
}

void BuffManager::clearAll() {
    if (!dicAllBuff.count()) return;
    fightState.LIUXUE_BUFF_TOTALNUM -= numbers.get(BUFF::LIUXUE);  // removeBuff and clearBuff don't lower it
    dicAllBuff.clear();
    numbers.clear();
    dicBuffAddCooldown.clear();
    removeAllBuffPre();
    addYiShangNumDic.clear();
}

// ---- Asking --------------------------------------------------------------------------------------------------------

int BuffManager::getBuffFromDifferentMonster(int id) const {
    const Stacks* stacks = dicAllBuff.find(id);
    if (!stacks) return 0;
    static std::vector<const monsterStatus*> sources;  // a handful at most
    sources.clear();
    stacks->each([&](const buff& stack, int) {
        if (std::find(sources.begin(), sources.end(), stack.monster.get()) == sources.end()) sources.push_back(stack.monster.get());
    });
    return int(sources.size());
}

const buff* BuffManager::getBuff(int id) const {
    const Stacks* stacks = dicAllBuff.find(id);
    return stacks ? stacks->oldest() : nullptr;
}
const buff* BuffManager::getLastBuff(int id) const {
    const Stacks* stacks = dicAllBuff.find(id);
    return stacks ? stacks->newest() : nullptr;
}

int BuffManager::getAllDebuffLayerCount() const {
    int all = 0;
    dicAllBuff.each([&](const Stacks& stacks) { all += stacks.count(); });
    return all;
}
int BuffManager::getDebuffCount() const {
    int kinds = 0;
    dicAllBuff.each([&](const Stacks& stacks) { kinds += stacks.harms; });
    return kinds;
}

bool BuffManager::hasContinueEffetBuff() const {
    for (const int id : {BUFF::LIUXUE, BUFF::ZHONGDU, BUFF::ZHUOSHAO, BUFF::HUODU, BUFF::SHENDULIUXUE})
        if (numbers.get(id)) return true;
    return false;
}
bool BuffManager::hasEffectHate(int id) {
    return id == BUFF::ZHUOSHAO || id == BUFF::HUODU || id == BUFF::LIUXUE || id == BUFF::ZHONGDU || id == BUFF::SHENDULIUXUE || id == BUFF::ZhuqueFenTian;
}
int64_t BuffManager::getZhuoShaoHate() { return SD::skillbuff_dic.at(BUFF::ZHUOSHAO).getHate(); }

static int millis(double seconds) { return toInt(std::round(seconds * 1000)); }

bool BuffManager::CanAddBuff(int buffId, float cooldown) const {
    return !dicBuffAddCooldown.has(buffId) || millis(game.fightCtrl->flyTimes) - dicBuffAddCooldown.get(buffId) >= millis(cooldown);
}
void BuffManager::SetBuffCooldownTime(int buffId, float flyTimes) { dicBuffAddCooldown.set(buffId, millis(flyTimes)); }
