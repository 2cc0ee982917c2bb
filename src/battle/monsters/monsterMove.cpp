#include "battle/flow/FightCtrl.h"
#include "battle/flow/Landscape.h"
#include "battle/flow/TileScene.h"
#include "battle/hero/BuffManager.h"
#include "battle/hero/CharacteMotor.h"
#include "battle/hero/CharacterArmatureAnimtion.h"
#include "battle/hero/ModeBonuses.h"
#include "battle/hero/charStatus.h"
#include "battle/hud/FightTopUI.h"
#include "battle/monster_skills/MonsterScripts.h"
#include "battle/monster_skills/monsterSkillSystem.h"
#include "battle/monsters/Crowd.h"
#include "battle/monsters/EnemyAI.h"
#include "battle/monsters/monsterStatus.h"
#include "battle/skills/BulletSetting.h"
#include "config/C.h"
#include "config/Skills.h"
#include "config/Stages.h"
#include "core/FactroyManager.h"
#include "engine/object/Time.h"

// How monsters go about: towards the hero, out of the picture and back, home.

// Monster skills that change how their owner moves.
enum : int { kExplode = 24, kShy = 25, kShoots = 26, kLeap = 2001 };

// ---- Facing --------------------------------------------------------------------------------------------------------

Vec2 monsterStatus::direction() const {
    if (enemyAI) return enemyAI->moveDirection;        // also when the others run away
    const Ref<Object>& goal = isBack && backPoint ? backPoint : playerUnit;
    const Vec2 way = goal ? goal->position() - object().position() : Vec2{};
    return game.fightCtrl->isDecided() ? -way : way;   // without their boss they run away
}

void monsterStatus::face(Vec2 way) {
    if (!characteAnimation) return;
    if (way.x > 0) characteAnimation->LoaclAtRight();
    else characteAnimation->LoaclAtLeft();
}

void monsterStatus::freshAnimation() {
    flytimes = 0;
    standBack();
    // In a battle at double speed it steps as usual.
    if (Figure* figure = figureOf()) figure->timeScale = game.fightCtrl->topUI && game.fightCtrl->topUI->gameSpeed > 1 ? 0.5f : 1;
    if (monsterConfig->canmove != 1) return;
    face(direction());
    if (!hasSkill(kShy) || !characteAnimation) return;
    // A shy monster comes only while the hero looks away.
    bLimitMove = characteAnimation->isRight != game.fightCtrl->chinfo->characteAnimation->isRight;
    characteAnimation->PlayeAnimtion2(bLimitMove ? "stand" : "run", -1);
    if (Figure* figure = figureOf()) figure->paint.tint.a = bLimitMove ? 0.45f : 1;  // blows pass through it
}

// The colour of the map's ground, in its light. Where no landscape lays the ground it is the map's first sprite.
static Colour groundTone(const TileScene& map) {
    if (const Landscape* look = map.object().get<Landscape>()) return look->ground.tone() * look->light;
    const Sprite* floor = map.object().getBelow<Sprite>();
    return floor ? floor->picture.tone() * floor->paint.tint : kWhite;
}

// The farther an ordinary monster is from the hero, the nearer its colour comes to the ground's. So the eye finds the hero, what is
// close to him, and the elites and bosses.
void monsterStatus::standBack() {
    constexpr float kNear = 1.5f, kFar = 7;            // units
    constexpr float kLeast = 0.12f, kMost = 0.32f;     // share of the ground's colour
    Figure* figure = figureOf();
    const TileScene* map = game.fightCtrl->curtilescent.get();
    if (!figure || !playerUnit || !map) return;
    const float away = (playerUnit->position() - object().position()).length();
    const float share = mix(kLeast, kMost, clamp((away - kNear) / (kFar - kNear), 0.f, 1.f));
    figure->paint.flash = groundTone(*map).withAlpha(isBoss() || isJingYing() ? 0 : share);
}

// ---- Out of the picture and back -----------------------------------------------------------------------------------

// What the camera shows, and so many units more on each side.
static Rect viewOf(const FightCtrl& fight, Vec2 wider) {
    const Vec2 low = fight.vec - wider, high = fight.vec1 + wider;
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}
static bool isInside(const Rect& r, Vec2 p) { return p.x > r.x && p.y > r.y && p.x < r.x + r.width && p.y < r.y + r.height; }

// From time to time a monster looks whether it is in view. False: it is close by, and does nothing more in this frame.
bool monsterStatus::look() {
    if (checkDistance > (isSpeedMode() ? 4 : 2) && HP > 0) {   // s
        checkDistance = 0;
        const Vec2 at = object().position();
        if (playerUnit && (playerUnit->position() - at).length() < 6) {    // so close it is in view
            moving = true;             // it goes on the way it went
            return false;
        }
        if (!isInside(viewOf(*game.fightCtrl, {2, 2}), at)) leaveView();
    } else if (checkHideAramue > 0.5f) {
        checkHideAramue = 0;
        comeIntoView();
    }
    return true;
}

// In the herb valley the picture of a monster that leaves the view stays.
void monsterStatus::leaveView() {
    const bool back = monsterConfig->canback == 1 && canBack, small = monsterConfig->monsterType == 1;
    if (small && back && characteAnimation) characteAnimation->Stop();
    if (small && !beenSkillControll && !HerbField::current && animiArmatur) animiArmatur->activate(false);
    if (boxcollider2D) boxcollider2D->enable(false);
    if (back && monsterConfig->canmove == 1 && playerUnit && !beenSkillControll) catchUp();  // a skill may have put it in ambush
}

// A monster that the hero has left behind is put ahead of him, and walks from there: once for each place of the hero, else it would
// never reach one who stands.
void monsterStatus::catchUp() {
    const CharacteMotor* motor = playerUnit->get<CharacteMotor>();
    const Vec2 ahead = motor ? motor->movDir : Vec2{}, hero = playerUnit->position(), back = hero - object().position();
    const float lengths = ahead.length() * back.length();
    constexpr float kCos60 = 0.5f;
    if (game.fightCtrl->isDecided() || caughtUpWith == hero || (lengths >= 1e-15f && ahead.dot(back) <= kCos60 * lengths)) return;
    caughtUpWith = hero;
    const TileScene* map = game.fightCtrl->curtilescent.get();
    Vec2 place = map ? map->GetMoveDirSpawnPos(ahead) : Vec2{};
    if (place == Vec2{}) {
        const float twice = back.length() * 2;
        place = hero + back.unit() * (twice > 22 ? 21 : twice);    // beyond him, not too far off; 21, not 22
    }
    object().setPosition(place);
    if (bLimitMove && skillSystem) skillSystem->letGo(0);  // no skill holds it, but one may have made it a turret
}

// Farther out than it left the view: so nobody sees it appear.
void monsterStatus::comeIntoView() {
    const bool gone = animiArmatur && !animiArmatur->active(), closed = boxcollider2D && !boxcollider2D->enabled();
    if ((!gone && !closed) || isDead || !isInside(viewOf(*game.fightCtrl, {3, 3}), object().position())) return;
    if (closed && monsterConfig->disableBox2D != 1 && !mustCloseBox) boxcollider2D->enable(true);
    if (!gone) return;
    animiArmatur->activate(true);
    if (characteAnimation) characteAnimation->Play();
}

// ---- Guarding ------------------------------------------------------------------------------------------------------

void monsterStatus::SetBackPoint(const Ref<Object>& point, float distance) {
    backPoint = point;
    backDistance = distance;
}

bool monsterStatus::IsNeedBack() const {
    if (!backPoint) return false;
    const auto isFar = [&](const Object& one) { return (one.position() - backPoint->position()).length() > backDistance; };
    return isBack || isFar(object()) || (playerUnit && isFar(*playerUnit));
}

// Where the monster heads for; none: it stands at home.
const Object* monsterStatus::goal() {
    if (!backPoint) return playerUnit.get();
    if (isBack) {
        if ((backPoint->position() - object().position()).length() > 0.5f) return backPoint.get();
        bLimitMove = beenSkillControll = false;
        return nullptr;
    }
    if (!IsNeedBack()) return playerUnit.get();
    isBack = beenSkillControll = true;     // as if by a skill: until it is home no hit turns it round
    return backPoint.get();
}

// ---- Ordinary monsters ---------------------------------------------------------------------------------------------

bool monsterStatus::isFaded() const { return bLimitMove && hasSkill(kShy); }

bool monsterStatus::isHeroWithin(int skill) const {
    return (playerUnit->position() - object().position()).length() <= float(SD::monsterSkill_Dic.at(skill).attackRange);
}

void monsterStatus::chase() {
    if (!playerUnit) return;
    if (lastBlockByOtherMonster > 0 && Time::now() - lastBlockByOtherMonster < C::BLOCK_BY_OTHER_MONSTER_TIMES) return;
    if (hasSkill(kShoots) && characteAnimation) {
        const bool aims = isHeroWithin(kShoots);
        characteAnimation->PlayeAnimtion2(aims ? "stand" : "run", -1);
        if (aims) return;
    }
    lastBlockByOtherMonster = 0;
    if (bLimitMove || monsterConfig->canmove != 1 || HP <= 0 || maxSpeed <= 0 || isBlocked()) return;
    const float speed = game.fightCtrl->isDecided() ? -chaseSpeed() : chaseSpeed();  // as in direction()
    if (const Object* to = goal(); to && rigidbody2d) {
        rigidbody2d->velocity = (to->position() - object().position()).unit() * speed;
        moving = true;
    }
    if (hasSkill(kExplode) && isHeroWithin(kExplode)) blowItselfUp();
}

bool monsterStatus::isBlocked() {
    if (Time::now() - lastCheckBlockByOtherMonsterTick < C::CHECK_BOLOCK_BY_OTHER_MONSTER_TIMES || isSpeedMode()) return false;
    lastCheckBlockByOtherMonsterTick = Time::now();
    const Vec2 at = object().position(), from = at + monsterCenter;
    constexpr float kGap = 0.2f;       // units that it keeps from the next
    if (!Crowd::blocks(*this, from, from + (playerUnit->position() - at).unit() * (boxWidth + kGap))) return false;
    lastBlockByOtherMonster = Time::now();
    return true;
}

static int strength(int buff) { return SD::skillbuff_dic.at(buff).effectVal; }  // percent

static float slowed(float speed, int percent) { return std::max(speed * (1 - float(percent) / 100), 0.f); }

float monsterStatus::chaseSpeed() const {
    const float speed = skillSystem && skillSystem->isEnterCD(kLeap) ? maxSpeed * 2 : maxSpeed;    // ready to leap, it hurries
    const BuffManager& buffs = *buffManager;
    if (buffs.getBuffTypeNum() == 0) return speed;
    for (const int stun : {BUFF::DINGHUN, BUFF::JIYUN, BUFF::XUANYUN2, BUFF::MABI, BUFF::ChanRao})
        if (buffs.getBuffNum(stun) > 0) return 0;
    int slower = 0;
    if (const int frost = buffs.getBuffNum(BUFF::BINGSHUANG)) slower = std::min(frost * strength(BUFF::BINGSHUANG), game.fightCtrl->benmingCopyScene ? 30 : 90);
    for (const int buff : {BUFF::RONGLIANDIMIAN, BUFF::MONSTER_REDUCESPEED, BUFF::MONSTER_REDUCESPEED3})
        if (buffs.getBuffNum(buff) > 0) slower += strength(buff);
    if (const int stacks = buffs.getBuffNum(BUFF::MONSTER_REDUCESPEED2)) slower += stacks * strength(BUFF::MONSTER_REDUCESPEED2);
    return slowed(speed, slower);
}

// ---- Those that end in an explosion --------------------------------------------------------------------------------

// Close to the hero the monster bursts without a blow. That is no kill, so it must not count among the living either: they are limited.
void monsterStatus::blowItselfUp() {
    bLimitMove = isDead = true;
    HP = 0;
    if (isNeedCalKillNumber) --game.curBronMonsterNumber;
    explodeSoon();
}

void monsterStatus::explodeSoon() {
    if (characteAnimation) characteAnimation->PlayeAnimtion2(characteAnimation->has("explode") ? "explode" : "die", -1);
    game.fightCtrl->addDelayAction(0.4f, [unit = Ref(*this)] { if (unit.sameUse()) unit->explode(); }, object());
}

// The blast hurts from 0.8 s on until it is gone.
void monsterStatus::explode() {
    const Ref<Object> blast = FactroyManager::CreactSkillBullet("skill_monster_zibao", object().position() + Vec2{0, 1}, 0, false);
    const auto arm = [](const Ref<Object>& blast, bool on) {
        if (!blast.sameUse()) return;
        if (Collider* circle = blast->get<Collider>()) circle->enable(on);
        if (Object* flash = blast->find("blast")) flash->activate(on);
    };
    if (blast) {
        BulletSetting::setBullet(*blast, SD::monsterSkill_Dic.at(kExplode), *this, 1);
        FactroyManager::Despawn(blast, 1.5f);
        arm(blast, false);
    }
    game.fightCtrl->addDelayAction(0.8f, [unit = Ref(*this), blast, arm] {
        arm(blast, true);
        if (!unit.sameUse()) return;
        if (CharacterArmatureAnimtion* figure = unit->characteAnimation.get()) {
            figure->lastAnimtionName = "stand";  // after "die" it plays nothing, and it rises once more
            figure->PlayeAnimtion2("run", -1);
        }
        FactroyManager::Despawn(unit->object(), 0.3f);
        if (Figure* figure = unit->figureOf()) figure->ticking = false;
    }, object());
}

// ---- Elites and bosses ---------------------------------------------------------------------------------------------

// Elites and bosses never go home, and of all buffs only frost slows them.
void monsterStatus::stride() {
    if (bLimitMove || monsterConfig->canmove != 1 || HP <= 0 || maxSpeed <= 0 || !playerUnit) return;
    float speed = maxSpeed;
    const Vec2 at = object().position(), hero = playerUnit->position();
    if (hasSkill(kLeap)) {
        if (skillSystem->isEnterCD(kLeap)) speed *= 2;
        else if (const Ref<Object> cast = skillSystem->getRuningSkill(kLeap)) {
            const HitWindow* leap = cast->get<HitWindow>();
            if (leap && leap->isCanHitStatus()) {
                speed /= 2;
                face(at - hero);       // having landed, it creeps with its back to him
            }
        }
    }
    if (const int frost = buffManager->getBuffNum(BUFF::BINGSHUANG)) speed = slowed(speed, std::min(frost * strength(BUFF::BINGSHUANG), 30));
    if ((hero - at).length() > 0.5f) object().setPosition(at + direction().unit() * (speed * Time::delta()));
}
