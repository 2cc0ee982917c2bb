/*
 * Turns the red dots of the home screen into advice for a player who has lost. whatHelps() picks
 * the marked buttons, afterLoss() joins their names into a sentence, and `features` receives that
 * function while globals are initialised.
 */
#include "hub/Advice.h"
#include "core/widgets/Features.h"
#include "hub/HubFeatures.h"
#include "state/service/Daily.h"

List<Helpful> whatHelps() {
    constexpr int kMost = 3;
    const Helpful all[] = {
        {"btnAllHero", "全部"}, {"btnBreak", "突破"},  {"btnZhuangBei", "装备"}, {"btnPet", "灵兽"},
        {"btnShenBin", "神兵"}, {"btnGongFa", "功法"}, {"btnZongMeng", "宗门"},  {"btnChouKa", "探索"},
        {"btnMingZuo", "命座"}, {"btnTask", "任务"},   {"btnMail", "邮件"},      {"btnQianDao", signInName()},
    };
    List<Helpful> marked;
    // The order of the table is the ranking: with five of these buttons marked, the first three
    // win.
    for (const Helpful& one : all)
        if (marked.count() < kMost && isMarked(one.button)) marked.add(one);
    return marked;
}

static std::string afterLoss() {
    std::string names;
    for (const Helpful& one : whatHelps()) names += "“" + std::string(one.name) + "”";
    return names.empty() ? "先去走过的关卡攒些铜钱材料，变强再来" : "回山点" + names + "，红点处便能变强";
}
[[maybe_unused]] static const bool advises = (features.adviceAfterLoss = afterLoss, true);
