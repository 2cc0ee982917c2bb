#pragma once
#include "battle/hero/AttrTable.h"
#include "engine/object/Ref.h"
#include "state/records/Battle.h"
#include "state/records/recoveFightStage.h"

struct shengTongRecode {  // casts of a divine ability within a minute
    int count = 0;
    float lastTick = 0;   // when the minute began, on the battle clock
};

// What belongs to one fight: each begins with a new one, and so does each test. An effect or weapon is named by its number.
// Clocks: fly = gameClock.flyTimes (s), server = gameClock.serverTime (ms), battle = FightCtrl.flyTimes, engine = Time::now().
struct FightState : OncePerFight {
    // ---- Equipment effects
    int buff50overLay = 0;      // so many hits still do nothing; one more every 200 kills
    bool buff51Start = false;   // no damage for 1 s after such a hit
    bool buff54IsGot = false;   // attack until the next hit
    bool buff57Start = false;   // no damage, once a minute
    double lastBuff57Tick = -3600000;  // server
    int buff59overLay = 0;      // bursts ready; one for each elite
    bool buff60Start = false;   // 5 s of strength after such a burst
    int buff53OverLay = 0, buff65OverLay = 0;  // stacks of attack and of cooldown
    bool isBuff67Got = false;   // speed until the next hit
    bool isBuff69Got = false;   // defence for 3 s after a hit
    bool isBuff70Got = false;   // attack for 3 s after a kill
    int buff81Times = 0;        // battle second of the last pull of drops
    int buff232Times = 0;       // swords that each stop a hit
    int64_t GotDamageHp22 = 0;  // damage taken towards the next stunning wave
    int zhuangBeiTotalLv = 0;   // levels of all pieces worn
    // ---- No damage
    bool bWudi = false, bNormalWuDi = false;  // hero 8992 for 2 s; hero 18 for 3 s after his revival
    float lastStartWuDi = 0, lastStartNormalWudi = 0;  // fly
    // ---- Single heroes
    bool hero8630FristTimesYuZiJue = false;   // unused
    float last8755HuiFuTick = 0, lastYuHeroHuiFuTick = -3600;  // engine: heals of heroes 8755 and 1
    float lastMingZuo33Tick = -3600;          // fly: heal of hero 3
    float lastGetZhiMingTick = 0, lastGetZhiMing10NumberTick = 0;  // fly: marks of hero 3
    int GetZhiMing10NumberRest = 0;
    float lastStartMingzuo35Tick = 0;     // fly: its ten seconds of heals
    int MingZuo35HPRecoveTimes = 0;       // given in them
    float lastHero18StartbianShen = 0;    // fly: since when hero 18 is in the other form; 0: isn't
    float lastHero18BianShenTick = 0;     // fly: when that form last cost hit points, once a second
    float lastHero20BianShenTick = 0;     // fly: last change of hero 20, or its last strike all around
    float lastAddShiLinZhiShangTick = 0;  // fly: last stack of BUFF::SHILINGZHISHANG that hero 18's other form gave
    int HunMoBuffAddTimes = 0, totalBuffType2AddTimes = 0;  // soul demons gained and stacks laid on anybody, towards hero 20's next ember
    double totalBossHateOnHero20 = 0;     // unused
    bool hasUserHero20sKill = false;      // its full-screen strike was used
    // ---- Skills and weapons
    int youbeiwuhuanSkillId = 0;          // divine ability that mind art 41605 drew; 0 none
    bool b25MinHate100 = false, b50MinHate100 = false;  // bosses take 100 times the damage after 25 minutes, and 10 times that after 50
    Ref<Object> obj40604FangHuZhao;       // shield of skill 40604
    int skill40910KillNumberCD = 0;       // kills since the hero's flying swords were cast: a gift of hero 1 shortens the wait by them
    float lastMiaoShaTick = 0;            // engine: last instant kill
    float shenTongCDDian = 0;             // cooldown points of the hero's last skill; nobody reads them
    float startflyTimes40304 = 0;         // since when ability 40304 burns, by the battle screen's clock; 0: it doesn't
    List<Ref<Object>> listHitBingShuangMonsters;  // SkillShenBin40207: those with deep frost that its volley hit
    float lastShenBing371Tick = 0;        // fly: last drain by weapon 371
    float lastKuaiLeBaoBeiTick = 0;       // unused
    // ---- Damage and casts. The snapshot of a fight keeps the first three.
    Dict<int, hateRecode> dicSkillHateRecode, dicBuffHateRecode, dicWeaponHateRecode;
    Dict<int, int64_t> dicSkillCountRecode;  // casts, by skill
    Dict<int, shengTongRecode> dicShengTongSkillCountRecodePreMins;  // by skill
    double damageDone = 0;                // hit points taken from enemies, whatever struck them: the damage list knows only skills, weapons and buffs
    // ---- Mind arts and buffs
    AttrTable dicBuffContiueTime;         // by buff: ms, fixed by the first that asks
    double lastXinFa41101Tick = 0, lastXinFa41104Tick = 0;  // server: their last sword qi
    int LIUXUE_BUFF_TOTALNUM = 0;         // bleeding stacks on all units, and those removed before their time was up
    int JIANQI_BUFF_GOT_TOTALNUM = 0;     // sword qi gained
    int ZHUOSHAO_BUFF_TOTALNUM_ADD = 0;   // burns counted towards the next explosion
    // ---- Divine weapons
    Ref<Object> shenBinGuangHuang;        // halo of the skill under way
    Dict<int, jueShenBinDoing> dicJueDoing;  // special effects under way, by weapon
};
inline FightState fightState;
