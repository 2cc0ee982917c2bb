#pragma once
#include "battle/flow/DelayAction.h"
#include "config/C.h"
#include "config/StageType.h"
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
    Ref<OggFade> oggBGM;                   // the battle's music
    Ref<Object> tilemap;                   // of the current map
    Ref<Object> cameraConfiner;            // carries the camera's shake
    Ref<Camera> cv;                        // the battle's camera
    Ref<HeroLight> playerLight;            // around the hero
    Ref<Object> player;                    // the hero's object
    Ref<Object> bossGO;                    // the boss that freshBossAndShowBossHP made; no other
    Ref<Object> netWorkPlayer;             // the partner's hero
    Ref<CharacteMotor> chMotor;            // moves the hero
    Ref<charStatus> chinfo;                // the hero's values
    Ref<simpleSkillSystem> chSkillSys;     // casts the hero's skills
    Ref<FightTopUI> topUI;                 // the battle's hud
    Ref<selectEntreisUI> selectUI;         // perks of a level
    Ref<BaoxiangUI> baoXiangUI;            // perks of a chest
    Ref<ScrollMap> scrollMap;              // lays the ground of a map without end
    Ref<Object> winUI, copyMapWinUI;       // results: of the road; of bosses and guild fights
    Ref<Object> InfiWinUI, ZLDGWinUI;      // of the endless tower; of the room dungeon
    Ref<Object> equipCopyUI, benMingCopyWinUI, shiJianWinUI;  // of the equipment tower, the treasure's defence and the boss trials
    Ref<Object> ZLDG_ZLS_WinUI;            // unused
    int freeResetSelectEntriesTimes = 0;   // free re-rolls of perks used in this fight
    OpenChoice offered;                    // perks that wait for the player's choice
    Ref<Object> loadingPanel;              // covers the battle until it begins

    // ---- Divine weapons and spoils of this fight
    List<Shared<shengbinLV>> listShenBingLv;  // worn
    Dict<int, shenbinAttr> dicShenBingAttr;  // their values, by weapon id
    List<getZhuangBeiInfo> dropZhuangBeilist;  // equipment won

    // ---- Room dungeon
    int curZLDGBuShu = 0;                  // rooms entered
    int curDamageVal = 1;                  // danger level
    float curWarnVal = 0;                  // points towards the next danger level
    float curAreaWarnVal = 0;              // points that the stay in this room brought; each room has a limit
    int curZldgStageId = 0;                // unused
    float lastEnterZldgMapTick = 0;        // when the room was entered or cleared, on the battle clock
    float lastCheckZldgNoMonster = 0;      // last look whether it is cleared, on the battle clock
    const zldg_stage* curZldgStage = nullptr;  // row of the room; null before the first
    Shared<npcInfo> curNpc;                // met in this room
    int curNpcStartType = 0;               // 1 on entering, 2 when the room is cleared, 3 at its gate
    int curNpcEventId = 0;                 // the disciple's talk
    Ref<Object> zldg_getrange;             // reach of gathering
    List<Shared<npcInfo>> curZldgNpcList;  // who may appear in this run
    bool curNpcStartType2Done = false;     // this fight room is cleared
    bool stageType2NpcDone = false;        // the talk of this room was held on entering, or in a gathering room
    Dict<int, int> dicZldgItems;           // bag of the run
    int curSteal = 0;                      // percent less to gather in this room: a disciple took it
    int curdguseritem = 0;                 // unused
    Ref<NpcStatus> helpNpcStatus, fightNpcStatus;  // beside the hero, and against it
    int CurLastNpcStroyId = 0;             // where the first talk ended
    bool hasFlashYuRen = false;            // the statue was among the rooms to draw from
    Ref<Object> mmnvLang;                  // merchant
    int curSelectTalkId = 0, curSelectTalkIndex = 0;  // the last step of a talk that ended, and the option chosen there

    // ---- Copy maps, co-op, boss affixes
    Ref<Object> objQingTongZai;            // entrance to the map's trial
    Ref<monsterStatus> netWorkBossMonsterStatus;  // the boss fought together
    double reduceBossHP_PER_SECOND = 0;    // damage to the shared boss, of the whole fight
    float lastReduceBossHPPerSecondTick = 0;  // s since the other players were last told
    Ref<Object> worldCanvas;               // for bars over units
    Ref<benmingCopyManager> benmingCopyScene;  // only during the treasure's defence
    Ref<GuildCopyManager> guildCopyManager;  // only during the fight with a guild's boss
    Dict<int, int> bossBuffDic;            // the boss's affixes, type: id in SD::bossBuffDic
    Dict<int, int> finsh_zlsStagePoint;    // unused
    int CurZLSStagePointId = 0;            // where the hero is on the endless map
    Dict<int, int> dicZLSFightMapNum;      // points cleared there, each with 1
    bool isZLSWuJingModel = false;         // the endless map in its endless form
    int ZLSWujingModelLiveBoCi = 0;        // endless waves survived

    // ---- Start: the fight begins when hero, map and bundles are ready
    bool damageList = false;               // unused
    std::string result;                    // "won" or "lost" once its window is open
    bool isWon = false;                    // the last boss has fallen: the fight can't be lost while the result is on its way
    bool isDecided() const;                // it is won, and nobody comes or leaves any more; a defence goes on
    bool inited = false;                   // the fight has begun
    bool initHeroed = false, initMap = false, initAB = false;  // ready: hero, map, bundles
    List<Ref<Object>> listStartMonster;    // actors of a scripted opening
    Ref<Object> nuhouHitFix;               // the great fish's roar, in the prologue
    bool createMonsterPrePooling = false;  // unused: nobody starts createMonsterPrePool, which clears it
    Dict<std::string, Ref<Object>> dicMonsterPreTemplate;  // unused
    Ref<Object> heroModel;                 // the figure below `player`
    List<Ref<Object>> listAllFollowNpc;    // pet and maid
    Ref<TileScene> curtilescent;           // the current map
    std::string lstMapName;                // template of the current map
    List<Shared<wave>> listallWave;        // still to come
    List<Shared<Waveing>> listWaveing;     // under way
    bool isNoRangeMap = true;              // the map has no end
    bool bCanSelectEntries = true;         // perks may be offered

    // ---- Running
    List<DelayAction> lstDelayAction;      // one a step is done
    double lastSelectEntriesTick = 0;      // GameManager.flyTimes of the last choice of perks, after which nothing hurts for a moment
    float flyTimes = 0;                    // the battle clock, s: stands still while a panel holds the battle
    // On the battle clock: the last pass over the waves, healing, snapshot and search for enemies.
    float lastFreshTick = 0, lastHPRecover = 0, lastRecoveingTick = 0, lastFindTargets = 0;
    List<Ref<Object>>& listFindTargets = battleField.targets;  // enemies, nearest first
    Vec2 vec, vec1;                        // lower left and upper right of the view when it was last looked at
    bool haveFeiJian = false;              // the hero wears a natal sword, and stands as if riding it
    Ref<Object> yujianObj;                 // the sword under the hero; some fly beside him instead
    bool bBossWaveHaveFresh = false;       // the boss's wave has begun
    int freshNumOnThisFrame = 0;           // monsters added to listGenerateList in this pass
    List<Shared<generateInfo>> listGenerateList;  // monsters to be made
    bool bruning = false;                  // GenerateMonster is running
    Ref<NpcStatus> curFightNpc;            // disciple at the hero's side
    Ref<Object> followCM;                  // what the camera follows on its ways
    FIELDS(oggBGM, cameraConfiner, cv, playerLight, player, netWorkPlayer, chMotor, chinfo, chSkillSys, topUI, selectUI, baoXiangUI, winUI,
           copyMapWinUI, InfiWinUI, ZLDGWinUI, equipCopyUI, benMingCopyWinUI, shiJianWinUI, loadingPanel, worldCanvas, followCM)
    void made() override;
    void started() override;
    void step() override;                  // FightCtrlTick.cpp
    void destroyed() override;

    // ---- Asking
    const stage& curStage() const;         // row of the stage fought, until its result is shown; every hit may ask
    bool isZLDG() const { return curStage().type == StageType::Rooms; }  // room dungeon or endless map
    bool isZLDG_ZLS() const { return isZLDG() && curStage().id == 92000; }  // endless map
    bool isNetWorkCopyMap() const;         // a boss fought together
    bool isSpeedMode() const;              // the player chose double speed
    bool is2XSpeed() const { return isSpeedMode(); }
    bool isHPRecove100ing() const;         // hero 4 is played, who may heal a hundredfold
    bool IsNoRangeMap() const { return isNoRangeMap; }
    Ref<CharacteMotor> getMotor() const { return chMotor; }
    Ref<Object> getPlayer() const { return player; }
    Ref<charStatus> getCharStatus() const { return chinfo; }
    Ref<simpleSkillSystem> getSkillSys() const { return chSkillSys; }
    Ref<monsterStatus> getNetWorkBossMonsterStatus() const { return netWorkBossMonsterStatus; }
    Ref<NpcStatus> getCurFightNpc() const { return curFightNpc; }
    Vec2 getPlayerMoveDir() const;         // where skills without a target aim
    Vec2 getPlayerMoveDir2D() const { return getPlayerMoveDir(); }
    bool getPlayerIsRight() const;         // the hero faces right
    double GetBossGoMaxHP() const;         // of bossGO; 0 without it
    const List<Ref<Object>>& getLastFindTargets() const { return listFindTargets; }
    const List<Ref<Object>>& findScreenRangMonter(float range);  // all enemies at any range, nearest first; good until the next search
    int getEnemyLeftCount() const;         // on the field, also those that lie dying
    bool isAllEnEmyDie() const;            // none on the field has hit points left
    bool getIsZLDGAllMosterBeenKilled();   // no enemy is left or to come; the hud shows how many are left
    bool isyujian() const { return haveFeiJian; }

    // ---- Small ones
    void addDelayAction(float seconds, std::function<void()> action, const Ref<Object>& owner = {}) {
        lstDelayAction.push_back(DelayAction(seconds, std::move(action), owner));
    }
    Task DelayToInvoke(std::function<void()> action, float delaySeconds);  // stands still while the game does
    void checkPickDropItem();              // a monster was killed: freshUI()
    void addCharStatusHP(int hp);          // heals the hero
    void yujianLeft();                     // turns the sword under the hero
    void yujianRight();
    // val: the share that is left, 0 to 1; isFromNetSync: told by the co-op server. In a fight together only that counts.
    void freshBossHPSlider(float val, double hp, double maxhp, BuffManager* bfmanager, bool isFromNetSync);
    void startQingTongZaiTask(Vec2 pos);   // the map's trial begins
    void addKill();                        // an enemy has died
    void saveRecoveing();                  // the snapshot, unless this kind of battle can't be taken up again
    void clearOnFightEnd();                // just before the scene is left
    static std::string swordTemplate();    // of the natal sword that is worn

    // ---- Loading and set-up
    Task loadAB();                         // bundles, hero and map
    Task loadFightMustResource();          // fills the pools with what the first seconds need
    Task createMonsterPrePool(std::string monsterPre, int initCount);  // so many monsters of a template, one a frame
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
    Task GenerateMonster();                // makes those of listGenerateList
    int getMaxMonsterNumOn() const;        // with so many alive no ordinary monster comes
    // More waves: `waveIds` as in the column `wave` of the stages, or one id, which comes at once. The boosts are in percent.
    void addMonsterWave(std::string_view waveIds, int HPAtton, int speedAtton, int hateAtton);
    void addMonsterWave(int waveId, int HPAtton, int speedAtton, int hateAtton);
    // An enemy that goes for targetUnit; null when there is no such template. With a wave it is stronger by that wave's percents.
    Object* freshMonsterOnPostion(const Shared<Waveing>& wving, int monsterId, Vec2 pos, Object* targetUnit);
    Object* freshMonsterOnPostion(int monsterId, Vec2 pos, Object* targetUnit);  // without timeline, danger and a boss's multipliers
    Object* freshMonsterOnPostion(const recoveMonster& saved);  // as the snapshot holds it
    // An enemy of the table npc_monsterinfo. It always goes for the hero: targetUnit is unused.
    Object* freshNPCMonsterOnPostion(const Shared<Waveing>& wving, int NPCID, Vec2 pos, Object* targetUnit);
    void freshBossAndShowBossHP();         // makes the boss of the stage's row, and those who stand by it
    void freshSmallMuZhuang(const Object& monsterCenter, float ra);  // a ring of training dummies, ra: its radius
    static Vec2 getMapBianYuanRandPos(Vec2 topleft, Vec2 downright);  // beyond an edge of the map, by chance
    Ref<NpcStatus> freshFightNpc(const Shared<npcInfo>& npc, Vec2 pos);  // the disciple at the hero's side
    // Any disciple; isFightNPC: that one, who brings her divine abilities. z is unused.
    Ref<NpcStatus> freshNpc(const Shared<npcInfo>& npc, float x, float y, float z, bool isEnemy, bool isFightNPC);

    // ---- Boss affixes, co-op
    void AddBossBuffs(std::string_view strBuffs);  // affixes, ids joined by ","
    const bossBuff* getBossBuff(int type) const;  // null when this fight has none of that type
    void accrualReduceBOSSHPperSeconde(double reduceDamage);  // damage to the shared boss: the other players hear of it once a second

    // ---- Room dungeon
    // The next room, and the disciple met there, if any: when she speaks (as curNpcStartType) and her talk.
    void enterZldg(const zldg_stage& room, const Shared<npcInfo>& npc, int starttype, int eventid);
    void dealZLDGNpcTalk(int storyId);     // does what the last step of her talk says
    void dealZLDGNpcTalk1400(int storyId);  // the same after a challenge, talk 1400
    void onNPCDieInZLDG(NpcStatus& npc);
    void onCharDieInZLDG(bool inDuel);     // inDuel: as he fell; she may have fallen since
    void onBossDieInZlDG(monsterStatus& monster);
    void dropNpc(NpcStatus& npc);          // a disciple loses something
    const zldg_reward* getZLDGReward(int type) const;  // type 2: of a boss, 3: of a disciple; null when this danger level has none
    void onEndZldg(bool bwin);             // the run is over
    void addZldgItem(int id, int count);
    void addZldgItem(std::string_view items);  // "id:count,id:count"
    int getZldgItemCount(int id) const { return dicZldgItems.get(id, 0); }
    void reduceZldgItem(int id, int count = 1);
    void saveZLDGItem();                   // gives the bag to the player
    void setCurZLSStagePointId(int pointID) { CurZLSStagePointId = pointID; }
    bool canSelectPoint(int pointID) const;  // on the endless map: a way leads there from where the hero is
    void showSelectArea(bool bshow);       // the button to the next room

    // ---- Perks
    void freshUI();                        // redraws the hud, and offers perks when a battle level is reached
    void showBaoXiang();                   // opens a chest of perks
    void selectEntrie(int id);             // the perk chosen at a new battle level
    void selectEntrieBaoXiang(const entries* first, const entries* second, const entries* third);  // out of a chest; null: not taken
    void setWuDi(float seconds);           // nothing hurts the hero for so long

    // ---- Talks and results
    void showGuideTalk1(int eventid, std::function<void()> ac);  // a dialogue, then ac
    void showGuide4();                     // the fourth hint for newcomers, for some seconds
    void showWin(bool isWin);              // of the road
    void showCopyMapWin(bool isWin, double bossMaxHP);  // bossMaxHP: 0 without a boss; of a guild's boss the damage done
    void showShiJianWin(bool isWin, double bossMaxHP);  // of the boss trials
    void showInfiWin(bool isWin);          // of the endless tower
    void showEquipCopyWin(bool isWin);     // of the equipment tower
    // Of the treasure's defence. Rewards: "id:count,id:count"; randRewards come by chance.
    void showBenMingCopyWin(bool isWin, const std::string& rewards, const std::string& randRewards);
    void showwinArmature();                // banner of a victory
    void showSkill40904Armature();         // of that divine ability
    void showHero8090Armature();           // of hero 8989, whatever its name

    // ---- Camera; its distance is half the height that it shows
    float usualDistance = C::DefCameraDistance;        // in this battle, unless an art draws the camera back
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
    void SkillShakeScreen(float seconds);  // shakes the camera
    void CMShake();                        // the same for a hit: weaker and short
    void onUseShengTongSkill() { CMShake(); }

private:
    void giveUp(const std::string& why);   // the fight can't be: back to the mountain
    Task playPrologue();                   // the scene after the second stage; it ends at the hub
    void buildWaves();                     // fills listallWave
    void learn(int skill);                 // with the perk that goes with it
    void learnMissing(int skill);          // the same, unless the hero has the skill
    void learnDivineAbilities();
    void dressHero();                      // the figure of hero and skin
    void hangUpBlood();                    // the bar at the hero's feet
    void callPet();
    void callDisciples();
    void startFight();                     // once all is ready, also for a fight that goes on
    void callCompanions();                 // maid and talisman
    void useWeapons();                     // what divine weapons do from the start
    void startNewFight();
    void openTalk(std::function<void()> then);  // at its end, or at once without one
    void offerFirstPerks();
    void startBossStage();
    void setUpMode();                      // what the kind of stage adds
    void dropSoon(std::function<int()> count);  // so many orbs of experience about the hero
    bool onGuildQuest() const;             // the stage is the timed boss of a guild's quest
    void startRooms();                     // a run through the room dungeon
    void checkRoom();                      // goes on when the room is cleared
    bool goesOn() const;                   // what is kept of this stage is a fight, not only redraws of the gift before it
    void takeUpLimits();                   // what that fight gave already; called before the hero learns anything
    bool restoreFight();                   // all else of that fight; false: there is none to go on with
    void runDelayed();
    void recoverHp();                      // a second's worth
    void gainSwordQi();
    void checkTimeLimits();                // also when the boss's music begins

    mutable const stage* stageRow = nullptr;  // what curStage found last
};

void addLog(std::string_view line);        // to the battle's log, with the time

void takeUpCounts();                       // kills, finds and levels of the fight that was broken off
