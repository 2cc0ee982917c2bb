#pragma once
#include "battle/hero/HeroAttributes.h"
#include "battle/hero/HeroScripts.h"
#include "engine/data/FieldList.h"
#include "engine/ui/Controls.h"

class CharacterArmatureAnimtion;
class newFabaoSkill;
class simpleSkillSystem;
struct ShieldData;

// The hero in battle. It lives on the scene's object "Player" for one battle. Its values and attribute tables are
// those of HeroAttributes, which is also what screens outside a battle use.
class charStatus : public Component, public HeroAttributes {
public:
    static constexpr int rank = Rank::Hero;

    // ---- State
    int lv = 1, exp = 0;                    // battle level; unused (game.curFightExp counts)
    int initHP = 0;                         // hit points that the fight began with
    float Hudun = 0;                        // shield total when damage was last taken
    bool isDefeated = false;                // out of hit points without a revival: a result window comes
    List<Ref<Object>> listRoundPos;         // points around the hero
    Dict<int, int> selectEntriesDic;        // perks chosen: times
    Dict<int, List<fabaoEnteriesSelect>> PoSkillfabaoEntriesDic;  // treasure perks by the perk that they build on
    Dict<int, int> PoSkillFabaoLv2EntriesDic;                     // by skill: its treasure perk of the second step
    List<Shared<ShieldData>> shields, removeShields;  // absorb damage; those to drop after a check
    int maxFuNeng = 0, curFuNeng = 0;       // unused: skills raise the first, but each talisman has its own energy (fufaSkill)
    Dict<int, float> fuFaCD;                // unused

    // ---- On the same object, and the hero's bars
    Ref<CharacterArmatureAnimtion> characteAnimation;
    Ref<simpleSkillSystem> sksys;
    Ref<newFabaoSkill> fabaoExSys;          // extra skills of treasures
    Ref<Slider> bloodSlider, fuNengSlider1, fuNengSlider2;

    // ---- Scripts and helpers of this fight; none while the hero has no such skill
    SkillRef<GuardSwords> xf41904;               // shield swords of mind art 41904
    SkillRef<GuardSwords> shentong110;           // circling swords
    SkillRef<HitAnswer> shentong111;
    SkillRef<GuardSwords> shentong4010140;       // circling swords of another kind
    SkillRef<FireFormation> skill6001;
    SkillRef<OrbFormation> skill6002;
    SkillRef<Maid> shiNv;
    Ref<CharacterArmatureAnimtion> animi40901;  // wolf

    // ---- Counters
    int hateNum = 0;                        // hits landed
    int hateNum142 = 0;                     // hits landed towards the next rage of hero 14
    int hateNum147 = 0;                     // unused
    int LEIhateNum = 0;                     // hits by thunder arts since the last one that gathered lightning
    int allGotDamageHP = 0;                 // damage taken
    int MianShangBuffNum = 0;               // hits still to be ignored
    int num8785times = 0;                   // thunderbolts that have not brought hero 8785 sword qi yet
    int InPoisonCount = 0;                  // poison areas that the hero stands in

    // ---- Damage taken. Clocks: fly = gameClock.flyTimes (s), server = gameClock.serverTime (ms),
    // battle = FightCtrl.flyTimes, engine = Time::now(); "sum" grows by the step length and starts anew at its period.
    double lastDamageTick = 0;              // server
    bool isHero4HPRecove100ing = false;     // hero 4 heals a hundredfold
    bool fanghuzhaoSending = false;         // the cover of the stars is up
    bool bNewUserGuided = false;            // the newcomer's rescue was shown

    // ---- Timers of the fixed step
    float lastPerSecondTick = 0;            // engine
    float lastCheckHeroPosition = 0;        // sum
    float lastMoveHuoYan = 0, lastMoveShuiHeng = 0, lastMoveMuHeng = 0, lastMoveLeiHeng = 0;  // sum: fire, water, wood and thunder trails
    float lastFireShield = 0, lastResistDamageSword = 0;  // sum
    float lastMiNaiAddJianQiTick = 0;       // sum
    float lastHero10Exp = 0, lastDropHZLHTick = 0;  // sum
    float last8630_1Tick = 0, last8630_5Tick = 0;   // sum or fly: what any hero's points bring every so often
    float last87855Tick = 0;                // battle: last sword 40908 that a critical hit called
    float last8630_2Tick = 0, lastAddFangHuZhao = 0;  // unused

    // ---- Single heroes
    bool isHero18BianSheng = false, isHero19BianSheng = false, isHero20BianSheng = false;  // in their other form
    Ref<Object> hero18CangJingObj;          // scripture
    float lastHero7WanMuZheTianTick = 0;    // sum
    int Hero7FangHuZhaoHp = 0, Hero7GotHp = 0;  // cover of hero 7: what it still holds, what it began with
    Ref<Object> Hero7FangHuZhaoGameObject;
    float nMuXiZhaoHuanNum = 0;             // charge for its four symbols
    float lastHero7ZhaoHuanTick = 0, lastSixiangDoingTick = 0;  // engine
    int curHero7SiXiangType = 0;            // symbol 1 to 4; 0 none
    Ref<Object> hero7SiXiangGameObject;
    int MLFangHuZhaoHp = 0;                 // unused
    Ref<Object> MLFangHuZhaoGameObject;     // unused

    // ---- Coming back in co-op, and the floating heal number
    Ref<Object> reliveNumberUI;
    int relivemaxHP = 0;                    // unused
    float reliveStartTime = 0;              // s left
    float normalDuration = 0.8f;            // s that the number takes to fade
    Vec2 normalScale{0.5f, 0.5f};           // its size
    FIELDS(listRoundPos, fuNengSlider1, fuNengSlider2)
    void made() override;
    void step() override;                   // charStatusTick.cpp

    // ---- Small functions: charStatus.cpp. The first four return the fields above.
    Ref<simpleSkillSystem> getSksys() const { return sksys; }
    Ref<simpleSkillSystem> getSkillSytem() const { return sksys; }
    Ref<newFabaoSkill> getFaBaoExSkill() const { return fabaoExSys; }
    Ref<CharacterArmatureAnimtion> getAnimation() const { return characteAnimation; }
    bool isInPoison() const { return InPoisonCount > 0; }
    Object* getRandRoundPos() const;
    const char* getStandName() const;       // of the stance
    const char* getRunName() const;
    void closeDamgeBox();                   // nothing touches the hero
    void showDamgeBox();
    bool isTouchable() const;
    void addHateNumber();                   // a hero's bullet hit
    void setMaxFuNeng(int max);             // only raises it
    void addFuNeng(int num);                // unused
    void hideBloodSlider();
    void setFuNengSliderShowOrHide();       // the bars of talismans: one for each, at most two
    void freshFuNengSlider();
    void freshHPSlider();

    // ---- Perks: charStatusEntries.cpp
    void addEntrie(int id);                 // counts it and applies it
    void deleteEntrie(int id);              // only forgets the count
    int GetEntrieGetCount(int entrieid) const { return selectEntriesDic.get(entrieid, 0); }
    Dict<int, int>& getSelectEntriesDic() { return selectEntriesDic; }
    void setSelectEntriesDic(const Dict<int, int>& chosen) { selectEntriesDic = chosen; }
    List<int> getEquipList() const;         // chosen ones that raise an attribute
    int getEquipCount() const { return getEquipList().count(); }
    List<int> getFaBaoList() const;         // chosen ones that gave a skill
    int getFaBaoLv(int skillid) const;      // at least 1
    bool isStudySkill(int skillid) const;
    int getStudySkillCount() const;
    bool isSkillMaxLv(int skillid) const;   // all perks that complete it were taken
    static int getNeedExpToUpFightLv(int lv);
    int getNeedExpToUpFightLv() const { return getNeedExpToUpFightLv(lv); }
    void onAddYao();                        // heals a quarter
    void addPoSkillFabaoEntries(int id);    // a treasure perk
    Dict<int, List<fabaoEnteriesSelect>>& getPoSkillfabaoEntriesDic() { return PoSkillfabaoEntriesDic; }
    const List<fabaoEnteriesSelect>* getPoSkillSelectFaBaoEntries(int poEntriesId) const { return PoSkillfabaoEntriesDic.find(poEntriesId); }
    int getPoSkillFaBaoEntriesCount(int id) const;  // times that a treasure perk was chosen
    int getPoSkillFabaoLv2Entries(int skillid) const { return PoSkillFabaoLv2EntriesDic.get(skillid, 0); }

    // ---- Damage: charStatusDamage.cpp; heals and shields: charStatusHeals.cpp
    void onDamage(int64_t hate, Object* skillOwner = nullptr);  // one hit
    void OnDamagePerSecond(float percent);                      // lasting damage: percent of the maximum at each call
    void heal(float points);                // up to the maximum; nothing once it is defeated. The bar follows within a second
    void RestorePercentHp(float percent);   // of the maximum
    void onAddYaoJianMo();                  // heals 1 %
    void onAddHPForHero3();                 // heals 2 %
    void setHp(float newHp);                // only refreshes the bar
    void Hero7FangHuZhaoBaoZha();           // what the burst of hero 7's cover does to those around
    void strongOnGuide();                   // the newcomer's rescue: charStatusGuide.cpp
    void OnDueAnimationEndEventHandler(const std::string& type) { (void)type; }  // unused
    void AddShield(const Shared<ShieldData>& shield);  // one record for each source: it grows
    void SetShield(const Shared<ShieldData>& shield);  // or takes the new value
    float GetPlayerShield() const;
    void OnDamageToShield(float damage, int& remainDamage);  // remainDamage becomes what gets through all shields
    void CheckShieldActive();               // drops spent shields

    // ---- Death and revival
    void onDie();                           // by the hero's own drains
    void ReLive(bool bNiTianGaiMing);       // true: its hit box, closed by the caller, opens only 3 s later
    void toNetWorkRelive(int rebotime, int maxHP);  // revives after `rebotime` seconds
    bool waitsForRelive();                  // counts them; false: it isn't waiting
    void Vibrate();                         // the phone

    // ---- Timed effects and hooks
    void walkDuZhaoZe();                    // hero 7 leaves a poison cloud
    void checkSiXiangType();                // once a second: what hero 7's symbol does
    int getCurHero7SiXiangType() const { return curHero7SiXiangType; }
    void onKill50Monter();                  // at every 50th kill
    void onKill200Monter();                 // at every 200th
    void onKillSmallBossMonter();           // at each elite, and each boss of endless battles and of rooms
    void sendLeiQiuSkill();                 // thunder ball of hero 14
    int getLianJIRate() const;              // chance that a hit repeats, percent
    void Piaoxue(int value);                // a green number over the hero
};
