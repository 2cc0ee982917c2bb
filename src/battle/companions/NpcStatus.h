#pragma once
#include "battle/hero/AttrTable.h"
#include "battle/hero/Attributes.h"
#include "core/Targets.h"
#include "engine/contact/Collider.h"
#include "engine/data/FieldList.h"
#include "engine/object/Task.h"
#include "engine/ui/Controls.h"
#include "state/records/Battle.h"
#include "state/records/npcData.h"

class BuffManager;
class CharacterArmatureAnimtion;
class charStatus;
class NpcSkillSystem;
struct npcSkill;
struct npc_monsterinfo;
struct shenbing_skillInfo;
struct skillConfig;

enum class NPCTYPE : int {
    PET = 1,      // companion: follows the hero, takes no damage
    ENEMY,        // a disciple fought in the room dungeon, or a row of npc_monsterinfo
    HELPER        // no NPC is one
};

// An NPC on the battle field: companion, summon or enemy. Whoever makes one sets its fields.
class NpcStatus : public Component, public FieldUnit {
public:
    static constexpr int rank = Rank::Units;

    // ---- Set by its maker
    NPCTYPE type{};
    int jingjie = 0;                   // realm, from 0: the skills of enemies and disciples do the damage of that realm
    double MAXHP = 100, HP = 100;      // dead at 0 and below
    float hate = 5;                    // added to the damage of its skills
    float initialSpeed = 0;            // units a second; maxSpeed goes back to it after a freeze
    float maxSpeed = 0;                // 0 while frozen or dead; getCurSpeed takes off what slows it
    std::string strMonsterPreName;     // the template it is made from
    std::string pre;                   // of a summon: its kind, by which searches pick it. The template sets it
    Ref<Object> playerUnit;            // the hero
    const npc_monsterinfo* monsterConfig = nullptr;  // none for disciples
    Shared<npcInfo> thisNpc;           // the disciple, or none

    // ---- On the same object
    Ref<CharacterArmatureAnimtion> characteAnimation;
    Ref<Body> rigidbody2d;
    Ref<Collider> boxcollider2D;
    Ref<NpcSkillSystem> sksys;
    Ref<BuffManager> buffManager;
    Ref<Object> topPos, HitFxPos;      // over its head, and where it is hit
    Ref<Slider> bloodSlider;           // made when it is first needed

    // ---- State
    float HPRecove = 1;                // regeneration of disciples, points a second
    float Critical = 10;               // chance of its bullets, percent
    AttrTable attrAddDic;              // traits of a disciple
    bool isBinDong = false;            // frozen
    bool beenSkillControll = false;    // a skill holds or moves it
    bool isZhaoHuanWu = false;         // summoned
    double fangHuZhaoHP = 0, huDunHP = 0;  // points left of its cover and its shield, which hits wear down first
    double lastDaJiZhengDangCD = 0;    // engine time when a hit on it last set off a counter-strike

    bool isPet() const { return type == NPCTYPE::PET; }
    bool isEnemy() const { return type == NPCTYPE::ENEMY; }
    bool isBoss() const;               // a disciple who is fought, or the stage's boss
    bool isSpeedMode() const;          // the fight runs at double speed
    bool canShowHP() const;            // damage is shown over it

    // The fields above, for callers who go by functions.
    void setType(NPCTYPE kind) { type = kind; }
    NPCTYPE getType() const { return type; }
    void setBeenSkillControll(bool been) { beenSkillControll = been; }
    bool getBeenSkill() const { return beenSkillControll; }
    const AttrTable& getAttrAddDic() const { return attrAddDic; }
    int getAddAttr(AttrType attribute) const { return attrAddDic.get(attribute); }
    const Shared<npcInfo>& getNpcInfo() const { return thisNpc; }
    Ref<CharacterArmatureAnimtion> getAnimation() const { return characteAnimation; }
    bool GetisZhaoHuanWu() const { return isZhaoHuanWu; }

    float getCurSpeed() const;         // units a second, with what slows it

    void InitializationComplete();     // its maker's last call
    void setNpcInfo(const Shared<npcInfo>& npc);  // a companion: hit points, speed and traits of that disciple
    void SetIsZhaoHuanWu();            // makes it a summon, with a bar for its hit points
    void addHP(double add);            // up to MAXHP
    void closeDamgeBox();              // nothing touches it
    void showHeroModel(bool show);     // its figure
    void leaveMap();                   // gone without a death

    // ---- For its skills
    void holdBySkill(bool held);       // held: it follows nobody, and some of its skills wait
    float play(std::string_view animation, int times);  // times 0: again and again. Returns the seconds of one time
    void gesture();                    // its upper body casts, whatever its legs do
    void face(Vec2 place);             // turns left or right
    Task setXuanYuan();                // dazed for 8 s, then it gets up

    // ---- Powers that a boss may have; they are called again and again
    void devouredSmallMonster();       // draws ordinary monsters in and eats them
    void addReduceHateBuff();          // it takes less damage
    void addHuDun();                   // more huDunHP

    void setBinDong();                 // frozen for 3 s
    void setunBinDong();               // thawed early, with an effect

    // ---- Damage: NpcDamage.cpp. What is dead or a companion takes none.
    // skillcfg, ssssbcfg, npcskillcfg: the row that struck, of the hero's skill, a weapon or a companion's skill. The hero's skill
    // makes its damage anew from that row. isDoubleDamage: a critical hit. skAtton: more damage by an element.
    void OnDamage(double damage, bool isDoubleDamage = false, const skillConfig* skillcfg = nullptr,
                  const shenbing_skillInfo* ssssbcfg = nullptr, const npcSkill* npcskillcfg = nullptr, skillAtton skAtton = {});
    double calDoubleDamage(double damage, const skillConfig* skillcfg);  // of a critical hit
    void OnDamageBuff(int buffId, int overLayer);  // so many stacks of the buff hurt once
    bool onZhaoHuanDamage(int64_t damage);         // on a summon; true when it falls: the skill that summoned it takes it away
    void ReduceHP(const skillConfig* skillcfg, double damage, const shenbing_skillInfo* weapon = nullptr);  // by that damage
    void PiaoXue(const skillConfig* skillcfg, double damage, bool isDoubleDamage);  // shows the number over it

    // ---- Death: NpcDeath.cpp
    void OnDie(const skillConfig* skillcfg);       // its skills end; what the killing blow brings about. Null: no hero's skill struck
    void dieEnd();                                 // counts the kill and takes it off the field, or wins the stage
    void showWinEnd();                             // the stage's boss dissolves, and the result is shown

    // ---- What the searches of the field ask
    bool countsAsBoss() const override { return isBoss(); }
    int buffStacks(int id) const override;
    bool livingSummon() const override { return isZhaoHuanWu && HP > 0; }
    std::string_view summonedAs() const override { return pre; }

    FIELDS(topPos, HitFxPos, HPRecove, Critical, pre)
    void made() override;
    void shown() override;
    void step() override;
    void hidden() override;

private:
    enum class Blow { Hit, Buff };     // what killed it
    void freshBar(bool make);          // make: also when it has none yet
    void dropBar();
    void dropWhatHangs();              // what skills have hung on it
    void hold(bool still);             // frozen or free
    Task resetBingDong(float delay);   // thaws it after so many seconds
    void GuideOnHalfHP();              // lends the hero treasures against one boss, at 80 % of its hit points
    void regenerate();

    void countUp(double damage);       // adds to the running total of skill 40207
    void dropTotal();
    void showBuffDamage(int buffId, double damage);
    void loseHP(double damage);
    void setFigureSpeed(float speed);
    bool spendLife();                  // it comes back at once; false: it has no life left
    void die(const skillConfig* skillcfg, Blow blow);
    Task fallBack(Blow blow);
    void dissolve();

    Task thawing;                      // the resetBingDong under way
    bool isDead = false;               // its death has begun: there is one in a life
    bool bshow8888401 = false;         // GuideOnHalfHP has lent its treasures
    int devouredMonsterNumber = 0;     // small ones eaten since the last shield
    Dict<int, buffShow> buffHateTongJi;            // by buff: when its damage was last shown
    Ref<Object> HDUText40207;          // label over it: running total of skill 40207
    double total40207 = 0, last40207HateTick = 0;  // that total; engine time of its last hit
    uint32_t use = ~0u;                // which use of the pooled object this state belongs to
    double lastHPRecover = 0;          // the battle's flyTimes, s
    double lastJiTuiTick = 0;          // serverTime (ms) of the last knock-back
    double lastShowHpTick = 0, lastShowHitTick = 0;  // engine time of the last damage number and the last spark
};

// Makes a companion that is no disciple, such as a pet, a maid or a flying sword, `right` units right of the hero. Null without
// a template of that name.
NpcStatus* companionBeside(const charStatus& hero, std::string_view name, float right, float hate);
