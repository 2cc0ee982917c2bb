#pragma once
#include "cave/rules/CaveRules.h"
#include "engine/object/Event.h"
#include "engine/path/PathGrid.h"
#include "sect/disciples/RunningCave.h"

class MapThing;
class script_build;
class script_item;
class script_npc;
class script_resource;

// The open cave: its saved record, what stands on its map, and its store. See docs/cave.md.
class ModelDongFu final : public Component, public RunningCave {
public:
    static inline Ref<ModelDongFu> instance;
    static constexpr Vec2 MapSize{12896, 7200};        // pixels, 100 a unit
    static constexpr Rect kGround{-55, -24, 110, 35};  // between the cliffs

    // ---- Settings of the scene
    std::string ItemStart;                             // the store of a new cave
    bool UnlockAllBuild = false, BuildNoNeedMat = false, isBuildNumUnlimit = false, stayWorkAtNight = false;
    float jvlingRank1Range = 10, jvlingRank2Range = 15;  // reach of the two spirit arrays
    int EffectRadius = 100;                            // reach of a spirit storage
    int OfflineRewardMulti = 1;                        // of the progress while he is away
    int SpeedUpPercent = 30;                           // of a field's job, by one speed-up
    Ref<Object> mapParent, buildParent, resourceParent, itemParent, npcParent;
    FIELDS(ItemStart, OfflineRewardMulti, UnlockAllBuild, BuildNoNeedMat, isBuildNumUnlimit, stayWorkAtNight, mapParent, buildParent, resourceParent, itemParent, npcParent)

    // ---- The record
    PlayerData data;
    int SelectedMapId = 1;                             // the site
    void LoadData();                                   // or makes a new cave; catches up the time away
    void SavePlayerData();                             // as it is at the frame's end; nothing before the map is built
    int hour() const { return data.Time[cave::kHour]; }
    bool isNight() const { return hour() < 6 || hour() > 21; }
    Event<int> OnHourChange;                           // 24 at midnight

    // ---- The map. Things leave their list as they are destroyed.
    Ref<script_npc> Player;
    List<Ref<script_npc>> NpcTempList;
    List<Ref<script_build>> BuildTempList;
    List<Ref<script_resource>> ResourceTempList;
    List<Ref<script_item>> ItemDroppedTempList;
    List<Rect> obstacles, ponds;                       // of the site itself; ponds are obstacles too
    PathGrid grid{kGround, 0.5f};
    bool EditMode = false;                             // the build menu is open, or a building is being placed
    Ref<script_build> placing;
    Dict<int, int> CurTechRankBuildRecord;             // finished in this visit and at this rank, by row

    script_npc* getInsideNpc(int onlyId) const;        // null: not here
    script_build* GetBuildById(int SignatureCode) const;
    int getBuildNum(int row) const;                    // finished ones
    int getBuildHighLevelNum(int row) const;           // of its function and at least its grade, finished or not
    void mapChanged();                                 // a building or node came, went or was finished: ways and stack limit anew
    List<MapThing*> GetFunctionalObjList() const;      // buildings, nodes, piles
    Object* NearOBJ() const { return nearObj.get(); }  // what the interaction panel is about
    void setNearOBJ(Object* thing);

    // ---- The store. Shells, time sand and what only the bag can use are kept in the bag. Nothing here saves but a gain, now and then.
    int StorelLimit = 0;                               // of each item; 0 at a site without any store, else that of all sites
    cave::Goods TempStoreLimitDic;                     // being carried to the store
    Event<> storeChanged;
    int stock(int item) const;
    cave::Goods GetLackMat(const cave::Goods& need) const;
    void ResourceChange(const cave::Goods& goods, bool isget, int multi = 1, bool showtip = false);  // an item that is short stays
    [[nodiscard]] bool take(const cave::Goods& cost, int multi = 1);  // all or nothing
    bool IsExceedStoreLimit(int item, int num, bool isFromResult = false) const;  // isFromResult: what that recipe makes
    int storelimitLeft(int item) const;
    bool isFull(int item) const;                       // also when the next pile of it that waits would not fit
    std::string roomAdvice(const cave::Goods& coming) const;  // what of it has no room, and what helps; empty: all fits
    List<int> getItemShipu() const;                    // recipes of dishes in the store

    // ---- Satiety
    int getNutritiveValue() const { return data.nutritiveValue; }
    int getMaxNutritiveValue() const;
    int getLeftNutritiveValue() const;                 // room, less what the canteens are cooking
    void addNutritiveValue(int amount);                // up to the maximum; what is above that already can still be spent
    std::string satietyLine() const;

    // ---- For the disciples' rules
    Event<> residentsListed;                           // somebody came, went or changed
    List<int> buildingKinds() const override;
    List<Shared<NpcAttribute>> residents() const override;
    void moveIn(const Shared<NpcAttribute>& resident, const std::string& figure) override;
    void moveOut(int onlyId) override;
    bool hasOwnRoom(int onlyId) const override;
    List<needCaiLiao> store() const override;
    void takeFromStore(int item, int count) override;
    void residentsChanged() override { residentsListed.raise(); }

    Shared<MapData> site();                            // the record of the chosen site; none before its first save
    void mapBuilt();                                   // from now on it is saved
    void leaveSite();                                  // takes it into the record and clears the map
    void made() override { instance = this; }
    void hidden() override;

private:
    List<Shared<BuildAttribute>> canteens() const;
    void write();
    void sortGoods();
    Ref<Object> nearObj;
    double lastGainSaved = 0;
};

inline ModelDongFu& model() { return *ModelDongFu::instance; }  // throws outside the cave

inline Vec2 placeOf(const std::optional<MyVector3>& saved) { return saved ? Vec2{saved->x, saved->y} : Vec2{}; }
Object& makeOnMap(std::string_view name, Object& parent, Vec2 at);  // from a template; throws without it
