/*
 * Connects the hero with the components around him and keeps his bars up to date. made looks up
 * the neighbours on the same object once, and the other methods use those references, checking the
 * ones that may be absent. Outside code reaches the hero through the functions put into
 * playerFacts, which look him up anew at each question. The bars slide through slideTo, while
 * freshHPSlider also passes hit points and shields on to the top bar and, in co-op, to the room.
 */
#include "battle/flow/FightCtrl.h"
#include "battle/hero/CharacterArmatureAnimtion.h"
#include "battle/hero/CoopRoom.h"
#include "battle/hero/HeroSteps.h"
#include "battle/hero/MingZuo.h"
#include "battle/hero/newFabaoSkill.h"
#include "battle/hud/FightTopUI.h"
#include "battle/skills/simpleSkillSystem.h"
#include "config/PlayerFacts.h"
#include "config/Skills.h"
#include "core/Targets.h"
#include "core/pure/Global.h"
#include "engine/contact/Collider.h"
#include "engine/object/Tween.h"

static const Registered<charStatus> entry("charStatus");

// What the tables ask of the battle.
[[maybe_unused]] static const bool answered = [] {
    // Looked up at each call, since battles begin and end while these functions stay. Without a
    // hero the answers are neutral: no bonus, no buffs and an attack of 1.
    const auto hero = [] { return game.fightCtrl ? game.fightCtrl->chinfo.get() : nullptr; };
    playerFacts.inBattle = [] { return bool(game.fightCtrl); };
    playerFacts.skillBonus = [hero](int skill) { return hero() ? float(hero()->getSkillHateAtton(skill)) : 0; };
    playerFacts.attack = [hero] { return hero() ? hero()->getAttackAttonNew() : 1; };
    playerFacts.buffs = [hero](int buff) { return hero() ? hero()->buffs(buff) : 0; };
    return true;
}();

void charStatus::made() {
    characteAnimation = object().get<CharacterArmatureAnimtion>();
    if (characteAnimation) {
        characteAnimation->charInfo = this;
        characteAnimation->isPlayer = true;
    }
    sksys = object().get<simpleSkillSystem>();
    fabaoExSys = object().get<newFabaoSkill>();
    buffManager = object().getOrAdd<BuffManager>();
    buffManager->charStatus = this;
}

// RDInt can return its upper bound, too, hence the count less one.
Object* charStatus::getRandRoundPos() const { return listRoundPos[Global::RDInt(0, listRoundPos.count() - 1)].get(); }

// The flag alone isn't enough: the stance has its own animations for hero 11 only.
static bool isInFirstStance(const charStatus& hero) {
    return hero.hero11StatusIsA && game.curHero && game.curHero->id == 11;
}
const char* charStatus::getStandName() const { return isInFirstStance(*this) ? "standQ" : "stand"; }
const char* charStatus::getRunName() const { return isInFirstStance(*this) ? "runQ" : "run"; }

void charStatus::closeDamgeBox() {
    if (Collider* box = object().get<Collider>()) box->enable(false);
}
void charStatus::showDamgeBox() {
    if (Collider* box = object().get<Collider>()) box->enable(true);
}

bool charStatus::isTouchable() const {
    const Collider* box = object().get<Collider>();
    // Without a collider the hero counts as touchable.
    return !box || box->enabled();
}

void charStatus::addHateNumber() {
    constexpr int kHitsForRage = 2000;
    ++hateNum;
    ++hateNum142;
    // Hits go on counting while the rage lasts, and the surplus is kept: if 2300 have gathered
    // when it ends, the next hit brings a new rage and leaves 301.
    if (hateNum142 >= kHitsForRage && gift(Gift::Rage) && buffs(BUFF::PILIZHINU) < 1) {
        addStacks(*buffManager, BUFF::PILIZHINU);
        hateNum142 -= kHitsForRage;
    }
    if (hateNum % 5 == 0 && zhuangbeiBuff.has(AttrType::E_PenyanHit_AddBuff_Zhuoshao))
        for (const Ref<Object>& target : Helper::findTargetCircle(object(), 3))
            if (BuffManager* buffs = target->get<BuffManager>()) addStacks(*buffs, BUFF::ZHUOSHAO);
}

// ---- Talisman energy ---------------------------------------------------------------------------------------------

void charStatus::setMaxFuNeng(int max) {
    maxFuNeng = std::max(maxFuNeng, max);
    freshFuNengSlider();
}

void charStatus::addFuNeng(int num) {
    if (gift(Gift::TalismanEnergy)) num *= 2;
    curFuNeng = std::min(maxFuNeng, curFuNeng + num);
    freshFuNengSlider();
}

// ---- Bars --------------------------------------------------------------------------------------------------------

static void slideTo(const Ref<Slider>& bar, float value) {
    constexpr float kSeconds = 0.1f;
    if (!bar) return;
    // Holds its own reference to the bar, because the slide goes on after this function has
    // returned.
    const auto set = [bar](float now) { bar->set(now); };
    numberTo(bar->object(), "value", [bar] { return bar->value; }, value, kSeconds, set).realTime();
}

void charStatus::hideBloodSlider() {
    if (bloodSlider) bloodSlider->object().activate(false);
}

void charStatus::setFuNengSliderShowOrHide() {
    const int talismans = sksys ? sksys->fufaSkillDic.count() : 0;
    if (fuNengSlider1) fuNengSlider1->object().activate(talismans >= 1);
    if (fuNengSlider2) fuNengSlider2->object().activate(talismans >= 2);
}

// Full when the talisman can be cast. The first, third and so on share a bar.
void charStatus::freshFuNengSlider() {
    if (!sksys) return;
    int place = 0;
    // A cost of 0 is taken as 1, so that nothing is divided by zero.
    for (const auto& [id, talisman] : sksys->fufaSkillDic)
        slideTo(place++ % 2 == 0 ? fuNengSlider1 : fuNengSlider2, float(talisman->curFuNeng) / float(std::max(talisman->costFuNeng, 1)));
}

void charStatus::freshHPSlider() {
    const int most = getMaxHp();
    slideTo(bloodSlider, HP / float(most));
    if (!game.fightCtrl || !game.fightCtrl->topUI) return;
    game.fightCtrl->topUI->freshShield(GetPlayerShield(), float(most));
    game.fightCtrl->topUI->freshHeroHp(HP, float(most));
    if (!CoopRoom::current || !game.fightCtrl->isNetWorkCopyMap()) return;
    // While his fall is still undecided the others are told of at least 1 hit point, so 0 or less
    // reaches them only once isDefeated is set.
    CoopRoom::current->sendHeroHP_netSync(isDefeated ? HP : std::max(HP, 1.0f), float(most));  // before a defeat something may save him
}
