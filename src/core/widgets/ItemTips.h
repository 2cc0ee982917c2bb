#pragma once
#include "core/widgets/ItemTile.h"
#include "engine/data/FieldList.h"
#include <functional>
#include <map>

struct Item;

// The window that tells about an item, a piece of equipment or a guild formation. One serves for all of them.
class itemTips : public Component {
public:
    Ref<Button> btnClose, btnAround;                   // btnAround: everything beside the window
    Ref<ItemTile> tile;
    Ref<Image> img_icon, rootImage;                    // rootImage: the window
    Ref<Text> txtName, txtDesc, text_value;            // text_value: how many the player owns
    Ref<Object> panel_from, panel_hasValue, root_from; // where it comes from; the count's panel; parent of the sources
    List<Ref<Object>> fromItems;                       // made so far; surplus ones are hidden

    void Init(int itemid, int num);                    // num: unused, it tells how many the player owns
    void InitEquip(int equipId, int quality, int lv);  // quality 0: the one that it is made in
    void InitEffectFormation(int formationId);         // of an unknown one it shows what it showed before
    void SetAllFromItem(std::string_view formString);  // where it comes from, with "," between
    FIELDS(btnClose, btnAround, tile, img_icon, rootImage, txtName, txtDesc, text_value, panel_from, panel_hasValue, root_from)
    void made() override;

private:
    void show(std::string_view icon, int quality, const std::string& name, const std::string& desc);
};

// By ItemKind: what the things do that such items stand for, such as weapons. Each feature tells of its own.
using ItemWords = std::multimap<int, std::function<std::string(const Item&)>>;
inline ItemWords effectsOfItems;
inline ItemWords needsOfItems;                         // what the player must have before one is of use; empty: nothing
bool lacksWhatItNeeds(const Item& row);
std::string wordsOf(const Item& row, std::string_view effectColour);  // the item's text, that effect, and what its use waits for
void ShowEquip(int equipId, int quality, int lv = 1);  // as one piece is; quality 0: its row's
void openWindow(Object& body);                         // the entrance and sound of small windows, also while the game is paused
