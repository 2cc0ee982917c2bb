#pragma once
#include "engine/base/Containers.h"

struct taozhuangConfig;
struct zhuangbei;

// What is said of a piece of equipment, wherever it is shown.
constexpr int kFirstEffect = 3;                        // the quality that opens the first effect; each further one the next
bool raisesAttack(const zhuangbei& row);               // its main attribute; else hit points
std::string entryText(const zhuangbei& row, int quality);  // of the effect that this quality opens; empty: none
List<int> thresholdsOf(const taozhuangConfig& set);    // the numbers of worn pieces at which the set gives more
std::string setText(const zhuangbei& row);             // what its set gives; empty: it belongs to none
