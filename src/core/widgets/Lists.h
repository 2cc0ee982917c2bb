#pragma once
#include "engine/data/FieldList.h"
#include "engine/ui/Controls.h"

Object& addCell(std::string_view cellTemplate, Object& parent);  // a new one, not pooled; throws without such a template
Object& nodeBelow(const Object& root, std::string_view name);    // throws when there is none

// A component of a cell, or the cell itself for Object.
template <class T>
T& partOf(Object& node) {
    if constexpr (std::is_same_v<T, Object>) return node;
    else return node.need<T>();
}
// For cells too small for a class: partOf<Text>(cell, "txtName").set(row.name)
template <class T>
T& partOf(const Object& root, std::string_view name) { return partOf<T>(nodeBelow(root, name)); }

// The rows of a table, in its order, for a list.
template <class Key, class Row>
List<const Row*> rowsOf(const Dict<Key, Row>& table) {
    List<const Row*> rows;
    for (const auto& [id, row] : table) rows.add(&row);
    return rows;
}

// A few cells in a Layout, of any sizes, in place of what was there: show(Cell&, row) is called for each at once.
// They are named cell1, cell2 and so on.
template <class Cell = Object>
void fillList(Object& parent, std::string_view cellTemplate, const auto& rows, auto&& show) {
    parent.eachChild([](Object& old) { old.destroy(); });
    for (auto&& row : rows) {
        Object& cell = addCell(cellTemplate, parent);
        cell.rename("cell" + std::to_string(parent.childCount()));
        show(partOf<Cell>(cell), row);
    }
}

// A scrolling list or grid of any length, with cells of one size. Only those in sight exist, each new from its template:
// `show` is called whenever a row comes into sight, so it must capture no local by reference.
// A cell of width 0 takes its share of the list's width. With `across` the cells stand in one row.
class ListView : public Scroll {
public:
    std::string cell;                                  // template
    int columns = 0;                                   // 0: as many as fit, or one when the cells' width is 0
    Vec2 gap{14, 14};
    float padding = 12;
    std::string whenEmpty = "空空如也";
    Ref<Object> cells, ring, emptyNote;                // what holds the cells; around the chosen one; shows whenEmpty
    FIELDS_AFTER(Scroll, cell, columns, gap, padding, whenEmpty, cells, ring, emptyNote)

    // show(Cell&, const Row&). Filling again keeps the place that it is scrolled to.
    template <class Cell = Object, class Row>
    void fill(List<Row> rows, auto show) { fill<Cell>(std::move(rows), std::move(show), nullptr); }

    // The same with one chosen cell, which wears the ring: chosen(const Row&) is told at each tap on a cell, and at once
    // of the one that is chosen now (the same place as before, at first the first) unless there are no rows.
    template <class Cell = Object, class Row>
    void fill(List<Row> rows, auto show, std::type_identity_t<std::function<void(const Row&)>> chosen) {
        const auto kept = std::make_shared<const List<Row>>(std::move(rows));
        std::function<void(int)> tell;
        if (chosen) tell = [kept, chosen](int index) { chosen((*kept)[index]); };
        setRows(kept->count(), [kept, show](Object& made, int index) { show(partOf<Cell>(made), (*kept)[index]); }, tell);
    }

    int count() const { return rowCount; }
    int chosen() const { return chosenIndex; }         // from 0; -1: none
    void choose(int index);                            // as a tap on it does: brings it wholly into sight, and tells
    void scrollTo(int index);                          // as little as is needed
    void rewind();                                     // before other rows come: to the start, and the first is chosen
    Object* cellAt(int index) const;                   // null when it is out of sight

    void poll() override;
    void drawOn(Batch& batch, const Affine& at, Vec2 size, const Paint& inherited) override;

private:
    struct Grid {
        Vec2 cell, first, whole;                       // first: upper left corner of the first cell, right and down
        int perLine = 1;
        bool operator==(const Grid&) const = default;
    };
    void setRows(int count, std::function<void(Object&, int)> show, std::function<void(int)> tell);
    Grid measure() const;
    void place(Object& node, int index, float margin) const;
    float along(Vec2 v) const { return across ? v.x : v.y; }
    float scrolled() const;
    void makeCell(int index);
    void dropCells();

    int rowCount = 0, chosenIndex = -1;
    bool filled = false;                               // false until the first fill: it does not say yet that it is empty
    std::function<void(Object&, int)> showRow;
    std::function<void(int)> tellChosen;
    Vec2 cellSize;                                     // as its template gives it
    Grid grid;
    Dict<int, Ref<Object>> inSight;                    // cells by row
};
