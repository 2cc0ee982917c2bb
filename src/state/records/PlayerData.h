#pragma once
#include "engine/data/FieldList.h"
#include "state/records/LocalTime.h"
#include "state/records/Shared.h"

// The cave's save file. The map's live objects hold the very records that the file lists.

struct MyVector3 {  // a place on the map
    float x = 0, y = 0, z = 0;
    FIELDS(x, y, z)
};

struct BaseAttribute {
    float MaxProgressNum = 0;  // work is complete at this amount
    float _progressNum = 0;    // amount done

    static void baseFields(auto& self, auto&& field) {
        field("MaxProgressNum", self.MaxProgressNum); field("_progressNum", self._progressNum);
    }
};

struct BuildAttribute : BaseAttribute {  // a building
    int Id = 0;                            // its row
    int SignatureCode = 0;                 // number of this very building; residents refer to it
    std::optional<MyVector3> Pos;
    bool BuildCompleted = false;
    int ForgingID = 0, ForgingNum = 0;     // job: item and units; below 1 none
    List<int> HotelOwners;                 // residents housed
    int OwnerNumLimit = 0;                 // beds
    int PlantPhase = 0, plantSelectType = 0;  // field: stage of growth, 0 to 7; the second is only written
    float naturaProgressNum = 0;           // field: s that the crop has grown by itself; furnace and yard: satiety spent
    int npcOnlyid = 0;                     // resident at work
    int selected = 0;                      // not 0 while a job runs; field: kind of job
    LocalTime startTime;                   // of the job
    Dict<int, int> dicItemCanGot;          // products to collect

    static void fields(auto& self, auto&& field) {
        field("Id", self.Id); field("SignatureCode", self.SignatureCode); field("Pos", self.Pos);
        field("BuildCompleted", self.BuildCompleted); field("ForgingID", self.ForgingID);
        field("ForgingNum", self.ForgingNum); field("HotelOwners", self.HotelOwners);
        field("OwnerNumLimit", self.OwnerNumLimit); field("PlantPhase", self.PlantPhase);
        field("plantSelectType", self.plantSelectType); field("naturaProgressNum", self.naturaProgressNum);
        field("npcOnlyid", self.npcOnlyid); field("selected", self.selected); field("startTime", self.startTime);
        field("dicItemCanGot", self.dicItemCanGot);
        baseFields(self, field);
    }
};

struct ResourceAttribute : BaseAttribute {  // a resource node
    int Id = 0;
    int ResourceLeft = 0;
    std::optional<MyVector3> Pos;

    static void fields(auto& self, auto&& field) {
        field("Id", self.Id); field("ResourceLeft", self.ResourceLeft); field("Pos", self.Pos);
        baseFields(self, field);
    }
};

struct ItemAttribute : BaseAttribute {  // goods in the store or on the ground
    int Id = 0;
    int Num = 0;
    int FreshPercent = 0;
    std::optional<MyVector3> Pos;

    static void fields(auto& self, auto&& field) {
        field("Id", self.Id); field("Num", self.Num); field("FreshPercent", self.FreshPercent); field("Pos", self.Pos);
        baseFields(self, field);
    }
};

enum class WORKTYPE { KONGXIAN, CAIJI, BANYUN, JIANZAO, SHENCHAN };  // idle, gathering, carrying, building, producing

struct NpcAttribute {  // the player or a resident
    int onlyId = 0;                // of its disciple; the player 0
    int Rank = 0;                  // level when it moved in
    std::string Name;
    int MoveSpeed = 0;
    float San = 0;                 // sum of both needs, sleepSan and eatSan
    List<int> Abilitys;            // levels of the eight work skills, in the order of Basefunc::Work
    std::optional<MyVector3> Pos;
    int NpcType = 0;               // 0 the player, 1 a cultivator, 2 a mortal
    int WorkTargetSign = 0, HotelSignId = 0;  // building that it is at work on or on its way to; where it lives; 0 none
    LocalTime SetOutTime;          // when it left on a bounty
    int OfferId = 0;               // bounty; 0 at home
    int owerBuildId = 0;           // its post: building that the player has put it in charge of; 0 none
    Bytes timeLine;                // its plan for each hour: 1 a meal, 2 sleep; else it is awake
    WORKTYPE workType = WORKTYPE::KONGXIAN;
    float sleepSan = 0, eatSan = 0;  // rest and how well fed, 0 to 60; 60 is best
    bool isSleeping = false;
    int sleepHours = 0;            // slept without a break
    int exp = 0;                   // of work
    int lv = 0;                    // unused
    FIELDS(onlyId, Rank, Name, MoveSpeed, San, Abilitys, Pos, NpcType, WorkTargetSign, HotelSignId, SetOutTime, OfferId, owerBuildId,
           timeLine, workType, sleepSan, eatSan, isSleeping, sleepHours, exp, lv)
};

struct MapData {  // a site
    int Id = 0;
    List<Shared<ItemAttribute>> ItemDroppedDataList;
    List<Shared<BuildAttribute>> BuildDataList;
    List<Shared<ResourceAttribute>> ResourceDataList;
    List<Shared<NpcAttribute>> NpcDataList;
    FIELDS(Id, ItemDroppedDataList, BuildDataList, ResourceDataList, NpcDataList)
};

struct FishData {  // fish caught of one kind
    int fishId = 0, value = 0;  // value: how many
    FIELDS(fishId, value)
};

enum class assignMentStatus { NO, ACCEPTED, FINSHED };

struct assignmentStatus {  // a task of the merchant
    int status = 0;  // an assignMentStatus
    double completeTimes = 0;  // unused
    FIELDS(status, completeTimes)
};

struct dongFuMerData {  // the visiting merchant; times are UTC milliseconds
    int status = 0;                           // 0 away, 1 here
    double lastTime = DatetimeHelper::GetUtcMilliseconds();  // since when
    Dict<int, int> dicBuyTimes;               // by goods: purchases
    OrNull<Dict<int, int>> dicPrice, dicChuShou;  // what he pays by item; what he sells at most, by goods
    OrNull<List<int>> todayListAssignment;    // tasks drawn for the day
    double todayTime = 0;                     // when
    OrNull<Dict<int, assignMentStatus>> dicAssignMentStatus;  // tasks of kind 1, each done once
    OrNull<Dict<int, assignmentStatus>> dicAssignMentStatus25;  // tasks of kinds 2 to 5
    double lastMerFreshTime = 0;              // last restock
    OrNull<Dict<int, assignmentStatus>> dicAssignments;  // unused
    FIELDS(status, lastTime, dicBuyTimes, dicPrice, dicChuShou, todayListAssignment, todayTime, dicAssignMentStatus, dicAssignMentStatus25,
           lastMerFreshTime, dicAssignments)
};

struct PlayerData {
    static constexpr const char* saveString = "PlayerData";

    LocalTime SavedTime;                          // time away counts from here
    int PlayerRank = 0;                           // the player's level when it was last loaded
    List<Shared<MapData>> MapDatas;               // each Id once
    Shared<NpcAttribute> Player;
    List<Shared<ItemAttribute>> ItemInStoreList;  // the store: each item once
    List<Shared<NpcAttribute>> NpcInBox;          // always empty
    int PlayerTechRank = 1;                       // cave rank
    List<int> Time{1, 1, 1, 15, 0};               // cave clock: year, month, day, hour, minute
    int OfferLeftNumToday = 5;                    // bounties left today
    List<int> OfferIdToday;                       // bounties drawn
    LocalTime OfferCreateTime;                    // when
    Dict<int, int> techTreeStudyDic;              // research done: 1 by node
    Dict<int, int> gotItemRecodeDic;              // goods ever gained: count by item
    int curTaskId = 1, nTaskStatus = 0;           // guide task; 1: met
    // Order of the guide's tasks. 1: new residents come before the quarry, 2: the lumber yard before the warehouse, 3: small goals
    // between the costly ones.
    int guideOrder = 0;
    Shared<dongFuMerData> merChantData;           // none until the merchant first comes
    int diaoyuPlaceId = 1, yuerItemId = 0, yuganRodId = 1;  // fishing: place, bait, rod
    int leftShiShaMinutes = 0;                    // what is left of the burning wick, s
    List<int> listLights;                         // wicks, in burning order
    int initNatritiveValue = 1;                   // 1: nutritiveValue was given its first amount
    int nutritiveValue = 1000;                    // food in store for all residents
    Dict<int, bool> tipDic;                       // help pages that opened by themselves
    Dict<int, FishData> fishGetDic;               // by fish
    Dict<int, int> fishQuestCompleteDic;          // fishing quests done: 1 by quest
    FIELDS(SavedTime, PlayerRank, MapDatas, Player, ItemInStoreList, NpcInBox, PlayerTechRank, Time, OfferLeftNumToday, OfferIdToday,
           OfferCreateTime, techTreeStudyDic, gotItemRecodeDic, curTaskId, nTaskStatus, guideOrder, merChantData, diaoyuPlaceId,
           yuerItemId, yuganRodId, leftShiShaMinutes, listLights, initNatritiveValue, nutritiveValue, tipDic, fishGetDic,
           fishQuestCompleteDic)
};
