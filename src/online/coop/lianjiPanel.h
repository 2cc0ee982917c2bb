#pragma once
#include "core/widgets/ScreenKit.h"
#include "online/coop/GameModels.h"

// The co-op lobby: find a room or make one, get ready in it, start.
class lianjiPanel : public Component {
public:
    static lianjiPanel* open();                        // the lobby on the screen; null when it is closed

    void JoinRoom(const std::string& password);        // the room chosen in the list; empty: it has no password
    bool isAllReady() const;                           // and no seat is empty
    std::string getCurrentRoomOwnerOpenid() const;     // empty outside a room
    static int getMaxHP();                             // hit points with which the player's hero would begin a battle

    // ---- For the team-boss client, which tells its room piece by piece
    void setReady(const std::string& uid);
    void inserJoinHero(int lv, const std::string& uid, const std::string& name, int heroId);
    void deleteJoinHero(const std::string& uid);

    // The pages: the choice to make or to find a room, making one, the list of rooms, the player's room.
    Ref<Object> selectNandu, createRoom, FindRoom, enterRoom;
    Ref<Object> inputPassword, PlayerList, emptySeat;          // the window that asks for a password; the player's room
    Ref<ListView> roomListContent;
    Ref<Toggle> passwordTog;
    Ref<Input> inputPasswordField1, inputPasswordField2;       // of a new room; to join one
    Ref<Text> txtCreateRoomName, txtRoomName, txtDifficuty, txtPassword, txtLimiteLv, txtConnection, txtWaiting;
    Ref<Button> btnSubmitPassword, ReadyButton, StartButton;
    FIELDS(selectNandu, createRoom, FindRoom, enterRoom, inputPassword, PlayerList, emptySeat, roomListContent, passwordTog,
           inputPasswordField1, inputPasswordField2, txtCreateRoomName, txtRoomName, txtDifficuty, txtPassword, txtLimiteLv,
           txtConnection, txtWaiting, btnSubmitPassword, ReadyButton, StartButton)

    void made() override;
    void shown() override;
    void hidden() override;

private:
    Button& button(std::string_view name) const { return partOf<Button>(object(), name); }
    void listen(auto& event, auto action);             // the action runs only while the lobby is shown
    void asked();                                      // the server was asked: tips tell the player that he waits ...
    void heard();                                      // ... until it says something
    void online(std::function<void()> then);           // runs it at once, or when the server is reached
    void showPage(const Ref<Object>& page);
    Task tellLostSeat();
    void enterBattle(const GameModels::BossInfo& boss, bool comesBack = false);  // comesBack: into a battle that he had left

    void create();
    void findRooms();
    void showRooms(const List<GameModels::RoomInfo>& rooms);
    void join();
    void submitPassword();

    void showRoom(const GameModels::RoomInfo& room);
    void keepMembers(const List<GameModels::PlayerInfo>& staying);  // a tip names each who has gone
    void showMembers(const std::string& master);       // master: the owner's openid
    void removeMember(const std::string& uid);         // throws him out; the player himself leaves

    std::optional<GameModels::RoomInfo> curSelectRoom;  // chosen in the list
    List<GameModels::PlayerInfo> members;              // of the player's room, in the order of the rows
    std::function<void(const std::string&)> waiting;   // set while the server has to answer; calling it ends the tips
    std::function<void()> onceOnline;                  // what the player tapped before there was a connection
    bool entering = false;                             // the lobby gives way to the battle
};
