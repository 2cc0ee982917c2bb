#pragma once
#include "engine/base/Containers.h"
#include <cstdint>

// For what may only go on when the disk has it:
//
//     for (const uint64_t round = saveRound(); !isOnDisk(round);) co_await nextFrame();
uint64_t saveRound();              // number of the last write begun: it and those before hold what earlier frames have saved
bool isOnDisk(uint64_t round);     // all writes up to that number are done

// After a frame: the records that have changed since they were written, though nobody has asked to save them. During a
// fight and a story's talk that is as it should be: they save at their end.
List<std::string> unsavedRecords();
