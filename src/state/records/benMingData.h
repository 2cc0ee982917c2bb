#pragma once
#include "state/records/Shared.h"

struct benMingSuiPian {  // a fragment of a natal sword
    int lv = 1;
    bool islock = false;                       // not to be used up as material
    int onlyid = 0;
    int initialId = 0;                         // its row
    int rongLianAttrId1 = 0, rongLianAttrId2 = 0;  // attributes gained by fusion; 0 none
    std::string swordName;                     // part of the sword's name (places 1 and 5)
    int swordappear = 0;                       // look (places 3 and 4)
    int id1 = 0, val1 = 0, id2 = 0, val2 = 0;  // random attributes (place 2, quality 4 and 5)
    int qianghuaTimes = 0, ronglianTimes = 0;  // strengthenings and fusions done

    static void fields(auto& self, auto&& field) {
        field("lv", self.lv); field("islock", self.islock); field("onlyid", self.onlyid);
        field("initialId", self.initialId); field("rongLianAttrId1", self.rongLianAttrId1);
        field("rongLianAttrId2", self.rongLianAttrId2); field("swordName", self.swordName);
        field("swordappear", self.swordappear); field("id1", self.id1); field("val1", self.val1);
        field("id2", self.id2); field("val2", self.val2); field("qianghuaTimes", self.qianghuaTimes);
        field("ronglianTimes", self.ronglianTimes);
    }
};

struct benMingFeiJian {  // a natal sword
    int onlyid = 0;
    Dict<int, Shared<benMingSuiPian>> dicSuiPian;  // its fragments by place 1 to 5

    static void fields(auto& self, auto&& field) { field("onlyid", self.onlyid); field("dicSuiPian", self.dicSuiPian); }
};

struct benMingData {  // natal treasures
    static constexpr const char* saveString = "benMingData";

    Dict<int, Dict<int, Shared<benMingSuiPian>>> dicAllSuiPian;  // loose fragments by place, then onlyid
    Dict<int, Shared<benMingFeiJian>> dicBenMingFeiJian;         // swords by onlyid
    int equipOnlyid = 0;                                         // sword worn; below 1 none
    int benmingExp = 0;                                          // experience shared by all

    static void fields(auto& self, auto&& field) {
        field("dicAllSuiPian", self.dicAllSuiPian); field("dicBenMingFeiJian", self.dicBenMingFeiJian);
        field("equipOnlyid", self.equipOnlyid); field("benmingExp", self.benmingExp);
    }
};
