/*
 * Puts amounts and prices into words and keeps the widgets that show them up to date. `Price` asks
 * its source for the cost at each poll and compares it with what the wallet holds; `CostButton`
 * asks the same source when it is tapped, so what is paid is the cost of that moment, not the one
 * last drawn.
 */
#include "core/widgets/Prices.h"
#include "config/Items.h"
#include "core/pure/Texts.h"
#include "core/widgets/Dialogs.h"
#include "core/widgets/ItemTile.h"
#include "core/widgets/Lists.h"

static const Registered<Balance> balanceEntry("Balance");
static const Registered<Price> priceEntry("Price");
static const Registered<CostButton> buttonEntry("CostButton");

std::string shortNumber(int64_t number) {
    constexpr int64_t kWan = 10'000, kYi = kWan * kWan;
    if (number < 100 * kWan) return std::to_string(number);
    // 1234567 has the unit 10000: 123 whole, and of the remaining 4567 the tenth is 4567 / 1000 =
    // 4. A tenth of 0 is left out.
    const int64_t unit = number < kYi ? kWan : kYi, tenth = number % unit / (unit / 10);
    return std::to_string(number / unit) + (tenth ? "." + std::to_string(tenth) : "") + (unit == kWan ? "万" : "亿");
}

std::string redIfLacking(std::string words, int64_t owned, int64_t needed) {
    return owned < needed ? Helper::getColorName(words, "#FF5A44") : words;
}

Balance::Balance() {
    onTap([this] { if (item) showItmTips(item, narrow<int>(Wallet::owned(item))); });
}

void Balance::poll() {
    if (!item) return;
    // The exchange stores the new item and gives the old one, so the picture is set only when the
    // item changes.
    if (std::exchange(pictured, item) != item) icon->setPicture(itemRow(item).dropIcon);
    amount->set(shortNumber(Wallet::owned(item)));
}

void Price::poll() {
    const Cost now = cost();
    List<int> named;
    for (const Cost::Part& part : now.parts) named.add(part.item);
    // Cells are made anew only when the items or their order change. That keeps child i the cell
    // of part i, on which the loop below relies; new amounts alone just change the words.
    if (named != items) {
        items = named;
        if (tiles) fillList<itemRander>(object(), "priceTile", items, [](itemRander& tile, int item) { tile.init(item, 1); });
        else fillList(object(), "pricePart", items, [](Object& cell, int item) { partOf<Image>(cell, "imgIcon").setPicture(itemRow(item).dropIcon); });
    }
    // A tile tells "owned/needed", a small picture only what is needed.
    for (int i = 0; i < items.count(); ++i) {
        const auto [item, needed] = now.parts[i];
        const int64_t owned = Wallet::owned(item);
        const std::string words = redIfLacking(shortNumber(tiles ? owned : needed), owned, needed);
        partOf<Text>(*object().child(i), "txtNum").set(tiles ? words + "/" + shortNumber(needed) : words);
    }
}

CostButton& CostButton::onPaid(std::function<void()> action) {
    // The action runs only once the payment has succeeded.
    onTap([this, action] { if (Wallet::payOrTell(price->cost())) action(); });
    return *this;
}

void CostButton::poll() {
    words->set(label);
    words->style.size = font;
    words->object().activate(!label.empty());
    price->object().activate(!price->cost().parts.empty());
}

void CostButton::lay() {
    constexpr float kEdges = 28;       // units left free, both sides together
    // Only ever shrinks: 228 units of button leave 200, so a line of 250 gets 0.8 and one of 150
    // stays at 1. The inner max keeps an empty line from dividing by 0.
    const float scale = std::min(1.f, (sizeOf(object()).x - kEdges) / std::max(1.f, sizeOf(*line).x));
    if (line->localScale().x != scale) line->setLocalScale(scale);
}

// Draws the button without its label, which stands in the line beside the price.
void CostButton::drawOn(Batch& batch, const Affine& at, Vec2 size, const Paint& inherited) {
    std::string kept = std::exchange(label, {});
    Button::drawOn(batch, at, size, inherited);
    label = std::move(kept);
}
