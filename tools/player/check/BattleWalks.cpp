#include "battle/companions/NpcSkillSystem.h"
#include "battle/companions/NpcStatus.h"
#include "battle/flow/FightCtrl.h"
#include "battle/flow/TileScene.h"
#include "battle/flow/Waves.h"
#include "battle/hero/BuffManager.h"
#include "battle/hero/charStatus.h"
#include "battle/hud/FightTopUI.h"
#include "battle/monster_skills/MonsterSkill.h"
#include "battle/monster_skills/monsterSkillSystem.h"
#include "battle/monsters/monsterStatus.h"
#include "config/C.h"
#include "config/Modes.h"
#include "config/Pets.h"
#include "config/Skills.h"
#include "config/StageType.h"
#include "config/Stages.h"
#include "core/FactroyManager.h"
#include "core/Music.h"
#include "crafts/swords/SwordRules.h"
#include "engine/base/Random.h"
#include "engine/base/Text.h"
#include "engine/contact/Collider.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Drawable.h"
#include "engine/object/Time.h"
#include "equipment/spirits/SpiritRules.h"
#include "growth/cultivation/InnerView.h"
#include "growth/stars/Pets.h"
#include "modes/rooms/RoomRules.h"
#include "player/check/Arena.h"
#include "player/check/RedGround.h"
#include "player/check/Walk.h"
#include "state/Saves.h"
#include "state/records/Battle.h"
#include "state/service/StageRules.h"
#include "tables/Named.h"

// The walks over stages and over those who fight beside and against the hero.

void prepareMode(const stage& row) {
    constexpr int kDragon = 970, kLastDragon = 972;    // stages, one for each difficulty
    if (game.fightCtrl) Player::run("home");           // the end of a battle forgets what was told for the next
    beginBattle(game, row.id);
    game.fightSceneId = row.id >= kDragon && row.id <= kLastDragon ? row.id - kDragon + 1 : 1;
    game.fightData = {};
    if (row.type == StageType::Herbs || row.type == StageType::GuildBoss) game.curcopymapid = row.id;  // no copy map: the stage stands for one
    if (row.type == StageType::GuildBoss) game.fightData = FightData{.fateId = 1, .initLevel = 1, .fightTime = 60};
    for (const auto& [id, copy] : SD::copymap_Dic)
        if (copy.stage == row.id) game.curcopymapid = id;
}

namespace {

constexpr double kLongestCast = 10;    // s that are watched

// ---- Stages: each is entered, fought a little, and lost ----------------------------------------------------------------

// Every enemy falls as it comes, until the battle is won. The result is mostly shown some seconds later.
std::string win(const List<std::string>& words) {
    constexpr double kLongest = 600;   // s
    if (!words.empty()) prepareMode(SD::stage_Dic.at(number(words[0]))), Player::run("fight " + words[0]);
    const double end = Time::real() + kLongest;
    for (; game.fightCtrl && game.fightCtrl->result.empty() && !game.fightCtrl->isDecided(); Player::run("auto 0.1")) {
        if (Time::real() > end) throw Failure("the battle is not won by slaying");
        Player::run("slay");
    }
    Player::waitReal(0.3);             // the last one lands, and leaves his spoils
    return {};
}
[[maybe_unused]] const bool known = (Player::add("win [STAGE]", 0, 1, win), true);

// All stages but the opening scene, in which nobody fights.
Ids battles() {
    List<int> ids = SD::stage_Dic.keys();
    ids.remove(C::START_OPENING_1);
    return idsOf(ids);
}

// At the edge of the screen he would be cut off, or lie under the controls.
void standClearOfEdges(const FightCtrl& fight) {
    constexpr float kClear = 3.5f;     // units
    if (game.isFightStop || fight.isNoRangeMap || fight.getCVOrthographicSize() < C::DefCameraDistance) return;  // the camera closes in on whoever falls
    const Rect view = fight.cv->view();
    if (!Rect{view.x + kClear, view.y + kClear, view.width - 2 * kClear, view.height - 2 * kClear}.contains(fight.player->position()))
        throw Failure("cornered, the hero stands at the edge of the screen");
}

// The corners of his field hold the hero also while nothing touches him, and he is seen there.
void leanIntoCorners() {
    const FightCtrl& fight = *game.fightCtrl;
    if (!fight.result.empty() || !battleField.map) return;
    charStatus& hero = *fight.chinfo;
    const Rect field = *battleField.map;
    const bool wasTouchable = hero.isTouchable();
    for (const Vec2 way : {Vec2{-1, -1}, {1, -1}, {-1, 1}, {1, 1}}) {
        hero.object().setPosition(field.centre() + Vec2{way.x * (field.width / 2 - 2), way.y * (field.height / 2 - 2)});
        hero.closeDamgeBox();
        Player::run("stick " + text::format(way.x, "F0") + " " + text::format(way.y, "F0") + " 1");
        if (!game.fightCtrl || !fight.result.empty()) return;
        if (!fight.curtilescent->polygonCollider->contains(hero.object().position())) throw Failure("the hero leaves the field");
        standClearOfEdges(fight);
    }
    if (wasTouchable) hero.showDamgeBox();
}

enum Sword { None, Plain, OfAttack };  // the last: its power brings attack

// Beside his equipment and stars: a pet, a title, the inner view, a spirit in his ring, and that natal sword.
void wearMore(Sword sword) {
    constexpr int kTitle = 5110, kPowerOfAttack = 719952;
    game.petData.index = 2;
    game.huanjingdata.chenghaoId = kTitle;
    innerView().dicSelected[1] = {nodeAttr{.type = 1, .attrId = AttrType::attack, .num = 10}};
    for (const Shared<zhuangbeiLV>& ring : spirits::freeRings())
        if (ring->equiped) spirits::resonate(*spirits::all()[0], ring->onlyid);
    const swords::Sword own = (*game.benMingData.dicBenMingFeiJian.begin()).second;
    int& power = own->dicSuiPian.at(1)->initialId;
    static const int plain = power;
    power = sword == OfAttack ? kPowerOfAttack : plain;
    game.benMingData.equipOnlyid = sword == None ? 0 : own->onlyid;
}

std::string valuesOnRoad(Sword sword) {
    wearMore(sword);
    Player::run("fight 1");
    return valuesOf(*game.fightCtrl->chinfo);
}

bool isSilent() {  // the herb valley has music of its own
    const Ref<FightCtrl> fight = game.fightCtrl;
    return fight && fight->result.empty() && !fight->isWon && fight->curStage().type != StageType::Herbs && fight->oggBGM->audioMy->clip.empty();
}

void tryStage(const std::string& id) {
    constexpr int kMostLives = 3;
    static const std::string onRoad[] = {valuesOnRoad(None), valuesOnRoad(Plain), valuesOnRoad(OfAttack)};
    const stage& row = SD::stage_Dic.at(number(id));
    const Sword worn = row.type == StageType::Herbs ? Plain : OfAttack, counts = row.type == StageType::Defence ? None : worn;
    wearMore(worn);
    prepareMode(row);
    Player::run("fight " + id);
    if (valuesOf(*game.fightCtrl->chinfo) != onRoad[counts]) throw Failure("what he wears does not count as it does on the road");
    Player::run("auto 4");
    leanIntoCorners();
    if (isSilent()) Player::run("auto 8");             // until a boss who comes late brings his music
    if (isSilent()) throw Failure("is fought in silence");
    for (int lives = 0; lives < kMostLives && game.fightCtrl && game.fightCtrl->result.empty(); ++lives) {
        Player::run("fall");
        Player::waitReal(2.5);
    }
}

void enterPoint(int room) {
    Player::run("fight " + std::to_string(rooms::kMapStage));
    Player::run("room " + std::to_string(room));
}

void enterEndlessRoom() {
    game.zldkLevel = 2;                // the endless map whose last room this is
    enterPoint(rooms::kEndlessRoom);
    game.fightCtrl->isZLSWuJingModel = true;
    game.fightCtrl->setCurZLSStagePointId(rooms::kBossPoint);
}

// Bosses whom nobody can slay and waves without end are fought until the hero falls: so he must, early on the road as well as at its end.
Ids stagesWithoutEnd() {
    constexpr double kNobodySlays = 1e18;
    List<int> ids;
    for (const auto& [id, row] : SD::stage_Dic)
        if (const monsterInfo* boss = SD::monster_Dic.find(row.bossid); boss && boss->HP >= kNobodySlays) ids.add(id);
    ids.add(rooms::kEndlessRoom);      // a room: no stage has its id, and by that tryToOutlast knows it
    return idsOf(ids);
}

void tryToOutlast(const std::string& id) {
    for (const char* player : {"expected 10 1", "expected 80 1", "rich"}) {
        Player::run(player);
        if (const stage* row = SD::stage_Dic.find(number(id))) prepareMode(*row), Player::run("fight " + id);
        else enterEndlessRoom();
        Player::run("auto 1800");
        if (game.fightCtrl && game.fightCtrl->result.empty()) throw Failure(std::string("doesn't fell ") + player + " in half an hour");
    }
}

void tryRoom(const std::string& id) {
    const bool onMap = SD::zls_stage_dic.has(number(id));
    game.zldkLevel = 1;
    if (onMap) enterPoint(number(id));
    else Player::run("fight " + std::to_string(rooms::kStage)), Player::run("room " + id);
    Player::run("auto 6");
}

Ids allRooms() {
    List<int> ids = SD::zldg_stage_dic.keys();
    for (const int id : SD::zls_stage_dic.keys()) ids.add(id);
    return idsOf(ids);
}

// ---- Monsters and their skills -----------------------------------------------------------------------------------------

constexpr int kAllHits = 1'000'000;    // for the hero to ignore: more than any try brings

// No monsters, and a hero who casts nothing and whom no hit harms.
Arena emptyArena() {
    Arena arena(1, {});
    arena.forgetSkills();
    arena.hero().MianShangBuffNum = kAllHits;
    return arena;
}

monsterStatus& bring(int monster) {
    FightCtrl& fight = *game.fightCtrl;
    Object* made = fight.freshMonsterOnPostion({}, monster, fight.player->position() + Vec2{4, 0}, fight.player.get());
    if (!made) throw Failure("does not come");
    return made->need<monsterStatus>();
}

void slayAll(Arena& arena) {
    Player::run("slay");
    arena.play(1);
}

void tryMonster(const std::string& id) {
    Arena arena = emptyArena();
    bring(number(id));
    arena.play(2);
    slayAll(arena);
}

// Of waves that differ only in their numbers, the first.
Ids wavesOfEachKind() {
    Dict<std::string, int> first;
    for (const auto& [id, row] : SD::stage_wave_Dic) {
        std::string kind = row.enemy;
        std::erase_if(kind, [](char sign) { return std::isdigit(static_cast<unsigned char>(sign)); });
        kind += std::to_string(row.spec);
        if (!first.has(kind)) first.set(kind, id);
    }
    List<int> ids;
    for (const auto& [kind, id] : first) ids.add(id);
    return idsOf(ids);
}

void tryWave(const std::string& id) {
    Arena arena = emptyArena();
    game.fightCtrl->listWaveing.add(Waveing(number(id), game.fightCtrl->flyTimes, 0, 0, 0));
    arena.play(4);
    slayAll(arena);
}

// The first monster that has the skill; a plain boss for skills that maps, affixes and other skills give.
int casterOf(const std::string& skill) {
    constexpr int kPlainBoss = 311;
    for (const auto& [id, row] : SD::monster_Dic) {
        List<std::string> skills = text::split(row.skills, ',');
        for (const std::string& moment : text::split(row.skillAI, ','))
            for (const std::string& due : text::split(moment.substr(moment.find(':') + 1), '&')) skills.add(due);
        if (skills.contains(skill)) return id;
    }
    return kPlainBoss;
}

// How long a skill is watched, s.
double lengthOf(const auto& row) { return std::min(row.ContinueTime / 1000.0 + 1, kLongestCast); }

// Brings a monster that has the skill, and lets it cast that at once.
monsterStatus& casting(const monsterSkill& row) {
    monsterStatus& unit = bring(casterOf(std::to_string(row.id)));
    monsterSkillSystem& skills = unit.object().need<monsterSkillSystem>();
    if (!row.skillPre.empty()) skills.clearSkill();
    if (!mayStart(row.id, unit))           // some skills wait for a state of the monster
        for (const char* state : {"SwitchPoison", "bihe"}) unit.SetParam(state, true);
    const bool isCast = !row.skillPre.empty();         // else a trait that rules ask for
    if (isCast && !skills.cast(row.id)) throw Failure("doesn't start");
    return unit;
}

// These fall anywhere or beside the hero; but 1043 is as strong as its owner, whose touch must not count here.
constexpr int kSpareWhoStands[] = {1021, 1024, 1039, 1043, 1051, 1052, 10511, 10521, 10522};

void tryMonsterSkill(const std::string& id) {
    const monsterSkill& row = SD::monsterSkill_Dic.at(number(id));
    bool hurts = false;
    for (uint64_t chance = 1; !hurts; ++chance) {
        constexpr int kCasts = 8;                      // some aim by chance, and miss now and then
        if (chance > kCasts) throw Failure("hurts nobody who stands still");
        Arena arena = emptyArena();
        Random::shared().reseed(chance);
        casting(row).hate = 0;
        charStatus& hero = arena.hero();
        hero.MianShangBuffNum = 0;
        hurts = row.hate <= 0 || std::ranges::find(kSpareWhoStands, row.id) != std::end(kSpareWhoStands);
        for (const double ends = Time::real() + lengthOf(row); Time::real() < ends; hurts |= hero.HP < float(hero.getMaxHp())) {
            hero.HP = float(hero.getMaxHp());
            Player::frame();
        }
        hero.MianShangBuffNum = kAllHits;
        slayAll(arena);
    }
}

// ---- Red ground --------------------------------------------------------------------------------------------------------

// A body, a shot or a pool: the hero sees what hurts him.
bool isSeenAt(const Collider& body) {
    constexpr float kStride = 0.4f;    // units that a shot flies in a frame
    return std::ranges::any_of(Contacts::inCircle(body.centre(), body.radius() + kStride, Layers{}), [&](const Collider* one) {
        bool isSeen = false;
        one->object().eachBelow<Drawable>([&](const Drawable& part) { isSeen |= part.running() && part.band != Drawable::Band::Danger; }, false);
        return isSeen && &one->object() != &body.object();
    });
}

// The first hostile NPC that has the skill; or none.
int foeWith(int skill) {
    for (const auto& [id, row] : SD::npc_monsterinfo_Dic)
        if (text::split(row.skills, ',').contains(std::to_string(skill))) return id;
    return 0;
}

Object& castingFoe(const npcSkill& row) {              // near enough for what breaks out around it
    FightCtrl& fight = *game.fightCtrl;
    Object* made = fight.freshNPCMonsterOnPostion({}, foeWith(row.id), fight.player->position() - Vec2{3, 0}, nullptr);
    if (!made) throw Failure("does not come");
    NpcSkillSystem& skills = *made->need<NpcStatus>().sksys;
    skills.removeAllSkills();
    skills.addSkill(row.id);
    if (!skills.cast(row.id)) throw Failure("doesn't start");
    return *made;
}

struct Threat {
    std::function<Object&()> come;                     // brings the caster, who casts at once
    double length;                                     // s
};
constexpr int kBursts = 24;            // no cast: a monster with this skill runs to the hero, and bursts there

Threat threatOf(const std::string& id) {
    if (const List<std::string> words = text::split(id, ':'); words.count() > 1) {
        const npcSkill& row = SD::npcSkill_Dic.at(number(words[1]));
        return {[&row]() -> Object& { return castingFoe(row); }, lengthOf(row)};
    }
    const monsterSkill& row = SD::monsterSkill_Dic.at(number(id));
    return {[&row]() -> Object& { return casting(row).object(); }, row.id == kBursts ? kLongestCast : lengthOf(row)};
}

// The hero sees red ground, takes a moment, and walks off it in the direction `way`, degrees. True when nothing has hurt him but
// what he could see.
bool leavesUnhurt(const Threat& threat, float way) {
    constexpr double kMoment = 0.4, kLongestPause = 2;         // s
    charStatus& hero = *game.fightCtrl->chinfo;
    Object& feet = hero.object();
    const Vec2 from = feet.position();
    const Ref<Object> caster = threat.come();
    RedGround ground;
    double redSince = 0, lastRed = Time::real();
    bool unhurt = true;
    for (const double ends = Time::real() + threat.length; Time::real() < ends && Time::real() < lastRed + kLongestPause;) {
        ground.look();
        if (!ground.isEmpty()) lastRed = Time::real();
        const bool isOn = ground.isBelow(feet.position()) || ground.isNear(feet.position());
        if (!isOn) redSince = Time::real();
        else if (Time::real() > redSince + kMoment) feet.setPosition(feet.position() + Vec2::towards(way) * (hero.getSpeed() * Time::kStep));
        const bool isSeen = isSeenAt(feet.need<Collider>());
        hero.HP = float(hero.getMaxHp());
        Player::frame();
        if (hero.HP >= float(hero.getMaxHp()) || isSeen || isSeenAt(feet.need<Collider>())) continue;
        ground.look();
        if (!ground.isBelow(feet.position()) && !ground.isNear(feet.position())) throw Failure("hurts beside its red ground");
        unhurt = false;
    }
    if (caster.sameUse()) FactroyManager::Despawn(caster);
    feet.setPosition(from);
    hero.buffManager->clearAll();
    Player::waitReal(1);
    return unhurt;
}

void tryRedGround(const std::string& id) {
    const Threat threat = threatOf(id);
    Arena arena = emptyArena();
    arena.hero().MianShangBuffNum = 0;                 // here hits count, but none fells him
    arena.hero().addAttr(AttrType::addMaxHP, 1'000'000);
    Player::waitReal(3);               // at first nothing hurts him
    int ways = 0;
    for (float way = 0; way < 360; way += 45) ways += leavesUnhurt(threat, way);
    if (ways == 0) throw Failure("nobody gets off its red ground in time");
}

// All cast skills but the dragon's aimed strike, which never misses, and the vine, which he sees coming; those of hostile NPCs as foe:ID.
Ids castSkills() {
    constexpr int kVine = 1068;
    List<int> ids{kBursts};
    for (const auto& [id, row] : SD::monsterSkill_Dic)
        if (!row.skillPre.empty() && row.skillPre != "skill_long_fa" && id != kVine) ids.add(id);
    Ids all = idsOf(ids);
    for (const int id : SD::npcSkill_Dic.keys())
        if (foeWith(id)) all.add("foe:" + std::to_string(id));
    return all;
}

// ---- Companions and hostile NPCs ---------------------------------------------------------------------------------------

void tryFoe(const std::string& id) {
    Arena arena = emptyArena();
    Player::run("foe " + id);
    arena.play(kLongestCast);
    slayAll(arena);
}

// A script serves both sides.
void tryNpcSkill(const std::string& id) {
    Arena arena;
    arena.forgetSkills();
    arena.hero().MianShangBuffNum = kAllHits;
    Player::run("companion " + id);
    Player::run("foe " + std::to_string(SD::npc_monsterinfo_Dic.keys()[0]) + " " + id);
    arena.play(lengthOf(SD::npcSkill_Dic.at(number(id))));
    slayAll(arena);
}

// Whether the game's own code names the pet: by `pet == ID`, `petData.index == ID` or `isPet(game, {ID, ...})`.
bool rulesAskForPet(const std::string& pet) {
    static const Source list({}, "isPet(game, {"), one({}, "pet =="), chosen({}, "petData.index ==");
    const int brace = list.count() - 1;                // its token in `list`
    return std::ranges::any_of(sources(), [&](const Source& file) {
        const auto names = [&](const Source& place) {
            return std::ranges::any_of(findTokens(file, place), [&](int at) { return file.is(at + place.count(), pet); });
        };
        return names(one) || names(chosen) || std::ranges::any_of(findTokens(file, list), [&](int at) {
            return std::ranges::any_of(file.listIn(at + brace), [&](const Source::Range& id) { return file.is(id.from, pet); });
        });
    });
}

void tryPet(const std::string& id) {
    if (!rulesAskForPet(id)) throw Failure("no rule asks for it");
    if (game.fightCtrl) Player::run("home");
    game.petData = {.yutuLv = kTopPetLevel, .longLv = kTopPetLevel, .index = number(id), .dicPets = {{number(id), kTopPetLevel}}};
    savePetData();
    Arena().play(5);
}

const Walks walks{
    {"stage", battles, tryStage, {"rich"}},
    {"lastingBoss", stagesWithoutEnd, tryToOutlast},
    {"room", allRooms, tryRoom, {"rich"}},
    {"wave", wavesOfEachKind, tryWave},
    {"monster", [] { return idsOf(SD::monster_Dic.keys()); }, tryMonster},
    {"monsterSkill", [] { return idsOf(SD::monsterSkill_Dic.keys()); }, tryMonsterSkill},
    {"redGround", castSkills, tryRedGround},
    {"foe", [] { return idsOf(SD::npc_monsterinfo_Dic.keys()); }, tryFoe},
    {"npcSkill", [] { return idsOf(SD::npcSkill_Dic.keys()); }, tryNpcSkill},
    {"pet", [] { return idsOf(SD::pet_Dic.keys()); }, tryPet},
};

}  // namespace
