#pragma once
#include "engine/object/Ref.h"
#include "state/records/recoveFightStage.h"

struct shengTongRecode {  // casts of a divine ability within a minute
    int count = 0;
    float lastTick = 0;   // when the minute began, on the battle clock
};

// The fight's state of equipment effects, revivals and single heroes, and the damage done by each skill and buff. An
// effect or weapon is named by its number. Clocks: fly = GameManager.flyTimes (s), server = serverTime (ms),
// battle = FightCtrl.flyTimes, engine = Time::now().
struct ZhuangBeiBuffInfo {
    static void reset();                      // at a fight's start

    // ---- Equipment effects
    static inline int buff50overLay = 0;      // hits that do nothing; one more every 200 kills
    static inline bool buff51Start = false;   // no damage for 1 s after such a hit
    static inline bool buff54IsGot = false;   // attack until the next hit
    static inline bool buff57Start = false;   // no damage, once a minute
    static inline double lastBuff57Tick = 0;  // server
    static inline int buff59overLay = 0;      // bursts ready; one for each elite
    static inline bool buff60Start = false;   // 5 s of strength after one
    static inline int buff53OverLay = 0, buff65OverLay = 0;  // stacks of attack and of cooldown
    static inline bool isBuff67Got = false;   // speed until the next hit
    static inline bool isBuff69Got = false;   // defence for 3 s after a hit
    static inline bool isBuff70Got = false;   // attack for 3 s after a kill
    static inline int buff81Times = 0;        // battle second of the last pull of drops
    static inline int buff232Times = 0;       // swords that each stop a hit
    static inline int64_t GotDamageHp22 = 0;  // damage taken towards the next freezing wave
    static inline int zhuangBeiTotalLv = 0;   // levels of all pieces worn

    // ---- Revivals used
    static inline int buff61Times = 0, buff63Times = 0, buff80Times = 0, buff247Times = 0, buff255Times = 0;
    static inline int shenBin324ReliveTimes = 0, shenBin326ReliveTimes = 0;  // the second one belongs to weapon 331
    static inline float lastShenBingFuHuo345Tick = 0;  // fly
    static inline int hero15ReliveAddAttrTimes = 0, mingzuo8785Times = 0, mingzuo20ReLiveTimes = 0;
    static inline int hero8630MianShangTimes = 0, hero8755FuHuoTimes = 0;
    static inline float lastHero18FuHuoTick = 0;       // fly
    static inline int hero18FuHuoNumber = 0;
    static float getFuHuoCD(int number) { return float(number) * 300; }  // s until hero 18 may revive again

    // ---- No damage
    static inline bool bWudi = false, bNormalWuDi = false;  // hero 8992 for 2 s; 3 s after a revival
    static inline float lastStartWuDi = 0, lastStartNormalWudi = 0;  // fly

    // ---- Single heroes
    static inline bool hero8630FristTimesYuZiJue = false, hero8755FristTimesYuZiJue = false;  // the first sword art was cast
    static inline float last8755HuiFuTick = 0, lastYuHeroHuiFuTick = 0;  // engine: heals of heroes 8755 and 1
    static inline float lastMingZuo33Tick = 0;          // fly: heal of hero 3
    static inline float lastGetZhiMingTick = 0, lastGetZhiMing10NumberTick = 0;  // fly: marks of hero 3
    static inline int GetZhiMing10NumberRest = 0;
    static inline float lastStartMingzuo35Tick = 0;     // fly: its ten seconds of heals
    static inline int MingZuo35HPRecoveTimes = 0;       // given in them
    static inline float lastHero18StartbianShen = 0, lastHero18BianShenTick = 0, lastHero20BianShenTick = 0;  // fly: changes of form
    static inline int hero18CanJing = 0;                // scriptures 0 to 3
    static inline int heroKillSelfTimes = 0;            // sacrifices by the hero's button
    static inline int Hero8778Ming4 = 0;                // doublings of sword qi
    static inline int costJianQiTotalNumber = 0;        // sword qi used up by hero 131
    static inline int HunMoBuffAddTimes = 0, totalBuffType2AddTimes = 0;  // towards the next mark of hero 20
    static inline double totalBossHateOnHero20 = 0;     // unused
    static inline bool hasUserHero20sKill = false;      // its full-screen strike was used
    static inline bool bPetMiNai100Bei = false;         // the pet's one strike was done

    // ---- Skills and weapons
    static inline int youbeiwuhuanSkillId = 0;          // divine ability that mind art 41605 drew; 0 none
    static inline bool b25MinHate100 = false, b50MinHate100 = false;  // late in a fight damage grows 100 and 10 times
    static inline int XUErhba = 0;                      // weakens a boss's armour
    static inline Ref<Object> obj40604FangHuZhao;       // shield of skill 40604
    static inline int skill40910KillNumber = 0, skill40910KillNumberCD = 0;
    static inline float lastMiaoShaTick = 0;            // last instant kill
    static inline float shenTongCDDian = 0;             // cooldown points of the last divine ability
    static inline float startflyTimes40304 = 0;         // shenBin40304.startflyTimes: battle time at which it began to burn
    static inline List<Ref<Object>> listHitBingShuangMonsters;  // SkillShenBin40207: those with deep frost that its volley hit
    static inline float lastShenBing371Tick = 0;        // fly: last drain by weapon 371
    static inline int shenBing371ReduceHP = 0;          // drained and not turned into attributes yet
    static inline double shenBing371TotalReduceHP = 0;
    static inline int playerBeenHateTimes = 0;          // hits taken
    static inline float lastKuaiLeBaoBeiTick = 0, lastAddShiLinZhiShangTick = 0;  // unused

    // ---- Damage and casts. The snapshot of a fight keeps the first two.
    static inline Dict<int, hateRecode> dicSkillHateRecode, dicBuffHateRecode;
    static inline Dict<int, int64_t> dicSkillCountRecode;  // hits
    static inline Dict<int, shengTongRecode> dicShengTongSkillCountRecodePreMins;
    static inline bool isAllHate = true;                // the list shows totals, not damage a second

    static void addSkillHateRecode(int skillid, double hate);  // under the id that the skill's row names
    static void addBuffHateRecode(int buffid, double hate);
    static void addShengTongSkillCountRecodePerMins(int skillid);
    static int getShengTongSkillCountPerMins(int skillid);
};
