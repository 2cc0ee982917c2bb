#pragma once
#include "state/records/Shared.h"

struct hateRecode {  // damage done by one skill or buff
    double hate = 0;
    float hitTime = 0;  // of the first hit, on the battle clock

    static void fields(auto& self, auto&& field) { field("hate", self.hate); field("hitTime", self.hitTime); }
    void AddHate(double more) { hate += more; }
};

struct fabaoEnteriesSelect {  // a treasure perk chosen in a battle
    int id = 0, cnt = 0;

    static void fields(auto& self, auto&& field) { field("id", self.id); field("cnt", self.cnt); }
};

struct RecoveWaving {  // a wave under way
    int waveid = 0;
    float lastFreshTick = 0;  // last spawn, on the battle clock
    int freshCount = 0;       // spawns done
    bool loadMonstering = false;
    double HPAtton = 0;       // added hit points, speed and damage, percent
    int speedAtton = 0, hateAtton = 0;

    static void fields(auto& self, auto&& field) {
        field("waveid", self.waveid); field("lastFreshTick", self.lastFreshTick); field("freshCount", self.freshCount);
        field("loadMonstering", self.loadMonstering); field("HPAtton", self.HPAtton);
        field("speedAtton", self.speedAtton); field("hateAtton", self.hateAtton);
    }
};

struct recoveMonster {  // a live monster
    int hate = 0;  // its damage
    int monsterId = 0;
    double MAXHP = 0, HP = 0;
    float maxSpeed = 0;
    std::string strMonsterPreName;  // template
    float x = 0, y = 0;

    static void fields(auto& self, auto&& field) {
        field("hate", self.hate); field("monsterId", self.monsterId); field("MAXHP", self.MAXHP); field("HP", self.HP);
        field("maxSpeed", self.maxSpeed); field("strMonsterPreName", self.strMonsterPreName); field("x", self.x);
        field("y", self.y);
    }
};

struct recoveNpc {
    int npcId = 0;

    static void fields(auto& self, auto&& field) { field("npcId", self.npcId); }
};

// A battle to go on with after the game was closed.
struct recoveFightStage {
    static constexpr const char* saveString = "recoveData";

    int stageid = 0;  // 0: there is none
    float posX = 0, posY = 0;
    int exp = 0, lv = 0;
    float HP = 0;
    OrNull<Dict<int, int>> selectEntriesDic;  // perks chosen: times
    int curKillNumber = 0, curJingNumber = 0, curKillBossNumber = 0, curBronMonsterNumber = 0;
    int getMoneyCount = 0, getLinShiCount = 0;
    int AdReliveTime = 0;                     // revivals by advert
    int curFightExp = 0, curFightLv = 0;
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
    OrNull<Dict<int, List<fabaoEnteriesSelect>>> PoSkillfabaoEntriesDic;  // treasure perks chosen
    int InfiJifen = 0;                        // endless score
    bool hasUserHero20sKill = false;
    int freeRedraws = 0, redrawsOfChoice = 0;  // of perks, used in this battle and for the open choice

    static void fields(auto& self, auto&& field) {
        field("stageid", self.stageid); field("posX", self.posX); field("posY", self.posY); field("exp", self.exp);
        field("lv", self.lv); field("HP", self.HP); field("selectEntriesDic", self.selectEntriesDic);
        field("curKillNumber", self.curKillNumber); field("curJingNumber", self.curJingNumber);
        field("curKillBossNumber", self.curKillBossNumber); field("curBronMonsterNumber", self.curBronMonsterNumber);
        field("getMoneyCount", self.getMoneyCount); field("getLinShiCount", self.getLinShiCount);
        field("AdReliveTime", self.AdReliveTime); field("curFightExp", self.curFightExp);
        field("curFightLv", self.curFightLv); field("curShenBinPower", self.curShenBinPower);
        field("itemDropCount", self.itemDropCount); field("flyTimes", self.flyTimes);
        field("isInfiModel", self.isInfiModel); field("curcopymapid", self.curcopymapid);
        field("listWaveing", self.listWaveing); field("listaAllMonster", self.listaAllMonster);
        field("listAllNpcs", self.listAllNpcs); field("buff50overLay", self.buff50overLay);
        field("buff65OverLay", self.buff65OverLay); field("buff53OverLay", self.buff53OverLay);
        field("dicSkillHateRecode", self.dicSkillHateRecode); field("dicBuffHateRecode", self.dicBuffHateRecode);
        field("dicWeaponHateRecode", self.dicWeaponHateRecode);
        field("buffJIANQILay", self.buffJIANQILay); field("buffLVXINGZHELay", self.buffLVXINGZHELay);
        field("PoSkillfabaoEntriesDic", self.PoSkillfabaoEntriesDic); field("InfiJifen", self.InfiJifen);
        field("hasUserHero20sKill", self.hasUserHero20sKill); field("freeRedraws", self.freeRedraws);
        field("redrawsOfChoice", self.redrawsOfChoice);
    }
};
