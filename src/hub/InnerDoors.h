#pragma once
#include "engine/base/Containers.h"
#include <string_view>

// What a stage or a realm opens behind another button than home's own: on the stage map, among the dungeons, in the sect.
struct InnerDoor {
    std::string_view button;
    int cleared;                                       // stage
    std::string_view face, name, use;                  // as it is told when it opens
    int realm = 0;                                     // told as he reaches it
    int page = 0;                                      // of the map, which alone shows it
    bool (*isBegun)() = nullptr;                       // a story: marked until he has begun it

    bool isOpen() const;
    bool waits() const;                                // a story that he has never begun
};
const InnerDoor* innerDoor(std::string_view button);   // null: it is none
List<std::string_view> doorsOf(int realm);             // that are open now
bool storyWaits(int firstPage, int lastPage);          // 0: also those that every page shows
