#pragma once
#include "state/records/LocalTime.h"
#include "state/records/Shared.h"

struct nodeAttr {  // a lit node of the inner view
    int type = 0;    // branch 1 to 3
    int attrId = 0;  // attribute
    double num = 0;  // its value

    static void fields(auto& self, auto&& field) {
        field("type", self.type); field("attrId", self.attrId); field("num", self.num);
    }
};

struct neiGuanData {  // inner view
    int type1Id = 0, type2Id = 0, type3Id = 0;  // row bases of the branches: 1000, 2000, 3000 once started
    Dict<int, List<nodeAttr>> dicSelected;      // chosen nodes by branch, in the order chosen
    double exp = 0;
    LocalTime startTime;                        // up to here time has been turned into experience
    List<nodeAttr> listTempNode;                // the six to choose from after a level-up
    int lvUpTime = 0;                           // level-ups paid; never falls, part of the seed

    static void fields(auto& self, auto&& field) {
        field("type1Id", self.type1Id); field("type2Id", self.type2Id); field("type3Id", self.type3Id);
        field("dicSelected", self.dicSelected); field("exp", self.exp); field("startTime", self.startTime);
        field("listTempNode", self.listTempNode); field("lvUpTime", self.lvUpTime);
    }
};
