#pragma once
#include "engine/data/FieldList.h"
#include "engine/ui/Controls.h"

// A row of any ranking. Template: RankRander.
class rankRander : public Component {
public:
    Ref<Text> tx1, tx2, tx3;                           // place, name, score
    Ref<Object> chenghaoParent;                        // holds the title that he wears
    FIELDS(tx1, tx2, tx3, chenghaoParent)

    void init(std::string place, std::string name, std::string score, int chenghao);  // chenghao: the title's item; 0: none
};
