#pragma once
#include "engine/base/Text.h"
#include "engine/draw/Figure.h"
#include "engine/ui/Controls.h"

// The partner on this device: a puppet that goes where his messages say, and shows his hit points and his way back.
class netHero : public Component {
public:
    float MaxHP = 100, HP = 100;

    static std::string getHeroSkinName(int heroId);    // the template of his figure
    void dress(int heroId);
    void setHp(float curhp, float curMaxHp);
    void freshHPSlider();
    void hideBloodSlider();
    void moveTo(float x, float y, float dir);
    void setAway(bool away);                           // a shade, without hit points, until he is back
    void toNetWorkRelive(int rebotime, int maxHP);     // unless a countdown runs
    bool isReviving() const { return bool(reliveNumberUI); }

    void step() override;
    void hidden() override;

private:
    void pose(const char* animation);
    void endCountdown();

    Ref<Figure> characteAnimation;
    std::string posed;
    Ref<Slider> bloodSlider;
    Ref<Object> reliveNumberUI;
    int relivemaxHP = 0;
    float reliveStartTime = 0;         // s left
};

inline std::string shownName(std::string nickname) {   // without the markup that it may carry
    std::erase_if(nickname, [](char letter) { return letter == '<' || letter == '>'; });
    return nickname.empty() ? "无名道友" : text::cut(nickname, 0, 12);
}
int heroOfAvatar(const std::string& avatar);           // one that the tables lack is shown as the first hero
