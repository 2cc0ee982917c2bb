#include "core/widgets/OpenedBoxes.h"
#include "core/pure/Packed.h"
#include "core/widgets/Dialogs.h"
#include "engine/object/Object.h"
#include "engine/object/Scene.h"

namespace {

struct OpenedBoxes : Component {
    Dict<int, int> found;              // counts by item, not shown yet

    static OpenedBoxes& instance() {
        static Ref<OpenedBoxes> made;
        if (!made) {
            Object& object = Object::make("OpenedBoxes");
            object.surviveScenes();
            made = object.add<OpenedBoxes>();
        }
        return *made;
    }

    static bool isShown(std::string_view path) {
        const Object* panel = Object::findInScene(path);
        return panel && panel->shown();
    }

    // Not by inTurn(), which waits until no screen is open: that in which a box was bought stays. A reveal or an event's talk may show goods, too;
    // a conversation (TalkPanelNpc) tells of them in tips alone.
    void frame() override {
        if (found.empty() || Scene::name() != "Stage" || Scene::leaving()) return;
        if (isShown("Canvas/GetItemPanel") || isShown("Canvas/RevealPanel") || isShown("Canvas/TalkPanel")) return;
        List<ItemInfo> goods;
        for (const auto& [item, count] : std::exchange(found, {})) goods.add({item, count});
        showGetItem(Helper::packed(goods));
    }
};
const Registered<OpenedBoxes> entry("OpenedBoxes");

}  // namespace

void showFromBox(const ItemInfo& found) {
    if (found.itemCount > 0) OpenedBoxes::instance().found[found.itemId] += found.itemCount;
}
