#include "battle/flow/FightCtrl.h"
#include "battle/hero/charStatus.h"
#include "battle/hero_skills/TreasureSkill.h"
#include "battle/monsters/monsterStatus.h"
#include "battle/skills/BulletMove.h"
#include "battle/skills/Roster.h"
#include "core/pure/Global.h"

// Skill 7701 of hero 6: two swords at the nearest enemies. They stay in the ground until his dash calls them back.
class skill7701 : public TreasureSkill {
public:
    static void messages(auto&& on) { on("FlyBack", &skill7701::FlyBack); }

private:
    struct Look { const char *impact, *planted, *flash; };
    static constexpr Look kLooks[] = {{"bullet_40909_3", "bullet_40909_3b", "bullet_40909_3c"},
                                      {"bullet_40909_4", "bullet_40909_4b", "bullet_40909_4c"},
                                      {"bullet_40909_5", "bullet_40909_5b", "bullet_40909_5c"}};
    static constexpr int maxButtleNum = 2;
    int randNum = 0;                   // look of the last impact: what is planted or flashes takes it, too
    List<Ref<Object>> targets, planted;

    Task DeploySkill() override {
        planted.clear();
        chooseTargets();
        co_await seconds(0.1f);
        for (int sent = 0; sent < maxButtleNum; ++sent) {
            launch(wayOf(sent));
            co_await interval();
        }
    }

    // Nearest to where the swords start. The search has them by their distance from the hero, up to half a second old.
    void chooseTargets() {
        const Targets near = enemiesWithin(10);
        targets.assign(near.begin(), near.end());
        const auto apart = [this](const Ref<Object>& one) { return (one->position() - object().position()).squared(); };
        std::ranges::sort(targets, {}, apart);
        targets.resize(size_t(std::min(targets.count(), maxButtleNum)));
    }
    Vec2 wayOf(int sword) const {      // to its own target or, when that has fallen, to a later one; else where the hero walks
        for (int i = sword; i < targets.count(); ++i) {
            if (!targets[i].sameUse() || !targets[i]->active()) continue;
            const monsterStatus* monster = targets[i]->get<monsterStatus>();
            if (!monster || monster->HP > 0) return targets[i]->position() - object().position();
        }
        return game.fightCtrl->getPlayerMoveDir();
    }

    float speed() const { return float(row().buttleSpeed) / 100; }
    void flyFor(Object& sword, float seconds, std::function<void(Object&)> then) const {
        BulletMoveCanStop& move = sword.need<BulletMoveCanStop>();
        move.speed = speed();
        move.howTimeToStop = seconds;
        move.callback = std::move(then);
    }
    void launch(Vec2 way) {
        flyFor(shootTo(way), 0.5f + Global::RDFloat(-0.1f, 0.1f), [this](Object& sword) { onStoped(sword); });
    }

    Task onStoped(Ref<Object> sword) {
        const Vec2 at = sword->position();
        giveBack(sword);
        randNum = Global::RDInt(0, 2);
        giveBack(mark(at, kLooks[randNum].impact), 0.4f);
        co_await seconds(0.4f);
        planted.add(mark(at, kLooks[randNum].planted));
    }

    void FlyBack() {
        for (const Ref<Object>& standing : planted) {
            const Vec2 at = standing->position(), way = hero().object().position() - at;
            giveBack(standing);
            giveBack(mark(at, kLooks[randNum].flash), 0.3f);
            Object& sword = mark(at, "bullet_40909_b");    // this one hurts: its template arms it
            sword.setRight(way);
            flyFor(sword, way.length() / speed(), [](Object& home) { giveBack(home); });
        }
        planted.clear();
    }
};

static const Roster roster{{.ids = {7701}, .script = script<skill7701>}};
