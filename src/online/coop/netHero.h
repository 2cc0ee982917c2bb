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
    void setAway(bool away);                           // while he is away: a shade without a bar of hit points
    void toNetWorkRelive(int rebotime, int maxHP);     // counts the seconds until he rises; nothing if it does so already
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
    float reliveStartTime = 0;         // s left until he rises
};

inline std::string shownName(std::string nickname) {   // a nickname may carry markup
    std::erase_if(nickname, [](char letter) { return letter == '<' || letter == '>'; });
    return nickname.empty() ? "无名道友" : text::cut(nickname, 0, 12);
}
int heroOfAvatar(const std::string& avatar);           // a hero that the tables lack is shown as the first one
