#pragma once
#include "support/HeroInFight.h"
#include "battle/flow/TileScene.h"
#include "battle/flow/Waves.h"
#include "config/C.h"
#include "core/FactroyManager.h"
#include "engine/draw/Camera.h"

// The hero of HeroInFight on a field with monsters to come: the game's own templates, a camera over the hero, an endless map.
class Battlefield : public HeroInFight {
protected:
    void SetUp() override {
        HeroInFight::SetUp();
        Templates::addFolder("assets/templates/builtin");
        game.monsterAB = Bundle::open(C::AB_MONSTER);
        game.fightMapAB = Bundle::open(C::AB_FIGHTMAP);
        pass(0.1);
        ASSERT_TRUE(game.monsterAB && game.fightMapAB);
        camera = fight().cv;
        camera->target = hero().object();
        standOn("map6");
        for (const auto& [id, type] : {std::pair{101, 1}, {201, 2}, {301, 3}})
            SD::monster_Dic[id] = {.id = id, .monsterType = type, .HP = 100, .hate = 10, .canmove = 1, .speed = 150,
                                   .monsterPre = "monster_101", .curMonsterPre = "monster_101"};
    }
    void TearDown() override {
        game.monsterAB.unload();
        game.fightMapAB.unload();
        HeroInFight::TearDown();
    }

    FightCtrl& fight() { return *game.fightCtrl; }
    void standOn(const char* map) {
        Object* made = FactroyManager::CreactBattleRoomPrefab(map);
        ASSERT_TRUE(made) << map;
        fight().curtilescent = made->need<TileScene>();
        fight().curtilescent->Init();
    }
    // A wave of that row, under way since the battle began.
    Shared<Waveing> begin(const stage_wave& row) {
        SD::stage_wave_Dic[row.id] = row;
        SD::stage_wave_Dic[row.id].init();
        const Shared<Waveing> wave = Waveing(row.id, 0, 0, 0, 0);
        fight().listWaveing.add(wave);
        return wave;
    }
    void spawnAt(float second) {               // one pass at that time of the battle
        fight().flyTimes = second;
        fight().FreshMonster();
    }
    int monsters() { return fight().getEnemyLeftCount(); }

    Ref<Camera> camera;
};
