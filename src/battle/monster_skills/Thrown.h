#pragma once
#include "battle/monster_skills/MonsterSkill.h"

// Something thrown. It sits on the template `buttlePre` of a skill's row, and makes its visible pieces from the templates
// buttlePre_1, buttlePre_2 and so on. It outlives the cast and gives itself back to its pool, unless the skill takes it by `keep`.
// What hangs on it goes with it.
class Thrown : public Component {
public:
    static constexpr int rank = Rank::Movers;
    const monsterSkill* skconfig = nullptr;    // the row of the skill that threw it
    Ref<Object> owner;                 // the monster that threw it
    float radius = 1;                  // of its blast, units; 0: it has none

    // Makes one for that row, at its owner's place.
    template <class T>
    static T& from(const monsterSkill& row, Object& owner, float radius) {
        T& thrown = MonsterSkill::makeLoose(row.buttlePre, owner.position())->need<T>();
        thrown.setOut(row, owner, radius);
        return thrown;
    }
    void hidden() override;

protected:
    Ref<Object> piece(int number, Vec2 at) const;      // from 1: the end of its template's name
    Ref<Object> warn(int number, Vec2 at, float seconds) const;  // a piece that is a red ground, so long before the blast
    void hit(Vec2 centre) const { hitHeroAround(centre, radius, damage(), owner); }
    int damage() const { return hate; }

private:
    void setOut(const monsterSkill& row, Object& thrower, float reach);

    int hate = 0;                      // of the skill's row and of the thrower's; he may be gone before the blow
};
