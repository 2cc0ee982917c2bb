#pragma once
#include "battle/flow/DelayAction.h"
#include "config/Stages.h"
#include "core/Targets.h"
#include "core/pure/Goods.h"
#include "engine/data/FieldList.h"
#include "engine/object/Task.h"
#include "engine/object/Tween.h"
#include "state/GameRuning.h"
#include "state/records/Battle.h"

class BaoxiangUI;
class BuffManager;
class Camera;
class CharacteMotor;
class Collider;
class FightTopUI;
class GuildCopyManager;
class HeroLight;
class NpcStatus;
class OggFade;
class ScrollMap;
class TileScene;
class benmingCopyManager;
class charStatus;
class monsterStatus;
class selectEntreisUI;
class simpleSkillSystem;
struct Waveing;
struct bossBuff;
struct entries;
struct generateInfo;
struct npcInfo;
struct recoveMonster;
struct shengbinLV;
struct wave;
struct zldg_reward;
struct zldg_stage;

// The battle: one of them lives as long as the scene "Main", as game.fightCtrl. It loads what a fight needs, sets up
// hero and map, and then runs it step by step. Every monster on the field is a child of its object.
class FightCtrl : public Component {
public:
    static constexpr int rank = Rank::Controller;

    // ---- The scene
    Ref<OggFade> oggBGM;
    Ref<Object> tilemap;                   // of the current map
    Ref<Object> cameraConfiner;            // carries the camera's shake
    Ref<Camera> cv;
    Ref<HeroLight> playerLight;
    Ref<Object> player;                    // the hero's object
    Ref<Object> bossGO;                    // the boss that freshBossAndShowBossHP made; no other
    Ref<Object> netWorkPlayer;             // the partner's hero
    Ref<CharacteMotor> chMotor;
    Ref<charStatus> chinfo;
    Ref<simpleSkillSystem> chSkillSys;
    Ref<FightTopUI> topUI;
    Ref<selectEntreisUI> selectUI;         // perks of a level
    Ref<BaoxiangUI> baoXiangUI;            // perks of a chest
    Ref<ScrollMap> scrollMap;
    Ref<Object> winUI, copyMapWinUI, InfiWinUI, ZLDGWinUI, ZLDG_ZLS_WinUI, equipCopyUI, benMingCopyWinUI, shiJianWinUI;  // results
    int freeResetSelectEntriesTimes = 0;   // free re-rolls of perks used in this fight
    OpenChoice offered;
    Ref<Object> loadingPanel;

    // ---- Divine weapons and spoils of this fight
    List<Shared<shengbinLV>> listShenBingLv;
    Dict<int, shenbinAttr> dicShenBingAttr;  // by weapon
    List<getZhuangBeiInfo> dropZhuangBeilist;

    // ---- Room dungeon
    int curZLDGBuShu = 0;                  // rooms entered
    int curDamageVal = 1;                  // danger level
    float curWarnVal = 0;                  // points towards the next
    float curAreaWarnVal = 0;              // points gathered in this room
    int curZldgStageId = 0;                // unused
    float lastEnterZldgMapTick = 0;        // battle clock
    float lastCheckZldgNoMonster = 0;      // battle clock
    const zldg_stage* curZldgStage = nullptr;
    Shared<npcInfo> curNpc;                // met in this room
    int curNpcStartType = 0;               // 1 on entering, 2 when the room is cleared, 3 at its gate
    int curNpcEventId = 0;
    Ref<Object> zldg_getrange;             // reach of gathering
    List<Shared<npcInfo>> curZldgNpcList;  // who may appear in this run
    bool curNpcStartType2Done = false, stageType2NpcDone = false;
    Dict<int, int> dicZldgItems;           // bag of the run
    int curSteal = 0;                      // percent of the room's finds that a disciple takes
    int curdguseritem = 0;                 // unused
    Ref<NpcStatus> helpNpcStatus, fightNpcStatus;  // beside the hero, and against it
    int CurLastNpcStroyId = 0;             // where the first talk ended
    bool hasFlashYuRen = false;            // the fisherman was there
    Ref<Object> mmnvLang;                  // merchant
    int curSelectTalkId = 0, curSelectTalkIndex = 0;  // the last step of a talk that ended, and the option chosen there

    // ---- Copy maps, co-op, boss affixes
    Ref<Object> objQingTongZai;            // entrance to the map's trial
    Ref<monsterStatus> netWorkBossMonsterStatus;
    double reduceBossHP_PER_SECOND = 0;    // damage to the shared boss
    float lastReduceBossHPPerSecondTick = 0;  // s since the other players were last told
    Ref<Object> worldCanvas;               // for bars over units
    Ref<benmingCopyManager> benmingCopyScene;
    Ref<GuildCopyManager> guildCopyManager;
    Dict<int, int> bossBuffDic;            // affix type: row
    Dict<int, int> finsh_zlsStagePoint;    // unused
    int CurZLSStagePointId = 0;            // point of the dungeon's map
    Dict<int, int> dicZLSFightMapNum;      // points fought already
    bool isZLSWuJingModel = false;         // the endless map in its endless form
    int ZLSWujingModelLiveBoCi = 0;        // endless waves survived

    // ---- Start: the fight begins when hero, map and bundles are ready
    bool damageList = false;               // unused
    std::string result;                    // "won" or "lost" once its window is open
    bool isWon = false;                    // the last boss has fallen: the fight can't be lost while the result is on its way
    bool isDecided() const;                // it is won, and nobody comes or leaves any more; a defence goes on
    bool inited = false, initHeroed = false, initMap = false, initAB = false;
    List<Ref<Object>> listStartMonster;    // actors of a scripted opening
    Ref<Object> nuhouHitFix;               // the great fish's roar, in the prologue
    bool createMonsterPrePooling = false;  // createMonsterPrePool runs
    Dict<std::string, Ref<Object>> dicMonsterPreTemplate;  // unused
    Ref<Object> heroModel;
    Ref<TileScene> curtilescent;           // the current map
    List<Ref<Object>> listAllFollowNpc;    // companions
    std::string lstMapName;                // its template
    List<Shared<wave>> listallWave;        // still to come
    List<Shared<Waveing>> listWaveing;     // under way
    bool isNoRangeMap = true;              // the map has no end
    bool bCanSelectEntries = true;         // perks may be offered

    // ---- Running
    List<DelayAction> lstDelayAction;
    double lastSelectEntriesTick = 0;      // GameManager.flyTimes of the last choice of perks, after which nothing hurts for a moment
    float flyTimes = 0;                    // the battle clock, s: stands still while a panel holds the battle
    float lastFreshTick = 0, lastHPRecover = 0, lastRecoveingTick = 0, lastFindTargets = 0;  // on the battle clock
    List<Ref<Object>>& listFindTargets = battleField.targets;  // enemies, nearest first
    Vec2 vec, vec1;                        // lower left and upper right of the view when it was last looked at
    bool haveFeiJian = false;              // the hero rides its natal sword
    Ref<Object> yujianObj;                 // the sword under the hero
    bool bBossWaveHaveFresh = false;       // the boss's wave has begun
    int freshNumOnThisFrame = 0;           // monsters asked for in this pass
    List<Shared<generateInfo>> listGenerateList;  // monsters to be made
    bool bruning = false;                  // GenerateMonster runs
    Ref<NpcStatus> curFightNpc;            // disciple at the hero's side
    Ref<Object> followCM;                  // what the camera follows on its ways
    FIELDS(oggBGM, cameraConfiner, cv, playerLight, player, netWorkPlayer, chMotor, chinfo, chSkillSys, topUI, selectUI, baoXiangUI, winUI,
           copyMapWinUI, InfiWinUI, ZLDGWinUI, equipCopyUI, benMingCopyWinUI, shiJianWinUI, loadingPanel, worldCanvas, followCM)
    void made() override;
    void started() override;
    void step() override;                  // FightCtrlTick.cpp
    void destroyed() override;

    // ---- Asking
    const stage& curStage() const;         // row of the stage fought; every hit may ask
    bool isZLDG() const { return curStage().type == 6; }  // room dungeon
    bool isZLDG_ZLS() const { return isZLDG() && curStage().id == 92000; }  // with a map of points
    bool isNetWorkCopyMap() const;         // a boss fought together
    bool isSpeedMode() const;
    bool is2XSpeed() const { return isSpeedMode(); }
    bool isHPRecove100ing() const;         // hero 4 is played, who may heal a hundredfold
    bool IsNoRangeMap() const { return isNoRangeMap; }
    Ref<CharacteMotor> getMotor() const { return chMotor; }
    Ref<Object> getPlayer() const { return player; }
    Ref<charStatus> getCharStatus() const { return chinfo; }
    Ref<simpleSkillSystem> getSkillSys() const { return chSkillSys; }
    Ref<monsterStatus> getNetWorkBossMonsterStatus() const { return netWorkBossMonsterStatus; }
    Ref<NpcStatus> getCurFightNpc() const { return curFightNpc; }
    Vec2 getPlayerMoveDir() const;
    Vec2 getPlayerMoveDir2D() const { return getPlayerMoveDir(); }
    bool getPlayerIsRight() const;         // the hero faces right
    double GetBossGoMaxHP() const;         // 0 without a boss
    const List<Ref<Object>>& getLastFindTargets() const { return listFindTargets; }
    const List<Ref<Object>>& findScreenRangMonter(float range);  // all enemies at any range, nearest first; good until the next search
    int getEnemyLeftCount() const;
    bool isAllEnEmyDie() const;
    bool getIsZLDGAllMosterBeenKilled();
    bool isyujian() const { return haveFeiJian; }

    // ---- Small ones
    void addDelayAction(float seconds, std::function<void()> action, const Ref<Object>& owner = {}) {
        lstDelayAction.push_back(DelayAction(seconds, std::move(action), owner));
    }
    Task DelayToInvoke(std::function<void()> action, float delaySeconds);  // scaled time
    void checkPickDropItem();              // a drop was picked up
    void addCharStatusHP(int hp);
    void yujianLeft();
    void yujianRight();
    void freshBossHPSlider(float val, double hp, double maxhp, BuffManager* bfmanager, bool isFromNetSync);
    void startQingTongZaiTask(Vec2 pos);
    void addKill();
    void saveRecoveing();                  // the snapshot, unless this kind of battle can't be taken up again
    void clearOnFightEnd();                // just before the scene is left
    static std::string swordTemplate();    // of the natal sword that is worn

    // ---- Loading and set-up
    Task loadAB();                         // bundles, hero and map
    Task loadFightMustResource();
    Task createMonsterPrePool(std::string monsterPre, int initCount);
    void gotoStage(int stageid);           // within the running scene
    void initHero();
    void initFightMap();
    Object* InitStartMonster(std::string_view monsterPrade, Vec2 pos, bool isRight);  // an actor; isRight: on the right side
    void onInitialize();                   // opening of the ascension stages

    // ---- What stays with the hero for the whole fight
    void initZhengFa();                    // natal sword, halos, formations
    void initShiNv();                      // maid of hero 2
    void init8766ShiNv();                  // maid of heroes 8766 and 16
    int64_t attonHateByFightLv(int64_t initHate) const;  // damage that grows with the battle level

    // ---- Waves and monsters
    void FreshMonster();                   // one pass over the waves
    Task GenerateMonster();
    int getMaxMonsterNumOn() const;
    void addMonsterWave(std::string_view waveIds, int HPAtton, int speedAtton, int hateAtton);
    void addMonsterWave(int waveId, int HPAtton, int speedAtton, int hateAtton);
    // Null when there is no such template.
    Object* freshMonsterOnPostion(const Shared<Waveing>& wving, int monsterId, Vec2 pos, Object* targetUnit);
    Object* freshMonsterOnPostion(int monsterId, Vec2 pos, Object* targetUnit);
    Object* freshMonsterOnPostion(const recoveMonster& saved);
    Object* freshNPCMonsterOnPostion(const Shared<Waveing>& wving, int NPCID, Vec2 pos, Object* targetUnit);
    void freshBossAndShowBossHP();
    void freshSmallMuZhuang(const Object& monsterCenter, float ra);  // a ring of training dummies
    static Vec2 getMapBianYuanRandPos(Vec2 topleft, Vec2 downright);  // beyond an edge of the map
    Ref<NpcStatus> freshFightNpc(const Shared<npcInfo>& npc, Vec2 pos);
    Ref<NpcStatus> freshNpc(const Shared<npcInfo>& npc, float x, float y, float z, bool isEnemy, bool isFightNPC);

    // ---- Boss affixes, co-op
    void AddBossBuffs(std::string_view strBuffs);
    const bossBuff* getBossBuff(int type) const;  // null when this fight has none of that type
    void accrualReduceBOSSHPperSeconde(double reduceDamage);

    // ---- Room dungeon
    void enterZldg(const zldg_stage& stage, const Shared<npcInfo>& npc, int starttype, int eventid);
    void dealZLDGNpcTalk(int storyId);
    void dealZLDGNpcTalk1400(int storyId);
    void onNPCDieInZLDG(NpcStatus& npc);
    void onCharDieInZLDG();
    void onBossDieInZlDG(monsterStatus& monster);
    void dropNpc(NpcStatus& npc);
    const zldg_reward* getZLDGReward(int type) const;
    void onEndZldg(bool bwin);
    void addZldgItem(int id, int count);
    void addZldgItem(std::string_view items);  // "id:count,id:count"
    int getZldgItemCount(int id) const { return dicZldgItems.get(id, 0); }
    void reduceZldgItem(int id, int count = 1);
    void saveZLDGItem();                   // gives the bag to the player
    void setCurZLSStagePointId(int pointID) { CurZLSStagePointId = pointID; }
    bool canSelectPoint(int pointID) const;
    void showSelectArea(bool bshow);

    // ---- Perks
    void freshUI();                        // and offers perks when a level is reached
    void showBaoXiang();
    void selectEntrie(int id);
    void selectEntrieBaoXiang(const entries* first, const entries* second, const entries* third);
    void setWuDi(float seconds);           // nothing hurts the hero for so long

    // ---- Talks and results
    void showGuideTalk1(int eventid, std::function<void()> ac);
    void showGuide4();
    void showWin(bool isWin);
    void showCopyMapWin(bool isWin, double bossMaxHP);
    void showShiJianWin(bool isWin, double bossMaxHP);
    void showInfiWin(bool isWin);
    void showEquipCopyWin(bool isWin);
    void showBenMingCopyWin(bool isWin, const std::string& rewards, const std::string& randRewards);
    void showwinArmature();
    void showSkill40904Armature();
    void showHero8090Armature();

    // ---- Camera; its distance is half the height that it shows
    float getCVOrthographicSize() const;
    void setCameraConfiner(const Collider& polygon);
    void fixCamra();                       // notes the corners of the view
    Vec2 getCamraVec(int type) const { return type == 1 ? vec : vec1; }  // 1: lower left, else upper right
    void setCVFollow(const Ref<Object>& to, float seconds, std::function<void()> ac = {});  // the camera goes there from the hero
    void setCVFollow(const Ref<Object>& from, const Ref<Object>& target, float seconds, std::function<void()> ac = {});
    Task showFall(Ref<Object> boss);       // the camera looks at the boss as it dissolves, then at what was seen before
    void setCVFollowLight(float radius, float seconds, bool stays);  // followCM's light, to that radius; stays: it isn't put out then
    Task setCameraDistance(float distance, float step);  // by that step every 0.05 s, until it is reached or passed
    void setCamaraDistanceTween(float distance, float seconds, Ease ease = Ease::OutQuad);
    void SkillShakeScreen(float seconds);
    void CMShake();                        // a hit
    void onUseShengTongSkill() { CMShake(); }


private:
    void giveUp(const std::string& why);   // the fight can't be: back to the mountain
    Task playPrologue();                   // the scene after the second stage; it ends at the hub
    void buildWaves();
    void learn(int skill);                 // with the perk that goes with it
    void learnMissing(int skill);
    void learnDivineAbilities();
    void dressHero();
    void hangUpBlood();
    void callPet();
    void callDisciples();
    void startFight();
    void callCompanions();
    void useWeapons();
    void startNewFight();
    void openTalk(std::function<void()> then);  // at its end, or at once without one
    void offerFirstPerks();
    void startBossStage();
    void setUpMode();
    void dropSoon(std::function<int()> count);  // so many orbs of experience
    void startRooms();                     // a run through the room dungeon
    void checkRoom();
    bool goesOn() const;                   // what is kept of this stage is a fight, not only redraws of the gift before it
    void takeUpLimits();                   // what that fight gave already; called before the hero learns anything
    bool restoreFight();                   // all else of that fight; false: there is none to go on with
    void runDelayed();
    void recoverHp();
    void gainSwordQi();
    void checkTimeLimits();

    mutable const stage* stageRow = nullptr;
};

void addLog(std::string_view line);        // to the battle's log, with the time

void takeUpCounts();                    // kills, finds and levels of the fight that was broken off
