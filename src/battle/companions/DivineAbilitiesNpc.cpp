#include "battle/companions/Fates.h"
#include "battle/companions/npcSkill7005001.h"
#include "battle/flow/FightCtrl.h"
#include "battle/hero/BuffManager.h"
#include "battle/hero/charStatus.h"
#include "battle/monsters/monsterStatus.h"
#include "battle/skills/BulletMove.h"
#include "battle/skills/simpleButtleControll.h"
#include "core/FactroyManager.h"
#include "core/Layers.h"
#include "core/pure/Global.h"
#include "engine/data/FieldList.h"
#include "state/Player.h"

// The five divine abilities of disciples. They mostly lay buffs, and the rules of the hero's damage count those.

// A value of an art, whole, by its place from 0; 0 without that art or without a disciple.
static int valueOf(const Shared<npcInfo>& npc, int art, int index) { return npc ? toInt(getShenTongEffect(*npc, art, index)) : 0; }
static int fatesOf(const Shared<npcInfo>& npc, int first) { return npc ? threeFates(*npc, first) : 0; }
static Shared<npcInfo> companion() { return game.fightCtrl->curFightNpc ? game.fightCtrl->curFightNpc->thisNpc : nullptr; }
static bool hasHero() { return game.fightCtrl && game.fightCtrl->chinfo && game.fightCtrl->chinfo->buffManager; }

// ---- Thunder light -------------------------------------------------------------------------------------------------

// The buff lasts its own time twice: once by itself, once on top.
static void lendThunder(NpcStatus& unit) {
    const auto longer = float(SD::skillbuff_dic.at(BUFF::NPC_LEIGUANG).effectTime);
    game.fightCtrl->chinfo->buffManager->addBuff(BUFF::NPC_LEIGUANG, 0, longer, unit.thisNpc, {});
}

// ---- Cold river and brand of fire ----------------------------------------------------------------------------------

// One wave that runs the way the hero walks and marks all that it touches.
class MarkingWave : public INpcSkill {
protected:
    Object& send(int buff) {
        Object& wave = shootTo(game.fightCtrl->getPlayerMoveDir());
        hits(wave).buff = buff;
        hits(wave).buffFromFightNpc = unit().thisNpc;
        return wave;
    }
};

class npcSkill7002001 : public MarkingWave {
    Task DeploySkill() override {
        constexpr int kWider = 37, kGuarding = 97;     // fates, each the first of three
        constexpr float kGuarded = 4.9f;               // s
        Object& river = send(BUFF::NPC_BINGWU);
        river.setLocalScale(river.localScale() * (1 + float(fatesOf(unit().thisNpc, kWider)) / 100));
        const int defence = fatesOf(unit().thisNpc, kGuarding);
        hero().addAttr(AttrType::defense, defence);
        game.fightCtrl->addDelayAction(kGuarded, [defence] { hero().reduceAttr(AttrType::defense, defence); });
        co_return;
    }
};

class npcSkill7004001 : public MarkingWave {
    Task DeploySkill() override {
        send(BUFF::NPC_ZHUOHUN);
        game.fightCtrl->addDelayAction(4, addNewGanRan);       // s after the cast
        co_return;
    }

    // With enough enemies branded, the hero's hit points become those of the disciple, even if he had more, and more enemies near the
    // hero are branded.
    static void addNewGanRan() {
        constexpr int kAshes = 7104003;        // a mind art: enemies needed, percent more hit points, enemies branded anew
        const Shared<npcInfo> npc = companion();
        const int needed = valueOf(npc, kAshes, 0);
        if (needed < 1 || Helper::getAllMapEnemyHasSpecBuffCount(BUFF::NPC_ZHUOHUN) < needed || hero().isDefeated) return;
        hero().HP = std::min((1 + float(valueOf(npc, kAshes, 1)) / 100) * float(hitPointsByLevel(*npc)), float(hero().getMaxHp()));
        hero().freshHPSlider();
        int left = valueOf(npc, kAshes, 2) + hero().getAddAttr(AttrType::ATTR_174);
        for (const Ref<Object>& target : Helper::findTargetCircle(hero().object(), 7))
            if (BuffManager* buffs = target->get<BuffManager>(); buffs && !buffs->getBuffNum(BUFF::NPC_ZHUOHUN) && left-- > 0)
                buffs->addBuff(BUFF::NPC_ZHUOHUN, 0, 0, npc, {});
    }
};

// ---- Thorns --------------------------------------------------------------------------------------------------------

// One bush of the hedge: it stops what is shot at the hero and slows the enemies that touch it.
class bullet_npc_7003001 : public Component {
public:
    Ref<Object> go1, go2, go3;         // plain; grown tall; its barbs
    FIELDS(go1, go2, go3)

    void showButtle(const Shared<npcInfo>& caster) {
        constexpr int kTwistedRoots = 7103002, kSymbiosis = 7103003;   // mind arts
        const bool pulls = valueOf(caster, kTwistedRoots, 0) > 0;
        barbs = valueOf(caster, kSymbiosis, 0);
        go1->activate(!pulls);
        go2->activate(pulls);
        go3->activate(barbs > 0);
        if (pulls) repeat("Timer", 0.5f, 0.5f, [this] { pull(); });
    }

    void touched(const Touch& touch) override {
        Object& other = touch.object();
        const simpleButtleControll* shot = other.get<simpleButtleControll>();
        if (shot && shot->skillBulletLayer == "Enemy" && other.get<BulletMove>()) return FactroyManager::Despawn(other);
        const int stacks = barbs + game.fightCtrl->chinfo->getAddAttr(AttrType::ATTR_170);
        if (BuffManager* buffs = other.tag == "Enemy" && stacks > 0 ? other.get<BuffManager>() : nullptr)
            buffs->addBuff(BUFF::MONSTER_REDUCESPEED2, 0, 0, {}, {}, stacks);
    }

private:
    void pull() const {                // monsters that can move, to the bush
        const auto aside = [] { return float(Global::RDInt(-10, 10)) / 10; };
        for (const Ref<Object>& target : Helper::findTargetCircle(object(), 3.3f))
            if (const monsterStatus* monster = target->get<monsterStatus>(); monster && monster->monsterConfig && monster->monsterConfig->canmove == 1)
                moveTo(*target, object().position() + Vec2{aside(), aside()}, 1).ease(Ease::OutSine);
    }

    int barbs = 0;                     // stacks of slowness for a touch
};
static const Registered<bullet_npc_7003001> thorn("bullet_npc_7003001");

// A hedge across the hero's way, 4 units ahead.
class shentong_CuiLin : public INpcSkill {
    Task DeploySkill() override {
        constexpr int kOldRoots = 7103001, kHerbs = 220;       // a mind art; the first of three fates
        const Shared<npcInfo>& npc = unit().thisNpc;
        const int byRoots = valueOf(npc, kOldRoots, 0);
        const int bushes = valueOf(npc, 7003001, 0) + hero().getAddAttr(AttrType::ATTR_176) + byRoots + fatesOf(npc, kHerbs);
        const Vec2 ahead = game.fightCtrl->getPlayerMoveDir() * 4;
        object().setPosition(hero().object().position() + ahead);
        object().setRight(ahead);
        for (int i = 0; i < bushes; ++i) {
            Object& bush = make(0, byRoots > 0 ? "buttle_npc_7103002" : "buttle_npc_7003001");
            bush.setLocalPosition({0, float(i) - float(bushes - 1) / 2});
            bush.setAngle(0);
            bush.layer = On::Player;   // which enemies and their bullets touch
            bush.need<bullet_npc_7003001>().showButtle(npc);
        }
        hero().buffManager->addBuff(BUFF::NPC_SHUCONGRUNING, 0, 0, npc, {});
        co_return;
    }
    void hidden() override {
        if (hasHero()) hero().buffManager->removeBuff(BUFF::NPC_SHUCONGRUNING, 1);
    }
};

// ---- Sword formation -----------------------------------------------------------------------------------------------

Task npcSkill7005001::DeploySkill() {
    takeBack();
    reset();
    hero().buffManager->addBuff(BUFF::NPC_JIANZHENG, 0, 0, unit().thisNpc, {});
    step();                            // puts it about the hero at once
    co_return;
}

void npcSkill7005001::step() { object().setPosition(hero().object().position()); }

void npcSkill7005001::hidden() {
    if (!hasHero()) return reset();
    hero().buffManager->removeBuff(BUFF::NPC_JIANZHENG, 1);
    takeBack();
}

void npcSkill7005001::reset() {
    erWaiHateTimes = addBulletNum = addCricleHate = 0;
    hasAdd = false;
}

void npcSkill7005001::takeBack() {
    if (addBulletNum > 0) hero().reduceAttr(AttrType::ammonumber, addBulletNum);
    addBulletNum = addCricleHate = 0;
}

void npcSkill7005001::adderWaiHateTimes() {
    if (hasAdd) return;
    ++erWaiHateTimes;
    constexpr int kTenThousandSwords = 7105003;        // a mind art: ticks needed, bullets, percent on critical hits
    const auto value = [](int index) { return valueOf(companion(), kTenThousandSwords, index); };
    if (value(0) < 1 || erWaiHateTimes < value(0)) return;     // the count stays: after the 5 s the next tick lends again
    hasAdd = true;
    addBulletNum = value(1);
    addCricleHate = value(2);
    hero().addAttr(AttrType::ammonumber, addBulletNum);
    game.fightCtrl->addDelayAction(5, [] { takeBack(), hasAdd = false; });
}

static const NpcRoster roster{
    {.ids = {7001001}, .act = lendThunder, .held = WhileHeld::Stops},
    {.ids = {7002001}, .script = script<npcSkill7002001>, .held = WhileHeld::Stops},
    {.ids = {7003001}, .script = script<shentong_CuiLin>, .held = WhileHeld::Skips},
    {.ids = {7004001}, .script = script<npcSkill7004001>, .held = WhileHeld::Stops},
    {.ids = {7005001}, .script = script<npcSkill7005001>, .held = WhileHeld::Stops},
};
