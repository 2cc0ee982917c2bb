#include "battle/flow/FightCtrl.h"
#include "battle/monsters/monsterStatus.h"
#include "config/Bosses.h"
#include "core/pure/Global.h"
#include "core/pure/Packed.h"
#include "core/pure/Picks.h"
#include "core/widgets/Dialogs.h"
#include "engine/base/Text.h"
#include "engine/data/FieldList.h"
#include "engine/object/Time.h"

// On a map: the affixes of its boss. They are told once the boss's banner has gone.
class BossAffixes : public Component {
public:
    std::string buffs;                 // rows of bossBuff
    FIELDS(buffs)

    static void messages(auto&& on) { on("SetBoss", &BossAffixes::SetBoss); }
    void shown() override {            // a map that is made ahead for the pool is off by then, and one on the stage map has no battle
        after(Time::kStep, [this] { if (game.fightCtrl) game.fightCtrl->AddBossBuffs(buffs); });
    }
    void SetBoss(Ref<monsterStatus> boss) {
        std::string words = boss->monsterConfig->name;
        for (const int id : Helper::getSplitArray(buffs)) words += described(SD::bossBuffDic.at(id));
        game.fightCtrl->addDelayAction(3, [words] { showTipsUntilRead(words); });
    }

private:
    static std::string described(const bossBuff& affix) {
        std::string words = affix.disc;
        for (const auto& [letter, value] : {std::pair{"X", affix.valueX}, {"Y", affix.valueY}, {"Z", affix.valueZ}}) words = text::replaced(words, letter, std::to_string(value));
        return "【" + affix.name + "】" + words;
    }
};

// On a monster that only leads others: as it comes, seven of them surround the hero. It stays, but nobody sees or can hit it.
class QunGuaiControll : public Component {
    void shown() override { after(Time::kStep, [this] { surround(); }); }  // one that is made ahead for the pool is off by then
    void surround() const {
        constexpr int kMember = 117003;
        FightCtrl& fight = *game.fightCtrl;
        monsterStatus& leader = object().need<monsterStatus>();
        leader.CloseBox2D();
        leader.setCanBack(false);      // a battle that is gone on with has the seven already
        for (int i = 0; i < 7; ++i)
            fight.freshMonsterOnPostion({}, kMember, Helper::RandomCircle(fight.player->position(), float(Global::RDInt(11, 13))), fight.player.get());
    }
};

static const Registered<BossAffixes> affixes("BossAffixes");
static const Registered<QunGuaiControll> ring("QunGuaiControll");
