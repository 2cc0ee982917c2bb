#pragma once
#include "core/widgets/ShopRows.h"
#include "engine/data/FieldList.h"

// Titles (cheng hao) are items of the bag, of which one can be worn.

List<int> heldTitles();
inline bool hasChengHao() { return !heldTitles().empty(); }
void wearTitle(int item);                              // 0: none. Saves
void showTitle(int item, Object& holder);              // its art, 260 x 64, in place of what was there; 0: nothing

// A title on sale in an event's shop. Template: chenghaoBuyRander.
class chenghaoBuyRander : public ShopRow {
public:
    Ref<Text> txtName, txtPrice;
    Ref<Object> chenghaoParent, hasBuy;
    Ref<Button> btnBuy;
    Ref<Image> priceIcon;
    FIELDS(txtName, txtPrice, chenghaoParent, hasBuy, btnBuy, priceIcon)

    void Init(const wuyi_shop& data, Object& root, int shop_type);
    void fresh() override;
    void made() override;
};
