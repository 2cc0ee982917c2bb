#include "battle/skills/fufaSkill.h"
#include "config/Talisman.h"
#include "state/Progress.h"

// The nine values of a rune, in the order of its lists.
constexpr AttrType::Name kValues[] = {AttrType::attack, AttrType::ammorange, AttrType::ammotime, AttrType::ammonumber, AttrType::ammospeed,
                                      AttrType::ammopass, AttrType::critical, AttrType::ATTR_3201, AttrType::beatback};

fufaSkill::fufaSkill(const oneFu& talisman) {
    for (const AttrType attribute : kValues) fufaAttrDic.set(attribute, 0);
    for (const auto& [id, placed] : talisman.dicFuWen) {
        const fufa_fuwen& rune = SD::fufa_fuwen_Dic.at(id);
        costFuNeng += rune.EnergyCost;
        if (rune.type == 1) continue;  // the core rune gives the skill and no values
        const bool bonded = !placed->jibans.empty();   // with a rune beside it
        const List<double> values = rune.values(getFuWenLv(game, id), bonded);
        for (int i = 0; i < std::min(values.count(), int(std::size(kValues))); ++i) fufaAttrDic[kValues[i]] += values[i];
    }
}

int fufaSkill::coreRune(const oneFu& talisman) {
    for (const auto& [id, placed] : talisman.dicFuWen)
        if (SD::fufa_fuwen_Dic.at(id).type == 1) return id;
    return 0;
}
