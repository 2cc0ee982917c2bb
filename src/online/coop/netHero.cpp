/*
 * Moves and animates the partner's figure as the caller reports him, and draws the members' rows
 * in the battle. dress() builds figure and bar; after that setHp(), moveTo() and setAway() all
 * choose animations through pose(), which lets HP overrule them. toNetWorkRelive() starts a
 * countdown that step() runs down until setHp() raises him again. The rows keep only openids and
 * look up team and damage each time they are drawn.
 */
#include "online/coop/netHero.h"
#include "battle/flow/FightCtrl.h"
#include "battle/flow/FollowBlood.h"
#include "battle/hero/CoopRoom.h"
#include "battle/hud/FightTopUI.h"
#include "config/Heroes.h"
#include "core/FactroyManager.h"
#include "core/HeroFigure.h"
#include "core/widgets/MeshText.h"
#include "core/widgets/ScreenKit.h"
#include "engine/object/Tween.h"
#include "state/GameRuning.h"

int heroOfAvatar(const std::string& avatar) {
    // A text that yields no whole number and an id that the hero table lacks both end as hero 1,
    // so callers can use the result as a key.
    const int id = narrow<int>(text::whole(avatar).value_or(1));
    return SD::hero_Dic.has(id) ? id : 1;
}

std::string netHero::getHeroSkinName(int heroId) {
    switch (heroId) {                  // names of templates; dress() gives all of them the hero's own look
        case 20: return heroModelOf(1);
        // Hero 8993 is built on the model of 8780, but dress() still hands 8993 to dressAsHero().
        case 8992: case 8993: return heroModelOf(8780);
        case 8989: return "Armatrue_hero8989";
        case 8990: return "Armatrue_hero8990";
        default: return heroModelOf(heroId);
    }
}

void netHero::dress(int heroId) {
    bloodSlider = FollowBlood::hangUnder(object(), "green");
    if (bloodSlider) bloodSlider->set(1);
    Object* model = FactroyManager::CreactMonsterPrefab(getHeroSkinName(heroId));
    if (!model) return Log::error("人物龙骨预制体获取失败！！");
    model->moveTo(&object(), Object::Keep::Local);
    model->setLocalPosition({});
    model->setLocalScale(0.65f);
    characteAnimation = model->getBelow<Figure>();
    // Without a figure the partner still moves and keeps his hit points, since the other methods
    // test characteAnimation before they use it.
    if (!characteAnimation) return Log::error("动画获取失败！！");
    dressAsHero(*characteAnimation, heroId);
    pose("stand");
}

// A partner without hit points stays fallen, whatever animation is asked for.
void netHero::pose(const char* animation) {
    const bool fallen = HP <= 0;
    if (fallen) animation = "die";
    const int times = fallen ? 1 : 0;  // 0: endless
    // Asking again for the animation that already plays does nothing, so a stream of walk messages
    // does not restart "run". While there is no figure, posed is left alone, and the first request
    // after dress() still plays.
    if (characteAnimation && std::exchange(posed, animation) != animation) characteAnimation->play(animation, times);
}

void netHero::setHp(float curhp, float curMaxHp) {
    // Read before HP is overwritten, because the pose changes only when he falls or rises: 50 to
    // 30 lets him run on, while 30 to 0 calls pose(), which turns "stand" into "die".
    const bool wasAlive = HP > 0;
    HP = curhp;
    MaxHP = curMaxHp;
    if (HP > 0) endCountdown();        // the partner's own device may have ended it earlier
    freshHPSlider();
    if (wasAlive != (HP > 0)) pose("stand");
}

void netHero::freshHPSlider() {
    // A maximum of 0 would make the division below meaningless. With 30 of 120 the bar glides to
    // 0.25.
    if (!bloodSlider || MaxHP <= 0) return;
    const Ref<Slider> bar = bloodSlider;
    numberTo(bar->object(), "value", [bar] { return bar->value; }, HP / MaxHP, 0.1f, [bar](float now) { bar->set(now); }).realTime();
}

void netHero::hideBloodSlider() {
    if (bloodSlider) bloodSlider->object().activate(false);
}

void netHero::setAway(bool away) {
    constexpr Colour kPresent{1, 1, 1, 1}, kShade{0.5f, 0.55f, 0.6f, 0.5f};
    if (characteAnimation) characteAnimation->paint.tint = away ? kShade : kPresent;
    if (bloodSlider) bloodSlider->object().activate(!away);
    // No walk messages are expected from him now, so he must not go on running on the spot.
    if (away) pose("stand");
}

void netHero::moveTo(float x, float y, float dir) {
    // Coordinates at or below kStopped are no place but the sign that he has stopped, so his
    // position stays as it is.
    if (x <= CoopRoom::kStopped.x && y <= CoopRoom::kStopped.y) return pose("stand");
    const bool moved = (Vec2{x, y} - object().position()).length() > 0.001f;
    object().setPosition({x, y});
    // Only a real change of place starts "run"; the same place sent again leaves the animation
    // alone, and the stop sign brings him back to "stand".
    if (moved) pose("run");
    if (characteAnimation) characteAnimation->flipX = dir >= 0;
}

void netHero::toNetWorkRelive(int rebotime, int maxHP) {
    if (reliveNumberUI) return;
    reliveNumberUI = FactroyManager::CreactUIPrefab("netFuHuo", {}, false);
    // Must be above 0: setHp() ends the countdown only for a living partner, and step() would
    // otherwise call it again on each step.
    relivemaxHP = maxHP;
    reliveStartTime = float(rebotime);
    reliveNumberUI->setLocalScale(1.5f);
    reliveNumberUI->need<FollowBlood>().Target = object();
    MeshText& number = reliveNumberUI->need<MeshText>();
    number.HAlignType = MeshText::Center;
    number.paint.tint = {0, 1, 0, 1};
    number.set(std::to_string(rebotime));
}

void netHero::step() {
    if (!reliveNumberUI) return;
    reliveStartTime -= Time::delta();
    if (reliveStartTime > 0) return reliveNumberUI->need<MeshText>().set(std::to_string(toInt(reliveStartTime)));
    // This also removes the number, through endCountdown(), and makes him stand.
    setHp(float(relivemaxHP), float(relivemaxHP));
}

void netHero::endCountdown() {
    if (reliveNumberUI) std::exchange(reliveNumberUI, nullptr)->destroy();
}

void netHero::hidden() {
    hideBloodSlider();
    // The number is an object that merely follows this one, so it has to be removed explicitly.
    endCountdown();
}

// A member's row in the battle: face, name, damage total, and the marks of the room's owner and of one who is away.
struct netHeroRander : Component {
    Ref<Image> icon, fangzhu, away;
    Ref<Text> nickname, ReduceHP;
    FIELDS(icon, fangzhu, away, nickname, ReduceHP)
    static void messages(auto&& on) { on("init", &netHeroRander::init); }

    void init(CoopRoom::Member member) {
        nickname->set(shownName(member.nickname));
        icon->shows([face = SD::hero_Dic.at(member.hero).icon] { return face; });
        fangzhu->visibleIf([id = member.openid] { return game.team.isMaster(id); });
        away->visibleIf([id = member.openid] {
            // The member is looked up anew each time because he may have left the team; then there
            // is no mark.
            const teamHero* one = game.team.getMember(id);
            return one && one->isDisConnected;
        });
        // Shows "0" when no battle is running and for a member without an entry yet.
        ReduceHP->shows([id = member.openid] { return game.fightCtrl ? game.fightCtrl->topUI->dicNetHeroDamage.get(id, "0") : "0"; });
    }
};

static const Registered<netHero> hero("netHero");
static const Registered<netHeroRander> row("netHeroRander");
