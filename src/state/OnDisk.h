#pragma once
#include <cstdint>

// For what may only go on when the disk has it:
//
//     for (const uint64_t round = saveRound(); !isOnDisk(round);) co_await nextFrame();
uint64_t saveRound();              // what the frames until now have saved ...
bool isOnDisk(uint64_t round);     // ... is there
