/*
 * Runs the room dungeon's three screens. The entrance chooses a difficulty, pays for it and starts
 * the battle; the doors between rooms halt the battle, pay for one offer and let it go on there;
 * the last screen lists what a won run brings home. The panels keep only the choice being made:
 * stamina, the level entered and the halted fight live in `game`, the run itself in `fight()`. A
 * payment answers with the reason it failed, and an empty text means that it went through, so
 * nothing may be closed or started before that answer.
 */
#include "core/SceneController.h"
#include "core/pure/Packed.h"
#include "core/widgets/Readouts.h"
#include "modes/dungeon/Dungeon.h"
#include "modes/dungeon/DungeonResult.h"
#include "modes/rooms/RoomRules.h"
#include "state/Counters.h"

using namespace dungeon;
using namespace rooms;

namespace {

// The entrance of the room dungeon: difficulty and stamina.
class zhenLingDiGongPanel : public Component {
public:
    List<Ref<Button>> btnLv;
    Ref<Button> btnLeft, btnRight, btnEnter, btnHelper;
    Ref<Object> ImageHelper, finds;
    Ref<Text> txtTili, txtLv;
    Ref<Countdown> txtTiLiCD;
    FIELDS(btnLv, btnLeft, btnRight, btnEnter, btnHelper, ImageHelper, finds, txtTili, txtTiLiCD, txtLv)

    void made() override {
        // Difficulties count from 1 and the buttons from 0. The gate is asked again at each tap,
        // so a tap goes by the state of that moment.
        for (int lv = 1; lv <= btnLv.count(); ++lv) {
            btnLv[lv - 1]->onTap([this, lv] { gateOf(lv).empty() ? showStageLv(lv) : showTips(gateOf(lv)); });
            partOf<Image>(btnLv[lv - 1]->object(), "Lvlock").visibleIf([lv] { return !gateOf(lv).empty(); });
        }
        btnLeft->onTap([this] { showStageLv(std::max(index - 1, 1)); });
        // The arrows show a closed difficulty, too. Only its own button leads to the third: it is for one sect.
        btnRight->onTap([this] { index == 2 ? showTips("下一难度敬请期待") : showStageLv(std::min(index + 1, 3)); });
        btnHelper->onTap([this] { ImageHelper->activate(true); });
        btnEnter->onTap([this] { go(); });
        txtTili->shows([] { return "体力 " + std::to_string(game.NPCData.ZLDGTili) + " / " + std::to_string(kMostStamina); });
        // At full stamina nothing is left to wait for, so the countdown is hidden.
        txtTiLiCD->endsAt(nextStaminaAt).onOver(creditStamina).visibleIf([] { return game.NPCData.ZLDGTili < kMostStamina; });
    }
    void shown() override {
        creditStamina();
        showStageLv(1);
    }

private:
    void showStageLv(int lv) {
        constexpr const char* kNames[] = {"外殿 · 宜金丹元婴", "内宫 · 宜化神", "灵枢 · 玉虚宫弟子"};  // for whom: see gateOf()
        constexpr int kHerbsRow = 1, kBossRow = 2, kShown = 4;  // of zldg_reward; items shown of each
        // go() pays for and enters this index, so it must change together with what is shown.
        index = lv;
        txtLv->set(kNames[lv - 1]);
        // The chosen difficulty is jade even when it is closed; of the others, open ones are paper
        // and closed ones grey.
        for (int i = 0; i < btnLv.count(); ++i) btnLv[i]->surface = i + 1 == lv ? "jade" : gateOf(i + 1).empty() ? "paper" : "grey";
        List<int> items;
        for (const int id : {kHerbsRow, kBossRow}) {
            const zldg_reward& row = SD::zldg_reward_dic.at(id);
            const auto entries = Helper::AnalyzeRandomCountReward(lv == 1 ? row.item1 : lv == 2 ? row.item2 : row.item3);
            // Up to four items from each of the two rows, so the list holds eight at most.
            for (int i = 0; i < std::min(kShown, entries.count()); ++i) items.add(entries[i].itemId);
        }
        fillList<itemRander>(*finds, "itemRander", items, [](itemRander& tile, int id) { tile.init(id, 1); });
    }

    void go() {
        // A refusal leaves the panel open and the level of the run untouched.
        if (const std::string why = payEntry(index); !why.empty()) return showTips(why);
        game.zldkLevel = index;
        object().activate(false);
        SceneController::enterBattle(kStage, *this);
    }

    int index = 1;                     // difficulty
};
const Registered<zhenLingDiGongPanel> entrance("zhenLingDiGongPanel");

// Between two rooms: three doors. The battle stands still until one is taken.
class selectArea : public Component {
public:
    Ref<Object> doors;
    Ref<Text> txtXieZiNumber, txtDiGongBiNumber, txtKeys, txtLingLiLV, imgNoXieZi;
    Ref<Slider> sliderLingLiLv, sliderHp;
    FIELDS(doors, txtXieZiNumber, txtDiGongBiNumber, txtKeys, txtLingLiLV, imgNoXieZi, sliderLingLiLv, sliderHp)
    static void messages(auto&& on) { on("showCloseButton", &selectArea::showCloseButton); }

    void showCloseButton() {}          // it has none: only a room closes it
    void shown() override {
        for (Object* drop : GameObjectPool::instance->FindActiveObject("itemDrop")) FactroyManager::Despawn(drop);
        // The halt has two parts, the time scale and the flag. take() undoes both, and a new way
        // out of this panel must do so too.
        Time::setScale(0);
        game.isFightStop = true;
        // The casts keep the fraction: 30 of 120 fills a quarter of the slider.
        sliderLingLiLv->set(float(game.curFightExp) / float(hero().getNeedExpToUpFightLv()));
        txtLingLiLV->set("灵力 " + std::to_string(hero().lv) + " 级");
        sliderHp->set(hero().HP / float(hero().getMaxHp()));
        txtDiGongBiNumber->set(std::to_string(held(kCoins)));
        txtXieZiNumber->set(std::to_string(held(kSandals)));
        txtKeys->set(std::to_string(held(kKey)));
        imgNoXieZi->object().activate(held(kSandals) < 1);
        // Drawn once per showing. freshRoom() only paints this list, so turning one door into the
        // exit does not draw the others anew.
        listResutl = drawOffers(fight());
        freshRoom();
    }

private:
    static int held(int item) { return fight().getZldgItemCount(item); }

    void freshRoom() {
        for (int i = 0; i < listResutl.count(); ++i) {
            const Object& door = *doors->child(i);
            // These names are bound by position and follow the order of the members in rateStu.
            const auto& [room, npc, start, event, item] = listResutl[i];
            partOf<Text>(door, "txtName").set(room->stageName);
            partOf<Text>(door, "txtDesc").set(room->desc);
            partOf<Image>(door, "picture").setPicture(room->stagepic);
            nodeBelow(door, "key").activate(room->needkey == 1);
            // The tap looks up the offer by its index, so a door that was turned into the exit
            // leads to the exit.
            partOf<Button>(door, "btnEnter").onTap([this, i] { take(listResutl[i]); });
            // The rooms that can be turned into the way out are known by their names.
            const bool plain = room->stageName == "小方室" || room->stageName == "大方室";
            partOf<Button>(door, "btnEscape").onTap([this, i] { turnIntoExit(i); }).object().activate(plain && held(kEscape) > 0);
            // The spyglass only reveals who waits: take() hands the npc on whether it is held or
            // not.
            nodeBelow(door, "headBk").activate(npc && held(kSpyglass) > 0);
            if (!npc) continue;
            partOf<Image>(door, "head").setPicture("img_npc_head_" + std::to_string(npc->npchead));
            // Both limits are exclusive: -101 is red, -100 to 100 neutral, 101 green.
            partOf<Image>(door, "headBk").tint = Colour::hex(npc->haogan < -100 ? 0xC8362E : npc->haogan > 100 ? 0x3FD39A : 0xCDBB97);
        }
    }

    // The offer is a copy, so it outlives a change of the list while the next room is being
    // entered.
    void take(rateStu offer) {
        if (const std::string why = payRoom(fight(), *offer.stage); !why.empty()) return showTips(why);
        hud().freshZLDGBeiBao();
        object().activate(false);
        game.isFightStop = false;
        Time::setScale(1);
        fight().enterZldg(*offer.stage, offer.npc, offer.startType, offer.zldg_eventid);
    }

    void turnIntoExit(int i) {
        if (held(kEscape) < 1) return showTips("遁地法阵缺失");
        // The whole offer is replaced, so the npc and the event of the old room go with it.
        listResutl[i] = {.stage = &exitRoom()};
        fight().reduceZldgItem(kEscape);
        hud().freshZLDGBeiBao();
        // Painted after the item is spent, so the escape buttons follow the new count.
        freshRoom();
    }

    List<rateStu> listResutl;          // the offers
};
const Registered<selectArea> choice("selectArea");

// The end of a run: what was carried out.
class ZldgWinPanel : public DungeonResult {
    void open(const FightResult& result) override {
        constexpr int kPassTask = 4;
        // A lost run gives an empty list without asking what was carried.
        const List<ItemInfo> goods = result.isWin ? carriedOut(fight()) : List<ItemInfo>{};
        Time::setScale(0);
        showEnd(result.isWin, "真灵地宫 · 走过 " + std::to_string(fight().curZLDGBuShu) + " 间石室 · 危险 " + std::to_string(fight().curDamageVal) + " 级");
        txtLog->set(!goods.empty() ? "" : result.isWin ? "两手空空，好在全身而退" : withAdvice("行囊遗落在了地宫深处"));
        showWon(goods);
        // The button is locked first, so a second tap cannot leave twice.
        btnOk->onTap([this] { btnOk->pressable = false, leave(); });
        // Lost runs count for the task as well as won ones.
        countPassTask(game, kPassTask);
    }
};
const Registered<ZldgWinPanel> result("ZldgWinPanel");

}  // namespace
