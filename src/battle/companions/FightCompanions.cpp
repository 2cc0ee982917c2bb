#include "battle/companions/NpcSkillSystem.h"
#include "battle/companions/NpcStatus.h"
#include "battle/flow/FightCtrl.h"
#include "battle/hero/CharacterArmatureAnimtion.h"
#include "battle/hero/MingZuo.h"
#include "battle/hero/ShenTongCtrl.h"
#include "battle/hero/charStatus.h"
#include "battle/skills/IPlayerSkill.h"
#include "battle/skills/Roster.h"
#include "core/FactroyManager.h"

// What is at the hero's side from the first moment of a fight to its end.

NpcStatus* companionBeside(const charStatus& hero, std::string_view name, float right, float hate) {
    constexpr float kScale = 0.65f;
    Object* made = FactroyManager::CreactMonsterPrefab(name);
    if (!made) return nullptr;
    made->setLocalScale(kScale);
    made->setPosition(hero.object().position() + Vec2{right, 0});
    NpcStatus& unit = made->getOrAdd<NpcStatus>();
    unit.type = NPCTYPE::PET;
    unit.strMonsterPreName = name;
    unit.hate = hate;
    unit.playerUnit = hero.object();
    unit.maxSpeed = unit.initialSpeed = 2;
    return &unit;
}

namespace {

// The hero rides his natal sword: returns it. Some swords fly beside him instead: then there is none, though he keeps the pose.
Object* drawNatalSword(const charStatus& hero) {
    static const Dict<std::string, std::string> kCompanions{  // template of the sword to that of the companion
        {"bmfb_9904_1", "bmfb9903"}, {"bmfb_9908_3", "bmfb9908"},
        {"bmfb_9909_1", "bmfb9909"}, {"bmfb_9929_1", "bmfb9929"}, {"bmfb_9927_1", "bmfb9927"}};
    const std::string name = FightCtrl::swordTemplate();
    if (const std::string* companion = kCompanions.find(name)) return companionBeside(hero, *companion, -1.5f, 0), nullptr;
    Object* ridden = FactroyManager::CreactSkillBullet(name, &hero.object(), {}, 0, true);
    if (!ridden) return nullptr;
    ridden->setLocalPosition({});
    ridden->setLocalScale(1);
    return ridden;
}

constexpr struct { Gift gift; const char* halo; } kHalos[] = {
    {Gift::WoundsNearBy, "mingzuo_2_2"}, {Gift::FrostAura, "mingzuo_4_2"}, {Gift::BloodAura, "mingzuo_10_5"}, {Gift::TwoStances, "mingzuo_11_2_1"},
    {Gift::LightningNearBy, "mingzuo_14_7"}, {Gift::FireSpreads, "mingzuo_6_7"}, {Gift::FireAura, "mingzuo_6_1"}};

void lightHalos(const charStatus& hero) {
    constexpr Vec2 kRaised{0, 0.8f};
    for (const auto& [given, halo] : kHalos) {
        if (!gift(given)) continue;
        Object* made = FactroyManager::CreactSkill(halo, {}, 0, true);
        if (!made) continue;
        made->moveTo(&hero.object(), Object::Keep::Local);
        made->setLocalPosition(kRaised);
    }
}

}  // namespace

void FightCtrl::initZhengFa() {
    if (game.benMingData.equipOnlyid > 0) {
        haveFeiJian = true;
        yujianObj = drawNatalSword(*chinfo);
    }
    lightHalos(*chinfo);

    const Vec2 hero = player->position(), middle = hero + Vec2{0, 0.8f};
    // One formation at most, cast once for the whole fight. The dragons and the endless one find their place by the hero themselves.
    if (gift(Gift::FireFormation)) castFrom("SKBAGUA6001", 6001, middle);
    else if (gift(Gift::SwordFormation)) castFrom("SKBAGUA6002", 6002, middle);
    else if (gift(Gift::DragonAllFight)) castFrom({}, 403024, object().position());
    else if (gift(Gift::EndlessFormation)) castFrom({}, 88002, object().position());
    if (ShenTongCtrl::hasEquipXinfa(41904)) castFrom("skillXf41904", 41904, hero);
    if (gift(Gift::BouncingSword)) castFrom("shenBin40907", 40907, hero);
    if (haveFeiJian && chinfo->characteAnimation) chinfo->characteAnimation->yujianAnimation();
}

// share: of the hero's damage, 1 = all of it.
static NpcStatus* bringMaid(FightCtrl& fight, std::string_view name, float share) {
    const charStatus& hero = *fight.chinfo;
    const float hate = std::trunc((float(hero.getAttackAtton()) / 100 + 1) * float(hero.getHate()) * share);
    NpcStatus* maid = companionBeside(hero, name, 1.5f, hate);
    if (!maid) return nullptr;
    maid->object().getOrAdd<NpcSkillSystem>().addSkills("551");     // flying knives
    fight.listAllFollowNpc.add(maid->object());
    return maid;
}

void FightCtrl::initShiNv() {
    if (NpcStatus* maid = bringMaid(*this, "pet_shinv", 0.7f)) maid->showHeroModel(false);  // until she changes: see shiNvCtrl
}

void FightCtrl::init8766ShiNv() { bringMaid(*this, "pet_shinv8766", 1); }

int64_t FightCtrl::attonHateByFightLv(int64_t initHate) const {
    if (!chinfo) return initHate;
    const int factor = 1 + std::min(chinfo->lv / 10, 5);
    return toLong(float(factor) * float(initHate));
}
