#pragma once
#include "engine/data/FieldList.h"
#include "state/records/LocalTime.h"
#include "state/records/Shared.h"

struct nodeAttr {  // a lit node of the inner view
    int type = 0;    // branch 1 to 3
    int attrId = 0;  // attribute
    double num = 0;  // its value
    FIELDS(type, attrId, num)
};

struct neiGuanData {  // inner view
    int type1Id = 0, type2Id = 0, type3Id = 0;  // row bases of the branches: 1000, 2000, 3000 once started
    Dict<int, List<nodeAttr>> dicSelected;      // chosen nodes by branch, in the order chosen
    double exp = 0;
    LocalTime startTime;                        // up to here time has been turned into experience
    List<nodeAttr> listTempNode;                // the six to choose from after a level-up
    int lvUpTime = 0;                           // level-ups paid; never falls, for it seeds the draw of nodes
    FIELDS(type1Id, type2Id, type3Id, dicSelected, exp, startTime, listTempNode, lvUpTime)
};
