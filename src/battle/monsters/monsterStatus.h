#pragma once
#include "battle/hero/DamageInfo.h"
#include "battle/monsters/Crowd.h"
#include "core/Targets.h"
#include "engine/data/FieldList.h"
#include "engine/object/Event.h"
#include "engine/object/Task.h"
#include "engine/object/Tween.h"
#include "state/records/Battle.h"

class Body;
class BuffManager;
class CharacteHUDText;
class CharacterArmatureAnimtion;
class Collider;
class EnemyAI;
class Figure;
class MeshText;
class Slider;
class charStatus;
class monsterSkillSystem;
struct monsterInfo;

// Boss affixes that one unit carries; what they do is among the rules of its damage.
enum class BOSSBUFF : int { ERLEI = 1, WUXUE, QIANGJIAN, ZAISHENG, YINGPI };  // thunder falls on the hero, bloodless, strong bones, regrows, hard skin

// A monster in battle: ordinary one, elite or boss. It comes from the pool; who puts it on the field gives it row,
// target, hit points, damage and speed, and calls InitializationComplete last. Without a row it only stands there.
//
// Hits may come at any time. Those that are queued, and what buffs do to it, it takes in its own frame.
class monsterStatus : public Component, public FieldUnit {
public:
    static constexpr int rank = Rank::Units;

    // ---- Given by its maker
    const monsterInfo* monsterConfig = nullptr;
    std::string strMonsterPreName;         // the template it is made from
    double MAXHP = 0, HP = 0;              // 0 or less: dead
    int hate = 0;                          // damage of a touch; many skills add it to theirs
    float initialSpeed = 0, maxSpeed = 0;  // units a second: its own, and now (0 while frozen or dying)
    Ref<Object> playerUnit;                // what it goes for, mostly the hero
    Ref<monsterSkillSystem> skillSystem;   // none: it has no skills
    bool isNeedCalKillNumber = false;      // its death counts as a kill
    std::string skills, drops;             // unused

    // ---- On the same object or below it
    Ref<CharacterArmatureAnimtion> characteAnimation;
    Ref<CharacteHUDText> characteHUDText;  // unused
    Ref<BuffManager> buffManager;
    Ref<Body> rigidbody2d;                 // ordinary monsters move by its velocity
    Ref<Collider> boxcollider2D;           // where it is hit, and what it touches the hero with
    Ref<EnemyAI> enemyAI;                  // finds ways around things; few have one
    Ref<Object> animiArmatur;              // its picture: switched off while it is far off screen
    Ref<Object> topPos, HitFxPos;          // anchors: of numbers over its head, and of effects where it is hit
    Vec2 monsterCenter;                    // from its position to the middle of boxcollider2D
    float boxWidth = 0;                    // units; half of that box's smaller side
    Ref<Slider> bloodSlider;               // its hit points; made when it is first hurt

    // ---- State
    bool isBinDong = false;                // frozen
    bool beenSkillControll = false;        // a skill moves and animates it
    bool bLimitMove = false;               // it doesn't move by itself
    bool mustCloseBox = false;             // a script keeps boxcollider2D off
    std::optional<int> dashHate;           // damage of its touch to the hero during some dashes, in place of `hate`
    bool canBack = true;                   // once the hero has left it behind, it may be put ahead of him
    bool isDead = false;                   // its death has begun: there is one in a life
    double fangHuZhaoHP = 0, huDunHP = 0;  // points that take hits before HP does: by a boss skill, by an affix
    uint32_t dicBossBuff = 0;              // its affixes: bit n is BOSSBUFF n
    Dict<std::string, std::any> Params;    // what its scripts keep here, by names of their own
    float liveFlytimes = 0;                // s it has lived, without pauses and freezes
    int devouredMonsterNumber = 0;         // small ones eaten since the last shield

    Ref<Object> backPoint;                 // home of one that guards; none: it follows its target anywhere
    float backDistance = 0;                // units; when it or its target is farther from home, it goes back
    bool isBack = false;                   // on its way home, or there

    // ---- When something last happened: engine time in s, where nothing else is said
    double lastHatePlayer = 0;             // unused
    double lastBehatePlayer = 0;           // it was hit; 0: not yet
    double lastZaiShengTick = 0;           // its affix ZAISHENG gave it hit points
    double lastJiTuiTick = 0;              // serverTime (ms): it was thrown back
    double lastDaJiZhengDangCD = 0;        // a hit on it set off a counter-strike
    double lastStartDieTick = 0;           // gameClock.flyTimes: its death animation began; 0: it has not
    double lastBlockByOtherMonster = 0;    // another one was in its way; 0: none is
    double lastCheckBlockByOtherMonsterTick = 0;      // it looked whether one is

    // ---- Seconds since it last did something
    float flytimes = 0;                    // chose its animation and the side it faces
    float checkDistance = 0;               // looked whether it is out of view
    float checkHideAramue = 0;             // looked whether it is in view again
    float lastFreshBossBuffIcon = 0;       // had a boss's buffs shown at the top of the screen

    // ---- Damage that waits for its next frame
    struct BuffHate { int buff, stacks; };  // damage that so many stacks of a buff do once
    std::vector<BuffHate> dicAllBuffHate;
    std::vector<DamageInfo> damageInfos;

    // ---- Numbers over it
    Dict<int, buffShow> buffHateTongJi;    // by buff: when its damage was last shown
    double lastShowHitTick = 0, lastShowHpTick = 0;  // engine time: the last spark, the last number
    Ref<Object> HDUText40207;              // one label with the total of all hits by skills 40207 and 4010140
    Ref<MeshText> text40207;               // its text
    double last40207HateTick = 0;          // engine time of the last of those hits: the label goes a second later
    double lastDamage = 0;                 // that total
    double countsFrom = 0;                 // the total before the last hit, from which the label counts up
    Tween _tweener;                        // counts it up
    float normalDuration = 0.8f, critDuration = 0.4f;    // s that a number stays; crit: of a critical hit
    float normalJumpHeight = 1, critJumpHeight = 1.5f;   // unused
    float normalScale = 0.5f, critScale = 0.6f;          // size of a number

    // ---- Touching the hero or what he guards
    bool bTriggerHero = false;             // an elite or boss touches the hero; a boss hurts him again every second
    float triggerHeroContineTime = 0;      // s since it last did
    bool bTriggerProtect = false;          // it touches TriggerProtectObject, and hurts that every second
    float bTriggerProtectTime = 0;         // s since it last did
    Ref<Object> TriggerProtectObject;

    std::function<void(monsterStatus&)> dieEndAction;    // what its mode does at its death; it also calls DieHandle
    Event<double> OnDamageEvent;           // what a hit took, while it lives
    std::string DieAnimationName = "die";
    Tween pullTween;                       // of PullForceTween

    void InitializationComplete();
    bool isBoss() const;
    bool isJingYing() const;               // elite
    bool isSpeedMode() const;              // the battle runs at double speed or more
    bool canShowHP() const;                // numbers and bars over it
    bool isDouYinGameAndInfi() const { return false; }   // unused
    bool IsBack() const { return isBack; }
    void setPlayerUnit(const Ref<Object>& target) { playerUnit = target; }
    void setBeenSkillControll(bool been) { beenSkillControll = been; }
    bool getBeenSkill() const { return beenSkillControll; }
    void setCanBack(bool can) { canBack = can; }
    bool getCanBack() const { return canBack; }
    void SetParam(std::string_view paramKey, std::any value) { Params.set(std::string(paramKey), std::move(value)); }
    std::any GetParam(std::string_view paramKey) const { return Params.get(std::string(paramKey), {}); }  // empty: none
    void OpenBox2D();
    void CloseBox2D();                     // it stays off until OpenBox2D

    // ---- Guarding: monsterMove.cpp
    void SetBackPoint(const Ref<Object>& point, float distance);
    bool IsNeedBack() const;

    // ---- Held by others: monsterControl.cpp
    void setBinDong(float attonTimes);     // freezes it for so many seconds longer than usual
    void setunBinDong();                   // thaws it early, with an effect
    Task resetBingDong(float delayTime);   // thaws it after so many seconds
    // Pulls it for so many seconds: forceDir is added to its velocity and the sum halved, which then turns into endVelocity.
    void PullForceTween(Vec2 forceDir, Vec2 endVelocity, float duration);
    void addBuffHate(int bf, int overlayer);  // damage of so many stacks of a buff
    void addBossBuff(BOSSBUFF buff) { dicBossBuff |= 1u << int(buff); }
    bool getBossBuff(BOSSBUFF buff) const { return dicBossBuff >> int(buff) & 1; }
    void devouredSmallMonster();           // affix 9 of a map's boss: it draws ordinary monsters in and eats them
    void addReduceHateBuff();              // affix 10: it takes less damage
    void addHuDun();                       // affix 11: more huDunHP
    Task DelayToInvoke(std::function<void()> action, float delaySeconds);  // unused

    // ---- Damage: monsterDamage*.cpp
    // A hit. At most one row is given: what caused it. With a skillcfg the damage is worked out from that row, and few rules look
    // at damageValue.
    void OnDamage(double damageValue, bool isDoubleDamage = false, const skillConfig* skillcfg = nullptr,
                  const shenbing_skillInfo* ssssbcfg = nullptr, const npcSkill* npcskillcfg = nullptr, skillAtton skAtton = {},
                  bool isAreaDamge = false);
    void AddDamage(const DamageInfo& info) { damageInfos.push_back(info); }
    // Takes finished damage off its shields and hit points.
    void ReduceHP(const skillConfig* skillcfg, double damageVal, bool isAreaDamge, const shenbing_skillInfo* weapon = nullptr);
    double calDoubleDamage(double damageVal, const skillConfig* skillcfg);  // what that damage is as a critical hit
    void HandleInstantKill(charStatus& chinfo, const skillConfig* skcfg);   // may take all its hit points
    void DaJiZhengDang(int hate);          // counter-strike: a blast at its place, by half of that damage
    void PiaoXue(const skillConfig* skconfig, double damageVal, bool isDoubleDamage);  // the number over it
    float getPiaoXueCD() const;            // s between two of them
    void OnDamageBuff(int buffid, int overLayer);  // damage of so many stacks of a buff
    void ReduceHpFromBuff(double damageVal);       // once a buff has taken so many hit points: the boss's bar, or its death

    // ---- Death: monsterDeath.cpp
    enum class Blow { Hit, Buff };
    void startDie(const skillConfig* skcfg, double damageVal, Blow blow);  // whoever took the last hit points calls it
    void OnDie(const skillConfig* skcfg);  // what the killing blow brings about
    void DieHandle();                      // starts its death animation
    void OnDieEnd();                       // that animation is over
    void dieEnd();                         // its death counts: what it summons and drops, the kill, the end of the stage
    void setDie() { dieEnd(); }            // for co-op, where the server says when the boss is dead
    void setDieEndAction(std::function<void(monsterStatus&)> callback) { dieEndAction = std::move(callback); }
    void ChangeDieAnimation(std::string_view name) { DieAnimationName = name; }
    void showWinEnd();                     // the won stage's last scene, about its boss
    Task hideMyObjonDead(int delayTime);   // unused
    void monsterDrop(Vec2 deadPostion);    // monsterDrop.cpp

    // ---- What the searches of the field ask
    bool countsAsBoss() const override { return isBoss(); }
    int buffStacks(int id) const override;
    FIELDS(topPos, HitFxPos, animiArmatur)
    void made() override;
    void shown() override;
    void frame() override;
    void hidden() override;
    void touched(const Touch& touch) override;
    void parted(const Touch& touch) override;

private:
    friend void Crowd::join(monsterStatus&);
    friend void Crowd::leave(monsterStatus&);

    void beginLife();
    Figure* figureOf() const;              // null when it has none
    bool hasSkill(int id) const;
    bool isFaded() const;                  // a shy monster that the hero looks at: nothing hits it
    void dropBar();                        // bloodSlider
    void dropTotal();                      // HDUText40207
    void tick();                           // its own part of a frame: it looks about and walks
    void freshBossIcons(float step);       // s since the last frame
    void takeQueued();                     // damage
    bool hurtTouched();

    Vec2 direction() const;                // the way that it faces, of any length
    void face(Vec2 way);
    void freshAnimation();
    void standBack();                      // takes on some of the ground's colour, by its distance from the hero
    bool look();
    void leaveView();
    void catchUp();
    void comeIntoView();
    void chase();                          // a frame's way of ordinary monsters
    void stride();                         // the same for elites and bosses
    const Object* goal();
    bool isHeroWithin(int skill) const;    // the range of that skill
    bool isBlocked();                      // by another monster
    float chaseSpeed() const;              // units a second
    void blowItselfUp();
    void explodeSoon();
    void explode();

    void holdFigure(bool still);           // its picture stands still, or moves again
    void thaw();
    void swallow();                        // one of those that affix 9 draws in

    bool spendLife(double damageVal);      // false: that was its last one
    Task fallBack();
    void forceDieEnd();
    void backToPool();
    void leaveBody();
    void countKill();
    void endBoss();
    void dissolve();
    Task fallApart(bool room);             // room: in the room dungeon

    Task thawing;
    bool moving = false;                   // it walks in this frame: else its velocity becomes 0
    bool pullFrees = false;                // after the pull it may move again
    bool fallen = false;                   // dieEnd has run
    std::optional<Vec2> caughtUpWith;      // where the hero was when it was last put ahead of him
    int crowdPlace = -1;                   // in the list of Crowd; -1: not on the field
    uint32_t life = ~0u;                   // which use of the pooled object this state belongs to
};

// Percent that the hero adds to the chance by which an ordinary monster drops such a thing.
int chanceOfExperience();
int chanceOfCopper();
