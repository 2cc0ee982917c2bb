#pragma once
#include "core/widgets/ScreenKit.h"
#include "online/coop/GameModels.h"

// The co-op lobby: find a room or make one, get ready in it, start.
class lianjiPanel : public Component {
public:
    static lianjiPanel* open();                        // none while it is not on the screen

    void JoinRoom(const std::string& password);        // the room chosen in the list
    bool isAllReady() const;
    std::string getCurrentRoomOwnerOpenid() const;
    static int getMaxHP();                             // hit points with which the player's hero would begin a battle

    // ---- For the team-boss client, which tells its room piece by piece
    void setReady(const std::string& uid);
    void inserJoinHero(int lv, const std::string& uid, const std::string& name, int heroId);
    void deleteJoinHero(const std::string& uid);

    Ref<Object> selectNandu, createRoom, FindRoom, enterRoom;  // the pages: the first choice, and where that leads
    Ref<Object> inputPassword, PlayerList, emptySeat;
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
    void listen(auto& event, auto action);
    void asked();                                      // the server was asked: the player is told while he has to wait
    void heard();
    void online(std::function<void()> then);           // runs it at once, or when the server is reached
    void showPage(const Ref<Object>& page);
    Task tellLostSeat();
    void enterBattle(const GameModels::BossInfo& boss, bool comesBack = false);

    void create();
    void findRooms();
    void showRooms(const List<GameModels::RoomInfo>& rooms);
    void join();
    void submitPassword();

    void showRoom(const GameModels::RoomInfo& room);
    void keepMembers(const List<GameModels::PlayerInfo>& staying);  // tells who has gone
    void showMembers(const std::string& master);
    void removeMember(const std::string& uid);

    std::optional<GameModels::RoomInfo> curSelectRoom;
    List<GameModels::PlayerInfo> members;              // one for each row
    std::function<void(const std::string&)> waiting;   // called with the server's next word
    std::function<void()> onceOnline;
    bool entering = false;                             // the lobby gives way to the battle
};
