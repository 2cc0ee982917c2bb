/*
 * Turns the places in a stage's row into coordinates, falling back on the middle of its map.
 */
#include "battle/flow/Places.h"
#include "config/Stages.h"
#include "core/pure/Packed.h"
#include "engine/base/Text.h"

Vec2 placeOf(std::string_view xy, Vec2 otherwise) {
    if (xy.empty()) return otherwise;
    const List<std::string> fields = text::split(xy, ':');
    return {float(Helper::wholeOf(fields[0])), float(Helper::wholeOf(fields[1]))};
}

static Vec2 middleOf(const stage& row) { return {float(row.mapW / 2), float(row.mapH / 2)}; }

Vec2 heroStart(const stage& row) { return placeOf(row.HeroXY, middleOf(row)); }

Vec2 bossStart(const stage& row) {
    constexpr Vec2 kAhead{6, 0};
    // On a map of 40 x 20 without a place for the boss this gives {26, 10}.
    return placeOf(row.BOSSXY, middleOf(row) + kAhead);
}
