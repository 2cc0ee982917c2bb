#include "battle/flow/FightCtrl.h"
#include "battle/skills/IPlayerSkill.h"
#include "battle/skills/Roster.h"
#include "battle/skills/simpleButtleControll.h"
#include "battle/skills/simpleSkillSystem.h"
#include "core/FactroyManager.h"
#include "engine/data/FieldList.h"

// Skills 3 and 301, chain swords: from beside the hero they dart off one after another, at the nearest enemy or where he
// walks.
class skill40911 : public IPlayerSkill {
public:
    FIELDS(initPos)

private:
    enum Perk { BothWays = 22064, OneGreatSword = 22065 };  // of skill 301; 3 has none
    static constexpr float kAiming = 0.05f;        // s; the swords leave within as long again

    List<Vec2> initPos{{0, 1}};        // places beside the hero, taken in turn
    int perk = 0;

    Task DeploySkill() override {
        perk = level2();
        const Ref<Object> target = nearest(9);
        co_await seconds(kAiming);

        const int swords = perk == OneGreatSword ? 1 : count();
        const Vec2 walk = game.fightCtrl->getPlayerMoveDir2D();
        // Without a target the places move over to the hero's other side as he turns from upwards to downwards.
        const float over = target ? 0 : std::abs(walk.turned(-90).degrees()) / 180;
        const auto placeOf = [&](int sword) {
            const Vec2 place = initPos[sword % initPos.count()];
            return Vec2{place.x * (1 - 2 * over), place.y};
        };
        const Vec2 towards = target ? target->position() - object().toWorld(placeOf(0)) : walk;
        for (int i = 0; i < swords; ++i) {
            send(placeOf(i), perk == BothWays && i % 2 == 1 ? -towards : towards);
            co_await seconds(kAiming / float(swords));
        }
    }

    void send(Vec2 place, Vec2 towards) {
        Object& sword = shootTo(towards, perk == BothWays        ? "fabao_lianzhujian_hc2_2_1"
                                         : perk == OneGreatSword ? "fabao_lianzhujian_hc2_2_2_1"
                                                                 : "");
        sword.setLocalPosition(place);
        if (perk == OneGreatSword) strengthen(sword);
        // Only seen: it is on no side.
        if (Object* flash = FactroyManager::CreactSkillBullet("bullet_lianzhujian_1212_1", sword.position() - sword.right() * 1.2f,
                                                              sword.angle(), false))
            giveBack(flash, 1);
    }

    // The one great sword has the force of all, bounces, and bursts when it is spent.
    void strengthen(Object& sword) {
        simpleButtleControll& hit = hits(sword);
        hit.throughNumbber = 3;
        hit.setIsReflex();
        hit.setIsWindowReflex(true);
        hit.setSkAtton(XI::QI, float(count() * 240));
        hit.throughEndAC = [&sword] {                  // for 0.6 s, with 200% of qi damage on top
            simpleSkillSystem::baoZha("fabao_lianzhujian_hc2_2_2_2", sword.position(), 301, 0.6f, 200, BUFF::NONE, 1);
        };
    }
};

static const Registered<skill40911> entry("skill40911");  // for its template, which sets the places
static const Roster roster{{.ids = {3, 301}, .script = script<skill40911>}};
