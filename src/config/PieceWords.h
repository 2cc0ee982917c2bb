#pragma once
#include <string>

struct zhuangbei;

// What is said of a piece of equipment, wherever it is shown.
constexpr int kFirstEffect = 3;                        // the quality that opens the first effect; each further one the next
bool raisesAttack(const zhuangbei& row);               // its main attribute; else hit points
std::string entryText(const zhuangbei& row, int quality);  // of the effect that this quality opens; empty: none
