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
// "UpdateTime" (float) and "UpdateDamage" (GuildDamage); a partner's row "init" (CoopRoom::Member); bossBlood1 and 2
// "setBoss" (Ref<monsterStatus>). The map of a herb dungeon gets "OnClickExitCopy". Of the hero's skills, 7701 gets
// "FlyBack", and 110 and 4010140 get "sendSkill".
class FightTopUI : public Component {
public:
    // ---- Header
    Ref<Text> txtLevel, txtTimes, txtDaoJiShiTimes;    // battle level, time gone, time until the boss
    Ref<Slider> expSlider;
    Ref<Text> txtKilled, txtGotMoney, txtIsStop;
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
    Ref<Button> btnPause, btnPause2, btnSpeed;
    Ref<Object> pausePanel;

    // ---- Battle log, damage records, pools
    Ref<Text> txtLog;
    Ref<Button> btnClearLog, btnLogCopy;
    Ref<Button> btnHateRecode, btnSwitchHate;          // the second button: damage in all, or a second
    Ref<Object> panelHateRecode, listHateRecodeContent;
    Ref<Toggle> togHateRecode;
    Ref<Button> btnBulletTongJi;
    Ref<Object> panelBulletTongJi, listBulletTongJi;

    // ---- Buffs of the hero
    Ref<Toggle> togCharBuff;
    Ref<Object> listContent, buffInfoPanel;
    Ref<Text> txtBuffInfo;

    // ---- Skill buttons
    Ref<Button> btnHeroSkill1;
    Ref<Image> heroSkillPowerProgressImage, heroSkillOK, heroSkillIcon, heroSkillBack;
    Ref<Toggle> togAutoHeroSkill;
    Ref<Image> hero18MingZuo6;                         // whether hero 18 can revive
    Ref<Button> btnShenBing;                           // divine weapon
    Ref<Image> shengbinPowerProgressImage, shengbinPowerProgressImageCD, shenbinOK, shenbinIcon, shenbinBack;
    Ref<Toggle> togAutoShenBin;
    Ref<Button> btnShenBing123;                        // ends the cast of weapon 123
    Ref<Button> btnHero20FullKill;
    Ref<Button> btnBeenCharSkill;                      // the hero casts nothing

    // ---- Perk pickers
    Ref<Button> btnMuZhuang, btnLingLiPengFa;
    Ref<Object> muzhuSelectEntriesPanel, zijiSelectEntriesPanel;

    // ---- Room dungeon
    Ref<Button> btnLeaveZLDG, btnOtherArea, btnBeiBao;
    Ref<Object> zldgBeiBaoPanel, zldglistContent;      // bag
    Ref<Object> selectZldgArea, selectZlsMap, zldgBuyUI;  // choice of rooms, map of points, shop
    Ref<Text> txtWeiXianDu;                            // danger level
    Ref<Slider> sliderWarnVal;
    Ref<Object> imgDamageBK, imgEye, imgMonsterIcon, imgMonsterIconBk;
    Ref<Text> txtLeftMonsterNumber, txtZlDGStageName;
    Ref<Image> getInZLDGItemIcon;                      // what was picked up
    Ref<Text> txtGetInZLDGItemName;
    Ref<Object> imgInfo, imgZhenLing;

    // ---- Herb dungeon
    Ref<Button> btnExitCollect, btnBagCollect;
    Ref<Object> panelBagCollect, panelBagRoot, panelCollectPointCount;
    Ref<Text> textCollectPointNormal, textCollectPointPlus;

    // ---- Equipment tower
    Ref<Object> bossBlood1, bossBlood2, equipCopyLeaveTime, equipCopyGuide;

    // ---- Co-op
    Ref<Object> netHeroPanel, netHeroContent, netFailPanel, netSucessPane;
    Ref<Button> btnExitFailPanel, btnExitSucessPanel;

    // ---- Other modes
    Ref<Text> text_gameTime;                           // time left
    Ref<Object> guildFightInfo, qingTongZaiTask, skill30101Progress;
    Ref<Text> txtMonsterNumber, txtWaveingNumber;

    // ---- Shared with the battle
    Ref<Object> gameObjInfo, gameObjYaoGan;            // hints for newcomers; the one about the stick
    Ref<Toggle> togJiTuiMonster, togDropExp;           // hits push monsters back; they drop experience
    Ref<Button> btnDouYinRecodeing;                    // recording: hidden

    // ---- State. Seconds are those of flytimes.
    float flytimes = 0;                                // the screen's clock: stands while a panel holds the battle
    float gameSpeed = 1;                               // time scale that it keeps: 1 or 2
    float heroSkillCD = 10, lastStartHeroSkillTick = 0;  // cooldown, last press
    float MaxShenBinPOWER = 0, MaxShenBinCD = 0;       // what the divine weapon needs,
    float curShenBinPower = 0, curShenBinCD = 0;       // and what it has
    float lastAddShenBinPower = 0, shenBinDeploySkillTick = 0;
    std::optional<Dict<int, Ref<Object>>> shenbinSkill;  // skill objects of the cast under way
    float lastUpdateTick = 0, daojishiTick = 0, lastCheckShowGetItemTick = 0;
    float MAXWarnValue = 1000;                         // danger points of a level
    List<ItemInfo> listAllGetItemInZLDG;               // picked up, not shown yet
    Dict<std::string, std::string> dicNetHeroDamage;   // by partner
    Dict<int, Ref<buffRander>> dicBossBuffRander;      // by buff
    int leftTimerToLeaveCopy = 0;
    Ref<Object> gateObj;                               // way out that a disciple holds

    // ---- The screen itself: FightTopUI.cpp
    void loadUIAssert();                               // sets it up for the kind of stage
    void UIAutoReSize();
    std::string GetFlyTimes() const;                   // "12:34": of this moment, which the screen tells a little later
    void ShowGameTime();
    void UpdateGameTime(float time);
    void freshHateRecode();
    void freshBulletTongJi();
    void showEquipBuff();
    int getMAXZLDGDamageVal() const;
    void clearLog();
    void showLog();

    // ---- For the battle: FightTopUIServices.cpp
    void freshUI();
    void addKill();
    void showBossSlider();
    void closeBossSlider();
    void freshBossHPSlider(float val, double hp, double maxhp, BuffManager* bfmanger, bool isFromNetSync);
    void showWinArmature();
    void showSkill40904StartArmature();
    void showSkill8989StartArmature();
    void showNPCFightSelectEntries();
    void showLinLiPenFa(bool bshow);
    void showEquipGuide(float delayTimes);
    void showselectZldgArea();
    void showQingTongZaiTask(Vec2 pos);
    void showTextMonsterInfo(int waveingNum, int MonsterNum);
    void showSkill3010Progress();

    // ---- For the hero
    void freshHeroHp(float hp, float maxhp);
    void freshShield(float shield, float maxhp);
    void onHeroDamage(float share);                    // of its hit points
    void freshZLDGBeiBao();

    // ---- For monsters and disciples. Texts and icons of a boss follow once a frame, however often it is hit.
    void freshBossBuff(BuffManager* bfmanager);
    void freshBossHuDunSlider(double hudunHP, double maxHP);
    void freshBossFHZHPSlider(float val, double hp, int64_t maxhp, BuffManager* bfmanger);
    void showFangHuZhaoSlider(bool bshowFhzSlider);    // in place of the hit points
    void showFuHuoTimes(float leftTimes);
    void ShowBuffTips(int id);

    // ---- For the modes
    struct GuildDamage { double damage; float scale; };
    void showEquipBossBlood1(const Ref<monsterStatus>& sta);
    void showEquipBossBlood2(const Ref<monsterStatus>& sta);
    void showLeaveEquipCopyTime(int times);            // s
    void showEquipCopyWin();
    void freshCollectBag(const Dict<int, ItemInfo>& items);
    void freshCollectBag(const ItemInfo& info);        // one kind changed
    void freshCollectPoint(int normalCount, int plusCount);
    void hideSelectZLDG_ZLS();
    void ShowGuildFightInfo();
    void UpdateGuildFightDamage(double damage, float scale);
    void UpdateGuildFightTime(float time);

    // ---- For co-op
    void showNetHeroUI();
    void updateNetHeroHP(const std::string& openid, const std::string& damage);
    void showNetSuccess();
    void showNetFail();
    void showNetDelete() {}

    // ---- Skill buttons: HeroSkillButton.cpp, ShenBinButton.cpp
    void showHeroSKill();
    bool startHeroButton();                            // the hero's swords are gathered: the button is ready; false: it isn't theirs
    void showShenBinSkill();
    void changeForm(const char* animation);            // of the hero: plays it, then lets the hero stand again
    void onBianShengEnd();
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
    void flipAtSide(const Ref<Object>& panel);
    void wirePanels();
    void wireRooms();
    void wireSkills();
    void keepsChoice(Toggle& toggle, const std::string& key);  // from battle to battle
    void pause();
    void changeSpeed();
    void leaveRooms();
    void onGateTalkEnd(int answer);

    void tickDanger();
    void showNextItem();
    void refresh();
    bool refreshShenBin();                             // both: false while the hero may cast nothing
    bool refreshHeroSkill();
    void refreshBuffs();
    void refreshHero18();
    void countDownToBoss();
    bool gaugesStand() const;

    void showFor(const Ref<Object>& thing, float seconds);  // another call begins anew
    void tickLeave();
    void offerCoopExit(const Ref<Object>& panel, Button& exit, bool tellsEnd);

    void pressHeroSkill();
    void pressShenBin();
    void endShenBin(bool byHand);
    void fullKill();

    struct BossHP { double hp = 0, maxhp = 0; bool changed = false; };
    BossHP bossHP, bossFHZ;
    std::string damageSoFar() const;
    Ref<BuffManager> bossBuffs;                        // to be shown in this frame
};

// A component that its owner knows by name alone; null when there is none.
Component* componentBelow(Object& top, std::string_view className);
