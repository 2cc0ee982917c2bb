#include "engine/draw/Gathered.h"
#include "engine/ui/Canvas.h"

namespace {

// Blurs all that is drawn before its node, the world too, over the whole screen: the vertices gathered so far in this frame.
class BlurManager : public Control {
public:
    void drawOn(Batch&, const Affine&, Vec2, const Paint&) override { gathered().blurred = gathered().vertices.size(); }
};
const Registered<BlurManager> entry("BlurManager");

}  // namespace
