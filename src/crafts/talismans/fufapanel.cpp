/*
 * Runs the desk where a talisman is made, and shows those that are worn. next() and back() walk
 * through paper, core rune, other runes and result, and show() switches the page for each. While
 * runes are being placed, the shapes on the layer are what counts; takePieces() copies them into
 * curMakeingFu, which the later steps read and save() turns into a finished talisman. Each rune
 * shape carries its own id, so pieces() can rebuild the whole arrangement from the layer.
 */
#include "battle/skills/fufaSkill.h"
#include "crafts/talismans/TalismanViews.h"
#include "engine/ui/Area.h"
#include "sect/techniques/TechniqueCells.h"
#include "sect/techniques/TechniquePicker.h"
#include "state/GameRuning.h"
#include "state/Progress.h"

using namespace talismans;

namespace {

// On the shape of each rune: which rune it is, and where it lies.
struct drageFuwen : Component {
    int rune = 0;
    FIELDS(rune)

    Piece piece() const { return {rune, object().localPosition(), sizeOf(object()) * (1 / kCell)}; }
    void mark(bool red, bool green) { nodeBelow(object(), "red").activate(red), nodeBelow(object(), "green").activate(green); }
};

// The desk: the talismans that are worn, and the four steps in which one is made.
struct fufapanel : Component {
    enum Step { Entry, ChoosePaper, PlaceCore, PlaceRunes, Result };

    Ref<Object> enter, flow, fuzhi, runes, attr, layer, runeCells, values, helpPanel;
    List<Ref<Button>> listFuFa;
    List<Ref<Image>> steps;
    List<Ref<Object>> wornPapers;
    Ref<ListView> fuzhiContent;
    Ref<DetailHead> head;
    Ref<Text> txtHint, desc, jiban;
    Ref<Button> btnMake, btnCaiLiao, btnChengPin, btnHelp, btnPre, btnNext;
    FIELDS(enter, flow, fuzhi, runes, attr, layer, runeCells, values, helpPanel, listFuFa, steps, wornPapers, fuzhiContent, head, txtHint, desc, jiban,
           btnMake, btnCaiLiao, btnChengPin, btnHelp, btnPre, btnNext)
    Step step = Entry;
    // Its runes lag behind the layer until takePieces() runs; going back a step doesn't run it, so
    // runes placed since then are forgotten.
    oneFu curMakeingFu;                                // the talisman in the making
    bool bCheckJiBan = false;                          // the runes have grown to find their bonds; nothing else can be done

    static void messages(auto&& on) { on("fresh", &fufapanel::fresh); }
    Paper paper() const { return Paper(curMakeingFu.fuzhiId); }

    void made() override {
        for (int slot = 0; slot < listFuFa.count(); ++slot) listFuFa[slot]->onTap([this, slot] { tapSlot(slot); });
        btnHelp->onTap([this] { helpPanel->activate(true); });
        btnCaiLiao->onTap([] { openScreen("fufaPackage"); });
        btnChengPin->onTap([] { openScreen("allFuPanel"); });
        btnMake->onTap([this] { fuzhiContent->rewind(), showPapers(); });
        partOf<RedDot>(btnMake->object(), "helps").visibleIf(techniques::talismanWaits);
        object().need<Window>().btnClose->onTap([this] { step == Entry ? object().activate(false) : showEntry(); });
        btnPre->onTap([this] { back(); }).pressableIf([this] { return !bCheckJiBan; });
        btnNext->onTap([this] { next(); }).pressableIf([this] { return !bCheckJiBan && (step != PlaceCore || !pieces().empty()); });
    }

    void shown() override { showEntry(); }

    void show(Step now, const std::string& hint = {}) {
        step = now;
        // Also calls off the delayed showAttr() of growRunes(), which looks at this flag before it
        // acts.
        bCheckJiBan = false;
        enter->activate(step == Entry);
        flow->activate(step != Entry);
        fuzhi->activate(step == ChoosePaper);
        runes->activate(step == PlaceCore || step == PlaceRunes);
        attr->activate(step == Result);
        // Entry is 0 and lights no picture; ChoosePaper is 1 and lights steps[0], Result is 4 and
        // lights steps[3]. The order of the enum must follow the pictures.
        for (int i = 0; i < steps.count(); ++i) steps[i]->setPicture(i + 1 == step ? "button_jade_down" : "tooltip");
        btnNext->label = step == Result ? "制符" : "下一步";
        txtHint->set(hint);
    }

    void next() {
        if (step == ChoosePaper) takePaper();
        else if (step == PlaceCore) takeCore();
        else if (step == PlaceRunes) checkJiBan();
        else save();
    }

    void back() {
        if (step == ChoosePaper) showEntry();
        else if (step == PlaceCore) showPapers();
        else showRunes(step == Result ? kOrdinary : kCore);
    }

    // ---- What is worn

    void showEntry() {
        show(Entry);
        curMakeingFu = {};
        fresh();
    }

    void fresh() {
        dropUnusable();
        for (int slot = 0; slot < wornPapers.count(); ++slot) {
            const int* onlyId = game.zongMenData.dicEquipNewFuFa.find(slot);
            Object& holder = nodeBelow(listFuFa[slot]->object(), "holder");
            holder.eachChild([](Object& old) { old.destroy(); });
            // The cell is added while the text is worked out, and only for a filled slot, so
            // child(0) below exists whenever onlyId does.
            partOf<Text>(listFuFa[slot]->object(), "txtName").set(onlyId ? addCell("fuFaRander", holder).need<fuFaRander>().Init(*onlyId) : "未装备");
            if (onlyId) holder.child(0)->need<fuFaRander>().onTap([this, slot] { tapSlot(slot); });
            // A worn id must still lead to a talisman here, as the result is dereferenced at once.
            // An empty slot is drawn as the first paper of the table, without runes.
            drawPaper(*wornPapers[slot], onlyId ? *getFuFaByOnlyId(game, *onlyId) : oneFu{.fuzhiId = rowsOf(SD::fufa_fuzhi_Dic)[0]->id});
        }
    }

    void tapSlot(int slot) {
        if (game.danyaoSys.lstFuFa.empty()) return showTips("符法可在“宗门-祈符坛-制符”获取");
        if (slot >= techniques::kMostTalismans) return showTips("暂未开放");
        pickTechnique(ArtList::Talismans, object());
    }

    // ---- The paper

    void showPapers() {
        show(ChoosePaper, game.danyaoSys.lstFuFa.empty() ? "选一张符纸" : "选一张符纸，画过的会先清空，符文都退回");
        // Read before the list is filled, because filling chooses the first paper and its callback
        // overwrites fuzhiId. The exchange also drops the runes placed so far.
        const int before = std::exchange(curMakeingFu, {}).fuzhiId;
        // With no papers the callback below never runs, and the old drawing would stay.
        layer->eachChild([](Object& old) { old.destroy(); });
        const List<int> papers = ownedPapers();
        fuzhiContent->fill(papers, showPaperCell, [this](int id) {
            curMakeingFu.fuzhiId = id;
            const Shared<oneFu> made = getFuFaByfzId(game, id);
            layOut(made ? *made : curMakeingFu);
        });
        // The paper from before is chosen again; without one, the first that bears no talisman.
        const auto next = std::ranges::find_if(papers, [](int id) { return !getFuFaByfzId(game, id); });
        // With papers 4, 7, 9 and 7 from before, place is 1. With none from before and talismans
        // on 4 and 7, it is 2. If all bear one, it is 3, past the end, and the list's own first
        // choice stands.
        const int place = papers.contains(before) ? papers.indexOf(before) : int(next - papers.begin());
        if (place > 0 && place < papers.count()) fuzhiContent->choose(place);  // the list has chosen its first by itself
    }

    // The finer papers are drawn larger, since their cells are smaller.
    void layOut(const oneFu& talisman) {
        constexpr float kGridHeight = 462;
        const SnapGrid grid = Paper(talisman.fuzhiId).grid;
        // The grid comes out 462 high whatever its rows: a pitch of 66 with 7 rows gives scale 1,
        // a pitch of 33 gives 2. Positions inside the layer don't change with it.
        layer->setLocalScale(kGridHeight / (grid.pitch * float(grid.rows)));
        drawPaper(*layer, talisman);
    }

    void takePaper() {
        if (curMakeingFu.fuzhiId < 1) return showTips("请先选择符纸");
        const Shared<oneFu> made = getFuFaByfzId(game, curMakeingFu.fuzhiId);
        if (!made) return showRunes(kCore);
        showConfimPanel("确定要清空此符法吗？", [this, made] {
            // The new talisman takes over the old one's onlyId. From here on the old one is gone,
            // even if the desk is closed before the new one is saved.
            curMakeingFu.onlyId = made->onlyId;
            deleteFu(game, made);
            dropUnusable();
            showRunes(kCore);
        });
    }

    // ---- The runes

    // Runes of this kind can be carried; the core rune stays where it is while the others are placed.
    void showRunes(int kind) {
        show(kind == kCore ? PlaceCore : PlaceRunes, kind == kCore ? "将一枚核心符文拖到符纸上，轻点可看效用" : "拖入符文，相合者相邻则成羁绊");
        oneFu fixed{.fuzhiId = curMakeingFu.fuzhiId};
        // takePieces() later clears dicFuWen and reads only the layer, so the core must be drawn
        // there as a shape with its drageFuwen. It gets no Draggable here, which keeps it in
        // place.
        if (const int core = fufaSkill::coreRune(curMakeingFu); kind == kOrdinary) fixed.dicFuWen.set(core, curMakeingFu.dicFuWen.at(core));
        layOut(fixed);
        fillList(*runeCells, "fuwenRander", ownedRunes(kind), [this](Object& cell, int rune) {
            cell.need<Button>().onTap([rune] { openRuneCard(rune, false); });
            Draggable& drag = makeDraggable(showRuneCell(cell, rune).need<drageFuwen>());
            if (const auto* placed = curMakeingFu.dicFuWen.find(rune)) {
                // x and y were measured inside the layer, so they are set after lift(), once the
                // shape has left its cell.
                drag.lift();
                drag.object().setLocalScale(paper().runeScale);
                drag.object().setLocalPosition({(*placed)->x, (*placed)->y});
            }
        });
    }

    Draggable& makeDraggable(drageFuwen& shape) {
        Draggable& drag = shape.object().add<Draggable>();
        drag.layer = layer;
        // growRunes() disables the Draggable but not this area, hence the check of its own.
        shape.object().getOrAdd<DragArea>().tapped.listen(*this, "card", [this, &shape] { if (!bCheckJiBan) openRuneCard(shape.rune, false); });
        drag.lifted.listen(*this, "lift", [this, &shape] { shape.object().setLocalScale(paper().runeScale), lightGrid(true); });
        drag.moved.listen(*this, "move", [this, &shape] {
            const bool blocked = touches(paper(), shape.piece(), pieces());
            shape.mark(blocked, !blocked);
        });
        // The target itself is ignored, as the place on the paper decides. A yes also snaps the
        // shape to the grid, so the positions that takePieces() reads lie on cells.
        drag.accepts = [this, &shape](DropTarget*) {
            if (!mayDrop(paper(), shape.piece(), pieces())) return false;
            shape.object().setLocalPosition(paper().grid.snap(shape.piece().middle, shape.piece().cells));
            return true;
        };
        drag.dropped.listen(*this, "drop", [this, &shape](bool accepted) {
            shape.mark(false, false);
            lightGrid(false);
            if (!accepted) showTips("安装失败，请重新调整符文位置");
        });
        return drag;
    }

    void lightGrid(bool on) { nodeBelow(*layer, "gezi").activate(on); }

    List<Piece> pieces() const {
        List<Piece> all;
        layer->eachBelow<drageFuwen>([&](drageFuwen& shape) { all.add(shape.piece()); });
        return all;
    }

    // One finger may still carry a rune while another taps a button.
    bool carrying() const {
        bool any = false;
        layer->eachBelow<Draggable>([&](Draggable& drag) { any |= drag.carried(); });
        return any;
    }

    // The working talisman becomes what lies on the paper.
    void takePieces() {
        const List<Piece> all = pieces();
        curMakeingFu.dicFuWen.clear();
        for (const Piece& piece : all) curMakeingFu.dicFuWen.set(piece.rune, fuwenPostion{piece.rune, piece.middle.x, piece.middle.y, bondsOf(paper(), piece, all)});
    }

    // A rune lies on one talisman only.
    void askForUsed(int kind, std::function<void()> take) {
        std::string names;
        for (const Piece& piece : pieces()) {
            const fufa_fuwen& rune = SD::fufa_fuwen_Dic.at(piece.rune);
            // Runes of the other kind are left out: the core was asked about in its own step.
            // Nothing is taken from the other talisman yet, as take() only moves the desk on.
            if (rune.type == kind && getFuWenUsedIn(game, piece.rune)) names += (names.empty() ? "" : "、") + rune.name;
        }
        if (names.empty()) return take();
        showConfimPanel(names + "已用在另一道符上，取来后那道符" + (kind == kCore ? "便会失效" : "会减弱") + "。仍要取来吗？", std::move(take));
    }

    void takeCore() {
        if (carrying() || pieces().empty()) return showTips("必须拖动放置一个核心符文到图纸");
        if (pieces().count() > 1) return showTips("只能放置一个核心符文");
        // takePieces() has to come before showRunes(), which fetches the core from curMakeingFu.
        askForUsed(kCore, [this] { takePieces(), showRunes(kOrdinary); });
    }

    // Without any ordinary rune there is nothing to ask, and the core alone goes on to the result.
    void checkJiBan() {
        if (!carrying()) askForUsed(kOrdinary, [this] { growRunes(); });
    }
    void growRunes() {
        // Comes first because the green marks below read the bonds that it stores.
        takePieces();
        bCheckJiBan = true;
        object().eachBelow<Draggable>([](Draggable& drag) { drag.enable(false); });
        layer->eachBelow<drageFuwen>([this](drageFuwen& shape) {
            // Runes that need neighbours grow, whether these were found or not; only those with a
            // bond turn green.
            if (!SD::fufa_fuwen_Dic.at(shape.rune).AdjacentNeed.empty()) shape.object().setLocalScale(paper().runeScale * kBondGrowth);
            shape.mark(false, !curMakeingFu.dicFuWen.at(shape.rune)->jibans.empty());
        });
        after(0.5f, [this] { if (bCheckJiBan) showAttr(); });  // unless he has closed the paper
    }

    // ---- The result

    void showAttr() {
        show(Result);
        layOut(curMakeingFu);
        showSkill(*head, curMakeingFu);
        desc->set(describe(SD::fufa_fuwen_Dic.at(fufaSkill::coreRune(curMakeingFu))));
        showValues(*values, valuesOf(curMakeingFu, true));
        jiban->set(bondsInForce(curMakeingFu));
    }

    void save() {
        // Counted before finish(), which can make a worn talisman fall off: 2 before and 1 after
        // means that a place has come free for toggleWorn().
        const int before = game.zongMenData.dicEquipNewFuFa.count();
        const Shared<oneFu> made = oneFu(std::exchange(curMakeingFu, {}));
        finish(made);
        // An old one falls off when its core rune has gone into the new one.
        const bool oldFell = game.zongMenData.dicEquipNewFuFa.count() < before;
        const bool worn = toggleWorn(*made);
        showSuccess(!worn     ? "制符成功。随身已有两道，可在此更换"
                    : oldFell ? "制符成功，旧符已卸下，换上新符"
                              : "制符成功，已随身佩戴");
        if (lacksStone()) showTips("还差一枚符石，符法才会发动。历练中可以寻得");
        object().activate(false);
        if (!worn) pickTechnique(ArtList::Talismans, object(), made->onlyId);
    }
};

const Registered<drageFuwen> shapeEntry("drageFuwen");
const Registered<fufapanel> entry("fufapanel");

}  // namespace
