#pragma once
#include "battle/hero/ModeBonuses.h"
#include "engine/data/FieldList.h"

struct fbqita;

// The fifteen cells of the treasure's defence, in three rows of five, and the units on them.

// A unit as the shop offers it: a row of fbshentong, fbxinfa or fbqita.
struct UnitKind {
    enum Role { Art, MindArt, Worker, None } role = None;
    int id = 0;

    std::string name() const;
    std::string icon() const;
    std::string describe(int level) const;
    int cost() const;
    std::optional<int> upgradeCost(int level) const;   // none: this is the last
    List<int> range(int level) const;                  // positions that a mind art reaches
    bool isCommon() const;                             // else it must be learnt in a sect
    XI element() const;                                // of a sect's art
    int income(int level) const;                       // of a worker, each second
    bool operator==(const UnitKind&) const = default;
};

// How far the cell at a position of a range lies from the centre, in the order of the cells.
inline constexpr int fweiCal[] = {1000, -5, -4, 1, 6, 5, 4, -1, -6, -7, -2, 3, -3, 2, 7};

class bmGeZi : public Component {                      // a cell
public:
    UnitKind unit;
    int studyLV = 0;
    Dict<int, int> attrAddDic;                         // support of the mind arts that reach it
    Ref<Object> npcHero, selected;                     // its unit's figure; shown while the hero stands here
    FIELDS(selected)

    void setNpcHero(UnitKind kind, const std::string& figure);
    void upgrade();
    void DestroyMySelf();
    void setHeroDongHua(std::string_view animation) const;

private:
    void showName() const;
    Ref<Object> bloodUI;                               // name plate
};

class DefenceBoard : public NatalBoard {
public:
    List<Ref<bmGeZi>> listBmGeZi;

    void made() override;
    bool hasEquipXinfa(int id) const override { return holds({UnitKind::MindArt, id}); }
    int getEquipXinFaNumber(XI xi) const override;
    int getFuZhuFaBaoAttr(int skillid, AttrType attribute) const override;

    bool holds(UnitKind kind) const;
    int count(UnitKind::Role role) const;
    int getGuideShengTongLV() const;                   // of the first art
    bmGeZi* cellAt(Vec2 place) const;
    void updateGeZiAttr();                             // from nothing: support goes with the unit that gave it
};
