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
    float x = 0, y = 0;                // place on the field, as known then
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

    void AddMember(const teamHero& hero);
    void deleteMember(const std::string& uid);  // a partner leaves the field too
    teamHero* getMember(const std::string& uid) { return members.find(uid); }
    void setMemberGameObject(const std::string& uid, Ref<Object> heroGo);

    void updateMasterid(const std::string& uid) { masterUid = uid; }
    bool isMaster(const std::string& uid) const { return uid == masterUid; }
    bool bMasterIsMe() const;

    void setNetHero(Ref<netHero> hero) { netWorkHero = hero; }
    Ref<netHero> getNeroHero() const { return netWorkHero; }  // the partner
    const std::string& getNetWorkHeroUid() const { return netHeroUID; }

    bool isNull() const { return members.count() == 0 || masterUid.empty() || createRoomScenceId.empty(); }  // no team-boss room
    // Ends the team. The partner's figure and account stay until the next one takes their place.
    void clear() { *this = {.netHeroUID = netHeroUID, .netWorkHero = netWorkHero}; }
};
