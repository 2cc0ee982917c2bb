#include "battle/hero/charStatus.h"
#include "battle/monster_skills/MonsterSkill.h"
#include "battle/monsters/monsterStatus.h"
#include "battle/skills/HeroHit.h"
#include "core/Layers.h"
#include "engine/object/Tween.h"

// Vanishes in smoke, stands behind the hero, winds up and slashes: some times, the last one large.
class monsterSkill_huidao : public MonsterSkill {
public:
    float offset = 2;                  // units behind the hero
    float radius = 3, bigRadius = 5;   // reach
    float angel = 120;                 // angle of the slash, degrees
    int huidaoCount = 3;
    static void fields(auto& self, auto&& field) {
        field("offset", self.offset); field("radius", self.radius); field("bigRadius", self.bigRadius);
        field("angel", self.angel); field("huidaoCount", self.huidaoCount);
    }

private:
    Task DeploySkill() override {
        const Hold hold = holdOwner();
        for (int left = std::max(huidaoCount, 1); left > 0; --left) {
            co_await play("s1_1");
            giveBack(make("boss_cike_s1_1"), 1);
            blink();
            co_await play("s1_3");
            co_await slash(left == 1 && huidaoCount > 0);
        }
    }

    void blink() {
        const float side = heroPlace().x > owner().position().x ? offset : -offset;
        owner().setPosition(heroPlace() + Vec2{side, 0});
    }

    // The marker shows what the slash will reach; it aims where the hero is now.
    Task slash(bool big) {
        const float reach = big ? bigRadius : radius;
        const Vec2 dir = (heroPlace() - owner().position()).unit();
        face(heroPlace());
        const Ref<Object> marker = sector("bullet_shanxing", dir, reach);
        co_await play(big ? "s3_a" : "s2_a");

        giveBack(marker);
        const Ref<Object> cut = sector(row().buttlePre, dir, reach);
        hitAhead(middle(), dir, reach);
        co_await play("s2_b");
        giveBack(cut);
    }

    Vec2 middle() const { return owner().position() + Vec2{0, 1}; }

    Ref<Object> sector(std::string_view name, Vec2 dir, float reach) {
        const Ref<Object> made = make(name, middle());
        made->setRight(dir);
        made->setLocalScale(reach);
        return made;
    }

    void hitAhead(Vec2 from, Vec2 dir, float reach) const {
        const float least = std::cos(angel / 2 * 3.14159265f / 180);
        eachWithin(from, reach, On::Player, [&](Object& one) {
            const Vec2 way = one.position() - from;
            const float lengths = way.length() * dir.length();
            if (one.name() != "Player" || way.length() > reach || (lengths > 1e-7f && way.dot(dir) < least * lengths - 1e-4f)) return;
            one.need<charStatus>().onDamage(damage(), &owner());
        });
    }
};

static const Registered<monsterSkill_huidao> entry("monsterSkill_huidao");
static const MonsterRoster roster{{.ids = {1011}, .script = script<monsterSkill_huidao>}};
