/*
 * Carries the staffed buildings: it starts and ends jobs in the saved record, drops their products
 * as piles and shows how they stand. startJob() pays, fills the record and calls the worker; from
 * then on frame() runs the building's own advance() while it is busy, then brings the bubbles and
 * the open panel up to date. The last part lets the player choose from a list: the choice is kept
 * as an id and looked up in fresh offers each time, and confirm() checks it before it calls
 * start().
 */
#include "cave/works/JobFunc.h"
#include "cave/map/script_npc.h"
#include "config/C.h"
#include "core/widgets/Remedies.h"
#include "engine/draw/Camera.h"
#include "engine/object/Time.h"
#include "engine/object/Tween.h"
#include <cmath>

using std::to_string;

// No goods give an empty string. GoodsRow and showBubbles() compare this text to see whether goods
// have changed, so both item and count must stay in it.
std::string namesOf(const cave::Goods& goods) {
    std::string names;
    for (const auto [item, count] : goods) names += (names.empty() ? "" : " ") + itemRow(item).name + "×" + to_string(count);
    return names;
}

void GoodsRow::show(const cave::Goods& goods) {
    const std::string names = namesOf(goods);
    if (names == shown) return;
    shown = names;
    fillList<itemRander>(object(), "itemRander", goods.keys(), [&](itemRander& tile, int item) { tile.init(item, goods.at(item)); });
}

void WorkStage::poll() {
    const script_npc* npc = building ? building->worker() : nullptr;
    asleep->activate(npc && npc->isSleeping());
    figure->object().activate(npc && !npc->isSleeping() && !npc->isAway());
    // From here on npc is used without a test. That holds because the figure was activated only
    // for a worker who is there and awake, and an inactive figure must not count as running.
    if (!figure->running()) return;
    figure->figure = npc->npcAnime->figure, figure->skin = npc->npcAnime->skin;
    const std::string motion = npc->IsWorkCounting && npc->WorkTarget() == &building->object() ? npc->npcAnime->playing() : "stand";
    // Started only on a change: playing it anew at each poll would keep it at its beginning.
    if (!figure->isPlaying(motion)) figure->play(motion, 0);
}

namespace {

// A product that waits: it floats above its building, behind the HUD.
struct ProductBubble : Button {
    Ref<script_build> building;
    Vec2 first, aside;                                 // where the building's first bubble floats above it, and this one

    void poll() override {
        Button::poll();
        if (!building) return;
        constexpr float kBob = 8, kPeriod = 6;         // pixels, s: it bobs up and down
        // What the HUD covers: the bar and the guide's task above, the buttons and the panel of the near object below.
        constexpr float kBar = 112, kTask = 222, kTaskWidth = 364, kButtons = 170, kPanel = 276, kPanelWidth = 590;
        constexpr float kGone = 150;                   // the bubble stays at the HUD's edge until its building is so far beyond that
        const Vec2 top = building->object().position() + Vec2{0, building->height * 0.55f};
        // 1 - cos runs from 0 to 2, so the bubble floats 0 to 16 pixels above its place and
        // doesn't sink below it.
        const float bob = kBob * (1 - std::cos(float(std::fmod(Time::real(), kPeriod)) / kPeriod * 6.2832f));
        const Vec2 room = sizeOf(*object().parent()), place = (Camera::main()->toViewport(top) - Vec2{0.5f, 0.5f}) * room + Vec2{0, bob};
        const auto leftOf = [&](float width) { return place.x + first.x < width - room.x / 2; };
        // The origin is the middle of the layer. On one of 1920 by 1080 the left edge is at -960,
        // so the task's width ends at -596: bubbles left of that stop at 540 - 222 = 318, the
        // others at 540 - 112 = 428.
        const float highest = room.y / 2 - (leftOf(kTaskWidth) ? kTask : kBar);
        const float lowest = (leftOf(kPanelWidth) && model().NearOBJ() ? kPanel : kButtons) - room.y / 2;
        const bool near = place.y < highest + kGone && place.y > lowest - kGone;
        // first.y leaves room for the upper of two rows: under a limit of 428 the lower row stops
        // at 352. The bubbles of a building share the same `first`, so they are held back together
        // and keep their arrangement.
        object().setLocalPosition(Vec2{place.x, near ? clamp(place.y, lowest, highest - first.y) : place.y} + aside);
    }
};

const Registered<GoodsRow> rowEntry("GoodsRow");
const Registered<WorkStage> stageEntry("WorkStage");
const Registered<ProductBubble> bubbleEntry("ProductBubble");

}  // namespace

// ---- The worker and the job --------------------------------------------------------------------------------------------

Basefunc::Answer JobFunc::CooperRequire(const script_npc& npc) const {
    if (npc.isPlayer()) return BuildingFunc::CooperRequire(npc);
    return admits(npc) && wantsWorker() ? TakesWorker : Refuses;
}

void JobFunc::EventAfter(script_npc& npc) { npc.startWork("make", Alchemy); }  // cooks move at that pace, too
void JobFunc::ShowEmoji(script_npc& npc) { npc.NewEmoji("zhizuo"); }

const npcwork& JobFunc::skill() const { return SD::npcworkDic.at(worker() ? cave::getLv(*worker()->npcAttribute) : 1); }

// The worker who began a job may leave: the job goes on by the clock.
std::string JobFunc::adviceText() const {
    if (!finished() || worker()) return "";
    return record().selected != 0 ? "无人值守，活计照常进行" : "无人值守，打开后可指派一位居民";
}

void JobFunc::teach(int experience) const {
    if (worker()) cave::addExp(*worker()->npcAttribute, experience);
}

bool JobFunc::startJob(const Job& job) {
    const auto refuse = [](const char* why) { return showTips(why), false; };
    if (busy()) return refuse("工作中");
    if (!worker()) return refuse("请指派修士或者凡人");
    if (model().getNutritiveValue() < job.satiety) return refuse("当前洞府饱食度不足");
    // Taking the materials is the last check and the first payment, so a refusal costs nothing.
    // Satiety is paid only once they are taken.
    if (!model().take(job.materials, job.copies)) return refuse("材料不足");
    if (job.satiety > 0) model().addNutritiveValue(-job.satiety);
    BuildAttribute& own = record();
    // Product and kind must not be 0: busy() goes by the one and the default wantsWorker() by the
    // other. Both are set before callWorker(), or the resident who is called would be refused.
    own.ForgingID = job.product, own.ForgingNum = job.copies, own.selected = job.kind;
    own.startTime = LocalTime::now();
    own.MaxProgressNum = float(job.seconds);
    own.naturaProgressNum = float(job.satiety);        // what the job will teach the worker
    callWorker();
    confirmSoon(job.confirmation);
    model().SavePlayerData();
    return true;
}

void JobFunc::confirmSoon(const char* tip) {
    // Only the pointer is kept, so the tip must outlive the half second: pass a literal, not the
    // c_str() of a local string.
    after(0.5f, [tip] { showTips(tip); });
}

void JobFunc::endJob() {
    // Cleared before the workers are released, so that the default wantsWorker() no longer asks
    // for them. Start time and duration stay as they are until the next startJob() overwrites
    // them.
    record().ForgingID = record().ForgingNum = record().selected = 0;
    releasePartners();
    model().SavePlayerData();
}

int JobFunc::takeFinishedCopies(int period) {
    const int done = works::takeFinished(record(), secondsOfJob(), period);
    // A call that finds nothing finished saves nothing, as advance() may come here each frame.
    // After the last copy ForgingID and selected are 0, so callers must read them beforehand.
    if (record().ForgingNum < 1) endJob();
    else if (done > 0) model().SavePlayerData();
    return done;
}

void JobFunc::harvested(const cave::Goods& goods) {
    dropPiles(goods);
    if (!goods.empty()) showTips("收获" + namesOf(goods) + "，等居民搬进仓库");
}

void JobFunc::dropPiles(const cave::Goods& goods) {
    constexpr int kPile = 20;                          // items in one pile at most
    // 45 of an item fall as piles of 20, 20 and 5; a count of 0 or less drops nothing.
    for (const auto [item, count] : goods)
        for (int left = count; left > 0; left -= kPile) script_item::drop(item, std::min(left, kPile), object().position());
}

void JobFunc::frame() {
    if (!finished()) return;
    if (busy()) advance();
    showBubbles();
    if (openPanel) freshProgressUI(*openPanel);
}

// ---- What is shown -----------------------------------------------------------------------------------------------------

void JobFunc::showBubbles() {
    constexpr float kApart = 76;                       // pixels from one bubble to the next
    const cave::Goods goods = waiting();
    const std::string names = namesOf(goods);
    // Unchanged goods leave the layer null and end the call. So does a missing HeroPanel, but
    // `bubbled` then keeps its old text and the next frame tries again.
    Object* layer = names == bubbled ? nullptr : Object::findInScene("Canvas/HeroPanel");
    if (!layer) return;
    bubbled = names;
    for (const Ref<Object>& old : products) {
        if (!old) continue;
        old->need<Group>().takesTouches = false;
        fadeTo(*old, 0, 0.3f).delay(0.5f).then([old] { old->destroy(); });
    }
    products.clear();
    // Five goods make 2 lines and (5 + 1) / 2 = 3 columns: the first bubble is at (-76, 76), and
    // the fifth, with index 4, at (0, 0) in the lower row. Without goods there are 0 columns, but
    // the loop that divides by them doesn't run then.
    const int lines = goods.count() > 2 ? 2 : 1, columns = (goods.count() + lines - 1) / lines;  // no wider than the building
    const Vec2 first = Vec2{float(1 - columns) / 2, float(lines - 1)} * kApart;
    for (const auto [item, count] : goods) {
        auto& bubble = addCell("getProductButton", *layer).need<ProductBubble>();
        bubble.object().moveToIndex(0);
        bubble.building = build();
        bubble.first = first;
        bubble.aside = first + Vec2{float(products.count() % columns), -float(products.count() / columns)} * kApart;
        bubble.onTap([self = Ref(this)] { if (self && !model().EditMode) self->bubbleTapped(); });
        partOf<Image>(bubble.object(), "icon").setPicture(itemRow(item).icon);
        partOf<Text>(bubble.object(), "num").set(to_string(count));
        fadeTo(bubble.object(), 1, 0.5f);
        products.add(bubble.object());
    }
}

void JobFunc::destroyed() {
    // The bubbles hang in the HUD's layer, not under the building, so they wouldn't go with it.
    for (const Ref<Object>& bubble : products)
        if (bubble) bubble->destroy();
}

void JobFunc::FuncOpenEvent(Object& opened) {
    opened.getBelow<WorkStage>()->building = this;
    partOf<Text>(opened, "buildDesc").set(row().FuncDesc);
}

void JobFunc::showView(const Object& panel, std::string_view view) {
    nodeBelow(panel, "views").eachChild([view](Object& one) { one.activate(one.name() == view); });
    nodeBelow(panel, "stage").activate(view != "selectNumPanel");  // the list takes its room
}

void JobFunc::showProgress(const Object& panel, const std::string& stage, const std::string& words, float share) {
    partOf<Text>(panel, "stageDesc").set(stage);
    partOf<Text>(panel, "txtLeftTime").set(words);
    partOf<Slider>(panel, "Spirit_Slider1").set(share);
}

// ---- The list of what can be made --------------------------------------------------------------------------------------

void RecipeFunc::FuncOpenEvent(Object& opened) {
    JobFunc::FuncOpenEvent(opened);
    choosing = false;
    opened.getBelow<renZhiRander>()->changeNpc = [this] { choosing = false; };  // another worker knows other recipes
    if (Object* button = opened.findBelow("openSelectPanel")) button->need<Button>().onTap([this] { openList(); });
    partOf<Button>(opened, "backButton").onTap([this] { choosing = false; });
    partOf<Button>(opened, "confirmButton").onTap([this] { confirm(); });

    // Looks the offer up anew at each call, so the limit, the headline and the time follow the
    // store and the worker while the list is open.
    const auto chosen = [self = Ref(this)] { return self ? self->chosenOffer() : std::nullopt; };
    AmountPicker& amount = partOf<AmountPicker>(opened, "amount");
    amount.upTo([this, chosen] { return chosen() ? mostOf(*chosen()) : 1; });
    amount.visibleIf([chosen] { return chosen() && chosen()->seconds > 0; });  // a field sown by hand tells none, and takes one seed
    partOf<Text>(opened, "selectTxt").shows([this, chosen] { return chosen() ? headline(*chosen()) : ""; });
    partOf<Text>(opened, "time").shows([chosen, &amount]() -> std::string {
        const std::optional<Offer> offer = chosen();
        if (!offer || offer->seconds < 1) return "";
        const std::string span = clock(offer->seconds * amount.value());
        return "份数:" + to_string(amount.value()) + "　时长:" + (offer->faster ? C::getColor(span, "green") : span);
    });
}

std::string RecipeFunc::wordsOfNeed(int item, int count) const { return itemRow(item).name + " " + to_string(model().stock(item)) + "/" + to_string(count); }

void RecipeFunc::showOffer(Object& cell, const Offer& offer, const AmountPicker& amount) {
    partOf<Image>(cell, "icon").setPicture(offer.icon);
    partOf<Text>(cell, "name").set(offer.name);
    partOf<Text>(cell, "desc").set(offer.desc);
    partOf<Text>(cell, "gain").set(offer.gain);
    nodeBelow(cell, "lackMat").activate(mastered(offer) && !offer.refusal.empty());
    nodeBelow(cell, "unskilledMat").activate(!mastered(offer));
    const auto knows = [&](const npcwork* level) { return !offer.gate || (level->*offer.gate).has(offer.id); };
    const List<const npcwork*> levels = rowsOf(SD::npcworkDic);
    if (const auto first = std::ranges::find_if(levels, knows); first != levels.end()) partOf<Text>(cell, "level").set("熟练" + to_string((*first)->id) + "级");
    fillList(nodeBelow(cell, "matParent"), "matPrefab", offer.materials, [&](Object& line, const auto& need) {
        partOf<Image>(line, "icon").setPicture(itemRow(need.first).icon);
        // The chosen offer counts its need for all copies, the others for one: at 3 each and an
        // amount of 4, the chosen one asks for 12. Id, item and count are copied because the text
        // is asked for later, when `offer` and `need` may be gone.
        partOf<Text>(line, "num").shows([this, &amount, id = offer.id, item = need.first, each = need.second] {
            const int count = each * (curSelectId == id ? amount.value() : 1);
            return model().stock(item) < count ? C::getColor(wordsOfNeed(item, count), "#C8362E") : wordsOfNeed(item, count);
        });
    });
}

// A refusal for want of materials (材料缺失) also tells where the first missing one comes from: lacks() adds that to the tip.
static void refuse(const std::string& why, const cave::Goods& materials) {
    // The test goes by the wording, so a refusal that begins otherwise gets only its tip, even if
    // materials are lacking.
    if (const cave::Goods lack = model().GetLackMat(materials); why.starts_with("材料缺失") && !lack.empty()) lacks(lack.keys()[0]);
    showTips(why);
}

void RecipeFunc::openList() {
    if (!worker() && needsWorker()) return showTips(needsWorker());
    choosing = true;
    curSelectId = 0;                                   // stays so if the list is empty: else its first offer is chosen at once
    showView(*openPanel, "selectNumPanel");
    ListView& list = partOf<ListView>(*openPanel, "list");
    AmountPicker& amount = partOf<AmountPicker>(*openPanel, "amount");
    list.rewind();
    list.fill(offers(), [this, &amount](Object& cell, const Offer& offer) { showOffer(cell, offer, amount); }, [this, &amount](const Offer& offer) {
        curSelectId = offer.id;
        amount.set(1);
        if (!mastered(offer)) return showTips("熟练度不够");
        if (!offer.refusal.empty()) refuse(offer.refusal, offer.materials);
    });
}

std::optional<RecipeFunc::Offer> RecipeFunc::chosenOffer() const {
    for (const Offer& offer : offers())
        if (offer.id == curSelectId) return offer;
    // Nothing is chosen, or the chosen offer has dropped out of the list since.
    return {};
}

int RecipeFunc::mostOf(const Offer& offer) const {
    int most = offer.most;
    // The scarcest material decides: with 10 and 4 in store and 3 and 2 needed, 10 / 3 = 3 and 4 /
    // 2 = 2 allow 2 copies. One that is short of a single copy makes it 0. The lower bound of 1
    // prevents a division by zero.
    for (const auto [item, count] : offer.materials) most = std::min(most, model().stock(item) / std::max(count, 1));
    return most;
}

// The choice is looked at anew: the store and the worker may have changed since it was made.
void RecipeFunc::confirm() {
    // A change of worker ends the choosing, so a tap after it does nothing until the list is
    // opened again.
    if (!openPanel || !choosing) return;
    const std::optional<Offer> offer = chosenOffer();
    if (!offer) return showTips(nothingChosen());
    if (!mastered(*offer)) return showTips("熟练度不够");
    if (!offer->refusal.empty()) return refuse(refusalAtStart(*offer), offer->materials);
    start(*offer, partOf<AmountPicker>(*openPanel, "amount").value());
}
