#pragma once
#include "engine/draw/Batch.h"

// A piece of a tagged text that has one style.
struct TextRun {
    std::string_view text;
    TextStyle style;
};
// Splits a text at its tags: <color=#RRGGBB|name>, <size=N>, <b> and <sprite=N>; they may be nested, and upper or lower case.
// A link, <a href=..>, shows as its words. A sprite is a coloured digit of a damage number: 0-9 damage, 10-19 critical damage,
// 20-29 healing, 30-39 spirit power; 40-43 are the signs before them. What is no tag stays as text.
// The runs are views of `tagged`: keep it while they are used.
void readRuns(std::string_view tagged, const TextStyle& style, std::vector<TextRun>& runs);

// Lines end at "\n". The pivot is that of the whole text, and aligns each line too: x 0 = left, 1 = right.
Vec2 measureTagged(std::string_view tagged, const TextStyle& style);
void drawTagged(Batch& batch, std::string_view tagged, const Affine& at, Vec2 pivot, const TextStyle& style, const Paint& paint = {});
