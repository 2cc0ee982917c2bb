#pragma once
#include "engine/data/FieldList.h"
#include "state/records/Shared.h"

struct hateRecode {  // damage done by one skill or buff
    double hate = 0;
    float hitTime = 0;  // of the first hit, s on the battle clock
    FIELDS(hate, hitTime)
    void AddHate(double more) { hate += more; }
};

struct fabaoEnteriesSelect {  // a treasure perk chosen in a battle
    int id = 0, cnt = 0;  // row; times chosen
    FIELDS(id, cnt)
};

struct RecoveWaving {  // a wave under way
    int waveid = 0;
    float lastFreshTick = 0;  // last spawn, s on the battle clock
    int freshCount = 0;       // spawns done
    bool loadMonstering = false;  // always false
    double HPAtton = 0;       // added hit points, speed and damage, percent
    int speedAtton = 0, hateAtton = 0;
    FIELDS(waveid, lastFreshTick, freshCount, loadMonstering, HPAtton, speedAtton, hateAtton)
};

struct recoveMonster {  // a live monster
    int hate = 0;  // its damage
    int monsterId = 0;
    double MAXHP = 0, HP = 0;
    float maxSpeed = 0;
    std::string strMonsterPreName;  // template
    float x = 0, y = 0;
    FIELDS(hate, monsterId, MAXHP, HP, maxSpeed, strMonsterPreName, x, y)
};

struct recoveNpc {  // a companion; never saved
    int npcId = 0;
    FIELDS(npcId)
};

// What a battle gives only so often, and what of it lasts to its end. All that stands here is also true of a battle that is gone
// on with, so whatever a battle limits belongs here.
struct OncePerFight {
    // ---- Revivals used
    int buff61Times = 0, buff63Times = 0, buff80Times = 0, buff247Times = 0, buff255Times = 0;
    int shenBin324ReliveTimes = 0, shenBin326ReliveTimes = 0;  // the second one belongs to weapon 331
    int hero15ReliveAddAttrTimes = 0, mingzuo8785Times = 0, mingzuo20ReLiveTimes = 0;
    int hero8630MianShangTimes = 0, hero8755FuHuoTimes = 0, hero18FuHuoNumber = 0;
    // GameManager.flyTimes; in the snapshot counted from its moment. Both are ready at first: hero 18's first one has no wait.
    float lastHero18FuHuoTick = 0, lastShenBingFuHuo345Tick = -3600;
    Dict<int, int> gainsOfRevivals;        // attribute: sum; also of levels, dodges, kills and healing
    int shenBing371ReduceHP = 0;           // drained by weapon 371 and not turned into attributes yet
    double shenBing371TotalReduceHP = 0;
    // ---- Strength that grows
    int hero18CanJing = 0;                 // scriptures, 0 to 3
    int costJianQiTotalNumber = 0;         // sword qi used up by hero 131
    int skill40910KillNumber = 0, playerBeenHateTimes = 0;  // kills for skill 40910; hits taken
    int XUErhba = 0;                       // percent off the armour of bosses
    // ---- Other help
    bool bFanghuzhaoisSend = false;        // the cover of the stars was used
    int heroKillSelfTimes = 0;             // sacrifices by the hero's button
    int Hero8778Ming4 = 0;                 // doublings of sword qi
    bool hero8755FristTimesYuZiJue = false;  // the first sword art was cast
    bool bPetMiNai100Bei = false;          // the pet's one strike was done
    int drawnAbility = -1;                 // divine ability that came by chance; 0 none did, -1 it was not drawn yet

    void moveClock(double by) {
        for (float* moment : {&lastHero18FuHuoTick, &lastShenBingFuHuo345Tick}) *moment = float(*moment + by);
    }
    FIELDS(buff61Times, buff63Times, buff80Times, buff247Times, buff255Times, shenBin324ReliveTimes, shenBin326ReliveTimes,
           hero15ReliveAddAttrTimes, mingzuo8785Times, mingzuo20ReLiveTimes, hero8630MianShangTimes, hero8755FuHuoTimes,
           hero18FuHuoNumber, lastHero18FuHuoTick, lastShenBingFuHuo345Tick, gainsOfRevivals, shenBing371ReduceHP,
           shenBing371TotalReduceHP, hero18CanJing, costJianQiTotalNumber, skill40910KillNumber, playerBeenHateTimes, XUErhba,
           bFanghuzhaoisSend, heroKillSelfTimes, Hero8778Ming4, hero8755FristTimesYuZiJue, bPetMiNai100Bei, drawnAbility)
};

// Perks that were offered and not taken yet.
struct OpenChoice {
    List<int> cards;              // of a battle level, or of the gift before the first monster
    List<int> chest;
    bool wholeChest = false;      // the advert for all of it was seen
    FIELDS(cards, chest, wholeChest)
};

// A battle to go on with after the game was closed.
struct recoveFightStage {
    static constexpr const char* saveString = "recoveData";

    int stageid = 0;  // 0: there is none
    float posX = 0, posY = 0;                 // of the hero, as are the next three
    int exp = 0, lv = 0;                      // always 0; battle level
    float HP = 0;
    OrNull<Dict<int, int>> selectEntriesDic;  // perks chosen: times
    int curKillNumber = 0, curJingNumber = 0, curKillBossNumber = 0, curBronMonsterNumber = 0;
    int getMoneyCount = 0, getLinShiCount = 0;
    int AdReliveTime = 0;                     // revivals by advert
    int curFightExp = 0, curFightLv = 0;      // as in GameRuning
    float curShenBinPower = 0;                // gauge of the divine weapons
    int itemDropCount = 0;                    // drops lying about
    float flyTimes = 0;                       // battle clock, s
    bool isInfiModel = false;
    int curcopymapid = 0;
    List<RecoveWaving> listWaveing;
    List<recoveMonster> listaAllMonster;
    List<recoveNpc> listAllNpcs;              // always empty
    int buff50overLay = 0, buff65OverLay = 0, buff53OverLay = 0;  // stacks of equipment effects
    OrNull<Dict<int, hateRecode>> dicSkillHateRecode, dicBuffHateRecode, dicWeaponHateRecode;
    int buffJIANQILay = 0, buffLVXINGZHELay = 0;  // stacks of sword qi and of the traveller
    OrNull<Dict<int, List<fabaoEnteriesSelect>>> PoSkillfabaoEntriesDic;  // treasure perks chosen, by the perk that they build on
    int InfiJifen = 0;                        // endless score
    bool hasUserHero20sKill = false;          // hero 20's one great strike was made
    int freeRedraws = 0, redrawsOfChoice = 0;  // of perks, used in this battle and for the open choice
    OpenChoice offered;
    OncePerFight once;
    int allGotDamageHP = 0;                   // damage that the hero has taken
    Dict<int, int> marks;                     // stacks of the hero's buffs that last the whole battle
    FIELDS(stageid, posX, posY, exp, lv, HP, selectEntriesDic, curKillNumber, curJingNumber, curKillBossNumber, curBronMonsterNumber,
           getMoneyCount, getLinShiCount, AdReliveTime, curFightExp, curFightLv, curShenBinPower, itemDropCount, flyTimes, isInfiModel,
           curcopymapid, listWaveing, listaAllMonster, listAllNpcs, buff50overLay, buff65OverLay, buff53OverLay, dicSkillHateRecode,
           dicBuffHateRecode, dicWeaponHateRecode, buffJIANQILay, buffLVXINGZHELay, PoSkillfabaoEntriesDic, InfiJifen, hasUserHero20sKill,
           freeRedraws, redrawsOfChoice, offered, once, allGotDamageHP, marks)
};
