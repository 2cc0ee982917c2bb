#pragma once
#include <cstdlib>
#include <new>

// Counts how often this thread has allocated. It replaces operator new: only one source of a program may include it.
inline thread_local size_t allocations = 0;

void* operator new(size_t size) {
    ++allocations;
    if (void* block = std::malloc(size)) return block;
    throw std::bad_alloc();
}
void operator delete(void* block) noexcept { std::free(block); }
void operator delete(void* block, size_t) noexcept { std::free(block); }
