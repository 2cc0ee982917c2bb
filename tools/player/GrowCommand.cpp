#include "battle/flow/FightCtrl.h"
#include "battle/hero/charStatus.h"
#include "battle/hud/BaoxiangUI.h"
#include "battle/hud/entrieRander.h"
#include "battle/hud/selectEntreisUI.h"
#include "config/Perks.h"
#include "config/Skills.h"
#include "core/pure/Packed.h"
#include "engine/base/Text.h"
#include "engine/object/Time.h"
#include "player/OpenBattle.h"
#include "player/Player.h"

// grow STAGE TREASURE: a battle by one who comes with that treasure and knows what he wants to make of it. Tells how the
// battle grew; `tools/balance growth` makes its table of that.

namespace {

// What he wants to make of his treasure.
struct Plan {
    int skill = 0;                     // the treasure
    int fusion = 0;                    // perk that fuses it
    int thing = 0;                     // perk that the fusion needs beside the treasure's own

    explicit Plan(int treasure) : skill(treasure) {
        for (const auto& [id, steps] : SD::fabaoEntriesIndex_dic) {
            const List<int> needs = Helper::getSplitArray(SD::entries_Dic.at(id).need);
            if (SD::entries_Dic.at(needs[0]).addSkill == treasure) fusion = id, thing = needs[1];
        }
        if (!fusion) throw Failure("nothing fuses with " + std::to_string(treasure));
    }

    // 7 to 9: steps of the fused form; 6: the fusion; 5: perks of the treasure; 4: the thing; 3: steps of other forms; 2: what
    // gives another skill; 1: the rest; 0: what works once and is gone.
    int worth(const entries& card) const {
        const bool isStep = card.entriesType != 0;
        if (isStep) return Helper::getSplitArray(card.need)[0] == fusion ? 6 + card.type : 3;
        if (card.id == fusion) return 6;
        if (card.addSkill == skill) return 5;
        if (card.id == thing && battle().chinfo->GetEntrieGetCount(thing) == 0) return kWanted;
        return card.type == PerkKind::Once ? 0 : card.addSkill > 0 ? 2 : 1;
    }

    static constexpr int kWanted = 4;                  // offered a card of this worth, he asks for no others
};

struct Mean {
    double sum = 0;
    int count = 0;
    void add(double value) { sum += value, ++count; }
    std::string told() const { return count ? text::format(sum / count, "F1") : "-"; }
};

class Growth {
public:
    explicit Growth(int treasure) : plan(treasure) {}

    // Plays the battle, and tells of it as tools/balance reads it: result, time, percent of hit points left, first choice, choices,
    // coins, blanks, when the boss came, the fusion and its second step, then the mean of each `crowd`. Times in s, "-": never.
    std::string fight() {
        constexpr double kLongest = 600;               // s
        for (const double end = Time::real() + kLongest; Time::real() < end && game.fightCtrl && battle().result.empty();) {
            if (choose()) Player::frame();
            else Player::run("auto 0.001"), look();    // one frame
        }
        const auto second = [](double time) { return time < 0 ? std::string("-") : text::format(time, "F0"); };
        const charStatus& hero = *battle().chinfo;
        List<std::string> told{battle().result.empty() ? "running" : battle().result, text::format(battle().flyTimes, "F0"),
                               text::format(100 * hero.HP / float(hero.getMaxHp()), "F0"), second(first), std::to_string(choices),
                               std::to_string(game.getMoneyCount), std::to_string(blanks), second(boss), second(fused), second(stepped)};
        for (const Mean& one : crowd) told.add(one.told());
        std::string line;
        for (const std::string& word : told) line += (line.empty() ? "" : " ") + word;
        return line;
    }

private:
    // Takes the best card, after a free look at others. False: there is nothing to choose.
    bool choose() {
        const FightCtrl& fight = battle();
        if (const Ref<BaoxiangUI>& chest = fight.baoXiangUI; chest && chest->object().shown()) {
            blanks += chest->listEntries[0]->type == PerkKind::Once && chest->listEntries[0]->entriesType == 0;
            noteChoice();
            chest->btnA->tap();
            return true;
        }
        const Ref<selectEntreisUI>& picker = fight.selectUI;
        if (!picker || !picker->object().shown()) return false;
        const entrieRander* best = nullptr;
        picker->listContent->eachChild([&](Object& card) {
            const entrieRander& one = card.need<entrieRander>();
            if (!best || plan.worth(*one.getEntries()) > plan.worth(*best->getEntries())) best = &one;
        });
        if (!best) return true;                        // the cards are still to come
        if (plan.worth(*best->getEntries()) < Plan::kWanted && fight.chinfo->getCanRefressEntriesTimes() > fight.freeResetSelectEntriesTimes) {
            picker->btnADResetButton->tap();
            return true;
        }
        noteChoice();
        best->btnOk->tap();
        return true;
    }

    void noteChoice() {
        if (!choices++) first = battle().flyTimes;
    }

    // Notes what has happened for the first time, and once a second how many enemies are in view at the moments that count.
    void look() {
        constexpr double kMoments[] = {30, 60, 120}, kAround = 5;  // s: counted from so long before each until so long after it
        constexpr double kArrival = 10;                            // s until those who come with the boss are there
        if (!game.fightCtrl) return;
        const FightCtrl& fight = battle();
        const charStatus& hero = *fight.chinfo;
        const double now = fight.flyTimes;
        if (boss < 0 && fight.bBossWaveHaveFresh) boss = now;
        if (fused < 0 && hero.GetEntrieGetCount(plan.fusion) > 0) fused = now;
        if (stepped < 0 && hero.getPoSkillFabaoLv2Entries(SD::entries_Dic.at(plan.fusion).addSkill) > 0) stepped = now;
        if (now < looked + 1) return;
        looked = now;
        const int inView = enemiesInView();
        for (int i = 0; i < 3; ++i)
            if (std::abs(now - kMoments[i]) <= kAround) crowd[i].add(inView);
        if (boss >= 0 && now > boss + kArrival) crowd[3].add(inView);
    }

    Plan plan;
    // When it was, on the battle's clock; -1: not yet. The first choice, the boss's wave, the fusion, its second step.
    double first = -1, boss = -1, fused = -1, stepped = -1;
    double looked = 0;                                 // when look() last counted
    int choices = 0, blanks = 0;                       // blanks: chests with coins or a heal
    Mean crowd[4];                                     // enemies in view: around each of kMoments, then with the boss
};

std::string grow(const List<std::string>& words) {
    const int treasure = Player::whole(words[1]);
    Growth one(treasure);
    game.curSkill = SD::skillInfo_Dic.at(treasure);
    Player::run("fight " + words[0]);
    return one.fight();
}

[[maybe_unused]] const bool known = (Player::add("grow STAGE TREASURE", 2, 2, grow), true);

}  // namespace
