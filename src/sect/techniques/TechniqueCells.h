#pragma once
#include "core/widgets/ItemTile.h"
#include "engine/data/FieldList.h"
#include "sect/techniques/Techniques.h"

// Small cells of all screens that show techniques; each has a template of its name.

int frameOfGrade(int quality);                         // the ItemTile::quality for an art's quality of 1 to 4
std::string gradeName(int quality);                    // "人阶", in its colour

class gongFaRander : public ItemTile {                 // the icon of an art of either kind
public:
    Ref<Image> imgIcon;
    FIELDS_AFTER(ItemTile, imgIcon)

    void show(const Technique& art) { show(art.icon, frameOfGrade(art.quality)); }
    void show(std::string_view icon, int frame);       // frame: an ItemTile::quality
};

struct shenTongRander : gongFaRander {
    void Init(int id) { show(Technique(Technique::ShenTong, id)); }
};
struct xinFaRander : gongFaRander {
    void Init(int id) { show(Technique(Technique::XinFa, id)); }
};
struct fuFaRander : gongFaRander {                     // a talisman, shown as its core rune; hidden when it has none
    std::string Init(int onlyId);                      // oneFu::onlyId; returns the core rune's name
};

struct shuLianDuRander : Component {                   // a line of a list of levels; template shulianduInfoRander
    Ref<Text> txt;
    Ref<Object> Image_select;
    FIELDS(txt, Image_select)

    void init(std::string str, bool isSlect);
};
