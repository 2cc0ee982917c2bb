#include "battle/flow/FollowBlood.h"
#include "battle/hero/ModeBonuses.h"
#include "battle/monsters/Hit.h"
#include "core/FactroyManager.h"
#include "core/widgets/Cells.h"
#include "core/widgets/MeshText.h"
#include "engine/base/Text.h"
#include "engine/object/Time.h"

// Numbers, sparks and bars over monsters. Of single hits only what lies idle in the pool is shown: more than that nobody can read.

namespace {

constexpr Colour kGold = Colour::hex(0xFBE6AE), kDeepGold = Colour::hex(0xE0A23A);
constexpr float kNormalSize = 1.05f, kCriticalSize = 1.25f;  // at a monster's own scales 25 and 36 px on the screen
constexpr float kRise = 0.128f;            // how far a number rises: share of half the height that the camera shows (46 px)

Vec2 headOf(const monsterStatus& monster) { return (monster.topPos ? *monster.topPos : monster.object()).position(); }
bool canTake(std::string_view name) { return GameObjectPool::instance && GameObjectPool::instance->haveUsable(name); }

void write(MeshText& text, double value) { text.set(text::format(value, "0")); }

// Of a number, in units.
float halfWidth(double value, bool critical = false) {
    const float digits = 1 + std::floor(std::log10(float(std::max(value, 1.0))));
    return digits * (critical ? 0.217f : 0.11f);
}

// How far from the hero's middle a number keeps.
float asideOf(double value, bool critical = false) {
    constexpr float kHero = 0.8f;      // half of his width
    return kHero + halfWidth(value, critical);
}

// Numbers pass the hero on both sides: in a crowd they would hide him.
Vec2 besideHero(Vec2 at, float aside) {
    constexpr float kBelow = -2.4f, kAbove = 2.7f;     // of the hero, from his feet; what starts below rises over him
    if (!game.fightCtrl || !game.fightCtrl->player) return at;
    const Vec2 away = at - game.fightCtrl->player->position();
    if (std::abs(away.x) < aside && away.y > kBelow && away.y < kAbove) at.x += (away.x < 0 ? -aside : aside) - away.x;
    return at;
}

// Height of a number, in units.
constexpr float lineOf(bool critical) { return critical ? 0.92f : 0.32f; }

// Where a number still stands another would only make both unreadable. But a critical one covers plain ones.
// False: there is no room for it.
bool takePlace(Vec2 at, float half, bool critical) {
    struct Place { Vec2 at; float half; bool critical; double time; };
    constexpr double kReadable = 0.6;                      // s
    static std::array<Place, 64> lately{};
    static size_t next = 0;
    const double now = Time::now();
    for (const Place& one : lately)
        if (one.critical >= critical && now >= one.time && now - one.time < kReadable && std::abs(at.x - one.at.x) < half + one.half &&
            std::abs(at.y - one.at.y) < (lineOf(critical) + lineOf(one.critical)) / 2) return false;
    lately[next++ % lately.size()] = {at, half, critical, now};
    return true;
}

// A number rises while it can be read, then it fades: both in seconds. A hero who walks into it pushes it aside, to `aside` units
// from his middle. size: half the height that the camera shows.
void rise(MeshText& text, float aside, float size, float readable, float fading) {
    constexpr float kRises = 0.6f;     // s
    Object& number = text.object();
    const float life = readable + fading, from = number.position().y;
    numberTo(number, "rise", [] { return 0.0f; }, life, life, [&number, &text, aside, size, from, life, fading](float now) {
        const float left = 1 - std::min(now / kRises, 1.0f), seen = std::min((life - now) / fading, 1.0f);
        number.setPosition(besideHero({number.position().x, from + kRise * size * (1 - left * left * left)}, aside));
        text.paint.tint.a = seen * seen;
    }).ease(Ease::Linear);
    FactroyManager::Despawn(number, life);
}

Vec2 beside(const monsterStatus& monster) { return headOf(monster) - Vec2{Global::RDFloat(-1, 1), Global::RDFloat(-1, 1)}; }

}  // namespace

void dressNumber(MeshText& text, double value, bool critical) {
    text.HAlignType = MeshText::Center;
    text.color1 = critical ? kGold : kWhite;
    text.color2 = critical ? kDeepGold : kWhite;
    text.paint.tint = kWhite;
    write(text, value);
}

void popNumber(Vec2 at, double damage, bool critical, float scale, float seconds) {
    const float aside = asideOf(damage, critical), half = halfWidth(damage, critical);
    at = besideHero(at, aside);
    if (!takePlace(at, half, critical)) {
        at = besideHero(at - Vec2{0, lineOf(critical)}, aside);    // just below
        if (!takePlace(at, half, critical)) return;
    }
    Object* number = FactroyManager::CreactUIPrefab("FightNum", at);
    if (!number) return;
    const float size = game.fightCtrl->getCVOrthographicSize();
    scale *= size / 10 * (critical ? kCriticalSize : kNormalSize);
    MeshText& text = number->need<MeshText>();
    dressNumber(text, damage, critical);
    number->setLocalScale(scale);
    if (!critical) return rise(text, aside, size, seconds * 0.4f, seconds * 0.5f);
    number->setLocalScale(scale * 1.6f);   // a critical one jumps out and shrinks
    scaleTo(*number, {scale, scale}, 0.12f);
    rise(text, aside, size, seconds + 0.3f, seconds * 0.5f);
}

bool popBuffNumber(Vec2 at, int buff, double damage, float scale, float seconds) {
    const float aside = asideOf(damage);
    Object* number = FactroyManager::CreactUIPrefab("FightNumBuff", besideHero(at, aside));
    if (!number) return false;
    MeshText& text = number->need<MeshText>();
    dressNumber(text, damage, false);
    text.HAlignType = MeshText::Left;      // beside its sign
    const float size = game.fightCtrl->getCVOrthographicSize(), readable = seconds * 0.8f, fading = seconds * 0.5f;
    number->setLocalScale(size / 10 * scale * kNormalSize * 0.8f);
    rise(text, aside, size, readable, fading);
    buffIcon* icon = number->get<buffIcon>();
    if (!icon) return true;
    icon->init(buff);
    icon->buffSpriteRender->paint.tint = kWhite;
    fadeTo(icon->buffSpriteRender->object(), 0, fading).delay(readable);
    return true;
}

namespace {

// One label for all hits of a skill that strikes without end.
void countUp(monsterStatus& monster, double damage) {
    monster.last40207HateTick = Time::now();
    if (!monster.HDUText40207) {
        Object* label = FactroyManager::CreactUIPrefab("FightNum", headOf(monster));
        if (!label) return;
        monster.HDUText40207 = label;
        monster.text40207 = label->get<MeshText>();
        monster.lastDamage = damage;
        label->setLocalScale(0.6f);
        return dressNumber(*monster.text40207, damage, true);
    }
    monster._tweener.stop();
    monster.countsFrom = monster.lastDamage;
    monster.lastDamage += damage;
    monster._tweener = numberTo(*monster.HDUText40207, "total", [] { return 0.0f; }, 1, 0.2f, [&monster](float k) {
        write(*monster.text40207, monster.countsFrom + (monster.lastDamage - monster.countsFrom) * double(k));
    });
    Object& label = *monster.HDUText40207;
    if (label.localScale().x <= 1.2f) label.setLocalScale(label.localScale() * 1.01f);
}

void spark(const monsterStatus& monster) {
    FactroyManager::Despawn(FactroyManager::CreactSkillBullet("tx_fight_hit", monster.HitFxPos->position(), 0, true), 0.2f);
}

}  // namespace

float monsterStatus::getPiaoXueCD() const { return isBoss() || isJingYing() ? 0 : 0.2f; }

void monsterStatus::PiaoXue(const skillConfig* skconfig, double damageVal, bool isDoubleDamage) {
    if (damageVal == 0 || !canShowHP()) return;
    const double now = Time::now(), pause = double(getPiaoXueCD());
    if (skconfig && (skconfig->id == 4010140 || skconfig->id == 40207)) {
        countUp(*this, damageVal);
    } else if (now - lastShowHpTick >= pause && canTake("FightNum")) {
        lastShowHpTick = now;
        popNumber(beside(*this), damageVal, isDoubleDamage, isDoubleDamage ? critScale : normalScale, isDoubleDamage ? critDuration : normalDuration);
    }
    if (HitFxPos && now - lastShowHitTick >= pause && canTake("tx_fight_hit")) {
        lastShowHitTick = now;
        spark(*this);
    }
}

void showBuffDamage(monsterStatus& monster, int buff, double damage) {
    if (!monster.canShowHP()) return;
    buffShow& record = monster.buffHateTongJi[buff];
    const auto now = float(Time::now());
    if (now - record.lastShowTick >= 1 && popBuffNumber(beside(monster), buff, damage, monster.normalScale, monster.normalDuration))
        record.lastShowTick = now;
    if (monster.HitFxPos && canTake("tx_fight_hit")) spark(monster);
}

// ---- Bars, and effects at the monster ------------------------------------------------------------------------------------

void showBar(monsterStatus& monster, double left) {
    FightCtrl& fight = *game.fightCtrl;
    if (monster.isBoss() && !game.isInfiModel && !fight.isZLDG() && !TowerBonus::current) return;  // the screen shows it
    if (!monster.bloodSlider) monster.bloodSlider = FollowBlood::hangUnder(monster.object(), "red");
    if (monster.bloodSlider) monster.bloodSlider->set(float(left));
}

void setOff(const Foe& foe, std::string_view effect) {
    Object* made = FactroyManager::CreactSkillBullet(effect, foe.object.position(), 0, true);
    if (StandingEffect* standing = made ? made->get<StandingEffect>() : nullptr) standing->StartSkillEffect();
}
