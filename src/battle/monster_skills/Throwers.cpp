/*
 * Three monster skills, each paired with a projectile that runs its own task. The skill holds its
 * owner, turns it to the hero and plays the animation, while the projectile flies a curve, warns
 * and strikes. Projectiles are launched without being awaited, so flight and blast run beside the
 * animation. Thrown::from has to come first, as it sets the row, owner and radius that pieces and
 * damage are read from. Bombs and thrown fireballs give themselves back after the blast; fox fires
 * end with the cast.
 */
#include "battle/monster_skills/Thrown.h"
#include "battle/monsters/monsterStatus.h"
#include "battle/skills/MovePWX.h"
#include "core/pure/Global.h"
#include "engine/contact/Collider.h"
#include "engine/data/FieldList.h"
#include "engine/object/Time.h"

// ---- Bombs all around, which lie for a while ---------------------------------------------------------------------------

class bullet_monster_1013 : public Thrown {
public:
    float waitTime = 2;                // s from landing to blast

    // The pieces are loose, not children of this object, so Thrown::hidden doesn't reach them:
    // each is dealt with here.
    Task Fire(Vec2 startPos, Vec2 endPos) {
        const Ref<Object> bomb = piece(1, startPos);
        co_await bomb->need<MovePWX>().Curve(startPos, endPos);
        const Ref<Object> mark = warn(2, endPos, waitTime), lying = piece(3, endPos);
        MonsterSkill::giveBack(bomb);
        co_await seconds(waitTime);

        hit(endPos);
        MonsterSkill::giveBack(lying);
        MonsterSkill::strike(mark);
        MonsterSkill::giveBack(object());
    }
};

class monsterSkill_Yaomo_Bomb : public MonsterSkill {
public:
    float radius = 5;                  // farthest throw, units
    float boomRadius = 1.5f;           // of the blasts
    FIELDS(radius, boomRadius)

private:
    Task DeploySkill() override {
        const Hold hold = holdOwner();
        const Untouchable throwing(unit());
        face(heroPlace());
        throwAll();
        co_await play("s2");
    }

    Task throwAll() {
        constexpr int kMost = 8;
        co_await seconds(1);
        for (int i = 0; i < std::min(row().buttleNum, kMost); ++i) {
            const Vec2 from = owner().position();
            // Steps of 45 degrees let eight throws go once round, each shifted by up to 45 either
            // way: the third lands between 45 and 135. With only three, nothing flies between 135
            // and 315.
            const float angle = float(45 * i) + Global::RDFloat(-45, 45);
            Thrown::from<bullet_monster_1013>(row(), owner(), boomRadius).Fire(from, from + Vec2::towards(angle) * Global::RDFloat(0, radius));
            co_await seconds(0.2f);
        }
    }
};

// ---- Fireballs from beside the monster's head onto points around the hero --------------------------------------------

class bullet_monster_1015 : public Thrown {
public:
    // Comes after the object was moved beside the head: the ball doesn't hang on it and wouldn't
    // follow.
    void Create() { ball = piece(1, object().position()); }

    Task Fire(Vec2 endPos) {
        MovePWX& way = ball->need<MovePWX>();
        // The mark gets the flight's own duration, so the ground is full as the ball lands.
        const Ref<Object> mark = warn(2, endPos, way.duration);
        co_await way.Curve(object().position(), endPos);
        hit(endPos);
        MonsterSkill::giveBack(ball);
        MonsterSkill::strike(mark);
        MonsterSkill::giveBack(object());
    }
    // The ball is loose, so Thrown::hidden, which looks at children only, would leave it in the
    // scene.
    void hidden() override {
        MonsterSkill::giveBack(ball);  // when it was never thrown
        Thrown::hidden();
    }

private:
    Ref<Object> ball;
};

class monsterSkill_Dragon_Fireball : public MonsterSkill {
public:
    float boomRadius = 1.5f;           // of the blasts
    FIELDS(boomRadius)

private:
    Task DeploySkill() override {
        constexpr int kMost = 4;
        const Hold hold = holdOwner();
        face(heroPlace());
        const float side = heroPlace().x > owner().position().x ? 1.5f : -1.5f;
        waiting.clear();
        for (int i = 0; i < std::min(row().buttleNum, kMost); ++i) {
            bullet_monster_1015& ball = Thrown::from<bullet_monster_1015>(row(), owner(), boomRadius);
            ball.object().setPosition(unit().topPos->position() + Vec2{side, 0});
            ball.Create();
            waiting.add(ball);
        }
        co_await play("s2_1");
        throwAll();
        co_await play("s2_2");
    }
    Task throwAll() {
        constexpr float kFarthest = 5;
        for (int i = 0; !waiting.empty(); ++i) {
            const Ref<bullet_monster_1015> ball = waiting.front();
            // Off the list before it flies: ended() gives back whatever is still listed, and would
            // take a ball out of the air.
            waiting.removeAt(0);
            // One for each diagonal from the hero, 45, 135, 225 and 315 degrees, hence at most
            // four; with a boomRadius of 1.5 they land 0.75 to 5 units from him. His place is read
            // anew for each throw. A ball no longer in the same use is skipped, and its direction
            // with it.
            if (ball.sameUse()) ball->Fire(heroPlace() + Vec2::towards(45 + 90 * float(i)) * Global::RDFloat(boomRadius / 2, kFarthest));
            co_await seconds(0.2f);
        }
    }
    void ended() override {            // gives back the fireballs that were not thrown
        for (const Ref<bullet_monster_1015>& ball : waiting)
            if (ball.sameUse()) giveBack(ball->object());
        waiting.clear();
    }

    List<Ref<bullet_monster_1015>> waiting;
};

// ---- Fox fires, which fly in bows to where the hero stood ------------------------------------------------------------

class bullet_monster_1021 : public Thrown {
public:
    Task Init(Vec2 startPos, Vec2 endPos, bool isLeft) {
        const float length = std::max((endPos - startPos).length(), 0.1f);
        // A buttleSpeed of 800 over 4 units gives 2 shares a second, so half a second of flight.
        // The floor of 0.1 above avoids dividing by zero when start and end coincide.
        const float pace = float(skconfig->buttleSpeed) / 100 / length;        // shares of the way in a second
        const Vec2 midPos = GetRandomMidPos(startPos, endPos, isLeft);
        object().setPosition(startPos);
        const Ref<Object> fire = hang(1);
        isFire = true;
        for (float percent = 0; isFire && percent < 1; co_await nextFrame()) {
            percent += pace * Time::delta();
            flyTo(GetBezierPoint(startPos, midPos, endPos, std::min(percent, 1.f)));
        }
        isFire = false;
        MonsterSkill::giveBack(fire);

        // Not endPos: a touch ends the flight early, and the longest step in flyTo can leave the
        // fire behind its curve.
        const Vec2 at = object().position();
        const Ref<Object> burst = warn(2, at, 1);
        burst->moveTo(&object());
        co_await seconds(1);
        hit(at);
        MonsterSkill::strike(burst);
    }

    // Hurts at once, while the blast in Init follows all the same, so a hero who stays near is hit
    // twice. Clearing isFire ends the flight loop and keeps further touches from counting.
    void touched(const Touch& touch) override {
        if (!isFire || touch.object().name() != "Player") return;
        isFire = false;                // it bursts here, and a second later strikes around it
        hurtHero(damage(), owner);
    }

private:
    // The first fire bows to one side, the others to the other.
    static Vec2 GetRandomMidPos(Vec2 startPos, Vec2 endPos, bool isLeft) {
        // From (0, 0) to (10, 0) the first fire's middle point lies at x 1 to 5 and y -12, the
        // others' at y 12. The curve goes only half as far aside, 6 units at most.
        const Vec2 back = startPos - endPos;
        return startPos + (endPos - startPos) * Global::RDFloat(0.1f, 0.5f) + Vec2{-back.y, back.x} * (isLeft ? 1.2f : -1.2f);
    }
    static Vec2 GetBezierPoint(Vec2 a, Vec2 b, Vec2 c, float t) {
        const Vec2 ab = a + (b - a) * t, bc = b + (c - b) * t;
        return ab + (bc - ab) * t;
    }
    void flyTo(Vec2 next) {
        constexpr float kLongestStep = 1, kTurn = 0.8f;  // a frame: units, and how much of the turn
        const Vec2 from = object().position(), way = next - from, ahead = object().right();
        object().setPosition(way.length() > kLongestStep ? from + way.unit() * kLongestStep : next);
        // The step isn't brought to length 1, so short steps turn it less: at right angles, a step
        // of 0.1 turns it about 22 degrees, a step of 1 about 76.
        object().setRight(ahead + (way - ahead) * kTurn);
    }
    // As a child the piece flies along, and Thrown::hidden returns it if the cast ends in
    // mid-flight.
    Ref<Object> hang(int number) const {
        const Ref<Object> made = piece(number, object().position());
        made->moveTo(&object());
        made->setLocalAngle(0);
        return made;
    }

    bool isFire = false;               // on its way
};

class monsterSkill_huli_Fire : public MonsterSkill {
public:
    float radius = 1.5f;               // of the blasts
    FIELDS(radius)

private:
    Task DeploySkill() override {
        const Hold hold = holdOwner();
        // Taken before the windup and shared by all the fires, so a hero who walks on leaves their
        // target behind.
        const Vec2 endPos = heroPlace();
        face(endPos);
        co_await play("s2_1");
        for (int i = 0; i < row().buttleNum; ++i) {
            bullet_monster_1021& fire = Thrown::from<bullet_monster_1021>(row(), owner(), radius);
            keep(fire.object());       // it goes with the cast, also while it flies
            fire.Init(unit().topPos->position(), endPos, i == 0);
        }
        co_await play("s2_2");
    }
};

static const Registered<bullet_monster_1013> bomb("bullet_monster_1013");
static const Registered<bullet_monster_1015> fireball("bullet_monster_1015");
static const Registered<bullet_monster_1021> foxFire("bullet_monster_1021");
static const Registered<monsterSkill_Yaomo_Bomb> yaomo("monsterSkill_Yaomo_Bomb");
static const Registered<monsterSkill_Dragon_Fireball> dragon("monsterSkill_Dragon_Fireball");
static const Registered<monsterSkill_huli_Fire> huli("monsterSkill_huli_Fire");
static const MonsterRoster roster{
    {.ids = {1037}, .script = script<monsterSkill_Yaomo_Bomb>},
    {.ids = {1039}, .script = script<monsterSkill_Dragon_Fireball>},
    {.ids = {1044}, .script = script<monsterSkill_huli_Fire>},
};
