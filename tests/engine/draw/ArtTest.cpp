/*
 * Draws art by name and inspects the pixels. A name is served by a drawing file or by the first
 * rule that fits it; art::Name extracts a word, a number, an icon and a quality from it, and
 * Art::describe can supply some of these. The art folder, the pixel density and the log's error
 * count are shared between tests, so the first two are put back after a change and the third is
 * compared with an earlier reading. The last part reads figures made of jointed parts and applies
 * bends and skins.
 */
#include "engine/base/Log.h"
#include "engine/draw/art/FigureSvg.h"
#include "engine/draw/art/Icons.h"
#include "engine/draw/art/Named.h"
#include "engine/draw/art/Rules.h"
#include "support/TempFolder.h"
#include <filesystem>
#include <fstream>
#include <future>
#include <gtest/gtest.h>

namespace {

// Looks at the alpha byte, the last of each four, so i starts at 3. Pixels with an alpha of 40 or
// less do not count, which keeps a faint haze from passing as a picture.
int seen(const Pixels& pixels) {  // pixels that can be seen
    int count = 0;
    for (size_t i = 3; i < pixels.rgba.size(); i += 4) count += pixels.rgba[i] > 40;
    return count;
}

// Besides ordinary names the list holds awkward ones: a prefix with nothing behind it, an empty
// name, a path that climbs out of the folder, and a number far beyond int.
const List<std::string> kNames{"btn_equip_hecheng", "btn_home_liandan", "btn_skill_hero_6", "btn_stage_lilian", "btn_", "img_npc_head_3", "img_npc_pic_", "img_huodong_boss_pic_2",
                               "img_lingshou_she_3", "img_stage_4", "img_result_win", "img_equip_star_", "img_gongfa_yicanwu", "bullet_monster_xuehe", "buff_bingdong", "tx_fight_item_red",
                               "face:hero:snow-plum", "face:", "monster_5_Armature", "", "_", "no such thing", "灵石", "../../secret", "img_99999999999999999999"};

}  // namespace

TEST(Art, TheFirstRuleThatFitsANameDrawsIt) {
    Art::describe("img_test_bar_1", "青冥剑", 3);
    struct Case { std::string_view name, rule; };
    // Neighbours mark where a rule ends: tile_7 is a surface and tile_8 an icon, and a "bg" in the
    // name turns a head or a beast into a panel, but not a home.
    for (const Case& c : {Case{"panel_paper", "surface"}, Case{"tile_7", "surface"}, Case{"tile_8", "icon"}, Case{"button_gold_down", "surface"}, Case{"face:wolf:", "face"},
                          Case{"tx_fight_hit", "effect"}, Case{"btn_zongmen_liangongfang_arrow_1", "disc"}, Case{"btn_cbllb_exit", "disc"}, Case{"btn_set_exit_exit_1", "button"},
                          Case{"btn_home_liandan", "home medal"}, Case{"btn_skill_hero_6", "skill medal"}, Case{"btn_stage_zldg", "stage card"}, Case{"btn_equip_sj", "button"},
                          Case{"img_shenbing_lvcolor_4", "tile"}, Case{"img_npc_head_9", "head"}, Case{"img_npc_head_bg_1", "panel"}, Case{"img_npc_pic_9", "figure"},
                          Case{"img_lingshou_tuzi_3", "spirit beast"}, Case{"img_lingshou_bg_1", "panel"}, Case{"img_home_bg_2", "home"}, Case{"img_stage_3", "mountains"},
                          Case{"img_equip_bg", "panel"}, Case{"img_equip_title", "heading"}, Case{"img_equip_star_", "mark"}, Case{"img_qiandao_yilingqu", "stamp"},
                          Case{"img_dongfu_zhiwei_banyun", "icon"}, Case{"img_test_bar_1", "item"}}) {
        SCOPED_TRACE(c.name);
        EXPECT_EQ(art::ruleOf(art::Name(c.name)), c.rule);
    }
}

TEST(Art, ANameTellsItsWordItsNumberAndItsIcon) {
    Art::describe("img_item_icon_77", "千年灵芝", 4);
    struct Case { std::string_view name, word, icon; int number, quality; };
    // The number is read with or without an underscore before it (xiulian2 gives 2) and is 1 when
    // there is none. The fourth name holds no known word, so word and icon stay empty.
    for (const Case& c : {Case{"btn_equip_hecheng", "合成", "anvil", 1, 0}, Case{"btn_GetReward", "奖励", "present", 1, 0}, Case{"btn_home_xiulian2", "修炼", "meditation", 2, 0},
                          Case{"btn_ui_wxst_ck_jd_2", "", "", 2, 0}, Case{"img_item_icon_77", "千年灵芝", "mushroom-gills", 77, 4}}) {
        SCOPED_TRACE(c.name);
        const art::Name name(c.name);
        EXPECT_EQ(name.word, c.word);
        EXPECT_EQ(name.icon, c.icon);
        EXPECT_EQ(name.number, c.number);
        EXPECT_EQ(name.quality, c.quality);
    }
}

TEST(Art, EveryWordHasItsIcon) {
    if (!art::hasIcon("anvil")) GTEST_SKIP() << "the icon package is not installed";
    std::ifstream words("assets/art/words.txt");
    for (std::string line; std::getline(words, line);) {
        // The icon is the last word of the line: "hecheng 合成 anvil" gives "anvil". A "-" in its
        // place excuses the word from having one.
        const std::string icon = line.substr(line.rfind(' ') + 1);
        if (line.empty() || line[0] == '#' || icon == "-") continue;
        EXPECT_TRUE(art::hasIcon(icon)) << line;
    }
}

// On red ground, and among red monsters, they would be lost without it.
TEST(Art, WhatFoesThrowHasALightRim) {
    for (const auto& file : std::filesystem::directory_iterator("assets/art/skill")) {
        const std::string name = file.path().filename().string();
        if (!name.starts_with("foe_") && !name.starts_with("blood_")) continue;
        std::stringstream drawing;
        drawing << std::ifstream(file.path()).rdbuf();
        EXPECT_NE(drawing.str().find("stroke=\"#FFE9D6\""), std::string::npos) << name;
    }
}

TEST(Art, NoNameIsBlankAndEachIsAlwaysTheSameOnAnyThread) {
    List<std::string> names = kNames;
    for (const std::string& name : art::allNamed())
        if (!name.starts_with("bg_")) names.add(name);
    const int errors = Log::errors();
    std::vector<std::future<std::vector<Drawing>>> runs;
    // Both threads draw the whole list at the same time, so state that one drawing leaves behind
    // for another could show as different pixels.
    for (int i = 0; i < 2; ++i)
        runs.push_back(std::async(std::launch::async, [&names] {
            std::vector<Drawing> all;
            for (const std::string& name : names) all.push_back(Art::draw(name));
            return all;
        }));
    const std::vector<Drawing> first = runs[0].get(), second = runs[1].get();
    for (int i = 0; i < names.count(); ++i) {
        SCOPED_TRACE(names[i]);
        const Drawing& drawing = first[size_t(i)];
        EXPECT_GT(seen(drawing.pixels), names[i] == "divider" ? 0 : 30);
        EXPECT_EQ(drawing.pixels.rgba, second[size_t(i)].pixels.rgba);
        // Margins are in units and the picture in pixels, hence the division by density. Something
        // must remain between the margins, or there would be no middle to stretch.
        EXPECT_LT(drawing.margins.left + drawing.margins.right, float(drawing.pixels.width) / drawing.density);
        EXPECT_LT(drawing.margins.top + drawing.margins.bottom, float(drawing.pixels.height) / drawing.density);
    }
    EXPECT_LE(Log::errors() - errors, 1);  // the icons, where they are not installed
}

TEST(Art, AFinerScreenGetsMorePixelsOfTheSamePicture) {
    const Drawing coarse = Art::draw("tile_5");
    Art::density = 2;
    const Drawing fine = Art::draw("tile_5");
    // Put back, because the density is shared and later tests expect sizes at 1.
    Art::density = 1;
    EXPECT_EQ(fine.pixels.width, 2 * coarse.pixels.width);
    EXPECT_EQ(fine.density, 2);
}

TEST(Art, AGlowFadesOutBeforeItsEllipseEnds) {
    const Pixels glow = rasterSvg(R"_(<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 200 100"><defs><radialGradient id="g" cx="50%" cy="50%" r="50%"><stop offset="0%" stop-color="#FFFFFF"/>)_"
                                  R"_(<stop offset="100%" stop-color="#FFFFFF" stop-opacity="0"/></radialGradient></defs><ellipse cx="100" cy="50" rx="90" ry="20" fill="url(#g)"/></svg>)_", 200, 100);
    // The ellipse has radii 90 and 20, and the gradient is stretched with it. 10 up or 45 to the
    // left is half way, so alpha is near 128; 18 up is nine tenths of the way, about 25; 22 up
    // lies outside.
    EXPECT_GT(glow.at(100, 50)[3], 230);
    EXPECT_NEAR(glow.at(100, 40)[3], 128, 12);
    EXPECT_NEAR(glow.at(55, 50)[3], 128, 12);
    EXPECT_LT(glow.at(100, 32)[3], 30);
    EXPECT_EQ(glow.at(100, 28)[3], 0);
}

TEST(Art, GroundsMeetWhenLaidSideBySide) {
    for (const auto& file : std::filesystem::directory_iterator("assets/art/field")) {
        const std::string name = file.path().stem().string();
        if (!name.starts_with("ground_")) continue;
        const Pixels floor = Art::draw("field/" + name).pixels;
        int apart = 0;
        // Sums the difference in green between the leftmost and the rightmost column. The limit
        // allows an average below 3 of 255 per row, so that the seam hardly shows.
        for (int y = 0; y < floor.height; ++y) apart += std::abs(floor.at(0, y)[1] - floor.at(floor.width - 1, y)[1]);
        EXPECT_LT(apart, 3 * floor.height) << name;
    }
}

TEST(Art, AFileThatCannotBeReadIsToldOnceAndTheRuleStandsIn) {
    const TempFolder folder;
    folder.write("words.txt", "hecheng 合成 anvil\n");
    folder.write("btn_hecheng.png", "not a picture");
    folder.write("huge.svg", R"(<svg viewBox="0 0 1e9 1e9"></svg>)");
    folder.write("own.svg", R"(<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 30 20"><path fill="#FF0000" d="M0 0H30V20H0z"/></svg>)");
    Art::open(std::filesystem::path(folder.path).parent_path());  // without the last "/"
    const int errors = Log::errors();
    // The broken file is reported at the first draw and passed over silently at the second; both
    // times a rule supplies the picture.
    for (const std::string_view name : {"btn_hecheng", "btn_hecheng"}) EXPECT_GT(seen(Art::draw(name).pixels), 1000);
    EXPECT_EQ(Log::errors() - errors, 1);
    Art::draw("huge");
    EXPECT_GE(Log::errors() - errors, 2);
    const Drawing own = Art::draw("own");
    EXPECT_EQ(own.pixels.width, 30);
    EXPECT_EQ(own.pixels.at(15, 10)[0], 255);
    EXPECT_FALSE(Art::byRule("own"));
    EXPECT_TRUE(Art::byRule("tile_1"));
    EXPECT_GT(seen(Art::draw("img_npc_pic_1").pixels), 1000);  // though that folder has no drawings of people
    Art::open("assets/art");
}

TEST(Art, AMadeNameOfAnUnknownKindIsToldAndStillSeen) {
    for (const std::string_view name : {"medal:brass:flame", "badge:rust:flame"}) {
        const int errors = Log::errors();
        EXPECT_GT(seen(Art::draw(name).pixels), 1000) << name;
        EXPECT_EQ(Log::errors() - errors, 1) << name;
    }
}

TEST(FigureSvg, EveryDrawingHangsTogether) {
    for (const auto& file : std::filesystem::directory_iterator("assets/art/figures")) {
        SCOPED_TRACE(file.path());
        const FigureSvg figure = FigureSvg::of(file.path().stem().string());
        for (const FigureSvg::Part& part : figure.parts) EXPECT_TRUE(part.parent.empty() || figure.find(part.parent)) << part.id;
        EXPECT_GT(seen(figure.draw(figure.box, 0.2f)), 500);
    }
}

TEST(FigureSvg, PartsTurnWithTheirParents) {
    // The hand is a green square around (20, 4), 16 above the arm's pivot at (20, 20). Bending the
    // arm by 90 degrees carries it clockwise to (36, 20), although the hand itself is not bent.
    const FigureSvg figure = FigureSvg::read("<svg viewBox=\"0 0 40 40\">\n<g id=\"arm\" data-pivot=\"20 20\">\n<path fill=\"#111111\" d=\"M0 0h1v1z\"/>\n</g>\n"
                                             "<g id=\"hand\" data-pivot=\"20 10\" data-parent=\"arm\">\n<path fill=\"#00FF00\" d=\"M16 0H24V8H16z\"/>\n</g>\n</svg>");
    const FigureSvg::Bend bends[] = {{"arm", 90}};
    const Pixels upright = figure.draw(figure.box, 1), turned = figure.draw(figure.box, 1, bends, {});
    EXPECT_EQ(upright.at(20, 4)[1], 255);
    EXPECT_EQ(turned.at(20, 4)[3], 0);
    EXPECT_EQ(turned.at(36, 20)[1], 255);
    // a and b are each other's parent. Following them upwards would never end, so reading refuses
    // the drawing.
    EXPECT_THROW(FigureSvg::read("<svg viewBox=\"0 0 9 9\">\n<g id=\"a\" data-parent=\"b\">\n\n</g>\n<g id=\"b\" data-parent=\"a\">\n\n</g>\n</svg>"), Failure);
}

TEST(FigureSvg, ASkinChangesColoursAndNothingElse) {
    const FigureSvg plain = FigureSvg::of("hero"), snow = FigureSvg::of("hero", "snow-plum");
    EXPECT_NE(plain.defs, snow.defs);
    EXPECT_EQ(plain.parts.size(), snow.parts.size());
    EXPECT_NE(snow.defs.find("#DCE7EE"), std::string::npos);
    EXPECT_EQ(FigureSvg::of("some_maid", "snow-plum").defs, FigureSvg::of("maid", "snow-plum").defs);  // in a borrowed drawing, too
    // No drawing carries this name, as the last line shows, so one is borrowed; the choice must be
    // the same on each call.
    EXPECT_EQ(FigureSvg::of("monster_5_Armature").figure, FigureSvg::of("monster_5_Armature").figure);
    EXPECT_TRUE(FigureSvg::drawn("wolf"));
    EXPECT_FALSE(FigureSvg::drawn("monster_5_Armature"));
}
