#pragma once
#include "core/SceneTools.h"
#include "engine/data/FieldList.h"
#include "engine/draw/Figure.h"
#include "engine/object/Task.h"

class charStatus;

enum class AnimiType : int {  // kinds of animation
    run, backRun, attack, RunAttack, BackAttack, stand, dead,
    WUJI_ContinuousAttack,    // one attack after the other
    EventAttack               // then back to the stance
};
enum class MoveDirType : int { Left, Right };  // unused

// Every animated character of a battle has one: hero, monster, NPC. It plays its figure, or the flip-book of those that have
// none, by names that may be missing: what a figure lacks is left out, and by some calls logged.
// Play counts are the figure's: -1 as often as the animation itself says.
class CharacterArmatureAnimtion : public Component {
public:
    Ref<Figure> armatureComponent;
    Ref<FrameAnimator> frameAnim;          // of characters without a figure
    Ref<charStatus> charInfo;              // of the hero, who sets this and isPlayer
    bool isPlayer = false;                 // the battle's hero
    bool isRight = true;                   // faces right
    bool isMovtoRight = false;             // the hero moves to the right, wherever it looks
    std::string lastAnimtionName = "null"; // last started or stopped here; a dead unit's next use begins with "stand"
    std::string attackAnimName = "attack", back_attack = "back_attack", run_attack = "run_attack";  // of the last attack
    std::string twoAttackAnmiNameSuffix;   // of the second kind of attack; none: there is one
    Event<> isRightActionEvent, isLeftActionEvent;  // it turned
    float currentAlpha = 255;              // unused but for setAlpha and getAlpha
    float amount = 0;                      // 0 whole .. 1 dissolved
    List<Ref<Drawable>> MeshRenders_OutLineShader;  // what shows its outline; found when that is first needed

    // ---- Playing. PlayeAnimtion2 does nothing for a dead or locked character; an animation that plays already goes on.
    void PlayeAnimtion2(std::string_view animtionName, int times);
    void PlayeAnimtion3(std::string_view animtionName, int times);  // also when it is dead or locked; not twice in a row
    void PlayeAnimtion(std::string_view animtionName, int times);   // never over an attack; then back to the stance
    void PlayeAnimtion2SetAnimTimeScal(std::string_view animName, float timeScale);  // until another one is asked for
    void PlayeAnim(AnimiType kind, int times);  // the last three kinds once in any case; backRun, RunAttack and BackAttack do nothing
    void StopAnim(std::string_view animtionName);
    void Stop();                           // all
    void Play();                           // goes on

    void StandAnimation();
    void RunAnimation();
    void yujianAnimation();                // flying on a sword
    void BackRunAnimation();
    void DieAnimation();

    void RandomAttack();                   // draws the kind of the next attack
    void ContinuousAttack();
    void BoneMaskRun_attack();             // attacks with its arms while its legs run on
    void RunAttactAnimation(bool isSkillWUJILookat);  // the same; true: going backwards, if it looks away from where it moves

    bool IsPlaying(std::string_view name) const;
    bool IsRunPlaying() const { return IsPlaying("run"); }
    bool ISRunAttaackPlaying() const { return IsPlaying(run_attack) || IsPlaying(back_attack); }
    bool has(std::string_view name) const { return armatureComponent && armatureComponent->has(name); }

    // ---- Back to the stance after each pass of an animation. Skills take this off while they play their own.
    void AddDBEventListener();
    void RemoveDBEventListener();
    void AddDBEventListener_Bianshen();    // of a transformed boss
    void RemoveDBEventListener_Bianshen();
    // Takes the place of that return, and is called when an animation has ended.
    void addEventListener(Component& owner, std::string_view name, std::function<void(std::string)> listener);
    void StandAnim();
    void StandAnim_Bianshen();

    // ---- Facing. The first two are for moving: a locked character doesn't turn.
    void LoaclAtRight();
    void LoaclAtLeft();
    void LookatRight();
    void LookatLeft();
    void SkillLookatRight() { if (!isRight) LookatRight(); }
    void SkillLookatLeft() { if (isRight) LookatLeft(); }
    void SetMoveDir(bool right) { isMovtoRight = right; }
    bool isDirToRight() const { return armatureComponent && !armatureComponent->flipX; }

    // ---- Looks
    void Flash();                          // it was hit
    void setBinDoing();                    // the tint of ice
    void justResetColor();
    void setAlpha(float a);                // draws a grey outline, whatever the value
    float getAlpha() const { return currentAlpha; }
    void hideAnimtion(bool bshow);         // false hides it, true shows it again
    void changeSlot(std::string_view skin);  // "slot:drawing,slot:drawing"
    void setScaleZ(float) {}               // unused

    // ---- Its death: it dissolves, each kind at its own speed
    void startXiaoRong();                  // unused
    void startXiaoRong2();                 // bosses and NPCs
    void startXiaoRongXiaoGuai();          // unused
    void resetXiaoRong();                  // whole again, for its next use

    void setLockAnimtion(float seconds);   // locks it for so long
    void setUnLockAnimtion() { blockAnimtionName = false; }

    FIELDS(twoAttackAnmiNameSuffix)
    void made() override;
    void shown() override;
    void started() override;
    void frame() override;
    void hidden() override;

private:
    struct Stance;
    const Stance* heroStance() const;
    void playStance(std::initializer_list<std::string_view> names);  // the first that it has
    Task playToTheEnd(std::string name, int times);
    void AttackAnimation();
    void attackOverRun();
    void flip(bool left);
    void findRenderers();
    template <class Change> void eachRenderer(Change&& change);
    void outline(Colour colour, float seconds);
    Task dissolve(float period, float step);  // `step` more of `amount` every `period` seconds
    Task dieInSmoke(bool boss);

    std::string heroStatus;                // "stand" or "run", whichever was asked for last
    std::string lastSetAnimTimeScalName;   // the animation that has a speed of its own
    bool blockAnimtionName = false;        // locked
    bool bflash = false;                   // a hit shows, or the ice that began meanwhile: no other hit does until that has gone
    double lastFlashTick = -1, lastSetBingDongTick = -1;  // engine time
    double colourEnds = 0;                 // engine time at which the outline goes; 0: there is none
};
