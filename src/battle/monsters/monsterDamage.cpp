#include "battle/companions/NpcStatus.h"
#include "battle/hero/MingZuo.h"
#include "battle/hero/ModeBonuses.h"
#include "battle/monster_skills/monsterSkillSystem.h"
#include "battle/monsters/SharedRules.h"
#include "core/pure/Global.h"
#include "state/Progress.h"

// ---- The hero's side -------------------------------------------------------------------------------------------------

float Striker::jueValue(int jue) const {
    const jueShenBinDoing* running = fightState.dicJueDoing.empty() ? nullptr : fightState.dicJueDoing.find(jue);
    return running ? running->attr.effect1 : 0;
}
float Striker::doubling(int most) const {
    return fight.flyTimes > 60 ? std::max(1.0f, std::min(std::exp2(float(minutes())), float(most))) : 1;
}
const npcInfo* Striker::companion() const { return fight.curFightNpc && fight.curFightNpc->thisNpc ? &*fight.curFightNpc->thisNpc : nullptr; }

const npcInfo* giver(const BuffManager& buffs, int id) {
    const buff* oldest = buffs.getBuff(id);
    return oldest && oldest->npc ? &*oldest->npc : nullptr;
}

// ---- Which rules can count -------------------------------------------------------------------------------------------

namespace {

// All that the rules' needs are about. While it stays the same, the lists of rules that can count hold.
struct Equipment {
    Ref<FightCtrl> fight;
    int hero = 0, level = 0;
    uint32_t attributes = 0, effects = 0;  // versions
    int weapons = 0, arts = 0;             // how many: a battle never changes one for another
    int weaponEffects = 0;                 // a hash of those under way
    int pet = 0, sword = 0, title = 0;     // their ids
    int drawnArt = 0;                      // the ability that art 41605 drew
    bool spirit = false;                   // the hero's ring has one
    bool tower = false, guild = false;     // the mode
    bool late = false, veryLate = false;   // 25 and 50 minutes have passed in a fight with a boss that revives
    uint64_t frame = 0;                    // 0 but in the treasure's defence, whose board may change the arts at any time
    bool operator==(const Equipment&) const = default;

    static Equipment now() {
        const FightCtrl& fight = *game.fightCtrl;
        const charStatus& hero = *fight.chinfo;
        const int played = game.curHero ? game.curHero->id : 0;
        int weaponEffects = 0;
        if (!fightState.dicJueDoing.empty())
            for (const auto& [id, running] : fightState.dicJueDoing) weaponEffects = weaponEffects * 31 + id;
        return {.fight = game.fightCtrl, .hero = played, .level = playedMingZuoLv(), .attributes = hero.attrAddDic.version(),
                .effects = hero.zhuangbeiBuff.version(), .weapons = fight.dicShenBingAttr.count(), .arts = game.zongMenData.dicEquipXinFa.count(),
                .weaponEffects = weaponEffects, .pet = game.petData.index, .sword = game.benMingData.equipOnlyid, .title = getCurChengHaoId(game),
                .drawnArt = fightState.youbeiwuhuanSkillId, .spirit = hero.qiLingFightData.has_value(), .tower = bool(TowerBonus::current),
                .guild = bool(GuildBonus::current), .late = fightState.b25MinHate100, .veryLate = fightState.b50MinHate100,
                .frame = NatalBoard::current ? Time::frames() : 0};
    }
};
Equipment equipment;
uint32_t equipmentVersion = 0;             // one more with each change
int knownShenShi = -1;                     // divine sense with that equipment; -1: nobody has asked yet

bool oneOf(std::span<const int> list, int value) { return std::find(list.begin(), list.end(), value) != list.end(); }

bool canCount(const Rule& rule, const Striker& by) {
    const unsigned element = by.xi >= 0 && by.xi < 32 ? 1u << by.xi : 0;
    if (rule.xi != Of::Any && !(rule.xi & element)) return false;
    if (rule.gift != Gift::None && !gift(rule.gift)) return false;
    if (rule.ids[0] && (by.id == 0 || !oneOf(rule.ids, by.id))) return false;  // 0: neither skill nor buff, and what fills up `ids`
    if (rule.weapon && !by.hasWeapon(rule.weapon)) return false;
    if (rule.art && !by.hasArt(rule.art)) return false;
    if (rule.effect && !by.hasEffect(rule.effect)) return false;
    if (rule.jue && !fightState.dicJueDoing.has(rule.jue)) return false;
    if (rule.attribute && by.attr(rule.attribute) <= 0) return false;
    return !rule.when || rule.when(by);
}

}  // namespace

Nest::Nest() {
    if (depth == 0)
        if (Equipment now = Equipment::now(); now != equipment) {
            equipment = std::move(now);
            ++equipmentVersion;
            knownShenShi = -1;
        }
    ++depth;
}

Striker::Striker(const skillConfig* skill, int id, XI xi)
    : fight(*game.fightCtrl), hero(*fight.chinfo), heroBuffs(*hero.buffManager), skill(skill), id(id), xi(xi) {}

int Striker::shenShi() const { return knownShenShi >= 0 ? knownShenShi : knownShenShi = getShenShi(game); }

const std::vector<const Rule*>& Book::rulesFor(const Striker& by) {
    if (made != equipmentVersion) {
        made = equipmentVersion;
        places.clear();
        used = 0;
    }
    const int key = by.id * 16 + by.xi;    // there are fewer than 16 elements
    if (const int place = places.get(key)) return *choices[size_t(place - 1)];
    if (used == int(choices.size())) choices.push_back(std::make_unique<std::vector<const Rule*>>());
    std::vector<const Rule*>& choice = *choices[size_t(used++)];
    places.set(key, used);
    choice.clear();
    for (const Rules& chapter : chapters)
        for (const Rule& rule : chapter)
            if (canCount(rule, by)) choice.push_back(&rule);
    return choice;
}

// ---- A hit -----------------------------------------------------------------------------------------------------------

template <class Unit>
Foe::Foe(Unit& unit, Kind kind, float liveFlytimes)
    : object(unit.object()), buffs(*unit.buffManager), kind(kind), HP(unit.HP), MAXHP(unit.MAXHP), fangHuZhaoHP(unit.fangHuZhaoHP),
      huDunHP(unit.huDunHP), lastDaJiZhengDangCD(unit.lastDaJiZhengDangCD), isBinDong(unit.isBinDong), hate(float(unit.hate)),
      liveFlytimes(liveFlytimes), characteAnimation(unit.characteAnimation), boxcollider2D(unit.boxcollider2D), playerUnit(unit.playerUnit) {}
Foe::Foe(monsterStatus& monster) : Foe(monster, monster.isBoss() ? Boss : monster.isJingYing() ? Elite : Ordinary, monster.liveFlytimes) {}
Foe::Foe(NpcStatus& npc) : Foe(npc, npc.isBoss() ? NpcBoss : Npc, 0) {}

Hit::Hit(const Foe& foe, const skillConfig* skill, int id, XI xi)
    : Striker(skill, id, xi), foe(foe), foeBuffs(foe.buffs), sword(hero.coreAttGraph.PlayerSwordElement),
      water(hero.coreAttGraph.PlayerWaterElement), fire(hero.coreAttGraph.PlayerFireElement), wood(hero.coreAttGraph.PlayerWoodElement),
      thunder(hero.coreAttGraph.PlayerThunderElement), qi(hero.coreAttGraph.PlayerQiElement) {
    if (!NatalBoard::current) return;
    sword += artValue(41107);             // arts of the board, which the hero's attributes don't hold: they were built before it
    fire += artValue(41307);
}

void Hit::follow(Book& book) {
    // The breakdown leaves out hits that this one sets off. But it tells what a critical hit adds, which is worked out as a hit inside it.
    Breakdown* const told = Nest::depth == 1 || &book == &criticalHit ? Breakdown::listener : nullptr;
    const unsigned against = 1u << foe.kind;
    for (const Rule* next : book.rulesFor(*this)) {
        if (!(next->against & against) || (next->on && on(next->on) < next->stacks) || (next->own && own(next->own) < 1)) continue;
        if (next->health > 0 && !(health() >= next->health)) continue;
        const double before = told ? worth() : 0;
        rule = next;
        factor *= next->times;
        if (next->then) next->then(*this);
        if (told) told->note(*next, before, worth());
        if (over) return;
    }
}

float Hit::element() const {
    switch (xi) {
        case XI::JIAN: return sword;
        case XI::SHUI: return water;
        case XI::HUO: return fire;
        case XI::MU: return wood;
        case XI::LEI: return thunder;
        case XI::NONE:
        case XI::QI: return qi;
        default: return 0;
    }
}

// The hit's damage or, as long as there is none, the factors that the damage will be a product of.
double Hit::worth() const { return damage != 0 ? damage : double(factor) * (1 + element() / 100) * (1.5 + more / 100); }

// False, too, while nothing can hit the foe.
bool Hit::near(float radius) const {
    const Ref<Collider>& box = foe.boxcollider2D;
    if (!box || !box->running()) return false;
    const Vec2 from = (foe.playerUnit ? *foe.playerUnit : hero.object()).position();
    return (box->closest(from) - from).squared() <= radius * radius;
}

void Hit::become(double now) { damage = foe.isNpc() ? whole(now) : now; }

double whole(double damage) { return std::abs(damage) < 0x1p63 ? std::trunc(damage) : 0x1p63; }

// ---- What all damage is a multiple of ----------------------------------------------------------------------------------

// The attributes that relics measure the hero by.
static int measured(const charStatus& hero, int attribute) {
    switch (attribute) {
        case AttrType::defense: return toInt(hero.getDefense());
        case AttrType::critical: return hero.getCritical();
        case AttrType::ammorange: return hero.getBallisticRange();
        default: return 0;
    }
}
static float relicFactor(const Hit& by) {
    if (by.foe.isNpc()) return 1;
    int thousandths = 0;
    for (const auto& [type, relic] : game.danyaoSys.equipJiuxiu_dic)
        if (relic->curEffectType == kEveryElement || relic->curEffectType == by.xi)
            thousandths += GetCurrentTriggerEffect(*relic, by.xi, measured(by.hero, relic->config.effectBaseType));
    return 1 + float(thousandths) / 1000;
}

float towerFactor() { return TowerBonus::current ? float(TowerBonus::current->getCopyGiftFunctionParam(1).first + 1) : 1; }

float guildShare(XI xi) {
    const auto& guild = GuildBonus::current;
    if (!guild) return 0;
    switch (xi) {
        case XI::JIAN: return guild->GetSwordRatio();
        case XI::SHUI: return guild->GetWaterRatio();
        case XI::HUO: return guild->GetFireRatio();
        case XI::MU: return guild->GetWoodRatio();
        case XI::LEI: return guild->GetLightningRatio();
        default: return 0;
    }
}

// With which a hit by a skill begins. The gift takes the place of the tower's factor, even of a larger one.
static float baseFactor(const Striker& by) {
    return gift(Gift::FullHealthTwice) && by.hero.HP >= float(by.hero.getMaxHp()) ? 2 : towerFactor();
}

static float strength(const Hit& hit) {
    return hit.hero.coreAttGraph.DingZhiMultiplier * hit.factor * (1 + hit.share) * hit.skill->getHate() * hit.hero.getAttackAttonNew();
}

// ---- Hits by skills of the hero ------------------------------------------------------------------------------------------

static void byArtOrTreasure(Hit& hit) {
    hit.follow(skillFirst);
    if (hit.over) return;
    hit.follow(skillSecond);
    hit.share = hit.element() / 100 + (hit.foe.isNpc() ? 0 : guildShare(hit.xi));
    if (hit.extra.atton > 0) {         // of the bullet: for one element, none being breath, or for all (BUFF)
        if (hit.extra.xi == (hit.xi == XI::NONE ? XI(XI::QI) : hit.xi)) hit.share += hit.extra.atton / 100;
        else if (hit.extra.xi == XI::BUFF) hit.percent(hit.extra.atton);
    }
    hit.become(strength(hit) * relicFactor(hit));
    if (!std::isfinite(hit.damage)) hit.damage = 0x1p63;       // the most that `whole` gives
    hit.follow(skillEnd);
    hit.damage = std::max(hit.damage, 0.0);
}

// Talismans have fewer rules, of their own. 42201 is the one of water, 42301 that of fire.
// Bonuses for an element only count for rows that name it: those of today have the element FUFA, which takes none.
// WaterTalismans strengthens all by 1.2, and all but these two by another 1.2 and by frost.
static constexpr Rule kTalismanRules[] = {
    {.gift = Gift::WaterTalismans, .times = 1.2f},
    {.effect = 73, .health = kOverHalf, .times = 1.2f},
    {.name = "battle level", .then = [](Hit& hit) { hit.times(float(hit.levelTens() + 1)); }},
    {.ids = {42201}, .then = [](Hit& hit) { hit.water += hit.jueValue(2023) + hit.jueValue(209); }},
    {.ids = {42201}, .art = 4120141, .against = Against::Npcs, .own = BUFF::XUNLEI, .then = [](Hit& hit) { hit.water += hit.artValue(4120141); }},
    {.ids = {42301}, .then = [](Hit& hit) {
        const float art = hit.artValue(41307);
        hit.fire += art + art * float(std::max(hit.attr(74091), 0)) / 100 + hit.jueValue(2022) + hit.jueValue(209);
    }},
    {.gift = Gift::WaterTalismans, .when = [](const Striker& by) { return by.id != 42201 && by.id != 42301; }, .times = 1.2f,
     .then = [](Hit& hit) { if (hit.on(BUFF::BINGSHUANG)) byFrost(hit, true); }},
    {.ids = {42301}, .effect = 254, .against = Against::Boss, .then = [](Hit& hit) { if (hit.critical && Global::RDInt(0, 100) < 61) hit.percent(120); }},
};
static constexpr Rules kTalismanChapters[] = {kTalismanRules};
Book talisman(kTalismanChapters);

static void byTalisman(Hit& hit) {
    hit.percent(hit.hero.sksys->getFuFaSkill(hit.id)->getAttr(AttrType::attack));
    hit.follow(talisman);
    hit.share = hit.element() / 100;
    hit.become(double(strength(hit)) * relicFactor(hit));      // in double precision, unlike arts
    if (!(std::abs(hit.damage) <= 0x1p63)) hit.damage = 0x1p63;  // the most that talismans do, unlike arts; also when it is no number
    hit.follow(talismanEnd);
}

// ---- The way in --------------------------------------------------------------------------------------------------------

// A set of equipment gives an element to skills without one.
static const skillConfig* withElementOfSet(const skillConfig* row, XI& xi) {
    static constexpr XI::Name kElements[] = {XI::SHUI, XI::HUO, XI::MU, XI::LEI, XI::JIAN};  // of effects 401 to 405
    struct Turned {
        const skillConfig* row;
        XI xi;
        skillConfig copy;
    };
    static Dict<int, Turned> rows;     // by skill; made anew when its row or the element has changed since
    const AttrTable& effects = game.fightCtrl->chinfo->zhuangbeiBuff;
    for (int i = 0; i < int(std::size(kElements)); ++i) {
        if (!effects.has(401 + i)) continue;
        const Turned* known = rows.find(row->id);
        if (!known || known->row != row || known->xi != kElements[i] || known->copy.hate != row->hate) {
            rows.set(row->id, {row, kElements[i], Helper::GetNewConfig(*row, kElements[i])});
            known = rows.find(row->id);
        }
        xi = known->xi;
        return &known->copy;
    }
    return row;
}

std::optional<double> damageOfSkill(const Foe& foe, const skillConfig*& skill, double brought, bool critical, skillAtton extra) {
    XI xi = ShenTongCtrl::GetShenTongXi(skill);
    if (xi == XI::NONE) skill = withElementOfSet(skill, xi);
    Hit hit(foe, skill, skill->id, xi);
    hit.brought = brought;
    hit.critical = critical;
    hit.extra = extra;
    hit.factor = baseFactor(hit);
    if (hit.hero.sksys && hit.hero.sksys->isFuFaSkill(skill->id)) byTalisman(hit);
    else byArtOrTreasure(hit);
    if (hit.over) return {};
    if (Breakdown::listener && Nest::depth == 1) Breakdown::listener->say("damage", hit.damage);
    return hit.damage;
}

// The ice mist of a companion shatters the frozen and freezes others.
IceMist iceMistOn(const Foe& foe, const npcSkill& skill) {
    const npcInfo* npc = foe.HP > 0 ? giver(foe.buffs, BUFF::NPC_BINGWU) : nullptr;
    if (!npc) return IceMist::Nothing;
    if (foe.isBinDong) {
        const double chance = 1u << foe.kind & Against::Ordinary ? getShenTongEffect(*npc, 7102003, 0) : 0;
        return chance > 0 && chance >= Global::RDFloat(1, 100) ? IceMist::Shatters : IceMist::Nothing;
    }
    const int chance = skill.id == 7002001 ? toInt(getShenTongEffect(*npc, 7102001, 0)) : 0;
    return chance > 0 && Global::byChance(chance) ? IceMist::Freezes : IceMist::Nothing;
}

void monsterStatus::OnDamage(double damageValue, bool isDoubleDamage, const skillConfig* skillcfg, const shenbing_skillInfo* ssssbcfg,
                             const npcSkill* npcskillcfg, skillAtton skAtton, bool isAreaDamge) {
    if (!monsterConfig || isFaded()) return;
    lastBehatePlayer = Time::now();
    if (skillcfg) {
        const std::optional<double> worth = damageOfSkill(*this, skillcfg, damageValue, isDoubleDamage, skAtton);
        if (!worth) return;
        damageValue = *worth;
    } else if (ssssbcfg && isDoubleDamage) {
        damageValue = calDoubleDamage(damageValue, nullptr);
    }
    PiaoXue(skillcfg, damageValue, isDoubleDamage);
    ReduceHP(skillcfg, damageValue, isAreaDamge, ssssbcfg);
    const IceMist mist = npcskillcfg && !skillcfg ? iceMistOn(*this, *npcskillcfg) : IceMist::Nothing;
    if (mist == IceMist::Freezes) setBinDong(0);
    if (mist != IceMist::Shatters) return;
    HP = 0;
    startDie(nullptr, 0, Blow::Hit);
}
