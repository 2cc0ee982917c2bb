/*
 * Registers named counts, each worked out anew when it is read. Some cover the store alone, others
 * add what lies on the ground.
 */
#include "cave/map/Things.h"
#include "player/Player.h"

// What `print` knows of the cave's workshops.

static int storedOrLying(int item) {
    // With 3 in store and piles of 2 and 4 lying about, the result is 9.
    int count = model().stock(item);
    for (const auto& pile : model().ItemDroppedTempList)
        if (pile->itemAttribute->Id == item) count += pile->itemAttribute->Num;
    return count;
}

[[maybe_unused]] static const bool known = [] {
    // The inner lambda copies the function, since it outlives this call.
    const auto counts = [](const std::string& name, std::function<int()> count) { Player::value(name, [count] { return std::to_string(count()); }); };
    counts("caveSatiety", [] { return model().getNutritiveValue(); });
    counts("caveWicks", [] { return model().data.listLights.count(); });
    counts("caveMillet", [] { return storedOrLying(200001); });
    counts("caveSeeds", [] { return storedOrLying(200011); });
    counts("cavePills", [] { return model().stock(55102); });
    return true;
}();
