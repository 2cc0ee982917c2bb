#pragma once
#include "battle/hero/BUFF.h"
#include "battle/hero/BuffStacks.h"
#include "battle/hero/HeroScripts.h"

class charStatus;
class NpcStatus;

// The buffs of one fighting unit: hero, monster or NPC. Every hit asks for stacks and adds some.
class BuffManager : public Component {
public:
    static constexpr int rank = Rank::Units;

    // ---- Whose they are: the unit sets one of these when it is made
    Ref<monsterStatus> monsterSta;
    Ref<::charStatus> charStatus;
    Ref<NpcStatus> npcStatus;

    // ---- Adding. The extra time is in seconds; `hate` is kept with the stack and used by no rule: 0 will do. Many at once
    // are the same as one after the other, and for sword qi much faster.
    void addBuff(int id, int64_t hate, float attonContinueTime, const Shared<npcInfo>& npcinfo, const Ref<monsterStatus>& monsterinfo, int count = 1);

    // ---- Removing: the oldest go first
    bool removeBuff(int id, int num);                      // false, and nothing goes, when there are fewer
    void clearBuff(int id);
    void removeBuffForBoss(int num);                       // from each buff that has more stacks than that
    bool removeBuffFromMonster(int id, const Ref<monsterStatus>& monster);  // what that monster applied
    void clearAll();

    // ---- Asking
    int getBuffNum(int id) const { return id == BUFF::TONGGUANG ? getBuffFromDifferentMonster(id) : numbers.get(id); }
    int getBuffFromDifferentMonster(int id) const;         // monsters that applied it; all stacks by nobody count as one more
    const buff* getBuff(int id) const;                     // the oldest stack; null when there is none
    const buff* getLastBuff(int id) const;
    const BuffStacks& getAllBuff() const { return dicAllBuff; }
    int getBuffTypeNum() const { return dicAllBuff.count(); }  // also those that ran out
    int getAllDebuffLayerCount() const;                    // stacks of all buffs, whatever their kind
    int getDebuffCount() const;                            // buffs that harm, also those that ran out
    bool hasContinueEffetBuff() const;                     // the unit has a buff that hurts again and again (ZhuqueFenTian aside); unused
    static bool hasEffectHate(int id);                     // the stacks of this buff hurt again and again
    static bool hasEffectHate(const buff& bf) { return hasEffectHate(bf.id); }
    static int64_t getZhuoShaoHate();                      // damage of a burn

    // ---- The most stacks that a boss, or anyone, can have
    static int getMaxCanLayCountBuffForBOSS(int id);
    static int getMaxCanLayCountBuffForBOSS(const buff& bf) { return getMaxCanLayCountBuffForBOSS(bf.id); }
    static int getMaxCanLayCountShanDianBuffForBoss();
    static int getMaxCanLayCountJianQiBuffForBoss();

    // ---- How often damage may give a buff; whoever adds it asks. In seconds of the battle clock.
    bool CanAddBuff(int buffId, float cooldown) const;
    void SetBuffCooldownTime(int buffId, float flyTimes);

    // ---- Time: BuffTicks.cpp
    void frame() override;
    void onBuffEnd(int buffid);                            // the time of a stack is up
    void addYiShangNum(int buffid, int ticks = 1);         // counts ticks of damage; on a boss they turn into YISHANG
    bool isBoss() const;

    // ---- Effects that show buffs on the unit: BuffEffects.cpp
    void onChangeBuff(bool bmust);                         // shows what the unit has now; without `bmust` only now and then
    void addBuffPre(int id);                               // on a monster
    void addBuffPreNPC(int id);
    void addBuffPreChar(int id);                           // on the hero
    void removeBuffPre(int id);
    void removeBuffPreChar(int id) { removeBuffPre(id); }
    bool hasBuffPre(int id) const;
    bool hasBuffPreChar(int id) const { return hasBuffPre(id); }
    void freshBuffPre(int id);                             // tells the effect how many stacks there are
    void removeAllBuffPre();
    void removeAllBuffPreCharStatus() { removeAllBuffPre(); }

    void destroyed() override;

private:
    struct Effect {
        int buff;
        Ref<Object> shown;
    };
    bool addOne(buff bf);
    int addSwordQi(buff bf, int count);
    void place(buff bf);
    bool isRefused(int id) const;
    float extraSeconds(int id, float given) const;
    int monsterKind() const;
    int unitCap(int id) const;
    void countTowardsMindArts(int id);
    void countDebuffs(const Stacks& stacks);
    void counted(const Stacks& stacks);
    bool tick(int id, int count);
    bool passTime(Stacks& stacks);
    void turnTicksIntoYiShang();
    void show(int id, Object* under);

    BuffStacks dicAllBuff;
    AttrTable numbers;                 // by buff: stacks; what every hit asks for
    AttrTable dicBuffAddCooldown;      // by buff: ms of the battle clock at which damage gave it last
    int addBuffNum = 0, addXunLeiNum = 0;  // stacks that mind arts count towards KUXIU and BENTING; kept for the unit's next use
    double lastFixedUpdate = 0;        // serverTime (ms) of the last pass
    double nextDue = 0;                // serverTime (ms) of the next tick of damage or end of a stack
    bool isDue = false;                // something came that nextDue doesn't reckon with
    Dict<int, int> addYiShangNumDic;   // by buff: ticks of damage on a boss that wait to become YISHANG
    double lastChangeBuffTick = 0;     // serverTime (ms) of the last look at the effects
    std::vector<Effect> dicBuffPre;
    bool effectsLate = false;          // a buff came or ran out since the last look
};

// Fire seeds and burns burst: damage around, as hero 6 and mind arts make it.
void burstInFire(Vec2 at);
