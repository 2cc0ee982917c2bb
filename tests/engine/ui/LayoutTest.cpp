#include "UiTest.h"

namespace {

using AreaTest = UiTest;

TEST_F(AreaTest, StandsWhereItsAnchorsSay) {
    show(R"(panel size=400,200 at=100,50
  corner size=40,20 anchor=right+top pivot=1,1 at=-10,-5
  wide anchor=wide size=-60,30 at=0,-20
  full offsets=10,20,30,40
    inner size=10,10 anchor=left+bottom)");
    EXPECT_EQ(rectOf(*canvas->findBelow("corner")), (Rect{250, 125, 40, 20}));
    EXPECT_EQ(rectOf(*canvas->findBelow("wide")), (Rect{-70, 15, 340, 30}));
    EXPECT_EQ(rectOf(*canvas->findBelow("full")), (Rect{-90, -30, 360, 140}));
    EXPECT_EQ(rectOf(*canvas->findBelow("inner")).centre(), (Vec2{-90, -30}));

    // All of it follows the parent.
    Object& panel = *canvas->findBelow("panel");
    setSize(panel, {600, 200});
    EXPECT_EQ(rectOf(*canvas->findBelow("corner")).x, 350);
    EXPECT_EQ(rectOf(*canvas->findBelow("full")).width, 560);
    EXPECT_EQ(cornerOf(panel, {1, 1}), (Vec2{400, 150}));
}

TEST_F(AreaTest, ABackdropCoversAScreenOfAnyShape) {
    const Object& backdrop = show("backdrop size=1600,720 : CoversScreen about=-200,0");
    for (const Vec2 size : {Vec2{1600, 720}, {1024, 768}, {2560, 1080}}) {
        Screen::resize(int(size.x), int(size.y));
        frame(2);
        const Rect all = rectOf(backdrop), whole = rectOf(*canvas);
        constexpr float kNear = 0.01f;
        EXPECT_LE(all.x, whole.x + kNear);
        EXPECT_LE(all.y, whole.y + kNear);
        EXPECT_GE(all.high().x, whole.high().x - kNear);
        EXPECT_GE(all.high().y, whole.high().y - kNear);
        if (size.y == 768) EXPECT_NEAR(canvas->toLocal(backdrop.toWorld({-200, 0})).x, -200, kNear);
    }
    Screen::resize(1600, 720);
}

TEST_F(AreaTest, ObjectsMadeByCodeFindTheirPlaceToo) {
    Object& panel = show("panel size=400,200");
    Object& mark = Object::make("mark", &panel);
    areaOf(mark).anchorLow = areaOf(mark).anchorHigh = {1, 0};
    mark.setLocalPosition({0, 0});
    EXPECT_EQ(mark.area->position, (Vec2{-200, 100}));
    EXPECT_EQ(mark.position(), (Vec2{0, 0}));
}

struct LayoutTest : UiTest {
    std::vector<Vec2> places(Object& of) {
        std::vector<Vec2> all;
        of.eachChild([&](Object& child) {
            if (child.active()) all.push_back(rectOf(child).centre());
        });
        return all;
    }
};

TEST_F(LayoutTest, PutsCellsInRowsAndGrows) {
    struct Case { const char* template_; std::vector<Vec2> places; Vec2 size; };
    const char* kids = "\n  a size=90,90\n  b size=90,90\n  c size=90,60";
    for (const Case& c : {
             Case{"list size=200,10 pivot=0.5,1 : Layout gap=10,10", {{-55, -45}, {-55, -145}, {-55, -230}}, {200, 260}},
             Case{"list size=0,0 pivot=0,0.5 : Layout way=across gap=10,10 padding=5", {{50, 0}, {150, 0}, {250, 0}}, {300, 100}},
             Case{"list size=200,0 pivot=0,1 : Layout way=grid gap=10,10", {{45, -45}, {145, -45}, {45, -145}}, {200, 190}},
             Case{"list size=400,0 pivot=0,1 : Layout way=grid gap=10,10 cell=50,50 columns=2 centred=yes", {{170, -25}, {230, -25}, {200, -85}}, {400, 110}},
         }) {
        SCOPED_TRACE(c.template_);
        Object& list = show(std::string(c.template_) + kids);
        EXPECT_EQ(places(list), c.places);
        EXPECT_EQ(sizeOf(list), c.size);
        list.destroy();
    }
}

TEST_F(LayoutTest, LeavesOutWhatIsHiddenOrGoneAndTakesWhatComes) {
    Object& list = show("list pivot=0.5,1 : Layout gap=0,10 cell=100,40\n  a\n  b\n  c");
    const Vec2 second = list.child(1)->position();
    list.child(0)->activate(false);
    frame();
    EXPECT_EQ(places(list), (std::vector<Vec2>{{0, -20}, {0, -70}}));
    list.child(1)->destroy();
    Object& late = Object::make("late", &list);
    late.setLocalPosition({});         // as callers place their cells
    Canvas::layout(list);
    EXPECT_EQ(late.position(), second);
    EXPECT_EQ(sizeOf(list), (Vec2{100, 90}));
}

TEST_F(LayoutTest, ListsInListsGrowFromWithin) {
    Object& outer = show(R"(outer pivot=0.5,1 : Layout gap=0,0
  one pivot=0.5,1 : Layout gap=0,0 cell=100,30
    a
    b
  two size=100,50)");
    EXPECT_EQ(sizeOf(outer), (Vec2{100, 110}));
    Object::make("c", canvas->findBelow("one"));
    frame();
    EXPECT_EQ(sizeOf(outer), (Vec2{100, 140}));
    EXPECT_EQ(canvas->findBelow("two")->position(), (Vec2{0, -115}));
}

struct ScrollTest : UiTest {
    Scroll* scroll = nullptr;
    int taps = 0;
    void fill(int cells) {
        show("view size=200,300 : Scroll\n  cells pivot=0.5,1 : Layout gap=0,0 cell=200,100");
        for (int i = 0; i < cells; ++i)
            Object::make("cell", canvas->findBelow("cells")).add<Button>().onTap([this] { ++taps; });
        frame();
        scroll = &get<Scroll>("view");
    }
    float top() { return rectOf(*canvas->findBelow("cells")).high().y; }
};

TEST_F(ScrollTest, ADragMovesTheListAndIsNoTap) {
    fill(10);
    EXPECT_EQ(top(), 150);
    press({0, 0});
    move({0, 6});                      // a finger is never quite still
    lift();
    EXPECT_EQ(taps, 1);
    press({0, 0});
    move({0, 60}), move({0, 90});
    EXPECT_FALSE(get<Button>("cell").held());
    EXPECT_GE(top(), 150 + 80);
    lift();
    EXPECT_EQ(taps, 1);
    const float left = top();
    frame(5);
    EXPECT_GT(top(), left);            // runs on
    frame(300);
    const float rested = top();
    frame();
    EXPECT_EQ(top(), rested);
    press({0, 0});
    move({0, -60}), move({0, -90});
    lift();
    frame();
    press({0, 0});                     // halts it, and is no tap
    const float halted = top();
    frame(5);
    EXPECT_EQ(top(), halted);
    lift();
    EXPECT_EQ(taps, 1);
}

TEST_F(ScrollTest, ComesBackFromBeyondItsEnds) {
    fill(10);
    drag({0, 0}, {0, -140});
    frame(120);
    EXPECT_EQ(top(), 150);
    scroll->toEnd();
    EXPECT_EQ(top(), 150 + 700);
    EXPECT_EQ(scroll->share(), 1);
    Pointer::move(0, pixels({0, 0}));
    Pointer::roll(1);
    frame();
    EXPECT_LT(scroll->share(), 1);
    Object& third = *canvas->findBelow("cells")->child(2);
    scroll->toShow(third);
    EXPECT_NEAR(rectOf(third).high().y, 140, 1);
}

TEST_F(ScrollTest, AShortListStaysAndALongerOneKeepsItsPlace) {
    fill(2);
    drag({0, 100}, {0, 200});
    EXPECT_EQ(top(), 150);
    for (int i = 0; i < 10; ++i) Object::make("more", canvas->findBelow("cells"));
    scroll->setShare(0.5f);
    const float before = top();
    Object::make("more", canvas->findBelow("cells"));
    frame(3);
    EXPECT_EQ(top(), before);
}

TEST_F(ScrollTest, AWindowThatGrowsLeavesItsListAtItsPlace) {
    show("view size=200,300 : Scroll\n  cells anchor=top pivot=0.5,1 size=200,1000");
    get<Scroll>("view").setShare(0.5f);
    EXPECT_EQ(top(), 150 + 350);
    setSize(*canvas->findBelow("view"), {200, 400});
    frame(3);
    EXPECT_EQ(top(), 200 + 350);
}

TEST_F(ScrollTest, FadesOnlyWhereThereIsMoreToSee) {
    fill(3);
    EXPECT_EQ(scroll->fades().low, Vec2{});
    fill(10);
    const struct { float share; bool above, below; } kCases[] = {{0, false, true}, {0.5f, true, true}, {1, true, false}};
    for (const auto& [share, above, below] : kCases) {
        scroll->setShare(share);
        EXPECT_EQ(scroll->fades().high.y > 0, above) << share;
        EXPECT_EQ(scroll->fades().low.y > 0, below) << share;
    }
}

TEST_F(ScrollTest, WhatIsScrolledOutCanNotBeTapped) {
    fill(10);
    Object& last = *canvas->findBelow("cells")->child(9);
    EXPECT_EQ(Pointer::refusal(last.need<Button>()), "off the screen");
    tap({0, -200});                    // where the fourth cell stands, outside the view
    EXPECT_EQ(taps, 0);
    scroll->toShow(last);
    EXPECT_EQ(Pointer::refusal(last.need<Button>()), "");
}

TEST_F(ScrollTest, GoesAsFarToACellAtAnyScale) {
    fill(10);
    Object& cell = *canvas->findBelow("cells")->child(6);
    for (const float scale : {1.f, 0.5f}) {
        scroll->object().setLocalScale(scale);
        scroll->setShare(0);
        scroll->toShow(cell);
        EXPECT_NEAR(rectOf(cell).y, rectOf(scroll->object()).y + 10, 1) << scale;
    }
}

TEST_F(ScrollTest, ADragAreaThatWinsKeepsItsDrag) {
    fill(10);
    Object& cell = *canvas->findBelow("cells")->child(1);
    cell.get<Button>()->destroy();
    DragArea& area = cell.add<DragArea>();
    std::string told;
    area.begun.listen(cell, "test", [&](Vec2) { told += "begun "; });
    area.dragged.listen(cell, "test", [&](Vec2 at) { told += std::to_string(int(at.y)) + " "; });
    area.ended.listen(cell, "test", [&](Vec2) { told += "ended "; });
    area.tapped.listen(cell, "test", [&] { told += "tapped "; });
    drag({0, 0}, {0, 40}, 2);
    EXPECT_EQ(told, "begun 20 40 ended ");
    EXPECT_EQ(top(), 150);

    told.clear();
    tap({0, 0});
    EXPECT_EQ(told, "begun ended tapped ");

    told.clear();
    area.winsOverScroll = false;
    drag({0, 0}, {0, 40}, 2);
    EXPECT_EQ(told, "begun ended ");
    EXPECT_GT(top(), 160);
}

// So that a thumb which steers takes no card that has come up under it.
TEST_F(ScrollTest, APressThatTravelsFarOnADragAreaIsNoTap) {
    show("ground size=300,300 : DragArea from=30\n  card size=200,200 : Button");
    get<Button>("card").onTap([this] { ++taps; });
    drag({0, 0}, {25, 0});
    EXPECT_EQ(taps, 1);
    frame(60);
    drag({0, 0}, {45, 0});
    EXPECT_EQ(taps, 1);
}

}  // namespace
