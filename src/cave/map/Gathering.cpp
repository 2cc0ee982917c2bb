/*
 * Runs the way of goods from a tree or rock into the store. Strokes add damage to a node's
 * progress; when it passes a threshold, piles are thrown out and the node's stock shrinks, until
 * it is empty and vanishes. A pile then takes a carrier, keeps room in the store while it is
 * carried, and is booked as goods when it is delivered. If the carrier is called away before that,
 * the room is given up and the pile lies down again.
 */
#include "cave/helper2.h"
#include "cave/map/Things.h"
#include "cave/map/script_npc.h"
#include "config/Items.h"
#include "core/pure/Global.h"
#include "core/widgets/Dialogs.h"
#include "core/widgets/ItemTile.h"
#include "engine/object/Templates.h"
#include "engine/object/Tween.h"

static const Registered<script_resource> nodeEntry("script_resource");
static const Registered<script_item> pileEntry("script_item");

// ---- Trees and rocks ---------------------------------------------------------------------------------------------------

constexpr int kDamagePerPower = 5;                     // before the hardness is taken off

static void NewDamageNum(int number, Vec2 at) {
    Object& shown = objectPool::instance->GetObjectFromPool("damageNum", at + Vec2{Global::RDFloat(-0.5f, 0.5f), 1.5f});
    shown.need<WorldText>().text = std::to_string(number);
    shown.need<WorldText>().setAlpha(1);
    fadeTo(shown, 0, 1).ease(Ease::InQuad);
    // The rise outlasts the fade by 0.2 seconds, so the number goes back to the pool when it is
    // already invisible and its fade is over.
    moveTo(shown, shown.position() + Vec2{0, 2}, 1.2f).then([&shown] { objectPool::instance->PushObjectToPool(shown); });
}

void script_resource::made() {
    WorkId = Gathering;
    PartnerLimit = 3;
    // A full stock to begin with; make() replaces this record by the one it is given.
    resourceAttribute = ResourceAttribute{{100, 0}, ResourceID, row().ResourceSum, {}};  // 100, its MaxProgressNum, is only saved
    pic->picture = Picture(row().Image);
}

script_resource& script_resource::make(const Shared<ResourceAttribute>& record) {
    script_resource& node = makeOnMap(SD::ResourceDic.at(record->Id).PrefabName, *model().resourceParent, placeOf(record->Pos)).need<script_resource>();
    if (record->ResourceLeft < 1) record->ResourceLeft = 2;  // an empty one would stand there for good
    node.resourceAttribute = record;
    // Picks the picture for the stock that is left. The line above made sure of at least 1, so
    // this cannot remove the node.
    node.ResourceLeftEvent();
    model().ResourceTempList.add(node);
    return node;
}

// Uses the formula of UpdateProgress, so that whoever is let in does at least 1 damage with that
// power. Against a hardness of 10, power 2 gives just 10 and is refused, while power 3 does 5 a
// stroke.
bool script_resource::yieldsTo(const script_npc& npc) const { return row().ResourceDef < npc.power(WorkId) * kDamagePerPower; }

// Unlike a building site or a pile it takes those who are at other work too, so that they come when they are called.
Basefunc::Answer script_resource::CooperRequire(const script_npc& npc) const {
    const bool open = !isFull() && resourceAttribute->ResourceLeft > 0 && npc.isFreeFor(WORKTYPE::CAIJI, WorkId) && yieldsTo(npc);
    // Nobody is taken while the store lacks room for one ordinary drop.
    return open && !model().IsExceedStoreLimit(row().Resource, row().OnceDropNum) ? TakesWorker : Refuses;
}

void script_resource::ShowEmoji(script_npc& npc) { npc.NewEmoji("caiji"); }

// The animation has a builder's pace; the strikes themselves go by the ability to gather.
void script_resource::EventAfter(script_npc& npc) { npc.startWork(row().Type == 1 ? "kanshu" : "wakuang", Building); }

void script_resource::UpdateProgress(int power) {
    const int damage = std::max(power * kDamagePerPower - row().ResourceDef, 0);
    NewDamageNum(damage, object().position());
    // Only the picture shakes: the object's position must stay, since ground() is reckoned from
    // it.
    shakePosition(pic->object(), 1, Vec2{0.05f, 0});
    setProgressNum(ProgressNum() + float(damage));
}

void script_resource::ProgressPercentEvent() {
    if (ProgressNum() <= float(hurtPerDrop)) return;   // exactly so much throws out nothing yet
    // Half to one and a half times the usual number, without the upper end: 4 gives 2 to 5 a pile,
    // and 1 always gives 1.
    const int least = std::max(toInt(roundEven(row().OnceDropNum * 0.5)), 1), beyond = toInt(roundEven(row().OnceDropNum * 1.5));
    // With 10 damage a pile, a progress of 25 throws out two piles at once.
    for (int piles = toInt(ProgressNum() / float(hurtPerDrop)); piles > 0; --piles) {
        const int count = Global::RDInt(least, beyond - 1) * dropMultiply;
        script_item::drop(row().Resource, count, object().position());
        // May fall below 0, as the last piles are not cut to what was left; ResourceLeftEvent
        // treats that as empty.
        resourceAttribute->ResourceLeft -= count;
    }
    // Written straight into the record, because setProgressNum would call this method again.
    resourceAttribute->_progressNum = 0;               // what is beyond the last pile is lost
    ResourceLeftEvent();
}

void script_resource::ResourceLeftEvent() {
    const float share = float(resourceAttribute->ResourceLeft) / float(row().ResourceSum);
    // Of a stock of 10, 7 left show the plain picture, 4 the one with "_2" and 2 the one with
    // "_3".
    if (share > 0) return void(pic->picture = Picture(row().Image + (share < 0.3f ? "_3" : share < 0.6f ? "_2" : "")));
    if (model().NearOBJ() == &object()) model().setNearOBJ(nullptr);
    model().ResourceTempList.remove(this);
    model().mapChanged();
    // Partners look here first, but with no stock left CooperRequire refuses them, so they turn
    // elsewhere. The object itself stays for another second to fade.
    releasePartners();
    fadeTo(pic->object(), 0, 0.8f).delay(0.2f).then([this] { object().destroy(); });
}

std::string script_resource::StateInfoText() const {
    const bool anybody = yieldsTo(*model().Player) || std::ranges::any_of(model().NpcTempList, [this](const auto& npc) { return yieldsTo(*npc); });
    return !anybody ? "采集力不足" : isFull() ? "已有修士正在工作" : "可采集";
}

std::string script_resource::adviceText() const {
    // A full store comes before the lack of hands, since it keeps everybody away.
    const std::string full = model().roomAdvice({{row().Resource, row().OnceDropNum}});
    return full.empty() ? handsAdvice(WORKTYPE::CAIJI) : full;
}

// ---- Piles -------------------------------------------------------------------------------------------------------------

script_item& script_item::make(const Shared<ItemAttribute>& record) {
    // An item may have a template of its own, such as pre_dongfu_item_7_1 for item 7; the rest
    // share cavePile.
    const std::string own = "pre_dongfu_item_" + std::to_string(record->Id) + "_1";
    script_item& pile = makeOnMap(Templates::has(own) ? own : "cavePile", *model().itemParent, placeOf(record->Pos)).need<script_item>();
    pile.itemAttribute = record;
    // A picture that the template brings along is kept.
    if (!pile.pic->picture) pile.pic->picture = Picture(itemRow(record->Id).icon);
    model().ItemDroppedTempList.add(pile);
    return pile;
}

script_item& script_item::drop(int item, int count, Vec2 from) {
    constexpr int kFresh = 100;                        // percent; nothing goes bad
    script_item& pile = make(ItemAttribute{{}, item, count, kFresh, MyVector3{from.x, from.y}});
    // The pile starts at the node and hops to a spot up to 2 units aside and 0.6 to 1.2 lower.
    jumpTo(pile.object(), from + Vec2{Global::RDFloat(-2, 2), Global::RDFloat(-1.2f, -0.6f)}, 1, 1, 1);
    return pile;
}

std::string script_item::title() const { return itemRow(itemAttribute->Id).name; }

void script_item::highlight(bool on) {
    MapThing::highlight(on);
    pic->paint.outline = Colour{1, 0.95f, 0.6f, on ? 1.f : 0.f};
    if (on) GetNearestStore(true);                     // only for its tip when there is none
}

script_build* script_item::GetNearestStore(bool tellsOfNone) const {
    script_build* nearest = nullptr;
    float least = INFINITY;
    for (const Ref<script_build>& building : model().BuildTempList) {
        const float far = (building->object().position() - object().position()).squared();
        // A store still being built counts as well, so callers must ask finished(). If it is the
        // nearest, the pile waits for it, even when a finished one stands farther off.
        if (far < least && building != model().placing && building->isStore()) least = far, nearest = building.get();
    }
    if (!nearest && tellsOfNone) showTips("提示：建造一个具有仓库功能的建筑来放置物品");
    return nearest;
}

// A pile does not call anybody away from other work.
Basefunc::Answer script_item::CooperRequire(const script_npc& npc) const {
    if (isFull() || !npc.isFreeFor(WORKTYPE::BANYUN, WorkId) || npc.IsWorkCounting || !fits()) return Refuses;
    const script_build* store = GetNearestStore();
    return store && store->finished() ? TakesWorker : Refuses;
}

std::string script_item::StateInfoText() const { return !GetNearestStore() ? "可搬运（缺少仓库）" : fits() ? "可搬运" : "堆叠已达上限"; }

std::string script_item::adviceText() const {
    if (!fits()) return model().roomAdvice({{itemAttribute->Id, itemAttribute->Num}});
    const script_build* store = GetNearestStore();
    return store && !store->finished() ? "最近的仓库还在建造，建成便会来搬" : handsAdvice(WORKTYPE::BANYUN);
}

void script_item::ShowEmoji(script_npc& npc) { npc.NewEmoji("banyun"); }

// Only the pile's picture rises: it keeps its place on the ground, by which it is sorted and saved.
void script_item::raise(float height, float seconds) {
    constexpr float kLying = 0.25f;                    // the pivot in its template
    // Lowering the pivot lifts the picture: one 2 units tall, raised by 0.9, goes from 0.25 to
    // -0.2. Height 0 lays it down again.
    const float pivot = kLying - height / pic->size.y;
    numberTo(object(), "raised", [this] { return pic->pivot.y; }, pivot, seconds, [this](float y) { pic->pivot.y = y; });
}

void script_item::ChangeTempStoreLimit(bool isRemove) {
    model().TempStoreLimitDic[itemAttribute->Id] += isRemove ? -itemAttribute->Num : itemAttribute->Num;
    // Remembers that room is kept, so that MovingItemInterrupt gives it back once, and only if it
    // was taken.
    reserved = !isRemove;
}

void script_item::EventAfter(script_npc& npc) {
    MinDistanceStore = GetNearestStore();
    // Asked again on arrival, as the store may have filled up or gone while she walked.
    if (!fits() || !MinDistanceStore || !MinDistanceStore->finished()) return releasePartners();
    ChangeTempStoreLimit(false);
    npc.CarriedItem = this;
    // Ends the hop from drop(), should it still run.
    stopTweens(object());
    carry(npc);
}

// The carrier is passed as a Ref by value, which the task keeps across its waits.
Task script_item::carry(Ref<script_npc> carrier) {
    raise(0.9f, 0.5f);
    co_await seconds(0.5f);
    const Rect store = MinDistanceStore->ground();
    // She stops before the store, on the side she comes from: for a store with its centre at x 10
    // and its lower edge at y 4, a pile at x 7 goes to (9, 3.5).
    const float side = object().position().x >= store.centre().x ? 1 : -1;
    carrier->path->StartNewPath({store.centre().x + side, store.y - 0.5f}, [self = Ref(this)] { self->deliver(); });
}

Task script_item::deliver() {
    PartnerList[0]->play("stand");
    raise(2, 0.7f);
    co_await seconds(0.7f);
    fadeTo(pic->object(), 0, 0.4f);
    co_await seconds(0.4f);
    // Held here because she leaves PartnerList when she looks for other work below.
    const Ref<script_npc> carrier = PartnerList[0];
    if (model().NearOBJ() == &object()) model().setNearOBJ(nullptr);
    // Off the list before the carrier looks for work, so that a search of it does not lead her
    // back here. The goods are booked while their room is still kept, so nothing else can take it
    // in between.
    model().ItemDroppedTempList.remove(this);
    model().ResourceChange({{itemAttribute->Id, itemAttribute->Num}}, true);
    carrier->FindAvailableWork(false);                 // leaves the pile, which gives up the room that was kept for it
    object().destroy();
}

void script_item::MovingItemInterrupt() {
    // She leaves before picking it up: there is nothing to undo.
    if (!reserved) return;
    ChangeTempStoreLimit(true);
    PartnerList[0]->CarriedItem = nullptr;
    // Otherwise carry() or deliver() would go on after its wait without a carrier. The fade of
    // deliver() runs on the picture's object, so it is stopped there and the alpha restored.
    stopTasks();
    stopTweens(pic->object());
    pic->setAlpha(1);
    raise(0, 0.2f);
}
