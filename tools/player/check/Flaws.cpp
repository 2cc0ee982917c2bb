#include "player/check/Flaws.h"
#include "core/widgets/Lists.h"
#include "core/widgets/Prices.h"
#include "core/widgets/Readouts.h"
#include "engine/draw/Gathered.h"
#include "engine/ui/Controls.h"
#include "engine/ui/Kinds.h"
#include "player/Live.h"
#include "player/Player.h"

namespace {

// Lengths are units of the canvas.
constexpr float kLeastFont = 18, kLeastButton = 40;
constexpr float kWide = 1600, kNarrowScale = 0.88f;    // on a canvas narrower than kWide the least sizes are so much smaller
constexpr float kSlack = 4;                            // so far rims and rounded corners may overlap

// Width and height of what two areas share; one of them below 0: nothing.
Vec2 shared(const Rect& a, const Rect& b) {
    return {std::min(a.high().x, b.high().x) - std::max(a.x, b.x), std::min(a.high().y, b.high().y) - std::max(a.y, b.y)};
}
bool meet(const Rect& a, const Rect& b, float slack) { return shared(a, b).x > slack && shared(a, b).y > slack; }
bool holds(const Rect& outer, const Rect& inner) {
    const Vec2 both = shared(outer, inner);
    return both.x >= inner.width - kSlack && both.y >= inner.height - kSlack;
}
std::string whole(float number) { return std::to_string(toInt(std::round(number))); }

// A picture that stretches between fixed edges, such as a panel's.
bool isPlate(const Image& image) { return image.picture.margins() != Picture::Margins{}; }

// A dimmer, panel or wide plate: it is meant to hide what lies behind it.
bool isWindow(const Object& object) {
    constexpr float kWidePlate = 240;
    const Image* image = object.get<Image>();
    return image && sizeOf(object).x >= kWidePlate && (image->covers() || isPlate(*image) || sizeOf(object).y >= kLeastHeight);
}

// Whether letters stand on the painted frame at the left or right side of a window. A picture without a margin above is a plate or strip:
// words may stand near its ends.
bool touchesFrame(const Object& window, const Rect& ink) {
    constexpr float kFrame = 0.6f;     // its share of the edge that doesn't stretch
    const Image* image = window.get<Image>();
    const Picture::Margins margins = image ? image->picture.margins() : Picture::Margins();
    const Rect inside = rectOf(window);
    return margins.top > 0 && inside.contains(ink.centre()) && (ink.x - inside.x < margins.left * kFrame || inside.high().x - ink.high().x < margins.right * kFrame);
}

// "9.450001": a sum of floats that nobody has rounded.
bool isRaw(const std::string& words) {
    constexpr size_t kDecimals = 4;
    const auto digitsFrom = [&](size_t at) { return std::min(words.find_first_not_of("0123456789", at), words.size()) - at; };
    for (size_t at = words.find('.'); at != words.npos; at = words.find('.', at + 1))
        if (digitsFrom(at + 1) >= kDecimals) return true;
    return false;
}

struct Words {
    const Object* object;
    std::string text;                  // the first line: all that is told, and searched for raw figures
    Rect ink;                          // what the letters take, on the canvas
    float font;                        // height of a letter as it is seen
};

// Looks at one canvas as it is made, and adds to the flaws.
class Look {
public:
    Look(const Canvas& canvas, List<std::string>& flaws) : canvas(canvas), flaws(flaws) {
        gather(canvas.object());
        for (const Words& one : words) judge(one);
        for (const Object* button : buttons) judge(*button);
    }

private:
    void gather(Object& object) {
        const Group* group = object.get<Group>();
        if (!object.shown() || (group && group->alpha < 0.99f) || object.name() == "TipsPanel") return;  // tips and what fades pass by
        eachControl(object, [&](Control& control) {
            if (const Text* text = dynamic_cast<Text*>(&control); text && text->letters() > 0) add(wordsOf(*text));
            if (const ListView* list = dynamic_cast<ListView*>(&control)) judge(*list);
            if (const Image* image = dynamic_cast<Image*>(&control); image && image->picture.name() == "tile_select") judgeChosen(object);
            if (dynamic_cast<RedDot*>(&control) && isSeen(object, rectOf(object))) dots.add(&object);
            Button* button = dynamic_cast<Button*>(&control);
            if (button && !button->label.empty() && !dynamic_cast<CostButton*>(button)) add(wordsOf(*button));  // a CostButton's words are a Text
            if (button && Pointer::refusal(*button).empty()) buttons.add(&object);
            if (button) judgeMiddle(object);
        });
        object.eachChild([&](Object& child) { gather(child); });
    }

    // The middle of a button that is seen takes the press, or what it holds does, such as the card in a slot.
    void judgeMiddle(const Object& button) {
        const Object* cover = nullptr;
        for (Object* front : Pointer::under(Pointer::spotOf(button))) {
            if (front->isBelow(button)) {
                if (cover) flaws.add(button.path() + " is covered by " + cover->path());
                return;
            }
            if (isWindow(*front) || holds(rectOf(*front), rectOf(button))) return;
            eachControl(*front, [&](const Control& control) { if (control.covers()) cover = front; });
        }
    }

    // How much larger an object is seen than its own units say.
    float scaleOf(const Object& object) const { return std::abs(object.worldScale().y / canvas.object().worldScale().y); }

    Words wordsOf(const Text& text) const {
        const float font = text.measured().y * scaleOf(text.object()) / float(text.lines()) / text.lead;
        return {&text.object(), text.line(0), text.ink(), font};
    }

    Words wordsOf(const Button& button) const {
        constexpr float kMargins = 20;                 // a label shrinks to fit between them (Button::drawOn)
        const float width = Batch::measure(button.label, {.size = button.font}).x;
        const float scale = std::min(1.f, (sizeOf(button.object()).x - kMargins) / width) * scaleOf(button.object());
        const Vec2 size = Vec2{width, button.font} * scale, low = rectOf(button.object()).centre() - size * 0.5f;
        return {&button.object(), button.label, {low.x, low.y, size.x, size.y}, size.y};
    }

    // Words and red dots count where they are seen: not under another window, nor rolled out of a list, if only in part.
    bool isSeen(const Object& object, const Rect& ink) const {
        for (const Object* above = object.parent(); above; above = above->parent())
            if (above->get<Scroll>() && !holds(rectOf(*above), ink)) return false;
        for (const float share : {0.1f, 0.9f})         // near both ends
            for (Object* front : Pointer::under(canvas.toScreen({ink.x + ink.width * share, ink.centre().y}))) {
                if (&object == front || object.isBelow(*front)) break;
                if (isWindow(*front)) return false;
            }
        return true;
    }
    void add(const Words& one) {
        if (isSeen(*one.object, one.ink)) words.add(one);
    }

    // An object named "glyph" is part of a picture, whose letters may be small.
    void judge(const Words& one) {
        const auto tell = [&](const std::string& what) { flaws.add(one.object->path() + " \"" + one.text + "\" " + what); };
        if (one.font < least(kLeastFont) && one.object->name() != "glyph") tell("has letters of " + whole(one.font));
        if (isRaw(one.text)) tell("has a figure that isn't rounded");
        const Vec2 screen = canvas.size();
        if (!holds({-screen.x / 2, -screen.y / 2, screen.x, screen.y}, one.ink)) tell("leaves the screen");
        if (const Object* plate = plateOf(*one.object); plate && rectOf(*plate).contains(one.ink.centre()) && !holds(rectOf(*plate), one.ink))
            tell("spills out of " + plate->name());
        else if (plate && isWindow(*plate) && touchesFrame(*plate, one.ink)) tell("touches the frame of " + plate->name());
        for (const Words* other = &one + 1; other != words.data() + words.size(); ++other)
            if (meet(one.ink, other->ink, kSlack)) tell("runs into " + other->object->path());
        for (const Object* dot : dots)
            if (meet(one.ink, rectOf(*dot), kSlack)) tell("lies under the red dot of " + dot->parent()->path());
        for (const Object* button : buttons)
            if (!button->get<Button>()->surface.empty() && button != one.object && !one.object->isBelow(*button) && meet(one.ink, rectOf(*button), kSlack))
                tell("runs into " + button->path());
    }

    // The nearest panel, plate or button that the words are written on.
    static const Object* plateOf(const Object& words) {
        for (const Object* above = words.parent(); above; above = above->parent()) {
            if (const Button* button = above->get<Button>(); button && !button->surface.empty()) return above;
            if (const Image* image = above->get<Image>()) return isPlate(*image) ? above : nullptr;
        }
        return nullptr;
    }

    void judge(const Object& button) {
        const Rect rect = rectOf(button);
        if (std::min(rect.width, rect.height) < least(kLeastButton)) flaws.add(button.path() + " is only " + whole(rect.width) + " x " + whole(rect.height));
        if (button.get<Button>()->surface.empty()) return;     // one without a surface may be larger than its picture
        for (const Object* other : buttons)
            if (other == &button) break;
            else if (!other->get<Button>()->surface.empty() && meet(rect, rectOf(*other), kSlack)) flaws.add(button.path() + " overlaps " + other->path());
    }

    // What can be claimed stands above what can't yet.
    void judge(const ListView& list) {
        bool waits = false;
        for (int row = 0; row < list.count(); ++row) {
            const Object* cell = list.cellAt(row);
            const ClaimButton* claim = cell ? cell->getBelow<ClaimButton>() : nullptr;
            if (!claim || !claim->btnClaim->object().shown()) continue;
            if (claim->btnClaim->mayPress() && waits) return flaws.add(cell->path() + " can be claimed, and stands below what can't yet");
            waits |= !claim->btnClaim->mayPress();
        }
    }

    // A frame marks the cell whose details stand beside the list: that cell must be in sight.
    void judgeChosen(const Object& frame) {
        const Scroll* list = frame.getAbove<Scroll>();
        if (list && !rectOf(list->object()).contains(rectOf(frame).centre())) flaws.add(frame.path() + " frames what is chosen out of sight");
    }

    // What `size` comes to on this canvas, less a bit for rounding.
    float least(float size) const { return size * (canvas.size().x < kWide ? kNarrowScale : 1) - 0.6f; }

    const Canvas& canvas;
    List<std::string>& flaws;
    List<Words> words;
    List<const Object*> buttons, dots;
};

// flaws: tells them, a line each. With "none" any flaw is a failure.
std::string tell(const List<std::string>& words) {
    const List<std::string> flaws = flawsOnScreen();
    if (!words.empty() && words[0] != "none") throw Failure("usage: flaws [none]");
    if (!words.empty() && !flaws.empty()) throw Failure(flaws[0]);
    std::string lines;
    for (const std::string& flaw : flaws) lines += (lines.empty() ? "" : "\n") + flaw;
    return lines;
}

[[maybe_unused]] const bool known = (Player::add("flaws [none]", 0, 1, tell), true);

}  // namespace

List<std::string> flawsOnScreen() {
    List<std::string> flaws = Live::flaws();
    for (const Ref<Canvas>& canvas : Canvas::all())
        if (canvas && !canvas->world) const Look look(*canvas, flaws);
    return flaws;
}
