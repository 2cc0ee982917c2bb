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
#include "state/GameRuning.h"

int heroOfAvatar(const std::string& avatar) {
    const int id = narrow<int>(text::whole(avatar).value_or(1));
    return SD::hero_Dic.has(id) ? id : 1;
}

void netHero::dress(int heroId) {
    Object* model = FactroyManager::CreactMonsterPrefab("Armature_playerMan");
    if (!model) return Log::error("人物龙骨预制体获取失败！！");
    model->moveTo(&object(), Object::Keep::Local);
    model->setLocalPosition({});
    model->setLocalScale(0.65f);
    figure = model->getBelow<Figure>();
    dressAsHero(*figure, heroId);
    pose("stand");
    bloodSlider = FollowBlood::hangUnder(object(), "green");
    if (bloodSlider) bloodSlider->set(1);
}

void netHero::pose(const char* animation) {
    if (figure && std::exchange(posed, animation) != animation) figure->play(animation, 0);
}

void netHero::moveTo(float x, float y, float dir) {
    if (x <= CoopRoom::kStopped.x && y <= CoopRoom::kStopped.y) return pose("stand");
    object().setPosition({x, y});
    pose("run");
    if (figure) figure->flipX = dir >= 0;
}

void netHero::toNetWorkRelive(int rebotime, int maxHP) {
    if (reliveNumberUI) return;
    reliveNumberUI = FactroyManager::CreactUIPrefab("netFuHuo", {}, false);
    relivemaxHP = maxHP;
    reliveStartTime = float(rebotime);
    pose("stand");
    reliveNumberUI->setLocalScale(1.5f);
    reliveNumberUI->need<FollowBlood>().Target = object();
    MeshText& number = reliveNumberUI->need<MeshText>();
    number.HAlignType = MeshText::Center;
    number.paint.tint = {0, 1, 0, 1};
}

void netHero::step() {
    if (bloodSlider && MaxHP > 0) bloodSlider->set(std::lerp(bloodSlider->value, HP / MaxHP, 0.4f));
    if (!reliveNumberUI) return;
    reliveStartTime -= Time::delta();
    if (reliveStartTime > 0) return reliveNumberUI->need<MeshText>().set(std::to_string(toInt(reliveStartTime)));
    std::exchange(reliveNumberUI, nullptr)->destroy();
    setHp(float(relivemaxHP), float(relivemaxHP));
}

void netHero::hidden() {
    if (bloodSlider) std::exchange(bloodSlider, nullptr)->object().destroy();
    if (reliveNumberUI) std::exchange(reliveNumberUI, nullptr)->destroy();
}

// A member's row in the battle: face, name, damage total, and the master's mark.
struct netHeroRander : Component {
    Ref<Image> icon, fangzhu;
    Ref<Text> nickname, ReduceHP;
    FIELDS(icon, fangzhu, nickname, ReduceHP)
    static void messages(auto&& on) { on("init", &netHeroRander::init); }

    void init(CoopRoom::Member member) {
        nickname->set(shownName(member.nickname));
        icon->shows([face = SD::hero_Dic.at(member.hero).icon] { return face; });
        fangzhu->visibleIf([id = member.openid] { return game.team.masterUid == id; });
        ReduceHP->shows([id = member.openid] { return game.fightCtrl ? game.fightCtrl->topUI->dicNetHeroDamage.get(id, "0") : "0"; });
    }
};

static const Registered<netHero> hero("netHero");
static const Registered<netHeroRander> row("netHeroRander");
