#include "battle/flow/FightSceneManager.h"
#include "battle/flow/FightCtrl.h"
#include "battle/monster_skills/monsterSkillSystem.h"
#include "battle/monsters/monsterStatus.h"
#include "config/Bosses.h"
#include "core/pure/Packed.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"

float FightSceneManager::PartTimer() { return game.fightCtrl->flyTimes; }

void FightSceneManager::Init(int fightSceneId) {
    if (fightSceneId > 0) fightSceneID = fightSceneId;
    PartTime.clear();
    for (const std::string& time : SD::fightSceneData_Dic.at(fightSceneID).partTimes) PartTime.add(Helper::wholeOf(time));
    if (PartTime.count() < PartDatas.count()) throw Failure("fightSceneData " + std::to_string(fightSceneID) + " lacks the time of a phase");
    for (const Ref<PartData>& part : PartDatas) part->dataIndex = fightSceneID;
    currentPartIndex = 0;
    lastPartTime = 0;
    isStart = true;
    PartDatas[0]->OnStart(*this);
}

void FightSceneManager::frame() {
    if (!isStart || !game.fightCtrl || game.fightCtrl->isWon) return;
    PartData& part = *PartDatas[currentPartIndex];
    if (PartTimer() - lastPartTime < float(PartTime[currentPartIndex]) || !part.Condition(*this)) return part.OnUpdate(*this);
    part.OnEnd(*this);
    lastPartTime = PartTimer();
    isStart = ++currentPartIndex < PartDatas.count();
    if (isStart) PartDatas[currentPartIndex]->OnStart(*this);
}

// ---- The usual four phases ---------------------------------------------------------------------------------------------

static void startWaves(int dataIndex, int phase) {
    for (const std::string& wave : text::split(SD::fightSceneData_Dic.at(dataIndex).stage_wavas[phase], '|'))
        game.fightCtrl->addMonsterWave(Helper::wholeOf(wave), 0, 0, 0);  // without boosts
}

// A wave.
class PartData_Long_0 : public PartData {
    void OnStart(FightSceneManager&) override { startWaves(dataIndex, 0); }
    void OnEnd(FightSceneManager&) override { Log::debug("结束第一波"); }
};

// The boss fights with more skills, down to a share of its hit points; then it is out of reach.
class PartData_Long_1 : public PartData {
public:
    float hpRatio = 0.5f;              // share of its hit points at which the phase ends
    List<int> addSkillAIList;          // skills that the boss gets
    FIELDS(hpRatio)

private:
    void OnStart(FightSceneManager& scene) override {
        constexpr float kWide = 9, kSeconds = 2;
        game.fightCtrl->setCamaraDistanceTween(game.fightCtrl->usualDistance = kWide, kSeconds, Ease::Linear);
        addSkillAIList.clear();
        for (const std::string& skill : SD::fightSceneData_Dic.at(dataIndex).bossSkills) addSkillAIList.add(Helper::wholeOf(skill));
        taught = false;
        OnUpdate(scene);
        Log::debug("开始第二波" + text::plain(scene.PartTimer()));
    }
    void OnUpdate(FightSceneManager& scene) override {         // a boss that comes late gets these skills as it comes
        if (scene.bossStatus && !std::exchange(taught, true)) scene.bossStatus->skillSystem->addSkills(addSkillAIList);
    }
    bool Condition(FightSceneManager& scene) override { return scene.bossStatus && scene.bossStatus->HP / scene.bossStatus->MAXHP <= hpRatio; }
    void OnEnd(FightSceneManager& scene) override {
        monsterStatus& boss = *scene.bossStatus;
        boss.skillSystem->removeAllSkill();                    // else the end of a cast would set the boss free again
        boss.CloseBox2D();
        scene.bossHold = boss.skillSystem->hold();
        Log::debug("结束第二波");
    }
    bool taught = false;               // the boss has them
};

// A second wave, while a ward tells that the boss can't be hit.
class PartData_Long_2 : public PartData {
    void OnStart(FightSceneManager& scene) override {
        startWaves(dataIndex, 2);
        if (scene.bossStatus && !scene.bossStatus->isDead) {
            ward().setPosition(scene.bossStatus->object().position());
            ward().activate(true);
        }
        Log::debug("第三阶段开始" + text::plain(scene.PartTimer()));
    }
    void OnEnd(FightSceneManager&) override {
        ward().activate(false);
        Log::debug("第三阶段结束");
    }
    Object& ward() const { return *object().find("ward"); }
};

// The boss fights again, to the end.
class PartData_Long_3 : public PartData {
    void OnStart(FightSceneManager& scene) override {
        if (!scene.bossStatus || scene.bossStatus->isDead) return;
        scene.bossStatus->OpenBox2D();
        scene.bossStatus->skillSystem->letGo(scene.bossHold);
    }
    bool Condition(FightSceneManager&) override { return false; }
};

static const Registered<FightSceneManager> entry("FightSceneManager");
static const Registered<PartData_Long_0> first("PartData_Long_0");
static const Registered<PartData_Long_1> second("PartData_Long_1");
static const Registered<PartData_Long_2> third("PartData_Long_2");
static const Registered<PartData_Long_3> fourth("PartData_Long_3");
