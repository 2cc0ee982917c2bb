/*
 * Shows the pets that the player owns as a list, and one of them on a page where its level is
 * raised for copper. When the panel opens it first settles the selected pet in curSelectId, then
 * chooses a tab, because the tab's handler draws the list from that field. A tap on a pet or on
 * its buttons changes the selection or the deployed pet and draws the list anew from game.petData.
 * The list and the page of one pet exclude each other: showList and freshUpgradeInfo each turn one
 * off and the other on.
 */
#include "core/widgets/ScreenKit.h"
#include "engine/object/Time.h"
#include "engine/object/Tween.h"
#include "growth/stars/Pets.h"
#include "state/GameRuning.h"

using std::to_string;

namespace {

// Whether the pet is deployed.
bool getIsFight(int id) { return game.petData.index == id; }

// A pet in the list; the selected one shows its buttons.
struct petRander : Button {
    Ref<Image> imgSelect, imgIcon, imgFight;
    Ref<Text> txtName, txtLV;
    Ref<Button> btnInfo, btnFight;
    FIELDS_AFTER(Button, imgSelect, imgIcon, imgFight, txtName, txtLV, btnInfo, btnFight)

    void Init(int id, bool selected) {
        imgIcon->setPicture(getPetIcon(id));
        txtName->set(getPetName(id));
        txtLV->set(to_string(levelOfPet(id)) + "级");
        imgFight->object().activate(getIsFight(id));
        btnFight->label = getIsFight(id) ? "撤下" : "上阵";
        for (Object* part : {&imgSelect->object(), &btnInfo->object(), &btnFight->object()}) part->activate(selected);
        // Follows from no pet being deployed at all, not from this id, so whichever pet is
        // selected carries it.
        nodeBelow(btnFight->object(), "idle").activate(hasIdlePet());
        // canRaisePet asks about the deployed pet, not about id; the test before it keeps the mark
        // off all others.
        nodeBelow(btnInfo->object(), "helps").activate(getIsFight(id) && canRaisePet());
    }
};

// The pets, and on a second tab the weapon spirits.
struct PetPanel : Component {
    Ref<TabBar> tabs;
    Ref<Object> notGotTuzi;                            // shown while the player owns no pet
    Ref<Object> selectPanel, upgradePanel;             // the list; one pet and what its next level brings
    Ref<ListView> listContent;
    Ref<Image> imgPic;
    Ref<Text> txtOnShow, txtName, txtLv, txtHp, txtAttack, txtLvAdd, txtHpAdd, txtMainInfo, txtNeedMoney, txtEffect, txtTop;
    Ref<Button> btnUpgrade, btnBack, btnClose;
    FIELDS(tabs, notGotTuzi, selectPanel, upgradePanel, listContent, imgPic, txtOnShow, txtName, txtLv, txtHp, txtAttack, txtLvAdd,
           txtHpAdd, txtMainInfo, txtNeedMoney, txtEffect, txtTop, btnUpgrade, btnBack, btnClose)
    static void messages(auto&& on) { on("showOnlyQiLingUI", &PetPanel::showOnlyQiLingUI); }

    int curSelectId = 0;                               // a pet's id; 0: none

    void made() override {
        tabs->onChosen([this](int tab) { object().need<Window>().title = tab == 0 ? "灵兽" : "器灵", showList(); });
        // Given as a function, since neither upgrade nor freshUpgradeInfo sets this text after the
        // money has changed.
        txtNeedMoney->shows([] { return shortNumber(game.money) + "/" + to_string(kPetLevelPrice); });
        btnUpgrade->onTap([this] { upgrade(); });
        btnBack->onTap([this] { showList(); });
        // From the page of one pet this leads back to the list; only from the list does it close
        // the panel.
        btnClose->onTap([this] { upgradePanel->shown() ? showList() : object().activate(false); });
    }

    void shown() override {
        constexpr int kSpiritRealm = 51;               // the player's level that opens the tab of weapon spirits
        const List<int> pets = ownedPets();
        // hasIdlePet is true only if ownedPets isn't empty, so pets[0] exists here.
        const int idle = hasIdlePet() ? pets[0] : 0;
        // With a pet deployed that is at its top level or too dear to raise, both choices fail and
        // 0 is left: nothing is selected.
        curSelectId = canRaisePet() ? game.petData.index : idle;               // one tap then deploys it, or leads to its next level
        tabs->object().activate(game.lv >= kSpiritRealm);
        tabs->choose(0);
    }

    void frame() override { imgPic->object().setLocalAngle(1.5f * float(std::sin(Time::real() * 2))); }

    // Has to come after shown, which chooses tab 0 and can bring the tabs back.
    void showOnlyQiLingUI() {                          // the weapon spirits, without the tabs
        tabs->choose(1);
        tabs->object().activate(false);
    }

    void showList() {
        const List<int> pets = ownedPets();
        upgradePanel->activate(false);
        notGotTuzi->activate(pets.empty());
        selectPanel->activate(!pets.empty());
        txtEffect->set(curSelectId ? "上阵效果（按境界数值计）：气血与攻击力 " + bonusOfPet(curSelectId) + "，" + getPetMainAttr(curSelectId) : "点选灵兽，可令其上阵或加以培养");
        listContent->fill<petRander>(pets, [this](petRander& cell, int id) {
            cell.Init(id, id == curSelectId);
            cell.onTap([this, id] { curSelectId = id, showList(); });
            // Deploying doesn't touch curSelectId, so the pet stays selected and its button
            // changes between the two labels.
            cell.btnFight->onTap([this, id] { deployOrWithdrawPet(id), showList(); });
            cell.btnInfo->onTap([this, id] { freshUpgradeInfo(id); });
        });
        // Falls back from the selected pet to the deployed one, then to the first owned. It stays
        // 0 only if the player owns none.
        int onShow = curSelectId ? curSelectId : game.petData.index;
        if (!onShow && !pets.empty()) onShow = pets[0];
        listContent->scrollTo(pets.indexOf(onShow));
        putOnShow(onShow);
    }

    // Without a pet the rabbit's shadow stands there.
    void putOnShow(int id) {
        // Id 0 becomes 1, the rabbit. Its level is 0 then, for which ageOf still gives 1, the
        // number of the first picture.
        imgPic->setPicture(getPetPicture(std::max(id, 1)));
        imgPic->tint = id ? kWhite : Colour{0.05f, 0.12f, 0.14f, 0.85f};
        txtOnShow->set(id ? getPetName(id) + (getIsFight(id) ? " · 已上阵" : "") : "尚无灵兽");
    }

    void freshUpgradeInfo(int id) {
        const bool grows = levelOfPet(id) < kTopPetLevel;
        selectPanel->activate(false);
        upgradePanel->activate(true);
        // Needed after an upgrade too, as the picture can change with the level: for the rabbit
        // ageOf gives 1 at level 9 and 2 at level 10.
        putOnShow(id);
        txtName->set(getPetName(id));
        txtLv->set(to_string(levelOfPet(id)) + "级");
        txtHp->set("气血 " + bonusOfPet(id));
        txtAttack->set("攻击力 " + bonusOfPet(id));
        txtHpAdd->set("各 +" + to_string(kPetBonus) + "%");
        txtMainInfo->set(getPetMainAttr(id));
        // At the top level there is no next one, so its gains, the button and the whole node
        // around the price go, and txtTop takes their place.
        for (Object* part : {&txtLvAdd->object(), &txtHpAdd->object(), &btnUpgrade->object(), txtNeedMoney->object().parent()}) part->activate(grows);
        txtTop->object().activate(!grows);
    }

    // Raises curSelectId, which is the pet on the page, because only the selected cell shows the
    // button that leads here.
    void upgrade() {
        if (const std::string refusal = raisePet(curSelectId); !refusal.empty()) return showTips(refusal);
        freshUpgradeInfo(curSelectId);
        shakeScale(imgPic->object(), 0.3f, 0.1f);
    }
};

const Registered<petRander> petEntry("petRander");
const Registered<PetPanel> entry("PetPanel");

}  // namespace
