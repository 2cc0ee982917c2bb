/*
 * Gathers a line for each balance that has fallen below zero, from the game's own fields, its
 * dictionaries and, while there is one, the cave. An empty list means that no balance checked was
 * in debt.
 */
#include "player/Debts.h"
#include "cave/ModelDongFu.h"
#include "engine/base/Text.h"
#include "state/GameRuning.h"

List<std::string> debts() {
    List<std::string> found;
    const auto one = [&](const char* name, double balance) {  // also one that is no number (NaN)
        // Negated because a plain "below zero" test is false for NaN; zero itself passes.
        if (!(balance >= 0)) found.add(std::string(name) + " is " + text::plain(balance));
    };
    const auto entry = [&](const char* name, int id, int balance) {
        // The joined name is a temporary that lasts until the call ends, long enough as its text
        // is copied there.
        if (balance < 0) one((name + ("." + std::to_string(id))).c_str(), balance);
    };
    // What Wallet pays from, and what a mode or an event counts by itself.
#define BALANCE(field) one(#field, double(game.field))
    // The macro turns the field's path into the reported name, so renaming a field changes the
    // line.
    BALANCE(money), BALANCE(lingshi), BALANCE(tili), BALANCE(gas), BALANCE(infiWaPian), BALANCE(addShenshi);
    BALANCE(benMingData.benmingExp), BALANCE(danyaoSys.curJiTuiDian), BALANCE(NPCData.ZLDGTili);
    BALANCE(huanjingdata.jiFen2), BALANCE(huanjingdata.tili), BALANCE(huanjingdata.tili_zq), BALANCE(huanjingdata.tili_guoqin);
    BALANCE(boss51HuoDong.jifen), BALANCE(bossShiJianHuoDong.jifen), BALANCE(year2026Data.jifen), BALANCE(year2026Data.jifen2);
    if (game.danyaoSys.neiguanData) BALANCE(danyaoSys.neiguanData->exp);
#undef BALANCE
    for (const auto& [item, count] : game.dicCaiLiao) entry("dicCaiLiao", item, count);
    for (const auto& [item, weapon] : game.dicShenBin) entry("dicShenBin", item, weapon.orginnum);
    for (const auto& [sect, points] : game.zongMenData.bangPoint) entry("zongMenData.bangPoint", sect, points);
    for (const auto& [sect, prestige] : game.zongMenData.shenwang) entry("zongMenData.shenwang", sect, prestige);
    // Checked before the model is used; without a cave its balances are left out.
    if (ModelDongFu::instance) {
        one("the cave's satiety", model().data.nutritiveValue);
        // Entries are judged singly, not summed: 5 and -1 of one item still report the -1.
        for (const Shared<ItemAttribute>& held : model().data.ItemInStoreList) entry("the cave's store", held->Id, held->Num);
    }
    return found;
}
