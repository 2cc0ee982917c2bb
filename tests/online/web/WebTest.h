#pragma once
#include "config/C.h"
#include "engine/base/Log.h"
#include "engine/net/Http.h"
#include "engine/object/Loop.h"
#include "online/web/Deal.h"
#include "online/web/MyWebRequest.h"
#include "support/StateTest.h"
#include <chrono>
#include <thread>

class Screen : public Component {};

// A player whose screen asks the server; frames go on until the answer has come.
struct WebTest : StateTest {
    WebTest() {
        for (const int id : {1, 2, 3}) SD::Item_Dic[id] = {.id = id};
        MyWebRequest::strError.clear();
    }
    ~WebTest() override {
        Http::close();
        Loop::clear();
    }

    static void frame() {
        Http::frame();
        Loop::frame(0.001, false);
        saveFrame();
    }
    static void settle() {  // until every request is over
        const auto last = std::chrono::steady_clock::now() + std::chrono::seconds(10);
        while ((Http::open() > 0 || AnyDeal::waitsForDisk()) && std::chrono::steady_clock::now() < last) {
            frame();
            std::this_thread::sleep_for(std::chrono::microseconds(100));
        }
        ASSERT_EQ(Http::open(), 0);
        frame();
    }
    // What the asker hears of one call; "(silence)" when it is not called back.
    template <class Call, class... Arguments>
    std::string ask(const Call& call, const Arguments&... arguments) {
        std::string heard = "(silence)";
        const WebAction hear = [&](const std::string& reply) { heard = reply; };
        if constexpr (requires { call(arguments...).form; }) send(call(arguments...), hear);
        else call(screen, arguments..., hear);
        settle();
        return heard;
    }

    // What gives or takes goods, as a game would send it that numbers nothing.
    void send(GoodsRequest request, WebAction action = {}) {
        Http::send(screen, {.url = webAddress(request.path, request.guildHost), .form = std::move(request.form)},
                   [action](const HttpReply& reply) { if (reply.ok && action) action(reply.body); });
    }

    Screen& screen = Object::make("screen").add<Screen>();
};
