/*
 * Shows a disciple's card and leads on to talks, gifts, the cave, her details and her traits.
 * Init() stores the disciple and the opener and ties the buttons; freshNpcInfo() then draws the
 * card, and runs again after a talk or on a message that she has changed. Stories take a callback,
 * so what follows from them happens when they end. Closing removes the card and tells the opener
 * to list its disciples anew. The free functions at the end play a random variant of a line, tell
 * the favour needed and send her from the cave.
 */
#include "config/C.h"
#include "config/Npc.h"
#include "core/FactroyManager.h"
#include "core/pure/Global.h"
#include "core/widgets/ScreenKit.h"
#include "engine/draw/Figure.h"
#include "sect/disciples/Life.h"
#include "sect/disciples/npcCtrl.h"
#include "sect/screens/DiscipleCells.h"
#include "sect/screens/DiscipleScreens.h"
#include "state/GameRuning.h"

using disciple::Talk;
using std::to_string;

namespace {

// The fate change of one realm.
struct niTianRander : Button {
    Ref<Text> txtName, txtJingJie;
    Ref<Object> imgMingShuYiDing, btnDunWu;            // marks: its slot is fixed; it can be changed. The special disciple's have neither
    FIELDS_AFTER(Button, txtName, txtJingJie, imgMingShuYiDing, btnDunWu)

    void Init(const Shared<npcInfo>& npc, int index, Object& card) {
        const int id = npc->listNitianGaiMing.value()[index];
        const bool open = npcCtrl::getCanSelectNiTianGaiMing(*npc, index);
        txtName->set(traitName(id));
        // Slot 0 belongs to the second realm, slot 1 to the third, and so on.
        txtJingJie->set(C::getJinJIeName(index + 2) + "期");  // by slot, from the second realm on, whenever it was drawn
        imgMingShuYiDing->activate(!open);
        btnDunWu->activate(open && SD::npc_buff_dic.at(id).type < 3);  // from 3 on none can be changed (kFixed in Traits.cpp)
        // An open slot passes the card along, so that it hears of a change. A fixed one is opened
        // without it, which makes the trait read-only.
        onTap([=, &card] { open ? showFateSlot(npc, index, card) : showTrait(npc, id, "命数"); });
    }
};

// A disciple's card: who she is, and all that can be done with her.
struct npcAllInfo : Component {
    Ref<Figure> imgNpcPic;
    Ref<Text> txtNpcName, txtJingJie, txtNpcHaoGan, txtLoveName, txtNpcEventName, txtFateStep;
    Ref<Image> imgNpcHaoGan;
    Ref<Object> cultivator, mortal, listMingYunNames, listContentNT, noTraits, imgHaoGanMore, invited;
    Ref<Button> btnClose, btnJiaoTan, btnZengSong, btnYaoQingJinRuDongFu, btnNpcMoreInfo, btnLeaveNPC, btnHaoGan;
    FIELDS(imgNpcPic, txtNpcName, txtJingJie, txtNpcHaoGan, txtLoveName, txtNpcEventName, txtFateStep, imgNpcHaoGan, cultivator, mortal,
           listMingYunNames, listContentNT, noTraits, imgHaoGanMore, invited, btnClose, btnJiaoTan, btnZengSong, btnYaoQingJinRuDongFu,
           btnNpcMoreInfo, btnLeaveNPC, btnHaoGan)
    static void messages(auto&& on) {
        on("Init", &npcAllInfo::Init);
        on("freshNpcInfo", &npcAllInfo::freshNpcInfo);
        on("leftCave", &npcAllInfo::close);
    }
    Shared<npcInfo> thisNpc;
    // The screen that opened the card. It may be absent, so close() tests it.
    Ref<Object> root;

    void Init(const NpcInfoWanted& wanted) {
        constexpr int kMortalFarewells = 31041100;
        // Set before anything else, as the handlers and freshNpcInfo() work on it.
        thisNpc = wanted.npc;
        root = wanted.root;
        loadJuQingAB({});                              // so that a dialogue covers the card before a second tap comes
        btnClose->onTap([this] { close(); });
        btnJiaoTan->onTap([this] { talk(); });
        // The number of gifts left is checked first, so the gift screen doesn't open when none can
        // be given.
        btnZengSong->onTap([this] { npcCtrl::getLeftZengSongTimes() < 1 ? showTips(disciple::kNoGiftsLeft) : showGifts(thisNpc, object()); });
        btnYaoQingJinRuDongFu->onTap([this] { invite(); });
        btnNpcMoreInfo->onTap([this] { askForDetails(); });
        partOf<RedDot>(btnNpcMoreInfo->object(), "rises").visibleIf([this] { return disciple::risesInCave(*thisNpc); });
        // The card stands for both the screen under the farewell and the card to be told, so it is
        // closed once, by leftCave.
        btnLeaveNPC->onTap([this] { sendFromCave(thisNpc, kMortalFarewells, object(), object()); });
        btnHaoGan->onTap([this] { imgHaoGanMore->activate(!imgHaoGanMore->active()); });
        // The favour details start closed for each disciple, whatever the last tap left.
        imgHaoGanMore->activate(false);
        freshNpcInfo();
    }

    void close() {
        FactroyManager::Despawn(object());
        if (root) root->send("showAllNpc");
    }

    void freshNpcInfo() {
        npcInfo& npc = *thisNpc;
        disciple::meet(npc);                           // draws what she still lacks
        dressAs(*imgNpcPic, npc);
        txtNpcName->set(npc.name);
        txtJingJie->set(realmNameOf(npc));
        const bool isCultivator = !isMortal(npc);
        const bool befriends = isCultivator && !npc.isInspectCard;  // who is here on trial can't be won over
        cultivator->activate(isCultivator);
        mortal->activate(!isCultivator);
        setSize(*mortal->parent(), {630, isCultivator ? 510.f : 270.f});
        btnNpcMoreInfo->object().activate(isCultivator);
        btnJiaoTan->object().activate(befriends);
        btnZengSong->object().activate(befriends);
        // Reaching kFavourToInvite only brings up the button; whether she agrees is decided in
        // invite() by kFavourToMoveIn. It goes away once she lives in the cave.
        btnYaoQingJinRuDongFu->object().activate(befriends && npc.haogan >= disciple::kFavourToInvite && !npc.isInDongFu);
        btnLeaveNPC->object().activate(!isCultivator);  // cultivators leave from their details
        // Favour, fate and traits are shown for cultivators alone, so a mortal's card is finished
        // here.
        if (!isCultivator) return;

        imgNpcHaoGan->setPicture(favourBadge(npc));
        txtNpcHaoGan->set("好感 " + to_string(npc.haogan));
        txtLoveName->set(npcCtrl::getLoveName(npc.haogan));
        showFate(npc);
        listExperiences(*listMingYunNames, thisNpc);
        freshNiTian();
    }

    void showFate(npcInfo& npc) {
        const bool invites = npcCtrl::canGoYinYao(npc) && !npc.isInspectCard;
        const npcCtrl::FateStep next = npcCtrl::fateOf(npc);
        // Her event may have no row; the pointer is then null and the name stays blank. Otherwise
        // two of five steps are shown as 2/5.
        const npc_eventTable* fate = SD::npc_eventTable_Dic.find(npc.npc_eventId);
        btnJiaoTan->label = invites ? "应邀" : "交谈";
        invited->activate(invites);
        txtNpcEventName->set(fate ? fate->name + "  " + to_string(next.done) + "/" + to_string(next.steps) : "");
        txtFateStep->set(wordsOfFate(npc, invites, next));
    }

    static std::string wordsOfFate(const npcInfo& npc, bool invites, const npcCtrl::FateStep& next) {
        const DateTime until = npc.InspectCardEndTime.date;
        // The order matters: an invitation comes before all else, then the end of a trial. Only
        // then does it tell the favour that the next story needs, or that none is left.
        if (invites) return "她有话想对你说";
        if (npc.isInspectCard) return "同行至" + to_string(until.month()) + "月" + to_string(until.day()) + "日";
        return next.story ? "好感 " + to_string(next.favour) + " 时再续" : "此缘已圆满";
    }

    void freshNiTian() {
        // Comes before the rows are drawn, so that none stands for a trait that is about to go.
        disciple::dropSurplusTrait(*thisNpc);
        int slot = 0;
        // Rows are filled in the order of the list, so the counter gives each its place there,
        // which a change of fate needs. The same counter, left at 0, tells that she has no traits.
        fillList<niTianRander>(*listContentNT, "niTianRander", *thisNpc->listNitianGaiMing, [&](niTianRander& row, int) { row.Init(thisNpc, slot++, object()); });
        noTraits->activate(slot == 0);
    }

    void talk() {
        const Talk next = disciple::nextTalk(*thisNpc);
        // Keeps the talk and the disciple as they are now, so that what is settled afterwards
        // belongs to the talk that was shown. A refusal never gets here.
        const auto heard = [this, next, npc = thisNpc] { finishTalk(npc, next); };
        if (next.kind == Talk::Kind::Refused) showTips(next.refusal);
        else if (next.kind == Talk::Kind::Chat) showJuQing(next.story, &object(), heard, thisNpc);
        else showNpcEvent(thisNpc, next.story, &object(), heard);
    }

    void finishTalk(const Shared<npcInfo>& npc, const Talk& talk) {
        constexpr int kPebble = 200012016, kAfterPebble = 200012019;  // 渡倪 gives him a pebble; then one of six lines
        // Runs after the dialogue, when the index of the line that the player picked is known.
        if (const std::string tip = disciple::finishTalk(*npc, talk, game.lastNpcTalkSelectIndex); !tip.empty()) showTips(tip);
        freshNpcInfo();
        // Both ends of the range count, giving events 200012019 to 200012024. No callback goes
        // along, so this second dialogue settles nothing more.
        if (talk.story == kPebble) showNpcEvent(npc, kAfterPebble + Global::RDInt(0, 5), &object());
    }

    void invite() {
        constexpr int kAccepts = 31041010, kDeclines = 31041040;
        const bool willing = thisNpc->haogan >= disciple::kFavourToMoveIn;
        // The rules are asked before she speaks, so she doesn't accept an invitation that can't be
        // carried out. If favour is lacking as well, both reasons are told, one after the other.
        if (const std::string refusal = disciple::whyNotInvite(*thisNpc); !refusal.empty()) {
            if (willing) return showTips(refusal);
            showTipsUntilRead(refusal);
            return tellFavour(disciple::kFavourToMoveIn)();  // this, too, or he would make room for her in vain
        }
        if (!willing) return sayOneOf(kDeclines, thisNpc, object(), tellFavour(disciple::kFavourToMoveIn));
        sayOneOf(kAccepts, thisNpc, object(), [this, npc = thisNpc] {
            // The rules decide again after the dialogue. If moveIn() refuses now, its reason is
            // shown; the card closes either way.
            const std::string refusal = disciple::moveIn(npc);
            showTips(refusal.empty() ? "进入洞府成功" : refusal);
            close();
        });
    }

    void askForDetails() {
        constexpr int kPretendsNotToHear = 31041160;
        // With too little favour she pretends not to hear, and the tip with the favour needed
        // follows when that story ends.
        if (thisNpc->haogan >= disciple::kFavourForDetails) showDetails(thisNpc, object());
        else showJuQing(kPretendsNotToHear, &object(), tellFavour(disciple::kFavourForDetails), thisNpc);
    }
};

const Registered<niTianRander> traitEntry("niTianRander");
const Registered<npcAllInfo> cardEntry("npcAllInfo");

}  // namespace

void sayOneOf(int firstEvent, const Shared<npcInfo>& npc, Object& over, std::function<void()> then) {
    // Adds 0, 10 or 20, so the caller's event needs two variants after it: from 31041010 these are
    // 31041020 and 31041030, just short of the refusals at 31041040.
    showJuQing(firstEvent + 10 * Global::RDInt(0, 2), &over, std::move(then), npc);
}

std::function<void()> tellFavour(int needed) {
    // Returns the tip as a function, to be used as a story's callback; invite() also calls the
    // result at once.
    return [needed] { showTips("好感达到" + to_string(needed) + "，她便会答应"); };
}

void sendFromCave(const Shared<npcInfo>& npc, int firstFarewell, Object& over, Object& card) {
    // The answer and the end of the story both come later, so the two objects are held as Refs. If
    // the screen is gone by then, no farewell is played and she stays.
    const auto farewell = [=, over = Ref<Object>(over), card = Ref<Object>(card)] {
        if (!over) return;
        sayOneOf(firstFarewell, npc, *over, [=] {
            // She is sent away only when the farewell has ended. A separate screen above the card
            // is closed here, while the card closes itself on leftCave.
            disciple::sendAway(npc);
            if (over != card) over->activate(false);
            if (card) card->send("leftCave");
        });
    };
    // A personal disciple's data is deleted on leaving, so this asks first and adds her open jobs
    // to the question. The others go straight to the farewell.
    if (npc->isQingChuanDiZi) showConfimPanel("亲传弟子请离洞府后将删除数据，确定删除吗？" + disciple::openJobs(*npc), farewell);
    else farewell();
}
