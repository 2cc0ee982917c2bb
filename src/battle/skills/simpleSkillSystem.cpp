/*
 * Runs a battle unit's skills on a clock of its own. Each step advances that clock, then goes
 * through the learned skills: casts whose time is up are ended, a skill with no cast left may turn
 * into its fused form, and one that is ready is cast and leaves a record in its list. The records
 * in dicSkills tie these parts together: casting adds them, ending lowers their running flag, and
 * serve clears them out. Ending and deploying run skill scripts that may learn or forget skills,
 * so the change counter tells a running pass when its references can no longer be trusted.
 * Duration and cooldown are worked out anew at each query from the row, the hero's attributes and
 * his perks.
 */
#include "battle/skills/simpleSkillSystem.h"
#include "battle/flow/FightCtrl.h"
#include "battle/hero/BuffManager.h"
#include "battle/hero/CharacteMotor.h"
#include "battle/hero/CharacterArmatureAnimtion.h"
#include "battle/hero/MingZuo.h"
#include "battle/hero/ShenTongCtrl.h"
#include "battle/hero/ZhuangBeiBuffInfo.h"
#include "battle/hero/charStatus.h"
#include "battle/hero/shenBinCtrl.h"
#include "battle/skills/BulletParts.h"
#include "battle/skills/BulletSetting.h"
#include "battle/skills/Casts.h"
#include "battle/skills/IPlayerSkill.h"
#include "battle/skills/Roster.h"
#include "battle/skills/simpleButtleControll.h"
#include "core/FactroyManager.h"
#include "core/pure/Global.h"
#include "engine/base/Log.h"
#include "engine/object/Guard.h"
#include "engine/object/Time.h"
#include "state/Player.h"

static const Registered<simpleSkillSystem> entry("simpleSkillSystem");
// Second-stage perks of treasures.
constexpr int kGreatSword = 22065;     // 301: one sword in place of many
constexpr int kLastingWind = 36066;    // 1701: stays on the ground, and needs longer

void simpleSkillSystem::made() {
    characteMotor = object().get<CharacteMotor>();
    chInfo = object().get<charStatus>();
}
// For a unit that has no charStatus of its own; step does nothing until chInfo is set.
void simpleSkillSystem::setCharStatus() { chInfo = game.fightCtrl->chinfo; }
// Never null here, but an override may return null for an id that it does not cast, which is why
// cast checks for it.
const CastRule* simpleSkillSystem::ruleOf(int skillId) const { return &castRule(skillId); }
// Yields 0 for a unit that is not the hero's own, so perk branches such as the great sword's are
// never taken for it.
int simpleSkillSystem::treasurePerk(int skillId) const { return isHeros() ? chInfo->getPoSkillFabaoLv2Entries(skillId) : 0; }

// ---- What is learned ---------------------------------------------------------------------------------------------

bool simpleSkillSystem::learn(int skillId) {
    if (dicSkills.has(skillId)) return false;
    if (!SD::skillInfo_Dic.has(skillId)) {
        Log::once(Log::Level::Error, "there is no skillInfo row " + std::to_string(skillId));
        return false;
    }
    // Indexing alone creates the entry: learned, with an empty list of casts.
    dicSkills[skillId];
    // A pass over dicSkills may be under way further up the call stack; the new count makes it
    // stop.
    ++changes;
    return true;
}

void simpleSkillSystem::AddSkill(int skillId) {
    // learn is false for a skill he already has, so a repeated call does not show the armature
    // again.
    if (learn(skillId) && skillId == 40904) game.fightCtrl->showSkill40904Armature();
}
void simpleSkillSystem::AddSkill(int skillId, float seconds) {
    // The checks in learn run when the time is up, so a skill that was learned in the meantime is
    // simply left as it is.
    after(seconds, [this, skillId] { learn(skillId); });
}

void simpleSkillSystem::forget(int skillId) {
    // Drops the records without ending their casts, and leaves skillCD alone: a skill learned
    // again still waits for its old cooldown.
    if (dicSkills.remove(skillId)) ++changes;
}
void simpleSkillSystem::clearSkill() {
    dicSkills.clear();
    ++changes;
}

template <class Test>
static int countSkills(const simpleSkillSystem& skills, Test&& test) {
    int count = 0;
    // The row can be read without a check, since learn refuses ids that have none.
    for (const auto& [id, casts] : skills.dicSkills) count += test(SD::skillInfo_Dic.at(id).element());
    return count;
}
// Skills of qi count as treasures and as divine abilities.
int simpleSkillSystem::getFaBaoCount() const {
    return countSkills(*this, [](int xi) { return xi == XI::NONE || xi == XI::QI; });
}
int simpleSkillSystem::getShenTongCount() const {
    return countSkills(*this, [](int xi) { return xi != XI::NONE; });
}
int simpleSkillSystem::getAddSkillNumber() const {
    const int given = gift(Gift::GooseSword) && hasSkill(7701) ? 1 : 0;  // by the constellation
    // With 9 skills learned, 4 talismans equipped and 7701 given by the constellation, this is 9 -
    // 4 - 1 = 4.
    return dicSkills.count() - game.zongMenData.dicEquipNewFuFa.count() - given;
}

// ---- Ending ------------------------------------------------------------------------------------------------------

void simpleSkillSystem::end(skillDo& cast, int ending) {
    // Everything needed from the record is read before the script runs; after that, cast must not
    // be touched.
    cast.isRuning = false;
    const int id = cast.id;
    const Ref<Object> skill = cast.skillGameObject;    // the script may make the scheduler forget the record
    if (!skill.sameUse()) return;                      // another cast has it by now
    const CastRule& rule = *ruleOf(id);
    // told is a set of bits: the script hears only of the kinds of ending its rule names, while
    // the object is given back in either case.
    if (rule.told & ending)
        if (IPlayerSkill* script = scriptOn(*skill, id)) guarded(*skill, "endSkill", [&] { script->endSkill(); });
    // The script may itself have given the object back, and it must not be despawned under its
    // next user.
    if (!skill.sameUse()) return;
    Helper::clearSkillButtle(*skill);
    FactroyManager::Despawn(skill);
}

void simpleSkillSystem::endAll(int skillId, int ending) {
    if (!dicSkills.has(skillId)) return;
    // The list is taken out first, so a script that changes dicSkills cannot disturb the loop. The
    // skill stays learned with no casts.
    List<skillDo> casts = std::exchange(dicSkills[skillId], {});
    for (skillDo& cast : casts) end(cast, ending);
}
void simpleSkillSystem::removeSkill(int id) {
    // This has to come before forget, because endAll does nothing for a skill that is not learned.
    endAll(id, CastRule::Removed);
    forget(id);
}
void simpleSkillSystem::removeAllSkills() {
    // Goes over a copy of the ids, as the scripts may change dicSkills; endAll skips those
    // forgotten on the way.
    for (const int id : getSkillList()) endAll(id, CastRule::AllRemoved);
}
void simpleSkillSystem::killRuningSkill(int skillId) { endAll(skillId, CastRule::Always); }

// ---- Fusion ------------------------------------------------------------------------------------------------------

namespace {
// A base skill and its ways to fuse: having the perk turns it into the fused skill. An empty
// second way is all zeros, and the lookups below test for that.
struct Fusion {
    int base;
    struct Way { int perk, fused; } first, second;
};
constexpr Fusion kFusions[] = {
    {1, {3506, 101}, {}},
    {2, {2006, 201}, {}},
    {3, {2206, 301}, {}},
    {4, {2106, 401}, {556081, 40681}},
    {5, {2906, 501}, {}},
    {6, {2306, 601}, {}},
    {7, {2406, 701}, {}},
    {8, {2506, 801}, {}},
    {9, {2606, 901}, {556084, 40684}},
    {10, {2706, 1001}, {556086, 40686}},
    {11, {2806, 1101}, {}},
    {12, {3006, 1201}, {}},
    {13, {3106, 1301}, {556082, 40682}},
    {14, {3206, 1401}, {}},
    {15, {3306, 1501}, {}},
    {16, {3406, 1601}, {556083, 40683}},
    {17, {3606, 1701}, {556085, 40685}},
    {20, {3706, 2001}, {}},
};
const Fusion* fusionOf(int skillId) {
    const auto* found = std::find_if(std::begin(kFusions), std::end(kFusions), [&](const Fusion& f) { return f.base == skillId; });
    return found == std::end(kFusions) ? nullptr : found;
}
}  // namespace

bool simpleSkillSystem::CanSkillHeCheng(const skillConfig& skillconfig) const {
    const Fusion* fusion = fusionOf(skillconfig.id);
    return fusion && chInfo->GetEntrieGetCount(fusion->first.perk) > 0;
}

// The first way wins when both perks were taken. Skill 4 becomes 401 with perk 2106, but 40681
// with 556081 alone.
int simpleSkillSystem::fusesInto(int skillId) const {
    if (const Fusion* fusion = fusionOf(skillId))
        for (const auto& [perk, fused] : {fusion->first, fusion->second})
            if (fused && chInfo->GetEntrieGetCount(perk) > 0) return fused;
    return 0;
}

bool simpleSkillSystem::skillHeCheng(const skillConfig& skillconfig) {
    const int fused = fusesInto(skillconfig.id);
    if (!fused) return false;
    // Call this only when no cast of the skill runs, as serve does: forgetting drops the records,
    // and nothing would end those casts any more.
    forget(skillconfig.id);
    AddSkill(fused);
    return true;
}

// Adding both perks and taking away the given one leaves the other: for 2106 it is 2106 + 556081 -
// 2106 = 556081. Skills with one way are passed over, so their perks give 0.
int simpleSkillSystem::otherFusion(int perk) {
    for (const Fusion& f : kFusions)
        if (f.second.perk && (f.first.perk == perk || f.second.perk == perk)) return f.first.perk + f.second.perk - perk;
    return 0;
}
bool simpleSkillSystem::isFusedOtherwise(int perk) const {
    const int other = otherFusion(perk);
    return other && chInfo->GetEntrieGetCount(other) > 0;
}

// ---- The step ----------------------------------------------------------------------------------------------------

void simpleSkillSystem::step() {
    if (game.isFightStop || !chInfo) return;
    // The clock moves on before the check of his health, so cooldowns and durations also run down
    // while he is dead.
    flyTimes += Time::delta();
    tickStone();
    if (chInfo->HP <= 0 || !game.skillAB || !game.bulletAB) return;
    const uint32_t known = changes;
    // After a change to what is learned, the loop's references may be stale, so the remaining
    // skills wait for the next step.
    for (const auto& [id, casts] : dicSkills)
        if (!serve(SD::skillInfo_Dic.at(id), casts) || changes != known) return;
}

// Ends what is over and casts the skill if it may be cast. False: nothing more in this step.
bool simpleSkillSystem::serve(const skillConfig& row, List<skillDo>& casts) {
    const uint32_t known = changes;
    for (int i = 0; i < casts.count(); ++i) {
        if (casts[i].isRuning && flyTimes - casts[i].lastCD >= durationOf(row)) end(casts[i], CastRule::Expired);
        // The ending script may have removed this very list, so casts must not be read again after
        // a change.
        if (changes != known) return false;
    }
    // Also clears records whose cast never got an object, since these were added with the flag
    // down.
    std::erase_if(casts, [](const skillDo& cast) { return !cast.isRuning; });

    // The great sword of 301 does not stack, whatever its row says.
    const bool stackable = row.canOver == 1 && !(row.id == 301 && treasurePerk(301) == kGreatSword);
    // True lets the pass go on to the next skill; being held back here concerns this one alone.
    if (bBeenSkill || (!casts.empty() && !stackable)) return true;
    if (casts.empty() && skillHeCheng(row)) return false;
    if (fusesInto(row.id) || !isReady(row)) return true;  // casts that overlap would never leave it a moment to fuse

    // Of stacked casts the oldest is put so far back that it ends with the next step: by its milliseconds, taken as seconds.
    if (stackable && !casts.empty() && casts.count() >= row.canOverNum) casts[0].lastCD -= float(row.ContinueTime);
    // Stamped before the cast is tried, so a cast that fails still uses up its cooldown, and so
    // does one that strikeInstead replaces.
    skillCD.set(row.id, flyTimes);
    ++fightState.dicSkillCountRecode[row.id];
    if (isHeros() && row.element() != XI::NONE) ZhuangBeiBuffInfo::addShengTongSkillCountRecodePerMins(row.id);
    if (row.id == 40106 && strikeInstead()) return false;
    const skillDo record = cast(row);
    if (List<skillDo>* now = dicSkills.find(row.id)) now->add(record);  // the cast may have changed what is learned
    return true;
}

// A talisman needs its full energy, also where a cast costs less.
bool simpleSkillSystem::isReady(const skillConfig& row) const {
    if (const auto* talisman = fufaSkillDic.find(row.id); talisman && (*talisman)->curFuNeng < (*talisman)->costFuNeng) return false;
    const float* last = skillCD.find(row.id);
    // A skill that was never cast is ready at once.
    return !last || flyTimes - *last >= cooldownOf(row);
}

// The hero strikes as he casts; his legs go on with what they do.
static void strikeWithArms(charStatus& hero) {
    if (!hero.characteAnimation || !hero.characteAnimation->armatureComponent) return;
    CharacterArmatureAnimtion& body = *hero.characteAnimation;
    // With many skills casting close together, an attack that is still playing is not started
    // afresh.
    if (body.IsPlaying(body.attackAnimName)) return;
    body.RandomAttack();
    body.armatureComponent->playOver(body.attackAnimName, 1, "upperbody", 1);
}

// Always returns a record. Its running flag stays down unless an object was made, and serve then
// drops it in the next step.
skillDo simpleSkillSystem::cast(const skillConfig& row) {
    skillDo record(row.id, 1, 0, nullptr);
    if (!ruleOf(row.id)) return record;
    const CastRule& rule = *ruleOf(row.id);
    // A fused skill without a fromid is entered in the codex under its own id, unless the rule
    // names another.
    const int own = row.ishecheng == 1 && !row.fromid ? row.id : 0;
    if (const int fused = rule.codex ? rule.codex : own) addHechengTujian(game, fused);
    if (row.id == 40901) showWolf();

    const Vec2 at = rule.place == CastRule::Nowhere  ? Vec2{}
                    : rule.place == CastRule::InView ? Helper::getScreenCenter()
                                                     : object().position() + Vec2{0, rule.lift};
    Object* skill = FactroyManager::CreactSkill(rule.skillPre ? rule.skillPre : std::string_view(row.skillPre), at, 0, true);
    if (!skill) return record;
    if (rule.place == CastRule::OnCaster) skill->moveTo(&object());
    if (isHeros()) strikeWithArms(*chInfo);
    record.skillPre = record.skillGameObject = skill;  // always the same object: either name may be asked
    // durationOf is measured from this moment.
    record.lastCD = flyTimes;
    record.isRuning = true;

    // An inert cast, or one without a script, still counts as running and ends by its duration.
    IPlayerSkill* script = rule.inert ? nullptr : scriptOn(*skill, row.id);
    if (!script) return record;
    const Shared<fufaSkill> talisman = fufaSkillDic.get(row.id, {});
    // Null tells the script that the hero himself casts.
    Object* unit = isHeros() ? nullptr : &object();
    guarded(*skill, "DeploySkill", [&] { script->DeploySkill(row, talisman, unit); });
    if (talisman) {
        // The price may be lower than the full energy that isReady asks for, so some can be left
        // over.
        talisman->curFuNeng -= getNeedFuNeng(row.id);
        chInfo->freshFuNengSlider();
    }
    return record;
}

// ---- How long, how often -----------------------------------------------------------------------------------------

float simpleSkillSystem::durationOf(const skillConfig& row) const {
    if (row.id == 301 && treasurePerk(301) == kGreatSword) return 2;
    const int flight = chInfo->getSkillAddAttr(row.id, AttrType::ATTR_NEWFABAO_ADDFLYTIME);    // of the wind escapes
    // These percentages add up before they are applied: a row of 4000 ms with 20 and 10 gives 130
    // percent, so 5.2 s.
    const int percent = 100 + chInfo->getBallisticTime() + chInfo->getSkillBallisticTime(row.id) + flight;
    float seconds = float(row.ContinueTime) / 1000 * float(percent) / 100;
    if (row.isshentong == 1) {
        // Multiplies what the line above gave: 50 percent more turns 5.2 s into 7.8 s. Negative
        // values are ignored.
        seconds += seconds * std::max(0.f, ShenTongCtrl::getShengTongContinueAtton(row.id)) / 100;
        // Added last, so no percentage scales it.
        if (row.id == 40402) seconds += float(gift(Gift::LongerSummons));
    } else if (const auto* talisman = fufaSkillDic.find(row.id)) {
        seconds += seconds * std::max(0.f, (*talisman)->getAttr(AttrType::ammotime)) / 100;
    }
    return seconds;
}

// Points shorten the cooldown: 200 halve it, 400 leave a third. Some heroes have them for all but divine abilities, others for
// talismans alone.
static int heroPoints(bool talisman) {
    const int points = gift(Gift::TreasureCooldown);
    // The second gift is asked only for talismans, and only if the first gives nothing; the two
    // never add up.
    return points || !talisman ? points : gift(Gift::ArtCooldown);
}

// The points that stars, weapons and attributes give, again for all but divine abilities, also those of which a card names
// divine abilities alone.
static int otherPoints(const charStatus& hero) {
    int points = toInt(hero.getGongFaBuffAdd(AttrType::cooldown));
    for (const int weapon : {207, 2072, 2071}) points += shenBinCtrl::jue(weapon);
    if (const shenbinAttr* weapon = shenBinCtrl::getEquipShenBinAtt(327)) points += toInt(weapon->effect2);
    for (const AttrType attribute : {AttrType::ATTR_739914, AttrType::ATTR_739915}) points += std::max(0, hero.getAddAttr(attribute));
    return points;
}

float simpleSkillSystem::cooldownOf(const skillConfig& row) const {
    struct Fixed { int id, perk; float seconds; };     // perk 0: with or without one
    // These times are returned as they stand: no points, extra seconds or lower limit touch them.
    // They hold for the hero only, so a unit of another kind goes on to the calculation below.
    for (const Fixed& fixed : {Fixed{301, 22064, 0.5f}, {20102, 0, 6}, {501, 29066, 5}, {401, 21066, 4}})
        if (isHeros() && row.id == fixed.id && (!fixed.perk || treasurePerk(row.id) == fixed.perk)) return fixed.seconds;

    float seconds = float(row.CD) / 1000;
    if (row.id == 40404) seconds += seconds * float(std::max(0, chInfo->getAddAttr(AttrType::ATTR_722403))) / 100;
    if (row.id == 1701 && treasurePerk(1701) == kLastingWind) seconds += 10;

    int points = chInfo->getSkillReduceCD(row.id) + (isHeros() ? 10 * chInfo->buffs(BUFF::YEJI) : 0) + chInfo->getReduceCD();
    if (row.isshentong == 1) {
        points += toInt(ShenTongCtrl::getShenTongCDReduceAtton(row.id));
        // Records the sum for divine abilities at the latest query, before the formula turns it
        // into a share.
        if (isHeros()) fightState.shenTongCDDian = float(points);
    } else {
        points += heroPoints(isFuFaSkill(row.id)) + otherPoints(*chInfo);
    }
    const float least = row.id == 40402 ? 2.2f : 0.2f; // each cast of 40402 calls fighters
    // The share saved is points / (points + 200), so it nears the whole but never reaches it. A
    // cooldown of 8 s with 100 points becomes 8 * (1 - 100 / 300), about 5.3 s.
    seconds = std::max(seconds * (1 - float(points) / float(points + 200)), least);
    // Comes after the lower limit, so 1401 can fall below 0.2 s.
    if (isHeros() && row.id == 1401) seconds *= 1 - float(chInfo->getSkillAddAttr(1401, AttrType::ATTR_NEWFABAO_ADDCDREDUCE)) / 100;
    return seconds;
}

// ---- Casts that are special --------------------------------------------------------------------------------------

// Sword art 40106 may turn into another one, which then takes the whole step.
bool simpleSkillSystem::strikeInstead() {
    constexpr const char* kPause = "ATTR_722103";      // name of its cooldown
    const int percent = chInfo->getAddAttr(AttrType::ATTR_722103);
    // The chance is rolled last, and the pause begins only on success: a failed roll leaves the
    // next cast free to try again.
    if (percent < 1 || !getCanCoolDown(game, kPause, 2) || !Global::byChance(percent)) return false;
    setCoolDown(game, kPause);
    // This strike has no record in dicSkills, so serve will not end it; it is given back after its
    // row's duration, turned from ms into s.
    if (IPlayerSkill* strike = castSkill(401061, object().position()))
        FactroyManager::Despawn(&strike->object(), float(SD::skillInfo_Dic.at(401061).ContinueTime) / 1000);
    return true;
}

// The wolf of 40901 stays beside the hero and jumps at each cast.
void simpleSkillSystem::showWolf() {
    const bool second = chInfo->getAddAttr(AttrType::ATTR_749921) > 0;         // its second look names its animations 1 and 2
    // The first cast finds no wolf and makes one below; later casts find it here and let it
    // attack.
    if (chInfo->animi40901) {
        CharacterArmatureAnimtion& wolf = *chInfo->animi40901;
        wolf.RemoveDBEventListener();
        wolf.PlayeAnimtion2(second ? "2" : "attack", 1);
        // When the jump is over, onJumpRengShiTou puts the wolf back into its resting loop.
        wolf.addEventListener(*this, "wolf", [this](const std::string&) { onJumpRengShiTou(); });
        return;
    }
    const Vec2 beside = object().position() + Vec2{0, 1.5f};
    Object* wolf = FactroyManager::CreactSkillBullet(second ? "lang40901_2" : "lang40901", &object(), beside, 0, true);
    if (!wolf) return;
    wolf->setLocalScale(1);
    chInfo->animi40901 = wolf->get<CharacterArmatureAnimtion>();
    if (chInfo->animi40901) chInfo->animi40901->PlayeAnimtion2(second ? "1" : "stand", -1);
}

void simpleSkillSystem::onJumpRengShiTou() {
    if (!chInfo->animi40901) return;
    CharacterArmatureAnimtion& wolf = *chInfo->animi40901;
    // The listener was meant for that one jump; showWolf adds it again with the next.
    if (wolf.armatureComponent) wolf.armatureComponent->complete.drop(*this, "wolf");
    wolf.AddDBEventListener();
    wolf.PlayeAnimtion2(chInfo->getAddAttr(AttrType::ATTR_749921) > 0 ? "1" : "stand", -1);
}

// Cast directly rather than through serve, and at the fight's player, not at this component's
// object.
void simpleSkillSystem::ReliveSkill() { castSkill(99, game.fightCtrl->player->position()); }

void simpleSkillSystem::baoZha(std::string_view buttlePre, Vec2 position, int skillid, float delayDelete, float QiAtton, int bf,
                               int bufflay) {
    // The id must have a row: its values drive the burst, and hits keeps a pointer to it.
    const skillConfig& row = SD::skillInfo_Dic.at(skillid);
    Object* burst = FactroyManager::CreactSkillBullet(buttlePre, position, 0, true);
    if (!burst) return;
    BulletSetting::setBullet(*burst, row);
    if (simpleButtleControll* hits = burst->get<simpleButtleControll>()) {
        hits->skillCfg = &row;
        hits->throughNumbber = 1000;
        hits->setSkAtton(XI::QI, QiAtton);
        // Without a buff, both fields stay as the template and setBullet left them.
        if (bf != BUFF::NONE) {
            hits->buff = bf;
            hits->addbuffLay = bufflay;
        }
    }
    // Also reached by a burst that has no hit component: it is then merely shown for that time.
    FactroyManager::Despawn(burst, delayDelete);
}
