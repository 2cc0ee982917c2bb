#pragma once
#include "engine/base/Containers.h"
#include "engine/object/Ref.h"

class Object;
class netHero;

struct teamHero {                      // a member of a co-op team
    std::string Uid, name;             // account, nickname
    int heroId = 0, skinId = 0;
    std::string skinStr;
    bool isDisConnected = false;
    int maxHP = 0, hp = 0;             // as known when the battle was set up
    float x = 0, y = 0;
    int isMaster = 0;                  // 1: owns the room
    bool isNetWorkHero = false;        // is not the player
    Ref<Object> gameHero;              // on the field
    int reliveTimes = 0;               // deaths in this battle
};

struct teamInfo {                      // who fights together; empty outside co-op
    Dict<std::string, teamHero> members;  // by account
    std::string masterUid, netHeroUID;    // the room's owner, the partner
    std::string createRoomScenceId;       // team boss: the room, and the number it is shown by
    int createShowId = 0;
    Ref<netHero> netWorkHero;             // the partner on the field

    void AddMember(const teamHero& hero) {
        members.set(hero.Uid, hero);
        if (hero.isMaster == 1) masterUid = hero.Uid;
        if (hero.isNetWorkHero) netHeroUID = hero.Uid;
    }
    teamHero* getMember(const std::string& uid) { return members.find(uid); }
    void clear() { *this = {.netHeroUID = netHeroUID, .netWorkHero = netWorkHero}; }
};
