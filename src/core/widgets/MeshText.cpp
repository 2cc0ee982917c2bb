#include "core/widgets/MeshText.h"
#include "engine/base/Text.h"

static const Registered<MeshText> entry("MeshText");

void MeshText::made() { set(_text); }

void MeshText::set(std::string text) {
    constexpr float kLetterSize = 1.32f;               // a digit fills the height of its cell
    _text = std::move(text);
    const int count = text::length(_text);
    // Each character counts for a whole unit, though its cell is narrower, and half of an odd number is rounded down.
    from = float(HAlignType == Left ? 0 : HAlignType == Center ? -(count / 2) : -count);
    style = {.size = kLetterSize * 100, .colour = color1, .foot = color2, .rim = Colour::hex(0x0D181D), .rimWidth = 8, .numbers = true};
}

float MeshText::start() const { return from; }

void MeshText::draw(Batch& batch) {
    // Letters are made for a canvas's units, of which a hundred stand for one of the world's. 150: between y 1 and 2.
    const Affine hundredths = object().world() * Affine{0.01f, 0, 0, 0.01f, 0, 0};
    float x = from + kCell / 2;
    for (size_t at = 0; at < _text.size(); x += kCell) {
        const size_t begin = at;
        text::next(_text, at);
        batch.text(std::string_view(_text).substr(begin, at - begin), hundredths * Affine{1, 0, 0, 1, x * 100, 150}, {0.5f, 0.5f}, style, paint);
    }
}

Rect MeshText::extent() const {
    const Vec2 low = object().toWorld({from, 1}), high = object().toWorld({from + kCell * float(text::length(_text)), 2});
    return {std::min(low.x, high.x), std::min(low.y, high.y), std::abs(high.x - low.x), std::abs(high.y - low.y)};
}
