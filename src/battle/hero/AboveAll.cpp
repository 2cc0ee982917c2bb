#include "battle/hero/CharacterArmatureAnimtion.h"
#include "engine/draw/Figure.h"

// The hero is drawn once more over all figures and his own shots, with a light rim that turns red when he is
// struck: he is found at once in any crowd.
class AboveAll : public Drawable {
public:
    static void fields(auto& self, auto&& field) { drawableFields(self, field); }
    Rect extent() const override { return {object().position().x - 1, object().position().y, 2, 3}; }

    void draw(Batch& batch) override {
        constexpr Colour kStruck = Colour::hex(0xFF6A58);
        Figure* figure = object().need<CharacterArmatureAnimtion>().armatureComponent.get();
        if (!figure || !figure->running()) return;
        const Paint own = figure->paint;
        const bool shadow = std::exchange(figure->shadow, false);
        figure->paint.outline = own.outline.a > 0 ? kStruck : kWhite;  // a blow gives the figure an outline
        figure->draw(batch);
        figure->paint = own;
        figure->shadow = shadow;
    }
};
static const Registered<AboveAll> entry("AboveAll");
