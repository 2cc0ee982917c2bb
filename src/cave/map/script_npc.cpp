/*
 * Moves the player's figure and the residents about the cave and runs the residents' day. A change
 * of task goes through setWorkTarget, which leaves the old work and clears its flags; approach
 * then walks to the target, where EventAfter of the function there begins the work, and step turns
 * time into strokes for it. onHour handles sleep, meals and the two needs, whose sum San at 0
 * brings a collapse. Pauses, meals and collapses end in FindAvailableWork, which picks the next
 * job. What a save must keep sits in the shared NpcAttribute, from which resume picks up again.
 */
#include "cave/map/script_npc.h"
#include "cave/helper2.h"
#include "cave/map/hotelFunc.h"
#include "cave/trade/Bounties.h"
#include "config/Heroes.h"
#include "core/HeroFigure.h"
#include "engine/object/Time.h"
#include "engine/object/Tween.h"
#include "sect/disciples/npcCtrl.h"
#include "sect/screens/DiscipleCells.h"
#include "state/Player.h"

static const Registered<script_npc> entry("script_npc");

constexpr float kFullNeed = 60;                        // eatSan and sleepSan, each; their sum is San
constexpr float kTired = 48;                           // San

script_npc& script_npc::make(const Shared<NpcAttribute>& record) {
    const bool player = record->NpcType == cave::kPlayer;
    script_npc& npc = makeOnMap(player ? "playerAppear" : "npcAppear1", *model().npcParent, placeOf(record->Pos)).need<script_npc>();
    npc.npcAttribute = record;
    npc.path->grid = &model().grid;
    if (model().UnlockAllBuild) npc.SpeedMultiply = 1.3f;  // a resident's until the next hour
    if (player) {
        const int hero = game.curHero ? game.curHero->id : 1;
        npc.label->text = SD::hero_Dic.at(hero).name;
        dressAsHero(*npc.npcAnime, hero, game.dicHeroSelectSkin.get(hero, 0));
        model().Player = npc;
    } else {
        npc.label->text = record->Name;
        dressAs(*npc.npcAnime, *npc.disciple());
        model().NpcTempList.add(npc);
    }
    npc.play("stand");
    return npc;
}

void script_npc::resume() {
    // Only buildings leave a sign, set in approach, so work at a pile, tree or rock is not taken
    // up again.
    script_build* workplace = model().GetBuildById(npcAttribute->WorkTargetSign);
    // Sleepers have to be sorted out first: the other branches lead through setWorkTarget, which
    // would wake them.
    if (isSleeping() || isAway()) showBody(false);
    else if (isCollapsed()) fall = collapse();
    else if (!workplace || !Basefunc::takesWorker(&workplace->object(), *this)) WalkRest();
    else {
        Log::debug("根据存档信息" + npcAttribute->Name + "接续了上次的工作，对象：" + workplace->title());
        setWorkTarget(&workplace->object());
    }
}

// ---- What it is --------------------------------------------------------------------------------------------------------

bool script_npc::isFreeFor(WORKTYPE job, int ability) const {
    const bool suits = npcAttribute->workType == WORKTYPE::KONGXIAN || npcAttribute->workType == job;
    return suits && !isSleeping() && !isGotoSleepOrGotoEat && !isAway() && npcAttribute->Abilitys[ability] >= 1;
}

Shared<npcInfo> script_npc::disciple() const { return isPlayer() ? nullptr : npcCtrl::getDongFuNpcInfo(npcAttribute->onlyId); }

std::string script_npc::head() const { return "face:" + npcAnime->figure + ":" + npcAnime->skin; }

std::string script_npc::getNpcStatus() const {
    if (isAway()) return "悬赏任务中...";
    if (isSleeping()) return "睡眠...";
    if (IsWorkCounting) return "劳作中";
    return isResting() ? "小憩..." : " 行走";           // with the space
}

int script_npc::GetBackTime() {
    const OfferDongFu* bounty = SD::OfferDic.find(npcAttribute->OfferId);
    if (!bounty) return npcAttribute->OfferId = 0;     // the table has it no more: she is at home
    const int away = disciple() ? bounty::minutesAway(*bounty, *disciple()) : bounty->RequireTime;
    // A bounty of 90 minutes with 60 passed gives 30, with 95 passed -5. At exactly 0 she still
    // counts as away, since step waits for a value below 0.
    return away - helper2::GetPassedTime(npcAttribute->SetOutTime);
}

hotelFunc* script_npc::home() const {
    const script_build* building = model().GetBuildById(npcAttribute->HotelSignId);
    return building ? building->object().get<hotelFunc>() : nullptr;
}

void script_npc::leaveHome() {
    if (const hotelFunc* old = home()) {
        // The bond is kept on both sides, so both are undone: the dwelling's list of owners here,
        // and her own sign below, even if the building is gone.
        old->record().HotelOwners.remove(npcAttribute->onlyId);
        if (old->record().npcOnlyid == npcAttribute->onlyId) old->record().npcOnlyid = 0;
    }
    npcAttribute->HotelSignId = 0;
    if (disciple()) disciple()->lastCalTime = {};      // else the time without a room would count as practice
}

void script_npc::leavePost() {
    const script_build* post = model().GetBuildById(npcAttribute->owerBuildId);
    // Clears the building's entry only if it is still hers, as somebody else may hold the post by
    // now.
    if (post && post->buildAttribute->npcOnlyid == npcAttribute->onlyId) post->buildAttribute->npcOnlyid = 0;
    npcAttribute->owerBuildId = 0;
    npcAttribute->workType = WORKTYPE::KONGXIAN;
}

// ---- Work --------------------------------------------------------------------------------------------------------------

void script_npc::setWorkTarget(Object* thing) {
    if (availableFunc) {
        availableFunc->MovingItemInterrupt();
        availableFunc->PartnerList.remove(this);
    }
    // A pause or meal left running would later call FindAvailableWork and throw the new target
    // away, and the old walk would end in the arrival callback of the former task.
    pause.stop();
    path->StopPath();
    availableFunc = nullptr;
    workProgressCount = 0;
    IsWorkCounting = isGotoSleepOrGotoEat = isRest = false;
    npcAttribute->WorkTargetSign = 0;
    // A new order wakes a sleeper at once, without the sleepSan that onHour gives for the hours in
    // bed.
    if (isSleeping()) npcAttribute->isSleeping = false, showBody(true);
    target = thing;                                    // before it is asked: some take only those who are bound for them
    if (thing) approach(*thing, Basefunc::GetAvailableFunc(thing, *this));
}

// Expects that the old work has been left already: it enters her on the new function's partner
// list but takes her off none.
void script_npc::approach(Object& thing, Basefunc* func) {
    target = thing;
    availableFunc = func;
    if (const auto* building = thing.get<script_build>()) npcAttribute->WorkTargetSign = building->buildAttribute->SignatureCode;
    // At its side or in front of it, where it is seen; those who work together stand apart.
    const Rect ground = thing.need<MapThing>().ground();
    const float side = object().position().x < ground.centre().x ? -1 : 1, reach = ground.width / 2 + 0.7f;
    // Those who joined before her decide the place: the first stands on the side she comes from,
    // the second on the far side, the third in front, and the fourth starts over. At a tree 2 wide
    // the first stands 1.7 from the centre. At a building everybody stands in front.
    const int place = func ? func->PartnerList.count() % 3 : 0;
    const Vec2 spot = thing.get<script_item>() ? ground.centre() + Vec2{side * 0.7f, 0}
                      : thing.get<script_build>() || place == 2 ? Vec2{ground.centre().x + side * 0.5f, ground.y - 0.7f}
                                                                : ground.centre() + Vec2{place ? -side * reach : side * reach, -0.2f};
    // She joins before she sets out, so whoever comes next already gets another place.
    if (func) func->PartnerList.add(this), func->ShowEmoji(*this);
    path->StartNewPath(spot, [this] {
        play("stand");
        isGotoSleepOrGotoEat = false;
        // The target may have vanished while she walked, hence the test; without a function left,
        // a resident pauses and searches anew.
        if (target) face(target->position().x - object().position().x);
        if (availableFunc) availableFunc->EventAfter(*this);
        else if (!isPlayer()) pause = pauseThenSearch();
    });
}

// Squared distances order things just as distances do. The question whether a thing fits is put
// only when it is nearer than the best so far; at equal distance the earlier in the list wins, and
// null means that none fits.
static Object* nearestOf(const auto& things, Vec2 from, auto fits) {
    Object* nearest = nullptr;
    float least = INFINITY;
    for (const auto& thing : things) {
        const float far = (thing->object().position() - from).squared();
        if (far < least && fits(*thing)) least = far, nearest = &thing->object();
    }
    return nearest;
}

Object* script_npc::nearestWork() const {
    const auto takesMe = [this](const MapThing& thing) { return Basefunc::takesWorker(&thing.object(), *this); };
    if (Object* building = nearestOf(model().BuildTempList, object().position(), takesMe)) return building;
    if (Object* pile = nearestOf(model().ItemDroppedTempList, object().position(), takesMe)) return pile;
    return nearestOf(model().ResourceTempList, object().position(), takesMe);
}

void script_npc::FindAvailableWork(bool pickLastCooperFirst) {
    if (isCollapsed()) return;
    const Ref<Object> last = target;
    play("stand");
    // Comes before the search, because a building site refuses anybody whose IsWorkCounting is
    // still set; last keeps the old target, which this clears.
    setWorkTarget(nullptr);
    if (isPlayer()) return;
    if (isAway()) return showBody(false);
    if (Object* work = pickLastCooperFirst && Basefunc::takesWorker(last.get(), *this) ? last.get() : nearestWork()) return setWorkTarget(work);
    NewEmoji("xiuxi");
    WalkRest();
}

void script_npc::WalkRest() {
    setWorkTarget(nullptr);
    if (isCollapsed()) return;
    if (isAway()) return showBody(false);
    if (isPlayer()) return play("stand");
    const Vec2 spot = home() ? helper2::GetSpace(home()->object().position(), 5, 10) : helper2::GetSpace(object().position(), 10, 15);
    // Strolling and searching alternate: the pause ends in FindAvailableWork, which comes back
    // here as long as there is no work.
    path->StartNewPath(spot, [this] { play("stand"), pause = pauseThenSearch(); });
}

void script_npc::makeWay(const Rect& ground) {
    constexpr float kApart = 0.8f;
    const Vec2 at = object().position(), before{at.x, ground.y - kApart};
    if (!ground.contains(at) || !npcAnime->running() || path->walking() || CarriedItem) return;  // the hidden, and those on their way, get out by themselves
    if (isResting()) {                                 // put aside, and goes on resting
        // She is moved directly, as setWorkTarget would stop the meal that runs in pause. Without
        // a way out she stays where she is.
        if (const List<Vec2> way = model().grid.plan(at, before); !way.empty()) object().setPosition(way.back());
        return;
    }
    setWorkTarget(nullptr);
    path->StartNewPath(before, [this] {
        play("stand");
        if (!isPlayer()) pause = pauseThenSearch();
    });
}

Task script_npc::pauseThenSearch() {
    co_await seconds(7);
    FindAvailableWork(true);
}

void script_npc::startWork(std::string_view animation, int ability) {
    // At SpeedMultiply 1, level 1 plays at 2.16 and level 5 at 3.6 times the normal pace.
    play(animation, SpeedMultiply * 1.2f * (float(npcAttribute->Abilitys[ability]) * 0.3f + 1.5f));
    SetWorkState(true);
}

void script_npc::step() {
    placeName();
    if (isAway() && GetBackTime() < 0) npcAttribute->OfferId = 0;
    if (path->walking()) face(path->heading().x);
    if (CarriedItem) CarriedItem->object().setPosition(object().position() + Vec2{npcAnime->flipX ? -0.6f : 0.6f, -0.02f});
    if (!IsWorkCounting || !availableFunc) return;
    const int ability = availableFunc->WorkId;
    // By day and at SpeedMultiply 1, level 1 gains 1.8 strokes a second and level 5 gains 3; at
    // night these fall to 1.08 and 1.8. As power doubles with each level as well, a level counts
    // far more than this rate alone suggests.
    workProgressCount += (model().isNight() ? 0.6f : 1) * SpeedMultiply * Time::kStep * (0.3f * float(npcAttribute->Abilitys[ability]) + 1.5f);
    if (workProgressCount <= 1) return;
    workProgressCount = 0;                             // what is beyond 1 is lost
    availableFunc->UpdateProgress(power(ability));
}

// ---- Needs -------------------------------------------------------------------------------------------------------------

void script_npc::onHour(int hour) {
    constexpr int kMeal = 1, kSleeps = 2;              // in her plan of the day; at 6 only who is up already has a meal
    constexpr int kSoundSleep = 81, kSmallAppetite = 82;  // nodes of research, not open yet
    constexpr int kSleepAnHour = 6;                    // what an hour in bed restores; the panel of a dwelling (hotelFunc) tells it too
    NpcAttribute& own = *npcAttribute;
    const int plan = hour < own.timeLine.count() ? own.timeLine[hour] : 0;
    if (isSleeping()) {
        // Leaves before the losses at the end, so neither need falls while she sleeps on.
        if (plan == kSleeps) return void(++own.sleepHours);
        own.isSleeping = false;
        // If she is asleep before 23 and her plan has her sleep through 5, she counts 7 hours and
        // gets 42 on waking at 6, from which this hour's loss is still taken. Less than one full
        // hour counts as one.
        addsleepSan(float(kSleepAnHour * std::max(own.sleepHours, 1)));
    } else if (!isAway() && !isCollapsed()) {
        if (plan == kSleeps && home()) goToBed();
        if (plan == kMeal) goToEat();
    }
    if (!npcAnime->running() && !isAway()) FindAvailableWork(true);  // still hidden: she has just woken or come back
    addeatSan(-cave::hungerDrop(own.eatSan) * (cave::hasStudyTreePoint(model().data, kSmallAppetite) ? 0.9f : 1));
    addsleepSan(cave::hasStudyTreePoint(model().data, kSoundSleep) ? -2.7f : -3);
}

void script_npc::goToBed() {
    Log::debug(npcAttribute->Name + "开始睡觉");
    setWorkTarget(nullptr);
    // Set after setWorkTarget, which clears it, and keeps isFreeFor from giving her away on the
    // road. For the same reason approach is called directly, with the home's own function.
    isGotoSleepOrGotoEat = true;
    npcAttribute->sleepHours = 0;
    approach(home()->object(), home());
}

// At the nearest canteen, else where she stands. Who has a post or her hands full eats without a break.
void script_npc::goToEat() {
    if (CarriedItem || npcAttribute->owerBuildId >= 1) return NewEmoji("chifan");
    const Ref<Object> work = target;
    setWorkTarget(nullptr);
    isGotoSleepOrGotoEat = true;
    const Object* canteen = nearestOf(model().BuildTempList, object().position(), [](const script_build& one) {
        return one.finished() && (one.buildId == cave::kLowCanteen || one.buildId == cave::kHighCanteen);
    });
    if (!canteen) return void(pause = haveMeal(work));
    // The id fixes her seat: 9 gives seat 3, which is 0.6 right of the door and 1.2 below it. Odd
    // seats form a second row, and ids 6 apart share a seat.
    const int seat = npcAttribute->onlyId % 6;
    path->StartNewPath(canteen->need<MapThing>().door() + Vec2{float(seat) * 1.2f - 3, -0.6f - float(seat % 2) * 0.6f}, [this, work] { pause = haveMeal(work); });
}

// A meal is a break and no more: it changes neither her eatSan, which only a collapse fills again, nor the satiety that all share
// (PlayerData::nutritiveValue), with which jobs are paid.
Task script_npc::haveMeal(Ref<Object> work) {
    isRest = true;
    play("chifan");
    for (int helping = 0; helping < 2; ++helping) {
        NewEmoji("chifan");
        co_await seconds(2);
    }
    // Put back as target so that FindAvailableWork sees it as the last work and returns her to it,
    // if it still takes her.
    target = work;
    FindAvailableWork(true);
}

void script_npc::addeatSan(float num) {
    npcAttribute->eatSan = clamp(npcAttribute->eatSan + num, 0.f, kFullNeed);
    needsChanged();
}

void script_npc::addsleepSan(float num) {
    npcAttribute->sleepSan = clamp(npcAttribute->sleepSan + num, 0.f, kFullNeed);
    needsChanged();
}

void script_npc::needsChanged() {
    // Neither need goes below 0, so San is 0 only when both are. With eatSan at 0 and sleepSan at
    // 30 she has 30 left, which merely shows her as tired.
    npcAttribute->San = npcAttribute->eatSan + npcAttribute->sleepSan;
    if (isCollapsed()) {
        // The hourly losses go on while she lies there, and without this test each would start the
        // collapse afresh.
        if (!fall.running()) fall = collapse();
        return;
    }
    SpeedMultiply = 1;                                 // the haste of UnlockAllBuild ends here
    if (npcAttribute->San <= kTired) NewEmoji("pilao");
}

Task script_npc::collapse() {
    setWorkTarget(nullptr);
    play("yundao");
    co_await seconds(1);
    play("lay");
    co_await seconds(7);
    play("chifan"), NewEmoji("chifan");
    co_await seconds(2);
    npcAttribute->eatSan = npcAttribute->sleepSan = kFullNeed;
    // San has to rise before the next call, as FindAvailableWork turns back anybody who is still
    // collapsed.
    npcAttribute->San = 2 * kFullNeed;
    FindAvailableWork(true);
}

// ---- Body --------------------------------------------------------------------------------------------------------------

void script_npc::play(std::string_view animation, float speed) {
    npcAnime->timeScale = speed;
    // A running animation isn't started again, yet it does take on the new speed set above.
    if (!npcAnime->isPlaying(animation)) npcAnime->play(animation, 0);
}

void script_npc::face(float towardsX) {
    if (std::fabs(towardsX) > 0.05f) npcAnime->flipX = towardsX < 0;
}

void script_npc::NewEmoji(std::string_view name) {
    if (isAway()) return;
    emoji->picture = Picture("img_dongfu_emoji_" + std::string(name));
    // The fade of the previous emoji would otherwise go on and hide the new one too early.
    stopTweens(emoji->object());
    emoji->setAlpha(1);
    fadeTo(emoji->object(), 0, 0.4f).delay(2.2f);
}

// Below the names of those who stand there already.
void script_npc::placeName() {
    constexpr Vec2 kRoom{1.6f, 0.5f};
    float y = -0.45f;
    const auto makeWayFor = [&](const script_npc& other) {
        const Vec2 apart = other.label->object().position() - object().position();
        const bool meets = other.label->object().shown() && std::abs(apart.x) < kRoom.x && std::abs(apart.y - y) < kRoom.y;
        // A name at -0.45 on the same spot pushes hers down to -0.95, one row lower.
        if (meets) y = apart.y - kRoom.y;
    };
    if (!isPlayer()) makeWayFor(*model().Player);
    for (const Ref<script_npc>& other : model().NpcTempList) {
        // Only names earlier in the list push hers, so two never drive each other down; the
        // player's gives way to none.
        if (isPlayer() || other.get() == this) break;
        makeWayFor(*other);
    }
    label->object().setLocalPosition({0, y});
}

// Hides the figure and the name but not this component's object, so step can still notice the end
// of a bounty.
void script_npc::showBody(bool shown) {
    npcAnime->object().activate(shown);
    label->object().activate(shown);
}
