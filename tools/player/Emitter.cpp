#include "battle/skills/bulletScript.h"
#include "core/Targets.h"
#include "core/pure/Global.h"
#include "engine/base/Log.h"
#include "engine/object/Templates.h"
#include "engine/object/Time.h"
#include "engine/object/Tween.h"
#include "engine/ui/Pointer.h"
#include "player/Player.h"

// Tries patterns of composed bullets in the scene "BulletRange". A press fires, Tab chooses the next pattern. Mines and walls go by
// the middle of the world, not by the emitter.
class Emitter : public Component {
public:
    static inline Ref<Emitter> instance;

    bool singlePointMode = false;      // each press fires, without waiting for addCount
    int speed = 5;                     // of firing while pressed: about 0.4 shots a second for each step, at 50 frames
    List<int> skillIds{1, 2, 3, 5, 6, 7, 8, 10, 11, 12, 13};  // what Tab chooses, in turn; the scene adds 14. 4 and 9 are no patterns
    std::string flyingSwordPrefab = "composedSword", lightingLinkPrefab = "lightningLink", lightingBallPrefab = "rangeBall",
                minePrefab = "rangeMine", ghostMovePrefab = "rangeGhost", shieldPrefab = "rangeShield", boomeranPrefab = "rangeBoomerang";
    FIELDS(singlePointMode, speed, skillIds, flyingSwordPrefab, lightingLinkPrefab, lightingBallPrefab, minePrefab, ghostMovePrefab,
           shieldPrefab, boomeranPrefab)

    void made() override {
        if (!instance) instance = this;
    }
    void started() override {          // links look among the battle's targets
        battleField.targets.clear();
        for (const Collider* one : Contacts::inCircle({}, 100, {}))
            if (one->object().tag == "monster") battleField.targets.add(one->object());
    }
    void frame() override {
        if (!std::exchange(tabHeld, Pointer::keyHeld('\t')) && tabHeld) SwitchToNextSkill();
        addCount += Global::RDInt(1, 4) * speed;
        if (Pointer::touches().empty()) return;
        if (addCount > 300 || (singlePointMode && Pointer::touches()[0].phase == TouchPoint::Phase::Began)) createCombSkill(selectSkillId);
    }
    void lateFrame() override {
        if (here() != playerPosLastFrame2) playerPosLastFrame1 = std::exchange(playerPosLastFrame2, here());
    }

    Task createCombSkill(int skillId) {
        const Ref<Object> parent = Object::make("skill:" + std::to_string(skillId));
        float aliveTime = skillId >= 1 && skillId <= 7 && skillId != 4 ? 5 : 10;   // s from the last step awaited below until all goes
        switch (skillId) {
            case 1: createDisperseBullet(*parent); break;
            case 2: createTrackingBullets(*parent); break;
            case 3: createLightingLink(object(), *parent, 12, nullptr); break;
            case 5: star(parent); break;   // nothing waits for its steps
            case 6: twins(*parent); break;
            case 7: co_await walls(parent); break;
            case 8: aliveTime = 1500; co_await laserFan(parent); break;
            case 10: aliveTime = 11; mines(*parent); break;
            case 11: createBoomerang(*parent); break;
            case 12:
            case 13: aliveTime = 8; co_await ghostRun(parent, skillId == 13); break;
            case 14: beams(*parent); break;
        }
        addCount = 0;                  // only now: while its steps run, a held press begins another in each frame
        co_await realSeconds(aliveTime);
        if (parent) parent->destroy();
    }
    // The plain sword: only a script fires it.
    void createLinearBullet(Object& parent) { launch(bullet(flyingSwordPrefab, parent, here(), 0.151f), "monster", 20); }

private:
    int addCount = 0;                  // grows with each frame; above 300 a press fires
    int selectSkillId = 1, currentSkillIndex = 0;      // the chosen pattern, and its place in skillIds
    bool tabHeld = false;
    Vec2 playerPosLastFrame1, playerPosLastFrame2;     // the emitter's last two places, the older one first

    Vec2 here() const { return object().position(); }
    Object* closest(std::string_view tag) const { return mathhelper::getClosestTarget(object(), tag, 100); }

    void SwitchToNextSkill() {
        if (skillIds.empty()) return;
        selectSkillId = skillIds[currentSkillIndex = (currentSkillIndex + 1) % skillIds.count()];
        Log::debug("pattern " + std::to_string(selectSkillId));
    }

    // Points on a circle about the axis `normal`, at that distance from its centre. sumAngle degrees are split into `points` steps; from a
    // random start each point is jump + 1 steps further on, so that jump 1 draws a star.
    static List<Vec3> getSomePointAround(Vec3 centre, Vec3 normal, float distance, int points, float sumAngle, int jump) {
        const Vec3 any = Vec3::anyWay();
        Vec3 spoke = (any - normal.unit() * any.dot(normal.unit())).unit() * distance;
        List<Vec3> around;
        while (around.count() < points) around.add(centre + (spoke = spoke.turned(normal, sumAngle / float(points) * float(jump + 1))));
        return around;
    }

    // ---- Bullets -------------------------------------------------------------------------------------------------

    static Object& make(std::string_view name, Object& parent, Vec2 at) {
        Object* made = Templates::make(name);
        if (!made) throw Failure("there is no template " + std::string(name));
        Templates::wake(*made, &parent, at);
        made->setPosition(at);
        return *made;
    }
    // The bullet heads for the last touch.
    static bulletScript& bullet(std::string_view name, Object& parent, Vec2 at, float moveSpeed = 0) {
        bulletScript& made = make(name, parent, at).need<bulletScript>();
        made.curMoveAngle = mathhelper::getCurMousePos().degrees();
        made.moveSpeed = moveSpeed;
        return made;
    }
    static void launch(bulletScript& sword, const char* tag, int spread = 40) {  // tag: whom it hits; spread: degrees
        sword.fireAngle(spread, false);
        sword.fadeUp(0.6f);
        sword.TrailDelay(0.02f);
        sword.collDamage(tag, 50);
        sword.faceToMove(0);
        sword.executeActionOnStart();
    }

    void createDisperseBullet(Object& parent) {
        bulletScript& sword = bullet(flyingSwordPrefab, parent, here(), 0.151f);
        sword.RandomTurning(2, 2, 300, 200);
        launch(sword, "monster");
    }
    void createTrackingBullets(Object& parent) {
        bulletScript& sword = bullet(flyingSwordPrefab, parent, here(), 0.151f);
        sword.trackTarget("monster", 180, 0.9f, 20, 0, 0, 0);  // the zeros leave it no strength to turn
        launch(sword, "monster");
    }
    void createTrackingPlayerBullets(Vec2 from, Vec2 player, Object& parent) {
        bulletScript& sword = bullet(flyingSwordPrefab, parent, from, 0.1f);
        sword.curMoveAngle = (player - from).degrees();
        sword.trackTarget("player", 90, 0.2f, 40, 0, 0, 0);
        launch(sword, "player");
    }
    void createLightingLink(Object& from, Object& parent, int maxLinkNum, Object* to) {  // without `to`: to the nearest enemies
        bullet(lightingLinkPrefab, parent, from.position()).lightingLink(from, 20, 300, maxLinkNum, to, !to);
    }
    bulletScript& createLightingBall(Object& parent, Vec2 at) { return bullet(lightingBallPrefab, parent, at); }
    void link(const Component& from, const Component& to, Object& parent) { createLightingLink(from.object(), parent, 1, &to.object()); }

    void createBoomerang(Object& parent) {
        bulletScript& thrown = bullet(boomeranPrefab, parent, parent.position());
        thrown.faceToMove(-80);
        thrown.TrailDelay(0.02f);
        thrown.Boomerang(object(), 8, 0.2f, 0.1f);
        thrown.executeActionOnStart();
        mathhelper::RandomizeTrailColors(thrown.object());
    }

    // ---- Patterns ------------------------------------------------------------------------------------------------

    Task star(Ref<Object> parent) {
        List<Ref<bulletScript>> balls;
        for (const Vec3 offset : getSomePointAround({}, {0, 0, -1}, 7, 5, 360, 1)) {
            balls.add(createLightingBall(*parent, here() + offset.flat()));
            balls.back()->closeTo(object());
            balls.back()->moveSpeed = 0.0005f;
            co_await seconds(0.5f);
        }
        for (int i = 0; i < balls.count() && parent; ++i) {
            link(*balls[i], *balls[(i + 1) % balls.count()], *parent);
            co_await seconds(0.2f);
        }
    }

    void twins(Object& parent) {
        const auto twin = [&](int side) -> bulletScript& {
            bulletScript& ball = bullet(lightingBallPrefab, parent, here(), 0.05f);
            ball.isLeft = side;
            ball.RandomTurning(10, 0.5f, 1200, 0);
            ball.executeActionOnStart();
            return ball;
        };
        link(twin(1), twin(-1), parent);
    }

    Task walls(Ref<Object> parent) {
        const List<Vec3> corners = getSomePointAround({}, {0, 0, 1}, 10, 6, 360, 1);  // of a triangle, gone round twice
        for (int wall = 0; wall < 3; ++wall) {
            const Ref<bulletScript> one = createLightingBall(*parent, here() + corners[2 * wall].flat()),
                                    other = createLightingBall(*parent, here() + corners[2 * wall + 1].flat());
            co_await seconds(0.45f);
            link(*one, *other, *parent);
            co_await seconds(0.3f);
            one->curMoveAngle = other->curMoveAngle = (-(one->object().position() + other->object().position())).degrees();
            one->moveSpeed = other->moveSpeed = 0.02f;
            co_await seconds(0.15f);
        }
    }

    Task laserFan(Ref<Object> parent) {
        parent->moveTo(&object());
        const Vec2 ahead = mathhelper::getCurMousePos();
        List<Ref<bulletScript>> balls;     // far, near, far ...
        for (const float side : {1.5f, 0.5f, -1.5f, -0.5f})
            for (const float far : {30.f, 0.f}) balls.add(createLightingBall(*parent, here() + ahead * far + ahead.turned(90) * (1.5f * side)));
        co_await seconds(2);
        for (int i = 0; i < balls.count(); i += 2) link(*balls[i], *balls[i + 1], *parent);
        const auto pointing = [this, balls] {
            Vec2 sum;
            for (int i = 0; i < balls.count(); i += 2) sum += balls[i]->object().position() - here();
            return sum;
        };
        for (const Ref<bulletScript>& ball : balls)
            ball->rotateToTargetV3(ball->object(), object(), pointing, 0.25f, [this] { return playerPosLastFrame2 - playerPosLastFrame1; });
    }

    void mines(Object& parent) {
        for (const Vec3 point : getSomePointAround({}, {0, 0, -1}, 10, 3, 360, 0)) {
            bulletScript& mine = bullet(minePrefab, parent, point.flat());
            mine.setSkillHp(500);
            mine.ExplosionOnDestroy(10, 20, 9);
            mine.executeActionOnStart();
        }
    }

    void beams(Object& parent) {
        const Object* monster = closest("monster");
        if (!monster) return;
        parent.moveTo(&object());
        const Vec2 way = monster->position() - here();
        for (const Vec3 point : getSomePointAround(monster->position(), way, 6, 10, 360, 0)) {
            bulletScript& beam = createLightingBall(parent, {});
            point.put(beam.object());
            beam.moveToLine(-way, 0.5f);
            link(*this, beam, parent);
        }
    }

    // ---- Ghosts --------------------------------------------------------------------------------------------------

    struct Haunt {                     // what the ghosts of one pattern share
        Ref<Object> parent;
        bool shielded;
        List<Vec3> points;
        float interval;                // what `counter` must reach for the next sword
        float counter = 0;             // s since the last one, which each ghost counts on: six ghosts fire six times as often
    };
    static constexpr float kRun = 1.5f;                // s from the emitter to its place
    static float CheckQuadrant(Vec2 way) { return way.x >= 0 ? 1 : -1; }
    void face(Object& ghost, Vec2 from) const {
        if (const Object* player = closest("player")) ghost.setLocalScale({CheckQuadrant(player->position() - from), 1});
    }

    Task ghostRun(Ref<Object> parent, bool shielded) {
        const Object* player = closest("player");
        if (!player) co_return;
        const auto haunt = std::make_shared<Haunt>(
            Haunt{parent, shielded, getSomePointAround(player->position(), {0, 0, -1}, 8, 6, shielded ? 360 : 160, 0), shielded ? 2 : 1.2f});
        for (int rank = 0; rank < haunt->points.count() && parent; ++rank) {
            ghost(haunt, rank);
            co_await seconds(0.3f);
        }
        fadeTo(*object().parent(), 0, 0.5f);
    }

    Task ghost(std::shared_ptr<Haunt> haunt, int rank) {  // rank: its place in haunt->points
        const Vec2 end = haunt->points[rank].flat();
        const Ref<Object> ghost = make(ghostMovePrefab, *haunt->parent, here());
        face(*ghost, end);
        if (haunt->shielded) createShield(*ghost, haunt->parent);
        moveTo(*ghost, end, kRun);
        for (int i = 0; i < 8 && ghost; ++i) {
            if (i > 0) afterimage(*ghost, end);
            co_await seconds(kRun / 8);
        }
        for (float left = haunt->shielded ? 6 : 5; left > 0 && ghost; left -= Time::kStep) {
            attack(*haunt, *ghost);
            co_await seconds(Time::kStep);
        }
        if (rank + 1 == haunt->points.count()) comeBack(*haunt);
        if (!ghost) co_return;
        fadeTo(*ghost, 0, 0.5f);
        ghost->eachChild([](Object& shield) { fadeTo(shield, 0, 0.5f); });
    }

    void createShield(Object& ghost, const Ref<Object>& pattern) {
        bulletScript& shield = bullet(shieldPrefab, ghost, ghost.position());
        shield.setSkillHp(100);
        shield.destoryCallBack([pattern] { if (pattern) pattern->destroy(); });
        shield.joinHpShare(shield.object());
    }

    void afterimage(const Object& ghost, Vec2 end) {
        Object& image = make(ghostMovePrefab, *ghost.parent(), ghost.position());
        face(image, end);
        image.need<Drawable>().setAlpha(0.8f);
        fadeTo(image, 0, kRun / 2);
        moveTo(image, end, kRun * 4).then([&image] { image.destroy(); });
    }

    void attack(Haunt& haunt, Object& ghost) {             // in each step
        constexpr float kQuickest = 0.3f;
        const Object* player = closest("player");
        if (!player) return;
        // Shielded ghosts fire faster and faster: by the pattern's 8 s, 60 frames a second and 6 ghosts.
        if (haunt.shielded && std::abs(kQuickest - haunt.interval) > 0.1f) haunt.interval += (kQuickest - haunt.interval) / (8 * 60 * 6);
        const bool turning = ghost.need<Drawable>().paint.tint.a < 1;
        if (!turning && ghost.localScale().x != CheckQuadrant(player->position() - ghost.position()))
            fadeTo(ghost, 0, 0.15f).then([this, &ghost] { face(ghost, ghost.position()), fadeTo(ghost, 1, 0.15f); });
        if ((haunt.counter += Time::kStep) <= haunt.interval) return;
        haunt.counter = 0;
        createTrackingPlayerBullets(ghost.position(), player->position(), *haunt.parent);
    }

    // The emitter's parent, which ghostRun has hidden, shows again; after shielded ghosts at the place of one of them.
    void comeBack(const Haunt& haunt) {
        if (haunt.shielded) object().parent()->setPosition(haunt.points[Global::RDInt(0, haunt.points.count() - 1)].flat());
        fadeTo(*object().parent(), 1, 1);
    }
};
static const Registered<Emitter> entry("Emitter");

[[maybe_unused]] static const bool known = [] {
    Player::add("pattern ID", 1, 1, [](const List<std::string>& words) {
        if (!Emitter::instance) throw Failure("there is no emitter; begin with `scene BulletRange`");
        if (words[0] == "linear") Emitter::instance->createLinearBullet(Emitter::instance->object());
        else Emitter::instance->createCombSkill(Player::whole(words[0]));
        return std::string();
    });
    return true;
}();
