#pragma once
#include <string_view>

// What a stage opens behind another button than home's own: on the stage map, or among the dungeons.
struct InnerDoor {
    std::string_view button;
    int cleared;                                       // stage
    std::string_view face, name, use;                  // as it is told when a battle opens it
    int page = 0;                                      // of the map, which alone shows it
    bool (*isBegun)() = nullptr;                       // a story: marked until he has begun it

    bool isOpen() const;
    bool waits() const;                                // a story that he has never begun
};
const InnerDoor* innerDoor(std::string_view button);   // null: it is none
bool storyWaits(int firstPage, int lastPage);          // 0: also those that every page shows
