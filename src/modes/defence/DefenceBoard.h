#pragma once
#include "battle/hero/ModeBonuses.h"
#include "engine/data/FieldList.h"
#include "engine/draw/Drawable.h"

class simpleSkillSystem2;

// The fifteen cells of the treasure's defence, in three rows of five, and the units on them.

// A unit as the shop offers it: a row of fbshentong, fbxinfa or fbqita.
struct UnitKind {
    enum Role { Art, MindArt, Worker, None } role = None;
    int id = 0;

    std::string name(int level = 1) const;
    std::string icon(int level = 1) const;
    std::string describe(int level) const;
    std::string gain(int level) const;                 // what an art gets with that level, from 2
    int fusedInto(int level) const;                    // the skill that an art has become by then; 0: none
    int cost() const;
    std::optional<int> upgradeCost(int level) const;   // none: this is the last
    List<int> range(int level) const;                  // positions that a mind art reaches
    bool isCommon() const;                             // else it must be learnt in a sect
    XI element() const;                                // of a sect's art
    int income(int level) const;                       // of a worker, each second
    bool operator==(const UnitKind&) const = default;
};

// How far the cell at a position of a range lies from the centre, in the order of the cells. Position 0 is none: it leads off the board.
inline constexpr int fweiCal[] = {1000, -5, -4, 1, 6, 5, 4, -1, -6, -7, -2, 3, -3, 2, 7};

class bmGeZi : public Component {                      // a cell
public:
    UnitKind unit;
    int studyLV = 0;
    Ref<Object> npcHero;                               // its unit's figure
    Ref<Sprite> render;                                // its floor
    Ref<Object> supported;                             // shown while a mind art strengthens its art
    FIELDS(render, supported)

    void setNpcHero(Object& figure, UnitKind kind);
    void upgrade();
    void DestroyMySelf();
    std::string getName() const { return unit.name(studyLV); }
    bool casts(int skillid) const;                     // its art, or what that has fused into
    void setHeroDongHua(std::string_view animation) const;
    void showHeroStaIn(bool inside) const;             // the hero stands here

    void insertFuzhuFaBao(int attribute, int value) { attrAddDic[attribute] = value; }  // support of a mind art
    int getFuZhuFaBaoAttr(AttrType attribute) const { return attrAddDic.get(int(attribute), 0); }
    Dict<int, int> attrAddDic;

private:
    simpleSkillSystem2& skills() const;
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
    int getGuideShengTongLV() const;                   // of the art raised most
    bmGeZi* getGeZi(int skillid) const;                // the cell that casts it
    List<bmGeZi*> getGeziByFanWei(int centre, const List<int>& range) const;
    bmGeZi* cellAt(Vec2 place) const;
    void updateGeZiAttr();                             // from nothing: support goes with the unit that gave it
};
