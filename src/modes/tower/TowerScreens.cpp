/*
 * Shows the tower layer by layer with its tree of gifts, starts the fights and settles the wins
 * with the server. A fight takes its layer along in `game.fightSceneId`. A win becomes a `Won` and
 * goes out through the deal `layerWon`; its answer reaches charged(), which credits it and shows
 * the spoils in the waiting panel or, if that is gone, as late news. A battle that was broken off
 * after the win joins the same deal. The screen counts layers from 0, while the table, the deal
 * and the fight count from 1.
 */
#include "battle/hud/ResultCells.h"
#include "config/StageType.h"
#include "core/AudioManager.h"
#include "core/SceneController.h"
#include "core/pure/Packed.h"
#include "core/widgets/Reveal.h"
#include "engine/base/Clock.h"
#include "hub/HubFeatures.h"
#include "modes/dungeon/DungeonResult.h"
#include "modes/tower/TowerRules.h"
#include "modes/tower/equipCopyManager.h"
#include "online/web/Deal.h"
#include "online/web/Events.h"
#include "online/web/MyWebRequest.h"
#include "state/Progress.h"
#include "state/Snapshot.h"

using namespace dungeon;

namespace {

std::string layerName(int number) { return "第" + std::to_string(number) + "层"; }

// Declared ahead because wayUp() asks it, while its body needs the deal inside equipWinPanel.
bool awaitsServer(int layer);          // won, and not credited yet

// The picture of a gift, by equipCopyGift::function.
const char* signOf(int function) {
    // A function without a case of its own falls to the last picture, so a new gift still gets
    // one.
    switch (function) {
        case 1: case 2: return "badge:sword:crossed-swords";                       // damage
        case 3: case 4: case 6: case 7: return "badge:thunder:scroll-unfurled";    // abilities and experience
        case 8: case 17: case 20: case 25: return "badge:wood:lotus";              // healing
        case 18: case 19: case 22: return "badge:water:snowflake-1";               // slower enemies, dodging
        case 21: case 23: case 24: return "badge:fire:wolf-trap";                  // traps
        case 9: case 11: case 14: return "badge:gold:open-treasure-chest";         // equipment
        default: return "badge:blood:wolf-head";                                   // stronger or more enemies
    }
}

// A gift on the tree.
class equipGiftRander : public Component {
public:
    Ref<Image> imgLight, imgSelect, icon, link;        // link: the line to the gift that it needs
    Ref<Text> txtName;
    FIELDS(imgLight, imgSelect, icon, link, txtName)
    int ID = 0;                                        // of the gift

    void Init(const equipCopyGift& gift) {
        ID = gift.id;
        icon->setPicture(signOf(gift.function));
        txtName->set(gift.name);
        // A gift with preId 0 needs no other and has no line.
        link->object().activate(gift.preId > 0);
    }
    void fresh() {
        const bool lit = hasEquipGift(game, ID);
        imgLight->object().activate(lit);
        icon->tint = lit ? kWhite : Colour{0.5f, 0.5f, 0.5f, 1};
        // The line belongs to the gift at its far end, so it lights up with that gift and not with
        // the one it comes from.
        link->tint = Colour::hex(lit ? 0xFBE6AE : 0x4A5A60);
    }
    void setSelect(bool chosen) { imgSelect->object().activate(chosen); }
};
const Registered<equipGiftRander> cell("equipGiftRander");

// The tower: a layer at a time, and the tree of gifts over it.
class equipCopyUI : public Component {
public:
    Ref<Button> btnGift, btnCloseGift, btnFight, btnPreLayer, btnNextLayer, btnResetGift, btnUnlockGift;
    Ref<Object> giftUI, tree, listFristPassContent, tuPoArmature, imgTop, needBox, passed;
    Ref<Text> txtCurLayer, txtCurLou, txtLastLou, txtJiTui, txtGiftDian, txtNeedLv, txtBoss, giftName, giftdesc;
    List<Ref<Image>> imgRewards;
    FIELDS(btnGift, btnCloseGift, btnFight, btnPreLayer, btnNextLayer, btnResetGift, btnUnlockGift, giftUI, tree, listFristPassContent, tuPoArmature,
           imgTop, needBox, passed, txtCurLayer, txtCurLou, txtLastLou, txtJiTui, txtGiftDian, txtNeedLv, txtBoss, giftName, giftdesc, imgRewards)

    void made() override {
        txtJiTui->shows([] { return "源初精粹 " + std::to_string(essenceLeft()) + "/100"; });  // the most that the server lets grow back
        txtGiftDian->shows([] { return "天赋点（悟塔令） " + std::to_string(Wallet::owned(tower::kGiftPoint)); });
        btnPreLayer->visibleIf([this] { return curLayer > 0; }).onTap([this] { --curLayer, freshLayer(); });
        btnNextLayer->onTap([this] { goUp(); });
        btnFight->onTap([this] { startFight(); });
        btnGift->onTap([this] { giftUI->activate(true), initGift(); });
        partOf<RedDot>(btnGift->object(), "mark").visibleIf(tower::giftWaits);
        btnCloseGift->onTap([this] { giftUI->activate(false); });
        btnUnlockGift->onTap([this] { unlock(); });
        // The answer comes later, so the question holds a Ref to the panel.
        btnResetGift->onTap([this] { showConfimPanel("确定重置天赋树吗？", [self = Ref(*this)] { self->reset(); }); });
    }
    void shown() override {
        curLayer = openLayer();
        giftUI->activate(false);
        // Also clears up after a climb that was cut short by closing the screen: its animation
        // would still be showing and the fight button locked.
        onJumpEnd();
        // A win credited late changes the passed mark and the way up, so the layer is painted
        // again if the screen is running.
        AnyDeal::settledLate.listen(*this, "layer", [this] { if (running()) freshLayer(); });
    }

private:
    static int openLayer() { return std::min(game.danyaoSys.curEquipCopyLayer, tower::kTopIndex); }

    void freshLayer() {
        // Index 4 is row 5, layer 5.
        const equipCopy& row = SD::equipCopy_Dic.at(curLayer + 1);
        txtCurLayer->set(layerName(row.id));
        txtCurLou->set(layerName(row.id));
        // Because of that shift, curLayer is itself the number of the layer below. Under the first
        // layer stands the tower's name.
        txtLastLou->set(curLayer == 0 ? "造化塔" : layerName(curLayer));
        txtBoss->set("守层妖王：" + SD::monster_Dic.at(row.bossId).name);
        const List<std::string> icons = text::split(row.icon, ',');
        // The shorter list decides, so neither is read past its end.
        for (int i = 0; i < std::min(icons.count(), imgRewards.count()); ++i) imgRewards[i]->setPicture(icons[i]);
        // Without this the goods of the layer shown before would stay in the list.
        Helper::RemoveAllChildren(*listFristPassContent);
        if (!row.firstPassAward.empty()) showGoods(*listFristPassContent, Helper::AnalyzeReward(row.firstPassAward));
        const bool isPassed = tower::isPassEquipCopy(row.id);
        passed->activate(isPassed);
        btnFight->surface = isPassed ? "paper" : "gold";
        btnFight->label = (isPassed ? "再战 · 精粹" : "挑战 · 精粹") + std::to_string(kEssence);
        // An empty text means that the way is open. It decides the text, its box and the button
        // upwards together, so they cannot disagree.
        const std::string lacking = wayUp();
        txtNeedLv->set(lacking);
        needBox->activate(!lacking.empty());
        imgTop->activate(curLayer == tower::kTopIndex);
        btnNextLayer->object().activate(lacking.empty());
        // Gold marks a step that opens a new layer, paper one to a layer already open.
        btnNextLayer->surface = curLayer < openLayer() ? "paper" : "gold";
    }

    // What bars the way to the layer above.
    std::string wayUp() const {
        // Everything below the highest open layer can be walked freely; the conditions that follow
        // concern only the step beyond it.
        if (curLayer < openLayer()) return {};
        const equipCopy* next = SD::equipCopy_Dic.find(curLayer + 2);
        if (!next) return "已至塔顶";
        // The mark is set when a first win is credited, not when it is fought. A win still waiting
        // for the server therefore gets words of its own.
        if (!game.danyaoSys.needTuPo) return awaitsServer(curLayer + 1) ? "已胜，待服务器入账" : "战胜本层";
        return game.lv < next->lvLimite ? realmName(next->lvLimite) : "";
    }

    Task goUp() {
        // Must be settled before breakThrough(), which raises the open layer: 4 equals 4 before
        // it, but not 5 afterwards.
        const bool breaks = curLayer == openLayer();
        if (breaks && !tower::breakThrough()) co_return;
        ++curLayer;
        freshLayer();
        if (!breaks) co_return;
        AudioManager::PlayUISound("tupo3");
        btnFight->pressable = false;
        // freshLayer() may just have shown what bars the next step. It stays hidden during the
        // animation, and onJumpEnd() paints it again.
        needBox->activate(false);
        tuPoArmature->activate(true);
        co_await realSeconds(1.2f);
        onJumpEnd();
    }
    void onJumpEnd() {
        tuPoArmature->activate(false);
        btnFight->pressable = true;
        freshLayer();
    }

    void startFight() const {
        // Only a check: the essence is taken when a win is settled, so a lost fight costs none.
        if (essenceLeft() < kEssence) return showTips("需要源初精粹 X50");  // kEssence
        game.fightSceneId = curLayer + 1;
        SceneController::enterBattle(tower::kStage, *this);
    }

    // ---- Gifts

    // A gift stands right of the one it needs; each further branch takes a new line. Returns the lines used so far.
    int grow(int parent, int column, int line, int parentLine) {
        constexpr Vec2 kStep{124, -104}, kFirst{70, 160};
        bool first = true;
        for (const auto& [id, gift] : SD::equipCopyGift_Dic) {
            if (gift.preId != parent) continue;
            line += !std::exchange(first, false);
            equipGiftRander& made = addCell("equipGiftRander", *tree).need<equipGiftRander>();
            made.Init(gift);
            made.object().rename("gift" + std::to_string(id));
            made.object().moveToIndex(0);              // its link runs below the gifts before it
            made.object().setLocalPosition(kFirst + Vec2{kStep.x * float(column), kStep.y * float(line)});
            made.object().need<Button>().onTap([this, id] { lightGift(id); });
            // From this gift back to its parent. For a gift one line below its parent that is
            // {-124, 104}, about 162 long, so the link is stretched to 1.62.
            const Vec2 back{-kStep.x, kStep.y * float(parentLine - line)};
            made.link->object().setRight(back);
            made.link->object().setLocalScale({back.length() / 100, 1});       // the template's is 100 long
            gifts.set(id, made);
            // The lines used by the whole subtree carry over, or the next branch would be laid
            // over it.
            line = grow(id, column + 1, line, line);
        }
        return line;
    }

    // Shows the gift after the last one unlocked.
    void initGift() {
        // The cells are built once; later openings only refresh them.
        if (gifts.empty()) grow(0, 0, 0, 0);
        int last = 0;
        for (const auto& [id, lit] : game.danyaoSys.equipCopyGiftDic) last = std::max(last, id);
        // This relies on ids that follow one another: with 1 to 3 unlocked, 4 is chosen. With none
        // unlocked it is 1, and with all of them the last one stays.
        lightGift(gifts.has(last + 1) ? last + 1 : last);
    }

    void lightGift(int id) {
        // All cells are refreshed, not just the chosen one, so this call also shows the effect of
        // an unlocking or a reset.
        for (const auto& [one, gift] : gifts) gift->setSelect(one == id), gift->fresh();
        if (!gifts.has(id)) return;                    // after the last one: that stays chosen, though unframed
        curSelRander = id;
        tree->needAbove<Scroll>().toShow(gifts.at(id)->object());
        const equipCopyGift& gift = SD::equipCopyGift_Dic.at(id);
        giftName->set(gift.name);
        giftdesc->set(Helper::GetEffectDescription(gift.desc, gift.funcparam));
    }

    void unlock() {
        if (const std::string why = tower::unlockGift(curSelRander); !why.empty()) return showTips(why);
        showTips("天赋解锁成功");
        AudioManager::PlayUISound("guanXinA");
        // Moves on to the next id, so gifts can be unlocked one after another with the same
        // button.
        lightGift(curSelRander + 1);
    }

    void reset() {
        if (!tower::resetGifts()) return;
        // The record is empty now, so the choice returns to the first gift.
        initGift();
        showTips("重置成功");
    }

    Dict<int, Ref<equipGiftRander>> gifts;
    int curLayer = 0;                                  // the layer shown, from 0
    int curSelRander = 0;                              // id of the gift chosen
};
const Registered<equipCopyUI> screen("equipCopyUI");
const HomeMarks marks{{"btnNewCopy", tower::giftWaits}};

// The end of a layer. A won one counts once the server has taken its essence.
class equipWinPanel : public DungeonResult {
public:
    void made() override { btnOk->onTap([this] { leaveCopy(); }); }
    void open(const FightResult& result) override {
        // Only the first call counts. A second one would ask the server to charge the same win
        // again.
        if (!std::exchange(told, true)) Init(result.isWin);
    }

private:
    static constexpr const char* kRefused = "源初精粹未能扣除，本层战利没有入账";

    Task Init(bool isWin) {
        constexpr float kLongestCall = 3.5f;           // s; the server may still answer later
        forgetBattle();
        Time::setScale(0);
        showEnd(isWin, "造化塔 " + layerName(game.fightSceneId) + " · 历时 " + hud().GetFlyTimes());
        tell(isWin ? "正在清点战利……" : withAdvice("拾得的装备留在了塔中，源初精粹不予扣除"));
        // A lost layer ends here: the server is not asked, and the button stays free.
        if (!isWin) co_return;
        btnOk->pressable = false;
        // The cast is to a reference, so a bonus of another type throws instead of giving null.
        const auto& manager = dynamic_cast<const equipCopyManager&>(*TowerBonus::current);
        // The essence and the time are filled in by their defaults at this moment, before the
        // server is asked.
        const Won won{manager.getLayer(), manager.listPickEquip};
        // Set before the question goes out, so that the answer finds its panel.
        current = Ref(this), wonAt = won.at;
        // The empty `heard` keeps a late answer from opening a window over another screen: a tip tells of it.
        layerWon.ask(MyWebRequest::costJiTui(), won, {.heard = [](const std::string&) {}, .asker = *this, .about = "造化塔"});
        co_await realSeconds(kLongestCall);
        // A button still locked means that no answer has come. The player may leave then; the deal
        // stays open and charged() can still follow.
        if (!btnOk->pressable) tell("服务器没有回复，本层战利会在连上后入账"), btnOk->pressable = true;
    }

    struct Won {
        int layer = 0;
        List<pickEquip> picked;
        int essence = essenceLeft();                   // before the win: when the server answers, home may already show what is left
        double at = Clock::utcNow();                   // tells two equal wins apart
        FIELDS(layer, picked, essence, at)
    };
    static void charged(const Won& won, const std::string& reply) {
        // The time is compared because the open panel may belong to a newer win, which an answer
        // to an older one must not fill.
        const bool isOpen = current && current->wonAt == won.at;
        // Any reply but "success" is a refusal, and nothing is credited.
        if (reply != "success") return isOpen ? current->showRefusal() : showTips(kRefused);
        // credit() takes the price itself, so the amount from before the win is put back first.
        // With 80 before and 30 already shown, 80 less 50 gives 30 again; starting from 30 it
        // would end at 0.
        game.danyaoSys.curJiTuiDian = won.essence;
        // Credited and saved before anything is shown, so the spoils do not depend on a panel
        // being there.
        const List<ItemInfo> award = tower::credit(won.layer, won.picked);
        isOpen ? current->showSpoils(award, won.picked) : tellLate(award, won.picked);
    }
    static void tellLate(const List<ItemInfo>& award, const List<pickEquip>& picked) {
        lateNews.untold.clear();                       // all of it is told here
        if (lateNews.goodsAsTip || (award.empty() && picked.empty())) return showTips("战利已入账");
        Reveal reveal{.title = "造化塔战利入账"};
        for (const ItemInfo& item : award) reveal.tiles.add(tileOfItem(item.itemId, item.itemCount));
        for (const pickEquip& piece : picked) reveal.tiles.add(tileOfEquipment(piece.id, piece.quality));
        // The window may have to wait for its turn, so it gets a copy of the reveal.
        inTurn([reveal] { showReveal(reveal); });
    }
    // charged() is static and gets only the win and the reply; through this it finds the panel.
    static inline Ref<equipWinPanel> current;          // the panel that waits for the server
    double wonAt = 0;                                  // Won::at of its win

public:
    // Belongs to the class and not to a panel, so a win can be asked for and settled while no
    // panel exists.
    static inline const Deal<Won> layerWon{"towerLayer", isEssenceAnswer, charged};

private:
    // A refusal frees the button too, or the player could not leave.
    void showRefusal() { tell(kRefused), btnOk->pressable = true; }
    void showSpoils(const List<ItemInfo>& award, const List<pickEquip>& picked) {
        showWon(award, picked);
        for (const pickEquip& piece : picked) addCell("zbRander", *listContent).need<zbRander>().init(piece.id, piece.quality);
        tell(listContent->childCount() > 0 ? "" : "此行未拾得装备");
        btnOk->label = "收入乾坤袋";
        btnOk->pressable = true;
    }

    void tell(std::string words) { txtLog->set(std::move(words)); }
    void leaveCopy() { btnOk->pressable = false, leave(); }

    bool told = false;                                 // open() was called: a second call does nothing
};
const Registered<equipWinPanel> result("equipWinPanel");
const LateWin brokenOff(StageType::Tower, [](const BattleSoFar& won) {
    // Layers count from 1, so a smaller number is raised to 1. Essence and time are again taken at
    // this moment.
    equipWinPanel::layerWon.ask(MyWebRequest::costJiTui(), {std::max(won.fightSceneId, 1), won.pieces});
    return std::string("扣除源初精粹后，战利即刻入账");
});

bool awaitsServer(int layer) {
    // Compares numbers from 1, which is why wayUp() passes curLayer + 1.
    const auto open = equipWinPanel::layerWon.open();
    return std::ranges::any_of(open, [layer](const auto& won) { return won.layer == layer; });
}

}  // namespace
