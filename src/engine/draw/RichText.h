#pragma once
#include "engine/draw/Batch.h"

// A piece of a tagged text that has one style.
struct TextRun {
    std::string_view text;             // of the text given, or of a constant
    TextStyle style;
    std::string_view link;             // of <a href=..>; "" = none
};
// <color=#RRGGBB|name>, <size=N>, <b>, <sprite=N> (digits of the damage sheet) and <a href=..>; nested, case-blind.
// What is no tag stays as text. The runs are views of `tagged`: keep it while they are used.
void readRuns(std::string_view tagged, const TextStyle& style, std::vector<TextRun>& runs);

// Lines at "\n", one below the other, each standing by the pivot like the whole.
Vec2 measureTagged(std::string_view tagged, const TextStyle& style);
void drawTagged(Batch& batch, std::string_view tagged, const Affine& at, Vec2 pivot, const TextStyle& style, const Paint& paint = {});
