/*
 * Draws the board as diamonds and moves the hero's piece over it. lay() builds the nodes for a
 * visit and must come first; until then frame() does nothing. An allowed tap leads from tapped()
 * to arrive(), which sets off, waits for the move and lets refresh() land the visit and show new
 * arrows. Meanwhile frame() reads the Controller anew each time, fades cells, adds and drops
 * figures to match, and shifts the whole board against the piece's position.
 */
#include "story/board/Steps.h"
#include "core/widgets/Lists.h"
#include "engine/base/Log.h"
#include "engine/object/Time.h"
#include "engine/object/Tween.h"
#include "story/board/Presentation.h"

static constexpr Vec2 kHalfBox{112, 60};               // a box is a diamond: from its middle to its right and upper corner
static constexpr float kMoveSeconds = 0.4f, kFadeSeconds = 0.6f;

namespace {
// Both distances count as shares of the half box, and their sum is 1 on the slanted edge: (56, 30)
// gives 0.5 + 0.5 and hits, (100, 50) gives about 1.73 and misses, though it lies in the rectangle
// round the diamond.
struct BoxButton : Button {            // takes taps on its diamond only
    bool hit(Vec2 local) const override { return std::abs(local.x) / kHalfBox.x + std::abs(local.y) / kHalfBox.y <= 1; }
};
}
static const Registered<BoxButton> buttonEntry("BoxButton");
static const Registered<Steps> entry("Steps");

// Where the middle of a box is drawn.
static Vec2 spotOf(const BoardBox& box) { return Vec2{float(box.u - box.v), -float(box.u + box.v)} * kHalfBox; }
// Goes at most step nearer and stops exactly on the goal: 0.9 towards 1 by 0.2 gives 1. step must
// not be negative.
static float towards(float value, float goal, float step) { return value + std::clamp(goal - value, -step, step); }

void Steps::lay(Controller& begun) {
    // Cells and tap handlers point to the script's boxes too, so these and the Controller must
    // stay in place while the board is in use.
    visit = &begun;
    List<const BoardBox*> backFirst;
    for (const BoardBox& box : visit->script.boxs) backFirst.add(&box);
    // spotOf() puts a larger u + v lower on the screen, (0, 0) at y 0 and (1, 1) at y -120, so
    // nearer tiles are added after those behind them.
    std::ranges::sort(backFirst, {}, [](const BoardBox* box) { return box->u + box->v; });
    for (const BoardBox* box : backFirst) addBox(*box);
    partOf<Image>(*playericon, "figure").setPicture(visit->map.pawn);
    player->setLocalPosition(spotOf(visit->here()));
}

void Steps::addBox(const BoardBox& box) {
    Object& node = addCell("boardBox", *boxs);
    node.rename(box.name);
    node.setLocalPosition(spotOf(box));
    node.need<Button>().onTap([this, &box] { tapped(box); });
    Cell cell{&box, &partOf<Image>(node, "tile"), &partOf<Image>(node, "mist"), {}, &addCell("boardArrow", *arrows)};
    cell.tile->setPicture("board_tile_" + box.tile);
    cell.arrow->setLocalPosition(spotOf(box));
    if (!box.prop.empty()) {
        // Props go among the figures in charas, so that sortByDepth() can rank them together.
        cell.prop = &addCell("boardProp", *charas).need<Image>();
        cell.prop->setPicture("board_prop_" + box.prop);
        const bool walkedOn = box.tagged("box");       // the prop leaves room for pieces
        cell.prop->object().setLocalPosition(spotOf(box) + (walkedOn ? Vec2{-34, 14} : Vec2{}));
        cell.prop->object().setLocalScale(walkedOn ? 0.72f : 0.9f);
    }
    cells.add(cell);
}

Task Steps::fallToBox() {
    constexpr float kHeight = 600, kFall = 2;          // kFall: s
    // Only playericon falls; player already stands on the box. Both tweens last 2 s with the same
    // easing, and 1800 degrees are whole turns, so the figure lands with the width it had at the
    // start of the spin.
    constexpr float kFiveTurns = 5 * 360;
    playericon->setLocalPosition({0, kHeight});
    co_await seconds(1);
    numberTo(*playericon, "spin", [] { return 0.f; }, kFiveTurns, kFall, [this](float degrees) {
        playericon->setLocalScale({Vec2::towards(degrees).x, 1});
    }).ease(Ease::OutSine);
    co_await moveYTo(*playericon, 0, kFall).ease(Ease::OutSine);
}

void Steps::tapped(const BoardBox& box) {
    if (lock_click || arriving) return;
    Log::debug("点击到" + box.name);
    if (visit->mayEnter(box)) arrive(&box, true);
    else Log::debug(std::to_string((box.place() - visit->here().place()).length()) + "距离不够或者这个不是可走的格子");
}

Task Steps::arrive(const BoardBox* box, bool newRecord) {
    arriving = true;
    clearArrows();
    visit->setOff(*box);
    co_await playerMoveT0(spotOf(*box));
    // Cleared before refresh(): should the landing lead to another arrive(), its flag must not be
    // wiped out from here.
    arriving = false;
    refresh(newRecord);
}

// The piece turns to where it goes, and hops.
Task Steps::playerMoveT0(Vec2 spot) {
    // A step up in u alone goes 112 to the right, one in v alone 112 to the left. Arriving on the
    // same box gives 0, so the piece neither turns nor hops.
    if (const float way = spot.x - player->localPosition().x; std::abs(way) > 1) {
        scaleXTo(*playericon, way < 0 ? -1 : 1, 0.15f);
        // Two loops of 0.2 s fill the 0.4 s of the move, which alone is awaited.
        moveYTo(*playericon, 36, kMoveSeconds / 2).loops(2);
    }
    co_await moveLocalTo(*player, spot, kMoveSeconds).ease(Ease::InOutQuad);
}

void Steps::refresh(bool newRecord) {
    visit->land(newRecord);
    refreshArrows();
}

void Steps::refreshArrows() {
    const BoardBox& here = visit->here();
    for (const Cell& cell : cells) {
        const BoardBox& box = *cell.box;
        if (&box == &here || !visit->mayEnter(box)) continue;
        // From (2, 2) the box (3, 2) lies at (112, -60) on the screen, hence "se", and (2, 3) at
        // (-112, -60), hence "sw".
        const std::string way = box.u > here.u ? "se" : box.u < here.u ? "nw" : box.v > here.v ? "sw" : "ne";
        cell.arrow->need<Image>().setPicture("board_arrow_" + way);
        helper::fadingSet(*cell.arrow, true, 0.5f);
    }
}

void Steps::clearArrows() {
    // Tweens stop first, so that a fade begun by refreshArrows() does not go on with a hidden
    // arrow.
    arrows->eachChild([](Object& arrow) { stopTweens(arrow), arrow.activate(false); });
}

void Steps::fogColor(Colour colour, float time) {
    // The tween blends from a copy of the starting colour, not from the changing field; shade()
    // reads fogColour each frame.
    if (time <= 0) fogColour = colour;
    else numberTo(object(), "fog", [] { return 0.f; }, 1, time, [this, from = fogColour, colour](float share) {
        fogColour = {std::lerp(from.r, colour.r, share), std::lerp(from.g, colour.g, share), std::lerp(from.b, colour.b, share),
                     std::lerp(from.a, colour.a, share)};
    });
}

void Steps::frame() {
    if (!visit) return;
    // No area appears before another that vanishes has faded.
    const bool leaving = std::ranges::any_of(cells, [this](const Cell& cell) { return cell.there > 0 && !visit->isActive(*cell.box); });
    // The order counts: shade() sets clear, which placeFigures() passes on to the figures, and new
    // figures must exist before sortByDepth() ranks them.
    for (Cell& cell : cells) shade(cell, !leaving);
    placeFigures();
    sortByDepth();
    ring->setLocalPosition(spotOf(visit->here()));
    object().setLocalPosition(-player->localPosition());
}

void Steps::shade(Cell& cell, bool mayAppear) {
    const BoardBox& box = *cell.box;
    const float step = Time::delta() / kFadeSeconds;
    // Only a cell still at 0 waits; one that has begun to appear goes on.
    const bool active = visit->isActive(box) && (mayAppear || cell.there > 0);
    // Scenery shows one box beyond what is in sight. Mist is thick up to the second, and thin further away.
    const bool seen = visit->fog.isClear(box.place(), box.tagged("box") ? 0 : BoardBox::kApart);
    cell.there = towards(cell.there, !active ? 0 : visit->fog.isClear(box.place(), 2 * BoardBox::kApart) ? 1 : 0.35f, step);
    cell.clear = towards(cell.clear, active && seen, step);
    cell.tile->tint.a = cell.clear;
    if (cell.prop) cell.prop->tint.a = cell.clear;
    const auto lit = [](float share) { return 0.45f + 0.55f * share; };  // the drawing is dark already
    // With fog alpha 0.8, there 1 and clear 0.25 the mist gets 0.8 * 1 * 0.75 = 0.6; a fully clear
    // box has none.
    cell.mist->tint = {lit(fogColour.r), lit(fogColour.g), lit(fogColour.b), fogColour.a * cell.there * (1 - cell.clear)};
}

// Figures come, go and change with the story; the fog hides them with their box.
void Steps::placeFigures() {
    for (const int id : pieces.keys()) {
        const placedNpcRecord* figure = visit->placedNpcDic.find(id);
        if (figure && figure->img() == pieces[id].img) continue;
        // The entry goes at once, while old holds the node until its fade ends. If only the
        // picture changed, the loop below makes the new piece in the same frame.
        const Ref<Object> old = pieces[id].node;
        Log::debug("移除了" + old->name());
        fadeTo(*old, 0, figure ? 0.5f : 0.3f).then([old] { old->destroy(); });
        pieces.remove(id);
    }
    for (const auto& [id, figure] : visit->placedNpcDic) {
        const auto cell = std::ranges::find(cells, visit->script.findBox(figure.who->appearPos), &Cell::box);
        if (cell == cells.end()) continue;
        if (!pieces.has(id)) pieces.set(id, setCharaState(figure));
        float& alpha = pieces[id].node->need<Group>().alpha;
        alpha = towards(alpha, cell->clear, Time::delta() / kFadeSeconds);
    }
}

Steps::Piece Steps::setCharaState(const placedNpcRecord& figure) {
    // Poses 11 to 14 stand at an edge of the box, all others beside its middle, where the hero's piece lands.
    static const Dict<std::string, Vec2> kEdges = {{"11", {56, -30}}, {"12", {56, 30}}, {"13", {-56, 30}}, {"14", {-56, -30}}};
    const chara& who = *figure.who;
    int others = 0;
    // The new figure is not in pieces yet. others decides the shift: 0 gives none, 1 gives (34,
    // 20), 2 gives (-34, -20), 3 gives (68, 40), as (others + 1) / 2 drops the remainder.
    for (const int id : pieces.keys()) others += visit->script.charaDic.at(id).appearPos == who.appearPos;
    const std::string img = figure.img();
    Log::debug("摆放小人：" + who.name + "第" + std::to_string(figure.caseNum) + "个情况");
    // People are "img_npc_pic_...", beasts "whole:..."; any other picture is a thing.
    Object& node = addCell(syntax::has(img, "img") ? "charaObj" : img.starts_with("whole:") ? "beastObj" : "thingObj", *charas);
    node.rename(std::to_string(who.id));
    // Further figures on a box stand at both sides of the first one, by turns.
    const Vec2 aside = Vec2{-34, -20} * ((0.5f - float(others % 2)) * 2 * float((others + 1) / 2));
    node.setLocalPosition(spotOf(*visit->script.findBox(who.appearPos)) + kEdges.get(who.placeState, {50, 2}) + aside);
    if (who.placeState == "2") node.setLocalAngle(-70);              // lying
    if (who.placeState == "3") node.setLocalScale({-1, 1});          // turned about
    partOf<Image>(node, "playerIcon").setPicture(img);
    return {&node, img};
}

// What stands further down the screen is nearer, and drawn later.
void Steps::sortByDepth() {
    // Insertion sort by falling y: with 60, -60, 0 the third child moves to index 1. The
    // comparison is strict, so figures of equal height keep their order from frame to frame.
    for (int i = 1; i < charas->childCount(); ++i) {
        Object& piece = *charas->child(i);
        int place = i;
        while (place > 0 && charas->child(place - 1)->localPosition().y < piece.localPosition().y) --place;
        if (place != i) piece.moveToIndex(place);
    }
}
