#include "battle/flow/FightCtrl.h"
#include "battle/hud/FightTopUI.h"
#include "battle/monster_skills/MonsterSkill.h"
#include "battle/monsters/monsterStatus.h"
#include "engine/object/Time.h"

// Force shield: while it stands, the boss stands too and heals.
class MonsterFHZSkill : public MonsterSkill {
    int64_t MAX_MONSTER_FHZ_HP = 50000;        // the shield's full points: each cast sets them
    bool hasBar = true;                        // the boss's hit points were on the screen before the shield

    Task DeploySkill() override {
        const Hold hold = holdOwner();
        MAX_MONSTER_FHZ_HP = int64_t(row().fhzhp) * row().fhzHPadd;
        unit().fangHuZhaoHP = double(MAX_MONSTER_FHZ_HP);
        animate("stand");
        wrap(object());
        hasBar = screen() && screen()->bossSlider->object().active();
        showBar(true);
        for (float sinceHealed = 0; unit().fangHuZhaoHP > 0; co_await seconds(Time::kStep)) {
            freshBar();
            if ((sinceHealed += Time::kStep) <= 1) continue;
            sinceHealed = 0;
            heal();
        }
        giveBack(object());            // ends the cast
    }

    // The monster heals by as many percent of its hit points as its touch does damage.
    void heal() {
        const float points = float(unit().MAXHP) / 100 * float(unit().hate);
        unit().HP = std::min(unit().HP + double(toLong(points)), unit().MAXHP);
    }

    static FightTopUI* screen() { return game.fightCtrl ? game.fightCtrl->topUI.get() : nullptr; }
    static void showBar(bool shown) {
        if (FightTopUI* ui = screen()) ui->showFangHuZhaoSlider(shown);
    }
    void freshBar() const {
        const double points = unit().fangHuZhaoHP;
        const float share = MAX_MONSTER_FHZ_HP > 0 ? float(points) / float(MAX_MONSTER_FHZ_HP) : 0;
        if (FightTopUI* ui = screen()) ui->freshBossFHZHPSlider(share, double(toLong(points)), MAX_MONSTER_FHZ_HP, unit().buffManager.get());
    }

    void ended() override {
        showBar(false);
        if (screen() && !hasBar) screen()->closeBossSlider();
        unit().fangHuZhaoHP = 0;
    }
};

static const MonsterRoster roster{{.ids = {36, 37, 38, 39}, .script = script<MonsterFHZSkill>, .place = CastPlace::OnOwner}};
