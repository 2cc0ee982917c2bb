#include "cave/works/JobFunc.h"
#include "cave/map/script_npc.h"
#include <cmath>

using std::to_string;

static const Registered<GoodsRow> entry("GoodsRow");

std::string namesOf(const cave::Goods& goods, int copies) {
    std::string names;
    for (const auto [item, count] : goods) names += (names.empty() ? "" : " ") + itemRow(item).name + "×" + to_string(count * copies);
    return names;
}

void GoodsRow::show(const cave::Goods& goods) {
    const std::string names = namesOf(goods);
    if (names == shown) return;
    shown = names;
    fillList<itemRander>(object(), "itemRander", goods.keys(), [&](itemRander& tile, int item) { tile.init(item, goods.at(item)); });
}

// ---- The worker and the job --------------------------------------------------------------------------------------------

Basefunc::Answer JobFunc::CooperRequire(const script_npc& npc) const {
    if (npc.isPlayer()) return BuildingFunc::CooperRequire(npc);
    return admits(npc) && wantsWorker() ? TakesWorker : Refuses;
}

void JobFunc::EventAfter(script_npc& npc) { npc.startWork("make", Alchemy); }
void JobFunc::ShowEmoji(script_npc& npc) { npc.NewEmoji("zhizuo"); }

const npcwork& JobFunc::skill() const { return SD::npcworkDic.at(worker() ? cave::getLv(*worker()->npcAttribute) : 1); }

void JobFunc::teach(int experience) const {
    if (worker()) cave::addExp(*worker()->npcAttribute, experience);
}

int JobFunc::takeFinishedCopies(int period) {
    if (secondsOfJob() <= period) return 0;
    const int done = std::min(secondsOfJob() / period, record().ForgingNum);
    record().startTime.date.ms += int64_t(done) * period * 1000;
    record().ForgingNum -= done;
    if (record().ForgingNum < 1) endJob();
    model().SavePlayerData();
    return done;
}

void JobFunc::pulledDown() {
    for (const auto [item, count] : waiting()) dropPiles(item, count);
}

void JobFunc::dropPiles(int item, int count) {
    constexpr int kPile = 20;
    for (; count > 0; count -= kPile) script_item::drop(item, std::min(count, kPile), object().position());
}

void JobFunc::frame() {
    if (!finished()) return;
    if (busy()) advance();
    drawBubble();
    if (openPanel) drawPanel();
}

void JobFunc::drawBubble() {
    const cave::Goods goods = waiting();
    if (goods.empty()) {
        if (bubble) bubble->destroy();
        return;
    }
    if (!bubble) {
        bubble = makeOnMap("getProductButton", object(), {});
        partOf<Sprite>(*bubble, "icon").picture = Picture(itemRow(goods.keys()[0]).icon);
    }
    bubble->setPosition(object().position() + Vec2{0, build().height * 0.8f + 0.3f * float(std::sin(Time::real() * 2))});
}

// ---- The panel ---------------------------------------------------------------------------------------------------------

void JobFunc::FuncOpenEvent(Object& opened) {
    opened.getBelow<renZhiRander>()->changeNpc = [this] { listOffers(); };
    model().storeChanged.listen(opened.need<Window>(), "offers", [self = Ref(this)] { if (self) self->listOffers(); });
    partOf<Button>(opened, "confirmButton").onTap([this] { confirm(); });
    partOf<Button>(opened, "receive").onTap([this] { if (!waiting().empty()) collect(); });
    partOf<AmountPicker>(opened, "amount").upTo([self = Ref(this)] {
        const std::optional<Offer> offer = self ? self->chosenOffer() : std::nullopt;
        if (!offer) return 1;
        int most = offer->most;
        for (const auto [item, count] : offer->materials) most = std::min(most, model().stock(item) / count);
        return most;
    });
    listOffers();
    drawPanel();
}

void JobFunc::listOffers() {
    if (!openPanel) return;
    List<Offer> all;
    for (const bool mastered : {true, false})
        std::ranges::copy_if(offers(), std::back_inserter(all), [mastered](const Offer& offer) { return offer.mastered == mastered; });
    chosen = 0;
    partOf<ListView>(*openPanel, "list").fill(all, [](Object& cell, const Offer& offer) {
        std::string need;
        for (const auto [item, count] : offer.materials) need += itemRow(item).name + " " + to_string(model().stock(item)) + "/" + to_string(count) + "　";
        partOf<Image>(cell, "icon").setPicture(offer.icon);
        partOf<Text>(cell, "name").set(offer.name);
        partOf<Text>(cell, "gain").set(offer.gain);
        partOf<Text>(cell, "need").set(need);
        partOf<Text>(cell, "lack").set(!offer.mastered ? "熟练度不够" : model().GetLackMat(offer.materials).empty() ? "" : "材料缺失");
    }, [this](const Offer& offer) { chosen = offer.id; });
}

std::optional<JobFunc::Offer> JobFunc::chosenOffer() const {
    for (const Offer& offer : offers())
        if (offer.id == chosen) return offer;
    return {};
}

std::string JobFunc::terms(const Offer& offer, int copies) const {
    return "份数:" + to_string(copies) + "　时长:" + Helper::getFromFenAndMiao(offer.seconds * copies);
}

void JobFunc::confirm() {
    const std::optional<Offer> offer = chosenOffer();
    if (busy()) return showTips("工作中");
    if (!offer) return showTips(partOf<ListView>(*openPanel, "list").whenEmpty);
    if (!offer->mastered) return showTips("熟练度不够");
    if (const cave::Goods lack = model().GetLackMat(offer->materials); !lack.empty())
        return showTips(SD::plantDic.has(offer->id) ? "种子库存不足" : "材料缺失：" + namesOf(lack));
    start(*offer, partOf<AmountPicker>(*openPanel, "amount").value());
}

void JobFunc::drawPanel() {
    const Object& shown = *openPanel;
    const cave::Goods ready = waiting();
    const bool idle = !busy();
    partOf<Text>(shown, "buildDesc").set(row().FuncDesc + (ready.empty() ? "" : "\n待收取：" + namesOf(ready)));
    nodeBelow(shown, "selectForge").activate(idle);
    nodeBelow(shown, "confirmButton").activate(idle);
    nodeBelow(shown, "curForge").activate(!idle);
    nodeBelow(shown, "receive").activate(!ready.empty());
    partOf<Image>(nodeBelow(shown, "buildPreview"), "icon").setPicture(build().pic->picture.name());
    if (idle) {
        const std::optional<Offer> offer = chosenOffer();
        nodeBelow(shown, "amount").activate(offer && offer->most > 1);
        partOf<Text>(shown, "terms").set(offer ? terms(*offer, partOf<AmountPicker>(shown, "amount").value()) : "");
        return;
    }
    const Progress job = ready.empty() || isRunning() ? progressOfJob() : Progress{"大功告成", namesOf(ready), 1, ready};
    partOf<Text>(shown, "stageDesc").set(job.title);
    partOf<Text>(shown, "txtLeftTime").set(job.words);
    partOf<Slider>(shown, "Spirit_Slider1").set(job.share);
    partOf<GoodsRow>(shown, "products").show(job.products);
}
