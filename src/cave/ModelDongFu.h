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

// The open cave: its saved record, what stands on its map, and its store. It has several sites, of which one is open at a time. See
// docs/cave.md.
class ModelDongFu final : public Component, public RunningCave {
public:
    static inline Ref<ModelDongFu> instance;
    static constexpr Vec2 MapSize{12896, 7200};        // pixels, 100 a unit
    static constexpr Rect kGround{-55, -24, 110, 35};  // between the cliffs

    // ---- Settings of the scene
    std::string ItemStart;                             // the store of a new cave: "item:count,..."
    int OfflineRewardMulti = 1;                        // factor of the work done while the player is away
    // To try things out, all off in the game: every building is on offer, needs no material and knows no limit; sleepers can be called
    // to their posts.
    bool UnlockAllBuild = false, BuildNoNeedMat = false, isBuildNumUnlimit = false, stayWorkAtNight = false;
    // Not set by the scene, but fixed.
    float jvlingRank1Range = 10, jvlingRank2Range = 15;  // reach of the small and the great spirit array, units
    int EffectRadius = 100;                            // reach of a spirit storage, units
    int SpeedUpPercent = 30;                           // unused: a job can't be hurried
    Ref<Object> mapParent, buildParent, resourceParent, itemParent, npcParent;
    FIELDS(ItemStart, OfflineRewardMulti, UnlockAllBuild, BuildNoNeedMat, isBuildNumUnlimit, stayWorkAtNight, mapParent, buildParent, resourceParent, itemParent, npcParent)

    // ---- The record
    PlayerData data;
    int SelectedMapId = 1;                             // the open site, from 1
    void LoadData();                                   // reads the file or makes a new cave, and catches up the time away
    void SavePlayerData();                             // saves at the frame's end; does nothing before the map is built
    int hour() const { return data.Time[cave::kHour]; }
    bool isNight() const { return hour() < 6 || hour() > 21; }
    Event<int> OnHourChange;                           // with the new hour, which is 24 at midnight

    // ---- The map. Things leave their list as they are destroyed.
    Ref<script_npc> Player;
    List<Ref<script_npc>> NpcTempList;
    List<Ref<script_build>> BuildTempList;
    List<Ref<script_resource>> ResourceTempList;
    List<Ref<script_item>> ItemDroppedTempList;
    List<Rect> obstacles, ponds;                       // of the site itself; ponds are obstacles too
    PathGrid grid{kGround, 0.5f};
    bool EditMode = false;                             // the build menu is open, or a building is being placed
    Ref<script_build> placing;                         // the building that is being placed
    Dict<int, int> CurTechRankBuildRecord;             // buildings finished since the last rise in rank, by row; nothing reads it

    script_npc* getInsideNpc(int onlyId) const;        // null: not here
    script_build* GetBuildById(int SignatureCode) const;  // by the number of that one building; null: not here
    int getBuildNum(int row) const;                    // finished buildings of that row
    int getBuildHighLevelNum(int row) const;           // buildings with the row's function and at least its grade, finished or not
    void mapChanged();                                 // a building or node came, went or was finished: finds ways and StorelLimit anew
    List<MapThing*> GetFunctionalObjList() const;      // buildings, nodes, piles
    Object* NearOBJ() const { return nearObj.get(); }  // what the interaction panel is about
    void setNearOBJ(Object* thing);

    // ---- The store. Shells, time sand and what only the bag can use are kept in the bag. Of these functions only ResourceChange saves: a
    // gain, at most every 3 s.
    int StorelLimit = 0;                               // the most that is kept of each item, in all sites; 0 at a site without any store
    cave::Goods TempStoreLimitDic;                     // on its way to the store: room is kept for it
    Event<> storeChanged;
    int stock(int item) const;                         // how many there are
    cave::Goods GetLackMat(const cave::Goods& need) const;  // what of it is missing
    // Adds the goods (isget), whatever the limit, or takes them, `multi` times each. An item of which there are too few isn't taken at all.
    // showtip: tells it, but for what is kept in the bag.
    void ResourceChange(const cave::Goods& goods, bool isget, int multi = 1, bool showtip = false);
    [[nodiscard]] bool take(const cave::Goods& cost, int multi = 1);  // all or nothing
    // No room for so many of an item; isFromResult: for what one use of that recipe makes.
    bool IsExceedStoreLimit(int item, int num, bool isFromResult = false) const;
    int storelimitLeft(int item) const;                // room for it
    // Also when a pile, yard or node of it has more to give than fits. Never at a site without any store: see roomAdvice.
    bool isFull(int item) const;
    std::string roomAdvice(const cave::Goods& coming) const;  // what of it has no room, and what helps; empty: all fits
    List<int> getItemShipu() const;                    // recipes of dishes in the store

    // ---- Satiety
    int getNutritiveValue() const { return data.nutritiveValue; }
    int getMaxNutritiveValue() const;
    int getLeftNutritiveValue() const;                 // room, less what the canteens are cooking
    void addNutritiveValue(int amount);                // up to the maximum; what is above that already can still be spent
    std::string satietyLine() const;                   // as screens show it

    // ---- For the disciples' rules: see RunningCave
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
    void leaveSite();                                  // saves it and clears the map
    void made() override { instance = this; }
    void hidden() override;

private:
    List<Shared<BuildAttribute>> canteens() const;
    void write();                                      // takes the map into the record, and that into its file
    void sortGoods();                                  // between bag and store
    Ref<Object> nearObj;
    double lastGainSaved = 0;                          // real time, s
};

inline ModelDongFu& model() { return *ModelDongFu::instance; }  // throws outside the cave

// A saved place on the map.
inline Vec2 placeOf(const std::optional<MyVector3>& saved) { return saved ? Vec2{saved->x, saved->y} : Vec2{}; }
Object& makeOnMap(std::string_view name, Object& parent, Vec2 at);  // from a template; throws without it
