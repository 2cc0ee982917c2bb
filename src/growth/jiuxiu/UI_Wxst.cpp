/*
 * Slots, lists and dialogs for relics are drawn here, and taps on them become calls to the relic
 * rules, which do the changing. UI_Wxst holds a row for each kind and keeps the dialogs below it;
 * a tap in a row, a list cell or a dialog sends the relic upwards, and the screen's handlers open
 * the dialog it asks for. When a relic was worn, taken off or raised, OnGetEquip closes the list,
 * refills an open info dialog and redraws the rows. UI_ZhuangbeiJiuxiu stands apart: it opens the
 * screen from elsewhere once a story event has been counted.
 */
#include "config/Skills.h"
#include "core/pure/Texts.h"
#include "core/widgets/ScreenKit.h"
#include "core/widgets/WearButton.h"
#include "engine/ui/Area.h"
#include "growth/jiuxiu/Jiuxiu.h"
#include "state/Player.h"
#include "state/Progress.h"
#include "state/Sect.h"
#include "state/service/HeroChoice.h"

using std::to_string;

// The relics' screen and its dialogs. These speak to it by messages sent upwards, each with the relic:
// "OnOpenEquipInfo", "OnEquipFirstSwitch", "OpenUpLvEquip", and "OnGetEquip" when one was worn, taken off or raised.

namespace {

using Relic = Shared<jiuxiuData>;

// Kinds count from 1 and the list from 0, so kind 3 reads entry 2, "手镯". A kind outside 1 to 6
// would read past the list.
std::string kindName(int kind) { return List<std::string>{"指环", "头盔", "手镯", "臂甲", "束带", "手甲"}[kind - 1]; }
std::string kindIcon(int kind) { return "img_ui_wxst_icon_" + to_string(kind); }
// xi: 1 to 6; an element not chosen yet (0) has no icon.
std::string elementIcon(int xi) { return "img_gongfa_xi_" + to_string(xi == kEveryElement ? 99 : xi); }
std::string levelText(int level) { return "等级 " + to_string(level); }
const Item& itemOf(const Relic& relic) { return itemRow(relic->config.itemid); }
void showHead(DetailHead& head, const Relic& relic, std::string note) { head.show(itemOf(relic).icon, itemOf(relic).colorlevel, relic->config.name, std::move(note)); }

// One button serves both ways: a worn relic is taken off by putting an empty Relic into the slot
// of its kind, another is put on. The message starts at "from", which therefore has to sit below
// the screen that handles it.
void wearOrTakeOff(const Relic& relic, Object& from) {
    // Read before EquipJiuxiuData, because that call changes the answer and the tip afterwards
    // still needs the old one.
    const bool worn = HasTargetEquipJiuxiuData(game, relic);
    EquipJiuxiuData(game, relic->config.type, worn ? Relic{} : relic);
    showTips(worn ? "卸下装备成功" : "装备成功");
    from.sendUp("OnGetEquip", relic);
}

// The slot for relics of one kind: the one worn, or how many are owned.
struct UI_WxstRander : Component {
    Ref<ItemTile> tile;
    Ref<Image> equipIcon;
    Ref<Object> hasEquip;
    Ref<Text> txtKind, equipName, equipLv, equipDes;
    Ref<Button> equip, unequip, equipinfo;
    FIELDS(tile, equipIcon, hasEquip, txtKind, equipName, equipLv, equipDes, equip, unequip, equipinfo)

    void fresh(int kind) {
        // Null when no relic of this kind is worn; the code up to the early return must not look
        // into it.
        const Relic relic = GetCurrentJiuxiuData(game, kind);
        areaOf(object()).size.y = relic ? 140 : 116;
        hasEquip->activate(bool(relic));
        equipIcon->setPicture(kindIcon(kind));
        equip->label = relic ? "更换" : "选择";
        // An empty slot ends here with a faded icon of its kind and the number owned. What follows
        // reads the relic, so it has to stay behind this return.
        if (!relic) {
            equipIcon->tint = {1, 1, 1, 0.35f};
            return txtKind->set(kindName(kind) + "  " + Helper::getColorName("持有 " + to_string(GetSelectTypeAllData(game, kind).count()), "#5E6A6A"));
        }
        tile->quality = itemOf(relic).colorlevel;
        equip->object().setLocalPosition(equip->object().localPosition() + Vec2{0, 28});
        equipName->set(relic->config.name);
        equipLv->set(levelText(relic->curLv));
        equipDes->set(GetCurrentlevelEffectSimpleInfoDes(*relic));
        // The handlers hold their own shared copy of the relic, so it stays alive for them after
        // fresh has returned.
        unequip->onTap([this, relic] { wearOrTakeOff(relic, object()); });
        equipinfo->onTap([this, relic] { object().sendUp("OnOpenEquipInfo", relic); });
    }
};

// A relic in the list of its kind.
struct UI_WxstItem : ItemTile {
    Ref<Image> equipIcon, equip_effectType, hasEquipGO;
    Ref<Text> equipLv;
    FIELDS_AFTER(ItemTile, equipIcon, equip_effectType, hasEquipGO, equipLv)

    void SetData(const Relic& relic) {
        quality = itemOf(relic).colorlevel;
        equipIcon->setPicture(itemOf(relic).icon);
        equipLv->set(to_string(relic->curLv) + "级");
        hasEquipGO->object().activate(HasTargetEquipJiuxiuData(game, relic));
        // Both functions look at the relic when they are called, so an element chosen later shows
        // without SetData running again. Element 0 hides the picture; std::max still turns it into
        // 1, so that the name asked for is that of an existing icon.
        equip_effectType->visibleIf([relic] { return relic->curEffectType != 0; }).shows([relic] { return elementIcon(std::max(relic->curEffectType, 1)); });
        // Decided at the tap, not when the cell is filled: a relic with element 0 goes to the
        // choice of its element first, one with an element goes to its info.
        onTap([this, relic] { relic->curEffectType ? object().sendUp("OnOpenEquipInfo", relic) : object().sendUp("OnEquipFirstSwitch", relic); });
    }
};

// What a relic does; from here it is worn or raised.
struct UI_WxstEquipInfo : Component {
    Ref<DetailHead> head;
    Ref<Text> equipEffectDes;
    Ref<Button> btn_upLv, btn_equip;
    FIELDS(head, equipEffectDes, btn_upLv, btn_equip)

    void fresh(const Relic& relic) {
        showHead(*head, relic, levelText(relic->curLv));
        equipEffectDes->set(GetLevelEffectDetailedInfoDes(*relic, relic->curLv, relic->curEffectType) + "\n" + asItStands(*relic));
        // At the top level the button disappears: with curLv and maxLv both 10 the comparison
        // fails. Raising itself happens in UI_WxstUpLv, which the screen opens on this message.
        btn_upLv->onTap([this, relic] { object().sendUp("OpenUpLvEquip", relic); }).object().activate(relic->curLv < relic->maxLv);
        // The dialog hides before the message goes up. OnGetEquip refills this dialog if it finds
        // it active, so the order spares that work and leaves it closed after wearing.
        btn_equip->onTap([this, relic] { object().activate(false), wearOrTakeOff(relic, object()); });
        showWorn(*btn_equip, HasTargetEquipJiuxiuData(game, relic));
    }
};

// Raises a relic by a level.
struct UI_WxstUpLv : Component {
    Ref<DetailHead> head;
    Ref<Text> equipCurLv, equipCurEffectDes, equipNextLv, equipNextEffectDes;
    Ref<Object> next, needItem, needGold, tip_maxLv;
    Ref<Button> btn_upLv;
    FIELDS(head, equipCurLv, equipCurEffectDes, equipNextLv, equipNextEffectDes, next, needItem, needGold, tip_maxLv, btn_upLv)

    void Init(const Relic& relic) {
        const int level = relic->curLv;
        // "At least" rather than "equal", so a level above maxLv counts as the top as well and no
        // further step is offered.
        const bool top = level >= relic->maxLv;
        object().activate(true);
        showHead(*head, relic, GetCurrentlevelEffectSimpleInfoDes(*relic));
        equipCurLv->set(levelText(level));
        equipCurEffectDes->set(GetLevelEffectDetailedInfoDes(*relic, level, relic->curEffectType));
        tip_maxLv->activate(top);
        // These four parts make sense only with a next level, so they go on and off together,
        // opposite to the notice of the top level.
        for (Object* part : {next.get(), needItem.get(), needGold.get(), &btn_upLv->object()}) part->activate(!top);
        // Level + 1 and its price are asked for below the top level only; moving those lines above
        // this return would ask for a level that the relic can't reach.
        if (top) return;
        equipNextLv->set(levelText(level + 1));
        equipNextEffectDes->set(GetLevelEffectDetailedInfoDes(*relic, level + 1, relic->curEffectType));
        const auto [material, copper] = nextLevelPrice(*relic);
        showCost(*needItem, material.itemId, material.itemCount);
        showCost(*needGold, Currency::Copper, copper);
        btn_upLv->onTap([this, relic] { OnClickUpLv(relic); });
    }

    // Writes what is held against what is needed, red when it falls short: 3 held of 5 gives a red
    // 3 before "/5", while 5 of 5 is dark. The view needs an "icon" and a "count" below it. Copper
    // passes through here as well, since its id works as an item id for the wallet and the item
    // table.
    static void showCost(Object& view, int item, int needed) {
        const int64_t held = Wallet::owned(item);
        partOf<Image>(view, "icon").setPicture(itemRow(item).icon);
        partOf<Text>(view, "count").set(Helper::getColorName(to_string(held), held < needed ? "#f14353" : "#333333") + "/" + to_string(needed));
    }

    // raiseRelic answers with the words of a refusal, and an empty answer means the level was
    // raised. A refusal leaves the dialog open; success closes it and lets the screen bring its
    // rows and an open info dialog up to date.
    void OnClickUpLv(const Relic& relic) {
        if (const std::string refusal = raiseRelic(*relic); !refusal.empty()) return showTips(refusal);
        showSuccess("升级成功");
        object().activate(false);
        object().sendUp("OnGetEquip", relic);
    }
};

// A new relic gets its element, for good.
struct UI_WxstSwitchEffect : Component {
    Ref<DetailHead> head;
    Ref<Text> equipSwitchEffectDes, effectDetailedInfoName, effectDetailedInfoDes;
    Ref<Image> effectDetailedInfoIcon;
    Ref<Object> switchBtnList, detailedInfoPanel;
    Ref<Button> btnComfire;
    FIELDS(head, equipSwitchEffectDes, effectDetailedInfoName, effectDetailedInfoDes, effectDetailedInfoIcon, switchBtnList, detailedInfoPanel, btnComfire)
    int effectType = 0;                                // element tapped last; 0: none yet

    // The condition is set once and reads effectType when asked, so the hint follows both a tap on
    // an element and the reset in fresh.
    void made() override { partOf<Text>(object(), "hint").visibleIf([this] { return effectType == 0; }); }

    void fresh(const Relic& relic) {
        // The dialog is used again for other relics. Without this reset the element tapped for the
        // last one could be confirmed for this one, and the choice can't be undone.
        effectType = 0;
        object().activate(true);
        detailedInfoPanel->activate(false);
        showHead(*head, relic, "属性一经确认，不可更改");
        equipSwitchEffectDes->set("将超出范围的 <b>" + SD::shenbing_type_dic.at(relic->config.effectBaseType).name + "</b> 转换为");
        // Five single elements and one entry for every element; elementIcon gives that last one
        // the picture numbered 99.
        fillList<Button>(*switchBtnList, "relicElement", List<int>{1, 2, 3, 4, 5, kEveryElement}, [&](Button& element, int xi) {
            partOf<Image>(element.object(), "icon").setPicture(elementIcon(xi));
            // Compares with effectType when asked, so the ring moves to another element without
            // the list being filled again.
            partOf<Image>(element.object(), "ring").visibleIf([this, xi] { return xi == effectType; });
            element.onTap([this, relic, xi] { OnClickSwitchEffect(relic, xi); });
        });
        btnComfire->onTap([this, relic] { confirm(relic); });
    }

    // A preview and nothing more: the tapped element is passed to the description in place of the
    // relic's own, and the relic stays unchanged until confirm.
    void OnClickSwitchEffect(const Relic& relic, int xi) {
        effectType = xi;
        detailedInfoPanel->activate(true);
        effectDetailedInfoIcon->setPicture(elementIcon(xi));
        effectDetailedInfoName->set(GetCurEffectXiName(xi));
        effectDetailedInfoDes->set(GetLevelEffectDetailedInfoDes(*relic, relic->curLv, xi));
    }

    // Hands over effectType as it stands, 0 included, and leaves the verdict to chooseElement;
    // words of refusal keep the dialog open. No message goes up after success, because the list
    // cells read the element from the relic itself: the next tap on that cell leads to its info.
    void confirm(const Relic& relic) {
        if (const std::string refusal = chooseElement(*relic, effectType); !refusal.empty()) return showTips(refusal);
        object().activate(false);
        showTips("已确认属性转换");
    }
};

// The screen: the hero, and a slot for each kind.
struct UI_Wxst : Component {
    Ref<Object> hero, equipList, selectPanel;
    List<Ref<Object>> previewEquip;                    // the worn relics around the hero, by kind
    Ref<ListView> equipItemRoot;
    Ref<UI_WxstEquipInfo> equipInfoPanel;
    Ref<UI_WxstUpLv> uplvPanel;
    Ref<UI_WxstSwitchEffect> switchPanel;
    FIELDS(hero, equipList, selectPanel, previewEquip, equipItemRoot, equipInfoPanel, uplvPanel, switchPanel)
    static void messages(auto&& on) {
        on("OnGetEquip", &UI_Wxst::OnGetEquip);
        on("OnOpenEquipInfo", &UI_Wxst::OnOpenEquipInfo);
        on("OnEquipFirstSwitch", &UI_Wxst::OnEquipFirstSwitch);
        on("OpenUpLvEquip", &UI_Wxst::OpenUpLvEquip);
    }

    void shown() override {
        makeHeroFigure(game, game.curHero->id, *hero, {}, 80);
        fresh();
    }

    void fresh() {
        // A row sets its own buttons for taking off and for info. The button for choosing is set
        // here instead, because it opens a list that belongs to the screen.
        fillList<UI_WxstRander>(*equipList, "UI_WxstRander", List<int>{1, 2, 3, 4, 5, kRelicKinds}, [this](UI_WxstRander& row, int kind) {
            row.fresh(kind);
            row.equip->onTap([this, kind] { OpenSelestEquip(kind); });
            // Kinds start at 1 and the previews at 0, so kind 1 switches preview 0. The layout has
            // to supply a preview for each kind in the list above.
            previewEquip[kind - 1]->activate(bool(GetCurrentJiuxiuData(game, kind)));
        });
    }

    // One window serves the lists of the different kinds, so the title and the cells are set anew
    // at each opening.
    void OpenSelestEquip(int kind) {
        selectPanel->need<Window>().title = kindName(kind);
        selectPanel->activate(true);
        equipItemRoot->fill<UI_WxstItem>(GetSelectTypeAllData(game, kind), [](UI_WxstItem& cell, const Relic& relic) { cell.SetData(relic); });
    }

    // The relic comes by value: the message may start in a row's handler, and the copy keeps the
    // relic alive should fresh replace that row.
    void OnGetEquip(Relic relic) {
        selectPanel->activate(false);
        // The info dialog may lie open under the one for raising, and would go on showing the old
        // level. A closed one is left alone, as OnOpenEquipInfo fills it when it opens.
        if (equipInfoPanel->object().active()) equipInfoPanel->fresh(relic);
        fresh();
    }
    // The list of relics is not closed here, so whoever shuts the info dialog is back at the list.
    void OnOpenEquipInfo(Relic relic) { equipInfoPanel->object().activate(true), equipInfoPanel->fresh(relic); }
    void OnEquipFirstSwitch(Relic relic) { switchPanel->fresh(relic); }
    void OpenUpLvEquip(Relic relic) { uplvPanel->Init(relic); }
};

// The relics' slot beside the equipment. Until the appraiser was met, a tap brings a hint.
struct UI_ZhuangbeiJiuxiu : Component {
    Ref<Image> icon_jiuxiu, lock;
    Ref<Text> text_lv;
    FIELDS(icon_jiuxiu, lock, text_lv)

    static bool unlocked() { return getJuQingEventDoTimes(game, kIdentifyStory) > 0; }

    void made() override {
        // Lock and picture use the same condition the other way round, and so does the level with
        // the picture, so the slot shows either the lock or the other two. They are functions, so
        // meeting the appraiser needs no message to this slot.
        lock->visibleIf([] { return !unlocked(); });
        icon_jiuxiu->visibleIf(unlocked).shows([] { return HasEquipJiuxiu(game) ? "img_equip_jiuxiu_2" : "img_equip_jiuxiu_1"; });
        text_lv->visibleIf(unlocked).shows([] { return to_string(GetJiuxiuAllLv(game)); });
        object().need<ItemTile>().onTap([this] { OnClickJiuxiu(); });
    }

    void OnClickJiuxiu() {
        constexpr int kFirstHint = 4131001, kHint = 4132001, kHintOfImmortals = 4132002;
        // The cast drops what openScreen returns, which lets a void function leave in one
        // statement.
        if (unlocked()) return void(openScreen("jiuxiuPanel"));
        const int hint = game.zongMenData.zmid == kImmortals ? kHintOfImmortals : kHint;
        // Until the first hint has been counted, a tap plays that one; afterwards the sect
        // decides. With a count of 0 this is 4131001, with a count of 1 it is 4132002 for the
        // immortals and 4132001 for others.
        showJuQing(getJuQingEventDoTimes(game, kFirstHint) < 1 ? kFirstHint : hint, object().parent());
    }
};

// These objects are made as the program starts and tie each type to a name. fillList asks for
// "UI_WxstRander" by that text, so both places have to change together.
const Registered<UI_WxstRander> rowEntry("UI_WxstRander");
const Registered<UI_WxstItem> itemEntry("UI_WxstItem");
const Registered<UI_WxstEquipInfo> infoEntry("UI_WxstEquipInfo");
const Registered<UI_WxstUpLv> levelEntry("UI_WxstUpLv");
const Registered<UI_WxstSwitchEffect> elementEntry("UI_WxstSwitchEffect");
const Registered<UI_Wxst> entry("UI_Wxst");
const Registered<UI_ZhuangbeiJiuxiu> slotEntry("UI_ZhuangbeiJiuxiu");

}  // namespace
