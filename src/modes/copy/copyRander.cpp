#include "config/Heroes.h"
#include "core/AudioManager.h"
#include "core/widgets/ScreenKit.h"
#include "hub/HubFeatures.h"
#include "modes/dungeon/Dungeon.h"
#include "modes/herbs/HerbAreas.h"
#include "modes/tower/TowerRules.h"
#include "state/GameRuning.h"

static bool isEssenceFull() {
    constexpr int kFull = 100;         // the server lets no more come back (kMostCopyPoints); the screens name it as "/100"
    return dungeon::essenceLeft() >= kFull;
}
static const HomeMarks marks{{"btnNewCopy", isEssenceFull}};

// A dungeon on the list of the home screen.
class copyRander : public Component {
public:
    enum Dungeon { kTower = 1, kHerbs, kTreasure };
    int ID = 0;                        // a Dungeon; the template sets it
    Ref<Button> btnEnter;
    Ref<Object> lock;
    Ref<Text> txtLock;
    FIELDS(ID, btnEnter, lock, txtLock)

    void made() override {
        btnEnter->onTap([this] { OnPointerDown(); });
        txtLock->shows([this] { return refusal(); });
        partOf<RedDot>(object(), "mark").visibleIf([this] { return refusal().empty() && waits(); });
        if (ID == kHerbs) tellHerbs(partOf<Text>(object(), "txtGains"));
    }
    void shown() override { lock->activate(!refusal().empty()); }

    void OnPointerDown() {
        if (const std::string why = refusal(); !why.empty()) return showTips(why);
        AudioManager::PlayUISound("common_clickA");
        openScreen(ID == kHerbs ? "UI_CollectCopy" : ID == kTower ? "equipCopyMap" : "bmCopyMap");
    }

private:
    static void tellHerbs(Text& gains) {
        gains.shows([usual = gains.text] {
            const std::string none = dungeon::whyNoHerbs();
            return none.empty() ? usual : none;
        });
    }
    bool waits() const {
        const bool takesEssence = ID == kTower || ID == kTreasure;
        return (takesEssence && isEssenceFull()) || (ID == kTower && tower::giftWaits());
    }
    std::string refusal() const {
        constexpr int kTowerRealm = 31, kHerbStage = 15;  // realm level; the next stage to win on the main road
        switch (ID) {
            case kTower: return game.lv < kTowerRealm ? SD::break_Dic.at(kTowerRealm).name + " 可进入" : "";
            case kHerbs: return game.curStageID < kHerbStage ? "通关第14关可进入" : "";
            case kTreasure: return "";
            default: return "暂未开放";
        }
    }
};
static const Registered<copyRander> entry("copyRander");

// On that list: the essence that is left for the dungeons' layers.
struct EssenceLeft : Text {
    void made() override {
        shows([] { return std::to_string(dungeon::essenceLeft()) + "/100"; });
    }
};
static const Registered<EssenceLeft> essenceEntry("EssenceLeft");
