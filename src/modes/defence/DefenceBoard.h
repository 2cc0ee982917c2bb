#pragma once
#include "battle/hero/ModeBonuses.h"
#include "engine/data/FieldList.h"
#include "engine/draw/Drawable.h"

class simpleSkillSystem2;

// The fifteen cells of the treasure's defence, in three rows of five, and the units on them.

// A unit as the shop offers it: a row of fbshentong, fbxinfa or fbqita.
// An Art fights, a Worker brings spirit stones. A common MindArt strengthens the arts around it; a sect's works as if the hero wore it.
// Levels count from 1.
struct UnitKind {
    enum Role { Art, MindArt, Worker, None } role = None;  // in the order of the shop's tabs
    int id = 0;

    std::string name(int level = 1) const;
    std::string icon(int level = 1) const;
    std::string describe(int level) const;
    std::string gain(int level) const;                 // what an art gets with that level, from 2
    int fusedInto(int level) const;                    // the skill that an art has become by then; 0: none
    int cost() const;                                  // spirit stones
    std::optional<int> upgradeCost(int level) const;   // from that level to the next; none: it is the last
    List<int> range(int level) const;                  // cells that a common mind art reaches, as places in fweiCal
    bool isCommon() const;                             // everyone has it; else it must be learnt in a sect
    XI element() const;                                // of a sect's art; else NONE
    int income(int level) const;                       // spirit stones that a worker brings each second
    bool operator==(const UnitKind&) const = default;
};

// From a cell to those around it: what to add to its index. Ranges in the tables are lists of places in this array. Place 0 stands for
// none: it leads off the board.
inline constexpr int fweiCal[] = {1000, -5, -4, 1, 6, 5, 4, -1, -6, -7, -2, 3, -3, 2, 7};

class bmGeZi : public Component {                      // a cell
public:
    UnitKind unit;
    int studyLV = 0;                                   // its unit's level, from 1; 0: the cell is empty
    Ref<Object> npcHero;                               // its unit's figure; null: the cell is empty
    Ref<Sprite> render;                                // its floor
    Ref<Object> supported;                             // shown while a mind art strengthens its art
    FIELDS(render, supported)

    void setNpcHero(Object& figure, UnitKind kind);    // a new unit, at level 1
    void upgrade();
    void DestroyMySelf();                              // its unit goes; the cell stays
    std::string getName() const { return unit.name(studyLV); }
    bool casts(int skillid) const;                     // its art, or what that has fused into
    void setHeroDongHua(std::string_view animation) const;  // what its unit's figure plays; "lay" also shows the cell's sign of sleep
    void showHeroStaIn(bool inside) const;             // marks the floor while the hero stands here

    void insertFuzhuFaBao(int attribute, int value) { attrAddDic[attribute] = value; }
    int getFuZhuFaBaoAttr(AttrType attribute) const { return attrAddDic.get(int(attribute), 0); }
    Dict<int, int> attrAddDic;                         // by AttrType: what the mind arts around add to this cell's art

private:
    simpleSkillSystem2& skills() const;
    void showName() const;
    Ref<Object> bloodUI;                               // name plate
};

class DefenceBoard : public NatalBoard {
public:
    List<Ref<bmGeZi>> listBmGeZi;                      // row by row

    void made() override;
    bool hasEquipXinfa(int id) const override { return holds({UnitKind::MindArt, id}); }
    int getEquipXinFaNumber(XI xi) const override;
    int getFuZhuFaBaoAttr(int skillid, AttrType attribute) const override;

    bool holds(UnitKind kind) const;
    int count(UnitKind::Role role) const;              // None: the empty cells
    int getGuideShengTongLV() const;                   // highest level of an art; 0: there is none
    bmGeZi* getGeZi(int skillid) const;                // the cell that casts it; null: none does
    List<bmGeZi*> getGeziByFanWei(int centre, const List<int>& range) const;  // centre: a cell's index; range: places in fweiCal
    bmGeZi* cellAt(Vec2 place) const;                  // in the world; null: none is there
    void updateGeZiAttr();                             // works out anew what mind arts add to the cells around them
};
