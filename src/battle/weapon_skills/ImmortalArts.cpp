// The five highest divine abilities, one of each sect. Most of them have no bullets that hit: the script searches for enemies in reach and
// strikes them itself.
#include "battle/hero/ZhuangBeiBuffInfo.h"
#include "battle/monsters/monsterStatus.h"
#include "battle/weapon_skills/DivineArt.h"
#include "core/effects/Effect.h"
#include "engine/draw/Drawable.h"
#include "engine/draw/Figure.h"

namespace {

void withUnit(Object& enemy, auto&& visit) {
    if (monsterStatus* monster = enemy.get<monsterStatus>()) visit(*monster);
    else if (NpcStatus* npc = enemy.get<NpcStatus>()) visit(*npc);
}

// By the hero's own chance, not by that of divine abilities, and drawn from 0 on, not from 1.
bool isCritical() { return fightHero()->getCritical() >= Global::RDInt(0, 100); }

// `value` only shows on the life bars of elites and bosses: the damage goes by the row.
void strike(Object& with, Object& enemy, const skillConfig& row, int64_t value = 1, skillAtton element = {}) {
    withUnit(enemy, [&](auto& unit) {
        if (unit.HP <= 0) return;
        Effect::hitUnit(with, unit);
        HeroHit{.hate = value, .skill = &row, .element = element}.deal(unit, isCritical());
    });
}

// Everyone who touches the thing's circle now.
void eachTouching(const Object& thing, float radius, auto&& visit) {
    eachWithin(thing.position(), radius, On::Monster, [&](Object& enemy) { if (enemy.tag == "Enemy") visit(enemy); });
}

// 4010141: an orb ahead of the hero fills while enemies touch it, then strikes them all eight times.
class Skill_4010141 : public DivineArt {
public:
    float offset = 3.5f;               // units ahead of the hero
    float radius = 2.4f;               // units in which it touches
    float fillInterval = 0.5f;         // s from one look for enemies to the next
    int maxValue = 3;                  // looks that found some fill it
    FIELDS(offset, radius, fillInterval, maxValue)

private:
    Ref<Object> bulletGo;
    bool isCast = false;               // it is full, and stands

    Task DeploySkill() override {
        bulletGo = hang(bulletName(), object());
        bulletGo->setPosition(hero().object().position() + Vec2{offset, 0});
        gauge().fill = 0;
        for (;;) {
            isCast = false;
            for (int progress = 0; progress < maxValue;) {
                co_await seconds(fillInterval);
                if (isTouched()) fillTo(float(++progress) / float(maxValue), fillInterval / 2);
            }
            co_await seconds(fillInterval / 2);
            isCast = true;
            giveBack(hang(std::string(bulletName()) + "_1", *bulletGo), 2);
            for (const float pause : {0.1f, 0.1f, 0.1f, 0.1f, 0.1f, 0.1f, 0.4f, 1.f}) {
                eachTouching(*bulletGo, radius, [this](Object& enemy) { strike(*bulletGo, enemy, row()); });
                co_await seconds(pause);
            }
            fillTo(0, 0.5f);
        }
    }

    Sprite& gauge() const { return *bulletGo->getBelow<Sprite>(); }
    void fillTo(float share, float time) const {
        numberTo(*bulletGo, "_FillAmount", [&shown = gauge()] { return shown.fill; }, share, time, [&shown = gauge()](float now) { shown.fill = now; });
    }
    bool isTouched() const {
        bool touched = false;
        eachTouching(*bulletGo, radius, [&](Object&) { touched = true; });
        return touched;
    }
    void step() override {
        if (bulletGo.sameUse() && !isCast) bulletGo->setPosition(hero().object().position() + walking() * offset);
    }
};
const Registered<Skill_4010141> orbEntry("Skill_4010141");

// 4020141: a poison bolt. Its hits heal the hero, and his healing makes the next one stronger.
class Skill_4020141 : public DivineArt {
    Task DeploySkill() override {
        simpleButtleControll& hit = hits(shootTo(aimFrom(object(), 6)));
        hit.setSkAtton(XI::BUFF, 0.2f * float(hero().buffs(BUFF::ZHILIAO)));
        lay(hit, BUFF::ZHONGDU, row().getCastEffect());
        hit.callback = [this, &hit] { gain(BUFF::ZHILIAO, 5), show("bullet_4020141_2", hit.object().position(), 1); };
        co_return;
    }
};

// 4030141: up to three blades circle the hero and strike once a second. They shatter what is frozen.
class Skill_4030141 : public DivineArt {
public:
    float radius = 3.2f;               // units from the hero to a blade
    float reach = 1.9f;                // units about a blade in which it strikes
    FIELDS(radius, reach)

private:
    Task DeploySkill() override {
        for (int maxButtleNum = -1;; co_await seconds(1)) {
            object().eachChild([this](Object& blade) { eachTouching(blade, reach, [&](Object& enemy) { cut(blade, enemy); }); });
            if (const int number = row().buttleNum + attr(AttrType::ammonumber); std::exchange(maxButtleNum, number) != number) {
                Helper::RemoveAllChildrenPool(object());
                for (const float angle : ring(std::min(number, 3))) hang(bulletName(), object(), angle).moveAlong(radius);
            }
        }
    }

    void cut(Object& blade, Object& enemy) const {
        withUnit(enemy, [&](auto& unit) {
            if (!unit.isBinDong) return strike(blade, enemy, row());
            unit.setunBinDong();
            strike(blade, enemy, row(), 1, {XI::BUFF, 25});
            show("bullet_4030141_2", blade.position(), 1);
        });
    }
    void step() override { follow(), spin(object(), -speed()); }       // its row's speed counts as degrees
};
const Registered<Skill_4030141> bladesEntry("Skill_4030141");

// The fighter of 4040141: it trails the hero, strikes once along the line towards him, and leaves.
class bullet_4040141 : public Component {
public:
    Ref<Object> fx_parent;             // carries the hit areas, and points at the hero
    List<Ref<Object>> fx_root;         // the hit areas
    Vec2 area{3, 2.6f};                // the size of each, units
    float followTime = 1.5f;           // s before it strikes
    FIELDS(fx_parent, fx_root, area, followTime)

    Task Init(const skillConfig* row, float radius) {  // radius: units that it keeps from the hero
        keptAt = radius;
        Figure& figure = object().need<Figure>();
        figure.play("stand");
        co_await seconds(followTime);
        keptAt = 0;
        figure.play("attack", 1);
        showAtAreas("bullet_4040141_1", 1);
        co_await seconds(0.2f);
        showAtAreas("bullet_4040141_2", 2);
        co_await seconds(0.15f);
        for (const Ref<Object>& one : fx_root)         // each area strikes for itself: who stands in two is struck twice
            for (Collider* collider : List<Collider*>(Contacts::inBox(one->position(), area, fx_parent->angle(), Layers::of({On::Monster}))))
                strike(*one, collider->object(), *row);
        co_await seconds(0.4f);
        figure.play("die", 1);
        FactroyManager::Despawn(object(), 1);
    }

    void step() override {
        const charStatus* hero = fightHero();
        if (!hero) return;
        const Vec2 way = hero->object().position() - object().position();
        if (keptAt > 0 && way.length() > keptAt) object().setPosition(object().position() + way.unit() * (2 * Time::delta()));
        fx_parent->setRight(way);
        object().need<Figure>().flipX = way.x < 0;
    }

private:
    void showAtAreas(std::string_view name, float time) {
        for (const Ref<Object>& one : fx_root) FactroyManager::Despawn(DivineArt::hang(name, *one), time);
    }
    float keptAt = 0;                  // it follows when the hero is farther away than so many units; 0: it stands
};
const Registered<bullet_4040141> fighterEntry("bullet_4040141");

class Skill_4040141 : public DivineArt {
    static constexpr float radius = 2.5f;              // units behind the hero

    Task DeploySkill() override {
        show(bulletName(), hero().object().position() - walking() * radius).need<bullet_4040141>().Init(&row(), radius);
        co_return;
    }
};

// 4050141: a bolt that lands on the first enemy and becomes a field, which hits and repels. At the end that enemy takes a fifth
// of all the damage that monsters took inside.
class Skill_4050141 : public DivineArt {
    static constexpr float kFlying = 0.5f, kLanded = 3;                // its radius, units
    Ref<Object> bulletGo, target;      // the bolt or field, and the first enemy that it touched
    List<Ref<monsterStatus>> listened; // those inside now
    double damageValue = 0;            // taken inside so far

    Task DeploySkill() override {
        damageValue = 0;
        target = nullptr;
        bulletGo = hang(bulletName(), object());
        bulletGo->setRight(aimFrom(object(), 6));
        showLanded(false);
        while (!target) {
            co_await seconds(Time::kStep);
            bulletGo->moveAlong(speed() * Time::kStep);
            eachTouching(*bulletGo, kFlying, [this](Object& enemy) { if (!target) target = enemy; });
        }
        bulletGo->setAngle(0);
        showLanded(true);
        for (;;) {
            co_await interval();
            eachTouching(*bulletGo, kLanded, [this](Object& enemy) { pulse(enemy); });
        }
    }

    void showLanded(bool landed) const { bulletGo->find("bullet_1")->activate(!landed), bulletGo->find("bullet_2")->activate(landed); }

    void pulse(Object& enemy) const {
        strike(*bulletGo, enemy, row(), row().hate);
        monsterStatus* monster = enemy.get<monsterStatus>();
        if (!monster || monster->isBoss() || monster->HP <= 0) return;
        const Vec2 way = enemy.position() - bulletGo->position();
        monster->PullForceTween(way.unit() * (float(row().addRepel) * std::min(1.f, way.length() / (kLanded / 2))), {}, float(row().buttleInterval) / 1000);
    }

    // The field counts the damage of all that stand in it now.
    void step() override {
        if (!target) return;
        stopListening();
        eachTouching(*bulletGo, kLanded, [this](Object& enemy) {
            monsterStatus* monster = enemy.get<monsterStatus>();
            if (!monster) return;
            monster->OnDamageEvent.listen(*this, "field", [this](double taken) { damageValue += taken; });
            listened.add(monster);
        });
    }
    void stopListening() {
        for (const Ref<monsterStatus>& monster : listened)
            if (monster) monster->OnDamageEvent.drop(*this, "field");
        listened.clear();
    }

    void endSkill() override {
        stopListening();
        monsterStatus* monster = target.sameUse() ? target->get<monsterStatus>() : nullptr;
        if (!monster || monster->HP <= 0) return;      // only a monster takes the last blow, no hostile NPC
        ZhuangBeiBuffInfo::addSkillHateRecode(row().id, damageValue * 0.2);
        show("bullet_4050141_3", bulletGo->position(), 1);
        monster->OnDamage(std::trunc(damageValue * 0.2), isCritical());    // without a row, it only changes the number's look
    }
    void hidden() override { stopListening(), target = nullptr; }
};

const Roster roster{
    {.ids = {4010141}, .script = script<Skill_4010141>}, {.ids = {4020141}, .script = script<Skill_4020141>},
    {.ids = {4030141}, .script = script<Skill_4030141>}, {.ids = {4040141}, .script = script<Skill_4040141>},
    {.ids = {4050141}, .script = script<Skill_4050141>},
};

}  // namespace
