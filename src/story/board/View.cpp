/*
 * Shows a visit to the story board and passes the player's taps on to it. BoardScene loads the
 * bundle and then adds the board; View::started() reads the script, creates the Controller and
 * lays the map, and begin() plays the entrance before taps on the map count. From then on control
 * runs both ways: taps call the Controller, which answers through the BoardStage methods such as
 * newText() and talkClosed(). What can be read off the visit, such as options, health and objects,
 * frame() compares and updates instead. wordsAt and optionsAt hold back taps and choices until the
 * words are there.
 */
#include "story/board/View.h"
#include "config/C.h"
#include "core/Bundle.h"
#include "core/SceneController.h"
#include "core/widgets/Dialogs.h"
#include "core/widgets/Lists.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/object/Time.h"
#include "engine/object/Tween.h"
#include "state/GameRuning.h"
#include "story/board/Presentation.h"

static constexpr float kWindowFade = 0.5f;             // s

namespace {
// The scene "1": holds the board's bundle as long as it lasts.
struct BoardScene : Component {
    Bundle bundle;
    void started() override { open(); }
    void destroyed() override { bundle.unload(); }
    Task open() {
        Time::setScale(1);
        // The member takes the bundle before the wait, so destroyed() can unload it even if the
        // scene ends during loading. The board is added only after loading has succeeded.
        bundle = Bundle::open(C::AB_SHIYAOCUN);
        if (co_await bundle.loading()) addCell("storyBoard", object());
        else SceneController::GoToSceneByName("Stage");
    }
};
}
static const Registered<BoardScene> sceneEntry("BoardScene");
static const Registered<View> entry("View");

void View::started() {
    // Wired before the script is read, so the way out also works when loading fails.
    buttonExit->onTap([this] { showConfimPanel("离开后，本章将从头开始。确定离开吗？", [self = Ref<View>(this)] { self->leave(); }); });
    try {
        script = BoardScript::loadFromAB_Dialog(Model::mapId);
        // The last step that can throw here: after a failure visit stays empty, and frame()
        // returns at once.
        visit.emplace(script, Model::mapConfigDic.at(Model::mapId), Model::getChapterData(), player, static_cast<BoardStage&>(*this));
    } catch (const std::exception& failure) {
        Log::error(std::string("exception:") + failure.what());
        return showMessage(std::string("steps error:") + failure.what());
    }
    text_mapName->set(visit->map.MapName);
    name_playerObj->set(visit->map.PlayerName);
    image_playerObj->setPicture(visit->map.PlayerPic);
    text_boxName->shows([this] { return visit->chapter->curBox; });
    text_hp->shows([this] { return std::to_string(visit->health()) + "/100"; });
    // The bar starts at the stored health, 80 giving 0.8, and does not run up from elsewhere in
    // the first frames.
    slider_hp->value = float(visit->chapter->HP) / 100;
    image_dialogbox->onTap([this] {
        if (visit->options.empty() && Time::now() >= wordsAt) StartTempDia("");  // a double tap skips no line
    });
    map->lay(*visit);
    begin();
}

Task View::begin() {
    co_await map->fallToBox();
    co_await setUI();
    // The exchange empties game.battleDesc, so a battle's outcome is taken up once and not again
    // at the next start. This comes before refresh(), which lands on the box with the outcome
    // already known to the visit.
    visit->resumeAfterBattle(std::exchange(game.battleDesc, {}), game.ifBossDie);
    map->refresh(true);                // the record tells where he is
    map->lock_click = false;
}

// The panels wait beyond the edges until the piece has landed, and are there before the first words.
Task View::setUI() {
    constexpr float kSeconds = 0.7f;
    moveLocalTo(*playerObj, {20, 20}, kSeconds).ease(Ease::OutSine);
    moveLocalTo(*eventRecord, {-20, 20}, kSeconds).ease(Ease::OutSine);
    // All three tweens start together and last 0.7 s, so waiting for this one covers the others.
    co_await fadeTo(*text_mapName->object().parent(), 1, kSeconds).ease(Ease::OutSine);
}

void View::frame() {
    if (!visit) return;
    dialogBox->activate(visit->talking);
    mark->activate(visit->options.empty());
    // newSelect() runs once per choice, because it makes the group active and the test below then
    // fails. newText() hides the group, so the next choice builds its buttons afresh.
    if (visit->options.empty()) selectGroup->activate(false);
    else if (Time::now() >= optionsAt && !selectGroup->active()) newSelect();
    // Moves by at most the frame's seconds, a full bar per second: from 0.8 to 0.5 takes 0.3 s.
    slider_hp->value += std::clamp(float(visit->health()) / 100 - slider_hp->value, -Time::delta(), Time::delta());
    listObjects();
}

// ---- Dialogue ----------------------------------------------------------------------------------------------------------

void View::StartTempDia(const std::string& expression) {
    Log::debug("开始剧情+" + expression);
    // Portraits are forgotten before the visit speaks, since newText() adds to what they hold. A
    // chosen option calls visit->choose() directly and so keeps them, which lets the answer stand
    // opposite the question.
    dialogBoxClear();
    if (expression.empty()) visit->next();
    else visit->runSentence(expression);
}

void View::dialogBoxClear() { portraits[0] = portraits[1] = ""; }

void View::newText(const std::string& text, const std::string& picture) {
    const bool shows = picture.starts_with("story_scene_");  // a scene, not a speaker
    const std::string charaPic = shows ? "" : picture;
    scene->object().activate(shows);
    if (shows) scene->setPicture(picture);
    // Both a picture and a colon are needed. "Li：Hello" with a picture shows Li on the plate and
    // Hello as words; without one the whole text is shown, colon included.
    const bool named = !charaPic.empty() && syntax::has(text, "：");  // "name：words"
    speaker->activate(named);
    text_speaker->set(syntax::split(text, "：")[0]);
    constexpr float kBeforeOptions = 0.5f;             // s
    wordsAt = Time::now() + helper::displayText(*text_dialogbox, named ? syntax::argumentOf(text) : text);
    optionsAt = wordsAt + kBeforeOptions;
    selectGroup->activate(false);
    itemView->activate(false);
    helper::fadingSet(*mainWindow, false, kWindowFade);
    // Needed for a scene, because showPortrait() with an empty name would clear the left side
    // only.
    if (shows) dialogBoxClear();
    showPortrait(charaPic);
}

// A portrait shows people down to the waist; beasts stand whole on the sheet with the words.
static void dress(Image& image, const std::string& picture) {
    constexpr Vec2 kPerson{700, 1000}, kBeast{380, 380};
    const bool beast = picture.starts_with("whole:");
    Area& area = areaOf(image.object());
    // Set on each call, as the same Image may show a person now and a beast next.
    area.size = beast ? kBeast : kPerson;
    area.position.y = beast ? kBeast.y / 2 : -10;
    image.object().areaChanged();
    image.setPicture(picture);
}

// The speaker who answers a choice stands opposite the one who asked. There are two places: a third speaker on one page has no portrait.
// Words without a speaker clear the left portrait alone.
void View::showPortrait(const std::string& charaPic) {
    // On an empty page A goes left and B, who answers, right; when A speaks again, A is found on
    // the left. A third speaker C gets side 1 for the name plate, but B's picture stays there, and
    // both portraits are dimmed. If the left is empty and B still stands on the right, B stays on
    // the right.
    const bool stays = portraits[0] == charaPic || (portraits[0].empty() && portraits[1] != charaPic);
    const int own = charaPic.empty() || stays ? 0 : 1;
    if (charaPic.empty() || portraits[own].empty()) portraits[own] = charaPic;
    for (const int side : {0, 1}) {
        Image& image = side == 0 ? *image_chara1 : *image_chara2;
        image.object().activate(!portraits[side].empty());
        if (!portraits[side].empty()) dress(image, portraits[side]);
        image.tint = portraits[side] == charaPic ? kWhite : Colour{0.5f, 0.5f, 0.5f, 1};
    }
    constexpr float kFromEdge = 190;
    Area& plate = areaOf(*speaker);
    plate.anchorLow = plate.anchorHigh = {float(own), 1};
    // The plate hangs from the upper corner on the speaker's side, 190 inwards: the right side
    // therefore needs the minus.
    plate.position.x = own == 0 ? kFromEdge : -kFromEdge;
    speaker->areaChanged();
}

void View::newSelect() {
    selectGroup->activate(true);
    // index lives in the handler and counts the buttons as they are filled. Each button keeps its
    // own copy in chosen, the position that choose() expects, so the list must be filled in the
    // order of visit->options.
    fillList<Button>(*selectGroup, "boardOption", visit->options, [this, index = 0](Button& button, const syntax::Pair& option) mutable {
        partOf<Text>(button.object(), "name").set(option.key + (visit->mayExhaust(option.number) ? "（恐耗尽气血）" : ""));
        button.object().need<Image>().setPicture(index == 0 ? "answer_plate_2" : "answer_plate_1");
        button.onTap([this, chosen = index++] { visit->choose(chosen); });
    });
}

// ---- Objects and bag ---------------------------------------------------------------------------------------------------

// People and beasts show their face in a tile, things themselves.
static std::string tileOf(const std::string& img) {
    if (!img.starts_with("whole:")) return text::replaced(img, "npc_pic", "npc_head");
    // "whole:12" has no skin and becomes "face:12::3", where the empty part keeps the quality in
    // its place; "whole:12:4" becomes "face:12:4:3".
    const bool skinned = syntax::split(img, ":").count() > 2;
    return text::replaced(img, "whole:", "face:") + (skinned ? ":3" : "::3");  // "face:figure:skin:quality of the tile"
}

void View::listObjects() {
    List<std::string> present;
    for (const placedNpcRecord& thing : visit->objects) present.add(thing.name() + thing.img());
    // This runs every frame, so the cells are rebuilt only when a name or picture differs. The
    // card closes then too, since the object it shows may be gone.
    if (present == listed) return;
    listed = present;
    helper::fadingSet(*mainWindow, false, kWindowFade);
    grids_objects->eachChild(helper::closeUi);
    for (const placedNpcRecord& thing : visit->objects) {
        Object& cell = addCell("mapObj", *grids_objects);
        cell.rename(thing.who->name);
        partOf<Image>(cell, "image_obj").setPicture(tileOf(thing.img()));
        partOf<Text>(cell, "name_obj").set(thing.name());
        // The handler holds a copy of the record, so it does not depend on visit->objects staying
        // as it is.
        cell.need<Button>().onTap([this, thing] { preview(thing); });
        helper::openUi(cell);
    }
}

void View::preview(const placedNpcRecord& thing) {
    constexpr int kBag = 2;                            // among Model::charaEventButtonNames, after talking and looking
    helper::fadingSet(*mainWindow, true, kWindowFade);
    image_objPreview->setPicture(thing.img());
    text_objName->set(thing.name());
    text_objPreview->set(thing.who->descSentenceId);
    const syntax::Words flags = syntax::split(thing.who->eventEnable, "，");
    List<int> offered;
    // The shorter list sets the end, so neither surplus flags nor surplus names are read.
    for (int i = 0; i < std::min(flags.count(), Model::charaEventButtonNames.count()); ++i)
        if (flags[i] == "1") offered.add(i);
    constexpr float kWords = 298, kButton = 62;
    // Flags "1，0，1" offer the events 0 and 2, and the card becomes 298 + 2 * 62 = 422 high.
    areaOf(*mainWindow).size.y = kWords + kButton * float(offered.count());
    fillList<Button>(*grid_eventButtons, "button_charaEvents", offered, [&](Button& button, int event) {
        Log::debug("可用的交互按钮" + std::to_string(event));
        button.object().rename(button.label = Model::charaEventButtonNames[event]);
        if (event >= kBag) button.surface = "paper";
        // The tap comes after preview() has returned, so event and who are copied here, unlike in
        // the filling handler around it, which works by reference.
        button.onTap([this, event, who = thing.who] {
            helper::fadingSet(*mainWindow, false, kWindowFade);
            if (event < kBag) StartTempDia(who->talkSentenceId);
            if (event == kBag) button_items();         // "攻击", the last, does nothing: no character offers it
        });
    });
}

void View::button_items() {
    Log::debug("打开背包");
    itemView->activate(true);
    fillList(*items, "propObj", visit->chapter->itemGot.keys(), [this](Object& cell, const std::string& key) {
        const BoardItem& item = Model::itemDic.at(key);
        cell.rename(item.name);
        partOf<Image>(cell, "image_item").setPicture(item.picture);
        partOf<Text>(cell, "name_item").set(item.name);
        partOf<Text>(cell, "text_item").set(item.desc);
        // item refers into Model::itemDic, whose entry must stay in place as long as the button
        // can be tapped.
        partOf<Button>(cell, "button_item").onTap([this, &item] {
            itemView->activate(false);
            StartTempDia(item.sentenceId);
        });
    });
}

// ---- What the script asks for ------------------------------------------------------------------------------------------

void View::newRecord(const std::string& message, Colour colour) {
    constexpr int kKept = 40;
    Text& line = addCell("text_record", *records).need<Text>();
    helper::displayText(line, message);
    line.style.colour = colour;
    // The newest line goes to the top, so child 40 is the oldest as soon as there are 41. One line
    // comes per call, so removing one is enough.
    line.object().moveToIndex(0);
    if (Object* oldest = records->child(kKept)) oldest->destroy();
}

void View::screenShake(float shakeTime) {
    objCamera->positionShake = {0, 14};
    objCamera->cycleCount = 5;
    // An argument of 20 gives 20 / 50 + 0.1 = 0.5; the 0.1 keeps the cycle above zero for an
    // argument of 0. All values are set before Restart().
    objCamera->cycleTime = shakeTime / 50 + 0.1f;
    objCamera->Restart();
}

void View::everySixSeconds(std::function<void()> action) { repeat("health" + std::to_string(++timers), 6, 6, std::move(action)); }
void View::goodsGot(const std::string& goods) { showGetItem(goods); }
void View::talkClosed() { map->arrive(&visit->here(), false); }  // what the talk has changed here shows, and may begin the next event
void View::chapterOver() { after(1.5f, [this] { leave(); }); }

void View::battleBegun() {
    // Unlike leave(), this does not reset the chapter, so begin() can go on with it once the
    // battle's outcome is in game.battleDesc.
    cancelAll();                       // health stops changing while the battle loads
    SceneController::GoToSceneByName("Main");
}

// Nothing may run after the reset: a save would bring the chapter back.
void View::leave() {
    object().activate(false);
    Model::resetChapter();
    // Set before the change of scene, so that "Stage" finds no earlier choice of battle there.
    game.selectStageID = SceneController::kNoBattle;
    SceneController::GoToSceneByName("Stage");
}
