/*
 * Runs a visit to an area of the herb valley, from loading earlier progress to carrying the finds
 * home. Growing points draw their ids from Register(), which also counts what is left to gather;
 * FinishCollectPoint() lowers the counts, and OnComplete() opens the boss's doors and the way out.
 * Progress and finds stay in this object until carryHome() writes them to the save in one go. The
 * shield, the layered music and the helpers at the end are used by the things of the valley during
 * the visit.
 */
#include "modes/herbs/CollectCopyManager.h"
#include "battle/flow/HeroLight.h"
#include "battle/flow/Places.h"
#include "battle/hero/CharacterArmatureAnimtion.h"
#include "battle/hero/CharacterInput.h"
#include "battle/skills/simpleButtleControll.h"
#include "core/SceneController.h"
#include "core/pure/Packed.h"
#include "core/widgets/Dialogs.h"
#include "engine/object/Strides.h"
#include "state/service/CaiLiaoCtrl.h"
#include "state/service/Rewards.h"

using namespace dungeon;

static const Registered<CollectCopyManager> entry("CollectCopyManager");
static const Registered<CollectCopyShield> shield("CollectCopyShield");
static const Registered<CollectCopyAudio> audio("CollectCopyAudio");

// Whether a herb counts among the better kinds, which the arrow points to.
static bool isPlus(CollectPointType type) { return type != CollectPointType::Normal && type != CollectPointType::Enemy; }

namespace {

// Shut while the boss fights.
class BossDoor : public ValleyThing {
public:
    bool isShowBox = false;            // shut before that fight, too
    Ref<Object> box, inside;           // the second lies on the boss's side, along the x axis
    FIELDS(isShowBox, box, inside)
    void Init() override { box->activate(isShowBox && !valley().isComplete); }
    void OpenDoor() { box->activate(false); }

    // The door takes the hero in with it, and a fall brings him back to life inside.
    void CloseDoor() {
        box->activate(true);
        // From now on a fall must not bring him back outside a shut door.
        valley().savePos = inside->position();
        // Measured along the door's own x axis, so it works for a door turned any way. A hero at
        // 0.4 is still in the doorway or before it and is moved inside; one at 3 stays where he
        // is.
        if (object().toLocal(heroPlace()).x < 1) fight().player->setPosition(inside->position());
    }
};
const Registered<BossDoor> door("BossDoor");

}  // namespace

// ---- A visit -------------------------------------------------------------------------------------------------------

void CollectCopyManager::Init(int fightSceneId) {
    HerbField::Init(fightSceneId);
    // Has to come before the start place is chosen and before the things are set up: both depend
    // on isComplete, and Register() needs copyData and the points gathered earlier.
    LoadCopyData();
    // Into an explored area he comes at the boss's place.
    savePos = isComplete ? bossStart(fight().curStage()) : heroStart(fight().curStage());
    fight().player->setPosition(savePos);
    lightPoison();
    poison.bossPoisons = [this]() -> const PoisonCycle::Poisons* {
        // Asked anew at each call, as the boss may come or go. any_cast on a pointer gives null
        // when the entry is missing or holds another type, so a boss without poisons is no error.
        return HasBoss() ? std::any_cast<PoisonCycle::Poisons>(bossStatus->Params.find("Poisons")) : nullptr;
    };
    object().eachBelow<ValleyThing>([](ValleyThing& thing) { thing.Init(); });
    // Herbs still growing and those gathered on earlier visits must add up to the row's number,
    // for example 12 and 8 to 20. A mismatch is only logged and the visit goes on.
    if (const int here = herbsHere() + herbsGathered(*copyData); here != copyData->Herbs)
        Log::error(copyData->Name + " has " + std::to_string(here) + " herbs, and its row tells another number");
    if (game.danyaoSys.isStudyShield) learnShield();
    copyAudio->Init();
    pointer = FactroyManager::CreactFightMapPrefab("UI_CollectPointer");
    // Comes last, because it shows the counts that the things have built up while being set up.
    SetCopyUI();
}

void CollectCopyManager::LoadCopyData() {
    copyData = &SD::collectCopyData_Dic.at(game.selectStageID);
    // The key is recordOf() and not the area's id; carryHome() has to write under the same key, or
    // the gathered herbs would grow again.
    CollectPointDic = game.danyaoSys.collectPoint_Dic.get(recordOf(*copyData), {});
    isComplete = game.danyaoSys.collectCopyComplete_Dic.has(copyData->id);  // also when the entry holds false
}

// What still lies about is his as well: it grows nowhere again.
Dict<int, ItemInfo> CollectCopyManager::finds() const {
    Dict<int, ItemInfo> all = itemDic;
    for (const Object* thing : GameObjectPool::instance->FindActiveObject("itemDrop")) {
        const ItemDrop& drop = thing->need<ItemDrop>();
        // A kind he doesn't hold yet starts from an empty entry with count 0. Three in the bag and
        // two on the ground give 5. Drops other than items are passed over.
        if (drop.thistype == dropType::item) all[drop.thiszbid] = {drop.thiszbid, all[drop.thiszbid].itemCount + drop.itemCount};
    }
    return all;
}

void CollectCopyManager::SetCopyUI() {
    hud().btnExitCollect->object().activate(isComplete);
    hud().btnBagCollect->object().activate(true);
    hud().panelCollectPointCount->activate(true);
    hud().freshCollectPoint(normalCount, plusCount);
    for (const Ref<Button>& unused : {hud().btnShenBing, hud().btnHeroSkill1, hud().btnSpeed}) unused->object().activate(false);
}

// The hero's light flickers while the poison blows.
void CollectCopyManager::lightPoison() {
    constexpr float kReach = 19, kDusk = 0.25f, kGloom = 0.6f;  // radius; darkness outside it, usually and in poison
    const Ref<HeroLight> light = fight().playerLight;
    // Starts a named change of one value of the light. dims() and brightens() use the same names,
    // so that the later one takes over from the one still running. The light is captured by value,
    // as the closures outlive this function.
    const auto turn = [light](const char* name, float HeroLight::*value, float to, float seconds) {
        return numberTo(light->object(), name, [=] { return (*light).*value; }, to, seconds, [=](float now) { (*light).*value = now; });
    };
    light->radius = kReach;
    light->falloffIntensity = kDusk;
    poison.dims = [=](float life) {
        // With a life of 6 s one pass takes 2 s, so four passes would last 8 s, longer than the
        // poison itself.
        turn("reach", &HeroLight::radius, kReach / 2, life / 3).loops(4);  // until brightens() ends it
        turn("dark", &HeroLight::falloffIntensity, kGloom, life / 3);
    };
    poison.brightens = [=] { turn("reach", &HeroLight::radius, kReach, 0.5f), turn("dark", &HeroLight::falloffIntensity, kDusk, 1); };
}

int CollectCopyManager::Register(const Ref<Object>& point, int ownerStageId, CollectPointType type) {
    // The id about to be given is tested against the saved ones. A gathered point, or one of
    // another area, isn't counted but still uses up its id: after id 3 comes 4 either way. Saved
    // progress therefore fits only while the points register in the same order on each visit.
    if (ownerStageId == copyData->id && !HasCollect(points)) {
        ++(isPlus(type) ? plusCount : normalCount);
        if (isPlus(type)) targets.add(point);
    }
    return points++;
}

void CollectCopyManager::FinishCollectPoint(const CollectionPointData& pointData, const Ref<Object>& go) {
    // A second report of the same point must change nothing, or the counts would fall too low and
    // the area might be completed early.
    if (HasCollect(pointData.id)) return Log::error("存在已完成的采集点 ID:" + std::to_string(pointData.id));
    CollectPointDic.set(pointData.id, pointData);
    // Herbs of the other area on this map were never among those to find.
    if (pointData.ownerStageId == copyData->id) --(isPlus(pointData.pointType) ? plusCount : normalCount);
    // Normal herbs are never among the targets, so a failed removal is worth a note only for the
    // better kinds.
    if (!targets.remove(go) && isPlus(pointData.pointType)) Log::debug("收集了不存在的采集点:" + go->name());
    hud().freshCollectPoint(normalCount, plusCount);
    // Normal herbs may be left standing. Gathering one of them after the last better herb comes
    // through here again, which OnComplete() bears.
    if (CollectCopyType(copyData->CopyType) == CollectCopyType::Collect && plusCount == 0) OnComplete();
}

void CollectCopyManager::OnGetItem(const ItemInfo& item) {
    ItemInfo& held = itemDic[item.itemId];
    // The bag is told the new total and not the gain: 3 held and 2 picked up are passed on as 5.
    held = {item.itemId, held.itemCount + item.itemCount};
    hud().freshCollectBag(held);
}

void CollectCopyManager::learnShield() {
    if (playerShield) return;
    playerShield = fight().player->add<CollectCopyShield>();
    playerShield->Init();
}

void CollectCopyManager::setBossDoors(bool shut) {
    object().eachBelow<BossDoor>([shut](BossDoor& one) { shut ? one.CloseDoor() : one.OpenDoor(); });
}

void CollectCopyManager::OnComplete() {
    // May be reached more than once in a visit. The exchange lets the tip appear the first time
    // only; the steps below do no harm when repeated.
    if (!std::exchange(isComplete, true)) showTips("此地已探明，随时可以带着药材离开");
    setBossDoors(false);
    hud().btnExitCollect->object().activate(true);
}

// What he has gathered beyond the room in his bag.
static std::string surplusOf(const Dict<int, ItemInfo>& gathered) {
    // With 12 gathered and room for 10, the text names the herb with ×2. An empty text means that
    // everything fits, and OnClickExitCopy() then leaves without asking.
    std::string names;
    for (const auto& [id, item] : gathered)
        if (const int more = item.itemCount - CaiLiaoCtrl::roomFor(id); more > 0) names += (names.empty() ? "" : "、") + SD::Item_Dic.at(id).name + "×" + std::to_string(more);
    return names;
}

void CollectCopyManager::OnClickExitCopy() {
    if (!isComplete || left) return;
    const std::string surplus = surplusOf(finds());
    if (surplus.empty()) return carryHome();
    // The answer comes later, when this object may be gone, so the callback tests its reference
    // first.
    showConfimPanel("材料袋已满，装不下" + surplus + "。多出的替你收着，照样可用，用去之前不再添新。现在离开吗？", [self = Ref(this)] { if (self) self->carryHome(); });
}

// The areas that open to him once this one is explored.
static std::string opensAfter(const CollectCopyData& area) {
    std::string names;
    // An area whose required level he hasn't reached is left out, even though this one was its
    // last other condition.
    for (const auto& [id, next] : SD::collectCopyData_Dic)
        if (next.PreLevel == area.id && id <= kLastOpen && game.lv >= next.LimitLevel) names += (names.empty() ? "" : "、") + next.Name;
    return names;
}

void CollectCopyManager::carryHome() {
    // The flag is set before anything is paid, so a second tap or answer can't bring the same
    // goods home twice.
    if (std::exchange(left, true)) return;
    DanYaoSystem& saved = game.danyaoSys;
    List<ItemInfo> goods;
    for (const auto& [id, item] : finds()) goods.add(item);
    // Read before the entry is set to true below; afterwards no area would count as newly opened.
    // An entry that holds false still leads to the message, though LoadCopyData() takes it for
    // explored.
    const std::string opened = saved.collectCopyComplete_Dic.get(copyData->id, false) ? "" : opensAfter(*copyData);
    // Runs once the valley is gone, so it captures its own copies and nothing of this object.
    SceneController::tellAtHome = [goods = Helper::packed(goods), opened] {
        if (!goods.empty()) showGetItem(goods);
        if (!opened.empty()) showTips("百草谷可去新的地方：" + opened);
    };
    saved.isStudyShield = bool(playerShield);
    saved.collectCopyComplete_Dic[copyData->id] = true;
    saved.collectPoint_Dic[recordOf(*copyData)] = CollectPointDic;
    bringHome(goods);
    SaveDanYaoSystem();
    hud().btnExitCollect->object().activate(false);
    hud().btnBagCollect->object().activate(false);
    leave();
}

// One arrow, in the one of eight directions that leads best to the nearest herb of the better kinds.
void CollectCopyManager::lateFrame() {
    constexpr Vec2 kEllipse{10.5f, 6};                 // half axes, around the hero: the arrow stands on it
    if (!pointer || left) return;
    pointer->activate(!targets.empty());
    // Past this point there is at least one target, which the search for the nearest one needs
    // before its result is dereferenced.
    if (targets.empty()) return;
    const Vec2 way = (*std::ranges::min_element(targets, {}, [](const Ref<Object>& one) { return (one->position() - heroPlace()).length(); }))->position() - heroPlace();
    // A herb at 100° gives 100 / 45 = 2.2, rounded to 2, so the arrow points to 90° and stands at
    // (0, 6) from the hero. At 0° it stands at (10.5, 0).
    const Vec2 eighth = Vec2::towards(45 * std::round(way.degrees() / 45));
    Strides::follow(*pointer, *fight().player, eighth * kEllipse);
    pointer->setRight(eighth);
}

// ---- Shield --------------------------------------------------------------------------------------------------------

void CollectCopyShield::Init() {
    look = showEffect("UI_CollectShield", object().position());
    look->moveTo(&object());
}

void CollectCopyShield::OnDamageToShield(float damage) {
    isBeHit = true;
    // Each hit starts the wait for recovery from the beginning and stops a recovery under way.
    restoreSpeed = RestoreTimer = 0;
    // Damage beyond what is left doesn't count against the shield: 10 points hit by 25 become 0.
    // The floor is exactly 0, so the comparison below can use ==.
    currentShield = std::max(0.0f, currentShield - damage);
    if (currentShield == 0) showEffect("tx_ziyuanben_danyao_hero_hudun_1_3", object().position() + Vec2{0, 1}, 1);
}

void CollectCopyShield::step() {
    constexpr float kWeak = 30;                        // points from which the shield looks damaged
    // Two phases: after a hit the timer runs up to RestoreTime, and from the next step on the
    // shield fills at restoreSpeed until maxShield.
    if (!isBeHit) currentShield = std::min(maxShield, currentShield + Time::delta() * restoreSpeed);
    else if ((RestoreTimer += Time::delta()) >= RestoreTime) isBeHit = false, restoreSpeed = restoreBase;
    if (!look) return;
    partOf<Sprite>(*look, "bar").fill = currentShield / maxShield;
    // Both signs show only during the wait after a hit: at 31 points the strong one, at 30 the
    // weak one, at 0 neither.
    nodeBelow(*look, "strong").activate(isBeHit && currentShield > kWeak);
    nodeBelow(*look, "weak").activate(isBeHit && currentShield > 0 && currentShield <= kWeak);
}

// ---- Music ---------------------------------------------------------------------------------------------------------

void CollectCopyAudio::Init() {
    // Ends a BossStart() still waiting for its first piece to finish, which would otherwise start
    // the second one after this reset.
    stopTasks();
    boss = false, heard = 0;
    for (const Ref<Sound>& one : bossSource) one->stop();
    const auto start = [](Sound& one) { one.volume = 0, one.play(); };
    start(*baseSource);
    // The layers start together and play on silently, so they keep in step; frame() merely decides
    // which of them is heard.
    for (const Ref<Sound>& layer : sources) start(*layer);
}

Task CollectCopyAudio::BossStart() {
    boss = true;
    bossSource[0]->play();
    // Waits in real seconds, because the music doesn't follow the game's speed: the second piece
    // has to join on where the first ends.
    co_await realSeconds(float(Sound::length(bossSource[0]->clip)));
    bossSource[1]->play();
}

void CollectCopyAudio::frame() {
    constexpr float kBoss = 0.3f;                      // its music's share of the full volume
    // `loud` is 1 or 0, and `change` is this frame's share of the fade: with a fade of 2 s and a
    // frame of 0.02 s the volume moves by 0.01. As `loud` is also the upper limit, switching the
    // sound off silences everything at once, while switching it on fades in.
    const float loud = game.shenyinSet == 1, change = Time::delta() / fadeDuration;
    const auto fade = [=](Sound& one, bool in) { one.setVolume(std::clamp(one.volume + (in ? change : -change), 0.0f, loud)); };
    fade(*baseSource, !boss);
    for (int i = 0; i < sources.count(); ++i) fade(*sources[i], i == heard && !boss);
    for (const Ref<Sound>& one : bossSource) one->setVolume(kBoss * loud);
}

// ---- What the valley's things share --------------------------------------------------------------------------------

namespace dungeon {

void allowControl(bool allowed) {
    CharacterInput& input = fight().player->need<CharacterInput>();
    // The stick is released first, so that a movement already begun doesn't go on while control is
    // off.
    if (!allowed) input.JoystickMoveEnd();
    input.isAllowControl = allowed;
}

bool heroStandsAt(const Object& thing) {
    // Outside a visit `current` is null, and the test stops there before it touches the hero. A
    // dead hero stands nowhere.
    return HerbField::current && hero().HP > 0 && thing.need<Collider>().overlaps(fight().player->need<Collider>());
}

Ref<Button> showInteractButton(std::string_view picture, std::string words) {
    Object& made = addCell("InteractBtn", hud().object());
    made.moveToIndex(hud().btnBagCollect->object().index());   // below the panels
    partOf<Image>(made, "icon").setPicture(picture);
    partOf<Text>(made, "words").set(std::move(words));
    return partOf<Button>(made, "btn");
}

monsterStatus& callMonster(int id, Vec2 at) {
    Object* made = fight().freshMonsterOnPostion({}, id, at, fight().player.get());
    if (!made) throw Failure("the valley's monster " + std::to_string(id) + " has no template");
    monsterStatus& unit = made->need<monsterStatus>();
    unit.canBack = false;
    return unit;
}

Wait playOnce(monsterStatus& unit, std::string_view animation) {
    // The name is replaced before it is used, so the wait returned below has the length of the
    // animation really played.
    if (!unit.characteAnimation->has(animation)) animation = "appear";
    unit.characteAnimation->RemoveDBEventListener();
    unit.characteAnimation->PlayeAnimtion3(animation, 1);
    return seconds(unit.characteAnimation->armatureComponent->length(animation));
}

void swallowBullet(const Touch& touch) {
    // Both conditions are needed: other objects on the hero's skill layer, without
    // simpleButtleControll, pass through.
    if (touch.object().layer == On::PlayerSkill && touch.object().get<simpleButtleControll>()) FactroyManager::Despawn(touch.object());
}

Task lookAt(Component&, Ref<Object> target, float travel) {
    allowControl(false);
    fight().setCVFollowLight(19, travel / 4, true);  // 19: as wide as the hero's own light (kReach)
    fight().setCVFollow(target, travel);
    // Two seconds to look after the camera has arrived. With a travel of 1 s the hero can't be
    // steered for 1 + 2 + 1 = 4 s in all.
    co_await seconds(travel + 2);
    fight().setCVFollow(fight().followCM, fight().player, travel);
    Log::debug("正在等待重置观察");
    co_await seconds(travel);
    fight().setCVFollowLight(0, travel / 4, false);
    allowControl(true);
    Log::debug("重置观察");
}

}  // namespace dungeon
