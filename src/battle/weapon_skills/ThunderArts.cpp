#include "battle/companions/Fates.h"
#include "battle/skills/simpleAreButtleControll.h"
#include "battle/weapon_skills/DivineArt.h"
#include "config/StageType.h"
#include "core/pure/Global.h"

// Divine abilities of thunder.
class ThunderArt : public DivineArt {
protected:
    static float larger() { return byArt(41507); }     // factor of a bolt's size
    int bolts(int base) const { return base + moreBullets() + countOf(art(41501) + art(41504)); }  // only one of these arts can be worn
    static void grow(simpleAreButtleControll& zone, float scale) {     // to that scale
        zone.object().setLocalScale(scale);
        zone.radiusLen = scale * zone.baseRadiusLen;
    }
};

// 40501, thunder waves: the hits that the hero lands pay for them. Each bolt of a wave is a thunder dragon to the player, so the
// names of gifts call them dragons.
class ShenBin40501 : public ThunderArt {
protected:
    virtual int savedHits() const { return gift(Gift::DragonHits) + gift(Gift::PlainDragonHits); }     // by which a wave is cheaper
    virtual double healBase(const npcInfo& npc) const { return hitPointsByLevel(npc); }                // a disciple heals a share of this
    virtual void callback(Vec2) {      // a bolt that struck there has hit somebody
        if (gift(Gift::IceAndThunder)) gain(BUFF::JIANQI, 5);
    }
    virtual std::string_view getButtlePre() const {
        if (gift(Gift::RedDragons) || isLiFuPet(game)) return "bullet_40501_red";
        return gift(Gift::DragonsEightyfold) ? "bullet_40501_zi" : bulletName();
    }

private:
    static constexpr int kMostWaves = 5;               // at a time; those beyond are paid for and don't strike
    List<Ref<Object>> listHeiLongBo;   // casts of black dragons that last
    int waves = 0;                     // under way

    Task DeploySkill() override {
        waves = 0;
        for (;; co_await seconds(0.2f)) {
            const int cost = hitsForAWave();
            if (hero().hateNum < cost) continue;
            const Targets near = Helper::findTargetCircle(caster(), 9);
            if (near.empty()) continue;
            const int number = bolts(3);               // whatever the row's number
            if (gift(Gift::SwordQiForBolts)) hero().num8785times += number;
            hero().hateNum -= cost;
            thank(cost);
            if (gift(Gift::BlackDragons)) creatLeiLongBo();
            if (waves < kMostWaves) strike(chosen(near, number));
        }
    }

    int hitsForAWave() const {
        const bool guided = game.fightCtrl->curStage().type == StageType::Guided;
        const int cost = guided ? 5 : 100 - toInt(art(41506)) - toInt(art(41503));
        return cost < savedHits() ? 1 : cost - savedHits();    // 1 in place of less than 0, but 0 is free
    }

    // A disciple whose lightning is on the hero may give back what the wave cost, and then also heal him.
    void thank(int cost) {
        const buff* lightning = hero().buffManager->getBuff(BUFF::NPC_LEIGUANG);
        if (!lightning || !lightning->npc) return;
        const npcInfo& npc = *lightning->npc;
        if (!Global::byChance(toInt(getShenTongEffect(npc, 7101002, 0)))) return;
        hero().hateNum += cost;
        if (!Global::byChance(toInt(getShenTongEffect(npc, 7101003, 0)))) return;
        const double healed = getShenTongEffect(npc, 7101003, 1) / 100 * healBase(npc);
        hero().heal(float(healed));
        hero().freshHPSlider();
    }

    static List<Ref<Object>> chosen(const Targets& near, int number) {
        List<Ref<Object>> targets;
        eachAim(near, number, [&](Object* target) { targets.add(gift(Gift::DragonsOnOne) ? near[0].get() : target); });
        return targets;
    }

    Task creatLeiLongBo() {
        constexpr int kBlackDragons = 403023, kMost = 5;
        if (listHeiLongBo.count() >= kMost) co_return;
        IPlayerSkill* cast = castSkill(kBlackDragons, object().position());
        if (!cast) co_return;
        const Ref<Object> dragons = cast->object();
        listHeiLongBo.add(dragons);
        co_await seconds(float(SD::skillInfo_Dic.at(kBlackDragons).ContinueTime / 1000));  // whole seconds
        listHeiLongBo.remove(dragons);
        endCast(dragons);
    }
    void hidden() override {
        for (const Ref<Object>& dragons : std::exchange(listHeiLongBo, {})) endCast(dragons);
    }

    Task strike(List<Ref<Object>> targets) {
        ++waves;
        for (const Ref<Object>& target : targets) {
            if (target) createButtle(target->position());
            co_await seconds(0.2f);
        }
        --waves;
    }

    void createButtle(Vec2 at) {
        Object& bolt = place(at, getButtlePre());
        simpleButtleControll& hit = hits(bolt);
        hit.throughNumbber = 999999999;
        strengthen(hit, (1 + float(std::max(0, attr(AttrType::ATTR_759901))) / 100) * (attr(AttrType::ATTR_739903) > 0 ? 2.f : 1.f));
        freeze(hit);
        hit.callback = [this, &bolt] { callback(bolt.position()); };
        bolt.setLocalScale(larger() + float(hero().getBallisticRange()) / 100);
        giveBack(bolt, 1.2f);
    }
    static void freeze(simpleButtleControll& hit) {
        const bool five = shenBinCtrl::hasEquipShenBin(323) || gift(Gift::DragonsFreeze), seven = shenBinCtrl::hasEquipShenBin(342);
        if (!five && !seven && !shenBinCtrl::hasEquipShenBin(316)) return;
        hit.buff = BUFF::BINGSHUANG;
        if (five || seven) hit.addbuffLay = seven ? 7 : 5;
    }
};

// 4050140: thunder waves at other costs; one hit in five lets a stray bolt loose.
class ShenBin4050140 : public ShenBin40501 {
    int savedHits() const override { return gift(Gift::DragonHits); }
    double healBase(const npcInfo&) const override { return hero().getMaxHp(); }
    std::string_view getButtlePre() const override { return bulletName(); }

    void callback(Vec2 at) override {
        ShenBin40501::callback(at);
        if (!Global::byChance(20)) return;
        Object& stray = place(at, "bullet_40501_2_fs");
        stray.setAngle(float(Global::RDInt(0, 359)));
        stray.need<BulletMove>().speed = 10;
        giveBack(stray, 2);
    }
};

// 40502, a field of thunder that goes with its caster. Every two seconds it takes on how strong the hero is by then.
class ShenBin40502 : public ThunderArt {
    Task DeploySkill() override {
        const Ref<Object> field = shoot();
        simpleAreButtleControll& zone = field->need<simpleAreButtleControll>();
        for (;;) {
            grow(zone, larger() + float(hero().getBallisticRange()) / 100);
            co_await seconds(2);
            BulletSetting::setBullet(*field, row());
            // The points that shorten cooldowns are percent here.
            const float shorter = (100 - float(hero().getReduceCD())) / 100 * (100 - ShenTongCtrl::getShenTongCDReduceAtton(row().id)) / 100;
            zone.checktick = std::max(0.1f, 0.3f * shorter);
        }
    }
    void step() override { follow({0, 0.8f}); }
};

// 40503, a salvo on the places where the enemies stood at the cast.
class ShenBin40503 : public ThunderArt {
    List<Vec2> listShanDianTarget;     // these places

    Task DeploySkill() override {
        const int number = bolts(row().buttleNum);
        if (gift(Gift::SwordQiForBolts)) hero().num8785times += number;
        listShanDianTarget.clear();
        eachAim(Helper::findTargetCircle(caster(), 7), number, [this](Object* target) { if (target) listShanDianTarget.add(target->position()); });
        for (int i = 0; i < listShanDianTarget.count(); ++i) {
            Object& bolt = place(listShanDianTarget[i], gift(Gift::DragonsEightyfold) || isLiFuPet(game) ? "bullet_40503_red" : bulletName());
            strikeBetween(bolt, 0.48f);
            enlarge(bolt, larger());
            giveBack(bolt, 2);
            co_await seconds(0.15f);
        }
    }
};

// 40504, a fan of bolts. Where they stop thunder goes on until the cast ends.
class ShenBin40504 : public ThunderArt {
    List<Ref<Object>> listZhaoHuanWu;  // the thunder they left

    Task DeploySkill() override {
        object().setRight(aimFrom(caster(), 6));
        const int number = bolts(row().buttleNum);
        for (const float angle : fan(number, float(15 * number))) {
            BulletMoveCanStop& mover = shoot(angle, getButtlePre({}, "bullet_40504_1_alpha")).need<BulletMoveCanStop>();
            mover.speed = speed();
            mover.howTimeToStop = 0.25f;
            mover.callback = [this](Object& bolt) { onTriggerEnemy(bolt); };
        }
        co_return;
    }

    void onTriggerEnemy(Object& bolt) {                // it has stopped
        Object& blast = place(bolt.position(), "bullet_40504_2");
        grow(blast.need<simpleAreButtleControll>(), blast.localScale().x * larger());
        listZhaoHuanWu.add(blast);
        giveBack(bolt);
    }
    void hidden() override {
        for (const Ref<Object>& blast : listZhaoHuanWu)
            if (blast.sameUse()) giveBack(blast);
        listZhaoHuanWu.clear();
    }
};

static const Roster roster{
    {.ids = {40501}, .script = script<ShenBin40501>},
    {.ids = {40502}, .script = script<ShenBin40502>},
    {.ids = {40503}, .script = script<ShenBin40503>},
    {.ids = {40504}, .script = script<ShenBin40504>},
    {.ids = {4050140}, .script = script<ShenBin4050140>},
};

// ---- Twins -------------------------------------------------------------------------------------------------------

class ShenBin40502_NPC : public INpcSkill {            // its field stays where it was cast
    Task DeploySkill() override { shoot(); co_return; }
};

class ShenBin40503_NPC : public INpcSkill {            // it strikes its targets where they are by then
    Task DeploySkill() override {
        List<Ref<Object>> targets;
        DivineArt::eachAim(foesWithin(7), count(), [&](Object* target) { if (target) targets.add(target); });
        for (const Ref<Object>& target : targets) {
            if (!hasUnit()) co_return;
            if (target) giveBack(withTraits(place(target->position())), 0.6f);
            co_await seconds(0.15f);
        }
    }
};

class ShenBin40504_NPC : public INpcSkill {
    Task DeploySkill() override {
        object().setRight(isPet() ? DivineArt::aimFrom(hero().object(), 6, owner().position()) : hero().object().position() - owner().position());
        for (const float angle : fan(count(), float(15 * count()))) {
            BulletMoveCanStop& mover = shoot(angle).need<BulletMoveCanStop>();
            mover.speed = float(row().buttleSpeed) / 100;
            mover.howTimeToStop = 0.25f;
            mover.callback = [this](Object& bolt) { onMoveEnd(bolt); };
        }
        co_return;
    }

    void onMoveEnd(Object& bolt) {
        if (hasUnit()) withTraits(make(-object().angle(), "bullet_40504_2")).setPosition(bolt.position());  // upright
        giveBack(bolt);
    }
};

static const NpcRoster twins{
    {.ids = {10501}, .script = script<ShenBin40502_NPC>},
    {.ids = {10502}, .script = script<ShenBin40503_NPC>},
    {.ids = {10503}, .script = script<ShenBin40504_NPC>},
};
