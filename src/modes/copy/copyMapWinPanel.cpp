/*
 * Shows how a copy map or boss fight ended, has its rewards granted, and leads the player out of
 * the battle. open passes the outcome to init, which hands it to settleCopyMap; the report that
 * comes back fills the texts, the tiles and the record of goods already granted. While the window
 * is open, paidLater can add to the tiles and the record. The button empties the record, asks
 * returnRoute for the way out and holds its talk first, if it names one. The settlement reads the
 * battle ground and the hero, so the field is cleared only after it.
 */
#include "battle/flow/FightCtrl.h"
#include "battle/flow/ResultWindow.h"
#include "battle/flow/TileScene.h"
#include "battle/hero/BuffManager.h"
#include "battle/hero/charStatus.h"
#include "battle/hud/BaoxiangUI.h"
#include "battle/hud/FightTopUI.h"
#include "battle/hud/ResultCells.h"
#include "battle/hud/selectEntreisUI.h"
#include "core/AudioManager.h"
#include "core/FactroyManager.h"
#include "core/SceneController.h"
#include "core/SceneHelper.h"
#include "core/widgets/Features.h"
#include "core/widgets/ScreenKit.h"
#include "engine/object/Time.h"
#include "modes/copy/CopyMapRules.h"
#include "state/Counters.h"
#include "state/EventRecord.h"
#include "state/Saves.h"
#include "state/service/Owed.h"

// The result of every copy map, and of most boss fights beside the main road.
class copyMapWinPanel : public ResultWindow {
public:
    Ref<Image> rootimage, winImage;
    // listContent takes the settlement's rewards and what is paid later, dropItemContent the drops
    // of a story fight.
    Ref<Object> listContent, dropItemContent;
    Ref<Button> btnOk;
    Ref<Text> txtPlace, txtBossReduceHP, txtLog, txtNote, text_totalDamage;  // txtLog: in place of goods; the last: of a guild's fight
    FIELDS(rootimage, winImage, listContent, dropItemContent, btnOk, txtPlace, txtBossReduceHP, txtLog, txtNote, text_totalDamage)
    static void messages(auto&& on) { on("paidLater", &copyMapWinPanel::paidLater); }
    // Kept from the first end of the battle: it picks texts, sound and the way out, and answers a
    // second end.
    bool ifBossDie = false;
    int thisCopyMapId = 0;

    void made() override { btnOk->onTap([this] { leave(); }); }

    // told lets only the first call settle, so a battle that ends twice is paid once; a later call
    // just writes the first outcome back.
    void open(const FightResult& result) override {
        if (!std::exchange(told, true)) return init(game.curcopymapid, result.isWin, game.reduceBossHP, result.bossMaxHP);
        game.fightCtrl->result = ifBossDie ? "won" : "lost";   // the battle has ended twice: the first end stands
    }

    void init(int copymapid, bool isBossDie, double ReduceBossHP, double bossMaxHP) {
        FightCtrl& fight = *game.fightCtrl;
        thisCopyMapId = copymapid;
        ifBossDie = isBossDie;
        seconds = toInt(fight.topUI->flytimes);
        winImage->setPicture(isBossDie ? "img_result_win" : "img_result_fail");
        txtPlace->set(fight.curStage().stageName + " · 历时 " + fight.topUI->GetFlyTimes());
        // Null unless the map in play carries a GuildSpoils.
        const GuildSpoils* guild = fight.curtilescent ? fight.curtilescent->object().get<GuildSpoils>() : nullptr;
        // isOfEarlierDay is left out and stays false, so a battle that ends here counts for
        // today's rankings.
        show(settleCopyMap(game, {copymapid, isBossDie, ReduceBossHP, bossMaxHP, seconds, guild, inBorrowedBody(fight)}));
        clearField(fight);
    }

private:
    static bool inBorrowedBody(const FightCtrl& fight) { return fight.chinfo && fight.chinfo->buffManager->getBuffNum(getCurJingJieHuanJingBuffId()) > 0; }
    static void clearField(FightCtrl& fight) {
        fight.topUI->object().getOrAdd<Group>().alpha = 0;
        fight.selectUI->object().activate(false);
        fight.baoXiangUI->object().activate(false);
        GameObjectPool::instance->Clear(PoolTargetType::monster);
        GameObjectPool::instance->Clear(PoolTargetType::fightMap);
        Time::setScale(0);
    }

    // The order matters: dropItem adds to owed.found, so the rewards are put there before it and
    // the record is written after it. Only then can the children be counted to tell whether the
    // window is bare.
    void show(const CopyMapReport& report) {
        txtBossReduceHP->set(report.damageLine);
        txtBossReduceHP->object().activate(report.guildLine.empty());
        text_totalDamage->set(report.guildLine);
        text_totalDamage->object().activate(!report.guildLine.empty());
        for (const ItemInfo& item : report.rewards) tile<itemRander>("itemRander", *listContent).init(item.itemId, item.itemCount);
        owed.found = report.rewards;
        if (report.dropsDue) dropItem();
        owe(owed);
        const bool bare = listContent->childCount() + dropItemContent->childCount() == 0;
        txtLog->set(bare ? report.note : "");
        if (bare && report.note.empty()) txtLog->set(ifBossDie ? "此战已了，道心愈坚" : features.adviceAfterLoss());
        txtNote->set(bare ? "" : report.note);
        btnOk->label = bare ? "确定" : "领取";
        AudioManager::PlayUISound(ifBossDie ? "win" : report.mourned ? "lose" : "OpenUI");
    }

    // A window that was bare has goods now, so the words in their place go and the button changes
    // from confirming to collecting.
    void paidLater(ItemInfo item) {                    // by the server, as its answer has told
        tile<itemRander>("itemRander", *listContent).init(item.itemId, item.itemCount);
        txtLog->set("");
        btnOk->label = "领取";
        owed.found.add(item);
        owe(owed);
    }

    void dropItem() {
        for (const getZhuangBeiInfo& piece : game.fightCtrl->dropZhuangBeilist) tile<zbRander>("zbRander", *dropItemContent).init(piece.id, piece.quality);
        owed.pieces = game.fightCtrl->dropZhuangBeilist;
        for (const ItemInfo& item : grantStoryDrops(game)) {
            tile<itemRander>("itemRander", *dropItemContent).init(item.itemId, item.itemCount);
            owed.found.add(item);
        }
    }

    template <class Tile>
    static Tile& tile(const char* name, Object& list) {
        Object* made = FactroyManager::CreactUIPrefab(name, {}, false);
        if (!made) throw Failure(std::string("there is no template ") + name);
        made->moveTo(&list, Object::Keep::Local);
        popUp(*made, list.childCount());
        return made->need<Tile>();
    }

    // Only the window goes at first: a talk on the way out is held before the battle's ground.
    void leave() {
        // A second tap during the talk would otherwise count the minutes and call arrive again.
        if (std::exchange(left, true)) return;
        owe({});
        const ReturnRoute route = returnRoute(game, thisCopyMapId, ifBossDie);
        // Holds copies of the route and the minutes, as a talk may call it long after leave has
        // returned. Minutes are whole: 150 seconds count as 2, 59 as 0. arrive runs before
        // saveData, so what it changes is saved before the scene goes.
        const auto go = [route, minutes = seconds / 60] {
            if (route.countsMinutes) addPerDayDoData(game, DayCounter::BattleMinutes, minutes);
            if (route.arrive) route.arrive(game);
            saveData();
            SceneController::leaveBattle(route.scene);
        };
        rootimage->object().activate(false);
        // An event outranks a story; with neither, the scene changes at once.
        if (route.event > 0) game.fightCtrl->showGuideTalk1(route.event, go);
        else if (route.story > 0) showNpcEvent({}, route.story, object().parent(), go);
        else go();
        if (!route.tip.empty()) showTips(route.tip);
    }

    Owed owed;                         // granted already; should the game end before he leaves, the next start tells of it
    int seconds = 0;                   // that the battle took
    bool told = false, left = false;   // the result was shown; the player has left it
};
static const Registered<copyMapWinPanel> entry("copyMapWinPanel");
