// Divine abilities of the wood sect: fighters that are called, draw monsters in and heal as they fall.
#include "battle/monsters/monsterStatus.h"
#include "battle/weapon_skills/DivineArt.h"
#include "core/pure/Global.h"

namespace {

class WoodArt : public DivineArt {
protected:
    // Readies a bullet that lays `buff`. With one of two mind arts it also lays others, drawn anew at each hit.
    Object& tainted(Object& bullet, int buff) const {
        simpleButtleControll& hit = hits(readied(bullet));
        hit.buff = buff;
        const int drawing = wears(41401) ? 41401 : wears(41404) ? 41404 : 0;   // the better one first
        if (!drawing) return bullet;
        for (const int drawn : {BUFF::BINGSHUANG, BUFF::ZHUOSHAO, BUFF::LIUXUE, BUFF::ZHONGDU}) hit.listBuffRand.add(drawn);
        if (drawing == 41401 && gift(Gift::ColdForest)) hit.listBuffRand.add(BUFF::BINGSHUANG);  // drawn twice as often
        hit.randBuffTimes = Global::RDInt(1, std::max(1, countOf(art(drawing)))) + (attr(AttrType::ATTR_742401) >= 1 && Global::byChance(attr(AttrType::ATTR_742401)));
        return bullet;
    }

    static constexpr int kStronger = 41408;            // mind art. That 40402 gets it too is a rule in monsterDamageSkill.cpp
    float bySymbol() const { return hero().curHero7SiXiangType == 2 ? 1.5f : 1; }      // the second of hero 7's four symbols helps wood, but not 40404
};

// An art that calls fighters for the hero's side.
class Summoner : public WoodArt {
protected:
    List<Ref<NpcStatus>> listZhaoHuanWu;               // the fighters, oldest first

    NpcStatus& summon(std::string_view name, Vec2 at, double hitPoints) {
        Object* made = FactroyManager::CreactMonsterPrefab(name, at);
        if (!made) throw Failure("there is no fighter " + std::string(name));
        NpcStatus& fighter = made->need<NpcStatus>();
        fighter.type = NPCTYPE::PET;
        fighter.MAXHP = fighter.HP = std::max(1.0, std::trunc(hitPoints));
        fighter.SetIsZhaoHuanWu();
        listZhaoHuanWu.add(fighter);
        return fighter;
    }

    void pullEvery(float radius) {                     // from now on each fighter draws in the monsters that near to it
        repeat("Timer", 0.5f, 0.5f, [this, radius] {
            for (const Ref<NpcStatus>& fighter : listZhaoHuanWu)
                if (fighter.sameUse()) pullTo(fighter->object(), radius);
        });
    }

    // One has lost its last hit point: shows that, and gives it back.
    virtual void fall(Object& fighter) { show("bullet_40401_2", fighter.position(), 0.9f), giveBack(fighter, 0.1f); }

private:
    static void pullTo(const Object& fighter, float radius) {
        for (const Ref<Object>& enemy : Helper::findTargetCircle(fighter, radius))
            if (const monsterStatus* monster = enemy->get<monsterStatus>(); monster && !monster->isBoss() && monster->HP > 0)
                moveTo(*enemy, fighter.position() + Vec2{float(Global::RDInt(-10, 10)), float(Global::RDInt(-10, 10))} / 10, 1).ease(Ease::OutSine);
    }

    // Lets those that were slain fall, one in a step.
    void step() override {
        std::erase_if(listZhaoHuanWu, [](const Ref<NpcStatus>& fighter) { return !fighter.sameUse(); });
        const auto fallen = std::ranges::find_if(listZhaoHuanWu, [](const Ref<NpcStatus>& fighter) { return fighter->HP <= 0; });
        if (fallen == listZhaoHuanWu.end()) return;
        Object& fighter = (*fallen)->object();
        listZhaoHuanWu.erase(fallen);
        fall(fighter);
        healAbout(fighter);
    }

    void healAbout(const Object& fallen) const {
        if (!wears(41403) && !wears(41406)) return;
        const float points = art(wears(41403) ? 41403 : 41406);
        hero().heal(points + float(hero().buffs(BUFF::ZHILIAO) * SD::skillbuff_dic.at(BUFF::ZHILIAO).effectVal));
        hero().freshHPSlider();
        showAddHp(hero().object());
        for (const Ref<Object>& other : Helper::findNPCTargetCircle(fallen, 4)) other->need<NpcStatus>().addHP(toInt(points)), showAddHp(*other);
    }
    static void showAddHp(Object& unit) { giveBack(hang("bullet_41403", unit), 0.9f); }

    void hidden() override {
        for (const Ref<NpcStatus>& fighter : listZhaoHuanWu)
            if (fighter.sameUse()) giveBack(fighter->object());
        listZhaoHuanWu.clear();
    }
};

// 40401: strikes land about the caster; where each did, a fighter stands and bursts again and again.
class ShenBin40401 : public Summoner {
    static inline float ShenBinAgen = 0;               // degrees by which the fan has turned from cast to cast

    Task DeploySkill() override {
        const int number = std::max(1, row().buttleNum + moreBullets(3));
        ShenBinAgen = std::fmod(ShenBinAgen + float(number * 25 + 25), 360.f);
        hero().nMuXiZhaoHuanNum += float(number);
        object().setRight(walking());
        for (const float angle : fan(number, float(number * 20))) land(angle + ShenBinAgen);
        pullEvery(3.3f);
        for (;;) {
            co_await interval();
            burst();
        }
    }

    Task land(float angle) {
        Object& strike = readied(shoot(angle));
        strike.moveAlong(4.5f);
        strike.setAngle(0);
        strike.setLocalScale(2);
        strikeBetween(strike, 0.2f, 0.5f);
        giveBack(strike, 1);
        const Vec2 at = strike.position();
        co_await seconds(0.2f);
        // By this name sharedWithSummons() finds those that take a share of the hero's damage.
        summon("zhaoHuan_NPC", at, hero().getMaxHp() * 1.5);
    }

    void burst() {
        for (const Ref<NpcStatus>& fighter : listZhaoHuanWu) {
            if (!fighter.sameUse() || fighter->HP <= 0) return;        // those behind a fallen one wait for the next burst
            Object& spores = tainted(place(fighter->object().position(), "bullet_40401"), BUFF::ZHONGDU);
            strengthen(hits(spores), bySymbol());
            giveBack(spores, 1);
            fighter->gesture();
        }
    }

    // The fighters of 40401 are seen a little longer as they fall.
    void fall(Object& fighter) override { show("bullet_40401_2", fighter.position(), 0.9f), giveBack(fighter, 0.5f); }
};

// 40402: fighters about the caster that shoot fans at the enemy nearest to the hero.
class ShenBin40402 : public Summoner {
    Task DeploySkill() override {
        const int number = std::max(1, row().buttleNum + moreBullets() + gift(Gift::MoreSummons));
        hero().nMuXiZhaoHuanNum += float(number);
        for (int i = 0; i < number; ++i) {
            const Vec2 at = object().position() + Vec2::towards(float(Global::RDInt(0, 360))) * 2;
            summon("zhaoHuan_NPC2", at, gift(Gift::UndyingSummons) ? 9'999'999 : hero().getMaxHp() * 0.5).object().setLocalScale(0.8f);
        }
        for (;;) {
            co_await (gift(Gift::QuickSummons) ? seconds(1) : interval());
            if (!game.isFightStop) volley();           // the fighters of 40401 go on then
        }
    }

    // Only the first shot of a volley lays the fire seed. The others get of its buffs those that a mind art adds.
    void volley() {
        const Object* target = Helper::findTargetCircleJustOne(caster(), 8);
        const int shots = row().getCastEffect();       // of each fighter; each art has its own use for that number
        Object* first = nullptr;
        for (const Ref<NpcStatus>& fighter : listZhaoHuanWu) {
            if (!fighter.sameUse() || fighter->HP <= 0) continue;
            const Vec2 from = fighter->object().position(), direction = target ? target->position() - from : walking();
            fighter->face(from + direction);
            fighter->gesture();
            for (const float angle : fan(shots, float(shots * 5))) {
                Object& shot = place(from);
                shot.setRight(direction.turned(angle));
                if (first) BulletSetting::setBullet(shot, *first);
                else first = &seeded(shot);
                strengthen(hits(shot), bySymbol());
                giveBack(shot, 2);
            }
        }
    }

    Object& seeded(Object& shot) const {
        simpleButtleControll& hit = hits(tainted(shot, BUFF::HUOZHONG));
        if (shenBinCtrl::hasEquipShenBin(318)) hit.listBuffToAdd.add(BUFF::JIANQI);        // for the hero
        return shot;
    }
};

// 40403: seeds that become fighters where they stop. Those burst when they fall, and at the end.
class ShenBin40403 : public Summoner {
protected:
    struct Sowing {
        float apart;                   // degrees from one seed to the next
        float flight;                  // s that a seed flies
        int fighters;                  // from each seed
    };
    virtual Sowing sowing() const { return {8, 1, 1}; }

private:
    int maxButtleNum = 0;                              // seeds

    Task DeploySkill() override {
        object().setRight(aimFrom(caster(), 6));
        maxButtleNum = row().buttleNum + moreBullets(3) + countOf(art(41409));
        hero().nMuXiZhaoHuanNum += float(maxButtleNum);                // by seeds, also where each brings three fighters
        for (const float angle : fan(maxButtleNum, float(maxButtleNum) * sowing().apart)) {
            BulletMoveCanStop& mover = hang(bulletName(), object(), angle).need<BulletMoveCanStop>();
            mover.speed = speed();
            mover.howTimeToStop = sowing().flight;
            mover.callback = [this](Object& seed) { onTriggerEnemy(seed); };
        }
        pullEvery(3);
        co_return;
    }

    void onTriggerEnemy(Object& seed) {                // it has stopped; no enemy is needed for that
        const int fighters = sowing().fighters, apart = 360 / std::max(1, maxButtleNum);   // degrees; the more seeds the closer
        for (int i = 0; i < fighters; ++i) {
            const Vec2 aside = fighters > 1 ? seed.right().turned(float(90 + apart * i)) * 0.2f : Vec2{};
            summon("zhaoHuan_NPC3", seed.position() + aside, hero().getMaxHp() * 0.1);
        }
        giveBack(seed);
    }

    void explode(Vec2 at) {
        Object& blast = tainted(place(at, "bullet_40403"), BUFF::HUOZHONG);
        strengthen(hits(blast), bySymbol() * byArt(kStronger));
        giveBack(blast, 0.9f);
    }
    void fall(Object& fighter) override { explode(fighter.position()), giveBack(fighter, 0.1f); }
    void endSkill() override {
        for (const Ref<NpcStatus>& fighter : listZhaoHuanWu)
            if (fighter.sameUse()) explode(fighter->object().position());
    }
};

// 4040340: the same with three fighters from each seed.
class ShenBin4040340 : public ShenBin40403 {
    Sowing sowing() const override { return {20, 2, 3}; }
};

// 40404: a fan of piercing shots that lay fire seeds.
class ShenBin40404 : public WoodArt {
    Task DeploySkill() override {
        object().setRight(walking());
        const int number = row().buttleNum + hero().getSkillBallisticNum(row().id) + moreBullets();
        for (const float angle : fan(number, float(number * 8))) {
            simpleButtleControll& hit = hits(tainted(shoot(angle), BUFF::HUOZHONG));
            hit.addbuffLay = row().getCastEffect();
            strengthen(hit, byArt(kStronger));
            if (attr(AttrType::ATTR_722403) < 1) continue;
            ++hit.throughNumbber;
            hit.setIsReflex();
            hit.setIsWindowReflex(true);
        }
        co_return;
    }
};

const Roster roster{
    {.ids = {40401}, .script = script<ShenBin40401>}, {.ids = {40402}, .script = script<ShenBin40402>},
    {.ids = {40403}, .script = script<ShenBin40403>}, {.ids = {4040340}, .script = script<ShenBin4040340>},
    {.ids = {40404}, .script = script<ShenBin40404>},
};

class ShenBin40404_NPC : public INpcSkill {
    Task DeploySkill() override {
        object().setRight(isPet() ? DivineArt::walking() : hero().object().position() - owner().position());
        for (const float angle : fan(count(), float(count() * 8))) shoot(angle);
        co_return;
    }
};
const NpcRoster twins{{.ids = {58, 10401}, .script = script<ShenBin40404_NPC>}};

}  // namespace
