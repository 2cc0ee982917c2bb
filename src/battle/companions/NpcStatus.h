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
    HELPER
};

// An NPC on the battle field: companion, summon or enemy. Whoever makes one sets its fields.
class NpcStatus : public Component, public FieldUnit {
public:
    static constexpr int rank = Rank::Units;

    // ---- Set by its maker
    NPCTYPE type{};
    int jingjie = 0;                   // realm from 0: scales the skills of enemies
    double MAXHP = 100, HP = 100;      // at 0 it is dead
    float hate = 5;                    // added to the damage of its skills
    float initialSpeed = 0;            // speed after a freeze
    float maxSpeed = 0;                // now: 0 while frozen or dead
    std::string strMonsterPreName;     // its name in the pool
    std::string pre;                   // of a summon: the prefix of the template that its summoner looks for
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
    bool beenSkillControll = false;    // a skill moves it
    bool isZhaoHuanWu = false;         // summoned
    double fangHuZhaoHP = 0, huDunHP = 0;  // cover and shield: hits go through them first
    double lastDaJiZhengDangCD = 0;    // engine time of a counter-strike on it

    bool isPet() const { return type == NPCTYPE::PET; }
    bool isEnemy() const { return type == NPCTYPE::ENEMY; }
    bool isBoss() const;               // a disciple who is fought, or the stage's boss
    bool isSpeedMode() const;
    bool canShowHP() const;            // numbers over it
    void setType(NPCTYPE kind) { type = kind; }
    NPCTYPE getType() const { return type; }
    void setBeenSkillControll(bool been) { beenSkillControll = been; }
    bool getBeenSkill() const { return beenSkillControll; }
    const AttrTable& getAttrAddDic() const { return attrAddDic; }
    int getAddAttr(AttrType attribute) const { return attrAddDic.get(attribute); }
    const Shared<npcInfo>& getNpcInfo() const { return thisNpc; }
    Ref<CharacterArmatureAnimtion> getAnimation() const { return characteAnimation; }
    bool GetisZhaoHuanWu() const { return isZhaoHuanWu; }
    float getCurSpeed() const;         // with what slows it

    void InitializationComplete();     // its maker's last call
    void setNpcInfo(const Shared<npcInfo>& npc);  // a companion: hit points, speed and traits of that disciple
    void SetIsZhaoHuanWu();            // it is a summon, with a bar for its hit points
    void addHP(int add);
    void closeDamgeBox();
    void showHeroModel(bool show);
    void leaveMap();                   // gone without a death

    // ---- For its skills
    void holdBySkill(bool held);       // it follows nobody, and casts little or nothing
    float play(std::string_view animation, int times);  // 0: again and again. Seconds of one pass
    void gesture();                    // of a cast, whatever its legs do
    void face(Vec2 place);
    Task setXuanYuan();                // dazed for 8 s, then it gets up

    // ---- Powers of a boss
    void devouredSmallMonster();
    void addReduceHateBuff();
    void addHuDun();

    void setBinDong();                 // frozen for 3 s
    void setunBinDong();               // thawed early, with an effect

    // ---- Damage: NpcDamage.cpp. What is dead or a companion takes none.
    void OnDamage(double damageVal, bool isDoubleDamage = false, const skillConfig* skillcfg = nullptr,
                  const shenbing_skillInfo* ssssbcfg = nullptr, const npcSkill* npcskillcfg = nullptr, skillAtton skAtton = {});
    double calDoubleDamage(double damage, const skillConfig* skillcfg);
    void OnDamageBuff(int buffId, int overLayer);  // so many stacks hurt once
    bool onZhaoHuanDamage(int64_t damage);         // a summon was hit; true when it has fallen: its skill takes it away
    void ReduceHP(const skillConfig* skillcfg, double damage, const shenbing_skillInfo* weapon = nullptr);
    void PiaoXue(const skillConfig* skillcfg, double damage, bool isDoubleDamage);  // the number over it

    // ---- Death: NpcDeath.cpp
    void OnDie(const skillConfig* skillcfg);       // what the killing blow brings about
    void dieEnd();                                 // counts, and its way off the field
    void showWinEnd();                             // of the stage's boss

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
    enum class Blow { Hit, Buff };
    void freshBar(bool make);
    void dropBar();
    void dropWhatHangs();              // what skills have hung on it
    void hold(bool still);
    Task resetBingDong(float delay);
    void GuideOnHalfHP();
    void regenerate();

    void countUp(double damage);
    void dropTotal();
    void showBuffDamage(int buffId, double damage);
    void loseHP(double damage);
    void setFigureSpeed(float speed);
    bool spendLife();
    void die(const skillConfig* skillcfg, Blow blow);
    Task fallBack(Blow blow);
    void dissolve();

    Task thawing;
    bool isDead = false;               // its death has begun: there is one in a life
    bool bshow8888401 = false;         // the hero was told how to go on
    int devouredMonsterNumber = 0;     // small ones eaten since the last shield
    Dict<int, buffShow> buffHateTongJi;            // numbers of buffs
    Ref<Object> HDUText40207;          // running total of skill 40207
    double total40207 = 0, last40207HateTick = 0;  // that total; engine time of its last hit
    uint32_t use = ~0u;                // which use of the pooled object this state belongs to
    double lastHPRecover = 0;          // battle clock
    double lastJiTuiTick = 0;          // serverTime (ms) of the last knock-back
    double lastShowHpTick = 0, lastShowHitTick = 0;  // engine time
};

// Makes a unit that only follows the hero: a pet, a maid, a flying sword. Null without a template.
NpcStatus* companionBeside(const charStatus& hero, std::string_view name, float right, float hate);
