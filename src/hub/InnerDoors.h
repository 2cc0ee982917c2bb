#pragma once
#include "engine/base/Containers.h"
#include <string_view>

// What a stage or a realm opens behind another button than home's own: on the stage map, among the dungeons, in the sect.
struct InnerDoor {
    std::string_view button;                           // the name of its node; what has no node of its own has a name all the same
    int cleared;                                       // the stage that opens it; 0: none
    std::string_view face, name, use;                  // told when it opens: its picture, its name, what it is for
    // The player's level at which it is told; 0: it is told after its stage. The palace is told both times: it shows first, and opens later.
    int realm = 0;
    int page = 0;                                      // the one page of the stage map that shows it; 0: every page, or it is elsewhere
    bool (*isBegun)() = nullptr;                       // a story: marked until he has begun it

    bool isOpen() const;
    bool waits() const;                                // a story that he has never begun
};
const InnerDoor* innerDoor(std::string_view button);   // null: none of that name
List<std::string_view> doorsOf(int realm);             // those to be told at that level, if their stage is cleared
bool storyWaits(int firstPage, int lastPage);          // on these pages; page 0 has the stories that every page shows
