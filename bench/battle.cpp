// bench_battle [SECONDS]: the real game with a late build. First the weapon bag opens with 200 weapons; then six fused
// treasures, twelve weapons and four arts fight 300 monsters under the battle screen. A frame is the game's part of it and
// the gathering of its pictures; pixels are not filled.
#include "battle/flow/FightCtrl.h"
#include "battle/hero/charStatus.h"
#include "battle/hud/FightTopUI.h"
#include "battle/monsters/monsterStatus.h"
#include "battle/skills/simpleSkillSystem.h"
#include "config/Heroes.h"
#include "config/Skills.h"
#include "core/GameObjectPool.h"
#include "core/pure/Global.h"
#include "core/widgets/Screens.h"
#include "state/Saves.h"
#include "state/service/GameService.h"
#include "Allocations.h"
#include "RichGame.h"
#include <cstdio>

namespace {

constexpr int kMonsters = 300, kWeapons = 200;

void openBag() {
    const List<int> kinds = game.dicShenBin.keys();
    for (int i = 0; i < kWeapons; ++i) {
        const int item = kinds[i % kinds.count()];
        game.dicShenBin[item].list.add(shengbinLV{.onlyid = getOnlyId(game), .itemid = item, .lv = 2 + i % 4, .start = 1});
    }
    openScreen("shenbinPanel");        // from which a player opens the bag
    for (int i = 0; i < 50; ++i) timed([] {});         // until it stands still
    List<double> times;
    for (int run = 0; run < 11; ++run) {
        Ref<Object> bag;
        times.add(timed([&] { bag = openScreen("beiBaoPanel"); }));
        Player::waitReal(0.5);         // pictures come from other threads
        bag->destroy();
    }
    std::printf("bag of %d weapons: first %.2f ms, median %.2f ms\n", kWeapons, times[0], percentile(times, 50));
}

void enterBattle() {
    game.addShenshi = 1000;            // divine sense: enough to wear all that follows
    game.strShenBinEquip = "0,0,0,0,0,0,0,0,0,0,0,0";
    int slot = 0;
    for (const int weapon : {114, 337, 109, 204, 207, 213, 2021, 2022, 304, 313, 351, 352})
        Player::run("weapon " + std::to_string(weapon) + " " + std::to_string(++slot));
    Player::run("fight 1");
    FightCtrl& fight = *game.fightCtrl;                // no waves, no boss, no perks to choose, no guide: only what follows
    fight.listallWave.clear();
    fight.listWaveing.clear();
    fight.bBossWaveHaveFresh = true;
    fight.bCanSelectEntries = false;
    fight.chinfo->bNewUserGuided = true;
    for (const int treasure : {101, 301, 501, 801, 1301, 1601}) fight.chinfo->sksys->AddSkill(treasure);
    for (const int art : {40302, 40904, 40903, 40501}) {       // dragons, 200 swords, stars, thunder
        game.zongMenData.dicShentong[art] = 6;                     // its level
        game.zongMenData.dicEquipShentong[art] = 1;
        SD::skillInfo_Dic[art].CD = 0;                         // the arts never pause
        fight.chinfo->sksys->AddSkill(art);
    }
}

// A monster that has fallen is replaced by one 11 units away. The main weapon's skill is fired again as soon as it has ended.
void keepItUp(List<Ref<Object>>& monsters, int& kills) {
    FightCtrl& fight = *game.fightCtrl;
    charStatus& hero = *fight.chinfo;
    hero.HP = float(hero.getMaxHp());
    if (!hero.deplayerShenBinSkilling) Player::run("fire");
    for (Ref<Object>& monster : monsters) {
        if (monster.sameUse() && monster->active()) continue;
        kills += bool(monster);        // none at first
        monster = fight.freshMonsterOnPostion({}, 101, fight.player->position() + Vec2::towards(Global::RDFloat(0, 360)) * 11, fight.player.get());
        monsterStatus& unit = monster->need<monsterStatus>();
        unit.MAXHP = unit.HP = 300.0 * SD::break_Dic.at(game.lv).damage;
        unit.hate = 1;
    }
}

void fight(double seconds) {
    List<Ref<Object>> monsters;
    monsters.resize(kMonsters);
    int kills = 0;
    for (int i = 0; i < 1500; ++i) keepItUp(monsters, kills), timed([] {});    // until the pools are warm
    List<double> times;
    size_t made = 0;
    int swords = 0;
    kills = 0;
    for (const double end = Time::real() + seconds; Time::real() < end;) {
        keepItUp(monsters, kills);
        const size_t before = allocations;
        const double spent = timed([] {});
        made += allocations - before;
        times.add(spent);
        swords = std::max(swords, GameObjectPool::instance->FindActiveCount("bullet_40904_2"));
    }
    std::printf("battle, %d frames: median %.2f ms, 99th percentile %.2f ms\n", times.count(), percentile(times, 50), percentile(times, 99));
    std::printf("%d kills, up to %d swords in flight, %.1f allocations a frame\n", kills, swords, double(made) / times.count());
}

}  // namespace

int main(int count, char** arguments) try {
    const RichGame running;
    openBag();
    enterBattle();
    fight(count > 1 ? std::atof(arguments[1]) : 30);
} catch (const std::exception& error) {
    return std::fprintf(stderr, "%s\n", error.what()), 1;
}
