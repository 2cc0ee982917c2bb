#pragma once
#include "battle/monster_skills/MonsterSkill.h"

// Something thrown that outlives the cast: it sits on the template of a row's bullet and makes its pieces, whose templates
// are called NAME_1, NAME_2 after the bullet. It goes back to its pool by itself, with all that hangs on it.
class Thrown : public Component {
public:
    static constexpr int rank = Rank::Movers;
    const monsterSkill* skconfig = nullptr;
    Ref<Object> owner;                 // who threw it
    float radius = 1;                  // of its blast

    // One from that row's template, at its owner's place.
    template <class T>
    static T& from(const monsterSkill& row, Object& owner, float radius) {
        T& thrown = makeOf(row, owner).template need<T>();
        thrown.skconfig = &row;
        thrown.owner = owner;
        thrown.radius = radius;
        return thrown;
    }
    void hidden() override;

protected:
    Ref<Object> piece(int number, Vec2 at) const;
    Ref<Object> warn(int number, Vec2 at, float seconds) const;  // a piece that is a red ground
    void hit(Vec2 centre) const { hitHeroAround(centre, radius, damage(), owner); }
    int damage() const;                // the row's and its thrower's

private:
    static Object& makeOf(const monsterSkill& row, Object& owner);
};
