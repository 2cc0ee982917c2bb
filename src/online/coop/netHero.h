#pragma once
#include "engine/base/Text.h"
#include "engine/draw/Figure.h"
#include "engine/ui/Controls.h"

// The partner on this device: a puppet that goes where his messages say, and shows his hit points and his way back.
class netHero : public Component {
public:
    float MaxHP = 100, HP = 100;

    static std::string getHeroSkinName(int heroId);    // the template of his figure
    void dress(int heroId);                            // makes figure and bar of hit points
    void setHp(float curhp, float curMaxHp);           // 0: he falls; more: he stands up
    void freshHPSlider();
    void hideBloodSlider();
    void moveTo(float x, float y, float dir);          // as CoopRoom::sendWalk_netSync was told it. dir: below 0 he faces right
    void setAway(bool away);                           // while he is away: a shade without a bar of hit points
    void toNetWorkRelive(int rebotime, int maxHP);     // he rises in so many seconds, with so many hit points; a running countdown stays
    bool isReviving() const { return bool(reliveNumberUI); }

    void step() override;
    void hidden() override;

private:
    void pose(const char* animation);
    void endCountdown();

    Ref<Figure> characteAnimation;
    std::string posed;                 // the animation that plays
    Ref<Slider> bloodSlider;
    Ref<Object> reliveNumberUI;        // the countdown over his head; none while he lives
    int relivemaxHP = 0;               // hit points with which he rises
    float reliveStartTime = 0;         // s left until he rises
};

inline std::string shownName(std::string nickname) {   // without markup, 12 letters at most
    std::erase_if(nickname, [](char letter) { return letter == '<' || letter == '>'; });
    return nickname.empty() ? "无名道友" : text::cut(nickname, 0, 12);
}
int heroOfAvatar(const std::string& avatar);           // the hero's id that PlayerInfo::avatar holds; 1 if the tables lack it
