#pragma once

// Without a graphics chip the pictures lie in the program's own memory, and the driver takes and returns megabytes in
// each frame. Touching fresh memory for the first time is then the dearest thing that a start does.
class Memory {
public:
    static void prepare();             // what is freed is kept for the next use, and comes in large pages where the system has them
    static void giveBack();            // what is free, to the system, if the program has grown much since the last time
    static long inUse();               // MB
};
