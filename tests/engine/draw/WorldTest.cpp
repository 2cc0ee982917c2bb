/*
 * Tests what objects in the world look like once drawn: the order of overlapping sprites, what is
 * left out, particles, trails, figures that change their drawing, and the camera. Tests set up
 * components, let time pass with Loop::frame() where motion matters, and then judge by pixels, by
 * the number of quads in the batch or by the positions the components report. The camera tests
 * rest on the view of 320 x 160 units set up by the fixture.
 */
#include "DrawTest.h"
#include "engine/draw/Figure.h"
#include "engine/object/Time.h"

namespace {

struct WorldTest : DrawTest {
    Sprite& square(Colour colour, Vec2 at = {}) {
        Object& object = Object::make("square");
        object.setPosition(at);
        Sprite& sprite = object.add<Sprite>();
        sprite.picture = Picture("four");
        sprite.size = {40, 40};
        // The flash colour at full strength covers the four fields, so a square has the one colour
        // by which the tests know it.
        sprite.paint.flash = colour;
        return sprite;
    }
};

TEST_F(WorldTest, BandThenOrderThenDepthThenTheLowerFootThenTheLaterMadeIsInFront) {
    using Band = Drawable::Band;
    struct Place { Band band; int order; float depth, y; };
    struct Case { Place red, blue; const char* front; };
    // Each case decides by one rule while the weaker rules, where they differ, speak for the other
    // square: in the first, blue has the higher order, the lower depth and the lower foot, and
    // still loses to the band. In the last all is equal and blue wins as the later made.
    for (const Case& c : {Case{{Band::Shots, 0, 0, 0}, {Band::Figures, 9, -9, -9}, "red"},
                          {{Band::Figures, 1, 0, 0}, {Band::Figures, 0, -9, -9}, "red"},
                          {{Band::Figures, -2, 0, 0}, {Band::Figures, -1, 0, 0}, "blue"},
                          {{Band::Figures, 0, -1, 0}, {Band::Figures, 0, 1, -9}, "red"},
                          {{Band::Figures, 0, 0, -3}, {Band::Figures, 0, 0, 4}, "red"},
                          {{Band::Figures, 0, 0, 3}, {Band::Figures, 0, 0, 3}, "blue"}}) {
        Sprite &red = square({1, 0, 0, 1}), &blue = square({0, 0, 1, 1});
        for (const auto& [sprite, place] : {std::pair{&red, &c.red}, {&blue, &c.blue}}) {
            sprite->band = place->band;
            sprite->order = place->order;
            sprite->object().depth = place->depth;
            // The squares reach 20 to each side, so even at y = -9 both cover the origin, where
            // the colour is read.
            sprite->object().setPosition({0, place->y});
        }
        draw();
        EXPECT_EQ(at({0, 0}), c.front);
        red.object().destroy();
        blue.object().destroy();
    }
}

TEST_F(WorldTest, OnlyWhatIsShownAndInSightIsDrawn) {
    Sprite& first = square({1, 0, 0, 1});
    square({0, 1, 0, 1}, {0, 30});
    Sprite& far = square({0, 0, 1, 1}, {1000, 0});
    draw();
    // The third square, at x = 1000, lies outside the view and must not cost a quad.
    EXPECT_EQ(Screen::batch().quads(), 2);
    first.object().activate(false);
    far.object().setPosition({-60, 0});
    draw();
    // The green square covers y from 10 to 50, so with the red one gone nothing is left at the
    // origin.
    EXPECT_EQ(at({0, 0}), "black");
    EXPECT_EQ(at({-60, 0}), "blue");
    first.object().activate(true);
    // The object is active again, but its sprite is off: either is enough to hide it.
    first.enable(false);
    draw();
    EXPECT_EQ(at({0, 0}), "black");
}

TEST_F(WorldTest, ParticlesBurstFlyAndEnd) {
    Particles& sparks = Object::make("sparks").add<Particles>();
    sparks.picture = Picture("four");
    sparks.burst = 30;
    sparks.life = 0.5f;
    sparks.size = sparks.sizeEnd = 8;
    sparks.speed = 50;
    sparks.play();
    Loop::frame(0.1);
    EXPECT_EQ(sparks.alive(), 30);
    // The frame has drawn the world itself: one quad for each spark.
    EXPECT_EQ(Screen::batch().quads(), 30);
    // Together with the first frame 0.6 seconds, more than the life of 0.5.
    for (int i = 0; i < 5; ++i) Loop::frame(0.1);
    EXPECT_FALSE(sparks.playing());
}

TEST_F(WorldTest, ATrailFollowsAndFades) {
    Object& object = Object::make("trail");
    Trail& trail = object.add<Trail>();
    trail.width = 20;
    trail.seconds = 0.3f;
    // Eleven frames take 0.22 seconds, less than the 0.3 a piece of the trail lasts, so it still
    // reaches back to its beginning.
    for (int i = 0; i <= 10; ++i) {
        object.setPosition({float(i * 10), 0});
        Loop::frame(0.02);
    }
    draw();
    // The trail is 20 wide, 10 to each side, so 4 above the middle is inside near its new end.
    EXPECT_EQ(at({90, 4}), "white");
    EXPECT_EQ(at({5, 8}), "black");  // narrow and faint where it began
    // Another 0.4 seconds at rest: every piece has outlived its time.
    for (int i = 0; i < 20; ++i) Loop::frame(0.02);
    draw();
    EXPECT_EQ(at({80, 0}), "black");
}

TEST_F(WorldTest, ATrailEndsWhereItsObjectIsDrawn) {
    struct Runner : Component {
        void step() override { object().setPosition(object().position() + Vec2{1, 0}); }
    };
    Object& object = Object::make("trail");
    Trail& trail = object.add<Trail>();
    object.add<Runner>();
    // The half step left over at the end puts the drawn position behind the reckoned one. A trail
    // that followed the reckoned position would run ahead of its object.
    for (const double steps : {3.0, 1.5}) Loop::frame(Time::kStep * steps, false);
    EXPECT_LT(object.drawnPosition().x, object.position().x);
    // The extent leaves a full width of room beyond the end point.
    EXPECT_NEAR(trail.extent().high().x, object.drawnPosition().x + trail.width, 0.001f);
}

TEST_F(WorldTest, AFigureThatTakesAnotherDrawingShowsAllItsParts) {
    Figure& figure = Object::make("figure").add<Figure>();
    figure.figure = "maid";
    draw();
    // The number of quads stands for the parts shown; after the change to another drawing and back
    // it must be the same again.
    const int whole = Screen::batch().quads();
    figure.figure = "hero";
    // Changed while it is a hero: this must not take a part from the maid later.
    figure.setSlot("weapon", "");
    draw();
    figure.figure = "maid";
    draw();
    EXPECT_EQ(Screen::batch().quads(), whole);
}

// ---- Camera: the view is 320 x 160

TEST_F(WorldTest, TheCameraStaysWithinItsBounds) {
    // The middle keeps half a view, 160 by 80, from the edges: a box to 300 and 200 leaves 140 and
    // 120. The slim one is lower than the view, so the camera rests at its middle, y = 20. In the
    // diamond the corners of the view decide: x + 160 + 80 = 600 gives 360.
    const List<Vec2> box{{-300, -200}, {300, -200}, {300, 200}, {-300, 200}};
    const List<Vec2> slim{{-300, -20}, {300, -20}, {300, 60}, {-300, 60}};
    const List<Vec2> diamond{{0, -600}, {600, 0}, {0, 600}, {-600, 0}};
    struct Case { List<Vec2> bounds; Vec2 target, middle; };
    Object& target = Object::make("target");
    for (const Case& c : {Case{{}, {900, 900}, {900, 900}},
                          {box, {50, 50}, {50, 50}},
                          {box, {900, -900}, {140, -120}},
                          {slim, {900, 900}, {140, 20}},
                          {diamond, {100, 0}, {100, 0}},
                          {diamond, {600, 0}, {360, 0}}}) {
        camera->setBounds(c.bounds);
        camera->target = &target;
        target.setPosition(c.target);
        Camera::updateAll();
        const Vec2 middle = camera->view().centre();
        EXPECT_NEAR(middle.x, c.middle.x, 2) << c.target.x << ", " << c.target.y;
        EXPECT_NEAR(middle.y, c.middle.y, 2) << c.target.x << ", " << c.target.y;
    }
}

TEST_F(WorldTest, PointsGoFromScreenToWorldAndBack) {
    camera->object().setPosition({10, 20});
    // Screen y points down, so the upper left corner is 10 - 160 = -150 and 20 + 80 = 100. The
    // viewport runs from 0 to 1 with y pointing up, and {1, 0} is the lower right corner.
    EXPECT_EQ(camera->fromScreen({0, 0}), (Vec2{-150, 100}));
    EXPECT_EQ(camera->toWorld({1, 0}), (Vec2{170, -60}));
    EXPECT_EQ(camera->toScreen(camera->fromScreen({30, 40})), (Vec2{30, 40}));
    EXPECT_EQ(camera->toViewport({10, 20}), (Vec2{0.5f, 0.5f}));
}

TEST_F(WorldTest, AShakeIsSmallFadesAndLeavesTheCameraWhereItWas) {
    camera->shake(0.4f, 10);
    // The second call has smaller values and must not replace the shake under way: the offset
    // still has to exceed 0.1.
    camera->shake(0.1f, 0.1f);
    float most = 0, late = 0;
    for (int i = 0; i < 30; ++i) {
        Loop::frame(0.02, false);
        const float off = camera->view().centre().length();
        (i < 10 ? most : late) = std::max(i < 10 ? most : late, off);
    }
    EXPECT_GT(most, 0.1f);
    EXPECT_LT(most, 0.8f);
    EXPECT_LT(late, most);
    // Exactly the origin, not just near it: the offsets must not add up in the camera's position.
    EXPECT_EQ(camera->view().centre(), Vec2{});
}

}  // namespace
