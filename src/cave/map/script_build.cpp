/*
 * Puts buildings on the cave's map, draws their state and takes them from placing through
 * construction to demolition. startPlacing checks and pays, then leaves the building in
 * model().placing; SelectPos confirms the spot and sets the build time, and ProgressPercentEvent
 * calls complete once the progress is full. What lasts sits in the shared BuildAttribute record,
 * while the BuildingFunc components on the same object get their InitAction only when the building
 * is finished. destroyBuilder works at any of these stages: it takes the building off the model,
 * frees the people bound to it and returns the materials.
 */
#include "cave/map/BuildingFunc.h"
#include "cave/map/script_npc.h"
#include "cave/rules/GuideTask.h"
#include "cave/works/WorkRules.h"
#include "config/Items.h"
#include "core/widgets/Dialogs.h"
#include "core/widgets/ItemTile.h"
#include "engine/object/Tween.h"
#include "state/GameRuning.h"
#include "state/Saves.h"

static const Registered<script_build> entry("script_build");

static void eachFunction(Object& building, const std::function<void(BuildingFunc&)>& hook) {
    building.eachComponent([&hook](Component& part) {
        if (auto* func = dynamic_cast<BuildingFunc*>(&part)) hook(*func);
    });
}

script_build& script_build::make(const Shared<BuildAttribute>& record) {
    script_build& building = makeOnMap(SD::BuiltDic.at(record->Id).PrefabName, *model().buildParent, placeOf(record->Pos)).need<script_build>();
    building.buildAttribute = record;
    building.cover->size = building.footprint * 2;
    building.lamplight->size = building.footprint * 1.6f + Vec2{6, 4};
    building.bar->setLocalPosition({0, building.height * 0.7f});
    building.showPicture();
    // From here on it counts in isOverlap, isRising and the residents' search for work, even while
    // it is still being placed; CooperRequire therefore refuses workers for model().placing.
    model().BuildTempList.add(building);
    return building;
}

void script_build::InitAction() {
    if (finished()) eachFunction(object(), &BuildingFunc::InitAction);
    else ProgressPercentEvent();
}

int script_build::stageOf(float share) { return 1 + (share >= 0.2f) + (share >= 0.4f) + (share >= 0.7f); }

void script_build::showPicture() {
    const bool rising = !finished() && MaxProgressNum() > 0;  // which is 0 while it is being placed
    const std::string whole = buildId == cave::kHall ? cave::hallPicture(model().data.PlayerTechRank) : row().BuildPic;
    pic->picture = Picture(rising ? site + "_" + std::to_string(stageOf(FillAmount())) : whole);
    lit->picture = finished() && glows ? Picture(whole + "_lit") : Picture();
    lit->object().activate(bool(lit->picture));
    lamplight->object().activate(bool(lit->picture));
    bar->activate(rising);
    fill->fill = FillAmount();
    percentNum->text = std::to_string(toInt(roundEven(FillAmount() * 100))) + " %";
}

void script_build::raiseDust() const {
    Object& dust = makeOnMap("caveDust", *model().mapParent, object().position() + Vec2{0, 1});
    // The timer hangs on the dust and not on the building, so the cloud still clears when
    // destroyBuilder destroys the building right after raising it.
    dust.need<Particles>().after(2, [&dust] { dust.destroy(); });
}

// ---- The reach of a spirit array ---------------------------------------------------------------------------------------

constexpr float kForeshortened = 1.58f;                // height on the screen counts for more, as the ground is seen aslant

// 0 marks a building that is no spirit array: feeds is then false at any distance, and highlight
// draws no range.
float script_build::reach() const {
    return buildId == cave::kSmallArray ? model().jvlingRank1Range : buildId == cave::kGreatArray ? model().jvlingRank2Range : 0;
}

// Measures between the positions, not the edges. With a reach of 10, a building 6 straight above
// counts as 9.48 away and is fed; at 7 it counts as 11.06 and is not.
bool script_build::feeds(const script_build& other) const {
    return ((other.object().position() - object().position()) * Vec2{1, kForeshortened}).length() < reach();
}

void script_build::highlight(bool on) {
    MapThing::highlight(on);
    if (Object* old = object().find("jvlingRange")) old->destroy();
    if (!on || reach() <= 0) return;
    Object& range = makeOnMap("jvlingRange", object(), object().position());
    range.setLocalPosition({});
    // The measure of feeds turned round: heights are divided by the factor, so the outline shows
    // just what is fed. Steps of 6 from 0 to 360 make 61 points, the last upon the first, which
    // closes the line.
    for (int degrees = 0; degrees <= 360; degrees += 6) range.need<Line>().points.add(Vec2::towards(float(degrees)) * Vec2{1, 1 / kForeshortened} * reach());
    for (const Ref<script_build>& other : model().BuildTempList) {
        const int kind = other->row().Type2;
        // On purpose the lines lead to farmland, furnaces and canteens, though only the field (plantFunc) uses an array's spirit.
        const bool isFarmland = other->row().plantSpeed > 0, linked = isFarmland || kind == works::Furnace || kind == works::Canteen;
        if (linked && model().placing != this && feeds(*other))
            makeOnMap("dongfu_julingzhen_line", range, {}).need<Line>().points = {object().position(), other->object().position()};
    }
    range.setLocalScale(0.01f);
    scaleTo(range, {1, 1}, 0.5f);
}

// ---- Placing -----------------------------------------------------------------------------------------------------------

cave::Goods script_build::materialsLacking(const BuiltDongFu& row) {
    // The blueprint is left out, because startPlacing checks it through the building limit and has
    // a message of its own for it.
    cave::Goods lacking = model().GetLackMat(row.MaterialDic);
    lacking.remove(row.NeedItemToBuild);
    return lacking;
}

bool script_build::isRising(const BuiltDongFu& row) {
    return std::ranges::any_of(model().BuildTempList, [&row](const auto& one) { return one->buildId == row.Id && !one->finished(); });
}

std::string script_build::startPlacing(const BuiltDongFu& row, Vec2 at) {
    ModelDongFu& cave = model();
    // Each blueprint in stock allows one more than already stand: 2 built and 1 in stock make a
    // limit of 3. With none in stock the limit equals what is built, and placing is refused.
    const int built = cave.getBuildNum(row.Id), limit = built + cave.stock(row.NeedItemToBuild);
    const cave::Goods lacking = materialsLacking(row);
    if (cave.placing) return "请先确认当前建筑放置状态";
    if (limit == 0 && !cave.isBuildNumUnlimit) return "缺少图纸：" + itemRow(row.NeedItemToBuild).name;
    if (built >= limit && !cave.isBuildNumUnlimit)
        return "该建筑已经到达建造等级上限，目前数量" + std::to_string(built) + "最大可行数量" + std::to_string(limit);
    if (!lacking.empty() && !cave.BuildNoNeedMat) return "缺少材料：" + itemRow(lacking.keys()[0]).name;

    BuildAttribute record;
    record.Id = row.Id;
    // Draws again until the code is free and at least 1, since 0 means no building in fields such
    // as WorkTargetSign and HotelSignId.
    do record.SignatureCode = getOnlyId(game);         // which no building of another site has either
    while (record.SignatureCode < 1 || cave.GetBuildById(record.SignatureCode));
    record.Pos = MyVector3{at.x, at.y};
    cave.placing = make(record);
    // Paid now and not when the spot is confirmed; destroyBuilder gives the same materials back if
    // the placing is called off.
    cave.ResourceChange(row.MaterialDic, false);
    cave.EditMode = true;
    cave.placing->pic->setAlpha(0.8f);
    cave.setNearOBJ(&cave.placing->object());          // so that a spirit array shows its reach
    return {};
}

void script_build::dragBy(Vec2 distance) {
    const Vec2 to = object().position() + distance;
    object().setPosition({clamp(to.x, -52.48f, 49.48f), clamp(to.y, -25.f, 24.f)});  // beyond kGround, too, where there is no room
}

// Tries rings around the start, 1.5 apart and nearest first, with 18 directions on each. Every
// trial moves the building itself, as isOverlap and body go by its position, so the first fit is
// simply kept. The second round accepts a spot where pictures cover each other, as long as the
// ground is free.
void script_build::moveToFreeGround() {
    constexpr float kStep = 1.5f, kFarthest = 60;
    if (!isOverlap()) return;
    const Vec2 from = object().position();
    const auto hides = [this](const auto& other) { return other != this && other->body().overlaps(body()); };
    for (const bool inSight : {true, false})           // better one that neither hides a building nor is hidden
        for (float far = kStep; far < kFarthest; far += kStep)
            for (int degrees = 0; degrees < 360; degrees += 20) {
                object().setPosition(from + Vec2::towards(float(degrees)) * far);
                if (!isOverlap() && !(inSight && std::ranges::any_of(model().BuildTempList, hides))) return;
            }
    // Neither round found a place: it returns to where it was, still overlapping, and SelectPos
    // goes on refusing it.
    object().setPosition(from);
}

bool script_build::isOverlap() const {
    const ModelDongFu& cave = model();
    const Rect own = ground();
    // Skips its own object, since a building being placed is in BuildTempList already. People are
    // no hindrance here; SelectPos makes them step aside.
    const auto touches = [&](const auto& thing) { return &thing->object() != &object() && thing->ground().overlaps(own); };
    using std::ranges::any_of;
    return !cave.kGround.contains(own.low()) || !cave.kGround.contains(own.high()) ||
           any_of(cave.obstacles, [&](const Rect& area) { return area.overlaps(own); }) || any_of(cave.BuildTempList, touches) ||
           any_of(cave.ResourceTempList, touches) || any_of(cave.ItemDroppedTempList, touches);
}

void script_build::showCover() {
    cover->object().activate(true);
    cover->picture = Picture(isOverlap() ? "img_dongfu_cover_red" : "img_dongfu_cover_green");
    pic->paint.flash = Colour{1, 0.2f, 0.15f, isOverlap() ? 0.35f : 0};
}

void script_build::SelectPos() {
    if (isOverlap()) return showTips("没有足够的建造空间!");
    ModelDongFu& cave = model();
    cave.placing = nullptr;
    cave.EditMode = false;
    cave.mapChanged();
    List<Ref<script_npc>> people = cave.NpcTempList;
    people.add(cave.Player);
    // Comes after mapChanged, as makeWay plans on the model's grid. The player had to be added to
    // the copied list, because NpcTempList holds residents alone.
    for (const Ref<script_npc>& npc : people) npc->path->UpdatePath(), npc->makeWay(ground());
    cover->object().activate(false);
    pic->paint = {};
    // A maximum above 0 turns it into a building site for showPicture, with stage pictures and a
    // bar, so this has to come first.
    setMaxProgressNum(float(row().BuiltTime));
    showPicture();
    after(1, [this] { CallAllNpcHere(object(), false); });
    cave.SavePlayerData();
}

// ---- Building ----------------------------------------------------------------------------------------------------------

// A new building does not call anybody away from other work.
Basefunc::Answer script_build::CooperRequire(const script_npc& npc) const {
    // IsWorkCounting spares those already at work elsewhere, while somebody who is only walking to
    // a job may still be won over.
    const bool wanted = !finished() && model().placing != this && !isFull();
    return wanted && npc.isFreeFor(WORKTYPE::JIANZAO, WorkId) && !npc.IsWorkCounting ? TakesWorker : Refuses;
}

std::string script_build::adviceText() const {
    if (finished()) return {};
    if (PartnerList.empty()) return handsAdvice(WORKTYPE::JIANZAO);
    return PartnerList[0]->IsWorkCounting ? "已建成" + percentNum->text : PartnerList[0]->npcAttribute->Name + "正赶来施工";
}

void script_build::ShowEmoji(script_npc& npc) { npc.NewEmoji("xiujian"); }
void script_build::EventAfter(script_npc& npc) { npc.startWork("work", Building); }

void script_build::ProgressPercentEvent() {
    // The test of finished() is needed because the same progress later belongs to the building's
    // function and may fill again.
    if (!finished() && FillAmount() >= 1) complete();
    else showPicture();
}

void script_build::complete() {
    buildAttribute->BuildCompleted = true;
    buildAttribute->_progressNum = 0;                  // from now on the progress is that of its function
    ++model().CurTechRankBuildRecord[buildId];
    if (buildId == cave::kStall && !model().data.merChantData) model().data.merChantData.emplace();
    if (buildId == cave::kSmallArray || buildId == cave::kGreatArray) buildAttribute->startTime = LocalTime::now();  // runs at once
    showPicture();
    punchScale(object(), {0.06f, 0.1f}, 0.5f, 4);
    raiseDust();
    model().mapChanged();
    eachFunction(object(), &BuildingFunc::InitAction);
    releasePartners();
    model().SavePlayerData();
}

// ---- Pulling down ------------------------------------------------------------------------------------------------------

// Tells that the store can't take its materials back.
static bool isRefused(const script_build& building) {
    const std::string full = model().roomAdvice(building.row().MaterialDic);
    if (!full.empty()) showTips("拆除返还资源超过仓库上限，无法拆除建筑"), showTips(full);
    return !full.empty();
}

void script_build::OnClickChaichu() {
    if (isRefused(*this)) return;
    // Holds a Ref instead of this, as the building may be gone by the time the dialog is answered;
    // then nothing happens.
    const auto pullDown = [self = Ref(this)] {
        if (self && !isRefused(*self)) self->destroyBuilder();  // the residents may have filled the store meanwhile
    };
    std::string question = "确定要拆除建筑 " + row().Name + " 吗？\n会返还所有建造材料";
    if (finished()) eachFunction(object(), [&question](BuildingFunc& func) { question += func.fateOfGoods(); });
    // The shared record lets ForgingID be read when the player answers, so work begun while the
    // question stood open brings the second warning too.
    showConfimPanel(question, [=, record = buildAttribute] {
        const bool atWork = record->ForgingID > 0;
        atWork ? showConfimPanel("已经投入的资源无法返还，确定拆除吗？\n（指进行中的工作所耗，建造材料仍会返还）", pullDown) : pullDown();
    });
}

void script_build::releaseEverybody() {
    const int code = buildAttribute->SignatureCode;
    List<Ref<script_npc>> agents = model().NpcTempList;
    agents.add(model().Player);
    for (const Ref<script_npc>& npc : agents) {
        // These answers are taken before anything changes: leavePost and leaveHome set the very
        // codes to 0 that the last condition still depends on.
        const bool posted = npc->npcAttribute->owerBuildId == code, lodges = npc->npcAttribute->HotelSignId == code;
        const bool bringsGoods = npc->CarriedItem && npc->CarriedItem->MinDistanceStore == this;
        if (posted) npc->leavePost();
        if (lodges) npc->leaveHome();
        // People busy elsewhere are left alone. A lodger asleep inside wakes and shows again,
        // since WalkRest goes through setWorkTarget.
        if (posted || lodges || bringsGoods || npc->WorkTarget() == &object()) npc->WalkRest();
    }
}

void script_build::destroyBuilder() {
    ModelDongFu& cave = model();
    if (cave.placing == this) cave.placing = nullptr, cave.EditMode = false;
    cave.setNearOBJ(nullptr);
    // Off the list before anybody is released, so that nearestWork can't lead them back. The
    // object itself goes last, as row() and its position are still needed.
    cave.BuildTempList.remove(this);
    cave.mapChanged();
    releaseEverybody();
    if (finished()) eachFunction(object(), &BuildingFunc::pulledDown);
    cave.ResourceChange(row().MaterialDic, true);
    showTips("建筑移除，返还了材料");
    cave.SavePlayerData();
    raiseDust();
    object().destroy();
}
