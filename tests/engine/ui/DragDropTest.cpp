#include "engine/ui/DragDrop.h"
#include "UiTest.h"
#include "engine/ui/Area.h"

namespace {

struct DragDropTest : UiTest {
    Object *desk = nullptr, *cell = nullptr, *paper = nullptr, *piece = nullptr;
    Draggable* carry = nullptr;
    std::string told;

    static Object* box(std::string_view name, Object* parent, Vec2 at, float side) {
        Object& made = Object::make(name, parent);
        setSize(made, {side, side});
        made.setLocalPosition(at);
        return &made;
    }
    void SetUp() override {
        UiTest::SetUp();
        desk = box("desk", canvas, {}, 700);
        cell = box("cell", desk, {-200, 0}, 100);
        paper = box("paper", desk, {200, 0}, 200);
        piece = box("piece", cell, {}, 80);
        paper->add<DropTarget>();
        carry = &piece->add<Draggable>();
        carry->layer = desk;
        carry->lifted.listen(*desk, "test", [this] { told += "lifted "; });
        carry->dropped.listen(*desk, "test", [this](bool accepted) { told += accepted ? "kept " : "refused "; });
        frame();
    }
    void expectHome() {
        EXPECT_EQ(piece->parent(), cell);
        EXPECT_EQ(piece->localPosition(), Vec2{});
        EXPECT_FALSE(carry->carried());
    }
};

TEST_F(DragDropTest, StaysOnATargetAndReturnsToItsFirstHomeFromElsewhere) {
    tap({-200, 0});
    expectHome();
    drag({-190, 10}, {220, 40});
    EXPECT_EQ(piece->parent(), desk);
    EXPECT_NEAR((piece->localPosition() - Vec2{220, 40}).length(), 0, 0.01);
    drag({220, 40}, {0, 200});
    expectHome();
    EXPECT_EQ(told, "lifted kept lifted refused ");
}

TEST_F(DragDropTest, ItsOwnerMayRefuseATarget) {
    DropTarget* asked = nullptr;
    carry->accepts = [&](DropTarget* under) { return asked = under, false; };
    drag({-200, 0}, {200, 0});
    EXPECT_EQ(asked, paper->get<DropTarget>());
    expectHome();
}

TEST_F(DragDropTest, ReturnsWhenItsScreenWasClosedOnTheWay) {
    press({-200, 0}), move({200, 0});
    desk->activate(false), frame(), desk->activate(true);
    lift();
    expectHome();
    drag({-200, 0}, {200, 0});
    EXPECT_EQ(told, "lifted refused lifted kept ");
}

TEST_F(DragDropTest, AFingerAlongItsListScrollsAndOneTowardsTheTargetLifts) {
    Object& cells = *show("view size=200,300 : Scroll\n  cells size=200,900 pivot=0.5,1").child(0);
    Scroll& list = get<Scroll>("view");
    piece->moveTo(&cells, Object::Keep::Local);
    piece->setLocalPosition({0, -150});
    const struct { Vec2 way; bool scrolls; } kCases[] = {{{0, 100}, true}, {{40, 100}, true}, {{80, 100}, false}, {{80, -100}, false}, {{-100, 0}, false}};
    for (const auto& [way, scrolls] : kCases) {
        SCOPED_TRACE(way.x);
        told.clear();
        list.toStart();
        drag({0, 0}, way);
        EXPECT_EQ(told, scrolls ? "" : "lifted refused ");
        EXPECT_EQ(list.share() > 0, scrolls);
        EXPECT_EQ(piece->parent(), &cells);
    }
}

TEST(SnapGridTest, GoesByTheTopLeftCorner) {
    const SnapGrid grid{{}, 3, 6, 112};
    EXPECT_EQ(grid.snap({-100, 270}, {1, 1}), (Vec2{-112, 280}));
    EXPECT_EQ(grid.snap({-56, 224}, {1, 1}), (Vec2{-112, 280}));   // ties
    EXPECT_EQ(grid.snap({-55, 223}, {1, 1}), (Vec2{0, 168}));
    EXPECT_EQ(grid.snap({400, -900}, {2, 1}), (Vec2{168, -280}));  // hangs over the right edge
}

}  // namespace
