#pragma once
#include "engine/data/FieldList.h"
#include "hub/HubCells.h"

// All heroes, with what they can do. Looking at one makes him the current hero for now; `btnSelectHero`, or a battle with him, also
// stores the choice. One that is not the player's own by the time the list closes makes way for the one chosen before.
class selectAllHero : public Component {
public:
    Ref<Object> listHeroContent;
    Ref<Image> curHeroPic;
    Ref<Text> HeroName, HeroDesc, txtSkillDesc, HeroHPAdd, HeroAttackAdd, HeroSpeedAdd, txtSource;
    Ref<Button> btnbuyHero, btnSelectHero, btnCloseAll;
    Ref<Object> root;                                  // hears "showHero" as the list closes

    void selectHero(int id);                           // looks at him
    void openedBy(const Ref<Object>& opener) { root = opener; }

    FIELDS(listHeroContent, curHeroPic, HeroName, HeroDesc, txtSkillDesc, HeroHPAdd, HeroAttackAdd, HeroSpeedAdd, txtSource, btnbuyHero,
           btnSelectHero, btnCloseAll)
    static void messages(auto&& on) {
        on("selectHero", &selectAllHero::selectHero);
        on("openedBy", &selectAllHero::openedBy);
    }
    void made() override;
    void shown() override;
    void hidden() override;

private:
    void buy();
    void choose();                                     // stores the choice and closes
};
