#pragma once
#include "battle/flow/ResultWindow.h"
#include "config/Items.h"
#include "core/AudioManager.h"
#include "core/widgets/Features.h"
#include "core/widgets/Remedies.h"
#include "core/widgets/ScreenKit.h"
#include "modes/dungeon/Dungeon.h"
#include "state/service/BenMingCtrl.h"
#include "state/service/Owed.h"

// The template dungeonResult: how a visit ended and where, and what was won, or a word in its place.
class DungeonResult : public ResultWindow {
public:
    Ref<Image> winImage;
    Ref<Object> listContent;
    Ref<Text> txtPlace, txtLog;
    Ref<Button> btnOk;
    FIELDS(winImage, listContent, txtPlace, txtLog, btnOk)

protected:
    void showEnd(bool isWin, std::string place) {
        winImage->setPicture(isWin ? "img_result_win" : "img_result_fail");
        txtPlace->set(std::move(place));
        AudioManager::PlayUISound(isWin ? "win" : "lose");
    }
    // Shows goods that were paid already. When the game ends before he leaves, the next start tells of them.
    void showWon(const List<ItemInfo>& goods, const List<getZhuangBeiInfo>& pieces = {}) {
        owe({.found = goods, .pieces = pieces});
        dungeon::showGoods(*listContent, goods);
        const auto crystals = std::ranges::find(goods, BenMingCtrl::kCrystal, &ItemInfo::itemId);
        if (crystals == goods.end()) return;
        const std::string wait = useWaitsFor(itemRow(BenMingCtrl::kCrystal));
        txtPlace->set(txtPlace->text + "\n结晶已化作命器经验 " + std::to_string(crystals->itemCount * BenMingCtrl::kExpOfCrystal) +
                      (wait.empty() ? "" : "，" + wait + "可在炼器阁使用"));
    }
    static std::string withAdvice(const std::string& loss) { return loss + "\n" + features.adviceAfterLoss(); }
};
