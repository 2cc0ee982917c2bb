/*
 * Keeps windows from opening on top of each other, and gives them title, sound and fade. Modals
 * enter themselves in a list while shown; mustWait() reads it together with scene changes and open
 * screens. inTurn() opens at once if nothing is in the way, otherwise it stores the request under
 * the scene's name. The queue's frame() looks again each time and opens at most one.
 */
#include "core/widgets/Window.h"
#include "core/AudioManager.h"
#include "core/effects/Dissolve.h"
#include "core/widgets/Lists.h"
#include "core/widgets/Prices.h"
#include "engine/base/Text.h"
#include "engine/object/Scene.h"
#include "engine/object/Time.h"

namespace {

List<Ref<Modal>> shownModals;

// Also while the scene is being left: a window that opened then would go with it.
bool mustWait() {
    bool any = Scene::leaving() || LoodingDissolve::isThere();
    // An entry whose Ref has become empty no longer blocks the queue.
    for (const Ref<Modal>& modal : shownModals) any |= bool(modal);
    // uiPre holds the screens that were opened.
    if (Object* screens = Object::findInScene("Canvas/uiPre")) screens->eachChild([&](Object& screen) { any |= screen.shown(); });
    return any;
}

// What inTurn was given, first come, first served.
struct WindowQueue : Component {
    struct Waiting {
        std::string scene;
        std::function<void()> open;
    };
    List<Waiting> waiting;

    static WindowQueue& instance() {
        static Ref<WindowQueue> made;
        if (!made) {
            Object& object = Object::make("WindowQueue");
            // Requests are kept across scenes: one made for another scene stays in the list until
            // that scene is back or dropTurns() clears it.
            object.surviveScenes();
            made = object.add<WindowQueue>();
        }
        return *made;
    }
    // The first that waits in the present scene.
    auto next() { return std::ranges::find(waiting, Scene::name(), &Waiting::scene); }

    void frame() override {
        const auto first = next();
        if (first == waiting.end() || mustWait()) return;
        // Taken out of the list before it runs, since open() may call inTurn() and so change the
        // list that `first` points into.
        const std::function<void()> open = std::move(first->open);
        waiting.erase(first);
        open();
    }
};

const Registered<Modal> modalEntry("Modal");
const Registered<Window> windowEntry("Window");
const Registered<WindowQueue> queueEntry("WindowQueue");

}  // namespace

void Modal::shown() { shownModals.add(this); }
void Modal::hidden() { shownModals.remove(this); }

void inTurn(std::function<void()> open) {
    WindowQueue& queue = WindowQueue::instance();
    // Even with the way free, a newcomer queues behind those already waiting for this scene.
    if (queue.next() == queue.waiting.end() && !mustWait()) return open();
    queue.waiting.add({Scene::name(), std::move(open)});
}
void dropTurns() { WindowQueue::instance().waiting.clear(); }

// Three letters "ABC" become "A B C"; five letters, or a title that already has a space, stay as
// they are.
std::string spacedTitle(std::string_view title) {
    constexpr int kLongest = 4;
    const int length = text::length(title);
    if (length > kLongest || title.find(' ') != title.npos) return std::string(title);
    std::string spaced;
    for (int i = 0; i < length; ++i) spaced += (i ? " " : "") + text::cut(title, i, 1);
    return spaced;
}

void Window::made() {
    btnClose->onTap([this] { close(); });
    // Goes through the button, so a tap beside the window runs the same handlers as one on
    // btnClose.
    around->onTap([this] { btnClose->tap(); });
    // Read once, here: balances must be filled before made() runs.
    for (const int item : balances) addCell("balanceCapsule", *capsules).need<Balance>().item = item;
}

void Window::shown() {
    // Without this call the window would be missing from shownModals, and the queue could open
    // another over it.
    Modal::shown();
    since = Time::real();
    if (!sound.empty()) AudioManager::PlayUISound(sound);
}

void Window::poll() {
    constexpr float kEnds = 120;                       // of the plate, beside the words; once widened it stays so
    if (title == written) return;
    txtTitle->set(spacedTitle(written = title));
    Object& plate = *txtTitle->object().parent();
    const Vec2 size = sizeOf(plate);
    // Words 300 wide need a plate of 420; one of 500 keeps its size.
    setSize(plate, {std::max(size.x, txtTitle->measured().x + kEnds), size.y});
}

void Window::bend(Affine&, Paint& paint) const {
    constexpr float kFadesIn = 0.12f;                  // s
    // Multiplied, so an inherited transparency is kept; 0.06 s after opening the window has half
    // its opacity.
    paint.tint.a *= clamp(float(Time::real() - since) / kFadesIn, 0.f, 1.f);
}
