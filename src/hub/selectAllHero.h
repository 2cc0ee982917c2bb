#pragma once
#include "hub/HubCells.h"

// All heroes, with what they can do. Looking at one makes him the current hero, but only `btnSelectHero` has him remembered;
// one that is not the player's own by the time the list closes makes way for the one chosen before.
class selectAllHero : public Component {
public:
    Ref<Object> listHeroContent;
    Ref<Image> curHeroPic;
    Ref<Text> HeroName, HeroDesc, txtSkillDesc, HeroHPAdd, HeroAttackAdd, HeroSpeedAdd, txtSource;
    Ref<Button> btnbuyHero, btnSelectHero, btnCloseAll;
    Ref<Object> root;                                  // hears "selectHero"

    void selectHero(int id);
    void openedBy(const Ref<Object>& opener) { root = opener; }

    static void fields(auto& self, auto&& field) {
        field("listHeroContent", self.listHeroContent);
        field("curHeroPic", self.curHeroPic);
        field("HeroName", self.HeroName);
        field("HeroDesc", self.HeroDesc);
        field("txtSkillDesc", self.txtSkillDesc);
        field("HeroHPAdd", self.HeroHPAdd);
        field("HeroAttackAdd", self.HeroAttackAdd);
        field("HeroSpeedAdd", self.HeroSpeedAdd);
        field("txtSource", self.txtSource);
        field("btnbuyHero", self.btnbuyHero);
        field("btnSelectHero", self.btnSelectHero);
        field("btnCloseAll", self.btnCloseAll);
    }
    static void messages(auto&& on) {
        on("selectHero", &selectAllHero::selectHero);
        on("openedBy", &selectAllHero::openedBy);
    }
    void made() override;
    void shown() override;
    void hidden() override;

private:
    void showMarked();                                 // scrolls to him
    void buy();
    void choose();
};
