#include "battle/hero/Growth.h"
#include "battle/hero/MingZuo.h"
#include "battle/hero/ShenTongCtrl.h"
#include "battle/hero_skills/TalismanSkill.h"
#include "battle/skills/BulletSetting.h"
#include "core/pure/Global.h"
#include "state/Player.h"

using ShenTongCtrl::hasEquipXinfa;
static float art(int id) {             // value of a mind art; 0 when it isn't worn
    return ShenTongCtrl::getEquipXinFaAtton(id);
}
static const skillbuff& buffRow(int buff) { return SD::skillbuff_dic.at(buff); }
static bool rolls(int percent) { return percent > 0 && Global::byChance(percent); }

// Talisman skills that mind arts and divine weapons strengthen. Most strike the enemies near, one after another.
// On purpose an art of another element may count, or an attribute twice.
// The damage comes from the row and the runes. Few rules look at the `hate` that is set here: see Hit::brought.
class TalismanWeapon : public TalismanSkill {
protected:
    int countWith(float more) const {  // strikes, with `more` from mind arts; a fraction is the chance of one more
        return row().buttleNum + ShenTongCtrl::getShenBinAttonBulletNum(row()) + hero().getBallisticNum() +
               countOf(more + runes().getAttr(AttrType::ammonumber));
    }
    // Each enemy once, then any of them. With nobody near only a weapon that fires `blind` strikes.
    Task strikeInTurn(int strikes, float pause, bool blind = false) {
        const Targets near = Helper::findTargetCircle(hero().object(), 9);
        if (near.empty() && !blind) co_return;
        List<Ref<Object>> queue;
        for (int i = 0; i < strikes; ++i) queue.add(near.empty() ? Ref<Object>() : near[i < near.count() ? i : Global::RDInt(0, near.count() - 1)]);
        for (const Ref<Object>& target : queue) {
            if (target.sameUse() || blind) createButtle(target.sameUse() ? target.get() : nullptr);
            co_await seconds(pause);
        }
    }
    virtual void createButtle(Object*) {}                  // one strike; null: at nobody

    // A strike that stands on its target for `life` seconds, not set up yet.
    Object& placed(const Object& target, float life, std::string_view name = {}) {
        Object& strike = make(0, name);
        strike.setPosition(target.position());
        giveBack(strike, life);
        return strike;
    }
    // A shot at its target, or anywhere. The mind art `sizeArt` makes it larger.
    Object& aimed(const Object* target, int sizeArt, std::string_view name = {}) {
        Object& shot = arm(make(target ? (target->position() - object().position()).degrees() : Global::anyAngle(), name));
        shot.need<BulletMove>().speed = 30 * (1 + runes().getAttr(AttrType::ammospeed) / 100);
        shot.setLocalScale(shot.localScale() * (1 + art(sizeArt) / 100));
        giveBack(shot, 3);
        return shot;
    }
    void widen(Object& strike) const {
        // The rune's range, too, counts only with that art.
        if (hasEquipXinfa(41507)) strike.setLocalScale(strike.localScale() * (1 + (art(41507) + runes().getAttr(AttrType::ammorange)) / 100));
    }
    void hitAll(simpleButtleControll& hit) const {         // everyone it touches
        hit.throughNumbber = 99999;
        hit.critical = ShenTongCtrl::getShenTongCritical(&row());
        hit.hate = toLong(float(game.fightCtrl->attonHateByFightLv(hit.hate)) * (1 + runes().getAttr(AttrType::attack) / 100));
    }
};

// Swords that hang over the enemies and fall.
class ShenBin42101 : public TalismanWeapon {
    Task DeploySkill() override { strikeInTurn(countWith(art(41108)), 0.2f); co_return; }
    void createButtle(Object* target) override {
        Object& sword = arm(placed(*target, 3));
        simpleButtleControll& hit = hits(sword);
        hit.hate = 1;
        const int ownChance = hero().getAddAttr(72101);        // percent; without one that of all sword arts counts
        if (rolls(ownChance >= 1 ? ownChance : hero().getAddAttr(72103))) hit.buff1 = BUFF::LIUXUE;
        ShenTongCtrl::setBullet(hero(), row(), sword, &hit, nullptr);
        widen(sword);
        fall(sword.need<Collider>());
    }
    Task fall(Ref<Collider> box) {
        box->enable(false);
        co_await seconds(0.8f);
        if (box.sameUse()) box->enable(true);
    }
};

// A volley of frost swords.
class ShenBin42201 : public TalismanWeapon {
    Task DeploySkill() override { strikeInTurn(countWith(art(41212)), 0.03f, true); co_return; }
    void createButtle(Object* target) override {
        simpleButtleControll& hit = hits(aimed(target, 41209, game.skillBulletAlpha == 1 ? "bullet_42201_alpha" : ""));
        // Other talismans need a gift for it (fufaCtrl::setBullet).
        if ((hasEquipXinfa(41204) && Global::byChance(70)) || hasEquipXinfa(41208)) hit.buff = BUFF::BINGSHUANG;
        hit.hate = 1;
    }
};

// Springs under the enemies.
class ShenBin42202 : public TalismanWeapon {
    Task DeploySkill() override { strikeInTurn(countWith(art(41212) + float(hero().getAddAttr(AttrType::ammonumber))), 0.1f); co_return; }
    void createButtle(Object* target) override {
        Object& spring = placed(*target, 1.2f, isLiFuPet(game) ? "bullet_42202_red" : game.skillBulletAlpha == 1 ? "bullet_42202_alpha" : "");
        BulletSetting::setBullet(spring, row());       // not arm(): its size goes by the hero, not by the runes
        simpleButtleControll& hit = hits(spring);
        hitAll(hit);
        hit.critical += toInt(runes().getAttr(AttrType::critical));
        hit.buff = BUFF::XIE;
    }
};

// A volley of burning spears.
class ShenBin42301 : public TalismanWeapon {
    Task DeploySkill() override { strikeInTurn(countWith(art(41212)), 0.03f, true); co_return; }
    void createButtle(Object* target) override {
        hits(aimed(target, 41309)).buff = BUFF::ZHUOSHAO;
    }
};

// Seeds that turn into poison mist at the first enemy they touch.
class ShenBin42401 : public TalismanWeapon {
public:
    static void messages(auto&& on) { on("onTriggerEnemy", &ShenBin42401::onTriggerEnemy); }

private:
    Task DeploySkill() override {
        // Besides what countWith counts, each whole three of the hero's added bullets are one more seed.
        for (int left = countWith(hero().getAddAttr(AttrType::ammonumber) / 3); left > 0; --left) arm(make(Global::anyAngle()));
        co_return;
    }
    void onTriggerEnemy(const Ref<Object>& seed) {
        Object* mist = FactroyManager::CreactSkillBullet("buff_zhangqi_41402", seed->position(), 0, true);
        giveBack(seed);
        if (!mist) return;
        simpleButtleControll& hit = hits(*mist);
        hit.skillCfg = &row();
        hit.hate = game.fightCtrl->attonHateByFightLv(toLong(buffRow(BUFF::ZHANGQI).getHate()));
        hit.buff = BUFF::ZHONGDU;
        hit.addbuffLay = countOf(art(hasEquipXinfa(41402) ? 41402 : 41405)) + rolls(hero().getAddAttr(72401));    // one more by chance
        giveBack(*mist, float(buffRow(BUFF::ZHANGQI).effectTime));
    }
};

// Bolts from the sky.
class ShenBin42501 : public TalismanWeapon {
    Task DeploySkill() override {
        const int bolts = countWith(art(41501) + art(41504));
        if (gift(Gift::SwordQiForBolts)) hero().num8785times += bolts;
        strikeInTurn(bolts, 0.2f);
        co_return;
    }
    void createButtle(Object* target) override {
        Object& bolt = arm(placed(*target, 1.2f));
        hitAll(hits(bolt));
        widen(bolt);
    }
};

// A fan of shards, when a frost sword hits a frozen enemy. No talisman casts it.
class ShenBin42901 : public IPlayerSkill {
    Task DeploySkill() override {
        Helper::clearSkillButtle(object());            // its object goes back to the pool with its shards
        const int shards = row().buttleNum + hero().getAddAttr(AttrType::ammonumber) + ShenTongCtrl::getShenBinAttonBulletNum(row());
        for (const float angle : fan(shards, float(8 * shards))) {
            simpleButtleControll& hit = hits(shoot(angle));
            if (gift(Gift::ShardsFreeze)) hit.buff = BUFF::BINGDONG;
            // More damage of any element: the sharper, the higher the battle level.
            hit.setSkAtton(XI::BUFF, 100 * float(game.fightCtrl->attonHateByFightLv(1) - 1));
        }
        co_return;
    }
};

static const Roster roster{
    {.ids = {42101}, .script = script<ShenBin42101>},
    {.ids = {42201}, .script = script<ShenBin42201>},
    {.ids = {42202}, .script = script<ShenBin42202>},
    {.ids = {42301}, .script = script<ShenBin42301>},
    {.ids = {42401}, .script = script<ShenBin42401>},
    {.ids = {42501, 42502, 42503}, .script = script<ShenBin42501>},
    {.ids = {42901}, .script = script<ShenBin42901>},
};
