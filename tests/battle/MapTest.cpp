/*
 * Checks how the geometry of the battle field bears on play: where monsters may appear, what walls
 * hold back, how far drops may lie and how an endless map is laid in tiles. The cases share the
 * fixture's hero, camera and fight. They write positions straight into objects, run time forward
 * and only then read the result, because the camera, the tiles and the drops react during frames.
 * Cases about walls or pickups also run a contact pass by hand.
 */
#include "support/Battlefield.h"
#include "battle/companions/NpcStatus.h"
#include "battle/flow/ItemDrop.h"
#include "battle/flow/ParabolaCtrl.h"
#include "battle/flow/ScrollMap.h"
#include "engine/draw/Drawable.h"

namespace {

class Map : public Battlefield {
protected:
    // Splits the time into single steps and resolves contacts after each, so a mover cannot cross
    // a wall in one long stretch without being pushed. The small threshold keeps a rounding
    // remainder of the countdown from adding one more step.
    static void passTouching(double seconds) {     // walls push meanwhile
        for (double left = seconds; left > 1e-6; left -= Time::kStep) pass(Time::kStep), Contacts::pass();
    }
};

// On every field with an end: whatever the camera shows, monsters come from inside the map and not in plain view.
TEST_F(Map, SpawnAreasLieJustOutsideTheViewAndInsideTheField) {
    constexpr float kHidden = 1;               // units at the view's corners where a monster may be seen to come
    for (const char* name : {"field_1", "field_2", "field_3"}) {
        standOn(name);
        TileScene& map = *fight().curtilescent;
        camera->setBounds(map.polygonCollider->points());
        // The middle, places near the four corners and one in between: near a corner the camera is
        // held by its bounds, so the hero is no longer in the centre of the view.
        for (const Vec2 at : {Vec2{24, 16}, {2, 2}, {46, 30}, {2, 30}, {24, 2}, {33, 20}}) {
            hero().object().setPosition(at);
            // The view must be read after this, once the camera has followed the hero to the new
            // place.
            pass(1);
            const Rect view = camera->view();
            const Rect plain{view.x + kHidden, view.y + kHidden, view.width - 2 * kHidden, view.height - 2 * kHidden};
            // Asks many times from one spot, so that places which differ from call to call are
            // sampled widely.
            for (int i = 0; i < 100; ++i) {
                const Vec2 place = map.GetActiveSpawnPos();
                // An empty vector is the answer for no place at all. The assertion stops here,
                // since the checks below would mean nothing for it.
                ASSERT_NE(place, Vec2{}) << name << " " << at.x << " " << at.y;
                EXPECT_FALSE(plain.contains(place)) << name << " " << place.x - view.x << " " << place.y - view.y;
                EXPECT_TRUE(map.mapBounds->contains(place));
            }
        }
    }
}

// The boss's bar and the hunt's score lie over the top of the screen.
TEST_F(Map, AtTheTopWallTheHeroStandsBelowWhatLiesOnTheScreen) {
    constexpr float kHeroHeight = 2, kHeroHalf = 0.7f;
    struct Case { const char* map; float size, covered; };  // the share of the screen's height
    for (const Case& c : {Case{"field_1", 7, 0.11f}, {"map_tower", 7, 0.11f}, {"map_room", 7, 0.11f}, {"hunt_arena", 10, 0.15f}}) {
        standOn(c.map);
        TileScene& map = *fight().curtilescent;
        const Object& wall = *map.object().find("box/top");
        camera->size = c.size;
        camera->setBounds(map.polygonCollider->points());
        // The lower edge of the wall less half the hero's extent: as high as the hero can stand
        // without touching the wall.
        const float feet = wall.position().y - wall.get<Collider>()->size().y / 2 - kHeroHalf;
        hero().object().setPosition({24, feet});
        pass(1);
        const Rect view = camera->view();
        // The free strip above the hero's head as a share of the view. In a view 14 units high, a
        // share of 0.11 asks for at least 1.54 units.
        EXPECT_GE((view.y + view.height - feet - kHeroHeight) / view.height, c.covered) << c.map;
    }
}

// What drops beyond the field comes back to its edge: the hero must get there.
TEST_F(Map, AFieldEndsWhereItsWallsBegin) {
    // Counts the maps really checked; without it the test would pass even if the filter below
    // skipped everything.
    int fields = 0;
    for (const std::string& name : Templates::names("fightmap")) {
        const Object& made = *FactroyManager::CreactBattleRoomPrefab(name);
        TileScene* map = made.get<TileScene>();
        // Maps without a scene or without walls have no edge to compare.
        if (!map || !made.find("box")) continue;
        SCOPED_TRACE(name);
        ++fields;
        map->Init();
        const auto wall = [&made](const char* side) { return made.find(side)->need<Collider>().bounds(); };
        const Rect& field = *map->mapBounds;
        // The inner face of each wall is compared: the left wall's high side with the field's low
        // side, and the reverse on the right and at the top.
        EXPECT_NEAR(field.low().x, wall("box/left").high().x, 0.01);
        EXPECT_NEAR(field.low().y, wall("box/foot").high().y, 0.01);
        EXPECT_NEAR(field.high().x, wall("box/right").low().x, 0.01);
        EXPECT_NEAR(field.high().y, wall("box/top").low().y, 0.01);
    }
    EXPECT_GT(fields, 50);
}

TEST_F(Map, ADiscipleComesToTheHeroThroughWalls) {
    standOn("field_1");
    hero().object().setPosition({3, 16});
    // Five units to the left of x = 3 is x = -2, on the far side of the left wall, so the straight
    // way to the hero leads through it.
    Object& disciple = companionBeside(hero(), "common_Npc_Pre", -5, 0)->object();
    disciple.layer = On::Player;
    passTouching(6);
    EXPECT_LT((disciple.position() - hero().object().position()).length(), 2);
}

TEST_F(Map, ByAWallSummonsAndHedgesStandWhereTheyWereCalled) {
    standOn("field_1");
    Templates::addFolder("assets/templates/bullet");
    const Vec2 inWall{0.2f, 16};
    for (const char* name : {"zhaoHuan_NPC", "buttle_npc_7003001"}) {
        Object& made = *Templates::make(name);
        Templates::wake(made, nullptr, inWall);
        made.layer = On::Player;
        passTouching(0.1);
        // Compared exactly: even a slight push out of the wall would fail.
        EXPECT_EQ(made.position(), inWall) << name;
    }
}

TEST_F(Map, ATallPropTurnsPaleOnlyWhileSomebodyIsBehindIt) {
    struct Case { const char* prop; Vec2 hero; bool pale; };
    // With a sprite 7 wide and 5 high, {1, 2} is behind the prop, {1, -1} in front of it and {6,
    // 2} beside it. The trap stays opaque even with the hero just above its origin.
    for (const Case& c : {Case{"prop_dark_hall", {1, 2}, true}, Case{"prop_dark_hall", {1, -1}, false}, Case{"prop_dark_hall", {6, 2}, false},
                          Case{"prop_trap", {0, 0.2f}, false}}) {
        SCOPED_TRACE(c.prop);
        Object& prop = *Templates::make(c.prop);
        prop.need<Sprite>().size = {7, 5};
        Templates::wake(prop, nullptr, {});
        hero().object().setPosition(c.hero);
        pass(0.5);
        EXPECT_EQ(prop.need<Sprite>().paint.tint.a < 0.5f, c.pale);
        // Otherwise the prop of the last round would still stand at the same place in the next
        // one.
        prop.destroy();
    }
}

TEST_F(Map, WhoIsLeftBehindComesBackOnTheSideTheHeroGoesTo) {
    standOn("field_1");
    TileScene& map = *fight().curtilescent;
    camera->setBounds(map.polygonCollider->points());
    hero().object().setPosition({24, 16});
    pass(1);
    EXPECT_GT(map.GetMoveDirSpawnPos({1, 0}).x, 24);
    EXPECT_LT(map.GetMoveDirSpawnPos({-1, 0}).x, 24);
    standOn("map6");
    // An endless map has no such place and answers with the empty vector.
    EXPECT_EQ(fight().curtilescent->GetMoveDirSpawnPos({1, 0}), Vec2{});
}

TEST_F(Map, AnEndlessMapIsLaidWhereTheHeroGoesAndTakenBackBehindHim) {
    fight().lstMapName = "map6";
    ScrollMap& scroll = fight().object().add<ScrollMap>();
    // The first tile starts at 0, 0 and is 60 wide and 40 high. The keys below are built from such
    // origins, so the right neighbour is "60_0" and the upper one "0_40".
    scroll.setCurMap({0, 0, 60, 40, fight().curtilescent->object()});
    const auto go = [&](Vec2 to, float seconds) {
        hero().object().setPosition(to);
        pass(0.1f + seconds);
    };
    go({30, 20}, 0.1f);
    EXPECT_EQ(scroll.dicSonMap.keys(), (List<std::string>{"0_0"}));
    // Five units from both the right and the upper edge, so three neighbours are needed at once.
    go({55, 35}, 0.1f);
    EXPECT_EQ(scroll.dicSonMap.keys(), (List<std::string>{"0_0", "60_40", "0_40", "60_0"}));  // the corner first
    // The middle of tile "60_40", with a stay long enough for the three others to be taken back.
    go({90, 60}, 3.2f);
    EXPECT_EQ(scroll.dicSonMap.keys(), (List<std::string>{"60_40"}));
    EXPECT_EQ(scroll.curMap->getKey(), "60_40");
    go({65, 60}, 0.1f);
    EXPECT_TRUE(scroll.dicSonMap.has("0_40"));         // laid again
}

// ---- Drops -------------------------------------------------------------------------------------------------------

ItemDrop& drop(dropType type, Vec2 at, int id = 0) {
    Object* made = FactroyManager::CreactUIPrefab("itemDrop");
    ItemDrop& thing = made->need<ItemDrop>();
    thing.Init(type, id);
    made->setPosition(at);
    return thing;
}

TEST_F(Map, DropsComeBackInsideTheirField) {
    standOn("field_1");
    fight().isNoRangeMap = false;
    const Rect field = *fight().curtilescent->mapBounds;
    struct Case { Vec2 at; bool moved; };
    // The edge itself still counts as inside; three units beyond it, or beyond two sides at once,
    // the drop must move.
    for (const Case& c : {Case{{10, 10}, false}, {{field.x, 10}, false}, {{field.x - 3, 10}, true}, {{60, 60}, true}}) {
        ItemDrop& thing = drop(dropType::exp, c.at);
        Loop::frame(Time::kStep, false);
        const Vec2 now = thing.object().position();
        EXPECT_EQ(now != c.at, c.moved);
        EXPECT_TRUE(field.contains(now)) << now.x << " " << now.y;
        // The point of the field nearest to where the drop fell. The drop may come to rest up to 5
        // units from it, not just on the line.
        const Vec2 edge{clamp(c.at.x, field.x, field.x + field.width), clamp(c.at.y, field.y, field.y + field.height)};
        EXPECT_LE((now - edge).length(), 5.001f);
    }
    // With this flag the same kind of fall far outside is left where it is.
    fight().isNoRangeMap = true;
    ItemDrop& far = drop(dropType::exp, {90, 90});
    Loop::frame(Time::kStep, false);
    EXPECT_EQ(far.object().position(), (Vec2{90, 90}));
}

TEST_F(Map, ThePillHealsWhoTouchesItAndIsGone) {
    hero().HP = 100;
    ItemDrop& pill = drop(dropType::yao, {5, 0});
    ItemDrop& gem = drop(dropType::exp, {0, 0});
    Contacts::pass();
    EXPECT_EQ(hero().HP, 100);
    // The pill must heal even while this box is closed.
    hero().closeDamgeBox();                    // as after a choice of perks
    hero().object().setPosition({5, 0});
    Contacts::pass();
    EXPECT_EQ(hero().HP, 400);
    EXPECT_FALSE(pill.object().active());
    EXPECT_TRUE(gem.object().active());
}

TEST_F(Map, ADropLosesTheLightsOfItsLastUse) {
    ItemDrop& thing = drop(dropType::baoxiang, {5, 0});
    // Taken before the second Init, because that clears the member and the light could not be
    // reached afterwards.
    const Ref<Object> light = thing.gameBaoXiang1;
    ASSERT_TRUE(light);
    thing.Init(dropType::exp);
    EXPECT_FALSE(light->active());
    EXPECT_FALSE(thing.gameBaoXiang1);
    EXPECT_FALSE(thing.box2D->enabled());              // experience is only gathered from afar
}

TEST_F(Map, AHopRisesAndLandsAfterAThirdOfASecond) {
    Object& thing = Object::make("thing");
    bool landed = false;
    ParabolaCtrl::Jump(thing, {0, 0}, {2, 0}, false, 3, 2, 0.5f, [&] { landed = true; });
    float top = 0;
    // Landing is checked before each frame, so the hop must still be under way after thirteen of
    // them.
    for (int frames = 0; frames < 14; ++frames) {
        EXPECT_FALSE(landed);
        Loop::frame(Time::kStep, false);
        top = std::max(top, thing.position().y);
    }
    // The tolerance allows for the peak falling between two frames.
    EXPECT_NEAR(top, 0.125f, 0.01f);
    pass(0.1);
    EXPECT_TRUE(landed);
    EXPECT_EQ(thing.position(), (Vec2{2, 0}));
}

}  // namespace
