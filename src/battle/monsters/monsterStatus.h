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
    std::string strMonsterPreName;         // its template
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
    Ref<Object> animiArmatur;              // what shows it: off while it is far off screen
    Ref<Object> topPos, HitFxPos;          // over its head, and where it is hit
    Vec2 monsterCenter;                    // middle of its box, from its position
    float boxWidth = 0;                    // half of the box's smaller side
    Ref<Slider> bloodSlider;               // its hit points; made when it is first hurt

    // ---- State
    bool isBinDong = false;                // frozen
    bool beenSkillControll = false;        // a skill holds it
    bool bLimitMove = false;               // it doesn't move by itself
    bool mustCloseBox = false;             // a script keeps its box off
    std::optional<int> dashHate;           // damage of its touch during some dashes, in place of `hate`
    bool canBack = true;                   // it may be put ahead of the hero again
    bool isDead = false;                   // its death has begun: there is one in a life
    double fangHuZhaoHP = 0, huDunHP = 0;  // cover of a boss skill, and shield of an affix: hits go through them first
    uint32_t dicBossBuff = 0;              // affixes, a bit for each
    Dict<std::string, std::any> Params;    // free for scripts
    float liveFlytimes = 0;                // s it has lived, without pauses and freezes
    int devouredMonsterNumber = 0;         // small ones eaten since the last shield

    Ref<Object> backPoint;                 // of one that guards: it goes home when led too far
    float backDistance = 0;                // how far from there it may go
    bool isBack = false;                   // on its way home, or there

    // ---- Clocks. Engine time where nothing else is said.
    double lastHatePlayer = 0, lastBehatePlayer = 0;  // it hit the hero, it was hit
    double lastZaiShengTick = 0;           // it regrew
    double lastJiTuiTick = 0;              // serverTime (ms): it was thrown back
    double lastDaJiZhengDangCD = 0;        // a counter-strike
    double lastStartDieTick = 0;           // GameManager.flyTimes: its death animation began; 0: it has not
    double lastBlockByOtherMonster = 0;    // another one was in its way; 0: none is
    double lastCheckBlockByOtherMonsterTick = 0;
    float flytimes = 0, checkDistance = 0, checkHideAramue = 0, lastFreshBossBuffIcon = 0;  // s since it last looked

    // ---- Damage that waits for its next frame
    struct BuffHate { int buff, stacks; };
    std::vector<BuffHate> dicAllBuffHate;
    std::vector<DamageInfo> damageInfos;

    // ---- Numbers over it
    Dict<int, buffShow> buffHateTongJi;    // of buffs
    double lastShowHitTick = 0, lastShowHpTick = 0, last40207HateTick = 0;
    Ref<Object> HDUText40207;              // running total of two skills
    Ref<MeshText> text40207;
    double lastDamage = 0;                 // the total it shows
    double countsFrom = 0;                 // where the number began, as it counts up to the total
    Tween _tweener;                        // counts it up
    float normalDuration = 0.8f, critDuration = 0.4f;    // s
    float normalJumpHeight = 1, critJumpHeight = 1.5f;
    float normalScale = 0.5f, critScale = 0.6f;

    // ---- Touching the hero or what he guards
    bool bTriggerHero = false;             // bosses hurt again every second
    float triggerHeroContineTime = 0;
    bool bTriggerProtect = false;
    float bTriggerProtectTime = 0;
    Ref<Object> TriggerProtectObject;

    std::function<void(monsterStatus&)> dieEndAction;
    Event<double> OnDamageEvent;           // what a hit took, while it lives
    std::string DieAnimationName = "die";
    Tween pullTween;

    void InitializationComplete();
    bool isBoss() const;
    bool isJingYing() const;               // elite
    bool isSpeedMode() const;              // the battle runs at double speed or more
    bool canShowHP() const;                // numbers and bars over it
    bool isDouYinGameAndInfi() const { return false; }
    bool IsBack() const { return isBack; }
    void setPlayerUnit(const Ref<Object>& target) { playerUnit = target; }
    void setBeenSkillControll(bool been) { beenSkillControll = been; }
    bool getBeenSkill() const { return beenSkillControll; }
    void setCanBack(bool can) { canBack = can; }
    bool getCanBack() const { return canBack; }
    void SetParam(std::string_view paramKey, std::any value) { Params.set(std::string(paramKey), std::move(value)); }
    std::any GetParam(std::string_view paramKey) const { return Params.get(std::string(paramKey), {}); }  // empty: none
    void OpenBox2D();
    void CloseBox2D();                     // and it stays off

    // ---- Guarding: monsterMove.cpp
    void SetBackPoint(const Ref<Object>& point, float distance);
    bool IsNeedBack() const;

    // ---- Held by others: monsterControl.cpp
    void setBinDong(float attonTimes);     // frozen, so many seconds longer than usual
    void setunBinDong();                   // thawed early, with an effect
    Task resetBingDong(float delayTime);   // thaws it then
    void PullForceTween(Vec2 forceDir, Vec2 endVelocity, float duration);
    void addBuffHate(int bf, int overlayer);
    void addBossBuff(BOSSBUFF buff) { dicBossBuff |= 1u << int(buff); }
    bool getBossBuff(BOSSBUFF buff) const { return dicBossBuff >> int(buff) & 1; }
    void devouredSmallMonster();
    void addReduceHateBuff();
    void addHuDun();
    Task DelayToInvoke(std::function<void()> action, float delaySeconds);

    // ---- Damage: monsterDamage.cpp. Hits of the hero's skills work out their own; at most one row is given.
    void OnDamage(double damageValue, bool isDoubleDamage = false, const skillConfig* skillcfg = nullptr,
                  const shenbing_skillInfo* ssssbcfg = nullptr, const npcSkill* npcskillcfg = nullptr, skillAtton skAtton = {},
                  bool isAreaDamge = false);
    void AddDamage(const DamageInfo& info) { damageInfos.push_back(info); }
    void ReduceHP(const skillConfig* skillcfg, double damageVal, bool isAreaDamge, const shenbing_skillInfo* weapon = nullptr);
    double calDoubleDamage(double damageVal, const skillConfig* skillcfg);  // of a critical hit
    void HandleInstantKill(charStatus& chinfo, const skillConfig* skcfg);
    void DaJiZhengDang(int hate);          // counter-strike
    void PiaoXue(const skillConfig* skconfig, double damageVal, bool isDoubleDamage);  // the number over it
    float getPiaoXueCD() const;            // s between two of them
    void OnDamageBuff(int buffid, int overLayer);
    void ReduceHpFromBuff(double damageVal);

    // ---- Death: monsterDeath.cpp
    enum class Blow { Hit, Buff };
    void startDie(const skillConfig* skcfg, double damageVal, Blow blow);  // whoever took the last hit points calls it
    void OnDie(const skillConfig* skcfg);  // what the killing blow brings about
    void DieHandle();                      // its animation
    void OnDieEnd();                       // that animation is over
    void dieEnd();                         // summons, drops, counts
    void setDie() { dieEnd(); }            // the room's server says so
    void setDieEndAction(std::function<void(monsterStatus&)> callback) { dieEndAction = std::move(callback); }
    void ChangeDieAnimation(std::string_view name) { DieAnimationName = name; }
    void showWinEnd();                     // of a stage's boss
    Task hideMyObjonDead(int delayTime);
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
    void dropBar();
    void dropTotal();
    void tick();
    void freshBossIcons(float step);
    void takeQueued();
    bool hurtTouched();

    Vec2 direction() const;
    void face(Vec2 way);
    void freshAnimation();
    void standBack();
    bool look();
    void leaveView();
    void catchUp();
    void comeIntoView();
    void chase();                          // ordinary monsters
    void stride();                         // elites and bosses
    const Object* goal();
    bool isHeroWithin(int skill) const;
    bool isBlocked();
    float chaseSpeed() const;
    void blowItselfUp();
    void explodeSoon();
    void explode();

    void holdFigure(bool still);
    void thaw();
    void swallow();

    bool spendLife(double damageVal);
    Task fallBack();
    void forceDieEnd();
    void backToPool();
    void leaveBody();
    void countKill();
    void endBoss();
    void dissolve();
    Task fallApart(bool room);

    Task thawing;
    bool moving = false;                   // its velocity is its own, in this frame
    bool pullFrees = false;                // after the pull it may move again
    bool fallen = false;                   // its death is over
    std::optional<Vec2> caughtUpWith;      // where the hero was when it was last put ahead of him
    int crowdPlace = -1;                   // in the list of Crowd; -1: not on the field
    uint32_t life = ~0u;                   // which use of the pooled object this state belongs to
};

// Percent on top of what an ordinary one drops by itself.
int chanceOfExperience();
int chanceOfCopper();
