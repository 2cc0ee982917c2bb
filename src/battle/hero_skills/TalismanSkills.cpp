#include "battle/hero_skills/TalismanSkill.h"
#include "battle/hero_skills/TreasureSkill.h"
#include "core/pure/Global.h"

// A stream of shots in one direction.
class fufaskill1 : public TalismanSkill {
    Task DeploySkill() override {
        const Targets near = enemiesWithin(6);
        const Vec2 sendDir = near.empty() ? game.fightCtrl->getPlayerMoveDir() : near[0]->position() - object().position();
        for (int left = bullets(); left > 0; --left) {
            co_await interval();
            Object& shot = arm(make(sendDir.degrees()));
            shot.setPosition(caster().position() + Global::aside());
        }
    }
};

// A ring that circles the hero.
class fufaskill2 : public TalismanSkill {
    Task DeploySkill() override {
        makeRing(4);
        for (;;) {
            co_await seconds(Time::kStep);
            follow({0, 1});
            spin(toInt(runes().getAttr(AttrType::ammospeed)));
        }
    }
};

// Shots that bounce off enemies and the edges of the view.
class fufaskill3 : public TalismanSkill {
    Task DeploySkill() override {
        for (const float angle : aims()) {
            simpleButtleControll& shot = hits(arm(make(angle)));
            shot.setIsReflex();
            shot.setIsWindowReflex(true);
        }
        co_return;
    }
};

// A ring that circles for two seconds and then bursts outwards. Its shots still go along with the hero as they fly.
class fufaskill4 : public TalismanSkill {
    Task DeploySkill() override {
        const int burstStep = int(std::lround(2 / Time::kStep));
        makeRing(2.8f);
        for (int steps = 1;; ++steps) {
            co_await seconds(Time::kStep);
            follow({0, 1});
            if (steps < burstStep) spin(0);            // the runes' speed is for the burst
            if (steps == burstStep) burst();
        }
    }
    void burst() {
        object().eachBelow<BulletMoveJiaSuDu>([&](BulletMoveJiaSuDu& mover) {
            mover.object().setRight(mover.object().position() - caster().position());
            mover.setSpeed(speed());
        }, false);
    }
};

// A swarm that closes in on a seal and vanishes there.
class fufaskill5 : public TalismanSkill {
    Task DeploySkill() override {
        const Vec2 centre = object().position();
        if (Object* seal = FactroyManager::CreactSkillBullet("bullet_601305", centre, 0, true)) giveBack(*seal, 3);
        co_await seconds(1);
        for (int left = bullets(); left > 0; --left) {
            Object& shot = arm(make(Global::anyAngle(), "bullet_601305_2"));
            shot.moveAlong(float(Global::RDInt(5, 12)));
            shot.setRight(centre - shot.position());
        }
        for (;;) {
            co_await seconds(Time::kStep);
            object().eachChild([&](Object& shot) {
                if (shot.active() && (shot.position() - centre).length() <= 0.5f) giveBack(shot);
            });
        }
    }
};

// Charms that go off at the first enemy they touch. Only the explosion hurts.
class fufaskill6 : public TalismanSkill {
public:
    static void messages(auto&& on) { on("onTriggerEnemy", &fufaskill6::onTriggerEnemy); }

private:
    Task DeploySkill() override {
        for (const float angle : aims()) make(angle, "bullet_601306").need<BulletMove>().speed = speed();
        co_return;
    }
    void onTriggerEnemy(const Ref<Object>& charm) {
        const Vec2 at = charm->position();
        giveBack(charm);
        arm(make(0, game.skillBulletAlpha == 1 ? "bullet_601306_2_alpha" : "bullet_601306_2")).setPosition(at);
    }
};

// A field that hurts after 0.6 s.
class fufaskill7 : public TalismanSkill {
    Task DeploySkill() override {
        Object& field = arm(make());
        field.setLocalScale(field.localScale() * 0.3f);        // its template is larger by as much
        const Ref<Collider> circollider = field.need<Collider>();
        circollider->enable(false);
        co_await seconds(0.6f);
        if (circollider.sameUse()) circollider->enable(true);
    }
};

// Strikes, one after another, where the enemies stood half a second after the cast.
class fufaskill8 : public TalismanSkill {
    Task DeploySkill() override {
        const Ref<Object> opening = make();            // a harmless one where the hero stands
        opening->need<Collider>().enable(false);
        co_await seconds(0.5f);
        giveBack(opening);
        List<Vec2> places;
        for (const Ref<Object>& target : enemiesWithin(8)) places.add(target->position());
        for (int i = 0, strikes = bullets(); i < strikes; ++i) {
            co_await seconds(i == 0 ? 0.1f : 0.2f);
            const Vec2 at = i < places.count() ? places[i] : object().position() + Vec2::towards(Global::anyAngle()) * 2;
            Object& wave = arm(make());
            wave.setPosition(at);
            strikeLate(wave);
        }
    }
};

static const Roster roster{
    {.ids = {601201, 601301}, .script = script<fufaskill1>},
    {.ids = {601202, 601302}, .script = script<fufaskill2>},
    {.ids = {601203, 601303}, .script = script<fufaskill3>},
    {.ids = {601204, 601304}, .script = script<fufaskill4>},
    {.ids = {601205, 601305}, .script = script<fufaskill5>},
    {.ids = {601206, 601306}, .script = script<fufaskill6>},
    {.ids = {601207, 601307}, .script = script<fufaskill7>},
    {.ids = {601308}, .script = script<fufaskill8>},
};
