#pragma once
#include "core/pure/Goods.h"
#include "engine/data/FieldList.h"
#include "engine/object/Task.h"
#include "engine/ui/Controls.h"

class BuffManager;
class buffRander;
class charStatus;
class monsterStatus;

// The screen of a battle. It shows the fight's state and carries the battle's buttons; units, modes and the co-op
// layer tell it what changed.
//
// Panels of other features stand in its template and get messages: pausePanel, zijiSelectEntriesPanel "show";
// muzhuSelectEntriesPanel "show" (bool: against a disciple); selectZldgArea "showCloseButton"; guildFightInfo
// "UpdateTime" (float, s left) and "UpdateDamage" (GuildDamage); a partner's row "init" (CoopRoom::Member); bossBlood1 and 2
// "setBoss" (Ref<monsterStatus>). The map of the herb valley gets "OnClickExitCopy" and "OnClickBag". Of the hero's skills,
// 7701 gets "FlyBack", and 110 and 4010140 get "sendSkill".
class FightTopUI : public Component {
public:
    // ---- Header
    Ref<Text> txtLevel, txtTimes, txtDaoJiShiTimes;    // battle level, time gone, time until the boss
    Ref<Slider> expSlider;
    Ref<Text> txtKilled, txtGotMoney, txtIsStop;       // kills, coins, a line that stays empty
    Ref<Object> infiJiFenUI;                           // endless mode: its score
    Ref<Text> txtInfiJifen;

    // ---- Hero
    Ref<Text> txtHeroHP;
    Ref<Image> imgHeroHp, imgHeroShield;
    Ref<Object> imgDamageFlash;                        // red edges for a moment
    Ref<Object> imgFuHuo;                              // revivals that the boss has left
    Ref<Text> txtLeftFuHuoTimes;

    // ---- Boss
    Ref<Slider> bossSlider, bossHuDunSlider, fhzBossSlider;  // hit points, shield, force shield
    Ref<Text> txtBossHP, txtHuDun, txtBossFHZHP;
    Ref<Object> listBossBuff;

    // ---- Banners
    Ref<Object> armature, winArmature, Skill40904Armature, Skill89894Armature;  // a boss comes; won; two skills begin

    // ---- Pause and speed
    Ref<Button> btnPause, btnPause2, btnSpeed;         // btnPause2: unseen, a larger place to tap for the same
    Ref<Object> pausePanel;

    // ---- Battle log, damage records, pools
    Ref<Text> txtLog;
    Ref<Button> btnClearLog, btnLogCopy;               // the first one shows what was logged since its last press
    Ref<Button> btnHateRecode, btnSwitchHate;          // the second button: damage in all, or a second
    Ref<Object> panelHateRecode, listHateRecodeContent;
    Ref<Toggle> togHateRecode;                         // the records follow the battle
    Ref<Button> btnBulletTongJi;                       // pools with many objects, for developers
    Ref<Object> panelBulletTongJi, listBulletTongJi;

    // ---- Buffs of the hero
    Ref<Toggle> togCharBuff;                           // whether they are shown
    Ref<Object> listContent, buffInfoPanel;            // their icons; what a tapped one does
    Ref<Text> txtBuffInfo;

    // ---- Skill buttons
    Ref<Button> btnHeroSkill1;
    Ref<Image> heroSkillPowerProgressImage, heroSkillOK, heroSkillIcon, heroSkillBack;  // cooldown, mark that it is ready, picture, ground
    Ref<Toggle> togAutoHeroSkill;
    Ref<Image> hero18MingZuo6;                         // when hero 18 can revive again
    Ref<Button> btnShenBing;                           // divine weapon
    Ref<Image> shengbinPowerProgressImage, shengbinPowerProgressImageCD, shenbinOK, shenbinIcon, shenbinBack;  // energy, then as above
    Ref<Toggle> togAutoShenBin;
    Ref<Button> btnShenBing123;                        // ends the cast of weapon 123
    Ref<Button> btnHero20FullKill;                     // hero 20's strike at everyone, once a battle
    Ref<Button> btnBeenCharSkill;                      // stops the hero's skills, and lets them go on

    // ---- Perk pickers
    Ref<Button> btnMuZhuang, btnLingLiPengFa;          // at the training dummies; for a battle level whose perk waits
    Ref<Object> muzhuSelectEntriesPanel, zijiSelectEntriesPanel;  // which these two open

    // ---- Room dungeon
    Ref<Button> btnLeaveZLDG, btnOtherArea, btnBeiBao; // out of the dungeon, to the next room, bag
    Ref<Object> zldgBeiBaoPanel, zldglistContent;      // bag
    Ref<Object> selectZldgArea, selectZlsMap, zldgBuyUI;  // choice of rooms, map of points, shop
    Ref<Text> txtWeiXianDu;                            // danger level
    Ref<Slider> sliderWarnVal;                         // towards the next level
    Ref<Object> imgDamageBK, imgEye, imgMonsterIcon, imgMonsterIconBk;  // pictures about these figures; nothing changes them
    Ref<Text> txtLeftMonsterNumber, txtZlDGStageName;
    Ref<Image> getInZLDGItemIcon;                      // what was picked up
    Ref<Text> txtGetInZLDGItemName;
    Ref<Object> imgInfo, imgZhenLing;                  // coins and score; the rooms' figures, in their place

    // ---- Herb valley
    Ref<Button> btnExitCollect, btnBagCollect;
    Ref<Object> panelBagCollect, panelBagRoot;         // the bag and its list
    Ref<Object> panelCollectPointCount;                // herbs still to be collected:
    Ref<Text> textCollectPointNormal, textCollectPointPlus;  // ordinary and better ones

    // ---- Equipment tower
    Ref<Object> bossBlood1, bossBlood2;                // hit points of its bosses
    Ref<Object> equipCopyLeaveTime, equipCopyGuide;    // countdown to the way out, hint at the start

    // ---- Co-op
    Ref<Object> netHeroPanel, netHeroContent;          // the partners
    Ref<Object> netFailPanel, netSucessPane;
    Ref<Button> btnExitFailPanel, btnExitSucessPanel;

    // ---- Other modes
    Ref<Text> text_gameTime;                           // time left against a boss
    Ref<Object> guildFightInfo, qingTongZaiTask;       // time and score against the guild's boss; choice of the bronze boy's tasks
    Ref<Object> skill30101Progress;                    // nothing shows it yet
    Ref<Text> txtMonsterNumber, txtWaveingNumber;      // nor these: monsters there, waves come

    // ---- Shared with the battle
    Ref<Object> gameObjInfo, gameObjYaoGan;            // hints for newcomers; the one about the stick
    Ref<Toggle> togJiTuiMonster, togDropExp;           // hits push monsters back; they drop experience
    Ref<Button> btnDouYinRecodeing;                    // recording: hidden

    // ---- State. Times are in s, moments are those of flytimes.
    float flytimes = 0;                                // the screen's clock: stands while a panel holds the battle
    float gameSpeed = 1;                               // time scale that it keeps: 1 or 2
    float heroSkillCD = 10, lastStartHeroSkillTick = 0;  // cooldown, last press
    float MaxShenBinPOWER = 0, MaxShenBinCD = 0;       // what the divine weapon needs,
    float curShenBinPower = 0, curShenBinCD = 0;       // and what it has
    float lastAddShenBinPower = 0, shenBinDeploySkillTick = 0;  // last gain of energy, last cast
    std::optional<Dict<int, Ref<Object>>> shenbinSkill;  // skill objects of the cast under way
    float lastUpdateTick = 0;                          // last refresh
    float daojishiTick = 0;                            // last step of the countdown to the boss
    float lastCheckShowGetItemTick = 0;                // last find shown
    float MAXWarnValue = 1000;                         // danger points of a level
    List<ItemInfo> listAllGetItemInZLDG;               // picked up, not shown yet
    Dict<std::string, std::string> dicNetHeroDamage;   // by openid: what a partner has dealt
    Dict<int, Ref<buffRander>> dicBossBuffRander;      // by buff
    int leftTimerToLeaveCopy = 0;                      // s until the equipment tower ends by itself
    Ref<Object> gateObj;                               // way out that a disciple holds

    // ---- The screen itself: FightTopUI.cpp
    void loadUIAssert();                               // sets it up for the kind of stage
    void UIAutoReSize();                               // moves the records' button on less wide screens
    std::string GetFlyTimes() const;                   // "12:34": of this moment, which the screen tells a little later
    void ShowGameTime();
    void UpdateGameTime(float time);                   // s left
    void freshHateRecode();
    void freshBulletTongJi();
    void showEquipBuff();                              // adds the effects of equipment to the hero's buffs
    int getMAXZLDGDamageVal() const;                   // highest danger level
    void clearLog();                                   // only what is shown
    void showLog();                                    // adds all lines of game.listLog

    // ---- For the battle: FightTopUIServices.cpp
    void freshUI();                                    // kills, spoils and battle level
    void addKill();                                    // weapon 302 gains energy by it
    void showBossSlider();                             // of the stage's boss, and its banner
    void closeBossSlider();
    // val: share of the hit points. Co-op counts only what comes from the room's server.
    void freshBossHPSlider(float val, double hp, double maxhp, BuffManager* bfmanger, bool isFromNetSync);
    void showWinArmature();
    void showSkill40904StartArmature();
    void showSkill8989StartArmature();
    void showNPCFightSelectEntries();                  // perks before a duel with a disciple
    void showLinLiPenFa(bool bshow);                   // btnLingLiPengFa
    void showEquipGuide(float delayTimes);             // for so many s
    void showselectZldgArea();                         // where to go from a room
    void showQingTongZaiTask(Vec2 pos);                // pos: where the bronze boy comes
    void showTextMonsterInfo(int waveingNum, int MonsterNum);
    void showSkill3010Progress();

    // ---- For the hero
    void freshHeroHp(float hp, float maxhp);
    void freshShield(float shield, float maxhp);
    void onHeroDamage(float share);                    // a hit took this share of his hit points
    void freshZLDGBeiBao();

    // ---- For monsters and disciples. Texts and icons of a boss follow once a frame, however often it is hit.
    void freshBossBuff(BuffManager* bfmanager);
    void freshBossHuDunSlider(double hudunHP, double maxHP);   // shield
    void freshBossFHZHPSlider(float val, double hp, int64_t maxhp, BuffManager* bfmanger);  // force shield; val: share
    void showFangHuZhaoSlider(bool bshowFhzSlider);    // the force shield in place of the hit points, or back
    void showFuHuoTimes(float leftTimes);              // revivals that the boss has left
    void ShowBuffTips(int id);                         // what a buff does

    // ---- For the modes
    struct GuildDamage { double damage; float scale; };  // the score, and the formation's factor that is in it
    void showEquipBossBlood1(const Ref<monsterStatus>& sta);
    void showEquipBossBlood2(const Ref<monsterStatus>& sta);
    void showLeaveEquipCopyTime(int times);            // s
    void showEquipCopyWin();
    void freshCollectBag(const Dict<int, ItemInfo>& items);
    void freshCollectBag(const ItemInfo& info);        // one kind changed
    void freshCollectPoint(int normalCount, int plusCount);
    void hideSelectZLDG_ZLS();                         // selectZlsMap
    void ShowGuildFightInfo();
    void UpdateGuildFightDamage(double damage, float scale);
    void UpdateGuildFightTime(float time);

    // ---- For co-op
    void showNetHeroUI();
    void updateNetHeroHP(const std::string& openid, const std::string& damage);  // what that partner has dealt
    void showNetSuccess();
    void showNetFail();
    void showNetDelete() {}                            // the room is gone: nothing to show

    // ---- Skill buttons: HeroSkillButton.cpp, ShenBinButton.cpp
    void showHeroSKill();                              // its button, as a battle starts
    bool startHeroButton();                            // the hero's swords are gathered: the button is ready; false: none sends them
    void showShenBinSkill();                           // the same for the divine weapon
    void changeForm(const char* animation);            // of the hero: plays it, then lets the hero stand again
    void onBianShengEnd();                             // the change is over; the next two are the same
    void onChange1End() { onBianShengEnd(); }
    void onChange2End() { onBianShengEnd(); }

    FIELDS(txtLevel, txtTimes, txtDaoJiShiTimes, expSlider, txtKilled, txtGotMoney, txtIsStop, infiJiFenUI, txtInfiJifen, txtHeroHP,
           imgHeroHp, imgHeroShield, imgDamageFlash, imgFuHuo, txtLeftFuHuoTimes, bossSlider, bossHuDunSlider, fhzBossSlider, txtBossHP,
           txtHuDun, txtBossFHZHP, listBossBuff, armature, winArmature, Skill40904Armature, Skill89894Armature, btnPause, btnPause2,
           btnSpeed, pausePanel, txtLog, btnClearLog, btnLogCopy, btnHateRecode, btnSwitchHate, panelHateRecode, listHateRecodeContent,
           togHateRecode, btnBulletTongJi, panelBulletTongJi, listBulletTongJi, togCharBuff, listContent, buffInfoPanel, txtBuffInfo,
           btnHeroSkill1, heroSkillPowerProgressImage, heroSkillOK, heroSkillIcon, heroSkillBack, togAutoHeroSkill, hero18MingZuo6,
           btnShenBing, shengbinPowerProgressImage, shengbinPowerProgressImageCD, shenbinOK, shenbinIcon, shenbinBack, togAutoShenBin,
           btnShenBing123, btnHero20FullKill, btnBeenCharSkill, btnMuZhuang, btnLingLiPengFa, muzhuSelectEntriesPanel,
           zijiSelectEntriesPanel, btnLeaveZLDG, btnOtherArea, btnBeiBao, zldgBeiBaoPanel, zldglistContent, selectZldgArea, zldgBuyUI,
           txtWeiXianDu, sliderWarnVal, imgDamageBK, imgEye, imgMonsterIcon, imgMonsterIconBk, txtLeftMonsterNumber, txtZlDGStageName,
           getInZLDGItemIcon, txtGetInZLDGItemName, imgInfo, imgZhenLing, btnExitCollect, btnBagCollect, panelBagCollect, panelBagRoot,
           panelCollectPointCount, textCollectPointNormal, textCollectPointPlus, bossBlood1, bossBlood2, equipCopyLeaveTime,
           equipCopyGuide, netHeroPanel, netHeroContent, netFailPanel, netSucessPane, btnExitFailPanel, btnExitSucessPanel, text_gameTime,
           guildFightInfo, qingTongZaiTask, skill30101Progress, txtMonsterNumber, txtWaveingNumber, gameObjInfo, gameObjYaoGan,
           togJiTuiMonster, togDropExp, btnDouYinRecodeing)
    void shown() override;
    void started() override;
    void step() override;
    void frame() override;
    void hidden() override;

private:
    void flipAtSide(const Ref<Object>& panel);         // opens or closes one of the panels at the left
    void wirePanels();                                 // the three say what their buttons do
    void wireRooms();
    void wireSkills();
    void keepsChoice(Toggle& toggle, const std::string& key);  // keeps its setting from battle to battle, under that key
    void pause();
    void changeSpeed();
    void leaveRooms();
    void onGateTalkEnd(int answer);                    // by the disciple who stands at the way out

    void tickDanger();
    void showNextItem();
    void refresh();
    // False while the hero may cast nothing in the rooms: the refresh ends there, also that of his buffs.
    bool refreshShenBin();
    bool refreshHeroSkill();
    void refreshBuffs();
    void refreshHero18();                              // his karmic fire grows, and the wait for his revival is told
    void countDownToBoss();
    bool gaugesStand() const;                          // in the rooms, while the hero may cast nothing

    void showFor(const Ref<Object>& thing, float seconds);  // another call begins anew
    void tickLeave();                                  // each second of equipCopyLeaveTime
    void offerCoopExit(const Ref<Object>& panel, Button& exit, bool won);

    void pressHeroSkill();
    void pressShenBin();
    void endShenBin(bool byHand);                      // byHand: before its time
    void fullKill();                                   // btnHero20FullKill

    struct BossHP { double hp = 0, maxhp = 0; bool changed = false; };
    BossHP bossHP, bossFHZ;                            // hit points and force shield, for the next frame's texts
    std::string damageSoFar() const;                   // words behind the hit points, or none
    Ref<BuffManager> bossBuffs;                        // of the boss; to be shown in this frame
};

// A component that its owner knows by name alone; null when there is none.
Component* componentBelow(Object& top, std::string_view className);
