#pragma once
#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/object/Loop.h"
#include "engine/object/Templates.h"
#include "engine/object/Time.h"
#include "engine/ui/Controls.h"
#include "engine/ui/Pointer.h"
#include <gtest/gtest.h>

// A canvas of 1600 x 720 without a screen; frames of a sixtieth of a second.
struct UiTest : testing::Test {
    Object* canvas = nullptr;

    void SetUp() override {
        Loop::clear();
        Templates::clear();
        Pointer::clear();
        Log::clear();
        canvas = &Object::make("Canvas");
        canvas->add<Canvas>();
    }
    void TearDown() override {
        Log::each([](const Log::Line& line) { EXPECT_NE(line.level, Log::Level::Error) << line.text; });
        Loop::clear();
    }

    // Builds what the text says, on the canvas.
    Object& show(const std::string& text) {
        Templates::clear();
        Templates::addText(text, "test");
        Object* made = Templates::make(text.substr(0, text.find_first_of(" \n")));
        Templates::wake(*made, canvas, {});
        frame();
        return *made;
    }
    template <class T>
    T& get(std::string_view path) { return canvas->findBelow(path)->need<T>(); }

    static void frame(int count = 1) {
        while (count-- > 0) Loop::frame(1.0 / 60, false);
    }
    static Vec2 pixels(Vec2 point) { return {800 + point.x, 360 - point.y}; }
    static void press(Vec2 point) { Pointer::press(0, pixels(point)), frame(); }
    static void move(Vec2 point) { Pointer::move(0, pixels(point)), frame(); }
    static void lift() { Pointer::release(0), frame(); }
    static void tap(Vec2 point) { press(point), lift(); }
    static void drag(Vec2 from, Vec2 to, int steps = 4) {
        press(from);
        for (int i = 1; i <= steps; ++i) move(from + (to - from) * (float(i) / float(steps)));
        lift();
    }
};
