// The gallery's scene of the spotlight and the small effects.
#include "core/Guide.h"
#include "core/widgets/Dialogs.h"
#include "engine/data/FieldList.h"
#include "engine/object/Time.h"

namespace {

// Tries the spotlight: one button starts it, each of a list leads on.
class testGuide : public Component {
public:
    Ref<Guide> guide;
    Ref<Button> btnStart;
    List<Ref<Button>> buttons;
    FIELDS(guide, btnStart, buttons)

    void made() override {
        constexpr const char* kPressed = "点击了测试按钮";
        btnStart->onTap([this] { showTips(kPressed), guide->object().activate(true), guide->startGuide(); });
        for (const Ref<Button>& button : buttons) button->onTap([this] { showTips(kPressed), guide->nextGuide(); });
    }
};
const Registered<testGuide> guideEntry("testGuide");

// Runs to and fro about the place where it was made.
class GallerySways : public Component {
public:
    void shown() override { middle = object().position(); }
    void frame() override { object().setPosition(middle + Vec2{3 * std::sin(3 * float(Time::now())), 0}); }

private:
    Vec2 middle;
};
const Registered<GallerySways> swaysEntry("GallerySways");

// Shows and hides a node.
class GalleryFlips : public Component {
public:
    Ref<Object> node;
    FIELDS(node)
    void made() override { object().need<Button>().onTap([this] { node->activate(!node->active()); }); }
};
const Registered<GalleryFlips> flipsEntry("GalleryFlips");

}  // namespace
