#include "battle/companions/NpcStatus.h"
#include "battle/monster_skills/MonsterFuHuoSkill.h"
#include "battle/monster_skills/monsterSkillSystem.h"
#include "battle/monsters/monsterStatus.h"
#include "core/widgets/Talk.h"
#include "modes/herbs/CollectCopyManager.h"
#include "player/OpenBattle.h"
#include "player/Player.h"

// The dungeons, played by a script.

namespace {

using namespace dungeon;
using Words = List<std::string>;

// Puts the hero at that node of the battle, or so many units beside it.
std::string stand(const Words& words) {
    const Vec2 beside = words.count() == 3 ? Vec2{float(Player::number(words[1])), float(Player::number(words[2]))} : Vec2{};
    battle().player->setPosition(nodeBelow(battle().object(), words[0]).position() + beside);
    Player::waitReal(0.1);
    return {};
}

// An enemy that can be hit loses all its hit points, and the lives that it has left.
void slay(monsterStatus& unit) {
    if (unit.HP <= 0 || !unit.boxcollider2D->enabled()) return;
    if (MonsterFuHuoSkill* lives = unit.skillSystem ? unit.skillSystem->getFuHuoSkill() : nullptr) lives->setLeftFuHuoTimes(0);
    unit.ReduceHpFromBuff(std::exchange(unit.HP, 0));  // it falls as if a buff had taken them
}
std::string slayAll(const Words&) {
    for (const Ref<Object>& enemy : List<Ref<Object>>(battle().findScreenRangMonter(0)))
        if (monsterStatus* unit = enemy->get<monsterStatus>()) slay(*unit);
        else if (NpcStatus* npc = enemy->get<NpcStatus>()) npc->ReduceHP(nullptr, npc->HP);
    return {};
}

// Enters a room in place of one on offer, and free of charge; with a row of zldg_event a disciple is met there.
std::string room(const Words& words) {
    FightCtrl& run = battle();
    const zldg_event* event = words.count() > 1 ? &SD::zldg_event_dic.at(Player::whole(words[1])) : nullptr;
    hud().selectZldgArea->activate(false);             // this choice of a room, or the next, holds the battle
    hud().hideSelectZLDG_ZLS();
    game.isFightStop = false;
    Time::setScale(1);
    const zldg_stage& next = (run.isZLDG_ZLS() ? SD::zls_stage_dic : SD::zldg_stage_dic).at(Player::whole(words[0]));
    event ? run.enterZldg(next, run.curZldgNpcList[0], event->starttype, event->eventid) : run.enterZldg(next, {}, 0, 0);
    return {};
}

// Reads the open dialogue and those that follow at once, and picks these options, from 1.
std::string answer(const Words& words) {
    int next = 0;
    if (!Object::findInScene("TalkPanel")) throw Failure("nobody is talking");
    while (const Object* panel = Object::findInScene("TalkPanel")) {
        const Talk& talk = panel->need<Talk>();
        if (talk.btnNext->object().active()) talk.btnNext->tap();
        else if (next < words.count()) talk.listSelectBtns[Player::whole(words[next++]) - 1]->tap();
        else throw Failure("the dialogue asks more than was answered");
        Player::frame();
    }
    return {};
}

[[maybe_unused]] const bool known = [] {
    Player::add("stand NODE X Y", 1, 3, stand);
    Player::add("slay", 0, 0, slayAll);
    Player::add("wound POINTS", 1, 1, [](const Words& words) { return battle(), hero().onDamage(Player::whole(words[0])), ""; });
    Player::add("room ID EVENT", 1, 2, room);
    Player::add("answer OPTION ...", 0, 9, answer);
    Player::add("find ITEM COUNT", 2, 2, [](const Words& words) { return battle().addZldgItem(Player::whole(words[0]), Player::whole(words[1])), ""; });
    Player::value("sandals", [] { return std::to_string(battle().getZldgItemCount(91015)); });
    Player::value("coins", [] { return std::to_string(battle().getZldgItemCount(91000)); });
    Player::value("herbs", [] { return battle(), hud().textCollectPointNormal->text.substr(1); });  // behind the x of "x12"
    Player::value("shield", [] { return text::plain(valley().playerShield->currentShield); });
    Player::value("place", [] { return battle(), text::format(heroPlace().x, "F0") + "," + text::format(heroPlace().y, "F0"); });
    return true;
}();

}  // namespace
