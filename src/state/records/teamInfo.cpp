/*
 * Keeps the team's members in step with the separately stored accounts of owner and partner, which
 * adding fills in and removing the partner clears.
 */
#include "state/records/teamInfo.h"
#include "engine/object/Object.h"
#include "online/web/MyWebRequest.h"

void teamInfo::AddMember(const teamHero& hero) {
    members.set(hero.Uid, hero);
    if (hero.isMaster == 1) masterUid = hero.Uid;
    if (hero.isNetWorkHero) netHeroUID = hero.Uid;
}

void teamInfo::deleteMember(const std::string& uid) {
    const teamHero* member = getMember(uid);
    if (!member) return;
    if (member->isNetWorkHero && member->gameHero) member->gameHero->activate(false);
    // Compared before the clear below, since uid may refer to netHeroUID itself through
    // getNetWorkHeroUid.
    const bool wasPartner = uid == netHeroUID;
    members.remove(uid);
    if (!wasPartner) return;
    netHeroUID.clear();                // or the boss would go on aiming at him
    netWorkHero = nullptr;
}

// Call it after AddMember: for an unknown uid the figure is dropped silently.
void teamInfo::setMemberGameObject(const std::string& uid, Ref<Object> heroGo) {
    if (teamHero* member = getMember(uid)) member->gameHero = heroGo;
}

bool teamInfo::bMasterIsMe() const { return isMaster(MyWebRequest::GetOpenId()); }
