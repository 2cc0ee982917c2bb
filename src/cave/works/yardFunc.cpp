#include "cave/map/script_npc.h"
#include "cave/works/JobFunc.h"
#include "core/pure/DatetimeHelper.h"
#include "state/service/Rewards.h"
#include <utility>

using std::to_string;

namespace {

// The lumber yard and the quarry: so much an hour by the wall clock, and what the worker's level finds besides.
class yardFunc : public JobFunc {
    bool isLumber() const { return row().Type2 == works::LumberYard; }
    int jobLength() const { return std::max(1, toInt(MaxProgressNum())); }  // s; secondsOfJob() have passed
    int satietyOf(int hours) const { return cave::getNeedBaoShiDu2(row().type3, hours); }

    cave::Goods findsIn(int hours) const {             // the most that the worker can find
        cave::Goods finds;
        for (const int item : worker() ? works::findsOf(row(), skill()).keys() : List<int>{}) finds.set(item, hours);
        return finds;
    }

    void made() override { WorkId = Gathering; }
    void EventAfter(script_npc& npc) override { npc.startWork(isLumber() ? "kanshu" : "wakuang", Gathering); }
    void ShowEmoji(script_npc& npc) override { npc.NewEmoji("caiji"); }
    std::string StateInfoText() const override { return !finished() ? "" : busy() ? "工作中..." : "闲置中..."; }
    cave::Goods waiting() const override { return record().dicItemCanGot; }
    std::string adviceText() const override {
        const std::string full = waiting().empty() ? "" : model().roomAdvice(waiting());
        if (!full.empty()) return full;
        if (!busy()) return JobFunc::adviceText();
        return outlook();
    }
    bool standsStill() const { return !worker() && secondsOfJob() >= jobLength(); }  // its goods wait for somebody
    std::string outlook() const { return worker() ? whenReady(jobLength() - secondsOfJob()) : "无人值守，指派一位居民方能收工"; }

    void FuncOpenEvent(Object& opened) override {
        JobFunc::FuncOpenEvent(opened);
        nodeBelow(opened, "trees").activate(isLumber());
        nodeBelow(opened, "rocks").activate(!isLumber());
        AmountPicker& hours = partOf<AmountPicker>(opened, "amount");
        hours.upTo([] { return works::kMostHours; });
        partOf<Button>(opened, "confirmButton").onTap([this, &hours] { start(hours.value()); });
        partOf<Button>(opened, "ButtonGot").onTap([this] { collect(); });
        freshProgressUI(opened);
    }

    void start(int hours) {
        // Only yards ask this: other jobs go on without their worker.
        if (worker() && cave::laboursElsewhere(model().data, model().SelectedMapId, record().npcOnlyid))
            return showTips(worker()->npcAttribute->Name + "还在另一处洞天干活，请换一位居民");
        // A yard has no one product: any number above 0 marks it as busy.
        startJob({.product = hours, .copies = hours, .satiety = satietyOf(hours), .seconds = hours * 3600,
                  .confirmation = isLumber() ? "林场产出任务配布成功" : "石场产出任务配布成功"});
    }

    // Without a worker a job waits at its end: her level tells what is found.
    void advance() override {
        if (secondsOfJob() < jobLength() || !worker()) return;
        for (const auto [item, count] : works::outputOf(row(), skill(), record().ForgingNum, model().data)) gain(record().dicItemCanGot[item], count);
        teach(toInt(record().naturaProgressNum));      // where startJob() has noted the satiety that the job cost
        setMaxProgressNum(0);                          // only for the save, until the next job
        endJob();
    }

    // All or nothing. A refusal also closes the panel.
    void collect() {
        if (const std::string full = model().roomAdvice(waiting()); !full.empty())
            return showTips("资源超过仓库上限，无法领取"), showTips(full), FuncCloseEvent();
        model().ResourceChange(std::exchange(record().dicItemCanGot, {}), true);
        model().SavePlayerData();
    }

    // A time of day would be taken for the cave's, whose clock runs sixty times as fast.
    static std::string whenReady(int seconds) { return "现实中" + DatetimeHelper::inWholeMinutes(seconds) + "后可收取"; }

    void freshProgressUI(const Object& panel) override {
        const int hours = busy() ? record().ForgingNum : partOf<AmountPicker>(panel, "amount").value();
        partOf<Text>(panel, "buildDesc").set(row().FuncDesc + (busy() ? "。\n" + outlook() : "。\n现在开工，" + whenReady(hours * 3600)));
        showView(panel, busy() ? "progressUI" : "selectTypeUI");
        showChanChu(panel, hours);
        showCanGot(panel);
        partOf<Text>(panel, "textForgnum").set(to_string(hours) + "小时");
        partOf<Text>(panel, "textBaoshi").set("饱食度：" + to_string(satietyOf(hours)));
        partOf<Text>(panel, "txtLeftTime").set(standsStill() ? "请指派修士或者凡人" : "预计需要时间 " + clock(jobLength() - secondsOfJob()));
        partOf<Slider>(panel, "Spirit_Slider1").set(float(secondsOfJob()) / float(jobLength()));
    }

    void showChanChu(const Object& panel, int hours) const {
        partOf<GoodsRow>(panel, "panel1").show(works::times(row().speedDic, hours));
        partOf<GoodsRow>(panel, "panel2").show(findsIn(hours));
        nodeBelow(panel, "noFinds").activate(!worker());
    }

    void showCanGot(const Object& panel) const {
        nodeBelow(panel, "PanelGot").activate(!waiting().empty());
        partOf<GoodsRow>(panel, "canGot").show(waiting());
    }

    std::optional<Progress> overview() const override {  // with the goods of an hour
        if (!busy()) return {};
        return Progress{standsStill() ? "无人值守" : "正在工作..", standsStill() ? "请指派修士或者凡人" : timeLeft(jobLength() - secondsOfJob()),
                        float(secondsOfJob()) / float(jobLength()), row().speedDic, findsIn(1)};
    }
};

const Registered<yardFunc> lumberYard("linChangFunc"), quarry("shiChangFunc");

}  // namespace
