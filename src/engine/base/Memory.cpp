#include "engine/base/Memory.h"
#include <fstream>
#include <malloc.h>
#include <sys/mman.h>
#include <unistd.h>

void Memory::prepare() {
    constexpr size_t kRoom = 256 << 20, kLargePage = 2 << 20;  // bytes
    constexpr int kMuch = 8 << 20;     // bytes
    constexpr int kMostPieces = 64;    // at a time: any more come from the heap
    mallopt(M_ARENA_MAX, 1);           // one heap for all threads
    mallopt(M_TRIM_THRESHOLD, -1);     // which never shrinks
    mallopt(M_MMAP_MAX, 0);            // and which `room` is taken from
    // Taken and freed at once: that stretches the heap, so that the advice covers it. Untouched room takes no memory.
    void* room = memalign(kLargePage, kRoom);
    if (room) madvise(room, kRoom, MADV_HUGEPAGE);
    free(room);
    // Pieces from kMuch on stand apart from the heap and go back to the system: only large drawings on worker threads need them.
    mallopt(M_MMAP_THRESHOLD, kMuch);
    mallopt(M_MMAP_MAX, kMostPieces);
}

long Memory::inUse() {
    long pages = 0, resident = 0;
    std::ifstream("/proc/self/statm") >> pages >> resident;
    return resident * sysconf(_SC_PAGESIZE) >> 20;
}
