#include "battle/companions/NpcStatus.h"
#include "battle/flow/FightCtrl.h"
#include "battle/hero/Growth.h"
#include "battle/hero/FightState.h"
#include "battle/hero/HeroSteps.h"
#include "battle/hero/MingZuo.h"
#include "battle/hero/ShenTongCtrl.h"
#include "battle/hero/shenBinCtrl.h"
#include "battle/hero_skills/SwordRing.h"
#include "battle/hud/FightTopUI.h"
#include "battle/monsters/monsterStatus.h"
#include "battle/skills/BulletMove.h"
#include "battle/skills/Casts.h"
#include "battle/skills/Homing.h"
#include "battle/skills/IPlayerSkill.h"
#include "battle/skills/Permutation.h"
#include "battle/skills/Roster.h"
#include "battle/skills/simpleButtleControll.h"
#include "core/FactroyManager.h"
#include "core/pure/Global.h"
#include "engine/data/FieldList.h"
#include "engine/object/Time.h"
#include "state/Player.h"
#include "state/service/CaiLiaoCtrl.h"

// Swords that gather about the hero, answer hits on him, or wander about.

void circleSwords(const List<Ref<Object>>& jians, float degreesASecond, int shown) {
    for (int i = 0; i < jians.count(); ++i) {
        jians[i]->setLocalPosition(jians[i]->localPosition().turned(degreesASecond * Time::kStep));
        jians[i]->activate(i < shown);
    }
}

bool holdsSwords(const charStatus& hero) {
    return isLiFuPet(game) || hero.getAddAttr(AttrType::ATTR_749920) >= 1 ||
           gift(Gift::HoldsSwords) || gift(Gift::HoldsSwordsInPeace);
}

// Divine ability 40101, also called 110: swords gather about the hero, and each stops a hit. The fifth sends them out in waves; some heroes
// keep four and send them by their button.
class SkillShenBin110 : public IPlayerSkill, public GuardSwords {
public:
    List<Ref<Object>> jians;           // what is seen of them
    FIELDS(jians)
    static void messages(auto&& on) { on("sendSkill", &SkillShenBin110::sendSkill); }

protected:
    virtual SkillRef<GuardSwords>& placeOn(charStatus& hero) const { return hero.shentong110; }
    virtual List<float> waveAngles(int swords, int wave) const {
        List<float> angles = ring(swords);
        for (float& angle : angles) angle += wave % 2 == 0 ? 180 / float(swords) : 0;
        return angles;
    }

private:
    static constexpr int kHeld = 4;
    double lastChangJianNumberTime = 0;                // serverTime (ms) at which the last sword came

    Task DeploySkill() override {
        nCurJianNumber = 0;
        lastChangJianNumberTime = 0;
        placeOn(hero()) = this;
        co_return;
    }
    void hidden() override {
        nCurJianNumber = 0;
        if (charStatus* hero = fightHero(); hero && placeOn(*hero) && &placeOn(*hero).object() == &object()) placeOn(*hero) = nullptr;
    }
    void reduceJian() override { nCurJianNumber = std::max(0, nCurJianNumber - 1); }

    void step() override {
        follow({0, 1});
        circleSwords(jians, nCurJianNumber < kHeld ? 40 : 400, nCurJianNumber);
        if (!mayGrow() || gameClock.serverTime - lastChangJianNumberTime < growthTime()) return;
        lastChangJianNumberTime = gameClock.serverTime;
        if (++nCurJianNumber <= kHeld) return;
        // A hero whose button sends the swords keeps them until it is pressed: startHeroButton makes the button ready, and is false for
        // heroes with another button and where there is none, as in the herb valley. In the treasure's defence the swords always leave
        // by themselves.
        const Ref<FightTopUI>& hud = game.fightCtrl->topUI;
        if (game.fightCtrl->benmingCopyScene || !hud || !hud->startHeroButton()) return void(volley(false));
        nCurJianNumber = kHeld;
    }
    bool mayGrow() const {
        return gameClock.serverTime - hero().lastDamageTick >= 3000 || isLiFuPet(game) ||
               gift(Gift::HoldsSwords) || gift(Gift::SwordsAlwaysGather);
    }
    double growthTime() const {        // ms
        if (isXingQingPet(game)) return 2000;
        if (const int time = gift(Gift::SwordGathering)) return time;
        return hero().getAddAttr(AttrType::ATTR_729939) >= 1 ? 1000 : 3000;
    }

    void sendSkill() {
        if (nCurJianNumber >= kHeld) volley(true);
    }

    Task volley(bool byHand) {
        nCurJianNumber = 0;
        const float jianqiAtton = force(byHand) * (byHand && firstByHand() ? 100 : 1);
        const Vec2 lastPostion = object().position();
        int wave = 0;
        do {
            send360Bullet(lastPostion, wave, jianqiAtton);
            co_await seconds(byHand ? 0.3f : 0.15f);
        } while (++wave < getBoCi());
    }

    float force(bool byHand) const {   // of the sword qi, which this uses up
        float atton = ShenTongCtrl::getJianXiuAtton(hero(), &row());
        if (const float time = game.fightCtrl->flyTimes; gift(Gift::SwordsStrongerLate) && time > 60) {
            const float late = std::min(std::floor(time / 60) * 20, 500.f);        // a factor by hand, else hundreds of percent more
            atton = byHand ? atton * late : atton + late * 100;
        } else if (gift(Gift::SwordsHundredfold)) {
            atton *= 100;
        }
        // getJianXiuAtton has used up the sword qi, but some heroes keep theirs.
        if (isMiNaiPet(game) && hero().buffs(BUFF::JIANQI) >= 1'000'000 && !std::exchange(fightState.bPetMiNai100Bei, true))
            addStacks(*hero().buffManager, BUFF::PET_MINAI);
        return hero().buffs(BUFF::PET_MINAI) > 0 ? atton * 100 : atton;
    }
    static bool firstByHand() {        // for hero 8630 each one counts as the first
        if (gift(Gift::EachVolleyHundredfold)) return true;
        return gift(Gift::FirstVolleyHundredfold) && !std::exchange(fightState.hero8755FristTimesYuZiJue, true);
    }

    static int moreWaves() {           // by a gift or a pet, not both
        const int own = gift(Gift::MoreWaves);
        if (isLiFuPet(game)) return gift(Gift::WavesBeforePets) ? own : 40;
        return isXingQingPet(game) && own <= 10 ? 20 : own;
    }
    int getBoCi() const {              // waves of a volley
        constexpr int kKeepsake = 917;     // a material: who owns it sends one wave more
        return row().buttleNum + ShenTongCtrl::getShenBinAttonBulletNum(row()) + countOf(ShenTongCtrl::getEquipXinFaAtton(41108)) + moreWaves() +
               (CaiLiaoCtrl::getCaiLiaoNum(kKeepsake) >= 1 ? 1 : 0) + hero().getAddAttr(AttrType::ammonumber);
    }

    void send360Bullet(Vec2 from, int wave, float jianqiAtton) {
        for (const float angle : waveAngles(row().getCastEffect(), wave)) {        // X of its card: swords a wave
            Object& sword = place(from, waveBulletOf(row().id));
            sword.setAngle(angle);
            hits(sword).setSkAtton(XI::BUFF, jianqiAtton);
            // Size, pierce and speed go by other bonuses than those of a treasure, which place() gave it.
            ShenTongCtrl::setBullet(hero(), row(), sword, &hits(sword), sword.get<BulletMove>());
            giveBack(sword, 2);
        }
    }
};
static const Registered<SkillShenBin110> swordRing("SkillShenBin110");

// 4010140: the same, but each wave is a narrow fan at the nearest enemy.
class ShenBin4010140 : public SkillShenBin110 {
    SkillRef<GuardSwords>& placeOn(charStatus& hero) const override { return hero.shentong4010140; }

    List<float> waveAngles(int swords, int wave) const override {
        const Targets near = enemiesWithin(5);
        const Vec2 way = near.empty() ? game.fightCtrl->getPlayerMoveDir() : near[0]->position() - hero().object().position();
        List<float> angles = Permutation::BulletPermutation360Data(swords, float(swords), false);  // a degree apart
        for (float& angle : angles) angle += way.degrees() + (wave % 2 == 0 ? 1 : 0);
        return angles;
    }
};
static const Registered<ShenBin4010140> aimedRing("ShenBin4010140");

// Divine ability 40103, also called 111: a hit on the hero is answered by a ring of blades.
class SkillShenBin111 : public IPlayerSkill, public HitAnswer {
    Task DeploySkill() override {
        hero().shentong111 = this;
        co_return;
    }
    void step() override { follow({0, 1}); }
    void hidden() override {
        if (charStatus* hero = fightHero(); hero && hero->shentong111 && &hero->shentong111.object() == &object()) hero->shentong111 = nullptr;
    }

    void doSkill() override {
        const float jianqiAtton = ShenTongCtrl::getJianXiuAtton(hero(), &row());
        for (const float angle : ring(ShenTongCtrl::getShenBinAttonBulletNum(row()) + 30)) {
            Object& blade = shoot(angle);
            blade.setLocalScale(1);    // as their row says: bonuses on size, speed and pierce are not for them
            blade.need<BulletMove>().speed = float(row().buttleSpeed) / 100;
            hits(blade).throughNumbber = 99;
            hits(blade).setSkAtton(XI::BUFF, jianqiAtton);
            giveBack(blade, 1);
        }
    }
};

// Divine ability 40207: five swords gather, then a wall of ice swords points where the hero walks. It soaks whom it hits,
// and at its end freezes those under deep frost: a hundred stacks, and only with attribute 722205 (monsterDamageSkill.cpp).
class SkillShenBin40207 : public IPlayerSkill {
public:
    List<Ref<Object>> jians;           // what is seen of those that gather
    FIELDS(jians)

private:
    static constexpr int kFull = 5;
    int nCurJianNumber = 0;
    float lastCreateTick = 0;          // s since the last sword or wall
    List<Ref<Object>> bullets;         // the wall

    Task DeploySkill() override {
        nCurJianNumber = 0;
        lastCreateTick = 0;
        bullets.clear();
        co_return;
    }
    void step() override {
        if (game.isFightStop) return;              // the rings above gather on meanwhile
        follow({0, 1});
        circleSwords(jians, nCurJianNumber < kFull ? 40 + 20 * float(nCurJianNumber) : 400, nCurJianNumber);
        for (const Ref<Object>& sword : bullets) sword->setRight(game.fightCtrl->getPlayerMoveDir());
        if ((lastCreateTick += Time::kStep) < 3 || !bullets.empty()) return;
        lastCreateTick = 0;
        if (++nCurJianNumber == kFull) sendBullet();
    }

    Task sendBullet() {
        co_await seconds(1);
        nCurJianNumber = 0;
        giveBack(FactroyManager::CreactSkillBullet("bullet_40207_3", &object(), object().position(), 0, true), 0.5f);
        co_await seconds(0.2f);

        fightState.listHitBingShuangMonsters.clear();
        // On top of its own time: it lasts twice as long as its row says.
        hero().buffManager->addBuff(BUFF::ZHUANZHU, 0, float(SD::skillbuff_dic.at(BUFF::ZHUANZHU).effectTime), {}, {});
        // In turn above and below the first one.
        for (int i = 0, swords = wallSwords(); i < swords; ++i) raise(0.3f * float(i % 2 == 1 ? (i + 1) / 2 : -i / 2));
        co_await seconds(wallTime());

        for (const Ref<Object>& enemy : std::exchange(fightState.listHitBingShuangMonsters, {}))
            if (enemy.sameUse() && enemy->active()) freeze(*enemy);
        for (const Ref<Object>& sword : bullets) giveBack(sword);
        bullets.clear();
        lastCreateTick = 0;
    }

    int wallSwords() const {
        return row().buttleNum + hero().getAddAttr(AttrType::ammonumber) + countOf(ShenTongCtrl::getEquipXinFaAtton(41212)) +
               ShenTongCtrl::getShenBinAttonBulletNum(row()) + countOf(shenBinCtrl::effect1(346) + shenBinCtrl::effect1(347));
    }
    float wallTime() const {           // s
        const float percent = ShenTongCtrl::getShengTongContinueAtton(40207) + float(hero().getBallisticTime() + hero().getSkillBallisticTime(row().id) + 100);
        const float time = percent / 100 * (gift(Gift::LongIceWall) ? 10 : 2);
        return std::max(time, float(gift(Gift::IceWallSeconds)));
    }

    void raise(float height) {
        Object& sword = shootTo(game.fightCtrl->getPlayerMoveDir(), game.skillBulletAlpha == 1 ? "bullet_40207_alpha" : "bullet_40207");
        sword.setLocalPosition({0, height});
        simpleButtleControll& hit = hits(sword);
        hit.throughNumbber = 1999999999;
        hit.buff = BUFF::CHAOSHI;
        bullets.add(sword);
    }
    static void freeze(Object& enemy) {
        if (BuffManager* buffs = enemy.get<BuffManager>()) buffs->clearBuff(BUFF::BINGSHUANG);
        if (monsterStatus* monster = enemy.get<monsterStatus>()) monster->setBinDong(0);
        else if (NpcStatus* npc = enemy.get<NpcStatus>()) npc->setBinDong();
    }
};
static const Registered<SkillShenBin40207> iceWall("SkillShenBin40207");

// The second stance of hero 11: wandering blades, more for the damage he has taken. Their hits heal him. His button casts
// it from its template (castFrom).
class SkillShenBin6002 : public IPlayerSkill {
    int chaoliang = 0;                 // points healed beyond his maximum and not turned into strength yet

    Task DeploySkill() override {
        const int blades = std::min(20, row().buttleNum + (gift(Gift::BladesByWounds) ? hero().allGotDamageHP / 100 : 0));
        for (int i = 0; i < blades; ++i) createTraceButtle();
        co_return;
    }
    void createTraceButtle() {
        Object& blade = shoot(float(Global::RDInt(-90, 90)));
        simpleButtleControll& hit = hits(blade);
        hit.throughNumbber = 9999;
        hit.callback = [this] { callback(); };
        hit.callBackInterval = 1;      // s
        if (gift(Gift::BladesTaint)) {
            hit.listBuffRand = {BUFF::LIUXUE, BUFF::ZHONGDU};
            hit.randBuffTimes = 2;
        }
        if (trace108* wandering = blade.get<trace108>()) wandering->init(object());
    }

    void callback() {
        if (gift(Gift::BladesTaint) && Global::byChance(49) && hero().buffs(BUFF::WUQING) < 150) hero().buffManager->addBuff(BUFF::WUQING, 0, 0, {}, {});
        if (gift(Gift::BladesHeal)) heal();
        const int most = std::min(900, hero().getMaxHp() / 10);
        for (; chaoliang >= 100; chaoliang -= 100)
            if (gift(Gift::StrengthBeyond) && hero().buffs(BUFF::ZENGSHANG) < most) addStacks(*hero().buffManager, BUFF::ZENGSHANG);
    }
    void heal() {
        const int points = hero().getMaxHp() / 100;
        const float beyond = hero().HP + float(points - hero().getMaxHp());
        hero().heal(float(points));
        if (beyond > 0) chaoliang += toInt(beyond);
        if (beyond > 0 && gift(Gift::HealsBeyond)) gainForGood(hero(), AttrType::addMaxHP, 1);
        hero().freshHPSlider();
    }
};
static const Registered<SkillShenBin6002> blades("SkillShenBin6002");

static const Roster roster{
    {.ids = {40101}, .script = script<SkillShenBin110>},
    {.ids = {4010140}, .script = script<ShenBin4010140>},
    {.ids = {40103}, .script = script<SkillShenBin111>},
    {.ids = {40207}, .script = script<SkillShenBin40207>},
};
