#include "cave/map/hotelFunc.h"
#include "cave/map/script_npc.h"
#include "engine/base/Random.h"
#include "engine/object/Loop.h"
#include "engine/object/Scene.h"
#include "engine/object/Time.h"
#include "engine/ui/CameraDrag.h"
#include "play/Player.h"
#include "sect/disciples/Life.h"
#include "state/Saves.h"
#include "state/service/Rewards.h"
#include "support/HubFixture.h"
#include <utility>

class LivingCave : public HubFixture {
protected:
    void SetUp() override {
        HubFixture::SetUp();
        Loop::on(Phase::End, "saves", saveFrame);
        enter();
        Player::run("build 1 0 7");
        model().ResourceChange({{111037, 1}}, true);   // or the next entry would give it
    }
    static void enter() {
        Scene::open("0");
        pass(2);
    }
    static bool passUntil(double most, auto happened) {
        for (; most > 0 && !happened(); most -= Time::kStep) step();
        return happened();
    }
    static int goodsOnTheMap() {
        int sum = 0;
        for (const auto& pile : model().ItemDroppedTempList) sum += pile->itemAttribute->Num;
        for (const auto& node : model().ResourceTempList) sum += node->resourceAttribute->ResourceLeft;
        for (const auto& held : model().data.ItemInStoreList) sum += held->Num;
        return sum;
    }
    static script_npc& first() { return *model().NpcTempList[0]; }
};

TEST_F(LivingCave, CarriersNeverOverfillAStackAndOneCalledAwayDropsHerPile) {
    model().ResourceChange({{200001, 285}}, true);
    for (const float x : {-3.f, 3.f}) script_item::drop(200001, 10, {x, -2});
    for (const auto& npc : model().NpcTempList) npc->FindAvailableWork(false);
    ASSERT_TRUE(passUntil(20, [] { return model().TempStoreLimitDic.get(200001, 0) > 0; }));
    for (const auto& npc : model().NpcTempList)
        if (npc->CarriedItem) npc->WalkRest();
    EXPECT_EQ(model().TempStoreLimitDic.at(200001), 0);
    for (const auto& npc : model().NpcTempList) npc->FindAvailableWork(false);
    pass(40);
    EXPECT_EQ(model().stock(200001), 295);
}

TEST_F(LivingCave, AResidentSleepsThroughAReturnAndRisesRested) {
    Player::run("build 7 10 5");
    ASSERT_EQ(model().BuildTempList[1]->object().need<hotelFunc>().house(first()), "");
    first().addsleepSan(-50);
    model().data.Time = {1, 1, 1, 21, 59};
    ASSERT_TRUE(passUntil(30, [] { return first().isSleeping(); }));
    first().npcAttribute->sleepHours = 7;
    model().data.Time = {1, 1, 2, 5, 50};
    model().SavePlayerData();
    enter();
    EXPECT_TRUE(first().isSleeping());
    ASSERT_TRUE(passUntil(15, [] { return !first().isSleeping(); }));
    EXPECT_FLOAT_EQ(first().npcAttribute->sleepSan, 10 - 3 + 42 - 3);
    EXPECT_TRUE(first().npcAnime->running());
}

TEST_F(LivingCave, WhoIsSavedInAFaintGetsUpAgain) {
    first().addeatSan(-60), first().addsleepSan(-60);
    model().SavePlayerData();
    enter();
    EXPECT_TRUE(first().isCollapsed());
    EXPECT_TRUE(passUntil(11, [] { return first().npcAttribute->San == 120; }));
}

TEST_F(LivingCave, GoodsAndPeopleThatComeOrGoOutsideArriveInIt) {
    addItem(1005, 7, true);
    pass(30);
    const int goods = goodsOnTheMap();
    const Shared<npcInfo> leaver = first().disciple();
    for (const auto& npc : model().NpcTempList) npc->WalkRest();
    model().SavePlayerData();
    goHome();
    addItem(1005, 3, true);
    game.NPCData.listNpcDongFu.remove(leaver);
    enter();
    EXPECT_EQ(model().stock(1005), 10);
    EXPECT_EQ(goodsOnTheMap(), goods + 3);
    EXPECT_EQ(model().NpcTempList.count(), 3);
    disciple::sendAway(first().disciple());
    pass(5);
    EXPECT_EQ(model().NpcTempList.count(), 2);
}

TEST_F(LivingCave, APlacementIsCheckedAtThePressAndGivesBackOnlyWhatItTook) {
    const BuiltDongFu& house = SD::BuiltDic.at(7);
    EXPECT_NE(script_build::startPlacing(house, {}), "");
    model().ResourceChange(house.MaterialDic, true);
    const int goods = goodsOnTheMap();
    ASSERT_EQ(script_build::startPlacing(house, {1, 7}), "");
    model().placing->SelectPos();
    EXPECT_TRUE(model().placing) << "the hall stands there";
    model().SavePlayerData();
    enter();
    EXPECT_EQ(model().BuildTempList.count(), 1);
    EXPECT_EQ(goodsOnTheMap(), goods);
}

TEST_F(LivingCave, TheViewIsDraggedAndZoomedWithinTheMap) {
    const Camera& camera = *Camera::main();
    Player::run("wheel 100");
    EXPECT_EQ(camera.size, 5);
    Player::run("wheel -10");
    Player::run("pinch 2");
    EXPECT_LT(camera.size, 10);
    EXPECT_GE(camera.size, 7);
    for (int i = 0; i < 30; ++i) Player::run("drag Canvas/HeroPanel/insideMapUiPrefab 200 0");
    EXPECT_LT(camera.view().x, -54);
    EXPECT_GT(camera.view().x, -59.48f);
    EXPECT_EQ(model().Player->object().position(), Vec2{});
}

// One day, or as many as CAVE_DAYS says, of building, pulling down, housing, calling and coming back at random.
TEST_F(LivingCave, UnderAnyOrdersNobodyGetsStuckAndNothingComesFromNothing) {
    constexpr int kLargestPile = 18;                   // the last one of a node may be more than it had left
    const int days = std::getenv("CAVE_DAYS") ? std::atoi(std::getenv("CAVE_DAYS")) : 1;
    const auto goods = [] {
        int sum = goodsOnTheMap();
        for (const auto& building : model().BuildTempList)
            for (const auto [item, count] : building->row().MaterialDic) sum += count;
        return sum;
    };
    model().ResourceChange({{111003, 4}, {111007, 4}}, true);
    const int before = goods(), nodes = model().ResourceTempList.count();
    Random chance(1);
    const auto anyOf = [&](const auto& list) { return list[chance.whole(0, list.count() - 1)]; };
    List<int> idle(4, 0);
    List<Vec2> seenAt(4);
    for (int second = 0; second < days * 24 * 60; ++second) {
        pass(1);
        const Ref<script_build> building = anyOf(model().BuildTempList);
        switch (chance.whole(0, 150)) {
            case 0: case 1:
                script_build::startPlacing(SD::BuiltDic.at(anyOf(List<int>{3, 7})), {chance.real(-30, 30), chance.real(-15, 15)});
                if (model().placing) model().placing->isOverlap() ? model().placing->destroyBuilder() : model().placing->SelectPos();
                break;
            case 2: if (building->buildId != cave::kHall) building->destroyBuilder(); break;
            case 3: if (auto* home = building->object().get<hotelFunc>(); home && home->finished()) home->house(*anyOf(model().NpcTempList)); break;
            case 4: if (!model().ResourceTempList.empty()) CallAllNpcHere(anyOf(model().ResourceTempList)->object(), false); break;
            case 5: model().SavePlayerData(), enter(), idle.assign(4, 0); break;
        }
        for (int i = 0; i < 4; ++i) {
            const script_npc& npc = *model().NpcTempList[i];
            const bool moved = std::exchange(seenAt[i], npc.object().position()) != npc.object().position();
            idle[i] = moved || npc.IsWorkCounting || npc.isSleeping() || npc.isCollapsed() ? 0 : idle[i] + 1;
            ASSERT_LT(idle[i], 16) << "second " << second;
        }
        ASSERT_GE(goods(), before) << "second " << second;
        ASSERT_LE(goods(), before + kLargestPile * (nodes - model().ResourceTempList.count())) << "second " << second;
    }
    EXPECT_LT(model().ResourceTempList.count(), nodes);
}
