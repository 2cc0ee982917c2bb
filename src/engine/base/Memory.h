#pragma once

// Without a graphics chip the pictures lie in the program's own memory, and the graphics driver takes and returns
// megabytes in each frame. Touching fresh memory is then the dearest thing that a frame can do. So what was freed is kept
// for the next use: giving it back between scenes cost that frame 30 ms, and those after it as much again.
class Memory {
public:
    static void prepare();             // keeps freed memory from now on, in large pages where the system has them
    static long inUse();               // MB of the whole program
};
