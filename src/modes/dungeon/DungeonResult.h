#pragma once
#include "core/AudioManager.h"
#include "battle/flow/ResultWindow.h"
#include "core/widgets/Features.h"
#include "core/widgets/ScreenKit.h"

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
    static std::string withAdvice(const std::string& loss) { return loss + "\n" + features.adviceAfter(false)[0]; }
};
