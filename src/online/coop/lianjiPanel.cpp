#include "config/Heroes.h"
#include "core/GameManager.h"
#include "core/HeroFigure.h"
#include "core/widgets/ScreenKit.h"
#include "modes/challenges/RankedScreen.h"
#include "online/coop/LogicManager.h"
#include "online/coop/TeamBoss.h"
#include "online/coop/netHero.h"
#include "online/coop/net_sync.h"
#include "online/web/MyWebRequest.h"
#include "state/GameRuning.h"
#include "state/Saves.h"

using namespace GameModels;
using GameNetwork::NetworkManager;

// The co-op lobby: find a room or make one, get ready in it, start.
struct lianjiPanel : Component {
    Ref<Object> selectNandu, createRoom, FindRoom, enterRoom;  // its pages: the first choice, and where that leads
    Ref<Object> inputPassword, PlayerList;
    Ref<ListView> roomListContent;
    Ref<Image> centrepiece;
    Ref<Toggle> passwordTog;
    Ref<Input> inputPasswordField1, inputPasswordField2;       // of a new room; to join one
    Ref<Text> txtCreateRoomName, txtRoomName;
    Ref<Button> JoinRoom, CreateRoom, CreateButton, Update, btnJoin, btnSubmitPassword, btnCancelPassword, ReadyButton, StartButton;
    FIELDS(selectNandu, createRoom, FindRoom, enterRoom, inputPassword, PlayerList, roomListContent, passwordTog, inputPasswordField1,
           inputPasswordField2, txtCreateRoomName, txtRoomName, JoinRoom, CreateRoom, CreateButton, Update, btnJoin, btnSubmitPassword,
           btnCancelPassword, ReadyButton, StartButton, centrepiece)
    RoomInfo teamRoom;                 // the members that the team-boss client has told of
    std::optional<RoomInfo> curSelectRoom;
    bool entering = false;             // the battle

    static LogicManager& client() { return LogicManager::Instance(); }

    void made() override {
        JoinRoom->onTap([this] { if (online()) findRooms(); });
        CreateRoom->onTap([this] { if (online()) showPage(createRoom); });
        CreateButton->onTap([this] { client().CreateRoom("noName", passwordTog->on ? inputPasswordField1->text : "", 1, 2); });
        inputPasswordField1->visibleIf([this] { return passwordTog->on; });
        Update->onTap([this] { findRooms(); });
        btnJoin->onTap([this] { join(); });
        btnSubmitPassword->onTap([this] { submitPassword(); });
        btnCancelPassword->onTap([this] { inputPassword->activate(false); });
        ReadyButton->onTap([] { client().SetReady(true); });
        StartButton->onTap([] { client().EnterBattle(); });
    }

    void shown() override {
        entering = false;
        showPortrait(*centrepiece, kStage, "whole");
        showPage(selectNandu);
        passwordTog->set(false);
        txtCreateRoomName->set(shownName(myPlayerPrefs::GetString("nickname")) + "的房间");
        listen(client().OnRoomListUpdated, [this](List<RoomInfo> rooms) { showRooms(rooms); });
        listen(client().OnRoomJoined, [this](RoomInfo room) { showPage(enterRoom), showMembers(room); });
        listen(client().onUpdateRoomInfoed, [this](RoomInfo room) { showMembers(room); });
        listen(client().onJoinRefused, [] { showTips("加入房间失败：密码错误或房间已满"); });
        listen(client().onKicked, [this] { findRooms(), showMessage("您已经被房主踢出房间"); });
        listen(client().OnBattleStarted, [this](BossInfo boss) { enterBattle(boss); });
        listen(client().OnReconnected, [this](ReconnectData data) { if (data.boss) enterBattle(*data.boss); });
        listen(NetworkManager::Instance().OnDisconnected, [this] { showPage(selectNandu), showTips("与服务器的连接已断开"); });
        followTeamBoss();
        connect();
    }
    void hidden() override {
        if (!entering && enterRoom && enterRoom->active() && GameManager::instance) client().LeaveRoom();
    }

    void listen(auto& event, auto action) {
        event.listen(*this, "lobby", [this, action](auto... told) { if (object().active()) action(told...); });
    }
    static void connect() {
        NetworkManager& network = NetworkManager::Instance();
        if (!network.IsConnected() && !network.IsConnecting()) network.Connect();
    }
    static bool online() {
        if (NetworkManager::Instance().IsConnected()) return true;
        showTips("尚未连上服务器，请稍后再试");
        connect();
        return false;
    }
    void showPage(const Ref<Object>& page) {
        for (const Ref<Object>& each : {selectNandu, createRoom, FindRoom, enterRoom, inputPassword}) each->activate(each.get() == page.get());
    }
    void enterBattle(const BossInfo& boss) {
        entering = true;
        net_sync::enterBattle(boss);
    }

    // ---- The list of rooms

    void findRooms() {
        showPage(FindRoom);
        showRooms({});
        client().GetRoomList();
    }
    void showRooms(const List<RoomInfo>& rooms) {
        curSelectRoom.reset();
        roomListContent->fill(rooms, showRoom, [this](const RoomInfo& room) { curSelectRoom = room; });
    }
    static void showRoom(Object& row, const RoomInfo& room) {
        partOf<Text>(row, "ID").set(room.id);
        partOf<Text>(row, "RoomerName").set(shownName(room.ownerNickname));
        partOf<Text>(row, "Difficulty").set(difficultyName(room.level));
        row.findBelow("Lock")->activate(room.hasPassword);
    }
    void join() {
        if (!curSelectRoom) return;
        if (!curSelectRoom->hasPassword) return client().JoinRoom(curSelectRoom->id, "");
        inputPasswordField2->set("");
        inputPassword->activate(true);
    }
    void submitPassword() {
        if (inputPasswordField2->text.empty()) return showTips("不能输入空密码");
        if (curSelectRoom) client().JoinRoom(curSelectRoom->id, inputPasswordField2->text);
        inputPassword->activate(false);
    }

    // ---- In a room

    void followTeamBoss() {
        TeamBoss& team = TeamBoss::Instance();
        listen(team.roomEntered, [this](TeamBoss::Summary room) {
            const std::string me = MyWebRequest::GetOpenId();
            teamRoom = {.maxPlayers = 2};
            inserJoinHero({me, myPlayerPrefs::GetString("nickname"), std::to_string(game.curHero->id), game.lv, game.team.masterUid == me});
            txtRoomName->set(room.name + " " + room.difficulty + " " + room.limit + " " + room.password);
        });
        listen(team.playerJoined, [this](PlayerInfo player) { inserJoinHero(player); });
        listen(team.playerReady, [this](std::string uid) { setReady(uid); });
        listen(team.playerLeft, [this](std::string uid) { deleteJoinHero(uid); });
        listen(team.roomDeleted, [this] { object().activate(false); });
    }
    void inserJoinHero(const PlayerInfo& player) {
        teamRoom.players.add(player);
        showMembers(teamRoom);
    }
    void setReady(const std::string& uid) {
        for (PlayerInfo& player : teamRoom.players) player.isReady |= player.openid == uid;
        showMembers(teamRoom);
    }
    void deleteJoinHero(const std::string& uid) {
        List<PlayerInfo> staying;
        for (const PlayerInfo& player : teamRoom.players)
            if (player.openid != uid) staying.add(player);
        teamRoom.players = staying;
        showMembers(teamRoom);
    }

    void showMembers(const RoomInfo& room) {
        const std::string me = MyWebRequest::GetOpenId();
        const auto own = std::ranges::find(room.players, me, &PlayerInfo::openid);
        if (own == room.players.end()) return;
        const bool allReady = room.players.count() >= room.maxPlayers && std::ranges::all_of(room.players, &PlayerInfo::isReady);
        if (!room.id.empty()) txtRoomName->set(shownName(room.ownerNickname) + " 的房间 " + room.id);
        ReadyButton->object().activate(!own->isReady);
        StartButton->object().activate(allReady && own->isOwner);
        fillList(*PlayerList, "PlayerItem", room.players, [&](Object& row, const PlayerInfo& player) { showMember(row, player, *own); });
    }
    void showMember(Object& row, const PlayerInfo& player, const PlayerInfo& own) {
        const breakInfo* realm = SD::break_Dic.find(player.jingjie);
        const bool isMe = player.openid == own.openid;
        dressAsHero(*row.getBelow<Figure>(), heroOfAvatar(player.avatar));
        partOf<Text>(row, "PlayerName").set(shownName(player.nickname));
        partOf<Text>(row, "PlayerLevel").set(realm ? realm->name : "");
        row.findBelow("PlayerReady")->activate(player.isReady);
        Button& remove = partOf<Button>(row, "RemoveButton");
        remove.object().activate(!player.isOwner && (isMe || own.isOwner));
        remove.label = isMe ? "离开" : "请离";
        remove.onTap([this, isMe, uid = player.openid] {
            if (!isMe) return client().KickMember(uid);
            client().LeaveRoom();
            findRooms();
        });
    }
};
static const Registered<lianjiPanel> entry("lianjiPanel");
