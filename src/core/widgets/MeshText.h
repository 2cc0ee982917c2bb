#pragma once
#include "engine/draw/Drawable.h"

// A short number in the world, one cell for each character, each one unit high between y 1 and 2. Its colours run from
// the upper to the lower edge. What is shown was made when the text was set: later changes wait for the next one.
// `paint` tints and fades the whole.
class MeshText : public Drawable {
public:
    enum HorizontalAlignType { Left, Center, Right };
    static constexpr float kCell = 0.66f;              // width of a digit

    HorizontalAlignType HAlignType = Left;             // set before the text
    Colour color1 = kWhite, color2 = kWhite;

    void set(std::string text);
    const std::string& text() const { return _text; }
    float start() const;                               // x of its left edge

    static void fields(auto& self, auto&& field) {
        drawableFields(self, field);
        field("text", self._text);
        field("align", self.HAlignType);
        field("color1", self.color1);
        field("color2", self.color2);
    }
    void made() override;
    void draw(Batch& batch) override;
    Rect extent() const override;
    MeshText() { band = Band::Numbers; }

private:
    std::string _text;
    TextStyle style;
    float from = 0;                                    // left edge, from its object
};
