#include "core/widgets/Talk.h"
#include "config/Items.h"
#include "config/Npc.h"
#include "config/Story.h"
#include "core/FactroyManager.h"
#include "core/pure/Global.h"
#include "core/pure/Packed.h"
#include "core/widgets/Dialogs.h"
#include "core/widgets/Features.h"
#include "core/widgets/ItemTile.h"
#include "core/widgets/storyCtrl.h"
#include "engine/base/Clock.h"
#include "engine/base/Text.h"
#include "engine/object/Guard.h"
#include "engine/object/Time.h"
#include "state/GameRuning.h"
#include "state/Player.h"
#include "state/Saves.h"

static const Registered<talkPanel> eventEntry("talkPanel");
static const Registered<talkPanelNPC> npcEntry("talkPanelNPC");

static constexpr double kLetterSeconds = 0.02;
static constexpr double kGlance = 0.3;                 // s that a line stays once a tap has shown all of it: a double tap mustn't skip it
static const Colour kDimmed = Colour::hex(0x575353);   // who is not speaking

// ---- Opening and closing -------------------------------------------------------------------------------------------

void Talk::made() {
    btnNext->onTap([this] { next(); });
    btnCloseAll->onTap([this] { next(); });
    btnSkip->onTap([this] { skipped(); });
    for (int i = 0; i < listSelectBtns.count(); ++i) listSelectBtns[i]->onTap([this, i] { choose(i); });
}

void Talk::shown() {
    scaleBefore = Time::scale() > 0 ? Time::scale() : 1;  // the battle may run at double speed; what stood still runs afterwards
    Time::setScale(0);
    game.isFightStop = true;
}

void Talk::hidden() {
    Time::setScale(scaleBefore);
    game.isFightStop = false;
}

void Talk::begin(int firstStep, Action ac, Shared<npcInfo> npc) {
    curSelectText.clear();
    curSelectIndex = curSelectStroyId = -1;
    this->npc = std::move(npc);
    endAction = std::move(ac);
    show(firstStep);
}

void Talk::close() {
    if (object().pooled) FactroyManager::Despawn(object());
    else object().destroy();
}

void Talk::end(const Action& tell) {
    const Action action = std::exchange(endAction, nullptr);
    cancelAction = nullptr;
    close();
    if (tell) tell();
    if (action) action();
}

// ---- A step --------------------------------------------------------------------------------------------------------

std::string Talk::named(std::string text) const { return npc ? text::replaced(std::move(text), "%t", npc->name) : text; }

void Talk::show(int step) {
    const story& row = SD::story_dic.at(step);
    storyId = step;
    entered(row);
    txtContent->set(named(row.desc));
    txtContent->visible = 0;
    typing = true;
    typedFrom = Time::real();

    showSpeaker(*leftImage, *leftNameBK, *txtLeftName, row.lefthero);
    const bool narrated = row.righthero == kNarration;
    const bool hers = npc && (narrated || row.righthero.empty());  // the portrait on the right is the disciple's
    showSpeaker(*rightImage, *rightNameBK, *txtRightName, hers ? disciple(narrated) : narrated ? "" : row.righthero);
    // By the disciple's sect. On purpose none is named for those of 玉虚宫, the table's later sect.
    constexpr const char* kSects[] = {"", "上官山庄", "无极宗", "紫阳缘灭门", "北邙派", "凌霄宫", "百炼宗"};
    txtRightZongMenName->set(hers && !narrated && npc->zongmen > 0 && npc->zongmen < int(std::size(kSects)) ? kSects[npc->zongmen] : "");
    txtRightZongMenName->object().parent()->activate(!txtRightZongMenName->text.empty());
    chahuaImage->object().activate(!row.pic.empty());
    if (!row.pic.empty()) chahuaImage->setPicture(row.pic);
    showOptions(row);
}

// The disciple as showSpeaker takes her. While the words tell of her she doesn't speak, and has no name plate.
std::string Talk::disciple(bool narrated) const { return "img_npc_pic_" + std::to_string(npc->npcpic) + ":" + (narrated ? "" : npc->name) + ":0"; }

// speaker: "picture:name:dim"; dim is 1 for one who only listens. Empty: nobody.
void Talk::showSpeaker(Image& image, Object& plate, Text& name, const std::string& speaker) {
    image.object().activate(!speaker.empty());
    plate.activate(false);
    if (speaker.empty()) return;
    const List<std::string> parts = text::split(speaker, ':');
    plate.activate(!parts[1].empty());
    image.setPicture(parts[0]);
    image.tint = parts[2] == "1" ? kDimmed : kWhite;
    plate.need<Image>().tint = image.tint;
    name.set(parts[1]);
}

void Talk::showOptions(const story& row) {
    for (const Ref<Button>& button : listSelectBtns) button->object().activate(false);
    const bool asks = !row.select.empty();
    btnNext->object().activate(!asks);
    btnCloseAll->object().activate(!asks);
    if (!asks) return;
    const List<std::string> options = text::split(row.select, '|');
    for (int i = 0; i < options.count(); ++i) {
        if (!offers(row, i)) continue;
        listSelectBtns[i]->object().activate(true);
        listSelectBtns[i]->object().getBelow<Text>()->set(named(options[i]));
    }
}

// The typewriter runs on real time: the game's stands still.
void Talk::frame() {
    if (!typing) return;
    txtContent->visible = toInt((Time::real() - typedFrom) / kLetterSeconds);
    if (txtContent->visible < txtContent->letters()) return;
    allThere();
}

void Talk::allThere() {
    txtContent->visible = -1;
    typing = false;
}

// ---- Leading on ------------------------------------------------------------------------------------------------------

void Talk::next() {
    if (typing) return hurriedAt = Time::real(), allThere();
    if (Time::real() - hurriedAt < kGlance) return;
    const story& row = SD::story_dic.at(storyId);
    if (!row.useitem.empty()) {
        if (!features.isEnough(row.useitem)) {
            endAction = std::exchange(cancelAction, nullptr);
            return end([] { showTips("所需物品不足"); });
        }
        features.reduceCaiLiao(row.useitem);
    }
    // Whatever goes wrong here, the talk goes on: else the next tap would pay and win all of it again.
    guarded(object(), "end of a step", [&] {
        if (!row.giveitem.empty()) give(row.giveitem);
        if (row.gethaogan != 0 && npc) winFavour(row.gethaogan);
        leaving(row);
    });
    if (row.nextid >= 1) show(row.nextid);
    else finished();
}

void Talk::give(const std::string& items) {
    const std::string came = features.provideRewards(items);
    if (came.empty()) return;
    std::string words = "获得物品：";
    for (const ItemInfo& item : Helper::AnalyzeReward(came)) words += itemRow(item.itemId).name + " X" + std::to_string(item.itemCount) + " ";
    showGiven(came, words);
}

void Talk::winFavour(int steps) {
    const int won = haogan(steps * Global::RDInt(5, 6));
    npc->haogan += won;
    saveNpcData(true);
    showTips(npc->name + " 对你的好感度 " + (won > 0 ? "+" : "") + std::to_string(won));
}

void Talk::showGiven(const std::string&, const std::string& words) { showTips(words); }

void Talk::choose(int option) {
    const story& row = SD::story_dic.at(storyId);
    answered(row, option);
    curSelectText = listSelectBtns[option]->object().getBelow<Text>()->text;
    curSelectIndex = option;
    if (row.npcnextid.empty()) return answeredLast();
    const int target = leadsTo(row, option, Helper::wholeOf(text::split(row.npcnextid, '|')[option]));
    if (target == kStays) return;
    if (target < 1) return answeredLast();
    show(target);
    curSelectStroyId = storyId;
}

// ---- Events ----------------------------------------------------------------------------------------------------------

void talkPanel::Init(int eventid, Action ac, Shared<npcInfo> npc) {
    const eventTable& event = SD::eventTable_dic.at(eventid);
    eventId = eventid;
    btnSkip->object().activate(!npc && event.noskip != 1);
    begin(event.startStoryid, std::move(ac), std::move(npc));
}

static int secondOfDay(DateTime time) { return (time.hour() * 60 + time.minute()) * 60 + time.second(); }
static constexpr int kDawn = 5 * 3600, kDusk = 17 * 3600;
bool talkPanel::IsTimeBetween(DateTime time) { return secondOfDay(time) >= kDawn && secondOfDay(time) < kDusk; }
bool talkPanel::IsTimeBetween2(DateTime time) { return secondOfDay(time) != 0 && !IsTimeBetween(time); }

// Two steps whose answers depend on more than the table can say.
int talkPanel::leadsTo(const story& row, int option, int target) {
    constexpr int kPillAsked = 120014004, kPillGiven = 120014006;      // 荒古聚灵丹
    constexpr int kHourAsked = 120012008, kRightHour = 120012009, kWrongHour = 120012010;
    if (row.id == kPillAsked && option == 0) {
        if (features.isEnough("55402:1")) return kPillGiven;           // a later step takes it, as she wakes
        showTips("没有 荒古聚灵丹");
        return kStays;
    }
    if (row.id == kHourAsked && option < 2) {                          // 0: "it is day", 1: "it is night"
        const double utc = Clock::utcNow();
        const DateTime now{toLong(utc) + Clock::zoneMinutes(utc) * 60000};
        return (option == 0 ? IsTimeBetween(now) : IsTimeBetween2(now)) ? kRightHour : kWrongHour;
    }
    return target;
}

void talkPanel::showGiven(const std::string& items, const std::string& words) {
    if (!showGetItem(items)) showTips(words);
}

int talkPanel::haogan(int won) const { return won > 0 && game.fightCtrl ? won + features.extraHaogan() : won; }

void talkPanel::leaving(const story& row) {
    if (row.playerhp == 0 || !game.fightCtrl) return;
    const Features::Hero hero = features.hero();
    const float HP = hero.HP + float(row.playerhp) / 100 * hero.maxHP;
    features.setHeroHP(HP <= 0 ? 1 : std::min(HP, hero.maxHP));  // at 0 he could neither fall nor move
}

// An event counts as seen when it was read to its last step or skipped, not when an answer ended it.
void talkPanel::countEvent() const {
    if (SD::eventTable_dic.at(eventId).dontsave != 1) addJuQingEvent(game, eventId);
}

void talkPanel::tellChoice() const {
    if (game.fightCtrl) features.talkEnded(curSelectStroyId, curSelectIndex);
    game.curSelectTalkId = curSelectStroyId;
    game.curSelectTalkIndex = curSelectIndex;
}

void talkPanel::finished() {
    countEvent();
    curSelectStroyId = storyId;
    tellChoice();
    end(nullptr);
}
void talkPanel::answeredLast() {
    tellChoice();
    end(nullptr);
}
// Tells no choice: who asks for one forgets the last before, or opens an event that can't be skipped.
void talkPanel::skipped() {
    countEvent();
    end(nullptr);
}

// ---- Conversations -----------------------------------------------------------------------------------------------------

void talkPanelNPC::Init(Shared<npcInfo> npc, int storyId, Action ac) {
    startStroyId = storyId;
    game.curSelectTalkId = 0;          // else who opened this would act on the end of the talk before
    game.curSelectTalkIndex = -1;
    setCanSkip(false);
    object().find("backImag")->need<Image>().setPicture(game.fightCtrl ? "scrim_3" : "bg_hall");
    begin(storyId, std::move(ac), std::move(npc));
}

void talkPanelNPC::entered(const story& row) {
    if (row.saveToDB == 1) storyCtrl::insertStory(row.id);
    if (row.saveToQL == 1 && game.curStroyQiLing) {
        game.curStroyQiLing->lstQLStory.add(row.id);
        SaveDanYaoSystem();
    }
    storyCtrl::deleteStroyIds(row);
}

bool talkPanelNPC::offers(const story& row, int option) const { return storyCtrl::canShowNpcNextId(row, option); }
void talkPanelNPC::answered(const story& row, int option) { storyCtrl::insertStroyIdWhenSelectNpcNextId(row, option); }

// 渡倪's third story ends with a plain answer, or leads on to her last when she is fond enough of the player.
int talkPanelNPC::leadsTo(const story&, int, int target) {
    constexpr int kPlain = 200013018, kDevoted = 200014001, kDevotion = 19999;
    return target == kPlain && npc && npc->haogan > kDevotion ? kDevoted : target;
}

// The talk began the disciple's own chain of events.
static bool beginsChain(const npcInfo& npc, int storyId) {
    // Type 1 is a mortal, who has none.
    const npc_eventTable* chain = npc.NpcType == 1 ? nullptr : SD::npc_eventTable_Dic.find(npc.npc_eventId);
    return chain && Helper::getSplitArray(chain->startStoryid).contains(storyId);
}

void talkPanelNPC::finished() {
    if (npc && beginsChain(*npc, startStroyId)) {
        npc->completedStroyId = startStroyId;
        saveNpcData(true);
    }
    curSelectStroyId = storyId;
    game.lastNpcTalkSelectIndex = curSelectIndex;      // the battle isn't told: it acts only on how events end
    game.curSelectTalkId = curSelectStroyId;
    game.curSelectTalkIndex = curSelectIndex;
    end(nullptr);
}
