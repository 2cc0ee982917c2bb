/*
 * Prepares a player by plain data, without objects or frames: SetUp writes hero and level, and the
 * helpers add gear, arts and weapons. A helper writes both sides of a thing, the table row that
 * describes it and the player's entry that owns it, since attributes are reckoned from the two
 * together.
 */
#pragma once
#include "battle/hero/HeroAttributes.h"
#include "config/Equipment.h"
#include "config/Heroes.h"
#include "config/Items.h"
#include "config/SD.h"
#include "config/Sect.h"
#include "config/Skills.h"
#include "config/Spirits.h"
#include <fstream>
#include <gtest/gtest.h>

// A player of level 10 (1000 hit points, 5 defence, 500 damage) with hero 3 (20 attack, 200 hit points, 0.2 speed).
class HeroTest : public testing::Test {
protected:
    void SetUp() override {
        // Reads the file only while the table is empty; the other tables get an empty list, and
        // tests add their own rows.
        if (SD::mingZuo.empty())                       // what constellations give
            SD::load([](const std::string& table) {
                std::ifstream file("assets/tables/mingZuo.json");
                return table == "mingZuo" ? std::string(std::istreambuf_iterator<char>(file), {}) : "[]";
            });
        game = {};
        game.lv = 10;
        game.curHero = heroInfo{.id = 3, .addAttack = 20, .addHp = 200, .addSpeed = 2};
        SD::break_Dic[10] = {.id = 10, .hp = 1000, .defense = 5, .HPRecover = 10, .damage = 500};
    }
    void TearDown() override { game = {}; }

    void play(int hero, int constellation) {
        game.curHero = heroInfo{.id = hero, .addAttack = 20, .addHp = 200, .addSpeed = 2};
        game.strOpenHero = std::to_string(hero);
        game.dicHeroMingZuo = {{hero, constellation}};
    }
    void wear(const zhuangbei& row, int quality, int lv = 1) {
        SD::zhuangbei_Dic[row.id] = row;
        // The counter gives two pieces of the same row separate entries, so both can be worn.
        const int onlyid = game.onlyID++;
        game.dicZhuangBei[row.id].set(onlyid, zhuangbeiLV{.onlyid = onlyid, .id = row.id, .lv = lv, .quality = quality, .equiped = 1});
    }
    void learn(int art, float value) {  // a mind art, worn at level 1
        SD::zongmen_xinfa_dic[art] = {.id = art, .xi = "1", .upgrades = {value}};
        game.zongMenData.dicXinFa[art] = 1;
        game.zongMenData.dicEquipXinFa[art] = 1;
    }
    // Slots count from 1. Row 7 in slot 1 becomes item 100007 with the own id 1007, and the text
    // of worn weapons is rebuilt as "1007,0,0,0,0,0"; wearing another in that slot replaces the id
    // there.
    void wearWeapon(int slot, const shenbing_skillInfo& row, int lv = 1) {
        SD::shenbing_skillInfo_Dic[row.id] = row;
        const int item = 100000 + row.id, onlyid = 1000 + row.id;
        SD::Item_Dic[item] = {.id = item, .value = row.id};
        game.dicShenBin[item].list.add(shengbinLV{.onlyid = onlyid, .itemid = item, .lv = lv, .index = slot});
        worn[slot - 1] = onlyid;
        game.strShenBinEquip.clear();
        for (const int id : worn) game.strShenBinEquip += (game.strShenBinEquip.empty() ? "" : ",") + std::to_string(id);
    }
    List<int> worn = List<int>(6);
};
