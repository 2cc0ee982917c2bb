#pragma once
#include "engine/base/Containers.h"
#include "engine/data/FieldList.h"

// Spirits that live in equipment. Packed texts, attributes and units: docs/tables.md.

struct qiLing {  // spirits
    int id = 0;                               // spirit id
    std::string name;
    int type = 0;                             // quality 1 to 3
    int basetype = 0;                         // 1 raises damage, 2 hit points, 3 both
    std::string baseValue;                    // values at level 1
    std::string baselvup1, baselvup2, baselvup3;  // what a level adds up to 50, up to 70 and beyond
    std::string lvmax;                        // highest level at each quality
    std::string lvcost;                       // price of a level, by tens of levels
    std::string tplv;                         // unused
    std::string tpcost;                       // price of the breakthrough at 10, 20...
    std::string pic;                          // unused
    std::string jlcost;                       // price of refining at each quality
    std::string JLNEDDLV, jllv, huaxingneedlv;  // unused
    std::string huaxing;                      // price of the transformation
    std::string getstoryid;                   // unused
    std::string tupostory;                    // story of each breakthrough
    std::string picname;                      // picture of the kind of equipment that it lives in
    std::string picsj;                        // unused
    std::string hxstory;                      // story of the transformation
    std::string qxql;                         // unused
    FIELDS(id, name, type, basetype, baseValue, baselvup1, baselvup2, baselvup3, lvmax, lvcost, tplv, tpcost, pic, jlcost, JLNEDDLV, jllv,
           huaxingneedlv, huaxing, getstoryid, tupostory, picname, picsj, hxstory, qxql)

    List<float> LbaseValue, Lbaselvup1, Lbaselvup2, Lbaselvup3;  // the columns of these names

    void Init();
    float value(int index, int lv) const;  // index 0 or 1: first or second value
};

struct qiLingRand {  // calling a spirit
    int id = 0;        // 1
    std::string item;  // price
    std::string cost;  // unused
    std::string gl;    // shares of 100, each with three spirits
    FIELDS(id, item, cost, gl)
};

struct qiLingAttr {  // special powers of spirits
    int id = 0;              // power id, also its attribute
    std::string name;
    std::string des;         // text; Y, X, Z = the values
    std::string value;       // up to three values
    std::string tpup;        // the same after each breakthrough
    std::string xiandingid;  // spirits that can have it
    FIELDS(id, name, des, value, tpup, xiandingid)

    Dict<int, int> dicXianDing;  // by spirit, each with 1

    void Init();
    List<int> valuesAt(int maxlv) const;  // by the spirit's level cap
};

struct QLSkin {  // figures of transformed spirits
    int id = 0;                    // figure id
    std::string storyid;           // courses of its story that lead here: a,b,c_a,b,d
    std::string pic, pictouxiang;  // large and small picture
    std::string name;
    FIELDS(id, storyid, pic, pictouxiang, name)

    Dict<std::string, int> dicStoryId;  // by course, each with 1

    void Init();
};

namespace SD {
extern Dict<int, qiLing> qiLingDic;
extern Dict<int, qiLingRand> qiLingRandDic;
extern Dict<int, qiLingAttr> qiLingAttr_dic;
extern Dict<int, QLSkin> QLSkin_dic;
}

// The id of the spirit that answers when the player has called so many times before.
int callSpirit(int times);
// The figure that a course of the story leads to; none keeps the old one.
const QLSkin* skinAfter(const List<int>& stories);
