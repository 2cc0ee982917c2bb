/*
 * Lists the pills in the bag and lets the player take them, and shows how long a working pill
 * still lasts. A danYaoRander asks questionBefore, then calls takePill and tells the result by
 * tips, advice and a shake. The bag is sorted when it opens; taking a pill updates its cell but
 * doesn't sort the list again.
 */
#include "growth/alchemy/danYaoPanel.h"
#include "config/Items.h"
#include "core/pure/Texts.h"
#include "core/widgets/Remedies.h"
#include "core/widgets/ScreenKit.h"
#include "engine/object/Tween.h"
#include "growth/alchemy/Pills.h"
#include "state/service/CaiLiaoCtrl.h"

namespace {

// A pill in the bag.
struct danYaoRander : Component {
    Ref<itemRander> ImageIcon;
    Ref<Text> TextDanFangName, TextDanFangNum, TextXiaoGuo;  // name, count, effect
    Ref<Button> ButtonUse;
    FIELDS(ImageIcon, TextDanFangName, TextDanFangNum, TextXiaoGuo, ButtonUse)

    void Init(int pill) {
        const Item& item = itemRow(pill);
        ImageIcon->init(pill, CaiLiaoCtrl::getCaiLiaoNum(pill));
        TextDanFangName->set(item.name);
        TextDanFangNum->shows([pill] { return "x" + std::to_string(CaiLiaoCtrl::getCaiLiaoNum(pill)); });
        TextXiaoGuo->set("效果：" + item.desc);
        ButtonUse->onTap([this, pill] {
            // Asked at the tap, because the answer depends on the level the player has by then.
            const std::string question = questionBefore(pill);
            if (question.empty()) return take(pill);
            // The cell may be gone by the time he confirms, so the callback holds a Ref and checks
            // it instead of keeping a bare this.
            showConfimPanel(question, [self = Ref<danYaoRander>(this), pill] { if (self) self->take(pill); });
        });
        tellCount(pill);
        partOf<RedDot>(object(), "helps").visibleIf([pill] { return bringsCultivation(pill); });
    }

    void take(int pill) {
        const PillTaken taken = takePill(pill);
        // Advice is given only if the pill was refused and useWaitsFor names something to wait
        // for; an ordinary refusal has just its tip.
        if (const std::string wait = useWaitsFor(itemRow(pill)); taken.count == 0 && !wait.empty()) advise(wait + "方可服用；丹药会一直留着");
        if (!taken.tip.empty()) showTips(taken.tip);
        if (taken.count > 0) shakeScale(ImageIcon->object(), 0.3f, 0.2f);
        // The amount for the next tap can change with this one: after 10 of 12 pills, 2 are left
        // and the button offers a single one.
        tellCount(pill);
    }

    void tellCount(int pill) {
        const int count = pillsAtOnce(pill);
        ButtonUse->label = count > 1 ? "服用 ×" + std::to_string(count) : "服用";
    }
};

const Registered<danYaoRander> pillEntry("danYaoRander");
const Registered<danYaoTimeRander> timeEntry("danYaoTimeRander");
const Registered<danYaoPanel> entry("danYaoPanel");

}  // namespace

void danYaoPanel::shown() {
    list->fill<danYaoRander>(pillsInBag(), [](danYaoRander& cell, int pill) { cell.Init(pill); });
}

void danYaoPanel::hidden() {
    // The bag can also be hidden along with the screen around it; then root isn't shown any more
    // and gets no message.
    if (root && root->shown()) root->send("freshInfo");
}

void danYaoTimeRander::Init(int pill) {
    ImageIcon->setPicture(itemRow(pill).icon);
    TextDanFangName->set(itemRow(pill).name);
    // Given as a callback because the time runs on, while picture and name stay as set.
    // secondsLeftOf stops at 0.
    TextDanFangNum->shows([pill] { return Helper::getFromShiAndFenAndMiao(secondsLeftOf(pill)); });
}
