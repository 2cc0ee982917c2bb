/*
 * Drives the network code by hand for tests on real sockets: frame() moves Http, WebSocket and
 * Loop on once, and until() repeats it while a condition is false. Teardown closes Http before
 * Loop is cleared.
 */
#pragma once
#include "engine/net/Http.h"
#include "engine/net/Server.h"
#include "engine/net/WebSocket.h"
#include "engine/object/Loop.h"
#include <chrono>
#include <gtest/gtest.h>
#include <thread>

class Asker : public Component {};

// Frames go on until what is awaited has come, as quickly as the real sockets allow.
class NetTest : public testing::Test {
protected:
    void TearDown() override {
        Http::close();
        Loop::clear();
    }
    static void frame() {
        Http::frame();
        WebSocket::frame();
        Loop::frame(0.001, false);
    }
    // False after about ten seconds, so an answer that never comes fails the test instead of
    // hanging it.
    static bool until(const std::function<bool()>& come) {
        using Clock = std::chrono::steady_clock;
        const auto last = Clock::now() + std::chrono::seconds(10);
        while (!come()) {
            if (Clock::now() > last) return false;
            frame();
            std::this_thread::sleep_for(std::chrono::microseconds(200));
        }
        return true;
    }
    static Asker& asker() { return Object::make("asker").add<Asker>(); }
};
