#pragma once
#include "core/widgets/ItemTile.h"
#include "engine/data/FieldList.h"
#include "sect/techniques/Techniques.h"

// Small cells of all screens that show techniques; each has a template of its name.

int frameOfGrade(int quality);                         // the tile's quality for an art's grade
std::string gradeName(int quality);                    // "人阶", in its colour

class gongFaRander : public ItemTile {                 // the icon of an art of either kind
public:
    Ref<Image> imgIcon;
    FIELDS_AFTER(ItemTile, imgIcon)

    void init(int id, int type) { show(Technique(type, id)); }
    void show(const Technique& art) { show(art.icon, frameOfGrade(art.quality)); }
    void show(std::string_view icon, int frame);
};

struct shenTongRander : gongFaRander {
    void Init(int id) { init(id, Technique::ShenTong); }
};
struct xinFaRander : gongFaRander {
    void Init(int id) { init(id, Technique::XinFa); }
};
struct fuFaRander : gongFaRander {                     // a talisman, by its core rune; nothing when it has none
    std::string Init(int onlyId);                      // returns its name
};

struct shuLianDuRander : Component {                   // a line of a list of levels; template shulianduInfoRander
    Ref<Text> txt;
    Ref<Object> Image_select;
    FIELDS(txt, Image_select)

    void init(std::string str, bool isSlect);
};
