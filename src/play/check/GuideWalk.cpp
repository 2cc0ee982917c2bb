#include "config/Daily.h"
#include "config/Heroes.h"
#include "core/widgets/Features.h"
#include "engine/base/Text.h"
#include "engine/object/Scene.h"
#include "engine/object/Time.h"
#include "hub/Advice.h"
#include "hub/HubFeatures.h"
#include "hub/YinDao.h"
#include "play/OpenBattle.h"
#include "play/check/Walk.h"
#include "play/journey/Chores.h"
#include "play/journey/Hands.h"
#include "sect/Guide.h"
#include "sect/SectRules.h"
#include "sect/techniques/Techniques.h"
#include "state/Saves.h"
#include "state/service/StageRules.h"
#include <ranges>

// The guide: who taps nothing but what the hand points at does each of its tasks, and takes the reward.

namespace {

using namespace journey;

// A player who has done all tasks before this one, and has spent what they paid.
void stand(int task) {
    Player::run("new");
    Player::run("upload");             // he would be told of the former one's cloud save
    myPlayerPrefs::SetInt("new9999", task > 1);
    for (const auto& [id, row] : SD::yindao_Dic) {
        if (id >= task) continue;
        if (row.type == Asks::Stage && row.value < 100) game.curStageID = std::max(game.curStageID, row.value + 1);
        if (row.type == Asks::Star) game.dicGongFa[row.value] = 1;
        if (row.type == Asks::Realm) game.lv = std::max(game.lv, row.value);
        if (row.type == Asks::Sect) game.zongMenData.zmid = row.value;
    }
    game.danyaoSys.curYinDaoId = task;
    Player::run("home");
}

// What a battle brings: the win, and the time in which cultivation gathers.
void win() {
    Player::run("end won");
    Player::waitReal(3);
    goHome();
    game.gas += SD::break_Dic.at(game.lv).exp;
}

// He may once the hand has led him to all that he can do without a battle.
void rest() {
    if (const Advice* help = bestAdvice(Wish::Any)) throw Failure("the hand leads to a battle without the stamina for it, while this helps: " + std::string(help->first));
    game.tili = 20;
}

Control& nextTap(const std::string& told) {
    Control* next = handsTarget();
    if (Scene::name() != "Stage") goHome(), next = handsTarget();              // the cave has a guide of its own
    if (!next && tap("HeroPanel taskGuide/btn")) next = handsTarget();         // no newcomer any more: he asks for the way
    if (!next) throw Failure("the hand points at nothing after" + told);
    return *next;
}

// He has gone to those who take nobody in without their token, and still stands before them.
void askTheSmiths() {
    Player::run("open joinZMPanel");
    tap("joinZMPanel listContent/cell" + std::to_string(sect::kSmiths));
    Player::waitReal(0.5);
    tap("joinZMPanel btnAsk");
    Player::waitReal(0.5);
    tap("joinZMPanel btnSkip");
}

// In each window he first looks at what the hand doesn't mean: another tab, row and star.
bool looksAside(List<std::string>& seen) {
    Control* window = frontWindow();
    if (!window) return false;
    for (const char* name : {"tab2", "tab4", "listContent/cell2", "cells/cell2", "star2"}) {
        Control* aside = frontmost([name](Control& control) { return isNamed(control.object(), name) && canBePressed(control); }, &window->object());
        if (!aside || seen.contains(aside->object().path())) continue;
        seen.add(aside->object().path());
        return tap(aside);
    }
    return false;
}

void tryTask(const std::string& id) {
    constexpr int kMostTaps = 80;
    const int task = number(id);
    stand(task);
    game.tili = 0;
    if (SD::yindao_Dic.at(task).type == Asks::Sect) askTheSmiths();
    std::string told;
    List<std::string> seen;
    for (int taps = 0; game.danyaoSys.curYinDaoId == task; ++taps) {
        if (looksAside(seen)) {
            told += " (" + seen.back() + ")";
            continue;
        }
        Control& next = nextTap(told);
        told += " " + next.object().name();
        if (taps > kMostTaps) throw Failure("the hand leads on and on:" + told);
        if (game.tili < kBattleCost && (isNamed(next.object(), "selectStagePanel btnAttack") || isNamed(next.object(), "HeroPanel btnInfi"))) {
            rest();
            continue;
        }
        if (isNamed(next.object(), "breakPanel btnA")) Player::run("hold breakPanel/btnA 4");
        else tap(&next);
        if (Scene::name() != "Stage" || game.fightCtrl) battleBegins() ? win() : goHome();
    }
}

Ids allTasks() { return idsOf(SD::yindao_Dic.keys()); }

// ---- After a loss: what its window names can be done at once, and the hand leads there ---------------------------------

struct Help {
    const char* words;                 // of the window
    std::string gifts;                 // commands
};
// Four abilities of the lowest grade, worn.
const std::string kWeakArts =
    "set zongMenData.dicShentong.40102 1;set zongMenData.dicEquipShentong.40102 1;"
    "set zongMenData.dicShentong.40103 1;set zongMenData.dicEquipShentong.40103 1;"
    "set zongMenData.dicShentong.40105 1;set zongMenData.dicEquipShentong.40105 1;"
    "set zongMenData.dicShentong.40201 1;set zongMenData.dicEquipShentong.40201 1";
const std::string kLastingPills =                      // more than a page of the bag
    "give 55201 1;give 55202 1;give 55203 1;give 55204 1;give 55205 1;give 55206 1;give 55207 1;give 55208 1;give 55321 1;give 55322 1";
const List<Help> kHelps{
    {"邮件", ""},                      // first: the server sends them once
    {"“突破”，境界", "set gas 150"},
    {"装备没穿", "piece 1001 1"},
    {"一键合成", "piece 1001 1;piece 1001 1;piece 1001 1"},
    {"合成升品", "piece 1001 4 27"},
    {"装备可以升级", "piece 1001 1;give 4401 9;set money 900"},
    {"丹药袋", "give 55101 1"},
    {"添不少修为", "set lv 10;give 55101 1"},
    {"添不少修为", "set lv 25;" + kLastingPills + ";give 55413 5"},
    {"换下的装备", "piece 1001 2;piece 1002 1;set dicZhuangBei.1002.2.lv 9;set dicZhuangBei.1001.1.equiped 1"},
    {"品级更高的装备", "piece 1001 2;piece 1002 3;set dicZhuangBei.1001.1.lv 20;set dicZhuangBei.1001.1.equiped 1"},
    {"锻造符", "set curStageID 4;give 7700 3;give 7701 1"},
    {"灵兽还没上阵", "give 6602 1"},
    {"灵兽还能培养", "give 6602 1;set money 1500"},
    {"神兵还没佩上", "give 99105 1"},
    {"神兵还没佩上", "set lv 18;weapon 305 2;weapon 328 3;give 99320 1"},  // one has to come off for it
    {"神兵可以升级", "give 99105 1;give 99305 1;set lingshi 200"},
    {"坊市", "set curStageID 4;set lingshi 40;open shopPanel;set SmShopData.listShopItem.0.itemid 7700;set SmShopData.listShopItem.0.num 1;"
             "set SmShopData.listShopItem.0.priceType 2;set SmShopData.listShopItem.0.price 30;set SmShopData.listShopItem.0.zhuangbeiQuality 0"},
    {"“观星”", "set money 20000"},
    {"“全部”", "set money 270000;set zongMenData.dicShentong.40102 1;set zongMenData.dicEquipShentong.40102 1"},
    {"功法", "set zongMenData.dicShentong.40102 1"},
    {"功法", kWeakArts + ";set zongMenData.dicShentong.40101 1"},
    {"功法", "talisman 1201;set zongMenData.dicEquipNewFuFa.0 0"},
    {"更好的功法", kWeakArts + ";set curStageID 6;set zongMenData.zmid 1;set zongMenData.zhiwei.1 2;set zongMenData.bangPoint.1 17000"},
    {"更好的功法", kWeakArts + ";set curStageID 6;set zongMenData.zmid 11;set zongMenData.bangPoint.11 600"},
    {"更好的功法", kWeakArts + ";set curStageID 6;set zongMenData.zmid 1;set zongMenData.bangPoint.1 420"},
    {"广告修炼", "set lv 20;set gas 1000000;give 7 180"},
    {"按住修炼", "set lv 11;set gas 12500;set money 1999"},
    {"练功房", "set zongMenData.dicShentong.40102 8;set zongMenData.dicXinFa.41104 1;set zongMenData.lianGongFangXinFaId 40102;"
               "set zongMenData.isShengTongInLianGongFang true;set curStageID 6;set zongMenData.zmid 1"},
    {"“命座”", "give 81 99"},
    {"“宗门”", "set curStageID 6;set zongMenData.zmid 1;set zongMenData.guidNpcOnlyId 1;set zongMenData.guidTaskId 2;set zongMenData.guidTaskCount 9;set zongMenData.bangPoint.1 900;set money 9000"},
    {"祈符坛", "set lv 21;set curStageID 6;set zongMenData.zmid 1;set zongMenData.guidNpcOnlyId 1;set zongMenData.guidTaskId 6;give 601304 1;give 62101 1;give 63101 1"},
    {"用上", "set lv 21;set curStageID 6;set zongMenData.zmid 1;set zongMenData.guidNpcOnlyId 1;set zongMenData.guidTaskId 6;talisman 1304;give 601304 1;give 63101 1;give 602101 1"},
    {"升级符石", "talisman 1304;give 64001 1"},
    {"指引奖励", "set danyaoSys.curYinDaoId 2"},
    {"入宗之礼", "set curStageID 6"},
    {"关卡宝箱", ""},
    {"任务", "set todayKill 9999"},
    {"成就", "set totalKill 9999"},
    {"签到", ""},
    {"俸禄", "set curStageID 6;set zongMenData.zmid 1;set zongMenData.guidNpcOnlyId 1;set zongMenData.guidTaskId 6"},
    {"宗门晋升", "set curStageID 6;set zongMenData.zmid 1;set zongMenData.guidNpcOnlyId 1;set zongMenData.guidTaskId 6;set zongMenData.shenwang.1 900"},
    {"炼成的丹药", "set danyaoSys.Making.1.danfangid 55101;set danyaoSys.Making.1.danyaoNum 1"},
    {"免费探索", "set curStageID 4"},
};

// Who is no newcomer has no hand, but the dots alone.
void expectMarks() {
    for (const Feature& feature : hubFeatures()) {
        Control* button = isAdvised(feature.button) ? inReach("HeroPanel " + std::string(feature.button)) : nullptr;
        bool marked = !button;
        if (button) button->object().eachBelow<RedDot>([&marked](RedDot& dot) { marked |= dot.object().shown(); }, false);
        if (!marked) throw Failure(std::string(feature.button) + " is named after a loss, and has no mark");
    }
}

// Its screen marks what home has marked it for, unless its one great button does it.
void enterAdvised(Control& button) {
    const std::string name = button.object().name();
    tap(&button);
    Player::waitReal(0.5);
    bool marked = false;
    if (const Control* screen = frontWindow()) {
        screen->object().eachBelow<RedDot>([&marked](RedDot& dot) { marked |= dot.object().shown(); }, false);
        screen->object().eachBelow<Button>([&marked](Button& button) { marked |= button.surface == "gold" && canBePressed(button); }, false);
    }
    if (!marked) throw Failure(name + " is marked, and nothing on its screen");
}

void tryHelp(const std::string& id) {
    constexpr int kMostTaps = 80, kFirstStage = 3, kEighthStage = 13;           // tasks that need none of them
    constexpr float kMarksLook = 2.5f;
    const Help& help = kHelps[number(id) - 1];
    stand(kFirstStage);
    game.danyaoSys.curYinDaoId = kEighthStage;
    game.curStageID = 3, game.gas = game.money = 0;
    for (const std::string& gift : text::split(help.gifts, ';'))
        if (!gift.empty()) Player::run(gift);
    saveData();
    features.lostLast = true;
    Player::run("home");
    Player::waitReal(kMarksLook);
    expectMarks();
    const auto named = [&help] { return std::ranges::any_of(allAdvice(), [&](const std::string& words) { return words.find(help.words) != words.npos; }); };
    std::string told;
    List<std::string> seen;
    bool met = named();
    for (int taps = 0; !met || named(); met = met || named(), ++taps) {
        if (inReach("fufaPanel btnPre") && !inReach("fufaPanel btnNext")) {    // a rune is dragged, which no hand can show
            makeTalisman();
            continue;
        }
        if (looksAside(seen)) {
            told += " (" + seen.back() + ")";
            continue;
        }
        if (taps == kMostTaps) throw Failure((met ? "the hand doesn't lead there, but to" : "a loss never names it, but leads to") + told);
        Control& next = nextTap(told);
        const std::string name = next.object().name();
        told += " " + name;
        if (isAdvised(name) && isNamed(next.object(), "HeroPanel " + name)) enterAdvised(next);
        else tap(&next);
    }
    features.lostLast = false;
}

Ids allHelps() { return idsOf(std::views::iota(1, kHelps.count() + 1)); }

// ---- In a sect: its guide comes to her end on the first day, whatever he buys as soon as the library is open -------------

// `SECT:KIND` of the goods on which he spends all that he has.
void expectUse(const Technique& mindArt) {
    const List<int> abilities = game.zongMenData.dicEquipShentong.keys();
    if (!mindArt.serves.empty() && std::ranges::none_of(abilities, [&mindArt](int id) { return mindArt.serves.contains(id); }))
        throw Failure("the hand has him wear " + mindArt.name + ", which does nothing for what he wears");
}

void trySect(const std::string& id) {
    constexpr int kEighthStage = 13, kLibraryOpens = 3, kMostTaps = 120;
    const int sect = number(id.substr(0, id.find(':'))), kind = number(id.substr(id.find(':') + 1));
    stand(kEighthStage);
    game.curStageID = 6;
    game.zongMenData.zmid = 0;
    if (const std::string refusal = sect::join(sect); !refusal.empty()) throw Failure(refusal);
    Player::run("open ZMPanel");
    std::string told;
    bool bought = false;
    for (int taps = 0; sect::guide::step() != sect::guide::kDone; ++taps) {
        if (!std::exchange(bought, sect::guide::step() == kLibraryOpens) && bought)
            for (const sect::Offer& offer : sect::libraryOffers(sect, kind))
                while (sect::takeOffer(sect, offer).empty()) {}
        if (taps == kMostTaps) throw Failure("the hand leads on and on:" + told);
        Control& next = nextTap(told);
        told += " " + next.object().name();
        tap(&next);
    }
    for (const int mindArt : game.zongMenData.dicEquipXinFa.keys()) expectUse(Technique(Technique::XinFa, mindArt));
}

Ids allSects() {
    Ids ids;
    for (const int sect : std::views::iota(1, sect::kSmiths + 1))
        for (const int kind : {sect::Offer::ShenTong, sect::Offer::XinFa, sect::Offer::Goods}) ids.add(std::to_string(sect) + ":" + std::to_string(kind));
    return ids;
}

const Walks walks{{"guide", allTasks, tryTask}, {"help", allHelps, tryHelp}, {"sect", allSects, trySect}};

}  // namespace
