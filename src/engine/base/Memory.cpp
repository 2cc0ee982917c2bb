#include "engine/base/Memory.h"
#include <fstream>
#include <malloc.h>
#include <sys/mman.h>
#include <unistd.h>

void Memory::prepare() {
    constexpr size_t kRoom = 256 << 20, kLargePage = 2 << 20;
    constexpr int kMuch = 8 << 20, kMostPieces = 64;
    mallopt(M_ARENA_MAX, 1);           // one heap for all threads
    mallopt(M_TRIM_THRESHOLD, -1);
    mallopt(M_MMAP_MAX, 0);
    // Stretches that heap, so that the advice covers it. What is not touched takes no memory.
    void* room = memalign(kLargePage, kRoom);
    if (room) madvise(room, kRoom, MADV_HUGEPAGE);
    free(room);
    // Only large drawings take so much in one piece, on worker threads: that stands apart, and goes back to the system.
    mallopt(M_MMAP_THRESHOLD, kMuch);
    mallopt(M_MMAP_MAX, kMostPieces);
}

long Memory::inUse() {
    long pages = 0, resident = 0;
    std::ifstream("/proc/self/statm") >> pages >> resident;
    return resident * sysconf(_SC_PAGESIZE) >> 20;
}
