/*
 * Opens the tips, boxes, item panels and dialogues that lie over a scene, and fetches the bundles
 * that the dialogues need. Panels are either found by name on the scene's Canvas and activated, or
 * made from a template under a root. While the player is in the cave, tips, questions and stored
 * items go to the cave's own displays instead. Where a panel cannot be had, the call ends quietly
 * and a callback given to it is not run.
 */
#include "config/C.h"
#include "config/Items.h"
#include "config/Stages.h"
#include "core/AudioManager.h"
#include "core/GameManager.h"
#include "core/SceneHelper.h"
#include "core/pure/Packed.h"
#include "core/widgets/Dialogs.h"
#include "core/widgets/Features.h"
#include "core/widgets/GetItemPanel.h"
#include "core/widgets/ItemTips.h"
#include "core/widgets/Lists.h"
#include "core/widgets/MessageBoxes.h"
#include "core/widgets/Remedies.h"
#include "core/widgets/Talk.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/object/Time.h"
#include "engine/object/Tween.h"
#include "engine/ui/Area.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/Typing.h"
#include "state/GameRuning.h"

namespace {

// A panel of the open scene's canvas, hidden or not.
Object* panelOf(std::string_view name) {
    // Not each scene has each panel, so a missing one is only a debug message and callers must
    // expect null.
    Object* canvas = Object::findInScene("Canvas");
    Object* panel = canvas ? canvas->find(name) : nullptr;
    if (!panel) Log::debug("no panel " + std::string(name) + " here");
    return panel;
}

// Activates the panel before handing it out, so callers fill it with Init() while it is already
// shown. Null when the scene lacks it.
template <class Panel>
Panel* open(std::string_view name) {
    Object* panel = panelOf(name);
    if (!panel) return nullptr;
    panel->activate(true);
    return &panel->need<Panel>();
}

// Stands on each panel that shows what was just won or paid for.
struct Receipt : Component {
    // Shared by all receipts: Tip::risen() asks whether this one is still shown to choose its
    // height.
    static inline Ref<Object> last;                    // the one shown last
    void shown() override {
        last = object();
        // A tip that is already there would otherwise lie behind the panel that has just opened.
        if (Object* tip = panelOf("TipsPanel"); tip && tip->shown()) tip->toFront();
    }
};

// Rises above what the player reads in the middle of the screen, also when that opens while the tip is still there; in a battle, to
// where its banners pass.
struct Tip : Control {
    std::string unread;                                // stays above what comes before readAt
    // A moment on the clock of Time::real(); 0 means that nothing has to stay.
    double readAt = 0;

    // The lift above the tip's own place. On a canvas 1280 high, top is 640: a battle asks for
    // 498, anything else for 306. A tip 800 high may rise only 640 - 400 - 18 = 222, so that it
    // keeps clear of the upper edge. It never goes below 0.
    float risen() const {
        constexpr float kAboveWindows = 306, kBelowTop = 142, kEdge = 18;
        const float top = sizeOf(object().needAbove<Canvas>().object()).y / 2;
        // A receipt shown during a battle counts as a window, so the tip then takes the height for
        // windows.
        const bool overBattle = game.fightCtrl && !(Receipt::last && Receipt::last->shown());
        const float up = overBattle ? top - kBelowTop : kAboveWindows;
        return std::max(std::min(up, top - sizeOf(object()).y / 2 - kEdge), 0.0f);
    }
    // Moves only the drawing, worked out anew each time, so the height follows when a battle or a
    // receipt begins under a shown tip. The object itself stays where it is, which is why frame()
    // takes the same lift off a touch.
    void bend(Affine& place, Paint&) const override { place = place * Affine{1, 0, 0, 1, 0, risen()}; }

    // Touches reach what the tip covers. One on the tip also puts it away.
    void frame() override {
        for (const TouchPoint& touch : Pointer::touches()) {
            const Vec2 at = object().needAbove<Canvas>().fromScreen(touch.at) - Vec2{0, risen()};
            // Clearing readAt makes showTips() forget the unread words, so what the player put
            // away does not come back above the next tip.
            if (touch.phase == TouchPoint::Phase::Began && rectOf(object()).contains(at)) readAt = 0, object().activate(false);
        }
    }
};

const Registered<Receipt> receiptEntry("Receipt");
const Registered<Tip> tipEntry("Tip");

}  // namespace

// ---- Tips and boxes -----------------------------------------------------------------------------------------------

// Two English words side by side: what a library says of an error.
static bool hasEnglish(std::string_view tips) {
    // Starting at 1 and stopping before the last character gives each blank a neighbour on both
    // sides. For an empty text size() - 1 wraps round to npos, which is also what find() returns,
    // so the loop does not run.
    for (size_t at = tips.find(' ', 1); at < tips.size() - 1; at = tips.find(' ', at + 1))
        if (std::isalpha(uint8_t(tips[at - 1])) && std::isalpha(uint8_t(tips[at + 1]))) return true;
    return false;
}

float secondsToRead(int letters, float least) {
    constexpr float kLettersASecond = 6;
    // 30 letters take 5 seconds; 6 letters would take 1, so a least of 1.6 wins.
    return std::max(least, float(letters) / kLettersASecond);
}

void showTips(std::string tips) {
    // Looked up before lateNews.about is put in front, so the remedy is chosen by the bare words.
    std::string remedy = remedyFor(tips);
    if (!lateNews.about.empty()) tips = lateNews.about + "：" + tips;
    Log::debug("tip: " + tips);
    if (hasEnglish(tips)) Log::error("a tip is in English: " + tips);
    if (!remedy.empty()) Log::debug("advice: " + remedy);
    // The cave gets the remedy as a second tip. Unread words and the climbing play no part there.
    if (features.inCave()) {
        features.caveTip(tips);
        if (!remedy.empty()) features.caveTip(remedy);
        return;
    }
    Object* panel = panelOf("TipsPanel");
    Object* words = panel ? panel->findBelow("tipsText") : nullptr;
    if (!words) return;
    panel->activate(true);
    const Tip& tip = panel->need<Tip>();
    // Words from showTipsUntilRead() whose time is not over stay on top, with the new ones below.
    // Their remedy is shown only if the new words have none, as there is room for one.
    if (Time::real() < tip.readAt) {
        tips = tip.unread + "\n" + tips;
        if (remedy.empty()) remedy = remedyFor(tip.unread);
    }
    Text &line = words->need<Text>(), &advice = partOf<Text>(*panel, "remedy");
    line.set(std::move(tips)), advice.set(remedy);
    advice.object().activate(!remedy.empty());
    static Tween sequence;             // the tip climbs a little for as long as it is read, sinks back and goes
    // Otherwise the end of the former tween would hide the panel while the new words are being
    // read.
    sequence.stop();
    const Ref<Object> shown = panel;
    // The climb lasts as long as the reading: 36 letters, advice included, take 6 seconds. Then
    // the tip waits 0.3 seconds, sinks in 0.1 and is hidden.
    sequence = moveYTo(*panel, 10, secondsToRead(line.letters() + advice.letters(), 1.6f)).realTime().then([shown] {
        sequence = moveYTo(*shown, 0, 0.1f).delay(0.3f).realTime().then([shown] { shown->activate(false); });
    });
}

void showTipsUntilRead(const std::string& tips) {
    Object* panel = panelOf("TipsPanel");
    if (!panel) return showTips(tips);
    Tip& tip = panel->need<Tip>();
    const auto subject = [](const std::string& words) { return words.substr(0, words.find('\n')); };
    // The first line is the subject. When the same subject comes again, a readAt of 0 lets the new
    // words take the place of the old ones instead of standing below them.
    if (subject(tip.unread) == subject(tips)) tip.readAt = 0;
    showTips(tips);
    // Set only after showTips(), which still needs the former unread words to put them above the
    // new ones.
    tip.unread = tips;
    tip.readAt = Time::real() + secondsToRead(text::length(tips), 0);
}

void showSuccess(std::string tips) {
    showTips(std::move(tips));
    AudioManager::PlayUISound("heroUpagrad");
}

// Text fields know no tips: as the program starts they are told how to show one.
[[maybe_unused]] static const bool inputsTold = (onTypedTooMuch = [](int limit) { showTips("至多" + std::to_string(limit) + "个字"); }, true);

// True means that the goods were shown or that there were none; false that the scene has no panel
// for them. A text that AnalyzeReward() cannot read throws on the way to a tip.
bool showGetItem(const std::string& awards) {
    if (awards.empty()) return true;
    lateNews.untold.clear();           // this receipt names it
    if (lateNews.goodsAsTip) {
        std::string words = "获得";
        for (const ItemInfo& item : Helper::AnalyzeReward(awards)) words += " " + itemRow(item.itemId).name + "x" + std::to_string(item.itemCount);
        return showTips(words), true;
    }
    getItemPanel* panel = open<getItemPanel>("GetItemPanel");
    if (panel) panel->showItem(awards, 0);             // 0: not from the market
    return panel != nullptr;
}

// A thing of the cave's store, on the cave's own canvas.
static void showStoredItem(int itemid, int num) {
    Object* tip = FactroyManager::CreactUIPrefab("ItemInStoreTips", {}, false);  // from no pool: its button destroys it
    if (!tip) return;
    tip->moveTo(features.caveCanvas(), Object::Keep::Local);
    const Item& row = itemRow(itemid);
    partOf<Image>(*tip, "icon").setPicture(row.dropIcon);
    partOf<Text>(*tip, "num").set(" x " + std::to_string(num));
    partOf<Text>(*tip, "name").set(row.name);
    partOf<Text>(*tip, "desc").set(row.desc);
    partOf<Button>(*tip, "ButtonClose").onTap([tip = Ref<Object>(tip)] { tip->destroy(); });
}

void showItmTips(int itemid, int num) {
    if (features.inCave()) return showStoredItem(itemid, num);
    if (itemTips* panel = open<itemTips>("ItemTips")) panel->Init(itemid, num);
}
void ShowEquip(int equipId) { ShowEquip(equipId, 0); }
void ShowEquip(int equipId, int quality, int lv) {
    if (itemTips* panel = open<itemTips>("ItemTips")) panel->InitEquip(equipId, quality, lv);
}
void ShowForamtion(int formationId) {
    if (itemTips* panel = open<itemTips>("ItemTips")) panel->InitEffectFormation(formationId);
}
void showFaBaoTips(int id) {
    Object* panel = panelOf("FaBaoTips");
    if (!panel) return;
    panel->activate(true);
    // Sent by name, as the panel's class is not known here: whatever sits on it must answer to
    // "Init" with an int.
    panel->send("Init", id);
}

void showConfimPanel(std::string str, std::function<void()> ac) {
    if (features.inCave()) return features.caveQuestion(str, std::move(ac));
    if (confimPanel* panel = open<confimPanel>("ConfimPanel")) panel->Init(std::move(str), std::move(ac));
}
void showMessage(std::string str, std::function<void()> ac) {
    if (features.inCave()) return features.caveQuestion(str, std::move(ac));  // it has one box for both
    if (messagePanel* panel = open<messagePanel>("MessagePanel")) panel->Init(std::move(str), std::move(ac));
}

void showADLoading() {
    if (Object* panel = panelOf("ADLoadingTips")) panel->activate(true);
}
void hideADLoading() {
    if (Object* panel = panelOf("ADLoadingTips")) panel->activate(false);
}

// ---- Dialogues ----------------------------------------------------------------------------------------------------

// A new panel in the middle of its root; null when the root is gone or there is no such template.
static Object* makePanel(std::string_view name, const Ref<Object>& root, float scale, bool isInPool = true) {
    // The root is checked first, so nothing is made that would then have no parent.
    Object* panel = root ? FactroyManager::CreactUIPrefab(name, {}, isInPool) : nullptr;
    if (!panel) return nullptr;
    panel->moveTo(root.get(), Object::Keep::Local);
    panel->setLocalPosition({});
    panel->setLocalScale(scale);
    return panel;
}
// Held as a Ref because the wait for a bundle lies between this and makePanel(), and the root may
// be gone by then.
static Ref<Object> rootOr(Object* root) { return root ? root : Object::findInScene("Canvas"); }

void showJuQing(int eventid, Object* root, TalkAction ac, Shared<npcInfo> npc, bool isInPool, TalkAction cancelled) {
    // An id below 1 stands for no dialogue: ac runs at once, so what was to follow still happens.
    if (eventid < 1) {
        if (ac) ac();
        return;
    }
    loadJuQingAB([=, parent = rootOr(root)] {
        Object* panel = makePanel("TalkPanel", parent, 1, isInPool);
        if (!panel) return;
        talkPanel& talk = panel->need<talkPanel>();
        // Set before Init(), so that it is in place whatever Init() sets going.
        talk.cancelAction = cancelled;
        talk.Init(eventid, ac, npc);
    });
}

void showNpcEvent(Shared<npcInfo> npc, int startStoryId, Object* root, TalkAction ac, bool bskip, TalkAction cancelled) {
    // Reset before the wait for the bundle, so a choice made in an earlier talk is not taken for
    // one made in this.
    game.lastNpcTalkSelectIndex = -1;
    loadJuQingAB([=, parent = rootOr(root)] {
        Object* panel = makePanel("TalkPanelNpc", parent, 1);
        if (!panel) return;
        talkPanelNPC& talk = panel->need<talkPanelNPC>();
        talk.cancelAction = cancelled;
        talk.Init(npc, startStoryId, ac);
        if (bskip) talk.setCanSkip(true);
    });
}

// Made at once, without waiting for a bundle as the dialogues do. The panel is stretched over its
// root before Init is sent, and Init also receives that root.
void showNpcInfo(Shared<npcInfo> npc, Object* root, float scale) {
    const Ref<Object> parent = rootOr(root);
    Object* panel = makePanel("npcAllInfo", parent, scale);
    if (!panel) return;
    areaOf(*panel).stretch();
    panel->areaChanged();
    panel->send("Init", NpcInfoWanted{npc, parent.get()});
}

// ---- Bundles ------------------------------------------------------------------------------------------------------

static void fetch(Bundle& held, const char* path, TalkAction ac) {
    if (!GameManager::instance) return Log::error(std::string(path) + ": asked for before the services were opened");
    // `held` is captured by reference and filled when the load reports back, so it must outlive
    // this call; the callers pass members of game. It is set before ac runs, so ac can already use
    // the bundle.
    Helper::WebRequestLoadAB2(*GameManager::instance, path, [&held, ac](Bundle bundle) {
        held = bundle;
        if (ac) ac();
    });
}
// With a bundle already held, ac runs before this returns; otherwise it runs from the callback of
// the load. Callers must not count on either order.
static void need(Bundle& held, const char* path, TalkAction ac) {
    if (!held) return fetch(held, path, std::move(ac));
    if (ac) ac();
}

void loadJuQingAB(TalkAction ac) { need(game.juqingAB, C::AB_JUQING, std::move(ac)); }
void loadStoryAB(TalkAction ac) { need(game.storyAB, C::AB_STORY, std::move(ac)); }
void loadFuFaAB(TalkAction ac) { need(game.fufaAB, C::AB_FUFA, std::move(ac)); }
void loadSelectHeroAB(TalkAction callback) {           // fetched also when they are held
    // The second bundle is asked for in the callback of the first, so callback runs after both
    // have been stored in game.
    fetch(game.selectHeroAB, C::AB_UI_SELECTHERO, [callback] { fetch(game.prefadUIAB, C::AB_UI_PREFAD, callback); });
}

void startPreLoadMap() {
    const stage* next = SD::stage_Dic.find(game.curStageID);  // none once the road is cleared
    if (!next) return;
    FactroyManager::AddOnePrefabsPool(PoolTargetType::fightMap, next->mapPre);
    Log::debug("当前战斗场景预加载完成");
}
void createFightNumPool() { FactroyManager::InitPrefabsPoollNumber(PoolTargetType::UI, "FightNum", 10); }
void createItemDropPool() { FactroyManager::InitPrefabsPoollNumber(PoolTargetType::UI, "itemDrop", 10); }
