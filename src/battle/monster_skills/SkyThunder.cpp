#include "battle/flow/FightCtrl.h"
#include "battle/flow/TileScene.h"
#include "battle/monster_skills/MonsterSkill.h"
#include "battle/monster_skills/guardCheck.h"
#include "battle/monsters/monsterStatus.h"
#include "core/pure/Global.h"
#include "core/pure/Picks.h"
#include "engine/object/Time.h"

// A bolt: it strikes after a while, and hurts once whoever is in its box within two seconds. Late ones hurt more.
class bullet_tianlei : public Component {
public:
    Ref<Collider> box2d;
    Ref<Object> warning, strike;
    FIELDS(box2d, warning, strike)

    Task Init(const monsterSkill* skconfig, Ref<Object> cast) {
        constexpr int kGrowth = 1600, kEvery = 30;     // more damage with every 30 s of the battle
        const int64_t hate = skconfig->hate + int64_t(kGrowth) * toInt(game.fightCtrl->flyTimes / kEvery);
        warning->activate(true);
        strike->activate(false);
        co_await seconds(float(skconfig->buttleSpeed) / 1000);  // no speed here: ms until it strikes

        warning->activate(false);
        strike->activate(true);
        MonsterSkill::giveBack(object(), 2);
        while (!box2d->bounds().contains(game.fightCtrl->player->position())) co_await seconds(Time::kStep);
        hurtHero(hate, cast);          // not from the monster: nothing strikes back at it
    }
};

// Thunder falls about the hero as long as the cast lasts; a guard zone shelters him. The monster stands meanwhile, but isn't held:
// its other skills go on, and one that holds it lets it walk again as it ends.
class monsterSkillTianLei : public MonsterSkill {
    Task DeploySkill() override {
        unit().bLimitMove = true;
        const float period = float(row().buttleInterval) / 1000;
        repeat("bolt", period, period, [this] { dropBolt(); });
        co_return;
    }
    void ended() override {
        unit().bLimitMove = unit().beenSkillControll;  // another skill may hold it by now
    }

    void dropBolt() {                                  // it hangs on the cast's object, and goes with it
        const std::optional<Vec2> at = game.isFightStop ? std::nullopt : place();
        if (at) attach(*makeLoose(row().buttlePre, *at), object(), *at - object().position()).need<bullet_tianlei>().Init(&row(), object());
    }

    std::optional<Vec2> place() const {                // none: no bolt this time
        constexpr int kLeading = 10602;                // the skill that aims ahead of the hero
        const std::optional<Rect> zone = shelter();
        if (row().id == kLeading) return zone ? std::nullopt : std::optional(heroPlace() + heroWay() * 6);
        if (zone) return Helper::RandomCircle(heroPlace(), zone->width / 2 + 5, zone->width / 2);  // about the zone, if he is in its middle
        return Global::RDFloat(0, 1) >= 0.7f ? heroPlace() : Helper::RandomCircle(heroPlace(), 15, 5);
    }

    static std::optional<Rect> shelter() {             // the guard zone in which the hero stands
        for (const Ref<Object>& thing : game.fightCtrl->curtilescent->listResource)
            if (const guardCheck* zone = thing->get<guardCheck>())
                if (const auto [inside, bounds] = zone->isHeroIn(); inside) return bounds;
        return {};
    }
};

static const Registered<bullet_tianlei> entry("bullet_tianlei");
static const MonsterRoster roster{{.ids = {10601, 10602, 10603}, .script = script<monsterSkillTianLei>}};
