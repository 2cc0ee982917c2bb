/*
 * Shows lists of any length with cells for just the rows near the view. setRows() stores the
 * callbacks and calls poll(), which measures the grid, destroys cells that have left the view and
 * makes those that have come into it. A changed grid drops every cell, because their places no
 * longer hold. scrollTo() and choose() move the list and poll again, so that cells and ring are up
 * to date when they return. addCell() and nodeBelow() throw instead of returning null, so their
 * results are used unchecked.
 */
#include "core/widgets/Lists.h"
#include "engine/object/Templates.h"

static const Registered<ListView> entry("ListView");

Object& addCell(std::string_view cellTemplate, Object& parent) {
    Object* cell = Templates::make(cellTemplate);
    if (!cell) throw Failure("there is no template " + std::string(cellTemplate));
    cell->moveTo(&parent, Object::Keep::Local);
    return *cell;
}

Object& nodeBelow(const Object& root, std::string_view name) {
    Object* node = root.findBelow(name);
    if (!node) throw Failure(root.path() + " lacks " + std::string(name));
    return *node;
}

// ---- Rows and the chosen one --------------------------------------------------------------------------------------

void ListView::setRows(int count, std::function<void(Object&, int)> show, std::function<void(int)> tell) {
    // A cell is made only to read its size from the template, and destroyed at once.
    Object& sample = addCell(cell, *cells);
    cellSize = {sample.area->size.x, sizeOf(sample).y};  // the width as it is written: 0 is a share of the list's
    sample.destroy();
    // The old cells show old rows. With inSight empty, poll() makes them all anew through the new
    // showRow.
    dropCells();
    filled = true;
    rowCount = count;
    showRow = std::move(show);
    tellChosen = tell;
    // The choice stays at its place as far as the rows allow: 9 becomes 4 when five rows are left,
    // and -1 becomes 0. Without rows or without tell there is none.
    chosenIndex = tell && count > 0 ? clamp(chosenIndex, 0, count - 1) : -1;
    poll();
    setShare(share());                                 // a list that got shorter must not hang beyond its end
    // Called last and through the parameter, not tellChosen: the callback may fill this list again
    // and replace that member.
    if (chosenIndex >= 0) tell(chosenIndex);
}

void ListView::choose(int index) {
    if (!tellChosen || index < 0 || index >= rowCount) return;
    // Set before scrollTo(), whose poll() puts the ring around chosenIndex.
    chosenIndex = index;
    scrollTo(index);
    const auto tell = tellChosen;                      // it may fill the list anew
    tell(index);
}

void ListView::rewind() {
    // Nobody is told here; the next setRows() turns -1 into the first row and tells of that.
    chosenIndex = -1;
    toStart();
}

Object* ListView::cellAt(int index) const { return inSight.get(index, nullptr).get(); }

// ---- Places -------------------------------------------------------------------------------------------------------

ListView::Grid ListView::measure() const {
    const Vec2 own = sizeOf(object());
    // Length of some cells with gaps between them: three of 100 with gaps of 14 take 3 * 114 - 14
    // = 328. For no cells it would be -14, hence the 0.
    const auto span = [](int count, float size, float between) { return std::max(0.f, float(count) * (size + between) - between); };
    Grid now{.cell = cellSize};
    if (across) {
        const float length = span(rowCount, cellSize.x, gap.x);
        // At least the list's own width, so that a short row is centred: 328 in a list of 500
        // starts at 86.
        now.whole = {std::max(own.x, length + 2 * padding), own.y};
        now.first = (now.whole - Vec2{length, cellSize.y}) / 2;
        return now;
    }
    // One gap is added because the last cell needs none behind it. In a width of 352 with padding
    // 12 and gap 14 this is 342, room for three cells of 100; cells of width 0 in three columns
    // get 342 / 3 - 14 = 100.
    const float room = own.x - 2 * padding + gap.x;
    now.perLine = std::max(1, columns > 0 || cellSize.x <= 0 ? columns : toInt(room / (cellSize.x + gap.x)));
    if (cellSize.x <= 0) now.cell.x = room / float(now.perLine) - gap.x;
    now.first = {(own.x - span(now.perLine, now.cell.x, gap.x)) / 2, padding};
    // A line that is only partly filled counts whole: seven rows at three per line make (7 + 2) /
    // 3 = 3 lines.
    now.whole = {own.x, span((rowCount + now.perLine - 1) / now.perLine, cellSize.y, gap.y) + 2 * padding};
    return now;
}

void ListView::place(Object& node, int index, float margin) const {
    const Vec2 slot = across ? Vec2{float(index), 0} : Vec2{float(index % grid.perLine), float(index / grid.perLine)};
    const Vec2 middle = grid.first + slot * (grid.cell + gap) + grid.cell / 2;
    // The grid counts downwards from the upper left corner, but y grows upwards, hence the minus.
    // The margin is added on each side.
    areaOf(node) = {.anchorLow = {0, 1}, .anchorHigh = {0, 1}, .position = {middle.x, -middle.y}, .size = grid.cell + Vec2{margin, margin} * 2};
    node.areaChanged();
}

float ListView::scrolled() const { return share() * std::max(0.f, along(grid.whole - sizeOf(object()))); }

void ListView::scrollTo(int index) {
    // The grid must fit the present size and rows before it is used for reckoning.
    poll();
    const float seen = along(sizeOf(object())), room = along(grid.whole) - seen;
    // Everything is in view already, and the division below needs a room above 0.
    if (room <= 0) return;
    const float start = along(grid.first) + float(index / grid.perLine) * along(grid.cell + gap);
    // The lower bound shows the cell's end, the upper its start. In a view of 400, a cell of 100
    // that starts at 582 with padding 12 allows 294 to 570: from 0 the list moves to 294, from 350
    // not at all.
    setShare(clamp(scrolled(), start + along(grid.cell) + padding - seen, start - padding) / room);
    poll();
}

// ---- The cells in sight -------------------------------------------------------------------------------------------

void ListView::makeCell(int index) {
    Object& made = addCell(cell, *cells);
    inSight[index] = made;
    made.rename("cell" + std::to_string(index + 1));
    place(made, index, 0);
    // The new cell was added last and would be drawn over the ring.
    ring->toFront();
    guarded(made, "show", [&] { showRow(made, index); });
    // A cell keeps its row for as long as it exists, so the handler can hold the index.
    if (tellChosen) made.getOrAdd<Button>().onTap([this, index] { choose(index); });
}

void ListView::dropCells() {
    for (const auto [index, made] : inSight)
        if (made) made->destroy();
    inSight.clear();
}

void ListView::poll() {
    constexpr float kRingMargin = 8;
    emptyNote->activate(filled && rowCount == 0 && !whenEmpty.empty());
    if (emptyNote->active()) partOf<Text>(*emptyNote, "words").set(whenEmpty);
    ring->activate(chosenIndex >= 0);
    if (!filled) return;
    // Differs after a new row count or a resized list, for example. Cells made for the old grid
    // have wrong places and perhaps wrong widths.
    if (const Grid now = measure(); now != grid) {
        grid = now;
        setSize(*cells, grid.whole);
        dropCells();
    }
    if (chosenIndex >= 0) place(*ring, chosenIndex, kRingMargin);

    // One line more at each end: the list may move on before it is drawn.
    const float pitch = std::max(1.f, along(grid.cell + gap)), start = scrolled() - along(grid.first);
    const int from = std::max(0, toInt(start / pitch) - 1) * grid.perLine;
    const int to = std::min(rowCount, (toInt((start + along(sizeOf(object()))) / pitch) + 2) * grid.perLine);
    for (const auto [index, made] : inSight) {
        if (index >= from && index < to) continue;
        if (made) made->destroy();
        inSight.remove(int(index));
    }
    // Cells still in sight are left alone, so showRow runs once for each time a row comes into
    // range.
    for (int index = from; index < to; ++index)
        if (!inSight.has(index)) makeCell(index);
}

// A thin mark along the edge tells that there is more, and where one is.
void ListView::drawOn(Batch& batch, const Affine& at, Vec2 size, const Paint& inherited) {
    constexpr float kThick = 4, kShortest = 36;
    if (!moves(across)) return;
    // The mark's share of the track is the view's share of the whole: 400 * 424 / 1600 = 106. In
    // very long lists it stays at 36 to remain visible.
    const float track = along(size) - 2 * padding, length = std::max(kShortest, track * along(size) / along(grid.whole));
    // Counted from the middle: with a track of 400 and a mark of 106 it runs from -147 at the
    // start to 147 at the end.
    const float shift = (share() - 0.5f) * (track - length);
    const Vec2 middle = across ? Vec2{shift, (kThick - size.y) / 2} : Vec2{(size.x - kThick) / 2, -shift};
    batch.picture(Picture("white"), at * Affine{1, 0, 0, 1, middle.x, middle.y}, across ? Vec2{length, kThick} : Vec2{kThick, length},
                  {0.5f, 0.5f}, Paint{.tint = Colour::hex(0xA08A5C, 0.7f)}.under(inherited));
}
