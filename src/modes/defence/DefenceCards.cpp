/*
 * Fills cards with texts, pictures and prices worked out from the tables. show() does what the
 * shop and upgrade cards share, and their own init methods add price, level or gain to it. No card
 * pays or builds by itself: a tap runs the function that the caller handed over.
 */
#include "modes/defence/DefenceCards.h"
#include "config/Amounts.h"
#include "core/pure/Texts.h"
#include "core/widgets/Lists.h"

static const Registered<stRander> shopEntry("stRander");
static const Registered<stUpgradeRander> upgradeEntry("stUpgradeRander");
static const Registered<bmrand> dealtEntry("bmrand");

// A price equal to what he has can be paid: 50 with 50 stays plain, 51 turns red.
std::string priceText(int price, int sun) { return price > sun ? Helper::getColorName(std::to_string(price), "#C8281E") : std::to_string(price); }

void UnitCard::show(UnitKind kind, int level) {
    constexpr int kSquares = 15, kCentre = 7;
    constexpr float kRoom = 180, kRoomOfSquares = 78;  // height of the description, and what the squares take of it
    txtName->set(kind.name(level));
    txtDesc->set(kind.describe(level));
    icon->setPicture(kind.icon(level));
    const List<int> range = kind.range(level);
    setSize(txtDesc->object(), {sizeOf(txtDesc->object()).x, range.empty() ? kRoom : kRoom - kRoomOfSquares});
    List<Colour> squares;
    if (!range.empty()) {
        squares.resize(kSquares, Colour::hex(0xCFC6B0));
        squares[kCentre] = Colour::hex(0xD9A633);
        // Places 1 to 14 add -7 to 7 to the centre, 7, which stays within squares 0 to 14. Place 1
        // adds -5 and colours square 2, right above the centre; place 0 would give 1007.
        for (const int position : range)
            if (position != 0) squares[kCentre + fweiCal[position]] = Colour::hex(0x339E80);
    }
    fillList<Image>(*imgFanWei, "rangeSquare", squares, [](Image& square, Colour colour) { square.tint = colour; });
}

void stRander::init(UnitKind kind, int sun, std::function<void()> buy) {
    show(kind, 1);
    txtNeed->set(priceText(kind.cost(), sun));
    btnBuy->onTap(std::move(buy));
}

void stUpgradeRander::Init(const bmGeZi& gezi, bool bNew) {
    // bNew counts as 0 or 1: a unit at level 3 shows 3 before and 4 after, while the cell itself
    // is left alone.
    const int level = gezi.studyLV + bNew;
    show(gezi.unit, level);
    txtLevel->set(std::to_string(level) + "级");
    txtShentongTips->set(bNew && gezi.unit.role == UnitKind::Art ? gezi.unit.gain(level) : "");
}

void bmrand::Init(const DealtCard& card, std::function<void()> take) {
    constexpr const char* kQualities[] = {"凡品", "上品", "极品"};
    const fbfapai& row = SD::fbfapai_dic.at(card.id);
    txtName->set(row.name);
    // Quality runs from 1 to 3, the array from 0 to 2.
    txtQuality->set(kQualities[card.quality - 1]);
    txtDesc->set(text::replaced(row.des, "Y", Helper::getColorName(text::format(shownAmount(row.upgradeEffect, card.amount), "0.#"), "#FF0000")));
    icon->setPicture(row.icon);
    quality->setPicture("img_bmfb_lvcolor_" + std::to_string(card.quality));
    btnSelect->onTap(std::move(take));
}
