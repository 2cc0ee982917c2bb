#pragma once
#include "core/widgets/ShopRows.h"
#include "engine/data/FieldList.h"

// Titles (cheng hao) are items; the player can wear one of those that he has. `item` is its id.

List<int> heldTitles();
inline bool hasChengHao() { return !heldTitles().empty(); }
void wearTitle(int item);                              // 0: takes it off. Saves
void showTitle(int item, Object& holder);              // replaces what the holder has by its art, 260 x 64 canvas units; 0: by nothing

// A title on sale in an event's shop. Template: chenghaoBuyRander.
class chenghaoBuyRander : public ShopRow {
public:
    Ref<Text> txtName, txtPrice;
    Ref<Object> chenghaoParent, hasBuy;                // holds its art; the stamp of a title that the player has
    Ref<Button> btnBuy;
    Ref<Image> priceIcon;
    FIELDS(txtName, txtPrice, chenghaoParent, hasBuy, btnBuy, priceIcon)

    void Init(const wuyi_shop& data, Object& root, int shop_type);  // as the fields of ShopRow
    void fresh() override;
    void made() override;
};
