#pragma once
#include "engine/object/Object.h"

struct MonsterModel {                  // how a monster's figure is shown
    std::string ArmatureData, armatureName, animationName;
    Vec2 Scal{1, 1}, Offset, Size;
    float aiPathRadius = 0;
};

// Models by the name of the monster's template. So far nothing adds or reads one: templates describe their figures themselves.
class MonsterModelDic : public Component {
public:
    static inline Ref<MonsterModelDic> instance;       // the first one; later ones remove themselves
    Dict<std::string, MonsterModel> allMonsterModelDic;

    const MonsterModel* GetMonsterModel(const std::string& strMonsterPre) const { return allMonsterModelDic.find(strMonsterPre); }
    void addMonsterModel(const std::string& strmonsterPre, const MonsterModel& model);
    void made() override;
};
