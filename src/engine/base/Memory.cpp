#include "engine/base/Memory.h"
#include <fstream>
#include <malloc.h>
#include <sys/mman.h>
#include <unistd.h>

void Memory::prepare() {
    constexpr size_t kRoom = 448 << 20, kLargePage = 2 << 20;
    mallopt(M_ARENA_MAX, 1);           // one heap for all threads and all sizes
    mallopt(M_MMAP_MAX, 0);
    mallopt(M_TRIM_THRESHOLD, 2 * kRoom);
    // Stretches that heap, so that the advice covers it. What is not touched takes no memory.
    void* room = memalign(kLargePage, kRoom);
    if (room) madvise(room, kRoom, MADV_HUGEPAGE);
    free(room);
}

void Memory::giveBack() {
    constexpr long kMuch = 16;         // MB
    static long after = inUse();
    if (inUse() < after + kMuch) return;
    malloc_trim(0);
    after = inUse();
}

long Memory::inUse() {
    long pages = 0, resident = 0;
    std::ifstream("/proc/self/statm") >> pages >> resident;
    return resident * sysconf(_SC_PAGESIZE) >> 20;
}
