/*
 * Keeps one shared dictionary of models: a surplus component destroys its whole object, and a name
 * already taken throws instead of being overwritten.
 */
#include "battle/flow/MonsterModelDic.h"

const Registered<MonsterModelDic> entry("MonsterModelDic");

void MonsterModelDic::made() {
    if (instance) return object().destroy();
    instance = this;
}

void MonsterModelDic::addMonsterModel(const std::string& strmonsterPre, const MonsterModel& model) {
    if (allMonsterModelDic.has(strmonsterPre)) throw Failure("a second model of " + strmonsterPre);
    allMonsterModelDic.set(strmonsterPre, model);
}
