// Divine abilities of the sect of breath: they lay things on the field, or strike in waves, as long as they last.
#include "battle/hero/FightState.h"
#include "battle/monsters/monsterStatus.h"
#include "battle/skills/FeiSuoMove.h"
#include "battle/skills/MovePWX.h"
#include "battle/skills/bulletScript.h"
#include "battle/weapon_skills/DivineArt.h"
#include "core/effects/Effect.h"

namespace {

// 40601: nails are lobbed, strike as they land and throw sparks. At the end each bursts, the harder the more sparks flew.
class shenbin40601 : public DivineArt {
    List<Ref<Object>> lstDingZHW;      // the nails that have landed
    int sonBulletNum = 0;              // sparks of this cast

    Task DeploySkill() override {
        lstDingZHW.clear();
        sonBulletNum = 0;
        const Targets near = enemiesWithin(7);
        // The bullets that techniques give count here, unlike in 40602.
        const int number = (attr(AttrType::ammonumber) + toInt(hero().getGongFaBuffAdd(AttrType::ammonumber))) / 2 + 1 + ShenTongCtrl::getShenBinAttonBulletNum(row());
        for (int i = 0; i < number; ++i) lob(i < near.count() ? shootAt(*near[i]) : shoot(float(Global::RDInt(0, 360))));
        co_return;
    }

    Task lob(Ref<Object> nail) {
        const Vec2 from = object().position(), to = from + nail->right() * 5;
        const float landing = nail->need<MovePWX>().duration, landed = landing + 0.15f;    // s: it strikes in between
        nail->setAngle(-90);
        nail->need<MovePWX>().Curve(from, to);
        strikeBetween(*nail, landing, landed);
        co_await seconds(landed);
        lstDingZHW.add(nail);
        for (; nail.sameUse(); co_await seconds(0.2f))
            if (!game.isFightStop) throwSpark(to);
    }

    Task throwSpark(Vec2 nail) {
        ++sonBulletNum;
        const Vec2 to = nail + Vec2::towards(float(Global::RDInt(0, 360))) * 2;
        const Ref<Object> spark = hang("bullet_40601_2", object());
        spark->setPosition(nail);
        spark->need<MovePWX>().Curve(nail + Vec2{0, 0.5f}, to);
        co_await seconds(spark->need<MovePWX>().duration);
        giveBack(spark);
        giveBack(place(to, "bullet_40601_4"), 1);
    }

    void endSkill() override {
        const float sparksOfEach = float(sonBulletNum) / float(std::max(1, lstDingZHW.count()));
        for (const Ref<Object>& nail : lstDingZHW) {
            if (!nail.sameUse()) continue;
            Object& blast = place(nail->position(), "bullet_40601_3");
            strengthen(hits(blast), sparksOfEach);
            giveBack(blast, 1.5f);
        }
    }
};

// 40602: every three seconds lightning runs from the hero to enemies, and on from one to the next.
class shenbin40602 : public DivineArt {
    static constexpr float linkRadius = 6;             // units that lightning reaches from one enemy to the next
    static constexpr int kJumpDelay = 300;             // ms

    Task DeploySkill() override {
        int number = 1 + moreBullets(2);
        if (const int near = enemiesWithin(8).count(); near > 0) number = std::min(number, near);      // once for the whole cast
        if (number < 1) co_return;
        for (;; co_await seconds(3)) DeployLinke(number);
    }

    Task DeployLinke(int number) {
        List<Ref<Object>> targets;
        eachAim(enemiesWithin(linkRadius), number, [&](Object* target) { if (target) targets.add(target); });
        const int jumps = 6 + countOf(exactly(hero(), AttrType::ATTR_743601));
        for (const Ref<Object>& target : targets) {
            Object& link = hang(bulletName(), object());
            link.setPosition(hero().object().position());
            link.need<bulletScript>().lightingLink(hero().object(), linkRadius, kJumpDelay, jumps, target, true, [this](Object& enemy) { onHate(enemy); });
            giveBack(link, float(kJumpDelay) / 1000 * float(jumps) + 1);
            co_await seconds(0.1f);
        }
    }

    void onHate(Object& enemy) {       // the lightning strikes; its critical hits have a rule of their own
        const auto strike = [this](auto& unit) {
            constexpr int kCertain = 200;
            const int bleeding = unit.buffStacks(BUFF::LIUXUE) > 0 ? std::max(0, attr(AttrType::ATTR_722101)) : 0;
            const int critical = hero().buffs(BUFF::PILIZHINU) > 0 ? kCertain : hero().getCritical() + bleeding;
            Effect::hitUnit(object(), unit);
            HeroHit{.skill = &row()}.deal(unit, critical >= Global::RDInt(0, 100));
            hero().addHateNumber();
        };
        if (monsterStatus* monster = enemy.get<monsterStatus>()) strike(*monster);
        else if (NpcStatus* npc = enemy.get<NpcStatus>()) strike(*npc);
    }
};

// 40603: where the hero has stood still an anchor is laid; shuttles run along the anchors.
class shenbin40603 : public DivineArt {
    List<Ref<Object>> listAllSuoZi;    // the anchors, oldest first

    Task DeploySkill() override {
        listAllSuoZi.clear();
        repeat("anchor", 0.5f, 0.5f, [this] { layAnchor(); });
        for (;;) {
            co_await seconds(std::max(Time::kStep, 0.5f * (1 - float(attr(AttrType::ATTR_723603)) / 100)));
            if (!listAllSuoZi.empty() && !game.isFightStop) sendShuttle();
        }
    }

    void layAnchor() {
        if (game.isFightStop || float(Time::now()) - hero().lastMoveTick < 5) return;
        const Vec2 at = hero().object().position() + Vec2{0, 1};
        if (std::ranges::any_of(listAllSuoZi, [&](const Ref<Object>& anchor) { return (anchor->position() - at).length() < 2; })) return;
        listAllSuoZi.add(hang(bulletName(), object()));
        listAllSuoZi.back()->setPosition(at);
        if (listAllSuoZi.count() > 5) giveBack(listAllSuoZi[0]), listAllSuoZi.removeAt(0);
    }

    void sendShuttle() {
        const Vec2 from = listAllSuoZi[0]->position();
        const Ref<Object> next = listAllSuoZi.count() > 1 ? listAllSuoZi[1] : nullptr;
        Object& shuttle = shootTo(next ? next->position() - from : Vec2::towards(float(Global::RDInt(0, 360))), "bullet_40603_2");
        shuttle.setPosition(from);
        FeiSuoMove& mover = shuttle.need<FeiSuoMove>();
        mover.sb40603 = this;
        mover.listAllSuoZi = &listAllSuoZi;
        mover.checkHitObj = next;
        mover.speed = float(row().buttleSpeed / 100);  // whole units
        mover.callback = [](Object& spent) { giveBack(spent); };
    }
};

// 40604: a bomb near the hero every six seconds. Two seconds later it is armed: it stuns enemies who step on it, or shields the hero
// who does.
class shenbin40604 : public DivineArt {
    struct Bomb { Ref<Object> thing; double laid; };
    List<Bomb> listAllSuoZi;           // oldest first; at most four

    Task DeploySkill() override {
        listAllSuoZi.clear();
        repeat("lay", 6, 6, [this] { if (!game.isFightStop) layBomb(); });
        repeat("check", 1, 1, [this] {
            for (int i = listAllSuoZi.count(); i-- > 0 && !game.isFightStop;)
                if (Time::now() - listAllSuoZi[i].laid > 1.99 && goesOff(listAllSuoZi[i].thing->position())) drop(i);
        });
        co_return;
    }

    void layBomb() {
        const float side = Global::RDInt(0, 1) == 1 ? 1 : -1;          // up right or down left
        Object& bomb = hang("bullet_40604_1", object());
        bomb.setPosition(hero().object().position() + Vec2{float(Global::RDInt(3, 5)), float(Global::RDInt(3, 5))} * side);
        listAllSuoZi.add({bomb, Time::now()});
        if (listAllSuoZi.count() > 4) drop(0);
    }
    void drop(int place) { giveBack(listAllSuoZi[place].thing), listAllSuoZi.removeAt(place); }

    bool goesOff(Vec2 bomb) {
        constexpr int kCrowd = 200;    // enemies looked at
        // On the trigram that marks the bomb on the ground: half its width, half its height.
        const auto inside = [&](const Ref<Object>& unit) { return Helper::IsPointInEllipse(unit->position(), bomb, 3.0386369f, 1.358273f); };
        if (Ref<Object>& shield = fightState.obj40604FangHuZhao; !shield && inside(hero().object())) {
            shield = hang("bullet_40604_3", hero().object());  // until it has stopped a hit
            shield->setLocalPosition({0, 1});
            return true;
        }
        // About the hero, who may have walked far from where the cast began.
        if (std::ranges::none_of(Helper::findTargetCircle(hero().object(), 10, kCrowd), inside)) return false;
        Object& blast = place(bomb, "bullet_40604_2");
        lay(hits(blast), BUFF::XUANYUN2, 0);
        giveBack(blast, 2);
        return true;
    }
};

const Roster roster{
    {.ids = {40601}, .script = script<shenbin40601>}, {.ids = {40602}, .script = script<shenbin40602>},
    {.ids = {40603}, .script = script<shenbin40603>}, {.ids = {40604}, .script = script<shenbin40604>},
};

}  // namespace
