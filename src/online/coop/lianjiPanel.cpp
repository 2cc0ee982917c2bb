/*
 * Turns taps in the co-op lobby into requests to LogicManager and draws what the server answers.
 * made() wires the buttons; shown() clears what the last visit left and subscribes to the events
 * through which rooms, members and battles reach the pages. The rows of a room are drawn from
 * members, a copy that whole-room updates replace and the team-boss client changes piece by piece.
 * Once a battle takes over, entering makes the lobby ignore further events, and hidden() reads it
 * to decide whether the seat is given up.
 */
#include "online/coop/lianjiPanel.h"
#include "battle/flow/LandscapeView.h"
#include "config/C.h"
#include "core/HeroFigure.h"
#include "growth/cultivation/Cultivation.h"
#include "modes/challenges/RankedScreen.h"
#include "online/coop/LogicManager.h"
#include "online/coop/TeamBoss.h"
#include "online/coop/netHero.h"
#include "online/coop/net_sync.h"
#include "online/web/Asking.h"
#include "online/web/MyWebRequest.h"
#include "state/GameRuning.h"
#include "state/Saves.h"

using namespace GameModels;
using GameNetwork::NetworkManager;

namespace {

LogicManager& client() { return LogicManager::Instance(); }
NetworkManager& network() { return NetworkManager::Instance(); }
std::string me() { return MyWebRequest::GetOpenId(); }

// Runs from a timer too, so it must do nothing while the line stands or an attempt is under way;
// otherwise each repeat would start another attempt.
void connect() {
    if (!network().IsConnected() && !network().IsConnecting()) network().Connect();
}
std::string connectionText() {
    if (network().IsConnected()) return "<color=#3FD39A>已连上服务器</color>";
    return network().IsConnecting() ? "正在连接服务器…" : "<color=#FFB09A>未连上服务器</color>";
}

void showRoomRow(Object& row, const RoomInfo& room) {
    partOf<Text>(row, "ID").set(room.id);
    partOf<Text>(row, "RoomerName").set(shownName(room.ownerNickname));
    partOf<Text>(row, "Difficulty").set(difficultyName(room.level));
    row.findBelow("Lock")->activate(room.hasPassword);
}

// A member's row in the room.
struct PlayerItem : Component {
    Ref<Figure> UIHeroParent;
    Ref<Text> PlayerName, PlayerLevel;
    Ref<Object> imgReady, ownerMark;
    Ref<Button> btnRemove;
    FIELDS(UIHeroParent, PlayerName, PlayerLevel, imgReady, ownerMark, btnRemove)

    void Init(const PlayerInfo& player) {
        // A realm that the table lacks leaves the level text empty.
        const breakInfo* realm = SD::break_Dic.find(player.jingjie);
        dressAsHero(*UIHeroParent, heroOfAvatar(player.avatar));
        PlayerName->set(shownName(player.nickname));
        PlayerLevel->set(realm ? realm->name : "");
        imgReady->activate(player.isReady);
        ownerMark->activate(player.isOwner);
        btnRemove->object().activate(!player.isOwner);  // of two players only the guest has it: he leaves, or is sent away
        // removeMember() makes the same comparison to choose between leaving and kicking, so label
        // and effect must change together.
        btnRemove->label = player.openid == me() ? "离开" : "请离";
    }
};

// The boss in its grove.
struct CoopGrove : Component {
    Ref<LandscapeView> land;
    Ref<Image> boss;
    FIELDS(land, boss)

    void shown() override {
        showPortrait(*boss, kStage);
        showLand();
    }
    Task showLand() {
        // The maps are kept in game.fightMapAB, so later visits skip the loading. After a failed
        // load it stays unset and the next visit tries again.
        if (!game.fightMapAB) {
            const Bundle maps = Bundle::open(C::AB_FIGHTMAP);
            if (co_await maps.loading()) game.fightMapAB = maps;
        }
        land->show("grove");
    }
};

// The way to co-op from the stage map.
struct connectPanel : Component {
    Ref<Button> create, btnCloseAll;
    FIELDS(create, btnCloseAll)

    void made() override {
        btnCloseAll->onTap([this] { object().activate(false); });
        create->onTap([this] {
            // With the team-boss client set up, the tap goes to it and this panel stays open;
            // otherwise the panel makes way for the lobby.
            if (TeamBoss::Instance().hasConnection()) return TeamBoss::Instance().createTeamBoss();
            object().activate(false);
            openScreen("UI_RoomPrefab");
        });
    }
    void shown() override { TeamBoss::Instance().getTeamBossList([](List<roomInfo>) {}); }  // without showing the answer
};

const Registered<PlayerItem> row("PlayerItem");
const Registered<CoopGrove> grove("CoopGrove");
const Registered<connectPanel> door("connectPanel");
const Registered<lianjiPanel> lobby("lianjiPanel");

}  // namespace

lianjiPanel* lianjiPanel::open() {
    Object* panel = Object::findInScene("Canvas/uiPre/UI_RoomPrefab");
    return panel && panel->shown() ? panel->get<lianjiPanel>() : nullptr;
}

int lianjiPanel::getMaxHP() {
    HeroAttributes hero;
    initCharInfo(hero);
    return toInt(double(hero.coreAttGraph.getMaxHP()));
}

void lianjiPanel::made() {
    button("btnClose").onTap([this] { object().need<Window>().close(); });
    // The first page's two ways on pass through online(), so a tap without a connection is kept
    // and carried out later.
    button("JoinRoom").onTap([this] { online([this] { findRooms(); }); });
    button("CreateRoom").onTap([this] { online([this] { showPage(createRoom); }); });
    txtConnection->shows(connectionText);

    inputPasswordField1->visibleIf([this] { return passwordTog->on; });
    button("CreateButton").onTap([this] { create(); });

    button("Update").onTap([this] { findRooms(); });
    button("btnJoin").onTap([this] { join(); }).pressableIf([this] { return curSelectRoom.has_value(); });
    btnSubmitPassword->onTap([this] { submitPassword(); });
    button("btnCancelPassword").onTap([this] { inputPassword->activate(false); });

    ReadyButton->onTap([this] { client().SetReady(true), asked(); });
    StartButton->onTap([this] { client().EnterBattle(), asked(); });
}

void lianjiPanel::listen(auto& event, auto action) {
    // The test is made when the event arrives, not when the handler is added, so one that comes to
    // a closed lobby, or to one already giving way to a battle, is dropped.
    event.listen(*this, "lobby", [this, action](auto... told) { if (object().active() && !entering) action(told...); });
}

// Any message counts as the answer: it shows that the line is good.
void lianjiPanel::asked() {
    // Ends the tips of an earlier request first. Overwriting waiting without calling it would lose
    // the one handle that stops them.
    heard();
    waiting = orTell(*this, [](const std::string&) {});
}
void lianjiPanel::heard() {
    // The member is emptied before the call, so a second message finds nothing to end.
    if (waiting) std::exchange(waiting, {})({});
}

void lianjiPanel::online(std::function<void()> then) {
    if (network().IsConnected()) return then();
    // One action is kept: if he taps JoinRoom and then CreateRoom while offline, only the page for
    // making a room opens once the line stands.
    onceOnline = std::move(then);
    asked();
    connect();
}

void lianjiPanel::shown() {
    entering = false;
    onceOnline = {};
    members.clear();
    showPage(selectNandu);
    passwordTog->set(false);
    txtCreateRoomName->set(MyWebRequest::nickname().empty() ? "我的房间" : shownName(MyWebRequest::nickname()) + "的房间");

    listen(client().OnRoomListUpdated, [this](List<RoomInfo> rooms) { roomListContent->whenEmpty = "还没有房间", showRooms(rooms); });
    // The old members go before showRoom(), or keepMembers() would report the people of an earlier
    // room as having left this one.
    listen(client().OnRoomJoined, [this](RoomInfo room) { showPage(enterRoom), members.clear(), showRoom(room); });
    listen(client().onUpdateRoomInfoed, [this](RoomInfo room) { showRoom(room); });
    // The list is asked for again because a refusal may mean that the room has filled up since it
    // was shown.
    listen(client().onJoinRefused, [] { client().GetRoomList(), showTips("加入房间失败：密码错误或房间已满"); });
    listen(client().onKicked, [this] { findRooms(), showMessage("您已经被房主踢出房间"); });
    listen(client().OnBattleStarted, [this](BossInfo boss) { if (enterRoom->active()) enterBattle(boss); });  // else he has left meanwhile
    listen(client().OnReconnected, [this](ReconnectData data) { if (data.boss) enterBattle(*data.boss, true); });
    listen(network().OnMessageReceived, [this](const std::string&) { heard(); });
    listen(network().OnConnected, [this] {
        // heard() must come before the kept action: findRooms() calls asked() itself, and the
        // other order would end those new tips at once.
        heard();
        if (onceOnline) std::exchange(onceOnline, {})();
    });
    // No answer can come any more, so the tips end. Going back to the first page also tells
    // hidden() that there is no seat to give up.
    listen(network().OnDisconnected, [this] { heard(), showPage(selectNandu), showTips("与服务器的连接已断开"); });
    if (network().IsConnected()) client().reconnect();  // a battle may have been offered while the lobby was closed
    connect();
    repeat("connect", 3, 3, connect);                  // a line that was gone comes back by itself
    tellLostSeat();
}

// A player who comes back late is told that the battle is over, or his seat given away.
Task lianjiPanel::tellLostSeat() {
    constexpr float kAnswer = 2;                       // s in which the server would have offered the battle
    if (!co_await until([] { return network().IsConnected(); })) co_return;
    co_await realSeconds(kAnswer);
    // The battle was offered during the wait and the lobby is already on its way into it, so there
    // is no loss to tell.
    if (entering) co_return;
    if (const std::string why = net_sync::lostSeat(); !why.empty()) showTips(why);
}

// However the lobby closes, it leaves no seat behind, not even one that the server has not confirmed yet.
void lianjiPanel::hidden() {
    // The seat is kept on the way into a battle. On the first page nothing is held; on the others
    // a request to make or join a room may still be unanswered, so LeaveRoom() goes out even from
    // the list.
    if (!entering && !selectNandu->active() && network().IsConnected()) client().LeaveRoom();
}

void lianjiPanel::showPage(const Ref<Object>& page) {
    // The password window is in the list so that each change of page closes it. join() opens it
    // directly instead, because showPage() would hide the room list behind it.
    for (const Ref<Object>& each : {selectNandu, createRoom, FindRoom, enterRoom, inputPassword}) each->activate(each.get() == page.get());
}

// If net_sync refuses, entering stays false: the lobby goes on hearing events, and closing it
// gives up the seat.
void lianjiPanel::enterBattle(const BossInfo& boss, bool comesBack) { entering = net_sync::enterBattle(boss, comesBack); }

// ---- Making and finding a room

void lianjiPanel::create() {
    if (passwordTog->on && inputPasswordField1->text.empty()) return showTips("不能输入空密码");
    // With the toggle off, text left in the password field is ignored and the room is made without
    // a password.
    client().CreateRoom("noName", passwordTog->on ? inputPasswordField1->text : "", 1, kSeats);  // rooms are shown by their owner's name
    asked();
}

void lianjiPanel::findRooms() {
    showPage(FindRoom);
    roomListContent->whenEmpty = "正在等候房间名单";
    // Emptying the list also drops the chosen room, so btnJoin cannot be pressed until the player
    // picks from the new list.
    showRooms({});
    client().GetRoomList();
    asked();
}

void lianjiPanel::showRooms(const List<RoomInfo>& rooms) {
    curSelectRoom.reset();
    roomListContent->fill(rooms, showRoomRow, [this](const RoomInfo& room) { curSelectRoom = room; });
}

void lianjiPanel::join() {
    // Needs a chosen room, since curSelectRoom is read without a test here; btnJoin's
    // pressableIf() sees to that.
    if (!curSelectRoom->hasPassword) return JoinRoom("");
    inputPasswordField2->set("");
    inputPassword->activate(true);
}

void lianjiPanel::submitPassword() {
    // JoinRoom() takes an empty text to mean a room without a password, so it is stopped here and
    // the window stays open.
    if (inputPasswordField2->text.empty()) return showTips("不能输入空密码");
    JoinRoom(inputPasswordField2->text);
    inputPassword->activate(false);
}

void lianjiPanel::JoinRoom(const std::string& password) {
    // A room list that arrives while the password window is open clears the choice; then nothing
    // is sent.
    if (curSelectRoom) client().JoinRoom(curSelectRoom->id, password), asked();
}

// ---- In a room

bool lianjiPanel::isAllReady() const {
    const std::optional<RoomInfo>& room = client().CurrentRoom;
    // The count is needed because all_of() is true for an empty list. With maxPlayers 2 and one
    // ready member, 1 >= 2 fails and the battle cannot start.
    return members.count() >= (room ? room->maxPlayers : kSeats) && std::ranges::all_of(members, &PlayerInfo::isReady);
}

std::string lianjiPanel::getCurrentRoomOwnerOpenid() const {
    if (!client().IsInRoom()) return {};
    const List<PlayerInfo>& players = client().CurrentRoom->players;
    // Optional CurrentRoom may be read here only because IsInRoom() was tested first. A room in
    // which nobody is marked as owner gives an empty text.
    const auto owner = std::ranges::find_if(players, &PlayerInfo::isOwner);
    return owner == players.end() ? "" : owner->openid;
}

void lianjiPanel::showRoom(const RoomInfo& room) {
    txtRoomName->set(shownName(room.ownerNickname) + " 的房间 " + room.id);
    txtDifficuty->set(difficultyName(room.level));
    txtLimiteLv->set("无境界限制");
    txtPassword->set(room.hasPassword ? "需要密码" : "无密码");
    // keepMembers() must come first: it compares the old members with the new and stores them, and
    // showMembers() draws from what it stored.
    keepMembers(room.players);
    showMembers(getCurrentRoomOwnerOpenid());
}

void lianjiPanel::showMembers(const std::string& master) {
    fillList<PlayerItem>(*PlayerList, "PlayerItem", members, [this](PlayerItem& item, const PlayerInfo& player) {
        item.Init(player);
        // The openid is copied into the handler, because members may have been replaced by the
        // time of the tap.
        item.btnRemove->onTap([this, uid = player.openid] { removeMember(uid); });
    });
    // At most one of the two buttons shows. A guest who is ready while the owner is not sees
    // neither, only the text that he waits for the other; when both are ready the owner gets
    // StartButton and the guest waits for him.
    const bool alone = members.count() < kSeats, starts = isAllReady() && master == me();
    const bool ready = std::ranges::any_of(members, [](const PlayerInfo& player) { return player.isReady && player.openid == me(); });
    emptySeat->activate(alone);
    ReadyButton->object().activate(!ready && !starts);
    StartButton->object().activate(starts);
    txtWaiting->set(!ready || starts ? "" : alone ? "等待道友加入…" : isAllReady() ? "等待房主开始…" : "等待道友准备…");
}

void lianjiPanel::removeMember(const std::string& uid) {
    if (uid != me()) return client().KickMember(uid), asked();
    // Leaving does not wait for the server: the page changes at once, and a battle start that
    // still arrives is ignored because enterRoom is no longer active. A kick shows only when the
    // server's update comes.
    client().LeaveRoom();
    findRooms();
}

void lianjiPanel::setReady(const std::string& uid) {
    const auto member = std::ranges::find(members, uid, &PlayerInfo::openid);
    // News of someone who has no row is ignored.
    if (member == members.end()) return;
    member->isReady = true;
    showMembers(game.team.masterUid);
}

void lianjiPanel::inserJoinHero(int lv, const std::string& uid, const std::string& name, int heroId) {
    // A repeated message about the same player must not give him a second row.
    if (std::ranges::find(members, uid, &PlayerInfo::openid) != members.end()) return;
    // The hero's id travels as text in avatar, and heroOfAvatar() turns it back when the row is
    // drawn: 20 becomes "20", then 20 again if the hero table has it.
    members.add({.openid = uid, .nickname = name, .avatar = std::to_string(heroId), .jingjie = lv});
    showMembers(game.team.masterUid);
}

void lianjiPanel::deleteJoinHero(const std::string& uid) {
    List<PlayerInfo> staying;
    for (const PlayerInfo& player : members)
        if (player.openid != uid) staying.add(player);
    // Going through keepMembers() gives the same tip as a whole-room update; an unknown uid
    // changes nothing and gives none.
    keepMembers(staying);
    showMembers(game.team.masterUid);
}

void lianjiPanel::keepMembers(const List<PlayerInfo>& staying) {
    // The loop needs the old list for the names of those who left, so members is replaced only
    // afterwards. The player himself is passed over.
    for (const PlayerInfo& one : members)
        if (one.openid != me() && std::ranges::find(staying, one.openid, &PlayerInfo::openid) == staying.end()) showTips(shownName(one.nickname) + "离开了房间");
    members = staying;
}
