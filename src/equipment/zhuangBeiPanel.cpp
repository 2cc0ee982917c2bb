#include "equipment/zhuangBeiPanel.h"
#include "core/SceneHelper.h"
#include "core/pure/Texts.h"
#include "core/widgets/Remedies.h"
#include "core/widgets/Reveal.h"
#include "equipment/PieceView.h"
#include "equipment/Titles.h"
#include "equipment/zhuangBeiRander.h"
#include "state/Player.h"
#include "state/service/BenMingCtrl.h"
#include "state/service/HeroChoice.h"

using namespace ZhuangBeiCtrl;

static const Registered<zhuangBeiPanel> entry("zhuangBeiPanel");

List<Piece> zhuangBeiPanel::sortedPieces(SortType order) {
    // One number to sort by: by level one level counts like ten grades, by quality one grade like ten levels.
    const auto value = [order](const Piece& piece) {
        const int grade = piece->quality + starsOf(*piece);
        switch (order) {
            case sort_lv: return grade * 10000 + piece->lv * 100000 + piece->id;
            case sort_quality: return grade * 100000 + piece->lv * 10000 + piece->id;
            case sort_postion: return rowOf(*piece).Position * 1000000 + piece->id;
        }
        return 0;
    };
    List<Piece> pieces = allPieces();
    std::erase_if(pieces, [](const Piece& piece) { return !SD::zhuangbei_Dic.has(piece->id); });
    std::ranges::sort(pieces, std::greater(), [&](const Piece& piece) { return std::pair(value(piece), -piece->onlyid); });
    return pieces;
}

static constexpr int kStone = 4, kSword = 5;           // indices in imgPostionList; the stone's slot fills itself

// Tells how the player gets something for an empty slot. 化神一层 is the realm that the table `place` has for 炼器阁.
static std::string howToFill(int slot) {
    if (slot == kSword && !game.benMingData.dicBenMingFeiJian.empty()) return "在右侧选一柄本命飞剑佩戴";
    if (slot == kSword) return std::string("本命飞剑在宗门的炼器阁合成") + (isPlaceOpen("炼器阁") ? "" : "，到化神一层开放");
    const auto fits = [slot](const Piece& piece) { return rowOf(*piece).Position == slot + 1; };
    return std::ranges::any_of(allPieces(), fits) ? "在右侧选一件佩戴" : "历练与锻造可得装备";
}

void zhuangBeiPanel::made() {
    btnSort->onTap([this] { sortOtherwise(); });
    btnOneKeyHeCheng->onTap([this] {
        if (oneKeyMerges().empty()) return showTips("已合成所有装备");
        showConfimPanel("一键合成将自动随机合成到紫色两星，强化过的装备不会参与合成材料\n（紫色即天品）", [self = Ref<zhuangBeiPanel>(this)] {
            if (self) self->mergeAll();
        });
    });
    chengHaoParent->onTap([this] { chenghaoPanel->activate(true); });
    for (int slot = 0; slot < imgPostionList.count(); ++slot)
        if (slot != kStone) imgPostionList[slot]->parent()->need<ItemTile>().onTap([slot] { showTips(howToFill(slot)); });
}

void zhuangBeiPanel::shown() {
    constexpr float kScale = 88;                       // canvas units for each of the figure's
    showAllZhuangBei();
    toWhatHelps();
    makeHeroFigure(game, game.curHero->id, *UIHeroParent, {}, kScale);
}

// Scrolls to the swords when one is new or should be worn, else to the first piece with a red dot.
void zhuangBeiPanel::toWhatHelps() {
    if (std::exchange(swordForged, false) || BenMingCtrl::nextToWear()) return listContent->scrollTo(0);
    const int swords = game.benMingData.dicBenMingFeiJian.count();             // swords come first
    const List<Piece> pieces = sortedPieces(sorttype);
    const auto first = std::ranges::find_if(pieces, [worn = wornPieces()](const Piece& piece) { return markOf(piece, worn) != Mark::None; });
    if (first != pieces.end()) listContent->scrollTo(swords + int(first - pieces.begin()));
}

void zhuangBeiPanel::hidden() {
    if (root && root->shown()) root->send("showSkillList");  // the sword that he wears may change his choice of treasures
}

void zhuangBeiPanel::showAllZhuangBei() {
    showList();
    showWorn();
    showChengHao();
    nodeBelow(btnOneKeyHeCheng->object(), "merges").activate(!oneKeyMerges().empty());
    fillList<itemRander>(*listCaiLiao, "itemRander", List<int>{4401, 4402, 4403, 4404},
                         [](itemRander& tile, int item) { tile.init(item, narrow<int>(Wallet::owned(item))); });
    imgTips->need<PieceView>().freshCurSelectTips();
}

void zhuangBeiPanel::addCellOf(const Owned& thing, Object& holder) {
    if (thing.piece) addCell("ZhuangBeiRander", holder).need<zhuangBeiRander>().init(thing.piece, &object());
    else addCell("benMingRander", holder).send("Init", SwordOnScreen{thing.sword, object()});
}

void zhuangBeiPanel::showList() {
    List<Owned> things;
    for (const auto& [onlyid, sword] : game.benMingData.dicBenMingFeiJian) things.add({.sword = sword});
    for (const Piece& piece : sortedPieces(sorttype)) things.add({.piece = piece});
    listContent->fill(things, [this](Object& holder, const Owned& thing) { addCellOf(thing, holder); });
}

void zhuangBeiPanel::showWorn() {
    for (int slot = 0; slot <= kSword; ++slot)
        if (slot != kStone) Helper::RemoveAllChildren(*imgPostionList[slot]);
    float attack = 0, hp = 0;
    for (const Piece& piece : wornPieces()) {
        addCellOf({.piece = piece}, *imgPostionList[rowOf(*piece).Position - 1]);
        (raisesAttack(rowOf(*piece)) ? attack : hp) += getZhuangBeiMainAttr(piece);
    }
    allMainAttr1->set("+" + Helper::figure(attack));
    allMainAttr2->set("+" + Helper::figure(hp));
    if (const int sword = game.benMingData.equipOnlyid; sword >= 1) addCellOf({.sword = BenMingCtrl::getFeiJian(sword)}, *imgPostionList[kSword]);
}

void zhuangBeiPanel::showChengHao() {
    const int worn = getCurChengHaoId(game);
    chenghaoBG->activate(hasChengHao());
    nodeBelow(*chenghaoBG, "bare").activate(worn < 1);
    showTitle(worn, chengHaoParent->object());
}

void zhuangBeiPanel::showEquipTipsOnEquipPanel(Piece piece) { imgTips->need<PieceView>().open(std::move(piece)); }

void zhuangBeiPanel::showFeiJianInfo(Shared<benMingFeiJian> sword) {
    if (Object* panel = openScreen("feijianInfoPanel")) panel->send("show", SwordOnScreen{std::move(sword), object()});
}

void zhuangBeiPanel::sortOtherwise() {
    constexpr const char* kLabels[] = {"按等级", "按品质", "按部位"};
    sorttype = SortType(sorttype % std::size(kLabels) + 1);
    btnSort->label = kLabels[sorttype - 1];
    listContent->rewind();
    showList();
}

// Shows what has risen: the materials are gone, and the list is long.
void zhuangBeiPanel::mergeAll() {
    // A piece has risen when another state comes next for it. Its stars alone don't tell: the search for materials writes down
    // a first star that was only implied (starsOf).
    const auto nextState = [](const Piece& piece) { return std::pair(getHechengEndQuality(piece), getHechengEndQuality2(piece)); };
    Dict<int, std::pair<int, int>> before;
    for (const Piece& piece : allPieces()) before[piece->onlyid] = nextState(piece);
    oneKeyHeCheng();
    showAllZhuangBei();
    List<Piece> risen = sortedPieces(sort_quality);
    std::erase_if(risen, [&](const Piece& piece) { return nextState(piece) == before.at(piece->onlyid); });
    Reveal reveal{.title = "合成成功", .caption = std::to_string(before.count() - allPieces().count() + risen.count()) + "件合为" + std::to_string(risen.count()) + "件"};
    if (std::ranges::any_of(risen, [](const Piece& piece) { return starsOf(*piece) > 0; })) reveal.caption += "，天品添星不增属性，三件二星方能升品";
    for (const Piece& piece : risen) {
        const Reveal::Tile tile = tileOfEquipment(piece->id, piece->quality);
        if (!reveal.tiles.empty() && reveal.tiles.back().name == tile.name && reveal.tiles.back().quality == tile.quality) ++reveal.tiles.back().count;
        else reveal.tiles.add(tile);
    }
    showReveal(std::move(reveal));
}
